// Soldiers know where their mines lie: whoever hunts, searches and walks back to his round steps on none.
import { expect, test } from 'vitest'
import { montar } from '../../visor/sensores/maqueta'
import { escenario, type IdEscenario } from '.'
import { soldados } from './recorrido'

/** Where the player is when they find him: in the lanes, beside them, behind them. */
const HALLAZGOS: [IdEscenario, [number, number, number][]][] = [
  [
    'vivero',
    [
      [0, 0, 7],
      [-7, 0, 12],
      [-5.3, 0, 4.2],
      [-6.9, 0, 6.9],
      [-3.7, 0, 1.5],
      [-9, 0, -2.6],
      [-6.9, 0, -0.5],
      [-3.7, 0, 9],
      [-6.9, 0, 9],
    ],
  ],
]

test.each(HALLAZGOS)('%s: no soldier steps on a mine', (id, lugares) => {
  const c = escenario(id)
  const pisadas: string[] = []
  for (const p of lugares) {
    // New soldiers and a new set-up for each place, so one hunt can't colour the next.
    const guardias = soldados(c)
    const { S, juego, rig, orvek, ticks } = montar(p, {
      hz: c.zqc,
      guardias,
      actores: c.nivel.actores,
      juego: { comandante: c.nivel.actores.find(a => a.tipo === 'COMMANDER')?.opts ?? {} },
    })
    for (const a of c.nivel.actores) if (a.tipo === 'FENNICK') S.agregar(a)
    const minas = S.lista.length
    // Without mines the test would pass having shown nothing.
    expect(minas).toBeGreaterThan(0)
    orvek.visible = false
    const anima = () => {
      juego.vida = 1
      for (const g of guardias) g.an.mx.update(1 / 30)
      // A shorter list or a running explosion means a mine was set off. The list stays short
      // afterwards, so one misstep can be noted again in the later phases.
      if (S.lista.length === minas && !S.fennickExplotando) return false
      pisadas.push(`${p}: ${juego.modo}`)
      return true
    }
    ticks(200, anima)
    juego.com.top = 255
    // The hunt begins only after 200 quiet ticks, and is drawn to the player's place.
    juego.gopointOrvek()
    ticks(300, anima)
    // With the player 500 m off, the long run leaves time to search and walk back.
    rig.position.set(0, 0, 500)
    ticks(2400, anima)
  }
  expect(pisadas).toEqual([])
})

test('a soldier who is thrown where a mine was walks away from there', () => {
  const c = escenario('vivero')
  const guardias = soldados(c)
  const mina = c.nivel.actores.find(a => a.tipo === 'FENNICK')!
  const [x, , z] = mina.p.map(v => v / 1000) as [number, number, number]
  const { S, rig, orvek, ticks } = montar([x, 0, z], { hz: c.zqc, guardias })
  S.agregar(mina)
  orvek.postura = 2
  // The mine has to be used up within 90 ticks, before the soldier is put there.
  expect(ticks(90, () => !S.lista.length)).toBeLessThan(90)
  rig.position.set(0, 0, 500)
  const [g] = guardias
  // About 0.56 m from where the mine lay; he must get more than 3 m away.
  g!.o.position.set(x + 0.25, 0, z + 0.5)
  const sale = ticks(200, () => {
    g!.an.mx.update(1 / 30)
    return Math.hypot(g!.o.position.x - x, g!.o.position.z - z) > 3
  })
  expect(sale).toBeLessThan(200)
})

// A guard who hears or hunts somebody leaves his round: from wherever he is he must find his way to wherever
// the player may be, whichever side of the middle he walks on.
import { Vector3 } from 'three'
import { expect, test } from 'vitest'
import { correr, guardiaPrueba, juegoPrueba } from '../../visor/juego/maqueta'
import { escenario, type IdEscenario } from '.'

/** The player's place tells guards which side to walk on: odd or even whole mm along x and z. */
const LADOS = [
  [0, 0],
  [0, 1],
  [1, 0],
  [1, 1],
] as const
const VIAJES = 16

const SUELOS: [id: IdEscenario, archivo?: string][] = [
  ['salina'],
  ['bombas'],
  ['vivero'],
  ['torre', 'suelo'],
  ['torre', 'suelo_1'],
  ['torre', 'suelo_2'],
]

test.each(SUELOS)(
  '%s %s: guards get from anywhere to anywhere',
  (id, archivo = '') => {
    const g = guardiaPrueba([{ p: [0, 0] }])
    const { suelos, zqc } = escenario(id)
    const j = juegoPrueba(suelos?.[archivo] ?? zqc, [g])
    const meta = new Vector3()
    let llego = false
    j.vision = () => {}
    j.pensar = () => {
      g.pad.dir = -1
      g.pad.mode = 1
      llego = j.navegarA(g, meta)
    }
    const perdidos: string[] = []
    const { zonas } = j
    LADOS.forEach(([x, z], lado) => {
      j.ctx.rig.position.set(500 + x / 1000, 0, 500 + z / 1000)
      for (let i = 0; i < VIAJES; i++) {
        const n = lado * VIAJES + i
        const [a, b] = [zonas[(n * 37) % zonas.length], zonas[(n * 61 + 11) % zonas.length]]
        g.o.position.copy(a.p)
        g.dirZona = 0xffff
        g.think.pasoZona = null
        meta.copy(b.p)
        llego = false
        correr(j, 2400, () => llego)
        if (!llego) perdidos.push(`${a.p.toArray()} → ${b.p.toArray()}: stuck at ${g.o.position.toArray()}`)
      }
    })
    expect(perdidos).toEqual([])
  },
  60_000,
)

test('over the footbridge to the forgotten bank they take the short way', () => {
  const g = guardiaPrueba([{ p: [-22, 5.8] }])
  const j = juegoPrueba(escenario('salina').zqc, [g])
  const meta = new Vector3(-29.2, 0, 11)
  let llego = false
  j.vision = () => {}
  j.pensar = () => {
    g.pad.dir = -1
    g.pad.mode = 1
    llego = j.navegarA(g, meta)
  }
  // Some twelve metres; round the canal's end it would be forty.
  expect(correr(j, 400, () => llego)).toBeLessThan(250)
})

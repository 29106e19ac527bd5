// The straight way through the glasshouse: a gun looks on it, and its gate takes its time.
import { describe, expect, test } from 'vitest'
import { strcode } from '../../visor/comun/hash'
import { caja, Maqueta } from '../../visor/dinamicos/maqueta'
import { Inventario } from '../../visor/inventario'
import { montar } from '../../visor/sensores/maqueta'
import { escenario } from '.'
import { VIVERO } from './vivero'

/** Of somebody who runs, m a tick; and ticks until he understands that he is shot at. */
const CARRERA = 3.45 / 30
const REACCION = 18
/** The passage's mouth, where he stands before the shut gate, and beyond it. */
const [BOCA, REJA, SALIDA] = [-4, -9.35, -11.6]
/** What he has by then. */
const VIDA = 384

/** Somebody runs north; who `vuelve` turns when he is hit. Answers where he ends, and whether he lives. */
function correr(dificultad: number, vuelve: boolean, chaff = 0) {
  const { nivel, zqc } = escenario('vivero')
  const actor = (nombre: string) => nivel.actores.find(a => a.nombre === strcode(nombre))!
  const inventario = new Inventario()
  inventario.vidaMax = VIDA
  const { S, juego, rig, ticks } = montar([0, 0, 0], {
    hz: zqc,
    juego: { inventario, dificultad: () => dificultad },
  })
  inventario.conectarJuego(juego)
  S.agregar(actor('VIVERO_ARMA'))
  if (chaff) S.chaff(chaff)
  const maqueta = new Maqueta()
  maqueta.poner(actor(VIVERO.puertas.atajo), caja(1.6, 2.1, 0.08))
  const [reja] = maqueta.din.puertas
  const p = rig.position
  let herido = 0
  ticks(600, () => {
    maqueta.orvek.copy(p)
    maqueta.cuadro()
    if (juego.vida < 1) herido++
    if (juego.muerto || p.z <= SALIDA || p.z > 1) return true
    if (juego.orvekBloqueado()) return false
    if (vuelve && herido > REACCION) p.z += CARRERA
    else if (p.z > REJA || !reja!.solida) p.z -= CARRERA
    return false
  })
  return { vive: !juego.muerto, z: p.z }
}

describe.each([0, 1, 2, 3, 4])('difficulty %i', dificultad => {
  test('whoever only runs dies before the gate; whoever turns back at the first shot lives', () => {
    const corre = correr(dificultad, false)
    expect([corre.vive, corre.z > REJA - 0.2 && corre.z < BOCA]).toEqual([false, true])
    expect(correr(dificultad, true).vive).toBe(true)
  })
  test('whoever has blinded the gun gets through', () => {
    expect(correr(dificultad, false, 300)).toEqual({ vive: true, z: expect.closeTo(SALIDA, 0) })
  })
})

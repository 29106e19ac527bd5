// What encounters add to a step of the rules, with 1, 5 and 20 of them moving 16 bones each; what a ray against the
// stage's walls costs, the first time and afterwards; and what ten stages leave behind.
import { Vector3 } from 'three'
import { type MontajeJefes, montarJefes } from '../visor/jefes/maqueta'
import type { Guardia } from '../visor/juego'
import { guardiaPrueba } from '../visor/juego/maqueta'
import { media, patio } from './comun/reglas'

const PASOS = 4000
const RAYOS = 2000
const LADO = 60

/**
 * Built once and shared by all the stages below, so its making enters no measurement.
 */
const hz = patio()

/**
 * Encounters stand in a row 2500 apart: the twentieth is at x = 48,500, still within the 60 m
 * side. Each is awaited before the next is placed.
 */
async function montar(cuantos: number, guardias: Guardia[] = []): Promise<MontajeJefes> {
  const m = montarJefes({ hz, guardias })
  m.rig.position.set(LADO / 2, 0, 10)
  for (let i = 0; i < cuantos; i++) {
    const j = await m.poner()
    j.mov.set(i * 2500 + 1000, 0, 40_000)
  }
  return m
}

/**
 * The root counts too, so only the difference of two counts of the same stage means anything.
 */
function objetos({ mundo }: MontajeJefes): number {
  let n = 0
  mundo.traverse(() => n++)
  return n
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  for (const n of [0, 1, 5, 20]) {
    const { mgr } = await montar(n)
    // Only the manager's step is timed here; further down juego.cuadro() times the rules as a
    // whole.
    r[`${n} encounters: their part of a step (ms)`] = media(PASOS, () => mgr.cuadro())
  }
  // A function, so that each stage gets new guards and not those that the stage before has already
  // moved.
  const guardias = () => Array.from({ length: 12 }, (_, i) => guardiaPrueba([{ p: [i * 4 + 1, 50] }]))
  for (const n of [0, 20]) {
    const { juego } = await montar(n, guardias())
    r[`whole step of 12 guards beside ${n} encounters (ms)`] = media(PASOS, () => juego.cuadro())
  }

  const m = await montar(1)
  const o = new Vector3(20_500, 1000, 20_500)
  const d = new Vector3()
  // The direction turns by one radian a shot and keeps length 1, so the rays spread over all
  // sides. The vector d is reused, which keeps allocation out of the time.
  const rayo = (i: number) => m.mgr.paredBala(o, d.set(Math.cos(i), 0, Math.sin(i)), 10_740)
  const t = performance.now()
  rayo(0)
  // A single sample, since only the first ray on a new stage pays for the mesh. Nothing may ask
  // this manager for it earlier.
  r['first ray: builds the mesh of 600 walls (ms)'] = performance.now() - t
  const malla = m.mgr.malla(-1, 2)
  let i = 0
  r['ray of a bullet (ms)'] = media(RAYOS, () => rayo(i++))
  // Compared by identity: a mesh rebuilt during the 2000 rays would be another object.
  r['the same mesh for all of them'] = m.mgr.malla(-1, 2) === malla ? 'yes' : 'NO'

  // Counted after the rays, so that whatever they created isn't taken for remains of sparks.
  const antes = objetos(m)
  for (let k = 0; k < 1000; k++) {
    m.mgr.chispa(o)
    m.mgr.balas.nueva(o, d, 2, 1)
    m.mgr.cuadro()
  }
  // Steps without new shots, which give the last sparks and bullets time to end before the count.
  for (let k = 0; k < 100; k++) m.mgr.cuadro()
  r['objects left by 1,000 sparks and bullets'] = objetos(m) - antes

  let quedan = 0
  for (let k = 0; k < 10; k++) {
    const otra = await montar(0)
    const vacia = objetos(otra)
    for (let n = 0; n < 5; n++) await otra.poner()
    for (let n = 0; n < 30; n++) {
      otra.mgr.chispa(o)
      otra.juego.cuadro()
    }
    otra.mgr.destruir()
    // The empty stage is the zero, so encounters and sparks that destruir() takes away add
    // nothing. The sum runs over all ten stages.
    quedan += objetos(otra) - vacia
  }
  r['objects left by 10 stages with 5 encounters each'] = quedan
  return r
}

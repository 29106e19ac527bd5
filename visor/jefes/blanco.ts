// Rules and weapons know guards only. This is the guard's record that they get to see of somebody else.
import { Object3D } from 'three'
import { animador } from '../anim'
import { type Accion, crearGuardia, type Guardia } from '../juego'
import type { Blanco, Participante } from './tipos'

/** What is asked anew at every look. */
export interface Aspecto {
  o(): Object3D | null
  rot(): number
  vital(): number
}

const nada = new Object3D()
const SIN_MOVIMIENTOS = { huesos: 1, clips: {} }

/** Others may note on the record whatever they like; what it answers for itself stays as it is. */
export function crearBlanco(j: Participante, { o, rot, vital }: Aspecto): Blanco {
  const g = crearGuardia({
    o: nada,
    an: animador(nada, SIN_MOVIMIENTOS),
    pts: [],
    puntosCmd: [],
    nombre: 0,
  })
  g.think.t1 = 1
  g.faint = g.faintMax = 1
  const vivo = <T>(get: () => T): PropertyDescriptor => ({ get, set() {}, enumerable: true })
  Object.defineProperties(g, {
    o: vivo(() => o() ?? nada),
    accion: vivo((): Accion => (j.blanco ? 'jefe' : 'muerto')),
    vital: vivo(vital),
    rot: vivo(rot),
  })
  return Object.assign(g, { __jefe: j })
}

export const esBlanco = (g: Guardia): g is Blanco => '__jefe' in g

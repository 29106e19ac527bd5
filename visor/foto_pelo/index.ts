// Hair that moves by itself on the doll of a photo session.
import type { Object3D } from 'three'
import { PeloBrisane } from './brisane'
import { PeloOstrel } from './ostrel'
import type { DatosPelo, Portador } from './tipos'

export { PeloBrisane } from './brisane'
export { PeloOstrel } from './ostrel'
export type { DatosPelo, Pelo, Portador } from './tipos'

const TRENZA = 'OSTRELHAIR'
/** A braid hangs in the group and finds its head itself; other hair hangs from a bone. */
export const esTrenza = (datos: DatosPelo): boolean => datos.tipo === TRENZA

export const crearPelo = (modelo: Object3D, datos: DatosPelo, de: Portador): PeloBrisane | PeloOstrel =>
  esTrenza(datos) ? new PeloOstrel(modelo, datos, de) : new PeloBrisane(modelo, datos, de)

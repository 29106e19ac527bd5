// What the player would go on with if he closed the page now: written down after each save point and each flag that the
// story saves.
import { cargando, Q, trasCuadro } from './reloj'

export interface Cierre {
  /** The stage in which he would have closed it. */
  st: string
  /** Number of the save point that he would go on from. */
  punto: number
  /** What the game would leave behind. */
  guardada: string
}

export const cierres: Cierre[] = []
let punto = 0
let antes = { g: new Uint8Array(), l: new Uint8Array() }

const iguales = (a: Uint8Array, b: Uint8Array) => a.length === b.length && a.every((x, i) => x === b[i])

trasCuadro.push(() => {
  const p = Q()?.partida
  if (!p || cargando()) return
  const { g, l } = p.punto
  // A flag is saved alone, everything else with the place.
  const otroPunto = !iguales(l, antes.l)
  if (!otroPunto && iguales(g, antes.g)) return
  antes = { g: g.slice(), l: l.slice() }
  if (otroPunto) punto++
  cierres.push({ st: p.st, punto, guardada: JSON.stringify(p.datos({ auto: true })) })
})

// What the title offers beyond the game: the photo album, the lists of scenes and songs, and whatever else brings
// pages of its own.
import { dosCifras } from '../../visor/comun/cifras'
import { traducir } from '../escenas/pelicula'
import type { Paquete } from '../paquete'
import { EXTRAS } from '../titulo/extras'
import { album } from './album'
import { aparecida } from './aparecida'
import { indices } from './indices'

/** Codes of what hides from the eye; each has its picture. */
export const OCULTAS = { aparecida: 1 } as const

export function extras(p: Paquete): void {
  const piezas = album(p, (clave, png, w, h) => traducir(p, clave, png, w, h))
  p.escribir(`extras/fantasmas/${dosCifras(OCULTAS.aparecida)}.png`, aparecida())
  indices(p)
  p.json('extras/extras.json', { ...EXTRAS, camera: Object.fromEntries(piezas.map(k => [k, 1])) })
}

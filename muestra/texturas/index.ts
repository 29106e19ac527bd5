// Every texture of the pack, painted when first asked for.
import { parecido } from '../revisar/parecido'
import { pintarTextura, type Receta, type Textura } from './pintar'
import { RECETAS } from './recetas'

export type NombreTextura = keyof typeof RECETAS

const hechas = new Map<NombreTextura, Textura>()

/**
 * Callers share one object per name, so a change to its `pixeles` would reach them all.
 */
export function textura(nombre: NombreTextura): Textura {
  let t = hechas.get(nombre)
  if (!t) {
    // The wider type keeps the check below meaningful for a name that arrives unchecked; without
    // it the painter would fail less clearly.
    const receta: Receta | undefined = RECETAS[nombre]
    if (!receta) throw new Error(`no texture is called "${nombre}"${parecido(nombre, NOMBRES_TEXTURA)}`)
    t = pintarTextura(nombre, receta)
    hechas.set(nombre, t)
  }
  return t
}

export const NOMBRES_TEXTURA = Object.keys(RECETAS) as NombreTextura[]
export type { Textura } from './pintar'

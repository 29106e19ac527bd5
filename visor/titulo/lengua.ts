// The title's pictures that carry words, as the player's language has them.
import { cargarImg } from '../comun/imagen'
import { listo, reemplazo } from '../texturas_idioma'
import { texDeImagen } from './cuadro'
import type { RecursosTitulo } from './recursos'

export async function enLengua(R: RecursosTitulo): Promise<RecursosTitulo> {
  await listo
  const tex = new Map(R.tex)
  await Promise.all(
    [...R.tex.keys()].map(async nombre => {
      const suya = reemplazo(nombre)
      const img = suya && (await cargarImg(suya.url))
      if (img) tex.set(nombre, texDeImagen(img))
    }),
  )
  return { ...R, tex }
}

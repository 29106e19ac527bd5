// The catalogue's film: a minute in which the loft is built. How it was made is told in `grabar.ts`.
import { readFileSync } from 'node:fs'
import { hex4, strcode } from '../../../visor/comun/hash'
import type { Paquete } from '../../paquete'

export const PELICULA = {
  nombre: 'ALTILLO',
  archivo: 'altillo.webm',
  w: 384,
  h: 192,
  fps: 12,
  segundos: 60,
} as const

export function pelicula(p: Paquete): void {
  const { nombre, archivo, w, h, fps, segundos } = PELICULA
  const ruta = `demos/movie/${archivo}`
  p.escribir(`vr/disco/${ruta}`, readFileSync(new URL(archivo, import.meta.url)))
  p.json(`vr/disco/demos/movie/${hex4(strcode(nombre))}.json`, {
    ...{ archivo: ruta, w, h, fps, cuadros: fps * segundos, duracion: segundos, sub: [] },
  })
}

// The credits: their pages, and the video over which they roll. That one was recorded from the game's own scene; how
// is told in `grabar.ts`.
import { readFileSync } from 'node:fs'
import { hex4, strcode } from '../../visor/comun/hash'
import type { Paquete } from '../paquete'
import { escribirCreditos } from './creditos'

export const VIDEO = {
  nombre: 'AMANECER',
  archivo: 'amanecer.webm',
  w: 384,
  h: 192,
  fps: 12,
  segundos: 62,
} as const

export function final(p: Paquete): void {
  escribirCreditos(p)
  const { nombre, archivo, w, h, fps, segundos } = VIDEO
  const ruta = `demos/movie/${archivo}`
  p.escribir(ruta, readFileSync(new URL(archivo, import.meta.url)))
  p.json(`demos/movie/${hex4(strcode(nombre))}.json`, {
    ...{ archivo: ruta, w, h, fps, cuadros: fps * segundos, duracion: segundos, sub: [] },
  })
}

// What all scenes share: the shadow under people, the captions of the other language, and the chains. The scenes
// themselves stand with their stages, in `escenas.ts`.
import type { Paquete } from '../paquete'
import { png } from '../png'
import { escribirTraducidas } from './pelicula'

const LADO = 64
/** The engine takes this away again: the picture's edge must not show. */
const FONDO = 7

function sombra(): Uint8Array {
  const rgba = new Uint8Array(LADO * LADO * 4)
  for (let y = 0; y < LADO; y++)
    for (let x = 0; x < LADO; x++) {
      const d = Math.hypot(x + 0.5 - LADO / 2, y + 0.5 - LADO / 2) / (LADO / 2)
      const v = FONDO + (255 - FONDO) * Math.max(0, 1 - d) ** 0.8
      rgba.set([v, v, v, 255], (y * LADO + x) * 4)
    }
  return png(LADO, LADO, rgba)
}

export function escenas(p: Paquete): void {
  p.escribir('demos/comun/shadow.png', sombra())
  p.json('demos/cadenas.json', {})
  escribirTraducidas(p)
}

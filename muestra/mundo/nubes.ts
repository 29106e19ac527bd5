// What moves in the open: clouds that drift before the moon, and rings on still water.
import type { Paquete } from '../paquete'
import { png } from '../png'
import { type Color, Pincel } from '../texturas/pintar'
import { mm } from './bloques'
import type { Escenario } from './escenario'
import type { V3 } from './horno'

const IMAGEN = 'cielo/nubes.png'
const ANCHO = 512
const ALTO = 128
/** From the dark belly to the rim that the moon catches. */
const TONOS: Color[] = [
  [22, 28, 48],
  [34, 43, 68],
  [54, 66, 98],
  [86, 100, 138],
  [134, 148, 184],
]
const TRAMA = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5].map(v => (v + 0.5) / 16)

/** Long banks, torn at their lower side. The picture repeats sideways and thins out above and below. */
export function escribirNubes(paquete: Paquete): void {
  const p = new Pincel(ANCHO, ALTO, 41)
  const espesor = (x: number, y: number): number => {
    const borde = Math.sin((Math.PI * Math.min(ALTO, Math.max(0, y))) / ALTO) ** 0.6
    const n =
      p.ruido(x, y * 2.2, 96) * 0.5 + p.ruido(x, y * 1.6, 40, 1) * 0.3 + p.mancha(x, y * 1.3, 16, 3) * 0.2
    return n * borde - 0.39
  }
  const rgba = new Uint8Array(ANCHO * ALTO * 4)
  for (let y = 0; y < ALTO; y++)
    for (let x = 0; x < ANCHO; x++) {
      const trama = TRAMA[(y & 3) * 4 + (x & 3)]!
      const e = espesor(x, y)
      if (e * 16 < trama) continue
      // Lit where there is less cloud towards the moon than here.
      const luz = 0.3 + (e - espesor(x + 3, y - 6)) * 7 - e * 0.9
      const nivel = Math.floor(Math.min(0.999, Math.max(0, luz)) * (TONOS.length - 1) + trama)
      rgba.set([...TONOS[nivel]!, Math.min(255, 150 + e * 700)], (y * ANCHO + x) * 4)
    }
  paquete.escribir(IMAGEN, png(ANCHO, ALTO, rgba))
}

/** Clouds before the night that `noche` puts round a stage: once round in three quarters of an hour. */
export function nubes(e: Escenario, [x, z]: readonly [x: number, z: number] = [0, 0]): void {
  e.actor('SPHERE', `${e.id}_NUBES`, [x, 0, z], {
    cielo: { img: IMAGEN, alto: 84_000, y: 6000, c: [mm(x), mm(z)], vel: 90, ancho: 222_000 },
  })
}

/** Something drips into the water here, or rises from its ground; `p` lies on the surface. */
export function goteo(
  e: Escenario,
  nombre: string,
  p: V3,
  op: { cada: number; tam?: number; ancho?: number },
): void {
  const { cada, tam = 0.4, ancho = 0 } = op
  e.actor('RIPPLES', nombre, p, {
    opts: { t: [Math.round(cada * 30)], s: [Math.round(tam * 4096)], w: [mm(ancho)] },
  })
}

// Captions of scenes: a few words as a picture in the game's own letters. The engine shows the copy that is four
// times as large, and the player's language has its own.
import { hex4 } from '../../visor/comun/hash'
import { type Mapa, nuevo, pegar } from '../hud/mapa'
import type { Paquete } from '../paquete'
import { png } from '../png'
import { ACENTOS, LETRAS } from '../textos/letras'

const ALTO = 10
/** Room over the capitals for accents. */
const SOBRE = 2
const BLANCO = 4
const GRANDE = 4
const TINTA = [236, 228, 206] as const

const MARCAS: Record<string, string> = { '\u0301': '´', '\u0303': '~' }

/** `aire`: columns between letters. */
export function escribir(texto: string, aire: number): Mapa {
  const letras = [...texto.normalize('NFD')]
  const partes: { m: Mapa; x: number; y: number }[] = []
  let x = 0
  let antes = 0
  for (const c of letras) {
    const acento = ACENTOS.get(MARCAS[c] ?? '')
    const m = acento ?? LETRAS.get(c)
    if (acento) {
      const ancho = x - aire - antes
      partes.push({ m: acento, x: antes + ((ancho - acento.w) >> 1), y: 1 })
    } else if (m) {
      antes = x
      partes.push({ m, x, y: SOBRE })
      x += m.w + aire
    } else if (c === ' ') x += BLANCO + aire
    else throw new Error(`no letter for ${c}`)
  }
  const t = nuevo(x - aire, ALTO + SOBRE)
  for (const { m, x, y } of partes) pegar(t, m, x, y, 1)
  return t
}

function pintar({ w, h, px }: Mapa, k: number): Uint8Array {
  const rgba = new Uint8Array(w * h * k * k * 4)
  for (let y = 0; y < h * k; y++)
    for (let x = 0; x < w * k; x++)
      if (px[Math.floor(y / k) * w + Math.floor(x / k)]) rgba.set([...TINTA, 255], (y * w * k + x) * 4)
  return png(w * k, h * k, rgba)
}

export interface Rotulo {
  en: string
  es: string
  /** Times the letters' own size. */
  zoom: number
}

/** What a translated caption changes: its picture, and where it stands so that it stays centred. */
export interface Traducida {
  png: string
  w: number
  h: number
  desp: Record<number, [number, number]>
}

/** Writes the pictures; answers the caption's size in the frame, and its translation. */
export function escribirRotulo(
  p: Paquete,
  numero: number,
  id: number,
  { en, es, zoom }: Rotulo,
): { clave: string; png: string; w: number; h: number; traducida: Traducida | null } {
  const clave = hex4(id)
  const ruta = `demos/${numero}/tex_${clave}.png`
  const m = escribir(en, zoom > 1 ? 2 : 1)
  p.escribir(ruta, pintar(m, 1))
  p.escribir(`telops/x4/${ruta}`, pintar(m, GRANDE * zoom))
  const base = { clave, png: ruta, w: m.w * zoom, h: m.h * zoom }
  if (es === en) return { ...base, traducida: null }
  const t = escribir(es, zoom > 1 ? 2 : 1)
  const suya = `tex_${clave}.png`
  p.escribir(`idiomas/es/texturas/${suya}`, pintar(t, GRANDE * zoom))
  const dx = Math.round((base.w - t.w * zoom) / 2)
  return { ...base, traducida: { png: suya, w: t.w * zoom, h: t.h * zoom, desp: { [numero]: [dx, 0] } } }
}

// The pictures that the player takes with the camera: a small list that outlives the page, and the test whether
// something was in the picture.
import { entero, esRegistro, lista, listaDe, numero, texto } from '../comun/leer'
import { borrar, guardar, leerJson } from '../comun/preferencias'
import { limitar } from '../comun/unidades'
import { ALMACEN } from '../partida'

export interface Foto {
  /** 1..16, unique in the list. */
  n: number
  /** Typed in the album. */
  nombre: string
  /** Red, green and blue, each −100..100. */
  ajuste: [r: number, g: number, b: number]
  /** Code of the hidden thing that it shows; 0 none. */
  fantasma: number
  /** JPEG as a data URL. */
  img: string
}

/** Whatever a canvas can draw and that knows its own size. */
export type Imagen = HTMLCanvasElement | HTMLImageElement | ImageBitmap

export const MAX_FOTOS = 16
export const MAX_NOMBRE = 16
export const ANCHO_FOTO = 288
export const ALTO_FOTO = 176
const CALIDAD = 0.82

/** Half the console's screen and half of what counts as photographed, in its pixels. */
const MEDIA_PANTALLA = { x: 160, y: 112 }
const MEDIO_CUADRO = { x: 192, y: 152 }

const clave = () => `${ALMACEN.prefijo}qvr_fotos`

function leerFoto(v: unknown, i: number): Foto | null {
  if (!esRegistro(v) || typeof v.img !== 'string') return null
  const [r, g, b] = lista(v.ajuste).map(c => limitar(Math.round(numero(c)), -100, 100))
  return {
    n: entero(v.n, i + 1, 1, MAX_FOTOS),
    nombre: texto(v.nombre).slice(0, MAX_NOMBRE),
    ajuste: [r ?? 0, g ?? 0, b ?? 0],
    fantasma: entero(v.fantasma, 0, 0),
    img: v.img,
  }
}

/** A new list, oldest first. */
export function leerFotos(): Foto[] {
  let i = 0
  return listaDe(leerJson(clave()), v => leerFoto(v, i++)).slice(-MAX_FOTOS)
}

/**
 * Stores the list; a browser without room for all of it keeps the newest, and the list itself then loses the same
 * ones. Refused altogether, it stays whole for as long as the page lives.
 */
export function guardarFotos(fotos: Foto[]): boolean {
  for (let sobran = 0; sobran < fotos.length; sobran++) {
    if (!guardar(clave(), JSON.stringify(fotos.slice(sobran)))) continue
    fotos.splice(0, sobran)
    return true
  }
  if (!fotos.length) borrar(clave())
  return false
}

/** The lowest number that no photo has; 0 when all are taken. */
export function numeroLibre(fotos: readonly Foto[]): number {
  for (let n = 1; n <= MAX_FOTOS; n++) if (!fotos.some(f => f.n === n)) return n
  return 0
}

/** Adds a photo at the end; a full album gives up its oldest one. */
export function agregarFoto(fotos: Foto[], datos: Partial<Foto> & Pick<Foto, 'img'>): Foto {
  if (fotos.length >= MAX_FOTOS) fotos.shift()
  const foto: Foto = { n: numeroLibre(fotos) || 1, nombre: '', ajuste: [0, 0, 0], fantasma: 0, ...datos }
  fotos.push(foto)
  guardarFotos(fotos)
  return foto
}

/** The middle of an image in the album's shape, as a JPEG data URL. */
export function recortarFoto(imagen: Imagen, calidad = CALIDAD): string {
  const lienzo = document.createElement('canvas')
  lienzo.width = ANCHO_FOTO
  lienzo.height = ALTO_FOTO
  const { width: w, height: h } = imagen
  const k = Math.min(w / ANCHO_FOTO, h / ALTO_FOTO)
  const [sw, sh] = [ANCHO_FOTO * k, ALTO_FOTO * k]
  lienzo.getContext('2d')?.drawImage(imagen, (w - sw) / 2, (h - sh) / 2, sw, sh, 0, 0, ANCHO_FOTO, ALTO_FOTO)
  return lienzo.toDataURL('image/jpeg', calidad)
}

/**
 * Whether a projected point was photographed: a little beyond the edges still counts. `x` and `y` run over the view
 * from −1 to 1, `z` is the depth before the camera.
 */
export function puntoEnCuadro(p: { x: number; y: number; z: number } | null | undefined): boolean {
  return (
    !!p &&
    p.z > 0 &&
    Math.abs(p.x) <= MEDIO_CUADRO.x / MEDIA_PANTALLA.x &&
    Math.abs(p.y) <= MEDIO_CUADRO.y / MEDIA_PANTALLA.y
  )
}

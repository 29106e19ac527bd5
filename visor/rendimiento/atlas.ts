// Atlases: many small textures copied into one picture, each with a border that repeats its edge.
import { DataTexture, type Texture, type WebGLRenderer } from 'three'
import { mensajeDe } from '../comun/registro'
import { BORDE } from './borde'
import { copiar, type Hueco } from './copiar'
import { empaquetar, type Lugar, type Plan } from './empaquetar'
import { armarAparte, numeroImagen } from './imagenes'
import { CUENTA } from './rend'
import { texeles } from './texeles'
import { claseDe, type Tamaño, tamañoDe } from './textura'

/** Largest side; phones and headsets take twice as much, but memory is short there. */
const MAX_ATLAS = 2048
const MIN_ANCHO = 64

/** Where a texture went; numbers are texels. */
export interface EnAtlas {
  atlas: DataTexture
  W: number
  H: number
  x: number
  y: number
  w: number
  h: number
}

export interface Pieza extends Tamaño {
  t: Texture
}

/** Distinct textures of each class, in the order in which they were first seen. */
export type Clases = Map<string, Pieza[]>

export function clasificar(texturas: Iterable<Texture>): Clases {
  const clases: Clases = new Map()
  for (const t of new Set(texturas)) {
    const tam = tamañoDe(t)
    if (!tam) continue
    const clase = claseDe(t)
    const lista = clases.get(clase)
    const pieza = { t, ...tam }
    if (lista) lista.push(pieza)
    else clases.set(clase, [pieza])
  }
  return clases
}

const potencia = (n: number): number => 2 ** Math.ceil(Math.log2(n))

/** The next atlas for these textures: all of them, or as many as fit. */
function planear(resto: readonly Pieza[]): (Plan<Pieza> & { W: number }) | null {
  const area = resto.reduce((s, p) => s + (p.width + 2 * BORDE) * (p.height + 2 * BORDE), 0)
  const W = Math.min(MAX_ATLAS, Math.max(MIN_ANCHO, potencia(Math.ceil(Math.sqrt(area)))))
  const plan = empaquetar(resto, W, MAX_ATLAS)
  if (plan) return { ...plan, W }
  const ancho = W < MAX_ATLAS ? empaquetar(resto, MAX_ATLAS, MAX_ATLAS) : null
  if (ancho) return { ...ancho, W: MAX_ATLAS }
  let mejor: Plan<Pieza> | null = null
  const caben: Pieza[] = []
  for (const p of [...resto].sort((a, b) => b.height - a.height)) {
    caben.push(p)
    const con = empaquetar(caben, MAX_ATLAS, MAX_ATLAS)
    if (con) mejor = con
    else caben.pop()
  }
  return mejor && { ...mejor, W: MAX_ATLAS }
}

/** One atlas for each class holds them all. */
export const cabenJuntas = (clases: Clases): boolean =>
  [...clases.values()].every(c => planear(c)?.lugares.length === c.length)

const hueco = ({ pieza: { width: w, height: h }, x, y }: Lugar<Pieza>): Hueco => ({ x, y, w, h })

/** By the worker: it has most pictures already. */
async function pedirDatos(lugares: readonly Lugar<Pieza>[], W: number, H: number, R: WebGLRenderer) {
  const bytes = await texeles(
    lugares.flatMap(({ pieza: { t } }) => (numeroImagen(t) === undefined ? t : [])),
    R,
  )
  const piezas = lugares.flatMap(l => {
    const de = numeroImagen(l.pieza.t) ?? bytes.get(l.pieza.t)
    return de === undefined ? [] : { ...hueco(l), de }
  })
  return piezas.length === lugares.length ? armarAparte(W, H, piezas) : null
}

async function hacerDatos(lugares: readonly Lugar<Pieza>[], W: number, H: number, R: WebGLRenderer) {
  const bytes = await texeles(
    lugares.map(l => l.pieza.t),
    R,
  )
  const datos = new Uint8Array(W * H * 4)
  const palabras = new Uint32Array(datos.buffer)
  for (const l of lugares) {
    const suyos = bytes.get(l.pieza.t)
    if (!suyos) throw new Error(`no picture in ${l.pieza.t.name}`)
    copiar(palabras, W, hueco(l), suyos)
  }
  return datos
}

async function componer(
  { lugares, W, alto }: Plan<Pieza> & { W: number },
  R: WebGLRenderer,
  nombre: string,
): Promise<DataTexture> {
  const H = potencia(alto)
  const aparte = lugares.some(l => numeroImagen(l.pieza.t) !== undefined)
  const datos = (aparte ? await pedirDatos(lugares, W, H, R) : null) ?? (await hacerDatos(lugares, W, H, R))
  const atlas = new DataTexture(datos, W, H)
  const { colorSpace, magFilter, minFilter, anisotropy } = lugares[0].pieza.t
  Object.assign(atlas, { colorSpace, magFilter, minFilter, anisotropy })
  atlas.name = `atlas:${nombre}:${CUENTA.atlas.length}`
  atlas.needsUpdate = true
  CUENTA.atlas.push({ nombre, w: W, h: H, texturas: lugares.length })
  return atlas
}

/** Builds the atlases of all classes. Textures without a place are missing from the answer. */
export async function armarAtlases(
  clases: Clases,
  R: WebGLRenderer,
  nombre: string,
  lugares = new Map<Texture, EnAtlas>(),
): Promise<Map<Texture, EnAtlas>> {
  for (const clase of clases.values()) {
    let resto = clase
    while (resto.length) {
      const plan = planear(resto)
      if (!plan) break
      try {
        const atlas = await componer(plan, R, nombre)
        const { width: W, height: H } = atlas.image
        for (const { pieza, x, y } of plan.lugares)
          lugares.set(pieza.t, { atlas, W, H, x, y, w: pieza.width, h: pieza.height })
      } catch (e) {
        console.warn('rendimiento: no se pudo armar el atlas', nombre, mensajeDe(e))
      }
      const puestas = new Set(plan.lugares.map(l => l.pieza))
      resto = resto.filter(p => !puestas.has(p))
    }
  }
  return lugares
}

// Sight files: drawings of a few lines, polygons and words on a frame of 320 × 240, whose corners fly in when the
// sight is raised. Read once for the whole run.
import { entero, esRegistro, lista, listaDe, numeros, type Registro, texto } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { trasCarga } from '../comun/tras_carga'
import type { Tinte } from '../hud'

/** Frame in which the corner starts to move, frame in which it rests, and its way: quarters of a unit a frame. */
type Entrada = readonly [desde: number, hasta: number, mx: number, my: number]

export interface Primitiva {
  tipo: 'poly' | 'texto' | 'linea'
  /** x and y by turns, in units of the frame. */
  v: readonly number[]
  /** For each corner; null for one that stands still. */
  anim: readonly (Entrada | null)[]
  /** Hidden for the second number of frames out of the first. */
  parpadeo: readonly [cada: number, oculta: number] | null
  /** One, or with `gouraud` one for each corner. */
  colores: readonly [Tinte, ...Tinte[]]
  gouraud: boolean
  semi: boolean
  /** How a half transparent one meets the picture; 2 takes light away. */
  abr: number
  texto: string
  /** Layers shift while the view turns. */
  capa: number
}

export interface Vistel {
  /** Length of the entry in frames. */
  cuadros: number
  /** Drawn from the last to the first, words afterwards. */
  prims: Primitiva[]
}

/** More than any drawing needs. */
const MAX = { prims: 4000, vertices: 64, cuadros: 600, coordenada: 8192 } as const

function leerColor(v: unknown): Tinte | null {
  const [r, g, b] = numeros(v, 0, 255)
  return r === undefined || g === undefined || b === undefined ? null : [r, g, b]
}

function leerEntrada(v: unknown): Entrada | null {
  const [desde, hasta, mx, my] = numeros(v, -MAX.coordenada, MAX.coordenada)
  return desde === undefined || hasta === undefined || mx === undefined || my === undefined
    ? null
    : [desde, hasta, mx, my]
}

function leerPrimitiva(r: unknown): Primitiva | null {
  if (!esRegistro(r)) return null
  const puntos = lista(r.v).map(p => numeros(p, -MAX.coordenada, MAX.coordenada))
  if (!puntos.length || puntos.length > MAX.vertices || puntos.some(p => p.length !== 2)) return null
  const tipo = r.tipo === 'poly' || r.tipo === 'texto' ? r.tipo : 'linea'
  if (tipo === 'poly' && puntos.length !== 3 && puntos.length !== 4) return null
  const [cada = 0, oculta = 0] = numeros(r.parpadeo, 0)
  const anim = lista(r.anim)
  return {
    tipo,
    v: puntos.flat(),
    anim: puntos.map((_, n) => leerEntrada(anim[n])),
    parpadeo: cada > 0 && oculta > 0 ? [cada, oculta] : null,
    ...leerColores(r, puntos.length),
    semi: r.semi === true,
    abr: entero(r.abr, 0, 0, 3),
    texto: texto(r.texto),
    capa: 0,
  }
}

const BLANCO: Tinte = [255, 255, 255]

function leerColores(r: Registro, vertices: number): Pick<Primitiva, 'colores' | 'gouraud'> {
  const [primero, ...otros] = r.gouraud === true ? listaDe(r.color, leerColor) : []
  if (primero && otros.length === vertices - 1) return { colores: [primero, ...otros], gouraud: true }
  return { colores: [primero ?? leerColor(r.color) ?? BLANCO], gouraud: false }
}

/** What a sight file says; null when it is none. */
export function leerVistel(v: unknown): Vistel | null {
  if (!esRegistro(v) || !Array.isArray(v.prims)) return null
  return {
    cuadros: entero(v.cuadros, 0, 0, MAX.cuadros),
    prims: listaDe(v.prims.slice(0, MAX.prims), leerPrimitiva),
  }
}

const pedidos = new Map<string, Promise<Vistel | null>>()

async function traer(ruta: string): Promise<Vistel | null> {
  await trasCarga()
  try {
    const r = await fetch(ruta)
    if (!r.ok) throw new Error(`answer ${r.status}`)
    const dibujo = leerVistel(await r.json())
    if (!dibujo) throw new Error('not a sight')
    return dibujo
  } catch (e) {
    registrarError('mira', `${ruta}: ${mensajeDe(e)}`)
    return null
  }
}

/** The drawing of that name; null when it can't be had, and the sight stays away. */
export function cargarVistel(nombre: string, base = 'assets/'): Promise<Vistel | null> {
  const ruta = `${base}hud/vistel/${nombre}.json`
  let p = pedidos.get(ruta)
  if (!p) pedidos.set(ruta, (p = traer(ruta)))
  return p
}

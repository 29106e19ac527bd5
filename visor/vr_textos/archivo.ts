// The briefings in other languages: one file for each, asked for once and found by the English words.
import { entero, listaDe, mapaDe, nombreSeguro, registro, rutaSegura } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { alCambiarIdioma, idioma } from '../idioma'

/** A text in another language. */
export interface Entrada {
  /** Its lines in the codes of the language's font. */
  tj: string[]
  /** Lines that its window needs, when more than it has; 0 for none. */
  n: number
  /** Width of its window; 0 for the English one's. */
  w: number
  /** Glyphs that only this text has. */
  g: unknown
  /** The same lines as plain text, where the small letters of the menu can write them. */
  l: string[] | null
}

export interface Traduccion {
  /** Code of the language. */
  k: string
  e: Entrada
  /** Folder of the font. */
  fuente: string
}

interface Archivo {
  ventanas: ReadonlyMap<string, Entrada>
  fuente: string
}

const CARPETA = 'vr/disco/idiomas/'
const FUENTES: Record<string, string | undefined> = { ja: 'ja/ui/' }
const EUROPEA = 'eu/ui/'
/** The small frame has no more lines, and isn't wider. */
const MAX_LINEAS = 40
const MAX_ANCHO = 320

let base = 'assets/'
/** By language; null while a file is on its way, and for one that can't be had. */
const archivos = new Map<string, Archivo | null>()

const lineas = (v: unknown): string[] => listaDe(v, l => (typeof l === 'string' ? l : null))

function leerEntrada(v: unknown): Entrada | null {
  const { tj, n, w, g, l } = registro(v)
  if (!Array.isArray(tj)) return null
  return {
    tj: lineas(tj),
    n: entero(n, 0, 0, MAX_LINEAS),
    w: entero(w, 0, 0, MAX_ANCHO),
    g,
    l: Array.isArray(l) ? lineas(l) : null,
  }
}

async function pedir(k: string): Promise<void> {
  archivos.set(k, null)
  const url = `${base}${CARPETA}${k}.json`
  try {
    const r = await fetch(url)
    // A pack need not have it: its rooms speak English then.
    if (r.status === 404) return
    if (!r.ok) throw new Error(`answer ${r.status}`)
    const d = registro(await r.json())
    archivos.set(k, {
      ventanas: mapaDe(d.ventanas, leerEntrada),
      fuente: rutaSegura(d.fuente) ?? FUENTES[k] ?? EUROPEA,
    })
  } catch (e) {
    registrarError('vr', `${url}: ${mensajeDe(e)}`)
  }
}

/** Asks for the file of the player's language. */
export function precargar(): void {
  const k = idioma.texto
  if (k !== 'en' && nombreSeguro(k) && !archivos.has(k)) void pedir(k)
}

/** `b`: where the data pack lies. */
export function iniciar(b?: string): void {
  if (b !== undefined) base = b
  void idioma.iniciar().then(precargar)
}

/** An English text in the player's language; null where there is none, or not yet. */
export function traduccion(cuerpo: readonly string[]): Traduccion | null {
  const k = idioma.texto
  if (k === 'en' || cuerpo.length === 0) return null
  precargar()
  const archivo = archivos.get(k)
  const e = archivo?.ventanas.get(cuerpo.join('\n'))
  return archivo && e ? { k, e, fuente: `${base}${CARPETA}${archivo.fuente}` } : null
}

if (typeof window !== 'undefined')
  alCambiarIdioma(papel => {
    if (papel === 'texto') void idioma.iniciar().then(precargar)
  })

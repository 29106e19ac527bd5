// Pictures that carry text, in the player's language: credits, titles, labels. Those that name a speaker follow the
// language that he hears, all others the one that he reads. What a language lacks stays as it is in English.
import { esNumero, listaDe, mapaDe, numero, registro, rutaSegura, texto } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { alCambiarIdioma, idioma } from '../idioma'

const BASE = 'en'

interface Entrada {
  /** File name in the language's `texturas/`; absent where only the place changes. */
  png: string | undefined
  /** Size in the 320-wide frame. */
  w: number
  h: number
  voz: boolean
  /** By scene: how far the caption moves there. */
  desp: ReadonlyMap<string, readonly [dx: number, dy: number]>
}

/** One line of credits that a level script shows. */
export interface LineaCredito {
  img: string
  x: number
  y: number
  espera?: number
  dur?: number
  /** Its language has been chosen. */
  sinIdioma?: boolean
}

interface Indice {
  k: string
  texturas: ReadonlyMap<string, Entrada>
  /** Credits of the scripts: which list stands for which lines. */
  muelle: { usa: ReadonlyMap<string, string>; lista: ReadonlyMap<string, LineaCredito[]> } | null
}

/** What is in force; changes only once a language's index has been read. */
export const actual: { texto: Indice | null; voz: Indice | null } = { texto: null, voz: null }

// ---------------------------------------------------------------- reading

function entrada(v: unknown): Entrada {
  const e = registro(v)
  return {
    png: rutaSegura(e.png),
    w: numero(e.w, 0, 0, 4096),
    h: numero(e.h, 0, 0, 4096),
    voz: e.voz === true,
    desp: mapaDe(e.desp, d => {
      const [x, y] = Array.isArray(d) ? d : []
      return esNumero(x) && esNumero(y) ? ([x, y] as const) : null
    }),
  }
}

function linea(v: unknown): LineaCredito | null {
  const l = registro(v)
  const img = rutaSegura(l.img)
  return img ? { img, x: numero(l.x), y: numero(l.y), espera: numero(l.espera), dur: numero(l.dur) } : null
}

function leerIndice(v: unknown, k: string): Indice {
  const i = registro(v)
  const m = registro(i.muelle)
  return {
    k,
    texturas: mapaDe(i.texturas, entrada),
    muelle:
      m.usa && m.lista
        ? {
            usa: mapaDe(m.usa, n => (esNumero(n) ? String(n) : texto(n) || null)),
            lista: mapaDe(m.lista, l => listaDe(l, linea)),
          }
        : null,
  }
}

const indices = new Map<string, Promise<Indice | null>>()

async function traer(k: string): Promise<Indice | null> {
  const url = `${idioma.carpeta(k)}texturas/indice.json`
  try {
    const r = await fetch(url)
    return r.ok ? leerIndice(await r.json(), k) : null
  } catch (e) {
    registrarError('idioma', `${url}: ${mensajeDe(e)}`)
    return null
  }
}

function indiceDe(k: string): Promise<Indice | null> {
  if (k === BASE) return Promise.resolve(null)
  let i = indices.get(k)
  if (!i) indices.set(k, (i = traer(k)))
  return i
}

const imagenes = new Map<string, HTMLImageElement>()

function imagen(url: string): HTMLImageElement {
  let img = imagenes.get(url)
  if (!img) {
    img = new Image()
    img.decoding = 'async'
    img.src = url
    imagenes.set(url, img)
  }
  return img
}

const urlDe = (k: string, png: string) => `${idioma.carpeta(k)}texturas/${png}`

let turno = 0

async function preparar(): Promise<typeof actual> {
  const mio = ++turno
  await idioma.iniciar()
  const [escrito, hablado] = await Promise.all([indiceDe(idioma.texto), indiceDe(idioma.voz)])
  // Meanwhile he may have chosen again.
  if (mio !== turno) return actual
  actual.texto = escrito
  actual.voz = hablado
  // All at once, so that drawing never waits.
  for (const i of new Set([escrito, hablado]))
    for (const { png } of i?.texturas.values() ?? []) if (i && png) imagen(urlDe(i.k, png))
  return actual
}

/** The pending preparation; a new one with every change of language. */
export let listo: Promise<typeof actual> =
  typeof document === 'undefined' ? Promise.resolve(actual) : preparar()

if (typeof document !== 'undefined')
  alCambiarIdioma(() => {
    listo = preparar()
  })

// ---------------------------------------------------------------- looking up

/** The first entry that counts: each language answers only for what is its own to say. */
function buscar(clave: string, vale: (e: Entrada) => boolean): { k: string; e: Entrada } | null {
  for (const papel of ['voz', 'texto'] as const) {
    const i = actual[papel]
    const e = i?.texturas.get(clave)
    if (i && e && e.voz === (papel === 'voz') && vale(e)) return { k: i.k, e }
  }
  return null
}

export interface Reemplazo {
  url: string
  img: HTMLImageElement
  w: number
  h: number
  /** It can be drawn. */
  listo: boolean
}

/** The picture of the player's language in place of the one with this name; null where the first holds. */
export function reemplazo(nombre: string | null | undefined): Reemplazo | null {
  if (!nombre) return null
  const hay = buscar(nombre.replace(/\.pcx$/i, '').replace(/^tex_/, ''), e => e.png !== undefined)
  if (!hay?.e.png) return null
  const url = urlDe(hay.k, hay.e.png)
  const img = imagen(url)
  return { url, img, w: hay.e.w, h: hay.e.h, listo: img.complete && img.naturalWidth > 0 }
}

/** The number in the name of a caption's picture. */
export const hashDeRuta = (png: string): string | null => /tex_([0-9a-f]{4})\.png$/.exec(png)?.[1] ?? null

/** How far a caption moves in its scene, in pixels of the frame. */
export function desplazamiento(png: string): readonly [dx: number, dy: number] | null {
  const [, escena, hash] = /^demos\/(\d+)\/tex_([0-9a-f]{4})\.png$/.exec(png) ?? []
  if (!escena || !hash) return null
  return buscar(hash, () => true)?.e.desp.get(escena) ?? null
}

/** The credits that a script shows, as the language that the player hears has them. */
export function telopsGuion<T extends LineaCredito>(lineas: readonly T[]): (T | LineaCredito)[] {
  const muelle = actual.voz?.muelle
  const cual = muelle?.usa.get(lineas.map(l => l.img).join('|'))
  const suyas = cual === undefined ? lineas : (muelle?.lista.get(cual) ?? [])
  return suyas.map(l => ({ ...l, sinIdioma: true }))
}

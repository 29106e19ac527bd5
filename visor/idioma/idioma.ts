// Which language the player reads and which he hears, chosen apart. Only texts and voices vary; whatever a
// language lacks comes in English.
import { mapaDe, nombreSeguro, registro, texto } from '../comun/leer'
import { guardar, leer } from '../comun/preferencias'
import { mensajeDe, registrar, registrarError } from '../comun/registro'
import { BASE, type DondeVoz, leerMapa, type MapaVoces, resolver } from './voces'

declare global {
  interface Window {
    qvrIdioma: Idioma
  }
}

export type Papel = 'texto' | 'voz'

export interface Lengua {
  nombre: string
  /** The pack has its texts. */
  texto: boolean
  /** The pack has its voices. */
  voz: boolean
  /** What it calls places, by stage; the others keep the pack's own name. */
  lugares?: ReadonlyMap<string, string>
}

const NOMBRES = new Map([
  [BASE, 'ENGLISH'],
  ['es', 'CASTELLANO'],
  ['de', 'DEUTSCH'],
  ['it', 'ITALIANO'],
  ['ja', 'JAPONES'],
])
const CLAVES: Record<Papel, string> = { texto: 'hw_idioma_texto', voz: 'hw_idioma_voz' }
const PAPELES = ['texto', 'voz'] as const
const EVENTO = 'qvr:idioma'

function avisar(papel: Papel, valor: string): void {
  try {
    dispatchEvent(new CustomEvent(EVENTO, { detail: { clave: papel, valor } }))
  } catch {
    // outside a page nobody listens
  }
}

const nombreDe = (k: string) => NOMBRES.get(k) ?? k.toUpperCase()

/** A file that a pack may leave out: null without it. */
async function traer(url: string): Promise<unknown> {
  const r = await fetch(url)
  if (r.ok) return r.json()
  registrar('idioma', `${url}: ${r.status}`)
  return null
}

export class Idioma {
  /** Root of the data. */
  base = 'assets/'
  readonly lista = new Map<string, Lengua>([[BASE, { nombre: nombreDe(BASE), texto: true, voz: true }]])
  /** What the player chose, whether the pack has it or not. */
  readonly elegido: Record<Papel, string> = {
    texto: leer(CLAVES.texto, BASE),
    voz: leer(CLAVES.voz, BASE),
  }
  /** The pending read of the pack's languages; null before `iniciar`. */
  listo: Promise<this> | null = null
  private readonly mapas = new Map<string, Promise<MapaVoces>>()

  /** Reads the pack's languages, once. */
  iniciar(raiz?: string): Promise<this> {
    if (raiz !== undefined) this.base = raiz
    this.listo ??= this.leerIndice()
    return this.listo
  }

  private async leerIndice(): Promise<this> {
    const url = `${this.base}idiomas/indice.json`
    const antes = { texto: this.texto, voz: this.voz }
    try {
      const lenguas = mapaDe(registro(await traer(url)).idiomas, (v, k) => {
        const l = registro(v)
        return nombreSeguro(k)
          ? {
              nombre: texto(l.nombre) || nombreDe(k),
              texto: l.texto === true,
              voz: l.voz === true,
              lugares: mapaDe(l.lugares, n => texto(n) || null),
            }
          : null
      })
      for (const [k, l] of lenguas) this.lista.set(k, l)
    } catch (e) {
      registrarError('idioma', `${url}: ${mensajeDe(e)}`)
    }
    // What was written until now is in English.
    for (const papel of PAPELES) if (this[papel] !== antes[papel]) avisar(papel, this[papel])
    return this
  }

  /** The codes that can be chosen. */
  opciones(papel: Papel): string[] {
    return [...this.lista].filter(([k, l]) => k === BASE || l[papel]).map(([k]) => k)
  }

  nombre(k: string): string {
    return this.lista.get(k)?.nombre ?? nombreDe(k)
  }

  /** What the player's language calls a stage; undefined where it has no name of its own. */
  lugar(st: string): string | undefined {
    return this.lista.get(this.texto)?.lugares?.get(st)
  }

  /** The language of the texts: the chosen one when the pack has it. */
  get texto(): string {
    return this.efectivo('texto')
  }

  get voz(): string {
    return this.efectivo('voz')
  }

  private efectivo(papel: Papel): string {
    const k = this.elegido[papel]
    return this.lista.get(k)?.[papel] ? k : BASE
  }

  /** Chooses, stores and tells everybody. */
  poner(papel: Papel, k: string): void {
    if (!Object.hasOwn(CLAVES, papel)) return
    this.elegido[papel] = k
    guardar(CLAVES[papel], k)
    avisar(papel, k)
  }

  /** The next language of the role, or the one before with −1. */
  rotar(papel: Papel, dir = 1): string {
    const todas = this.opciones(papel)
    const n = Math.max(0, todas.indexOf(this.elegido[papel]))
    const k = todas.at((n + dir) % todas.length) ?? BASE
    this.poner(papel, k)
    return k
  }

  /** Where the language's data lies. */
  carpeta(k: string): string {
    return k === BASE ? this.base : `${this.base}idiomas/${k}/`
  }

  /** How the language numbers its voices; null for English, whose numbers are everybody's measure. */
  async mapa(k: string, raiz = this.base): Promise<MapaVoces | null> {
    if (k === BASE) return null
    const url = `${raiz}idiomas/${k}/vox/mapa.json`
    let m = this.mapas.get(url)
    if (!m) {
      m = traer(url)
        .catch(e => registrarError('idioma', `${url}: ${mensajeDe(e)}`))
        .then(leerMapa)
      this.mapas.set(url, m)
    }
    return m
  }

  /** The recordings of a voice to try, best first. `desde` is the language whose number `id` is. */
  resolverVoz(id: number, desde = BASE, voz = this.voz, raiz = this.base): Promise<DondeVoz[]> {
    return resolver(id, desde, voz, raiz, k => this.mapa(k, raiz))
  }
}

export const idioma = new Idioma()

if (typeof window !== 'undefined') {
  window.qvrIdioma = idioma
  void idioma.iniciar()
}

/** Calls `fn` at every change; answers the function that ends it. */
export function alCambiarIdioma(fn: (papel: Papel) => void): () => void {
  const oir = (e: Event) => {
    const clave = e instanceof CustomEvent ? registro(e.detail).clave : null
    if (clave === 'texto' || clave === 'voz') fn(clave)
  }
  addEventListener(EVENTO, oir)
  return () => removeEventListener(EVENTO, oir)
}

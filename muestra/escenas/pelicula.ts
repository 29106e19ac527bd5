// Directing a scene. Its director tells the shots in order, and in each of them what people do and say:
//
//   export const llegada = escena(110, 'bombas', p => {
//     const orvek = p.actor('orvek').en([0, 0, 13], 'norte')
//     p.toma(6, { ojo: [1.5, 1.7, 8], mira: orvek })
//     orvek.camina([0, 0, 9.4]).mira([0, 4, 0])
//     p.dice(orvek, 'They painted it.', 'La pintaron.')
//   })
//
// Nothing begins before the shot under which it is told. `filmar` turns this into the frames that the engine plays.
import { gzipSync } from 'node:zlib'
import { BLOQUE, CAMARA, type ModeloDemo, type TramoEfecto, VERSION } from '../../visor/demo/datos'
import type { Texto } from '../escenarios/aporte'
import { rutaDecorado } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import type { Paquete } from '../paquete'
import { codigos } from '../textos'
import { Actor, type Quien } from './actor'
import { encuadre, type Lugar, type Plano } from './camara'
import { escribirRotulo, type Rotulo, type Traducida } from './rotulo'
import { type Banda, type ConCalma, sonorizar } from './sonido'

const HZ = 30
/** Letters a second that a player reads, and seconds to find the line. */
const LECTURA = 16
const MIRADA = 0.9
const ENTRE = 0.25

/** Effects of the track. */
const EF = { entra: 3, sale: 4, rotulo: 5, sombra: 14 } as const
/** Bones between which a shadow lies: hip, right upper arm, both feet. */
const SOMBRA = { huesos: [0, 12, 15, 2], rgb: [26, 26, 26] }

export interface Dicho {
  t: number
  d: number
  quien: Actor | Voz
  texto: Texto
}
/** Who is only heard. */
export type Voz = 'orvek' | 'odrel' | 'mirta' | 'guardia' | 'guardia2'

/** A thing in somebody's hands; frames. */
interface EnManos {
  quien: Actor
  modelo: string
  desde: number
  hasta: number
}

export class Pelicula {
  readonly planos: Plano[] = []
  readonly actores: Actor[] = []
  readonly cosas: EnManos[] = []
  readonly dichos: Dicho[] = []
  readonly banda: Banda = { musica: null, viento: 0, ruidos: [] }
  readonly rotulos: (Rotulo & { t: number; d: number; y: number })[] = []
  readonly fundidos: { entra: boolean; t: number; dura: number }[] = []
  private callan = 0

  /** Seconds so far. */
  get dura(): number {
    const u = this.planos.at(-1)
    return u ? u.t0 + u.dura : 0
  }
  private get ahora(): number {
    return this.planos.at(-1)?.t0 ?? 0
  }

  actor(quien: Quien): Actor {
    const a = new Actor(quien, () => this.ahora)
    this.actores.push(a)
    return a
  }

  /** He holds it in both hands, from `despues` seconds into the shot to the shot's end. */
  enManos(quien: Actor, modelo: string, despues = 0): void {
    const [desde, hasta] = [this.ahora + despues, this.dura].map(t => Math.round(t * HZ))
    this.cosas.push({ quien, modelo: `actores/${modelo}.glb`, desde, hasta })
  }

  /** A shot, still or travelling from one place to another. */
  toma(segundos: number, de: Lugar, a: Lugar = de): void {
    this.planos.push({ t0: this.dura, dura: segundos, de, a })
  }

  /** A line, after those before it; stays as long as it takes to read. */
  dice(quien: Actor | Voz, en: string, es: string, despues = 0.5): void {
    const t = Math.max(this.ahora + despues, this.callan)
    const d = MIRADA + Math.max(en.length, es.length) / LECTURA
    this.callan = t + d + ENTRE
    this.dichos.push({ t, d, quien, texto: { en, es } })
    if (quien instanceof Actor) quien.habla(t, t + d - 0.5)
  }

  /** Words in the middle of the picture, `despues` seconds into the shot; `y` is a row of the 224 of the frame. */
  rotula(en: string, es: string, despues: number, op: { zoom?: number; y?: number; d?: number } = {}): void {
    const { zoom = 1, y = 150, d = 4 } = op
    this.rotulos.push({ en, es, zoom, y, d, t: this.ahora + despues })
  }

  /** Out of black, from the beginning of the shot. */
  aclara(segundos = 1): void {
    this.fundidos.push({ entra: true, t: this.ahora, dura: segundos })
  }
  /** Into black, at the end of the shot. */
  oscurece(segundos = 1): void {
    this.fundidos.push({ entra: false, t: this.dura - segundos, dura: segundos })
  }

  /** The stage's calm song plays from its beginning. */
  musica(de: ConCalma, volumen = 1): void {
    this.banda.musica = { de, volumen }
  }
  /** Wind all the while. */
  sopla(volumen: number): void {
    this.banda.viento = volumen
  }
  /** A noise at a time within the shot. */
  suena(que: Banda['ruidos'][number]['que'], despues = 0, volumen = 1): void {
    this.banda.ruidos.push({ que, t: this.ahora + despues, volumen })
  }
}

export interface Escena {
  numero: number
  st: string
  pelicula: Pelicula
}

export function escena(numero: number, st: string, dirigir: (p: Pelicula) => void): Escena {
  const pelicula = new Pelicula()
  dirigir(pelicula)
  const n = Math.round(pelicula.dura * HZ)
  for (const a of pelicula.actores) a.actuar(n)
  const ultimo = pelicula.dichos.at(-1)
  if (ultimo && ultimo.t + ultimo.d > pelicula.dura)
    throw new Error(
      `scene ${numero}: "${ultimo.texto.en}" lasts ${(ultimo.t + ultimo.d - pelicula.dura).toFixed(1)} s too long`,
    )
  return { numero, st, pelicula }
}

/** Every frame as the engine reads it. */
export function cuadros({ pelicula: p }: Escena): number[][] {
  const n = Math.round(p.dura * HZ)
  const mm = (v: V3) => v.map(x => Math.round(x * 1000))
  const gente = [...p.actores.map(a => a.bloques()), ...p.cosas.map(c => c.quien.bloquesDe(c))]
  return Array.from({ length: n }, (_, f) => {
    const t = (f + 0.5) / HZ
    const plano = p.planos.findLast(x => x.t0 <= t)
    if (!plano) throw new Error('a scene begins with a shot')
    const { ojo, mira, lente } = encuadre(plano, f)
    return [...mm(ojo), ...mm(mira), 0, lente, ...gente.flatMap(g => g[f])]
  })
}

/** Each value as its difference from the frame before, in 16 bits that may wrap. */
function codificar(todos: number[][]): Uint8Array {
  const stride = todos[0].length
  const v = new Int16Array(todos.length * stride)
  todos.forEach((c, i) => {
    for (let k = 0; k < stride; k++) v[i * stride + k] = c[k] - (todos[i - 1]?.[k] ?? 0)
  })
  return gzipSync(new Uint8Array(v.buffer))
}

/** Captions of the pack in Spanish, by their key. */
const anotar = (p: Paquete, clave: string, t: Traducida) => p.anotar('texturas', clave, t)

/** Any other picture that carries words, under the name by which the engine asks for it. */
export function traducir(p: Paquete, clave: string, png: string, w: number, h: number): void {
  anotar(p, clave, { png, w, h, desp: {} })
}

/** Once, after all scenes. */
export function escribirTraducidas(p: Paquete): void {
  p.json('idiomas/es/texturas/indice.json', { texturas: p.tabla('texturas') })
  // Every caption is a drawing.
  p.json('telops/textos.json', {})
}

const redondo = (n: number) => Math.round(n * 1000) / 1000

export function filmar(p: Paquete, e: Escena): void {
  const { numero, st, pelicula } = e
  const todos = cuadros(e)
  const n = todos.length
  for (const c of todos)
    if (c.some(v => Math.abs(v) > 32767)) throw new Error(`scene ${numero}: a place beyond 32 m`)
  const huesos = 16
  const largo = BLOQUE.huesos + 3 * huesos
  const modelos: ModeloDemo[] = pelicula.actores.map((a, i) => {
    const offset = CAMARA.valores + i * largo
    return {
      glb: a.papel.modelo,
      nombre: a.quien,
      tipo: i + 1,
      visible_cuadros: todos.filter(c => c[offset]).length,
      ...{ offset, huesos, t0: [0, 0, 0] },
    }
  })
  const sombras = modelos.map(m => m.tipo)
  let offset = CAMARA.valores + modelos.length * largo
  for (const { modelo, desde, hasta } of pelicula.cosas) {
    const tipo = modelos.length + 1
    modelos.push({
      ...{ glb: modelo, nombre: modelo, tipo, visible_cuadros: hasta - desde },
      ...{ offset, huesos: 0, t0: [0, 0, 0] },
    })
    offset += BLOQUE.huesos
  }
  const efectos: TramoEfecto[] = []
  const efecto = (tipo: number, c0: number, c1: number, d: TramoEfecto['d']) =>
    efectos.push({ tipo, id: efectos.length + 1, c0, c1, n: '', d, p: [] })
  for (const { entra, t, dura } of pelicula.fundidos) {
    const c0 = Math.min(n, Math.round(t * HZ) + 1)
    efecto(entra ? EF.entra : EF.sale, c0, entra ? c0 : n, { cuadros: Math.round(dura * HZ) })
  }
  const texturas: Record<string, { png: string; w: number; h: number }> = {}
  pelicula.rotulos.forEach((r, i) => {
    const id = numero * 16 + i
    const { clave, traducida, ...t } = escribirRotulo(p, numero, id, r)
    texturas[clave] = t
    if (traducida) anotar(p, clave, traducida)
    const c0 = Math.round(r.t * HZ) + 1
    const reload = Math.round(r.d * HZ)
    efecto(EF.rotulo, c0, c0, { tex: id, tex2: id, reload, x: Math.round((320 - t.w) / 2), y: r.y })
  })
  for (const modelo of sombras) efecto(EF.sombra, 1, n, { modelo, ...SOMBRA })

  const carpeta = `demos/${numero}`
  const decorado = rutaDecorado(st)
  const dichos = pelicula.dichos.map(x => ({ ...x, t: redondo(x.t), d: redondo(x.d) }))
  p.escribir(`${carpeta}/cuadros.bin`, codificar(todos))
  p.json(`${carpeta}/demo.json`, {
    version: VERSION,
    n_cuadros: n,
    cuadros: { archivo: 'cuadros.bin', stride: todos[0].length },
    modelos,
    mapas: p.leer(decorado) ? [{ glb: decorado, nombre: 'decorado' }] : [],
    contexto: st,
    efectos,
    subtitulos: dichos.map(({ t, d, texto }) => ({ t, d, texto: texto.en })),
    texturas,
    audio: sonorizar(p, carpeta, pelicula, t => {
      const [x, y, z] = todos[Math.min(n - 1, Math.floor(t * HZ))]
      return [x / 1000, y / 1000, z / 1000]
    }),
  })
  if (dichos.length)
    p.json(`idiomas/es/demos/${numero}.json`, {
      subtitulos: dichos.map(({ t, d, texto }) => ({
        ...{ t, d, texto: texto.es },
        ...{ tj: codigos(texto.es, 'subtitulo'), glifos: [] },
      })),
      fuente: 'vocast/ui',
    })
}

// The words in which calls are written: lines as plain values, and between them what the player may choose, what
// depends on the night so far, and what the call does. See `muestra/escenarios/salina/radio.ts`.
import { hex4 } from '../../visor/comun/hash'
import type { Evento } from '../../visor/vocast'
import type { Argumento } from '../../visor/vocast_zsl'
import { enCadaIdioma, type Texto } from '../escenarios/aporte'
import type { Paquete } from '../paquete'
import { AREAS, codigos, type Lugar, numeroArea } from '../textos'
import { CARAS } from './caras'
import { FRECUENCIA, GENTE, type Linea, NOMBRE, type Persona } from './gente'
import { escribirVoz } from './hablar'

interface Opcion {
  t: Texto
  sigue: Charla
}
interface Rama {
  cond: Argumento
  sigue: Charla
}
type Trozo =
  | Linea
  | { pregunta: readonly Opcion[] }
  | { ramas: readonly Rama[] }
  | { azar: readonly Charla[] }
  | { contacto: keyof typeof FRECUENCIA }
  | { guarda: keyof typeof AREAS }
  | { anota: { var: string } }
export type Charla = readonly Trozo[]

/** One of the answers that Orvek may choose, and what comes of it. */
export const opcion = (en: string, es: string, ...sigue: Charla): Opcion => ({ t: { en, es }, sigue })
export const pregunta = (...opciones: Opcion[]): Trozo => ({ pregunta: opciones })
/** The first of the branches that holds: `segun(cuando(x, …), siNo(…))`. */
export const segun = (...ramas: Rama[]): Trozo => ({ ramas })
export const cuando = (cond: Argumento, ...sigue: Charla): Rama => ({ cond, sigue })
export const siNo = (...sigue: Charla): Rama => ({ cond: null, sigue })
/** One of them, each time anew. */
export const alAzar = (...charlas: Charla[]): Trozo => ({ azar: charlas })
/** Puts a frequency into the radio's memory. */
export const contacto = (quien: keyof typeof FRECUENCIA): Trozo => ({ contacto: quien })
/** Opens the save page. */
export const guarda = (st: keyof typeof AREAS): Trozo => ({ guarda: st })
/** Sets a flag. */
export const anota = (bandera: { var: string }): Trozo => ({ anota: bandera })

const MAYOR = 13
const PONER = 20
/** Where the scripts find each weapon and each item that the player carries. */
const palabra = (n: number) => ({ var: `$w:L${hex4(n * 2)}` })
const tiene = (n: number): Argumento => ({ expr: [palabra(n), -1, { op: MAYOR }] })
export const llevaArma = (id: number): Argumento => tiene(17 + id)
export const lleva = (id: number): Argumento => tiene(37 + id)

const RESULTADO = { var: '$w:L000a' }
/** Weight of each of several talks: with small ones the first would come more often. */
const PESO = 100
/** Voices of one call. */
const VOCES = 100

/** Writes one language of a call, and its voices the first time. */
class Redaccion {
  private voz = 0
  readonly presentes = new Set<Persona>()

  constructor(
    private readonly p: Paquete,
    private readonly code: number,
    private readonly decir: (t: Texto) => string,
    /** Voices that the other language has brought already. */
    private readonly escritas: Set<number>,
  ) {}

  eventos(charla: Charla): Evento[] {
    const hechos: Evento[] = []
    let lineas: Linea[] = []
    const hablar = () => {
      if (lineas.length) hechos.push(this.hablar(lineas))
      lineas = []
    }
    for (const t of charla) {
      if ('quien' in t) {
        lineas.push(t)
        continue
      }
      hablar()
      hechos.push(...this.otro(t))
    }
    hablar()
    return hechos
  }

  private escribe(t: Texto, lugar: Lugar): string {
    return codigos(this.decir(t), lugar)
  }

  private hablar(lineas: Linea[]): Evento {
    const vox = this.code * VOCES + ++this.voz
    if (this.voz >= VOCES) throw new Error(`call ${this.code} has too many voices`)
    if (!this.escritas.has(vox)) escribirVoz(this.p, vox, lineas)
    this.escritas.add(vox)
    return {
      tipo: 'voz',
      vox,
      eventos: lineas.map(({ quien, t }) => {
        this.presentes.add(quien)
        return {
          tipo: 'hablar',
          personaje: GENTE[quien].hash,
          cara: CARAS[quien].code,
          frames: 0,
          t: this.escribe(t, 'radio'),
        }
      }),
    }
  }

  private otro(t: Exclude<Trozo, Linea>): Evento[] {
    if ('pregunta' in t)
      return [
        { tipo: 'pregunta', opciones: t.pregunta.map(o => this.escribe(o.t, 'respuesta')) },
        {
          tipo: 'switch',
          valor: RESULTADO,
          casos: t.pregunta.map((o, caso) => ({ caso, eventos: this.eventos(o.sigue) })),
        },
      ]
    if ('ramas' in t)
      return [{ tipo: 'if', ramas: t.ramas.map(r => ({ cond: r.cond, eventos: this.eventos(r.sigue) })) }]
    if ('azar' in t)
      return [
        {
          tipo: 'randswitch',
          total: t.azar.length * PESO,
          casos: t.azar.map(c => ({ peso: PESO, eventos: this.eventos(c) })),
        },
      ]
    if ('contacto' in t)
      return [
        {
          tipo: 'contacto',
          freq: FRECUENCIA[t.contacto],
          nombre: codigos(NOMBRE[t.contacto], 'contacto'),
        },
      ]
    if ('guarda' in t) {
      const nombres = Object.values(AREAS).flatMap(a => [a.en, ''])
      return [{ tipo: 'guardar', area: numeroArea(t.guarda), nombres }]
    }
    return [{ tipo: 'eval', expr: { expr: [t.anota, 1, { op: PONER }] } }]
  }
}

/** Writes a call with its voices, in both languages. `con`: whose portrait is there from the start. */
export function escribirLlamada(p: Paquete, code: number, con: Persona, charla: Charla): void {
  const escritas = new Set<number>()
  enCadaIdioma(p, `vocast/llamadas/${code}.json`, decir => {
    const r = new Redaccion(p, code, decir, escritas)
    const eventos = r.eventos(charla)
    const presentes: Persona[] = [con, 'orvek']
    const llegan: Evento[] = presentes.map(quien => ({
      tipo: 'cara',
      personaje: GENTE[quien].hash,
      cara: CARAS[quien].code,
      frames: 0,
      espera: false,
    }))
    const caras = new Set([...presentes, ...r.presentes])
    return {
      eventos: [...llegan, ...eventos],
      caras: Object.fromEntries([...caras].map(c => [hex4(CARAS[c].code), CARAS[c].def])),
      glifos: [],
    }
  })
}

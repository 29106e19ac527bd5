// Who answers on which radio frequency in this stage, and the contacts that the player remembers.
import { esNumero, esRegistro, registro } from '../comun/leer'
import { guardar, leerJson } from '../comun/preferencias'
import type { Argumento, Orden } from './documento'
import { entero, type Valor } from './expresion'
import type { Guion } from './guion'
import { HASH } from './nombres'

const FRECUENCIAS = 8
const CONTACTOS = 16

/** Eight frequencies with their call codes; frequency 0 marks a free entry. */
export class TablaRadio {
  readonly entradas = Array.from({ length: FRECUENCIAS }, () => ({ freq: 0, code: 0 }))

  limpiar(): void {
    for (const e of this.entradas) e.freq = e.code = 0
  }

  /** The entry of a frequency, else the first free one; null when the table is full. */
  buscar(freq: number): { freq: number; code: number } | null {
    const e = this.entradas.findLast(e => e.freq === freq) ?? this.entradas.find(e => e.freq === 0)
    if (!e) console.warn('RADIO CALL OVER!!')
    return e ?? null
  }

  /** A negative code frees the entry. */
  poner(freq: number, code: number): void {
    const e = this.buscar(freq)
    if (!e) return
    const libre = code < 0
    e.freq = libre ? 0 : freq
    e.code = libre ? 0 : code
  }

  code(freq: number): number {
    return this.entradas.findLast(e => e.freq === freq && freq !== 0)?.code ?? -1
  }
}

export interface Contacto {
  freq: number
  nombre: string
}

export interface Memoria {
  lista: Contacto[]
  /** Index of the selected contact. */
  actual: number
  poner(freq: number, nombre: string): void
  marcar(freq: number): void
  borrarTodo(): void
  guardar(): void
}

const esContacto = (c: unknown): c is Contacto =>
  esRegistro(c) && esNumero(c.freq) && typeof c.nombre === 'string'

/** The first sixteen contacts of a stored list; null when it isn't a list of contacts. */
export const leerContactos = (x: unknown): Contacto[] | null =>
  Array.isArray(x) && x.every(esContacto)
    ? x.slice(0, CONTACTOS).map(({ freq, nombre }) => ({ freq, nombre }))
    : null

export class MemoriaRadio implements Memoria {
  lista: Contacto[] = []
  actual = 0

  constructor(readonly clave = 'qvr_vocast_memoria') {
    const { lista, actual } = registro(leerJson(clave))
    this.lista = leerContactos(lista) ?? []
    if (esNumero(actual) && this.lista[actual]) this.actual = actual
  }

  /** Adds or renames a contact; the name "clear" removes it. */
  poner(freq: number, nombre: string): void {
    const i = this.lista.findIndex(c => c.freq === freq)
    if (nombre === 'clear') {
      if (i >= 0) this.lista.splice(i, 1)
      this.actual = 0
    } else if (i >= 0) this.lista[i].nombre = nombre
    else if (this.lista.length < CONTACTOS) this.lista.push({ freq, nombre })
    this.guardar()
  }

  marcar(freq: number): void {
    const i = this.lista.findIndex(c => c.freq === freq)
    if (i < 0) return
    this.actual = i
    this.guardar()
  }

  borrarTodo(): void {
    this.lista = []
    this.actual = 0
    this.guardar()
  }

  guardar(): void {
    guardar(this.clave, JSON.stringify({ lista: this.lista, actual: this.actual }))
  }
}

/** What the radio screen offers the script once it has linked itself. */
export interface EnlaceVocast {
  resetLlamada(): void
  /** `tiempo` 0 rings and may be answered, 1 to 4 opens at once, 5 or more rings briefly, then opens. */
  llamadaEntrante(freq: number, code: number, tiempo: number): void
  /** Completes when the voice has ended. `retraso`: seconds until it begins. */
  reproducirVoz(id: number, op?: { retraso?: number }): Promise<unknown>
  /** −1 without a voice. */
  estadoVoz(): number
  pararVozJuego(): void
}

const paresDe = (v: readonly Valor[], desde: number, fn: (a: number, b: number) => void): void => {
  for (let i = desde; i + 1 < v.length; i += 2) fn(entero(v[i]), entero(v[i + 1]))
}

type OpcionRadio = (g: Guion, v: Valor[]) => void

/** The options of `radio`, in the order in which they count, whatever their order in the statement. */
const OPCIONES: [letra: string, fn: OpcionRadio][] = [
  ['b', (g, v) => paresDe(v, 0, (f, c) => g.radioBase(f, c))],
  [
    'o',
    (g, v) => {
      if (v[0] !== HASH.ENTRAR && v[0] !== HASH.SALIR) console.warn('Wrong Code for radio over')
      // Leaving frees the frequencies; their codes may be left out.
      if (v[0] === HASH.SALIR) for (let i = 1; i < v.length; i += 2) g.radioOver(entero(v[i]), -1)
      else paresDe(v, 1, (f, c) => g.radioOver(f, c))
    },
  ],
  [
    'c',
    (g, v) => {
      const [f, c, t] = [entero(v[0]), entero(v[1]), entero(v[2])]
      g.log('guion: radio -c', f, c, t)
      g.intentar('radio -c', () => g.vocast?.llamadaEntrante(f, c, t))
    },
  ],
  [
    'p',
    (g, v) => {
      g.procCallback = entero(v[0])
    },
  ],
  [
    'r',
    g => {
      g.intentar('radio -r', () => g.vocast?.resetLlamada())
      g.procCallback = -1
    },
  ],
  ['m', (g, v) => g.memoria.poner(entero(v[0]), typeof v[1] === 'object' ? '' : String(v[1] ?? ''))],
  [
    'd',
    g => {
      g.radioOff = true
    },
  ],
  [
    'e',
    g => {
      g.radioOff = false
    },
  ],
  [
    'a',
    g => {
      g.over.limpiar()
      g.baseT.limpiar()
    },
  ],
]

export function cmdRadio(g: Guion, s: Orden, args: readonly Valor[]): void {
  const op = g.opciones(s)
  for (const [letra, fn] of OPCIONES) {
    const lista: Argumento[] | undefined = op[letra]
    if (lista)
      fn(
        g,
        lista.map(x => g.v(x, args)),
      )
  }
}

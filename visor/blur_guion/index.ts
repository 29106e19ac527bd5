// The blur of level scripts: the last picture, blurred already, comes back half transparent over the new one, cut
// into four pieces whose common corner trembles. Here are its state and its clock; the screen filter draws it.
import { randS, randU } from '../comun/azar'
import { Oyentes } from '../comun/oyentes'
import { PALABRA } from '../comun/palabras'
import { FPS, rsin } from '../comun/unidades'

/** Message that ends a blur. */
export const KILL = PALABRA.KILL
export const FPS_JUEGO = FPS

const PASO_MS = 1000 / FPS_JUEGO
/** Ticks of a stall after which the clock starts afresh. */
const ATRASO_MAX = 4
/** First ticks, which draw nothing. */
const ESPERA = 4

/** The console's screen, and what a scene's black bars take of it. */
export const PANTALLA = { ancho: 320, alto: 224 } as const
const FRANJA = { arriba: 24, abajo: 40 } as const

/** How the last picture F joins the new one B: B/2 + F/2, B + F, B − F, B + F/4. */
export type Mezcla = 0 | 1 | 2 | 3

/** Nine points, row by row, in units of the console's screen, and where each reads the last picture. */
export interface Grilla {
  pos: Float32Array
  tex: Float32Array
  abr: Mezcla
}

export interface Desenfoque {
  nombre: number | string
  temblor: boolean
  /** 0 stays in place, 1 shrinks, 2 grows, 3 stays and adds a quarter. */
  modo: number
  /** Lines left free above and below, in screen lines. */
  arriba: number
  abajo: number
  cuadro: number
  espera: number
  tx: number
  ty: number
  /** Null while nothing is drawn. */
  geo: Grilla | null
  /** Time of the last tick, ms. */
  t: number | null
}

/** What moves the corners, by case: pixels towards the middle on every side. */
const ENCOGE = { 1: 0, 2: 8, 3: -8 } as const
export type Caso = keyof typeof ENCOGE
const CASOS: Record<number, Caso | undefined> = { 1: 2, 2: 3 }

export class BlurGuion {
  /** One at a time; null when off. */
  actual: Desenfoque | null = null
  private readonly oyentes = new Oyentes<Desenfoque | null>('blur')
  /** Written anew in each tick. */
  private readonly grillaUnica: Grilla = { pos: new Float32Array(18), tex: new Float32Array(18), abr: 0 }

  /** The script's own form: the first number of `d` sets all three, as on the console. */
  prender(nombre: number | string = -1, d: readonly number[] = []): Desenfoque {
    const v = d[0] ?? 0
    return this.prenderSet(v, v, v, nombre)
  }

  prenderSet(temblor = 1, completa = 0, modo = 0, nombre: number | string = 'set'): Desenfoque {
    this.actual = {
      nombre,
      temblor: temblor !== 0,
      modo,
      arriba: completa ? 0 : FRANJA.arriba,
      abajo: completa ? 0 : FRANJA.abajo,
      cuadro: randU(4096),
      espera: ESPERA,
      tx: 0,
      ty: 0,
      geo: null,
      t: null,
    }
    this.oyentes.avisar(this.actual)
    return this.actual
  }

  /** Without a name it ends whatever blur is on. */
  apagar(nombre?: number | string): boolean {
    if (!this.actual || (nombre !== undefined && this.actual.nombre !== nombre)) return false
    this.actual = null
    this.oyentes.avisar(null)
    return true
  }

  /** True when the message was for the running blur, which it ended. */
  mensaje(dest: number | string, v: readonly number[]): boolean {
    return this.actual?.nombre === dest && (v[0] & 0xffff) === KILL && this.apagar(dest)
  }

  /** Answers a function that ends the listening. */
  alCambiar(f: (d: Desenfoque | null) => void): () => void {
    return this.oyentes.agregar(f)
  }

  /** True when a tick has passed by now (ms). */
  tic(ahora: number): boolean {
    const a = this.actual
    if (!a) return false
    const pasado = a.t === null ? Number.POSITIVE_INFINITY : ahora - a.t
    if (pasado < PASO_MS) return false
    a.t = a.t === null || pasado > ATRASO_MAX * PASO_MS ? ahora : a.t + PASO_MS
    this.act()
    return true
  }

  act(): void {
    const a = this.actual
    if (!a) return
    a.cuadro++
    if (a.espera > 0) {
      a.espera--
      a.geo = null
      return
    }
    a.geo = this.grilla(CASOS[a.modo] ?? 1, a.modo === 3 ? 3 : 0)
  }

  grilla(caso: Caso, abr: Mezcla): Grilla {
    const g = this.grillaUnica
    const a = this.actual
    g.abr = abr
    const c = a?.cuadro ?? 0
    const tiembla = caso === 1 && a?.temblor
    const tx = tiembla ? Math.trunc((rsin(c * 41) + rsin(c * 30)) / 2048) : 0
    const ty = tiembla ? Math.trunc((rsin(c * 53) + rsin(c * 81)) / 2048) : 0
    if (a) {
      a.tx = tx
      a.ty = ty
    }
    const { ancho, alto } = PANTALLA
    const encoge = ENCOGE[caso]
    const arriba = a?.arriba ?? 0
    const abajo = a?.abajo ?? 0
    for (let j = 0; j < 3; j++)
      for (let i = 0; i < 3; i++) {
        const k = (j * 3 + i) * 2
        // Edges stay straight; points on the middle lines jump about.
        const x = i === 0 ? encoge : i === 2 ? ancho - encoge : ancho / 2 + tx + randS(2)
        const y = j === 0 ? arriba + encoge : j === 2 ? alto - encoge - abajo : alto / 2 + ty + randS(2)
        g.pos[k] = x
        g.pos[k + 1] = y
        g.tex[k] = i === 0 ? 2 : i === 1 ? 159.5 - tx : 317
        g.tex[k + 1] = j === 0 ? arriba + 2 : j === 1 ? 111.5 - ty : 221 - abajo
      }
    return g
  }
}

export const blurGuion = new BlurGuion()

// The clock of a challenge room: the limit and the time used, in the upper left corner.
import { ALINEA, type Fuente, GRIS, ROJO } from './fuente'
import { tiempoTexto } from './reloj'
import type { Contexto } from './tipos'

export const HUD = { corre: 1, llego: 2, borra: 3, nada: 4 } as const

/** Letters of each line at the start of the erase, and how many go in a tick. */
const CORTE = 10
const MORDISCO = 2
/** Half of a blink, and what is left when the time begins to blink, in ticks. */
const PARPADEO = 15
const APURA = 300
const X = 20
/** What the clock covers. */
export const CAJA_RELOJ = { x: 15, y: 15, w: 70, h: 50 } as const

export interface DatosHud {
  /** Ticks; null in a room without a limit. */
  limite: number | null
  tiempo: number
  /** The result, once there is one. */
  final?: number | null
  /** A recorded demonstration plays. */
  demo?: boolean
}

export class HudVR {
  readonly fuente: Fuente
  /** See `HUD`. */
  estadoHud: number = HUD.corre
  /** Letters of each line that are still there. */
  corte = 0
  /** Ticks so far. */
  f = 0

  constructor({ fuente }: { fuente: Fuente }) {
    this.fuente = fuente
  }

  borrar(): void {
    if (this.estadoHud >= HUD.borra) return
    this.estadoHud = HUD.borra
    this.corte = CORTE
  }

  cuadro(): void {
    this.f++
    if (this.estadoHud !== HUD.borra) return
    this.corte -= MORDISCO
    if (this.corte <= 0) this.estadoHud = HUD.nada
  }

  dibujar(c: Contexto, { limite, tiempo, final, demo }: DatosHud): void {
    const { fuente, estadoHud } = this
    if (demo && Math.floor(this.f / PARPADEO) % 2 === 0) fuente.texto(c, 'DEMO', X, 192, GRIS)
    if (limite === null || estadoHud === HUD.nada) return
    const letras = estadoHud === HUD.borra ? this.corte : Number.POSITIVE_INFINITY
    if (estadoHud < HUD.borra) {
      c.fillStyle = 'rgb(0 0 0 / 0.5)'
      c.fillRect(CAJA_RELOJ.x, CAJA_RELOJ.y, CAJA_RELOJ.w, CAJA_RELOJ.h)
    }
    const quedan = limite - tiempo
    const apura = estadoHud === HUD.corre && quedan < APURA && Math.trunc(quedan / PARPADEO) % 2 === 1
    const color = apura ? ROJO : GRIS
    const semilla = estadoHud >= HUD.llego ? (final ?? tiempo) : tiempo
    fuente.texto(c, 'limit', X, 20, GRIS, ALINEA.izq, letras)
    fuente.texto(c, tiempoTexto(limite), X, 30, GRIS, ALINEA.izq, letras)
    fuente.texto(c, 'time', X, 40, color, ALINEA.izq, letras)
    fuente.texto(c, tiempoTexto(tiempo, semilla), X, 50, color, ALINEA.izq, letras)
  }
}

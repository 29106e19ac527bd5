// The freeze watchdog's rules. They run in a worker, which keeps counting when the page's thread hangs.
import type { Foto } from './bitacora'

export type MensajeVigia =
  /** Who the page is and where reports go; sent once. */
  | { sid: string; receptor: string; clave: string }
  | { tipo: 'ping'; estado: Foto }
  | { tipo: 'visible'; v: boolean }

/** Heartbeats are back after a report; `s`: seconds of silence. */
export interface Volvio {
  tipo: 'volvio'
  s: number
}

/** Seconds without a heartbeat that count as a freeze. */
const SILENCIO = 5

export class Vigia {
  private estado: Foto | null = null
  private informado = false
  private oculta = false
  private sesion: { sid: string; receptor: string; clave: string } | null = null

  /** Times are wall-clock milliseconds. */
  constructor(
    private ultimo: number,
    private readonly volver: (m: Volvio) => void,
    private readonly informar: (receptor: string, cuerpo: string) => void,
  ) {}

  mensaje(m: MensajeVigia, ahora: number): void {
    if ('sid' in m) this.sesion = m
    else if (m.tipo === 'visible') {
      this.oculta = !m.v
      // Time spent hidden is no silence.
      if (m.v) this.ultimo = ahora
    } else {
      if (this.informado) this.volver({ tipo: 'volvio', s: (ahora - this.ultimo) / 1000 })
      this.informado = false
      this.ultimo = ahora
      this.estado = m.estado
    }
  }

  /** Once a second. */
  tic(ahora: number): void {
    const s = (ahora - this.ultimo) / 1000
    if (s <= SILENCIO || this.informado || this.oculta || !this.sesion) return
    this.informado = true
    const msg = `la página no responde hace ${Math.round(s)} s`
    const { clave: k, sid, receptor } = this.sesion
    this.informar(receptor, JSON.stringify({ k, sid, eventos: [{ tipo: 'congelado', msg, x: this.estado }] }))
  }
}

// Counts what the player presses on pads, keyboard and screen during a period.
import type { Evento } from './sonda'

/** Deflections below this are a resting thumb. */
const QUIETO = 0.2

const LADO = { left: 'izq', right: 'der', none: 'x' } as const
/** Button of a headset controller's stick. */
const PALANCA = 3

export class Mandos {
  alGesto: (() => void) | null = null
  private hecho = false
  private hayPad = false
  private readonly abajo = new Map<string, boolean>()
  private botones: Record<string, number> = {}
  private palancas: Record<string, number> = {}
  private teclas: Record<string, number> = {}
  private clics = 0

  conectado(): void {
    this.hayPad = true
  }

  tecla(codigo: string): void {
    this.teclas[codigo] = (this.teclas[codigo] ?? 0) + 1
  }

  clic(): void {
    this.clics++
  }

  /** Reads the headset's controllers, or else every connected pad; costs nothing before the first one is connected. */
  leer(deCasco?: Iterable<XRInputSource>): void {
    if (deCasco) {
      for (const { handedness, gamepad } of deCasco) if (gamepad) this.leerPad(LADO[handedness], gamepad)
    } else if (this.hayPad) {
      for (const g of navigator.getGamepads()) if (g) this.leerPad(`pad${g.index}`, g)
    }
  }

  leerPad(lado: string, g: Pick<Gamepad, 'axes'> & { buttons: readonly { pressed: boolean }[] }): void {
    g.buttons.forEach((b, i) => {
      const k = `${lado}.${i}`
      if (b.pressed && !this.abajo.get(k)) this.botones[k] = (this.botones[k] ?? 0) + 1
      this.abajo.set(k, b.pressed)
    })
    g.axes.forEach((v, i) => {
      const k = `${lado}.${i}`
      const m = Math.round(Math.abs(v) * 100) / 100
      if (Math.abs(v) > QUIETO && m > (this.palancas[k] ?? 0)) this.palancas[k] = m
    })
    if (lado === 'izq' || lado === 'der') this.mirarGesto(lado)
  }

  /** Both sticks pressed at once, once for each time. */
  private mirarGesto(lado: 'izq' | 'der'): void {
    const juntos = this.abajo.get(`izq.${PALANCA}`) === true && this.abajo.get(`der.${PALANCA}`) === true
    if (juntos && !this.hecho) {
      this.hecho = true
      this.alGesto?.()
    } else if (!juntos && lado === 'der') this.hecho = false
  }

  /** What was pressed since the last call, or null. */
  tomar(xr: boolean): Evento | null {
    const { botones, palancas, teclas, clics } = this
    if (!clics && ![botones, palancas, teclas].some(t => Object.keys(t).length)) return null
    this.botones = {}
    this.palancas = {}
    this.teclas = {}
    this.clics = 0
    return { tipo: 'mandos', xr, botones, palancas, teclas, clics: clics || undefined }
  }
}

// The characters' conversation: lines wait here for the one stream that speaks them. Whoever leads the
// conversation calls `tick` once in each of his own steps.

/** States of a voice stream. */
export const FLUJO = { libre: -1, carga: 0, cargada: 1, suena: 2 } as const

/** What the queue needs of its character system. */
export interface DuenoVox {
  streamStatus(): number
  streamPlayStop(): void
  /** With flags 0 the voice starts as soon as it has loaded. */
  voxStream(codigo: number, flags?: number): void
  log(t: string, datos?: Record<string, unknown>): void
}

const MAX_COLA = 6
/** Ticks after which a voice counts as over, come what may. */
const DEMASIADO = 5400

export class Vox {
  /** The first one plays, or loads. */
  cola: number[] = []
  /** Stream state of the last tick. */
  lastStatus: number = FLUJO.libre
  /** The voice under way, and the one that ended last, until somebody asked for it. */
  voxcode = -1
  lastVoxcode = -1
  /** 1 in the tick in which a voice ended; in which one was started. */
  end: 0 | 1 = 0
  playing: 0 | 1 = 0
  /** Ticks in which the voice was heard, and since its start; −1 without one. */
  playtime = -1
  time = -1
  /** A line that joins the queue later, and the ticks until then. */
  nextDelay = 0
  nextCode = 0

  constructor(readonly sis: DuenoVox) {}

  init(sinParar = false): void {
    this.cola = []
    this.lastStatus = FLUJO.libre
    this.voxcode = this.lastVoxcode = -1
    this.end = this.playing = 0
    this.playtime = this.time = -1
    this.nextDelay = this.nextCode = 0
    if (!sinParar && this.sis.streamStatus() !== FLUJO.libre) this.sis.streamPlayStop()
  }

  /** −1 when the queue is full: the line is lost. */
  queue(codigo: number): 0 | -1 {
    if (this.cola.length >= MAX_COLA) return -1
    this.cola.push(codigo)
    this.sis.log('vox cola', { codigo })
    return 0
  }

  /** A second call before the line has joined replaces it. Without a delay it joins in the next tick. */
  queueDelay(codigo: number, ticks: number): void {
    this.nextCode = codigo
    this.nextDelay = Math.max(1, ticks)
  }

  tick(): void {
    if (this.nextDelay > 0 && --this.nextDelay <= 0) {
      this.nextDelay = 0
      this.queue(this.nextCode)
    }
    const antes = this.lastStatus
    const ahora = this.sis.streamStatus()
    this.lastStatus = ahora
    this.end = this.playing = 0
    // Idle before and idle now: the voice couldn't even be loaded, and the others needn't wait for it.
    const bajo = antes !== FLUJO.libre || ahora === FLUJO.libre
    if (this.playtime >= 0 && this.cola.length && bajo) this.seguir(antes, ahora)
    if (ahora === FLUJO.libre && this.cola.length) this.empezar()
  }

  private seguir(antes: number, ahora: number): void {
    if (antes === FLUJO.suena) this.playtime++
    const harto = ++this.time > DEMASIADO
    if (harto) this.sis.streamPlayStop()
    if (ahora !== FLUJO.libre && !harto) return
    this.voxcode = -1
    this.lastVoxcode = this.cola.shift() ?? -1
    this.end = 1
    this.time = this.playtime = -1
  }

  private empezar(): void {
    this.time = this.playtime = 0
    this.voxcode = this.cola[0]
    this.playing = 1
    this.sis.voxStream(this.voxcode, 0)
  }

  current(): number {
    return this.voxcode
  }
  fin(): 0 | 1 {
    return this.end
  }
  sonando(): 0 | 1 {
    return this.playing
  }
  playTime(): boolean {
    return this.playtime > 0
  }
  /** True in the first tick after the voice was first heard. */
  codeStart(codigo: number): boolean {
    return this.voxcode === codigo && this.playtime === 1
  }
  /** True once for each voice that ended. */
  codeEnd(codigo: number): boolean {
    if (!this.end || this.lastVoxcode !== codigo) return false
    this.lastVoxcode = -1
    return true
  }
  status(): number {
    return this.lastStatus
  }
}

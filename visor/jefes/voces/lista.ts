// The voices of a fight, in their order: the next one is always loaded ahead and starts when the encounter asks
// for it. A run of others may come between, and any may be cut.
import type { Flujo } from './flujo'

const CODIGOS = 32
/** Quiet steps after a cut, and before the list begins. */
const CALMA = 5
/** A run out of order is under way. */
const FUERA = 2
/** What `corte` asks for. */
const CORTE = { no: 0, suena: 1, todo: 2 } as const

/** Encounters may read all of it, and fill in codes while the fight runs. −1: none. */
export interface EstadoLista {
  voxCodes: number[]
  /** Place of the next voice in order, and its code. */
  index1: number
  voxCode2: number
  /** Loaded, and not started yet. */
  voxCode1: number
  /** The same for the run out of order. */
  index2: number
  voxCode3: number
  /** Voices of that run that haven't started. */
  fueraOrden: number
  /** Voices in order that were asked for and haven't started. */
  pedidas: number
  flags: number
  /** Steps to wait. */
  espera: number
  corte: 0 | 1 | 2
  /** 1: the end was asked for; 2: nothing more is loaded. */
  cierre: 0 | 1 | 2
}

export class VoiceSys {
  readonly g: EstadoLista
  /** The fight is lost: the list is over for good. */
  gameOver = false
  /** The descriptions that are read ahead. */
  cargando: Promise<void> | null = null

  constructor(
    lista: readonly unknown[],
    readonly f: Flujo,
  ) {
    const voxCodes = lista.filter(x => typeof x === 'number').slice(0, CODIGOS)
    if (voxCodes.length < CODIGOS) voxCodes.push(-1)
    this.g = {
      voxCodes,
      index1: 0,
      voxCode2: -1,
      voxCode1: -1,
      index2: 0,
      voxCode3: -1,
      fueraOrden: 0,
      pedidas: 0,
      flags: 0,
      espera: CALMA,
      corte: CORTE.no,
      cierre: 0,
    }
    f.parar()
    this.empezarEn(0)
  }

  code(i: number): number {
    return this.g.voxCodes[i] ?? -1
  }

  /** One more voice in order may start. */
  pedirSiguiente(): void {
    if (!this.g.cierre) this.g.pedidas++
  }

  /** Cuts the voice that plays. */
  cortar(): void {
    this.g.corte = CORTE.suena
  }

  /** Cuts the voice that plays, or drops the one that would come next. */
  cancelar(): void {
    this.g.corte = CORTE.todo
  }

  empezarEn(i: number): void {
    const { g, f } = this
    if (g.cierre) return
    g.pedidas = 0
    g.index1 = i
    g.voxCode2 = this.code(i)
    g.voxCode1 = -1
    if (f.estado !== 2) f.parar()
  }

  /** `n` voices from place `i` on come first. */
  fueraDeOrden(i: number, n: number): void {
    const { g, f } = this
    if (g.cierre) return
    g.index2 = i
    g.voxCode3 = this.code(i)
    g.fueraOrden = n
    if (f.estado !== 2) {
      f.parar()
      g.espera = CALMA
    }
    g.flags |= FUERA
  }

  get hayFueraDeOrden(): boolean {
    return (this.g.flags & FUERA) !== 0
  }

  /** The voice that plays is the last one. */
  terminar(): void {
    if (!this.g.cierre) this.g.cierre = 1
  }

  /** One step of 1/30 s. `gameOverTimer` above 0: the fight is lost. */
  cuadro(gameOverTimer = 0): void {
    const { g, f } = this
    if (gameOverTimer > 0) this.gameOver = true
    if (this.gameOver) return
    f.tick()
    if (g.espera > 0) {
      g.espera--
      return
    }
    if (f.estado === 0) {
      if (g.corte === CORTE.todo) this.soltar(1)
    } else if (f.estado === 1) this.cargada()
    else if (f.estado === 2) this.sonando()
    else if (g.cierre !== 2) this.callada()
    g.corte = CORTE.no
  }

  /** The voice that is loaded won't be heard; in a run out of order the one that waits behind it still will. */
  private soltar(espera: number): void {
    this.f.parar()
    this.g.espera = espera
    if (!this.hayFueraDeOrden) this.g.voxCode1 = -1
  }

  private cargada(): void {
    const { g, f } = this
    if (g.corte === CORTE.todo) this.soltar(0)
    if (this.hayFueraDeOrden) {
      if (g.fueraOrden === 0) return
      g.fueraOrden--
      f.empezar()
    } else if (g.pedidas > 0) {
      g.pedidas--
      f.empezar()
      g.voxCode1 = -1
    }
  }

  private sonando(): void {
    const { g, f } = this
    if (g.corte !== CORTE.no) {
      f.parar()
      g.espera = CALMA
    } else if (g.cierre === 1) g.cierre = 2
  }

  private callada(): void {
    const { g, f } = this
    if (!this.hayFueraDeOrden) {
      if (g.voxCode2 === -1) return
      f.vox(g.voxCode2)
      g.voxCode1 = g.voxCode2
      g.voxCode2 = this.code(++g.index1)
    } else if (g.fueraOrden > 0 && g.voxCode3 !== -1) {
      f.vox(g.voxCode3)
      g.voxCode3 = this.code(++g.index2)
    } else {
      // The run is over, or the list has no more codes for it.
      g.fueraOrden = 0
      g.flags &= ~FUERA
      if (g.voxCode1 !== -1) f.vox(g.voxCode1)
    }
  }

  destruir(): void {
    this.f.parar()
  }
}

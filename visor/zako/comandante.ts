// Who leads a squad: knows his soldiers by their places, what they have seen, and who of them speaks.
import { Vector3 } from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { type Juego, type Navegador, sonido, VOZ } from '../juego'
import type { Zako } from './soldado'
import { COMANDANTES, type ContextoZako, procs, SIN_DIRECCION } from './tipos'
import type { Zakos } from './zakos'

/** A soldier's place in the squad. */
export interface Vigia {
  /** Steps left of a return. */
  f0: number
  /** 0 free, 2 active, 1 dead or left. */
  f4: 0 | 1 | 2
  /** Return: 0 none, 1 counting down, 2 waiting for leave. */
  f8: 0 | 1 | 2
  z: Zako | null
}

/** What was last known of the player. */
export interface Paradero {
  addr: number
  pos: Vector3
  /** Section of the tower; 0 without one. */
  map: number
}

export const VIGIAS = 8
const LEJISIMOS = 30000
const BAJA = 4
const VOZ_CADA = 30

/** Effects of the voices; null stays silent. */
const VOCES: Readonly<Record<number, ((time: number) => number | null) | undefined>> = {
  [VOZ.QUIEN]: () => 0x80,
  [VOZ.RUIDO]: () => 0x87,
  [VOZ.CAJA]: () => 0x8b,
  [VOZ.HUELLAS]: () => 0x8a,
  [VOZ.NADA]: () => 0x86,
  [VOZ.VUELVAN]: () => 0x85,
  [VOZ.ACA]: t => (t % 3 === 0 ? 0x82 : 0x81),
  [VOZ.ACA_A_VECES]: t => (t % 2 === 0 ? 0x81 : null),
}

export class Comandante {
  readonly tipo: string
  /** Type of his soldiers. */
  readonly soldado: string
  readonly J: Juego
  readonly ctx: ContextoZako
  vivo = true
  time = 0
  time2 = 0
  /** 0..255. */
  alerta = 0
  /** 0 calm, 1 alert, 2 evasion. */
  modo: 0 | 1 | 2 = 0
  tiempoAlerta = 0
  readonly vigias: readonly Vigia[] = Array.from({ length: VIGIAS }, () => ({ f0: 0, f4: 0, f8: 0, z: null }))
  /** Fallen soldiers that are due to return. */
  muertes = 0
  /** Bit 0: they may return although all is calm. Lasts one step. */
  f10C = 0
  /** Lowest alert level of this step. */
  top = 0
  /** Steps until somebody may speak again. */
  sonidoT = 0
  /** What the squad is about; its brains and the removal of the dead go by it. */
  flag = 0
  readonly nVigias: number
  readonly zonas: readonly number[]
  readonly procFin: number
  readonly jugador: Paradero = {
    addr: SIN_DIRECCION,
    pos: new Vector3(LEJISIMOS, LEJISIMOS, LEJISIMOS),
    map: 0,
  }
  jugadorAddr = SIN_DIRECCION
  private readonly punto = new Vector3()

  constructor(
    readonly actor: Actor,
    readonly mgr: Zakos,
  ) {
    this.J = mgr.J
    this.ctx = mgr.ctx
    this.tipo = actor.tipo
    this.soldado = COMANDANTES[actor.tipo] ?? ''
    this.nVigias = Math.min(VIGIAS, Math.max(1, procs(actor, 'n').length))
    const v = this.nums('v')
    this.zonas = v.length ? v : [0]
    this.procFin = this.proc('e')
  }

  /** His alert is that of the whole stage. */
  get mandaAlerta(): boolean {
    return false
  }

  nums(k: string): number[] {
    return (this.actor.opts[k] ?? []).filter(v => typeof v === 'number')
  }
  proc(k: string, i = 0): number {
    return procs(this.actor, k)[i] ?? -1
  }

  /** Runs a procedure of the stage script. */
  correr(proc: number, motivo: string): boolean {
    if (proc < 0 || !this.ctx.correrProc) return false
    this.mgr.log('proc', { proc, motivo })
    try {
      this.ctx.correrProc(proc)
      return true
    } catch (e) {
      registrarError('zako', `proc ${proc}: ${mensajeDe(e)}`)
      return false
    }
  }

  // ---- places

  registrar(z: Zako): number {
    const i = this.vigias.findIndex(v => !v.z)
    if (i < 0) return -1
    Object.assign(this.vigias[i], { z, f4: 2, f8: 0 })
    return i
  }
  soltar(i: number): void {
    const v = this.vigias[i]
    if (!v) return
    v.z = null
    v.f4 = 1
  }
  quedan(): boolean {
    return this.vigias.some(v => v.z)
  }

  // ---- one step

  /** The player's control point. */
  posOrvek(): Vector3 {
    return this.J.puntoOrvek(this.punto)
  }

  /** The nearest soldier who wants to say something is heard; the others drop it. */
  sonidos(): void {
    if (this.sonidoT > 0) this.sonidoT--
    let quien: Zako | null = null
    for (let i = 0; i < this.nVigias; i++) {
      const { z, f4 } = this.vigias[i]
      if (!z || f4 !== 2 || !z.g?.pad.sound) continue
      if (this.sonidoT === 0 && (!quien || z.ovDis < quien.ovDis)) quien = z
      else z.g.pad.sound = 0
    }
    const g = quien?.g
    if (!g) return
    const pide = g.pad.sound
    for (const { z } of this.vigias) if (z?.g) z.g.pad.sound = 0
    this.sonidoT = VOZ_CADA
    const voz = VOCES[pide]
    const se = voz ? voz(this.time) : pide
    if (se === null) return
    sonido(se)
    this.mgr.log('voz', { nombre: g.nombre, se })
  }

  /** `maxNivel`: the highest alert among his soldiers. It rises at once and falls slowly. */
  alertas(maxNivel: number, reiniciaMuertes = true): void {
    this.alerta = this.alerta - maxNivel > BAJA ? this.alerta - BAJA : maxNivel
    this.alerta = Math.max(this.alerta, this.top)
    this.top = 0
    const antes = this.modo
    if (this.modo === 1) {
      if (this.alerta <= 0) {
        this.modo = 2
        this.tiempoAlerta = 0
      }
    } else {
      if (this.modo === 2 && --this.tiempoAlerta <= 0) this.modo = 0
      if (this.alerta >= 255) {
        this.alerta = 255
        this.modo = 1
        if (reiniciaMuertes) this.muertes = 0
      }
    }
    if (this.modo !== antes) this.mgr.log('modo', { tipo: this.tipo, modo: this.modo })
  }

  /** Notes where the player is, when that is a place in one zone. */
  actualizarJugador(nav: Navegador | null): void {
    if (!nav) return
    const { position } = this.J.ctx.rig
    this.jugadorAddr = nav.direccion(position, this.jugadorAddr)
    const z = this.jugadorAddr & 0xff
    if (z === 0xff || z !== this.jugadorAddr >> 8) return
    this.jugador.addr = this.jugadorAddr
    this.jugador.pos.copy(this.posOrvek())
    this.jugador.map = this.mgr.torre?.seccion ?? 0
  }

  /** The highest alert of the living; nobody returns while it lasts. */
  vigiasSinRevivir(): number {
    let max = 0
    for (const v of this.vigias) {
      if (v.f4 === 2 && v.z) max = Math.max(max, v.z.alerta)
      else if (v.f4 === 1) this.reviviendo(v, 0)
    }
    return max
  }

  /** One step of a fallen soldier's return: in an alert while fewer than `limite` have fallen. */
  reviviendo(v: Vigia, limite: number, alRevivir?: () => void): void {
    if (v.f8 === 0) {
      if (v.f4 !== 1) return
      v.f8 = 1
      v.f0 = 1
      this.muertes++
    } else if (v.f8 === 1) {
      if (--v.f0 <= 0) v.f8 = 2
    } else if ((this.modo === 0 && this.f10C & 1) || (this.modo === 1 && this.muertes < limite)) {
      alRevivir?.()
      v.f4 = 2
      v.f8 = 0
    }
  }

  cuadro(): void {
    this.time++
  }

  // ---- what soldiers report; families fill these

  alDaño?(z: Zako): void
  alMatar?(z: Zako): void

  destruir(): void {
    this.vivo = false
  }
}

/** For soldiers who think with the rules' own brain: he only counts the fallen. */
export class ComandanteVigia extends Comandante {
  override cuadro(): void {
    this.time++
    this.muertes = 0
    for (const { z } of this.vigias) if (z?.g && (z.g.faseout || z.g.borrado)) this.muertes++
  }
}

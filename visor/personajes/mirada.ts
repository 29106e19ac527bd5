// The look trigger: a place in the stage that rewards whoever stands still and looks at it. It takes the player's
// control, turns his eyes there, and lets the script tell the rest; the script gives the control back.
import { Camera, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM, normalizarAngulo } from '../comun/unidades'
import { numeros } from '../dinamicos'
import type { Jefes } from '../jefes'
import { H } from './muneco'
import { Quieto } from './quieto'
import type { Sistema } from './sistema'
import { PLAYER, STATE } from './tablas'

/** Half the picture in which the box of `-s` is told, pixels. */
const MEDIO = { x: 160, y: 120 } as const
/** The turn takes the last ticks of the wait. */
const GIRO = 16
/** Eyes of somebody who stands, m. */
const OJOS = 1.6

/** Bits of `flag`: the player is in the zone; his view turns; the procedure has run. */
const ARMADA = 1
const GIRA = 2
const HECHA = 4
/** The control was given back: nothing more until he has left the zone. */
const DEVUELTA = 8

/** 1: the view turns towards a place, radians, and stays there. 2: the control comes back. `t`: ticks left. */
type Vuelta = { tipo: 1; t: number; yaw: number; pitch: number } | { tipo: 2; t: number }

const VALEN: ReadonlySet<number> = new Set([H.ENTER, H.LEAVE, H.FIND2, H.KILL])
const vale = (m: number): boolean => VALEN.has(m)
const p = new Vector3()

export class TrampaMirada extends Quieto {
  /** The place, mm. */
  readonly pos: Vector3
  /** Half width and height of the box around the middle of the picture, pixels. */
  readonly tam: readonly [number, number]
  /** Ticks of the turn, and until the control is back. */
  readonly wait: number
  readonly proc: number
  flag = 0
  ev: Vuelta | null = null
  /** The turn is over. */
  listoEv = false
  /** No procedure will have the control given back: that happens by itself after the turn. */
  private sinProc = false

  constructor(actor: Actor, mgr: Jefes, sis: Sistema) {
    super(actor, mgr, sis)
    const [x = 0, y = 0, z = 0] = numeros(actor, 'p')
    this.pos = new Vector3(x, y, z)
    const [ancho = MEDIO.x, alto = 112] = numeros(actor, 's')
    this.tam = [ancho, alto]
    this.wait = numeros(actor, 'w')[0] ?? 0
    const e = actor.opts.e?.[0]
    this.proc = typeof e === 'number' ? e : typeof e === 'object' && e && 'proc' in e ? e.proc : -1
  }

  cuadro(): void {
    const m = this.msgs.findLast(vale)
    this.msgs.length = 0
    if (m === H.KILL) {
      this.destruir()
      return
    }
    if (m === H.ENTER) this.flag ||= ARMADA
    else if (m === H.LEAVE) {
      // A blow may throw him out of the zone while he looks.
      if (this.flag & GIRA) this.sinProc = true
      this.flag = 0
    } else if (m === H.FIND2) {
      this.flag = DEVUELTA
      this.devolver()
    }
    if (this.flag & ARMADA) this.atender()
    this.camara()
  }

  private atender(): void {
    if (this.flag === ARMADA && this.primeraPersona() && this.enCentro()) this.llamar()
    if (!(this.flag & GIRA) || !this.listoEv) return
    this.flag = (this.flag & ~GIRA) | HECHA
    this.log('proc')
    const { proc, sis, mgr } = this
    if (sis.ctx.proc && proc > 0) sis.ctx.proc(proc, [])
    else mgr.correrProc(proc)
  }

  /** He has seen it: his eyes are the story's for a while. */
  private llamar(): void {
    const { sis, pos, wait } = this
    this.flag |= GIRA
    sis.ponerEstado(STATE.PADRELEASE)
    const { rig, cam } = sis.J.ctx
    const r = rig.position
    // Who crouches or lies looks from where his eyes are.
    const ojo = sis.J.postura() === 0 || !cam ? r.y + OJOS : cam.getWorldPosition(p).y
    const dx = pos.x * MM - r.x
    const dz = pos.z * MM - r.z
    const pitch = Math.atan2(pos.y * MM - ojo, Math.hypot(dx, dz))
    this.ev = { tipo: 1, t: wait, yaw: Math.atan2(-dx, -dz), pitch }
    this.listoEv = false
    this.sinProc = this.proc <= 0
    this.log('mira', { wait })
  }

  private devolver(): void {
    this.ev = { tipo: 2, t: this.wait }
    this.log('vuelve')
  }

  alReiniciar(): void {
    this.flag = 0
    this.ev = null
    this.listoEv = false
  }

  /** He stands still and looks through his own eyes. */
  primeraPersona(): boolean {
    return (this.sis.estadoOrvek() & PLAYER.WATCH) !== 0 && !this.sis.J.ov.mov
  }

  enCentro(): boolean {
    const { cam } = this.sis.J.ctx
    if (!(cam instanceof Camera)) return false
    cam.updateWorldMatrix(true, false)
    cam.matrixWorldInverse.copy(cam.matrixWorld).invert()
    const { x, y, z } = p.copy(this.pos).multiplyScalar(MM).project(cam)
    const [ancho, alto] = this.tam
    return Math.abs(z) <= 1 && Math.abs(x * MEDIO.x) < ancho && Math.abs(y * MEDIO.y) < alto
  }

  camara(): void {
    const { ev, sis } = this
    if (!ev) return
    if (ev.tipo === 1) {
      if (ev.t < 0) {
        if (this.sinProc) this.devolver()
        return
      }
      if (ev.t < GIRO) this.girar(ev.yaw, ev.pitch, ev.t + 1)
      if (--ev.t < 0) this.listoEv = true
      return
    }
    if (--ev.t >= 0) return
    this.listoEv = false
    this.ev = null
    sis.sacarEstado(STATE.PADRELEASE)
    this.log('fin')
  }

  /** Brings the view nearer, so that it is there in `quedan` ticks. */
  private girar(yaw: number, pitch: number, quedan: number): void {
    const { ctx } = this.sis
    const m = ctx.mirada?.()
    if (m)
      ctx.ponerMirada?.(
        m.rumbo + normalizarAngulo(yaw - m.rumbo) / quedan,
        m.pitch + (pitch - m.pitch) / quedan,
      )
    else ctx.ponerMirada?.(yaw, pitch)
  }

  protected soltar(): void {
    if (this.ev) this.sis.sacarEstado(STATE.PADRELEASE)
  }

  log(t: string, extra: Record<string, unknown> = {}): void {
    this.sis.log(`findtrap ${t}`, { ...extra, nombre: this.nombre })
  }
}

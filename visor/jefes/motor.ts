// Plays the motions of an encounter's body in whole steps: a base layer, and a second one that takes over some
// of the bones.
import type { Clip, ConjuntoAnim } from '../anim'
import { difS, type Giro } from './numeros'

/** How a layer plays. */
const MODO = { parada: 0, repite: 1, sostiene: 2 } as const

export interface Capa {
  /** Motion that it repeats, and the one that plays; −1 before the first. */
  accion: number
  anim: number
  /** Frames played in this pass, and left in it. */
  frame: number
  quedan: number
  /** 0 stopped, 1 repeats, 2 plays once and holds. */
  modo: number
  /** 32 bits: a set one keeps its bone from this layer; bones from 31 on follow the last bit. */
  mask: number
  /** 1 while exactly one frame of the pass is left. */
  time: number
}

const nuevaCapa = (mask: number): Capa => ({
  accion: 0,
  anim: -1,
  frame: 0,
  quedan: 0,
  modo: MODO.parada,
  mask,
  time: 0,
})

const suya = (mask: number, hueso: number): boolean => ((mask >> Math.min(hueso, 31)) & 1) === 0

export class Motor {
  /** Clip names in stored order: a motion is a position in it. */
  readonly claves: string[]
  /** Angles of each bone within its parent, 0..4095. */
  readonly rots: Giro[]
  /** Hip height, mm. */
  altura = 0
  /** Steps of blending left. */
  interp = 0
  /** Root step of the last frame in the body's own frame, mm. */
  readonly paso = { x: 0, z: 0 }
  readonly info1 = nuevaCapa(0)
  readonly info2 = nuevaCapa(-1)
  /** Motions last asked for. */
  action = 0
  action2 = 0
  /** End signals of the last step. */
  isEnd = 0
  time2 = 0

  constructor(
    readonly datos: ConjuntoAnim,
    readonly n: number,
  ) {
    this.claves = Object.keys(datos.clips)
    this.rots = Array.from({ length: n }, () => [0, 0, 0])
  }

  clip(i: number): Clip | null {
    const clave = this.claves[i]
    return clave === undefined ? null : this.datos.clips[clave]
  }
  /** Frames of a motion; 0 when there is none. */
  largo(i: number): number {
    return this.clip(i)?.cuadros ?? 0
  }

  begin(info: Capa, a: number): void {
    info.anim = a
    info.frame = 0
    info.quedan = this.largo(a)
  }
  config(info: Capa, a: number): void {
    this.begin(info, a)
    info.modo = info.quedan === 1 ? MODO.sostiene : MODO.repite
    info.accion = a
  }

  /** Plays a motion, blending into it over `interp` steps. */
  accion(a: number, interp: number): void {
    this.config(this.info1, a)
    this.action = a
    this.isEnd = 0
    this.interp = interp
  }
  /** Plays another motion on the bones whose bit is set in `mask`; 0 ends that. */
  override(a: number, interp: number, mask: number): void {
    const bits = mask | 0
    if (bits) this.config(this.info2, a)
    else {
      this.pararOtra()
      // Without blending there is one frame to take the bones back.
      if (interp === 0 && this.info1.modo === MODO.sostiene) this.begin(this.info1, this.info1.accion)
    }
    this.action2 = a
    this.time2 = 0
    this.interp = interp
    this.info1.mask = bits
    this.info2.mask = ~bits
  }
  /** The second layer ends: a base that stood still blends its bones back. */
  private pararOtra(): void {
    this.info2.modo = MODO.parada
    if (this.info1.modo === MODO.parada) this.info1.modo = MODO.sostiene
  }

  /** One frame of a layer: 1 when one more is left, −1 when this was the last or there is none. */
  siguiente(info: Capa): -1 | 0 | 1 {
    if (info.quedan === 0) return -1
    info.frame++
    const c = this.clip(info.anim)
    if (!c?.cuadros) {
      info.quedan = 0
      return -1
    }
    const k = Math.min(info.frame - 1, c.cuadros - 1)
    const peso = Math.trunc(4096 / (this.interp + 1))
    if (suya(info.mask, 0)) {
      this.paso.x = c.paso?.[k * 2] ?? 0
      this.paso.z = c.paso?.[k * 2 + 1] ?? 0
      this.altura += Math.trunc(((c.altura[k] - this.altura) * peso) / 4096)
    }
    this.mezclar(c, k, peso, info.mask)
    const ultimo = info.quedan-- === 1
    return info.quedan === 1 ? 1 : ultimo ? -1 : 0
  }

  private mezclar({ rot }: Clip, k: number, peso: number, mask: number): void {
    const { rots, n } = this
    for (let j = 0; j < n; j++) {
      if (!suya(mask, j)) continue
      const r = rots[j]
      const i = (k * n + j) * 3
      for (let e = 0; e < 3; e++) r[e] = (r[e] + Math.trunc((difS(rot[i + e], r[e]) * peso) / 4096)) & 0xfff
    }
  }

  private cuadroCapa(info: Capa): void {
    if (info.modo === MODO.parada) return
    let t = this.siguiente(info)
    if (t === -1) {
      if (info.modo & MODO.repite || this.interp !== 0) this.begin(info, info.accion)
      else if (info === this.info2) this.pararOtra()
      else info.modo = MODO.parada
      t = 0
    }
    info.time = t
  }

  /** One step of 1/30 s. */
  tick(): void {
    this.paso.x = this.paso.z = 0
    this.cuadroCapa(this.info1)
    this.cuadroCapa(this.info2)
    this.isEnd = this.info1.time
    this.time2 = this.info2.time
    if (this.interp > 0) this.interp--
  }
}

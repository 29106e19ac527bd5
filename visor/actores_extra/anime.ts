// Sprites that run a small program in bytes: frames of a texture, moves, colours, loops, waits.
//
// The bytes: length of the code (two bytes), number of scripts, where each script begins (two bytes each, from
// the first byte on), then instructions of a code and its operands, high byte first.
import { type Matrix4, NormalBlending, type Sprite, type Texture, Vector3 } from 'three'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, mezclar, ponerColor, ponerCuadro, soltar, sprite } from './consola'
import { randU } from './opciones'
import type { DefAnime, Efecto, InicioAnime } from './tipos'

/** Instructions that a sprite may run in one tick: a script without a wait goes on in the next. */
const MAXIMO = 64
/** Set in an instruction's code: its two-byte operands are limits of a random number. */
const AL_AZAR = 0x80
const CUADRO = { sigue: 0xff, azar: 0xfe } as const

type Terna = [number, number, number]

interface Unidad {
  /** Ticks until its script goes on. */
  espera: number
  cuadro: number
  /** mm, and mm a tick, in the effect's frame. */
  pos: Terna
  antes: Terna
  vel: Terna
  rgb: Terna
  /** Open loops, the innermost last: runs left, and where their body begins. */
  vueltas: { quedan: number; desde: number }[]
  inicio: number
  pc: number
  s: Sprite
  tex: Texture
}

/** How the script goes on after an instruction. */
type Sigue = 'sigue' | 'para' | 'fin'

export class Anime implements Efecto {
  private readonly unidades: Unidad[]
  private modo: number
  private ancho: number
  private alto: number
  private acabado = false
  private readonly bytes: DataView

  constructor(
    private readonly E: ActoresExtra,
    private readonly def: DefAnime,
    inicios: readonly InicioAnime[],
    private readonly marco?: Matrix4,
  ) {
    const { script } = def
    this.bytes = new DataView(script.buffer, script.byteOffset, script.byteLength)
    this.modo = def.amb
    ;[this.ancho, this.alto] = def.size
    this.unidades = inicios.map(i => this.crear(i))
  }

  private crear({ pos, speed = [0, 0, 0], scr = 0, anim = 0 }: InicioAnime): Unidad {
    const { E, def } = this
    const tex = E.texCopia(def.tex)
    const s = sprite(tex, def.amb, [def.v, def.v, def.v], ...def.size)
    if (def.amb > 3) Object.assign(s.material, { opacity: 1, alphaTest: 0.5, blending: NormalBlending })
    s.visible = false
    E.agregar(s)
    const k = Math.trunc(scr)
    // An unknown script begins where nothing is.
    const inicio = k >= 0 && k < def.script[2] ? this.bytes.getInt16(3 + 2 * k) : def.script.length
    const terna = (n: readonly number[]): Terna => [n[0], n[1], n[2]]
    return {
      espera: 0,
      cuadro: anim,
      pos: terna(pos),
      antes: terna(pos),
      vel: terna(speed),
      rgb: [def.v, def.v, def.v],
      vueltas: [],
      inicio,
      pc: inicio,
      s,
      tex,
    }
  }

  cuadro(): boolean {
    if (this.acabado) return false
    for (const u of this.unidades) {
      for (let e = 0; e < 3; e++) u.antes[e] = u.pos[e]
      if (u.espera <= 0 && !this.correr(u)) {
        this.acabado = true
        return false
      }
      for (let e = 0; e < 3; e++) u.pos[e] += u.vel[e]
      u.espera--
    }
    return true
  }

  /** False when the whole effect has ended. */
  private correr(u: Unidad): boolean {
    for (let i = 0; i < MAXIMO; i++) {
      const sigue = this.op(u)
      if (sigue === 'fin') return false
      if (sigue === 'para') return true
    }
    return true
  }

  /** A two-byte operand. */
  private num(en: number, azar: boolean): number {
    const n = this.bytes.getInt16(en)
    return azar && n !== 0 ? Math.sign(n) * randU(Math.abs(n)) : n
  }
  private vec(a: Terna, en: number, azar: boolean, suma: boolean): void {
    for (let e = 0; e < 3; e++) a[e] = (suma ? a[e] : 0) + this.num(en + 2 * e, azar)
  }

  private op(u: Unidad): Sigue {
    const { script, nAnime } = this.def
    const codigo = script[u.pc] & 0x7f
    const azar = (script[u.pc] & AL_AZAR) !== 0
    const en = u.pc + 1
    u.pc += LARGO[codigo] ?? 0
    if (u.pc === en - 1 || u.pc > script.length) return 'fin'
    switch (codigo) {
      case 1: {
        const f = script[en]
        if (f === CUADRO.sigue) u.cuadro = u.cuadro + 1 >= nAnime ? 0 : u.cuadro + 1
        else u.cuadro = f === CUADRO.azar ? randU(nAnime) : f
        return 'sigue'
      }
      case 2:
        u.espera = this.num(en, azar)
        return 'para'
      case 3:
      case 4:
        this.vec(u.pos, en, azar, codigo === 4)
        return 'sigue'
      case 5:
      case 6:
        this.vec(u.vel, en, azar, codigo === 6)
        return 'sigue'
      case 7:
        this.mezclar(script[en])
        return 'sigue'
      case 8:
        for (let e = 0; e < 3; e++) u.rgb[e] = (u.rgb[e] + script[en + e]) & 0xff
        return 'sigue'
      // A light, which nobody lights.
      case 9:
        return 'sigue'
      case 10:
        this.ancho += this.num(en, false)
        this.alto += this.num(en + 2, false)
        return 'sigue'
      case 11:
        this.E.sonido(script[en], this.mundo(u.pos, new Vector3()))
        return 'sigue'
      case 12:
        u.vueltas.push({ quedan: this.num(en, false), desde: u.pc })
        return 'sigue'
      case 13: {
        const v = u.vueltas.at(-1)
        if (!v) return 'fin'
        // Begun with 0 or less it never ends.
        if (--v.quedan === 0) u.vueltas.pop()
        else u.pc = v.desde
        return 'sigue'
      }
      case 14:
        u.pc = u.inicio
        return 'para'
      default:
        return 'fin'
    }
  }

  /** Another way of blending, for all units. */
  private mezclar(modo: number): void {
    this.modo = modo
    for (const { s } of this.unidades) {
      Object.assign(s.material, mezclar(modo), { opacity: modo === MODO.mitad ? 0.5 : 1 })
      s.material.needsUpdate = true
    }
  }

  private mundo(p: Terna, v: Vector3): Vector3 {
    v.set(p[0], p[1], p[2]).multiplyScalar(MM)
    return this.marco ? v.applyMatrix4(this.marco) : v
  }

  dibujar(): void {
    const modo = this.modo > 3 ? 0 : this.modo
    const f = this.E.fraccion
    for (const u of this.unidades) {
      const { s, antes, pos } = u
      s.visible = !this.acabado
      for (let e = 0; e < 3; e++) entre[e] = antes[e] + (pos[e] - antes[e]) * f
      this.mundo(entre, s.position)
      s.scale.set(this.ancho * MM, this.alto * MM, 1)
      ponerCuadro(u.tex, u.cuadro, ...this.def.dev)
      ponerColor(s.material, u.rgb, modo)
    }
  }

  quitar(): void {
    for (const u of this.unidades) soltar(u.s)
  }
}

const entre: Terna = [0, 0, 0]

/** Bytes of each instruction, its code included. */
const LARGO: readonly (number | undefined)[] = [undefined, 2, 3, 7, 7, 7, 7, 2, 4, 3, 5, 2, 3, 1, 1, 1]

// Flat lamps on walls: a picture that messages change, or a small program that changes it by itself.
//
// Its statement gives, before the options: x, y, z, three turns, width, height, and how far it is raised from the
// wall. Options: `-I` its first picture, `-D` columns and rows, `-R` colour as 0xBBGGRR, `-S` it may blend, and
// its programs, each under a letter of its own.
import type { MeshBasicMaterial } from 'three'
import { hex4 } from '../comun/hash'
import { registrarError } from '../comun/registro'
import type { Actor, ValorOpcion } from '../comun/tipos_nivel'
import { ANG, limitar, MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import {
  type ColorConsola,
  mallaQuads,
  materialDeConsola,
  materialLampara,
  ORDEN,
  type Quads,
  uvRect,
} from './consola'
import { LAMP } from './constantes'
import { num, valor } from './opciones'
import type { ActorExtra } from './tipos'

/** No panel has more pieces side by side, or one above the other. */
export const PIEZAS = 64
/** Steps of a program that may run in one tick. */
const PASOS = 64
/** A number from here on is a word, not a count. */
const PALABRA = 256

/** `alza`: how far the lamp stands out of its wall, mm: it is drawn that much before it. */
export function materialDePanel(alza: number): MeshBasicMaterial {
  const m = materialDeConsola(null, 0)
  Object.assign(m, {
    polygonOffset: true,
    polygonOffsetFactor: -1,
    polygonOffsetUnits: -Math.min(64, 4 + alza / 25),
  })
  return m
}

/** Place in mm, then three turns about x, y and z, in this order. */
export function colocarPanel(o: Quads, n: readonly number[]): void {
  o.position.set(n[0] * MM, n[1] * MM, n[2] * MM)
  o.rotation.set(n[3] * ANG, n[4] * ANG, n[5] * ANG, 'ZYX')
  // It never changes its shape.
  o.geometry.computeBoundingSphere()
  o.frustumCulled = true
  o.renderOrder = ORDEN.lampara
}

/** Lamps that stand, by name and place: records repeat those that several branches of the script make. */
const puestas = new WeakMap<ActoresExtra, Set<string>>()

export class Lampara implements ActorExtra {
  static readonly temprano = true
  readonly objs: Quads[] = []
  muerto?: boolean

  private readonly cols: number
  private readonly filas: number
  private readonly rgb: ColorConsola
  private readonly semi: boolean
  private clave: string | null = null
  private malla: Quads | null = null

  private armada = false
  private readonly cola: [h: number, v: readonly number[]][] = []

  private prog: readonly ValorOpcion[] | null = null
  /** Next word of the program; null when none runs. */
  private pc: number | null = null
  /** Ticks until it goes on; −1 when nothing is due. */
  private espera = -1
  private vueltas = -1
  /** Words that it didn't know. */
  private readonly raras = new Set<number>()

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.cols = limitar(Math.trunc(num(a, 'D', 1)), 1, PIEZAS)
    this.filas = limitar(Math.trunc(num(a, 'D', 1, 1)), 1, PIEZAS)
    const c = num(a, 'R', 0x808080)
    this.rgb = [c & 0xff, (c >> 8) & 0xff, (c >> 16) & 0xff]
    this.semi = a.opts.S !== undefined
  }

  async iniciar(): Promise<void> {
    const { E, a } = this
    const n = await E.numerosDe(a, 'TEXTURE')
    if (!n || n.length < 8 || !this.ocupar(`${a.nombre}:${n.slice(0, 3).join(',')}`)) {
      this.muerto = true
      return
    }
    await E.infoLamp
    this.malla = this.construir(n[6], n[7], n[8] ?? 0)
    colocarPanel(this.malla, n)
    this.textura(valor(a.opts.I?.[0]))
    if (!E.destruido) this.objs.push(E.agregar(this.malla))
  }

  private ocupar(clave: string): boolean {
    const hay = puestas.get(this.E) ?? new Set()
    puestas.set(this.E, hay)
    if (hay.has(clave)) return false
    hay.add(clave)
    this.clave = clave
    return true
  }

  private construir(ancho: number, alto: number, alza: number): Quads {
    const { cols, filas } = this
    const m = mallaQuads(cols * filas, materialDePanel(alza))
    const [qw, qh] = [Math.trunc(ancho / cols), Math.trunc(alto / filas)]
    for (let i = 0; i < cols * filas; i++) {
      const x = Math.trunc(-ancho / 2) + (i % cols) * qw
      const y = Math.trunc(alto / 2) - Math.floor(i / cols) * qh
      m.tender(i, x, x + qw, y - qh, y)
    }
    return m
  }

  /** Shows a picture by its id; none for 0, nor for one that nobody knows. */
  private textura(id: number): void {
    const { E, malla, cols, filas } = this
    if (!malla) return
    const info = E.lamp.get(hex4(id))
    malla.visible = id !== 0 && info !== undefined
    if (!malla.visible || !info) return
    const { material } = malla
    const tex = E.tex(`tex/${hex4(id)}`)
    if (material.map !== tex) {
      // Only the first one changes the shader.
      if (!material.map) material.needsUpdate = true
      material.map = tex
    }
    materialLampara(material, info, this.semi, this.rgb)
    const { w, h } = info
    const [enX, enY] = [(c: number) => Math.trunc((w * c) / cols), (f: number) => Math.trunc((h * f) / filas)]
    for (let i = 0; i < cols * filas; i++) {
      const [c, f] = [i % cols, Math.floor(i / cols)]
      malla.ponerUV(i, uvRect(w, h, enX(c), enY(f), enX(c + 1) - 1, enY(f + 1) - 1))
    }
  }

  listo(): void {
    this.armada = true
    for (const [h, v] of this.cola.splice(0)) this.mensaje(h, v)
  }

  mensaje(h: number, v: readonly number[]): void {
    if (!this.armada) this.cola.push([h, v])
    else if (h === LAMP.PROGRAMA) this.programa(v[1] ?? 0)
    else if (h === LAMP.ON || h === LAMP.OFF) {
      this.textura(h === LAMP.ON ? (v[1] ?? 0) & 0xffff : 0)
      this.pc = null
    }
  }

  /** Starts the program under a letter, given as its character code; it runs from the next tick on. */
  private programa(letra: number): void {
    this.prog = this.a.opts[String.fromCharCode(letra)] ?? null
    this.pc = this.prog ? 0 : null
    this.espera = 0
    this.vueltas = -1
  }

  cuadro(): void {
    if (this.espera > 0) this.espera--
    else if (this.espera === 0) this.correr()
  }

  private correr(): void {
    this.espera = -1
    for (let i = 0; i < PASOS; i++) {
      const { prog, pc } = this
      if (!prog || pc === null || pc >= prog.length) return
      this.pc = pc + 1
      const palabra = valor(prog[pc])
      if (palabra === LAMP.TEX) {
        this.textura(valor(prog[pc + 1]) & 0xffff)
        this.espera = Math.max(0, valor(prog[pc + 2]))
        this.pc = pc + 3
        return
      }
      if (palabra === LAMP.LOOP) this.vuelta(prog[pc + 1])
      else if (palabra === LAMP.SALTO) {
        this.programa(valor(prog[pc + 1]))
        this.espera = -1
      } else this.avisar(palabra)
    }
  }

  /** Once: a program that repeats comes by here again and again. */
  private avisar(palabra: number): void {
    if (this.raras.has(palabra)) return
    this.raras.add(palabra)
    registrarError('actores', `TEX:PARSE ERROR ${hex4(this.a.nombre)}: ${palabra}`)
  }

  /** Back to the start, for ever or as often as it says. */
  private vuelta(x: ValorOpcion | undefined): void {
    const n = typeof x === 'number' && x < PALABRA ? x : 0
    if (this.vueltas === -1) this.vueltas = n
    else if (n > 0 && --this.vueltas < 2) {
      this.pc = null
      return
    }
    this.pc = 0
  }

  morir(): void {
    if (this.clave !== null) puestas.get(this.E)?.delete(this.clave)
  }
}

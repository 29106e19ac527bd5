// An arc between two points, often two bones, that twists, bulges and trembles. It lives for some ticks.
import type { Object3D } from 'three'
import { randS, randU } from '../comun/azar'
import type { Punto3 } from '../comun/tipos_nivel'
import { ANG, ratan2 } from '../comun/unidades'
import { Cinta, CLAVES, type Control, interpolar } from './cinta'

/**
 * What its points do: jump anew in every tick, wander, or both by turns. `vaga` and `punta` let its end go its own way,
 * the first one its start, too. `firme` jumps anew, but holds its ends.
 */
export const MODO_PLASMA = { salta: 0, mueve: 1, alterna: 2, vaga: 4, punta: 5, firme: 255 } as const

export interface OpcionesPlasma {
  modo?: number
  /** Blue and calm; else grey. */
  azul?: number
  /** How far its end gets in a tick when that goes its own way, mm. */
  largoPunta?: number
  /** Turn of a blue one, 4096ths. */
  rumboFijo?: number
  /** It shows for one tick more. */
  cuadros?: number
}

const s16 = (v: number) => (v << 16) >> 16

/** Three points on their way along the line, none behind the one before it. They may come to lie together. */
export function ordenar(c: readonly Control[]): void {
  const [a, b, d] = CLAVES.map(i => c[i])
  if (b.largo < a.largo) a.largo = b.largo
  if (d.largo < a.largo) a.largo = d.largo
  if (d.largo < b.largo) b.largo = d.largo
}

function medio(m: Control, a: Control, b: Control): void {
  m.largo = s16(a.largo + (((b.largo - a.largo) * 3) >> 2))
  m.radio = a.radio + ((b.radio - a.radio) >> 1)
  m.giro = s16(a.giro + ((b.giro - a.giro) >> 1))
}

/** Ticks of the two ways that take turns. */
const VUELTA = 70

export class Plasma {
  readonly malla: Cinta
  readonly a: Punto3
  readonly b: Punto3
  private readonly op: Required<OpcionesPlasma>
  private t = 0
  private desfase = 0

  /** Places in mm. */
  constructor(mundo: Object3D, a: Readonly<Punto3>, b: Readonly<Punto3>, op: OpcionesPlasma = {}) {
    this.op = { modo: 0, azul: 0, largoPunta: 0, rumboFijo: 0, cuadros: 1, ...op }
    this.a = [...a]
    this.b = [...b]
    const { azul, rumboFijo } = this.op
    this.malla = new Cinta(mundo, azul ? [150 / 128, 150 / 128, 250 / 128] : [80 / 128, 80 / 128, 80 / 128])
    const c = this.malla.controles
    for (const i of [0, ...CLAVES, 16]) {
      c[i].giro = azul ? s16(rumboFijo + randS(32)) : randU(4096)
      if (i % 16 === 0) continue
      c[i].largo = randU(4096)
      c[i].radio = randU(4096)
    }
    ordenar(c)
  }

  /** One tick; with new places the arc follows them. False once it is over: then it has gone. */
  cuadro(a?: Readonly<Punto3>, b?: Readonly<Punto3>): boolean {
    const { malla, op } = this
    if (this.t > op.cuadros) {
      this.quitar()
      return false
    }
    if (op.modo !== MODO_PLASMA.punta)
      for (let i = 0; i < 3; i++) {
        this.a[i] = a?.[i] ?? this.a[i]
        this.b[i] = b?.[i] ?? this.b[i]
      }
    this.t++
    if (randU(512) === 0) this.desfase = randS(32)
    const salta = op.modo === MODO_PLASMA.alterna && this.t % VUELTA < this.desfase + VUELTA / 2
    if (op.modo === MODO_PLASMA.mueve || (op.modo === MODO_PLASMA.alterna && !salta)) this.mover()
    else this.sortear()
    interpolar(malla.controles, medio)

    const [dx, dy, dz] = [0, 1, 2].map(i => this.b[i] - this.a[i])
    const plano = Math.trunc(Math.hypot(dx, dz))
    const largo = Math.trunc(Math.hypot(dx, dy, dz))
    const mm = (parte: number) => (largo * parte) / 4096
    malla.tender(
      this.a,
      ratan2(plano, dy),
      ratan2(dx, dz),
      c => Math.floor(mm(c.largo)),
      c => Math.floor(mm(c.radio)),
    )
    const w = largo >> 7
    malla.escribir([w + randS(16), w + randS(16), w])
    return true
  }

  quitar(): void {
    this.malla.quitar()
  }

  private sortear(): void {
    const { a, b, op } = this
    const c = this.malla.controles
    const sacudir = (p: Punto3, n: number) => {
      for (let i = 0; i < 3; i++) p[i] += randS(n)
    }
    if (op.modo === MODO_PLASMA.vaga || op.modo === MODO_PLASMA.punta) {
      if (op.modo === MODO_PLASMA.vaga) sacudir(a, 128)
      const x = op.azul ? 0 : randU(4096) * ANG
      const y = (op.azul ? op.rumboFijo : randU(4096)) * ANG
      b[0] += Math.trunc(op.largoPunta * Math.sin(x) * Math.sin(y))
      b[1] += Math.trunc(op.largoPunta * Math.cos(x))
      b[2] += Math.trunc(op.largoPunta * Math.sin(x) * Math.cos(y))
    } else if (randS(32) === 0 && op.modo !== MODO_PLASMA.firme) {
      sacudir(a, 128)
      sacudir(b, 1024)
    }
    if (op.azul)
      for (const i of CLAVES) {
        c[i].giro = s16(c[i].giro + randS(64))
        c[i].largo = s16(c[i].largo + randS(32))
        c[i].radio += randS(32)
      }
    else
      CLAVES.forEach((i, k) => {
        c[i].giro = s16(c[i - 4].giro + randU(512))
        c[i].largo = randU(4096)
        c[i].radio = randU(4096) >> [2, 0, 1][k]
      })
    ordenar(c)
  }

  private mover(): void {
    const c = this.malla.controles
    for (const i of CLAVES) {
      c[i].giro = (c[i].giro + randU(32)) & 0xfff
      c[i].largo = (c[i].largo + randS(64)) & 0xfff
      c[i].radio = (c[i].radio + randS(128)) & 0x7ff
    }
    ordenar(c)
  }
}

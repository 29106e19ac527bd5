// Hair that hangs from a bone and mixes its shape from five: at rest, and swept to the four sides. The head's tilt, its
// turns and its way through the air say how much of each.
import { Matrix3, type Object3D, Vector3 } from 'three'
import { limitar } from '../comun/unidades'
import {
  type Angulos,
  acercar,
  angulosYXZ,
  conSigno,
  diferencia,
  enGrupo,
  Historia,
  porInversa,
  seguirLectura,
} from './angulos'
import type { DatosPelo, Pelo, Portador } from './tipos'
import { Vertices } from './vertices'

/** Percent a tick. */
const SUBE = 6
const BAJA = 3
const VUELVE = 4
/** Millimetres a tick: faster hair flutters. */
const RAPIDO = 0x18

const enPorciento = (d: number, todo: number) => Math.min(100, Math.floor((d * 100) / todo))

/** What a movement counts for, against the head's tilt. */
function empuje(v: number): number {
  const a = Math.abs(v)
  return v * (a <= 7 ? 8 : a <= 15 ? 16 : 32)
}

const giro = new Matrix3()
const lugar = new Vector3()

export class PeloBrisane implements Pelo {
  readonly ok: boolean
  /** Rest, the four shapes, and what the first three leave to the last two. Percent. */
  readonly pesos: [number, number, number, number, number, number] = [100, 0, 0, 0, 0, 100]
  private readonly pedidos: [number, number, number, number, number] = [0, 0, 0, 0, 0]
  private readonly vertices: Vertices
  private readonly salida: Float64Array
  private readonly historia = {
    x: new Historia(),
    y: new Historia(),
    z: new Historia(),
    giro: new Historia(),
  }
  private readonly vel = new Vector3()
  private readonly antes = new Vector3()
  private readonly angulos: Angulos = { x: 0, y: 0, z: 0 }
  private empezado = false
  private rumbo = 0
  private aleteo = 0

  constructor(
    private readonly modelo: Object3D,
    private readonly datos: DatosPelo,
    private readonly de: Portador,
  ) {
    const { base, juegos, mapa } = datos
    this.vertices = new Vertices(modelo, mapa)
    this.salida = new Float64Array(base.length)
    this.ok =
      this.vertices.ok &&
      this.vertices.caben(base.length / 3) &&
      juegos.length >= 4 &&
      juegos.slice(0, 4).every(j => j.length === base.length)
  }

  cuadro(): void {
    if (!this.ok) return
    this.medir()
    this.pedir()
    this.seguir()
    this.mezclar()
  }

  soltar(): void {
    this.vertices.soltar()
  }

  /** How the hair hangs and moves. */
  private medir(): void {
    const { angulos: a, antes, vel, historia, de } = this
    const { correccion } = de
    enGrupo(this.modelo, de.grupo, giro, lugar)
    const yAntes = a.y
    const rumbo = de.ctrl.giro
    angulosYXZ(giro, a)
    if (this.empezado) {
      seguirLectura(a, yAntes, rumbo, this.rumbo)
      vel.fromArray(correccion).add(antes).subVectors(lugar, vel)
      porInversa(vel, giro)
    } else vel.set(0, 0, 0)
    historia.x.anotar(Math.trunc(vel.x))
    historia.y.anotar(Math.trunc(vel.y))
    historia.z.anotar(Math.trunc(vel.z))
    historia.giro.anotar(this.empezado ? diferencia(a.y, yAntes) : 0)
    antes.copy(lugar)
    this.rumbo = rumbo
    this.empezado = true
  }

  private pedir(): void {
    const { pedidos: r, angulos, historia } = this
    const vx = historia.x.media(8)
    let vz = historia.z.media(8)
    if (vz > RAPIDO && this.aleteo++ % 16 < 8) vz = 8

    const cabeceo = conSigno(angulos.x) - empuje(vz)
    r[1] = cabeceo < 1 ? Math.min(100, Math.trunc((-cabeceo * 100) / 756)) : 0
    r[2] = cabeceo < 1 ? 0 : enPorciento(cabeceo, 256)
    const ladeo = conSigno(angulos.z) + empuje(vx)
    r[3] = ladeo < 1 ? 0 : enPorciento(ladeo, 512)
    r[4] = ladeo < 1 ? enPorciento(-ladeo, 512) : 0

    // Any turn lifts the hair into the first shape and sweeps it to the side from which the head comes.
    const g = historia.giro.media(8)
    compensar(r, 1, 2, Math.floor((Math.abs(g) * 100) / 64))
    const u = Math.trunc((g * 100) / 64)
    if (g < 0) compensar(r, 4, 3, -u)
    else compensar(r, 3, 4, u)
  }

  /** The weights go after what is asked of them. */
  private seguir(): void {
    const { pedidos: r, pesos: w } = this
    w[0] = 100 - (r[1] < 1 ? this.turnar(2, 1) : this.turnar(1, 2))
    w[5] = 100 - (r[3] < 1 ? this.turnar(4, 3) : this.turnar(3, 4))
    for (let i = 0; i < w.length; i++) w[i] = limitar(w[i], 0, 100)
  }

  /** One side rises only when the other has gone back. Answers the weight of the one that shows. */
  private turnar(este: 1 | 2 | 3 | 4, otro: 1 | 2 | 3 | 4): number {
    const { pedidos: r, pesos: w } = this
    if (w[otro] > 0) {
      w[este] = 0
      w[otro] = acercar(w[otro], 0, VUELVE)
      return w[otro]
    }
    w[este] = acercar(w[este], r[este], r[este] > w[este] ? SUBE : BAJA)
    return w[este]
  }

  private mezclar(): void {
    const { pesos: w, salida } = this
    const { base, juegos } = this.datos
    const [a, b, c, d] = juegos
    for (let i = 0; i < salida.length; i++) {
      const primera = Math.trunc((base[i] * w[0] + a[i] * w[1] + b[i] * w[2]) / 100)
      salida[i] = Math.trunc((((primera << 16) >> 16) * w[5] + c[i] * w[3] + d[i] * w[4]) / 100)
    }
    this.vertices.escribir(salida)
  }
}

/** Adds to one side of a pair; what the other side has is used up first. */
function compensar(r: number[], este: number, otro: number, cuanto: number): void {
  if (r[este] >= 1) r[este] = Math.min(100, r[este] + cuanto)
  else if (r[otro] > cuanto) r[otro] -= cuanto
  else {
    r[este] = Math.min(100, cuanto - r[otro])
    r[otro] = 0
  }
}

// A braid: rings of vertices on a chain of segments that hangs from the head. Each segment goes after a place that the
// braid's way through the air, a sharp turn of the head and its weight give it, and stays out of the doll's shoulders.
import { Matrix3, type Object3D, Vector3 } from 'three'
import { limitar, MM } from '../comun/unidades'
import {
  type Angulos,
  acercarAngulo,
  angulosYXZ,
  arcoTangente,
  CUARTO,
  conSigno,
  diferencia,
  distancia,
  enGrupo,
  envolver,
  Historia,
  MEDIA,
  otraLectura,
  porInversa,
  rotYXZ,
  seguirLectura,
} from './angulos'
import { type Anillos, leerAnillos } from './anillos'
import { type Choque, Esferas } from './esferas'
import type { DatosPelo, Pelo, Portador } from './tipos'
import { Vertices } from './vertices'

const CABEZA = 12
/** A pitch that hangs straight down. */
const CAE = MEDIA
/** A turn of the head that can't be one: a pose has ended. */
const SALTO = 0x200
const LATIGO = 16
/** Beyond it springs are stiff. */
const TIRANTE = 0x300
/** Roll of the first segment, which sits in the knot. */
const MAX_LADEO = 0x100
/** Steps of a segment that lies on the body, and of one that comes away from it. */
const APOYA = 0x40
const SUELTA = 0x20

/** Pitch and roll; a segment never turns about itself. */
interface Giro {
  x: number
  z: number
}

interface Segmento {
  reposo: number
  largo: number
  actual: Giro
  meta: Giro
  resultado: Giro
  /** As it is drawn. */
  giro: Matrix3
  esfera: number
  /** Ticks in which it still comes back from a sphere. */
  vuelta: number
  latigo: number
}

/** Step of a spring: it comes back more slowly than it goes out, and moves faster from far away. */
const tiron = (de: number, a: number): number =>
  a < de ? (de > TIRANTE ? 0x60 : 0x36) : de > TIRANTE ? 0x70 : 0x50

/** The whole step of segment `i` of `n`: those further down are slower. `caida`: how far it is from hanging. */
const pasoDe = (r: number, caida: number, i: number, n: number, lejos: boolean): number => {
  const k = r + (caida >> 5)
  return Math.max(k - Math.trunc(k / n) * i, lejos ? 0x40 : 0x10)
}

const haciaCero = (v: number): number => (Math.abs(v) <= 16 ? 0 : v - Math.sign(v) * 16)

/** What counts of a movement beyond a dead zone. */
const sinZona = (v: number, zona: number): number => (v < 1 ? Math.min(0, v + zona) : Math.max(0, v - zona))

const giroCabeza = new Matrix3()
const tip = new Vector3()
const dv = new Vector3()

export class PeloOstrel implements Pelo {
  readonly ok: boolean
  private readonly vertices: Vertices
  private readonly anillos: Anillos | null
  private readonly esferas: Esferas
  /** One for each ring: the last one draws nothing. */
  private readonly segmentos: readonly Segmento[]
  /** Of each vertex, in the frame of its segment. */
  private readonly locales: readonly Vector3[]
  private readonly lugares: readonly Vector3[]
  private readonly salida: Float64Array
  /** Where the rings are: in the hair's frame, and in the group. */
  private readonly cadena: readonly Vector3[]
  private readonly enElGrupo: readonly Vector3[]

  private readonly offset: Vector3
  private readonly marco = new Matrix3()
  private readonly punto = new Vector3()
  private readonly inclina = new Matrix3()
  private readonly choque: Choque = { esfera: -1, punta: new Vector3() }

  /** Ticks gone by; the first ones have no past. */
  private ticks = 0
  private readonly cabeza: Angulos = { x: 0, y: 0, z: 0 }
  private readonly anterior: Angulos = { x: 0, y: 0, z: 0 }
  private readonly dr: Angulos = { x: 0, y: 0, z: 0 }
  private giroGuardado = 0
  private readonly puntoAntes = new Vector3()
  private readonly vel = new Vector3()
  private readonly historia = { x: new Historia(), y: new Historia(), z: new Historia() }
  private rumbo = 0
  private pose = 0

  constructor(
    private readonly modelo: Object3D,
    datos: DatosPelo,
    private readonly de: Portador,
  ) {
    const { base, l, h, mapa, offset } = datos
    this.vertices = new Vertices(modelo, mapa)
    const anillos = leerAnillos(l, base)
    this.anillos = anillos
    this.ok = anillos !== null && this.vertices.ok && this.vertices.caben(base.length / 3)
    this.offset = new Vector3().fromArray(offset)
    const centros = anillos?.centros ?? []
    this.cadena = centros.map(c => new Vector3().fromArray(c))
    this.enElGrupo = centros.map(() => new Vector3())
    this.esferas = new Esferas(h, centros.length)
    this.segmentos = centros.map((c, i) => {
      const hasta = centros[i + 1] ?? c
      const d = hasta.map((v, e) => v - c[e])
      const reposo = centros[i + 1] ? arcoTangente(d[2], d[1]) : 0
      return {
        reposo,
        largo: Math.trunc(Math.hypot(...d)),
        actual: { x: reposo, z: 0 },
        meta: { x: 0, z: 0 },
        resultado: { x: reposo, z: 0 },
        giro: new Matrix3(),
        esfera: -1,
        vuelta: 0,
        latigo: 0,
      }
    })
    const m = new Matrix3()
    this.locales = (anillos?.de ?? []).map((a, v) => {
      const p = new Vector3().fromArray(base, v * 3)
      return a === 0
        ? p
        : porInversa(p.sub(this.cadena[a - 1]), rotYXZ(this.segmentos[a - 1].reposo, 0, 0, m))
    })
    this.lugares = this.locales.map(p => p.clone())
    this.salida = new Float64Array(base.length)
    if (this.ok) modelo.matrixAutoUpdate = false
  }

  cuadro(): void {
    const cabeza = this.de.huesos[CABEZA]
    if (!this.ok || !cabeza) return
    this.dinamica()
    this.seguirCabeza(cabeza)
    this.esferas.mover(this.de)
    this.colgar()
    for (let i = 0; i < this.cadena.length; i++) this.alGrupo(this.cadena[i], this.enElGrupo[i])
    this.esferas.recordar(this.enElGrupo)
    this.dibujar()
    this.ticks++
  }

  soltar(): void {
    this.vertices.soltar()
  }

  private alGrupo(p: Vector3, a: Vector3): Vector3 {
    return a.copy(p).applyMatrix3(this.marco).add(this.punto)
  }

  // ---- where the segments want to be, from the head's way up to the last tick

  private dinamica(): void {
    this.medirMarcha()
    this.medirGiro()
    const { segmentos, dr } = this
    let hx = 0
    let hz = 0
    for (let i = 0; i < segmentos.length; i++) {
      const s = segmentos[i]
      const { actual, resultado } = s
      const { x, z } = actual
      actual.x = envolver(x + dr.x) - Math.trunc(hx / 3)
      actual.z = envolver(z + dr.z) - Math.trunc(hz / 3)
      this.apuntar(i)
      if (i >= 2) this.latigo(s)
      this.resorte(i)
      if (i === 0) {
        actual.x = envolver(s.reposo + this.cabeza.x)
        // The others take over what they came to when they hang.
        actual.z = envolver(limitar(conSigno(resultado.z), -MAX_LADEO, MAX_LADEO))
      }
      hx = diferencia(resultado.x, x)
      hz = diferencia(resultado.z, z)
    }
    if (Math.abs(this.giroGuardado) < Math.abs(dr.y)) this.giroGuardado = dr.y
  }

  private medirMarcha(): void {
    const { vel, punto, puntoAntes, historia, de } = this
    vel.set(0, 0, 0)
    if (this.ticks > 1) {
      vel.fromArray(de.correccion).add(puntoAntes).subVectors(punto, vel)
      porInversa(vel, this.marco)
    }
    if (this.ticks > 0) puntoAntes.copy(punto)
    historia.x.anotar(Math.trunc(vel.x))
    historia.y.anotar(Math.trunc(vel.y))
    historia.z.anotar(Math.trunc(vel.z))
    vel.set(historia.x.media(6), historia.y.media(6), historia.z.media(6))
  }

  private medirGiro(): void {
    const { dr, cabeza, anterior } = this
    dr.x = dr.y = dr.z = 0
    if (this.ticks > 0) {
      const y = diferencia(anterior.y, cabeza.y)
      if (Math.abs(y) <= SALTO) {
        dr.x = haciaCero(diferencia(anterior.x, cabeza.x))
        dr.y = haciaCero(y)
        dr.z = haciaCero(diferencia(cabeza.z, anterior.z))
      }
    }
    Object.assign(anterior, cabeza)
  }

  /** How strongly a movement reaches segment `i`: less down the chain, and hardly past one that lies on the body. */
  private fuerza(v: number, zona: number, i: number, max = 0): number {
    const s = Math.abs(sinZona(v, zona))
    const k = max ? Math.min(max, s) : Math.max(1, Math.min(0x40, s * 2) - 4 * i)
    return i > 0 && this.segmentos[i - 1].vuelta > 0 ? Math.trunc(k / 8) : k
  }

  private apuntar(i: number): void {
    const { vel: v, segmentos } = this
    const { meta, reposo } = segmentos[i]
    if (i === 0) meta.x = reposo
    else meta.x = limitar(sinZona(v.z, 4) * this.fuerza(v.z, 4, i) + CAE, CUARTO, 0xc00)
    if (i === 1 && segmentos.length >= 3) meta.x = Math.max(meta.x, reposo)

    // However fast: a quarter turn at most, and never over to the other side.
    meta.z = envolver(limitar(v.x * this.fuerza(v.x, 12, i), -CUARTO, CUARTO))

    const sube = v.y * this.fuerza(v.y, 12, i, 8)
    const antes = meta.x
    if (meta.x < CAE) meta.x = Math.min(CAE, envolver(meta.x + sube))
    else if (meta.x > CAE) meta.x = Math.max(CAE, envolver(meta.x - sube))
    if (i === 0) meta.x = Math.max(meta.x, antes)
    if (meta.z !== 0) meta.z = envolver(meta.z - sube)
  }

  /** After a sharp turn the braid swings out behind it, and over to the other side. */
  private latigo(s: Segmento): void {
    const { meta } = s
    const a = Math.abs(this.dr.y)
    const b = Math.abs(this.giroGuardado)
    if (b < a) {
      meta.z = envolver(meta.z - this.dr.y * 8)
      meta.x = envolver(meta.x + 2 * a)
      s.latigo = LATIGO
    } else if (s.latigo > 0) {
      meta.x = envolver(meta.x + 2 * b)
      meta.z = envolver(meta.z - this.giroGuardado * (s.latigo - 9))
      if (--s.latigo === 0) this.giroGuardado = 0
    }
  }

  private resorte(i: number): void {
    const n = this.segmentos.length
    const { actual, meta, resultado } = this.segmentos[i]
    actual.x = envolver(actual.x)
    actual.z = envolver(actual.z)
    const caida = distancia(actual.x, CAE)
    const px = pasoDe(tiron(caida, distancia(meta.x, CAE)), caida, i, n, caida > TIRANTE)
    resultado.x = envolver(acercarAngulo(actual.x, meta.x, px))
    const z1 = distancia(actual.z, 0)
    const z2 = distancia(meta.z, 0)
    const pz = pasoDe(tiron(z1, z2), caida, i, n, Math.abs(z1 - z2) > TIRANTE)
    resultado.z = envolver(acercarAngulo(actual.z, meta.z, pz))
  }

  // ---- the head as it is now

  private seguirCabeza(hueso: Object3D): void {
    const { cabeza: a, de, punto } = this
    const rumbo = de.ctrl.giro
    enGrupo(hueso, de.grupo, giroCabeza, punto)
    punto.add(dv.copy(this.offset).applyMatrix3(giroCabeza))
    const antes = a.y
    angulosYXZ(giroCabeza, a)
    const primera = this.ticks === 0
    seguirLectura(a, antes, rumbo, primera ? rumbo : this.rumbo)
    if (!primera && de.poseN !== this.pose && distancia(a.y, rumbo) > 0x3ff) otraLectura(a)
    this.pose = de.poseN
    this.rumbo = rumbo
    rotYXZ(0, a.y, 0, this.marco)
    rotYXZ(a.x, 0, a.z, this.inclina)
  }

  // ---- the chain

  private colgar(): void {
    const { segmentos } = this
    for (let i = 0; i < segmentos.length - 1; i++) {
      this.girar(i, segmentos[i].resultado)
      if (i > 0) this.chocar(i)
    }
  }

  /** Turns a segment and puts the next ring at its end. */
  private girar(i: number, { x, z }: Giro): void {
    const { giro, largo } = this.segmentos[i]
    rotYXZ(x, 0, z, giro)
    this.cadena[i + 1].set(0, largo, 0).applyMatrix3(giro).add(this.cadena[i])
  }

  private chocar(i: number): void {
    const { choque, marco, punto, cadena } = this
    const s = this.segmentos[i]
    const { actual, resultado } = s
    this.esferas.buscar(this.alGrupo(cadena[i + 1], tip), i + 1, s.esfera, choque)
    s.esfera = choque.esfera
    if (choque.esfera < 0) {
      if (s.vuelta === 0) {
        actual.x = resultado.x
        actual.z = resultado.z
        return
      }
      actual.x = envolver(acercarAngulo(actual.x, resultado.x, SUELTA))
      actual.z = envolver(acercarAngulo(actual.z, resultado.z, SUELTA))
      this.girar(i, actual)
      s.vuelta--
      return
    }
    porInversa(dv.subVectors(choque.punta, punto), marco).sub(cadena[i])
    actual.x = arcoTangente(dv.z, dv.y)
    // The roll that, after this pitch, points at the place found.
    actual.z = arcoTangente(-dv.x, Math.hypot(dv.y, dv.z))
    resultado.x = envolver(acercarAngulo(resultado.x, actual.x, APOYA))
    resultado.z = envolver(acercarAngulo(resultado.z, actual.z, APOYA))
    this.girar(i, resultado)
    s.vuelta = 1
  }

  // ---- the model

  private dibujar(): void {
    const { anillos, locales, lugares, segmentos, cadena, salida, modelo, marco, punto } = this
    if (!anillos) return
    for (let v = 0; v < locales.length; v++) {
      const a = anillos.de[v]
      lugares[v].copy(locales[v])
      if (a === 0) lugares[v].applyMatrix3(this.inclina)
      else lugares[v].applyMatrix3(segmentos[a - 1].giro).add(cadena[a - 1])
      lugares[v].toArray(salida, v * 3)
    }
    this.sinTorcer(anillos.listas[0])
    this.vertices.escribir(salida)
    modelo.matrix.setFromMatrix3(marco).setPosition(punto.x * MM, punto.y * MM, punto.z * MM)
    modelo.matrixWorldNeedsUpdate = true
  }

  /** Numbers the first ring anew, beginning where its first vertex lies at rest: the hair below it isn't wrung. */
  private sinTorcer(lista: readonly number[]): void {
    const { locales, lugares, salida } = this
    const n = lista.length
    const donde = locales[lista[0]]
    let k = 0
    for (let j = 1; j < n; j++)
      if (lugares[lista[j]].distanceToSquared(donde) < lugares[lista[k]].distanceToSquared(donde)) k = j
    for (let j = 0; j < n; j++) lugares[lista[(k + j) % n]].toArray(salida, lista[j] * 3)
  }
}

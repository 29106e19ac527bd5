// The part of the picture in which shadows can fall on a mesh. Its other pixels needn't run the code that reads the
// maps, however large its triangles are.
import { type Camera, Matrix4, type Vector4 } from 'three'
import { type Alcance, CAJA } from './sombras'

/** Numbers of a point: its place in the picture, -1 to 1 before it is divided by the last; its height; its distance. */
const PUNTO = 4
const ALTURA = 2
const DISTANCIA = 3
/** A box has 8 corners, and 12 edges that each of two heights can cut. */
const PUNTOS = 8 + 2 * 12
/** Behind them is room for what bounds the part above the picture's lower edge: half may meet the other half there. */
const puntos = new Float64Array((2 * PUNTOS + (PUNTOS / 2) ** 2) * PUNTO)
/** Nearer than this nothing has a place in the picture, metres. */
const CERCA = 0.01

const deCaja = new Matrix4()
const esquinas = new Float64Array(8 * PUNTO)

export class Recuadro {
  /** From the world to a point's numbers. */
  private readonly aPunto = new Matrix4()
  private izquierda = 1
  private derecha = -1
  private abajo = 1
  private arriba = -1
  private n = 0
  /** Of one character: left, lower, right and upper side. */
  private readonly uno = new Float64Array(4)

  /** Starts anew, with nothing in it. */
  vaciar(camara: Camera): void {
    const { elements: m } = this.aPunto.multiplyMatrices(camara.projectionMatrix, camara.matrixWorldInverse)
    for (let i = 0; i < 4; i++) m[i * 4 + ALTURA] = i === 1 ? 1 : 0
    this.izquierda = this.abajo = 1
    this.derecha = this.arriba = -1
  }

  /**
   * Takes in what a map's characters darken between two heights; false when the picture shows none of it. `caja` leads
   * from the world to the map's box.
   */
  sumar(caja: Matrix4, { n, cajas }: Alcance, bajo: number, alto: number): boolean {
    const { elements: m } = deCaja.copy(caja).invert().premultiply(this.aPunto)
    let alguno = false
    for (let j = 0; j < n * CAJA; j += CAJA) {
      for (let i = 0; i < 8; i++) {
        const x = cajas[j] + (i & 1 ? cajas[j + 3] : -cajas[j + 3])
        const y = cajas[j + 1] + (i & 2 ? cajas[j + 4] : -cajas[j + 4])
        const z = cajas[j + 2] + (i & 4 ? cajas[j + 5] : -cajas[j + 5])
        for (let k = 0; k < PUNTO; k++)
          esquinas[i * PUNTO + k] = m[k] * x + m[k + 4] * y + m[k + 8] * z + m[k + 12]
      }
      this.n = 0
      for (let i = 0; i < 8; i++) {
        const y = esquinas[i * PUNTO + ALTURA]
        if (y >= bajo && y <= alto) this.punto(i, i, 0)
        for (let lado = 1; lado < 8; lado *= 2) {
          if (i & lado) continue
          this.cortar(i, i | lado, bajo)
          this.cortar(i, i | lado, alto)
        }
      }
      if (this.abarcar()) alguno = true
    }
    return alguno
  }

  /** Where the edge from corner a to corner b passes this height. */
  private cortar(a: number, b: number, altura: number): void {
    const de = esquinas[a * PUNTO + ALTURA] - altura
    const hasta = esquinas[b * PUNTO + ALTURA] - altura
    if (de * hasta < 0) this.punto(a, b, de / (de - hasta))
  }

  /** The point that is so far on the way from corner a to corner b. */
  private punto(a: number, b: number, t: number): void {
    const i = this.n++ * PUNTO
    for (let k = 0; k < PUNTO; k++) {
      const de = esquinas[a * PUNTO + k]
      puntos[i + k] = de + (esquinas[b * PUNTO + k] - de) * t
    }
  }

  /** Takes in the points when some of what lies between them is in the picture. */
  private abarcar(): boolean {
    const { uno } = this
    const inicio = this.n * PUNTO
    const fin = this.sobreElBorde()
    uno[0] = uno[1] = Number.POSITIVE_INFINITY
    uno[2] = uno[3] = Number.NEGATIVE_INFINITY
    // Most have nothing behind the camera.
    let detras = inicio
    while (detras < fin && puntos[detras + DISTANCIA] >= CERCA) detras += PUNTO
    for (let i = inicio; i < fin; i += PUNTO) {
      const w = puntos[i + DISTANCIA]
      if (w < CERCA) continue
      this.crecer(puntos[i] / w, puntos[i + 1] / w)
      // Of a body that reaches behind the camera, only the part before it.
      for (let j = detras; j < fin; j += PUNTO) {
        if (puntos[j + DISTANCIA] >= CERCA) continue
        const t = (w - CERCA) / (w - puntos[j + DISTANCIA])
        this.crecer(
          (puntos[i] + (puntos[j] - puntos[i]) * t) / CERCA,
          (puntos[i + 1] + (puntos[j + 1] - puntos[i + 1]) * t) / CERCA,
        )
      }
    }
    if (!(uno[0] < 1 && uno[1] < 1 && uno[2] > -1 && uno[3] > -1)) return false
    this.izquierda = Math.min(this.izquierda, uno[0])
    this.abajo = Math.min(this.abajo, uno[1])
    this.derecha = Math.max(this.derecha, uno[2])
    this.arriba = Math.max(this.arriba, uno[3])
    return true
  }

  /**
   * Writes, behind the points, those that bound the part above the picture's lower edge; answers where they end. Who
   * stands at the camera's feet would otherwise take in the picture's whole width.
   */
  private sobreElBorde(): number {
    const fin = this.n * PUNTO
    let hasta = fin
    for (let i = 0; i < fin; i += PUNTO) {
      const sobre = puntos[i + 1] + puntos[i + DISTANCIA]
      if (sobre < 0) continue
      for (let k = 0; k < PUNTO; k++) puntos[hasta++] = puntos[i + k]
      for (let j = 0; j < fin; j += PUNTO) {
        const bajo = puntos[j + 1] + puntos[j + DISTANCIA]
        if (bajo >= 0) continue
        const t = sobre / (sobre - bajo)
        for (let k = 0; k < PUNTO; k++) puntos[hasta++] = puntos[i + k] + (puntos[j + k] - puntos[i + k]) * t
      }
    }
    return hasta
  }

  private crecer(x: number, y: number): void {
    const { uno } = this
    uno[0] = Math.min(uno[0], x)
    uno[1] = Math.min(uno[1], y)
    uno[2] = Math.max(uno[2], x)
    uno[3] = Math.max(uno[3], y)
  }

  /** Writes the pixels of this view that it takes in, with one more on each side. */
  enPixeles({ x, y, z: ancho, w: alto }: Vector4, en: Vector4): void {
    const borde = (v: number, lado: number, extra: number) =>
      Math.min(lado, Math.max(0, Math.floor(((v + 1) / 2) * lado) + extra))
    const x0 = borde(this.izquierda, ancho, -1)
    const y0 = borde(this.abajo, alto, -1)
    en.set(x + x0, y + y0, borde(this.derecha, ancho, 2) - x0, borde(this.arriba, alto, 2) - y0)
  }
}

// Invisible meshes of the stage's walls and floors, for the rays of encounters: one for each collision group and
// each set of walls that is left out, built when it is first asked for.
import { BufferGeometry, DoubleSide, Float32BufferAttribute, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import type { Punto3, Zqc } from '../comun/tipos_nivel'
import { primerGolpeCamara } from '../rayos_camara'
import { MM } from './numeros'

export interface Choque {
  /** mm */
  dist: number
  /** mm */
  punto: Vector3
  /** Unit normal of the triangle; walls have two sides. */
  normal: Vector3
}

const material = new MeshBasicMaterial({ side: DoubleSide, visible: false })

function armar(hz: Zqc | null, grupo: number, filtro: number): Mesh {
  const v: number[] = []
  const poner = (...puntos: Punto3[]) => {
    for (const [x, y, z] of puntos) v.push(x * MM, y * MM, z * MM)
  }
  const grupos = hz?.grupos ?? []
  for (const { paredes, pisos } of grupo < 0 ? grupos : grupos.slice(grupo, grupo + 1)) {
    for (const { a, b, alto, flags } of paredes) {
      if (flags & filtro) continue
      const aArriba: Punto3 = [a[0], a[1] + alto, a[2]]
      const bArriba: Punto3 = [b[0], b[1] + alto, b[2]]
      poner(a, b, bArriba, a, bArriba, aArriba)
    }
    for (const { puntos: q } of pisos) poner(q[0], q[1], q[2], q[0], q[2], q[3])
  }
  const forma = new BufferGeometry().setAttribute('position', new Float32BufferAttribute(v, 3))
  const m = new Mesh(forma, material)
  m.visible = false
  m.userData.sinColision = true
  m.matrixAutoUpdate = false
  return m
}

const desde = new Vector3()
const hacia = new Vector3()

export class Mallas {
  private readonly hechas = new Map<string, Mesh[]>()
  /** The record that they were built from: maps that replace one another bring another one. */
  private de: Zqc | null = null

  /** `grupo` below 0: all. Walls that share a bit with `filtro` are left out. */
  malla(hz: Zqc | null, grupo: number, filtro: number): readonly Mesh[] {
    if (hz !== this.de) {
      this.vaciar()
      this.de = hz
    }
    const clave = `${grupo} ${filtro}`
    let m = this.hechas.get(clave)
    if (!m) this.hechas.set(clave, (m = [armar(hz, grupo, filtro)]))
    return m
  }

  vaciar(): void {
    for (const [m] of this.hechas.values()) m.geometry.dispose()
    this.hechas.clear()
  }
}

/** First wall or floor on the way; all lengths in mm. */
export function cruzar(m: readonly Mesh[], origen: Vector3, dir: Vector3, largo: number): Choque | null {
  desde.copy(origen).multiplyScalar(MM)
  hacia.copy(dir).normalize()
  const golpe = primerGolpeCamara(desde, hacia, largo * MM, m)
  if (!golpe) return null
  const dist = golpe.distance / MM
  return { dist, punto: origen.clone().addScaledVector(hacia, dist), normal: golpe.normal.clone() }
}

// Panes of glass: bullets end at them, and the third one breaks them.
import { DoubleSide, Mesh, MeshBasicMaterial, PlaneGeometry, Vector3 } from 'three'
import type { Golpe } from '../armas'
import { numeros, punto3, registro } from '../comun/leer'
import { ANG, MM } from '../comun/unidades'
import { enMetros } from './leer'
import type { ActorBlanco, Vidrio } from './tipos'

const AGUANTA = 3
const ENTERO = { color: 0x9fdcff, opacidad: 0.28 } as const
/** Cracked: whiter, and duller with each hit. */
const ROTO = { color: 0xd8f0ff, mas: 0.18 } as const
const MEDIO = 1000 // mm

export function nuevoVidrio({ opts }: Pick<ActorBlanco, 'opts'>): Vidrio | null {
  const o = registro(opts)
  const p = punto3(numeros(o.p))
  if (!p) return null
  const [rx = 0, ry = 0, rz = 0] = numeros(o.d)
  const [ancho = MEDIO, alto = MEDIO] = numeros(o.s)
  const malla = new Mesh(
    new PlaneGeometry(2 * ancho * MM, 2 * alto * MM),
    new MeshBasicMaterial({
      color: ENTERO.color,
      transparent: true,
      opacity: ENTERO.opacidad,
      depthWrite: false,
      side: DoubleSide,
      forceSinglePass: true,
    }),
  )
  malla.position.copy(enMetros(p))
  malla.rotation.set(rx * ANG, ry * ANG, rz * ANG, 'YXZ')
  malla.userData = { propio: true, sinColision: true }
  return { malla, aguanta: AGUANTA, vivo: true }
}

/** Shows how many hits it has taken. */
export function agrietar({ malla: { material }, aguanta }: Vidrio): void {
  material.color.set(ROTO.color)
  material.opacity = ENTERO.opacidad + ROTO.mas * (AGUANTA - aguanta)
}

const centro = new Vector3()
const eje = new Vector3()
const punto = new Vector3()

/** Metres along the unit direction `d` to the pane; Infinity beside it. */
function hasta({ malla }: Vidrio, o: Vector3, d: Vector3): number {
  const { matrixWorld, geometry } = malla
  const cruza = eje.setFromMatrixColumn(matrixWorld, 2).dot(d)
  if (Math.abs(cruza) < 1e-6) return Number.POSITIVE_INFINITY
  centro.setFromMatrixPosition(matrixWorld).sub(o)
  const t = centro.dot(eje) / cruza
  if (t < 0) return Number.POSITIVE_INFINITY
  punto.copy(d).multiplyScalar(t).sub(centro)
  const { width, height } = geometry.parameters
  const dentro =
    Math.abs(punto.dot(eje.setFromMatrixColumn(matrixWorld, 0))) <= width / 2 &&
    Math.abs(punto.dot(eje.setFromMatrixColumn(matrixWorld, 1))) <= height / 2
  return dentro ? t : Number.POSITIVE_INFINITY
}

const golpe: Golpe = {
  distance: 0,
  point: new Vector3(),
  face: { normal: new Vector3(0, 0, 1) },
  object: new Mesh(),
}

const tocado = { vidrio: null as Vidrio | null, golpe }

/** The first standing pane on the way, at most so far off. The answer is reused: read it at once. */
export function vidrioEn(vidrios: readonly Vidrio[], o: Vector3, d: Vector3, lejos: number): typeof tocado {
  tocado.vidrio = null
  golpe.distance = lejos
  for (const v of vidrios) {
    const t = v.vivo ? hasta(v, o, d) : Number.POSITIVE_INFINITY
    if (t >= golpe.distance) continue
    golpe.distance = t
    tocado.vidrio = v
  }
  if (tocado.vidrio) {
    golpe.object = tocado.vidrio.malla
    golpe.point.copy(o).addScaledVector(d, golpe.distance)
  }
  return tocado
}

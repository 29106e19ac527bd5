// Whether a wall stands between two points. Floors don't count, and neither does who may pass a wall.
import { BufferGeometry, DoubleSide, Float32BufferAttribute, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import { MM } from '../../comun/unidades'
import { primerGolpeCamara } from '../../rayos_camara'
import type { Apoyo, XYZ } from './apoyo'

const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })

export function soltarMallas(a: Apoyo): void {
  for (const malla of a.mallasP.values()) malla.geometry.dispose()
  a.mallasP.clear()
}

/** The walls of a collision group, or of all with −1. Made once, and anew when maps have replaced one another. */
export function mallaParedes(a: Apoyo, grupo: number): Mesh {
  const { hz } = a.J.ctx
  if (hz !== a.paredesDe) soltarMallas(a)
  a.paredesDe = hz
  let malla = a.mallasP.get(grupo)
  if (malla) return malla
  const puntos: number[] = []
  const grupos = hz?.grupos ?? []
  for (const g of grupo < 0 ? grupos : grupos.slice(grupo, grupo + 1))
    for (const {
      a: [ax, ay, az],
      b: [bx, by, bz],
      alto,
    } of g.paredes) {
      puntos.push(ax, ay, az, bx, by, bz, bx, by + alto, bz)
      puntos.push(ax, ay, az, bx, by + alto, bz, ax, ay + alto, az)
    }
  const forma = new BufferGeometry()
  forma.setAttribute(
    'position',
    new Float32BufferAttribute(
      puntos.map(v => v * MM),
      3,
    ),
  )
  malla = new Mesh(forma, invisible)
  malla.userData.sinColision = true
  malla.updateMatrixWorld()
  a.mallasP.set(grupo, malla)
  return malla
}

const desde = new Vector3()
const dir = new Vector3()

export function paredEntre(a: Apoyo, p: XYZ, q: XYZ, grupo: number): boolean {
  desde.copy(p)
  const largo = dir.copy(q).sub(desde).length()
  if (largo < 1) return false
  desde.multiplyScalar(MM)
  return primerGolpeCamara(desde, dir.divideScalar(largo), largo * MM, [a.mallaParedes(grupo)]) !== null
}

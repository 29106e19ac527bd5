// Walls that only the player's body feels, where a target blocks the way.
import { BufferGeometry, DoubleSide, Float32BufferAttribute, Mesh, MeshBasicMaterial } from 'three'
import type { Blanco, Eje } from './tipos'

type Esquina = readonly [x: number, z: number]

const LADO = 0.525
/** Corners about the centre, how far below it the wall begins, and its height. */
const FORMAS: Record<'caja' | Eje, { esquinas: readonly Esquina[]; baja: number; alto: number }> = {
  caja: {
    esquinas: [
      [-LADO, -LADO],
      [LADO, -LADO],
      [LADO, LADO],
      [-LADO, LADO],
      [-LADO, -LADO],
    ],
    baja: 0.5,
    alto: 1,
  },
  x: {
    esquinas: [
      [-1, 0],
      [1, 0],
    ],
    baja: 1,
    alto: 2,
  },
  z: {
    esquinas: [
      [0, -1],
      [0, 1],
    ],
    baja: 1,
    alto: 2,
  },
}

const invisible = new MeshBasicMaterial({ visible: false, side: DoubleSide })

/** Upright faces from each corner to the next. */
function caras({ esquinas, baja, alto }: (typeof FORMAS)['caja']): BufferGeometry {
  const v: number[] = []
  for (let i = 1; i < esquinas.length; i++) {
    const [ax, az] = esquinas[i - 1]
    const [bx, bz] = esquinas[i]
    const arriba = alto - baja
    v.push(ax, -baja, az, bx, -baja, bz, bx, arriba, bz)
    v.push(ax, -baja, az, bx, arriba, bz, ax, arriba, az)
  }
  return new BufferGeometry().setAttribute('position', new Float32BufferAttribute(v, 3))
}

export function nuevaPared({ panel }: Blanco): Mesh {
  const m = new Mesh(caras(FORMAS[panel ?? 'caja']), invisible)
  m.userData = { propio: true, sinColision: true }
  m.frustumCulled = false
  return m
}

// The walls and floors of the stage, as devices, their bullets and their shrapnel meet them: one mesh for each kind
// of obstacle, looked through by a grid. Shut doors stand in the way like walls.
import { BufferAttribute, BufferGeometry, DoubleSide, Mesh, MeshBasicMaterial, Vector3 } from 'three'
import type { Punto3, Zqc } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { primerGolpeCamara } from '../rayos_camara'
import { propio } from './efectos'
import type { Sensores } from './sensores'

/** Two points nearer than this have nothing between them, mm. */
const JUNTOS = 0.1

const invisible = new MeshBasicMaterial({ side: DoubleSide, visible: false })

/** All but the walls that share a bit with `mascara`; null without a collision record. */
export function malla(S: Sensores, mascara: number): Mesh | null {
  const { juego } = S.ctx
  const hz = juego?.ctx.hz ?? S.ctx.hz ?? null
  // The script may have put other maps in the place of the old ones.
  if (S.hzMallas !== hz) soltarMallas(S)
  S.hzMallas = hz
  let m = S.mallas.get(mascara)
  if (m === undefined) S.mallas.set(mascara, (m = hz && construir(hz, mascara)))
  return m
}

function construir(hz: Zqc, mascara: number): Mesh {
  const v: number[] = []
  const punto = (p: Punto3, sube = 0) => v.push(p[0] * MM, (p[1] + sube) * MM, p[2] * MM)
  for (const { paredes, pisos } of hz.grupos) {
    for (const { a, b, alto, flags } of paredes) {
      if (flags & mascara) continue
      punto(a)
      punto(b)
      punto(b, alto)
      punto(a)
      punto(b, alto)
      punto(a, alto)
    }
    for (const { puntos: q } of pisos) for (const i of [0, 1, 2, 0, 2, 3]) punto(q[i])
  }
  const g = new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(v), 3))
  const m = propio(new Mesh(g, invisible))
  m.visible = false
  return m
}

export function soltarMallas({ mallas }: Sensores): void {
  for (const m of mallas.values()) m?.geometry.dispose()
  mallas.clear()
}

const o = new Vector3()
const lista: Mesh[] = []

/** Way along the unit direction to the first obstacle within `largo`, or null; mm. */
export function rayo(S: Sensores, desde: Vector3, d: Vector3, largo: number, mascara: number): number | null {
  const m = S.malla(mascara)
  let t = largo * MM
  let hay = false
  o.copy(desde).multiplyScalar(MM)
  if (m) {
    lista[0] = m
    const g = primerGolpeCamara(o, d, t, lista)
    if (g) {
      t = g.distance
      hay = true
    }
  }
  const puerta = S.ctx.puerta?.(o, d, t) ?? null
  if (puerta !== null) return puerta / MM
  return hay ? t / MM : null
}

const dir = new Vector3()

/** Something stands between the two points. */
export function pared(S: Sensores, a: Vector3, b: Vector3, mascara: number): boolean {
  const largo = dir.subVectors(b, a).length()
  return largo >= JUNTOS && S.rayo(a, dir.divideScalar(largo), largo, mascara) !== null
}

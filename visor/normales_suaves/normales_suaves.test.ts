/*
 * Runs the smoothing on real three.js geometries and compares their normal arrays before and
 * after. Both tests share one module with its option and its set of models, so order matters: the
 * first leaves smoothing switched on, and the second relies on that.
 */
import { BoxGeometry, type BufferGeometry, CylinderGeometry, Group, Mesh, Vector3 } from 'three'
import { expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'

// Must come before the import, which is dynamic for this reason: the module reads its stored
// option while it loads.
vi.stubGlobal('localStorage', almacenFalso())
const { normalesSuaves } = await import('.')

/** With a normal for each face, as the models come. */
function facetas(g: BufferGeometry): BufferGeometry {
  // Without an index no two triangles share a vertex, so the computed normals stay flat for each
  // face.
  const suelta = g.toNonIndexed()
  suelta.computeVertexNormals()
  return suelta
}
/**
 * Spreading makes a copy; the module writes into the same attribute later, and a reference would
 * change with it.
 */
const normales = (g: BufferGeometry) => [...g.getAttribute('normal').array]

test('a box keeps its edges, a tube turns round, and both come back', () => {
  const caja = facetas(new BoxGeometry(1, 1, 1))
  const tubo = facetas(new CylinderGeometry(1, 1, 2, 16, 1, true))
  const raiz = new Group()
  const malla = new Mesh(tubo)
  malla.position.set(5, 0, 0)
  // Moved and turned, because normals are compared in world space and must come back in the
  // geometry's own.
  malla.rotation.set(0.3, 1, 0)
  raiz.add(new Mesh(caja), malla)
  const antes = [normales(caja), normales(tubo)]

  normalesSuaves.registrar(raiz)
  // Box faces meet at 90°, beyond the 50° limit; the tube's 16 sides bend by 22.5° and are
  // averaged.
  for (const [i, v] of normales(caja).entries()) expect(v).toBeCloseTo(antes[0][i], 5)
  const [p, n] = [new Vector3(), new Vector3()]
  for (let i = 0; i < tubo.getAttribute('position').count; i++) {
    p.fromBufferAttribute(tubo.getAttribute('position'), i).setY(0).normalize()
    n.fromBufferAttribute(tubo.getAttribute('normal'), i)
    // A corner of the seam has one triangle on one side and two on the other.
    expect(n.dot(p)).toBeGreaterThan(0.995)
  }

  const avisadas: unknown[] = []
  normalesSuaves.alEscribir = r => avisadas.push(r)
  normalesSuaves.poner(false)
  expect([normales(caja), normales(tubo)]).toEqual(antes)
  // A forgotten model gets no further call, so switching on again leaves one entry in the list.
  normalesSuaves.olvidar(raiz)
  normalesSuaves.poner(true)
  expect(avisadas).toEqual([raiz])
})

test('what comes in the baked light is made round when the modern one is switched on', () => {
  const tubo = facetas(new CylinderGeometry(1, 1, 2, 16, 1, true))
  const raiz = new Group().add(new Mesh(tubo))
  const antes = normales(tubo)
  // While asleep, a model without skinned meshes is only remembered; `despertar` then averages it.
  normalesSuaves.dormir()
  normalesSuaves.registrar(raiz)
  expect(normales(tubo)).toEqual(antes)
  normalesSuaves.despertar()
  expect(normales(tubo)).not.toEqual(antes)
})

/*
 * Builds the doll's files in memory and plays her with the viewer's own classes, without a
 * renderer or network. A small reader turns the packed models into plain scene objects, and
 * requests are answered from the same pack. On top of that the tests check that poses join without
 * a jump, that thousands of frames keep her whole and on her feet, and that interchangeable face
 * and hand shapes match vertex for vertex in number. The pack has to be filled before a doll is
 * loaded.
 */
import {
  BufferAttribute,
  BufferGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  type Quaternion,
  Vector3,
} from 'three'
import { beforeAll, expect, test, vi } from 'vitest'
import { leerBloque } from '../../visor/foto_vr/bloque'
import { Muneca } from '../../visor/foto_vr/muneca'
import { type DatosPose, Pose } from '../../visor/foto_vr/pose'
import { Paquete } from '../paquete'
import { escribirFigura, figura } from './figura'

const pack = new Paquete()
beforeAll(() => {
  escribirFigura(pack)
  // Paths lose their `assets/` prefix and are looked up in the pack; a file that isn't there gives
  // a 404, as a server would.
  vi.stubGlobal('fetch', async (url: string) => {
    const datos = pack.leer(url.replace('assets/', ''))
    return datos ? new Response(new Uint8Array(datos)) : new Response(null, { status: 404 })
  })
})

interface Gltf {
  nodes: { name: string; children?: number[]; mesh?: number; translation?: [number, number, number] }[]
  meshes: { primitives: { attributes: { POSITION: number; NORMAL: number; TEXCOORD_0: number } }[] }[]
  accessors: { bufferView: number; count: number; type: string }[]
  bufferViews: { byteOffset: number }[]
}

/** Nodes and vertices of a model of the pack, which is all that her motions need. */
async function cargarGlb(ruta: string): Promise<Object3D> {
  const datos = pack.leer(ruta)
  if (!datos) throw new Error(ruta)
  // The copy gets a buffer of its own that starts at byte 0; the offsets below count from the
  // buffer's start and would be off in a shared one.
  const { buffer } = new Uint8Array(datos)
  // In a GLB the header takes 12 bytes; then come the length of the JSON chunk, its type, and at
  // byte 20 the JSON itself.
  const largo = new DataView(buffer).getUint32(12, true)
  const g: Gltf = JSON.parse(new TextDecoder().decode(new Uint8Array(buffer, 20, largo)))
  // Binary data begins at 28 + `largo`: 12 bytes of header, 8 for each of the two chunk heads, and
  // the JSON between them. Only the view's offset is added, so an accessor must start where its
  // view does.
  const atributo = (i: number) => {
    const { bufferView, count, type } = g.accessors[i]
    const n = type === 'VEC3' ? 3 : 2
    return new BufferAttribute(
      new Float32Array(buffer, 28 + largo + g.bufferViews[bufferView].byteOffset, count * n),
      n,
    )
  }
  // Rebuilds the tree from node 0 downwards, so a model needs a single root. Names and offsets are
  // kept, and each primitive becomes a mesh of its own.
  const nodo = (i: number): Object3D => {
    const { name, children = [], mesh, translation = [0, 0, 0] } = g.nodes[i]
    const o = new Object3D()
    o.name = name
    o.position.fromArray(translation)
    for (const p of mesh === undefined ? [] : g.meshes[mesh].primitives) {
      const forma = new BufferGeometry()
      forma.setAttribute('position', atributo(p.attributes.POSITION))
      forma.setAttribute('normal', atributo(p.attributes.NORMAL))
      forma.setAttribute('uv', atributo(p.attributes.TEXCOORD_0))
      o.add(new Mesh(forma, new MeshBasicMaterial()))
    }
    for (const hijo of children) o.add(nodo(hijo))
    return o
  }
  return nodo(0)
}

async function hacer(peinado: 'trenzas' | 'cadena') {
  // The environment map is left out, and the rest goes through JSON below, so that the reader gets
  // only what a file could hold.
  const { envmap: _sin, ...datos } = figura(peinado)
  const m = new Muneca({
    grupo: new Group(),
    cargarGlb,
    foto: leerBloque(JSON.parse(JSON.stringify(datos))),
    sonar: () => {},
    jugador: new Object3D(),
  })
  await m.cargar()
  m.empezar()
  return m
}

/** How she stands at a frame of a pose, bone by bone. */
function postura(datos: DatosPose, cuadro: number): Quaternion[] {
  const p = new Pose(datos)
  const q: Quaternion[] = []
  // A pose is played from its start, one step a frame, so frame 0 takes one step and frame n takes
  // n + 1. `q` is filled anew by each step and ends with the last.
  for (let i = 0; i <= cuadro; i++) p.paso(q)
  return q
}

test('every pose begins and ends as she stands, give or take a quarter turn', async () => {
  const { poses } = await hacer('trenzas')
  expect(poses.length).toBeGreaterThanOrEqual(6)
  const [primera] = poses
  if (!primera) throw new Error('no poses')
  const casa = postura(primera, 0)
  /** The key in her back turns on. */
  const LLAVE = 16
  for (const p of poses) {
    if (!p) throw new Error('a pose can’t be read')
    for (const f of [0, p.cuadros - 1])
      postura(p, f).forEach((q, i) => {
        // The root may end turned, as a pose can leave her facing another way, but it has to begin
        // straight. The key is exempt at both ends.
        if (i === LLAVE || (i === 0 && f > 0)) return
        // In radians, about 17 degrees. Since each pose is held against the same stance, any of
        // them can follow any other.
        expect(q.angleTo(casa[i])).toBeLessThan(0.3)
      })
  }
})

test.each(['trenzas', 'cadena'] as const)(
  'she plays for minutes with her %s, and stays in one piece',
  async peinado => {
    const m = await hacer(peinado)
    expect(m.pelo?.ok).toBe(true)
    const v = new Vector3()
    const vistas = new Set<number>()
    for (let i = 0; i < 4000; i++) {
      m.cuadro()
      vistas.add(m.poseN)
      expect(Math.hypot(m.ctrl.x, m.ctrl.z)).toBeLessThanOrEqual(251)
      // Her feet: ankles at 7 cm, less what a toe's turn takes.
      for (const pie of [10, 15]) expect(m.huesos[pie]?.getWorldPosition(v).y).toBeGreaterThan(0.055)
    }
    expect(vistas.size).toBeGreaterThanOrEqual(6)
    m.grupo.traverse(o => {
      if (!(o instanceof Mesh)) return
      o.geometry.computeBoundingBox()
      // The box is that of the mesh's own vertices. A single one flung away by hair or cloth would
      // stretch its diagonal past 3.
      const { min, max } = o.geometry.boundingBox ?? { min: v, max: v }
      expect(max.distanceTo(min)).toBeLessThan(3)
    })
  },
)

test('each other shape of her face and hands has the vertices of the first', async () => {
  const { piezas } = figura('cadena').muneca
  for (const { modelo, variantes } of piezas.flatMap(p => ('variantes' in p ? [p] : []))) {
    const vertices = async (ruta: string) => {
      const n: number[] = []
      ;(await cargarGlb(ruta)).traverse(o => {
        // One count per mesh, in the order of the tree, so the variants must also agree in how
        // many meshes they have and how these are arranged.
        if (o instanceof Mesh) n.push(o.geometry.getAttribute('position').count)
      })
      return n
    }
    const suyos = await vertices(modelo)
    for (const otra of Object.values(variantes)) expect(await vertices(otra)).toEqual(suyos)
  }
})

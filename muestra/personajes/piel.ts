// Writes a character: a skeleton, and one skinned mesh for each texture. Every vertex hangs on one bone.
import { empaquetarGlb, type TexturaGlb } from '../glb'
import { HUESOS, type Hueso, REPOSO, reposoDe, type V3 } from './esqueleto'

/** Triangles of one texture, in the rest pose and counter-clockwise as the viewer sees them. */
export class Pieza {
  /**
   * Three numbers a vertex, so vertex i begins at i * 3, while `uv` holds two and `huesos` one.
   * The lists must stay in step, which `vertice` sees to.
   */
  readonly posiciones: number[] = []
  readonly uv: number[] = []
  /**
   * Written out as bytes, so a bone's number must stay below 256.
   */
  readonly huesos: number[] = []
  readonly indices: number[] = []

  constructor(readonly textura: TexturaGlb) {}

  /**
   * Answers the number by which `triangulo` and `cuadro` refer to the vertex. The bone list serves
   * as the counter, since it grows by exactly one each time.
   */
  vertice(p: V3, u: number, v: number, hueso: number): number {
    this.posiciones.push(...p)
    this.uv.push(u, v)
    this.huesos.push(hueso)
    return this.huesos.length - 1
  }

  triangulo(a: number, b: number, c: number): void {
    this.indices.push(a, b, c)
  }

  /** Corners in turn, counter-clockwise. */
  cuadro(a: number, b: number, c: number, d: number): void {
    // Cut along the diagonal from a to c: corners 0, 1, 2, 3 give 0, 1, 2 and 0, 2, 3, both wound
    // like the whole.
    this.indices.push(a, b, c, a, c, d)
  }

  /** Hangs the whole piece on a bone, where its origin lay so far. */
  colgar(hueso: number): this {
    const o = REPOSO[hueso]
    // Added to what is there, so a second call would shift the piece once more. Bones given to
    // single vertices are lost in the next step.
    for (let i = 0; i < this.posiciones.length; i++) this.posiciones[i] += o[i % 3]
    this.huesos.fill(hueso)
    return this
  }

  /** Smooth within the piece: vertices at one place share their normal unless they bend sharply. */
  normales(): Float32Array {
    const n = new Float32Array(this.posiciones.length)
    // The cross products keep their length, twice the triangle's area, so that large faces weigh
    // more in the sums below.
    const caras: { i: number[]; n: V3 }[] = []
    const p = (i: number) => this.posiciones.slice(i * 3, i * 3 + 3) as V3
    for (let k = 0; k < this.indices.length; k += 3) {
      const i = this.indices.slice(k, k + 3)
      const [a, b, c] = i.map(p)
      const u = [b[0] - a[0], b[1] - a[1], b[2] - a[2]]
      const w = [c[0] - a[0], c[1] - a[1], c[2] - a[2]]
      caras.push({ i, n: [u[1] * w[2] - u[2] * w[1], u[2] * w[0] - u[0] * w[2], u[0] * w[1] - u[1] * w[0]] })
    }
    // Places count as one when they round to the same ten-thousandth: 0.12341 and 0.12344 both
    // become 1234. So vertices doubled for a texture seam still shade as one surface.
    const clave = (i: number) =>
      p(i)
        .map(x => Math.round(x * 1e4))
        .join()
    const porLugar = new Map<string, V3[]>()
    for (const c of caras)
      for (const i of c.i) {
        const k = clave(i)
        porLugar.set(k, [...(porLugar.get(k) ?? []), c.n])
      }
    for (const c of caras)
      for (const i of c.i) {
        const s: V3 = [0, 0, 0]
        for (const o of porLugar.get(clave(i))!) {
          const punto = c.n[0] * o[0] + c.n[1] * o[1] + c.n[2] * o[2]
          // Only faces within about 78 degrees of this one (cosine over 0.2) join in, so the edges
          // of a box stay hard. A triangle without area adds nothing. A vertex used by several
          // triangles keeps the last one's result, so a hard edge needs separate vertices on each
          // side.
          if (punto > 0.2 * Math.hypot(...c.n) * Math.hypot(...o)) for (let e = 0; e < 3; e++) s[e] += o[e]
        }
        const l = Math.hypot(...s) || 1
        for (let e = 0; e < 3; e++) n[i * 3 + e] = s[e] / l
      }
    return n
  }
}

/** `piezas` become sibling meshes in their order. People's bones, unless it has others. */
export function personajeGlb(nombre: string, piezas: Pieza[], huesos: readonly Hueso[] = HUESOS): Uint8Array {
  const trozos: Uint8Array[] = []
  const bufferViews: object[] = []
  const accessors: object[] = []
  let largo = 0
  // Notes the true length but pads the chunk to a multiple of four: 10 bytes take up 12, and the
  // next view starts at 12. Without this, floats after an image could lie misaligned.
  const vista = (b: Uint8Array, target?: number) => {
    bufferViews.push({ buffer: 0, byteOffset: largo, byteLength: b.length, ...(target ? { target } : {}) })
    const lleno = new Uint8Array(Math.ceil(b.length / 4) * 4)
    lleno.set(b)
    trozos.push(lleno)
    largo += lleno.length
    return bufferViews.length - 1
  }
  // `n` is how many numbers make one element: nine floats as VEC3 count as 3.
  const acceso = (
    datos: Float32Array | Uint16Array | Uint8Array,
    type: string,
    n: number,
    target?: number,
    mas: object = {},
  ) => {
    const componentType = datos instanceof Float32Array ? 5126 : datos instanceof Uint16Array ? 5123 : 5121
    const bytes = new Uint8Array(datos.buffer, datos.byteOffset, datos.byteLength)
    accessors.push({ bufferView: vista(bytes, target), componentType, count: datos.length / n, type, ...mas })
    return accessors.length - 1
  }

  const n = huesos.length
  // Column by column, the shift comes last. Bones at rest have no rotation, so the inverse of each
  // is just a move by minus its position.
  const inversas = Float32Array.from(
    reposoDe(huesos).flatMap(p => [1, 0, 0, 0, 0, 1, 0, 0, 0, 0, 1, 0, -p[0], -p[1], -p[2], 1]),
  )
  const inverseBindMatrices = acceso(inversas, 'MAT4', 16)
  const images: object[] = []
  // `k` ties a mesh to its material, texture and image, so those lists must keep the order of
  // `piezas`.
  const meshes = piezas.map((pieza, k) => {
    const t = pieza.textura
    images.push({ name: t.nombre, mimeType: 'image/png', bufferView: vista(t.png) })
    const pos = Float32Array.from(pieza.posiciones)
    // Bounds are taken from the rounded 32-bit values that are really written. A piece needs at
    // least one vertex, since `reduce` throws on an empty list.
    const eje = (f: (...v: number[]) => number) =>
      [0, 1, 2].map(e => pos.filter((_, i) => i % 3 === e).reduce((a, b) => f(a, b)))
    // The visible side is the back one, as in all models of the pack: triangles and normals turn round.
    const indices = pieza.indices.map((_, i, l) => (i % 3 === 0 ? l[i] : i % 3 === 1 ? l[i + 1] : l[i - 1]))
    // The swap made 0, 1, 2 into 0, 2, 1, so the normals are negated to match; `|| 0` clears minus
    // zero. Each vertex gives its first joint the full weight.
    return {
      name: t.nombre.replace(/\.pcx$/, ''),
      primitives: [
        {
          attributes: {
            POSITION: acceso(pos, 'VEC3', 3, 34962, { min: eje(Math.min), max: eje(Math.max) }),
            NORMAL: acceso(
              pieza.normales().map(x => -x || 0),
              'VEC3',
              3,
              34962,
            ),
            TEXCOORD_0: acceso(Float32Array.from(pieza.uv), 'VEC2', 2, 34962),
            JOINTS_0: acceso(Uint8Array.from(pieza.huesos.flatMap(h => [h, 0, 0, 0])), 'VEC4', 4, 34962),
            WEIGHTS_0: acceso(Float32Array.from(pieza.huesos.flatMap(() => [1, 0, 0, 0])), 'VEC4', 4, 34962),
          },
          indices: acceso(Uint16Array.from(indices), 'SCALAR', 1, 34963),
          material: k,
        },
      ],
    }
  })
  // Node 0 is the character, 1 to n are bones, and meshes follow: with 16 bones the first mesh is
  // node 17. Only bone 0 hangs on the character, so the others must descend from it.
  const nodos = [
    { name: nombre, children: [1, ...piezas.map((_, k) => n + 1 + k)] },
    ...huesos.map((h, i) => {
      // Bones know their parent but glTF wants children, and it forbids an empty list, hence the
      // optional key.
      const hijos = huesos.flatMap((o, k) => (o.padre === i ? [k + 1] : []))
      return { name: `hueso_${i}`, translation: h.p, ...(hijos.length ? { children: hijos } : {}) }
    }),
    ...meshes.map((m, k) => ({ name: m.name, mesh: k, skin: 0 })),
  ]
  // Must come after the calls above, which fill the views, accessors and total length that it
  // records.
  const json = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: nodos,
    skins: [{ joints: huesos.map((_, i) => i + 1), inverseBindMatrices, skeleton: 1 }],
    meshes,
    materials: piezas.map((p, k) => ({
      name: p.textura.nombre.replace(/\.pcx$/, ''),
      doubleSided: true,
      pbrMetallicRoughness: { baseColorTexture: { index: k }, metallicFactor: 0, roughnessFactor: 1 },
      ...(p.textura.transparencia === 'recorte' ? { alphaMode: 'MASK', alphaCutoff: 0.5 } : {}),
    })),
    textures: piezas.map((p, k) => ({ name: p.textura.nombre, source: k, sampler: 0 })),
    images,
    samplers: [{ magFilter: 9728, minFilter: 9728, wrapS: 33071, wrapT: 33071 }],
    accessors,
    bufferViews,
    buffers: [{ byteLength: largo }],
  }
  return empaquetarGlb(json, trozos, largo)
}

// Writes glTF binaries as every static model of the pack must be: one mesh whose primitives are the
// model's textures, metres, and the winding reversed, so that the renderer's back faces are the visible
// ones. Callers give faces as they are seen; this file turns them round.

export interface TexturaGlb {
  /** Ends in `.pcx`; models share textures by it. */
  nombre: string
  png: Uint8Array
  /** Left out: opaque. */
  transparencia?: 'recorte' | 't0' | 't1' | 't2' | 't3'
}

/** Triangles of one texture: counter-clockwise as the viewer sees them. */
export interface PrimitivaGlb {
  textura: TexturaGlb
  /** x, y, z in metres. */
  posiciones: number[]
  /** Pointing at the viewer. */
  normales: number[]
  uv: number[]
  /** Linear light, where 1 shows the texture as it is. Left out: none is baked, as something else lights it. */
  luz?: number[]
  indices: number[]
}

/** Baked light is stored at half strength, which leaves room for twice the texture's brightness. */
const MEDIA_LUZ = 0.5

export function glb(nombre: string, primitivas: PrimitivaGlb[]): Uint8Array {
  const trozos: Uint8Array[] = []
  const vistas: object[] = []
  const accesos: object[] = []
  let largo = 0
  const agregar = (b: Uint8Array, extra: object = {}) => {
    vistas.push({ buffer: 0, byteOffset: largo, byteLength: b.length, ...extra })
    trozos.push(b)
    largo += b.length
    const sobra = (4 - (largo % 4)) % 4
    if (sobra) {
      trozos.push(new Uint8Array(sobra))
      largo += sobra
    }
    return vistas.length - 1
  }
  const reales = (valores: number[] | Float32Array, tipo: 'VEC3' | 'VEC2', limites = false) => {
    const f = valores instanceof Float32Array ? valores : Float32Array.from(valores)
    const n = tipo === 'VEC3' ? 3 : 2
    const a: Record<string, unknown> = {
      bufferView: agregar(new Uint8Array(f.buffer), { target: 34962 }),
      componentType: 5126,
      count: f.length / n,
      type: tipo,
    }
    if (limites) {
      const min = new Array<number>(n).fill(Number.POSITIVE_INFINITY)
      const max = new Array<number>(n).fill(Number.NEGATIVE_INFINITY)
      for (let i = 0; i < f.length; i++) {
        min[i % n] = Math.min(min[i % n]!, f[i]!)
        max[i % n] = Math.max(max[i % n]!, f[i]!)
      }
      Object.assign(a, { min, max })
    }
    accesos.push(a)
    return accesos.length - 1
  }

  const imagenes: object[] = []
  const texturas: object[] = []
  const materiales: object[] = []
  const mallas = primitivas.map(p => {
    const t = p.textura
    const n = imagenes.length
    imagenes.push({ name: t.nombre, mimeType: 'image/png', bufferView: agregar(t.png) })
    texturas.push({ name: t.nombre, source: n, sampler: 0 })
    const semi = t.transparencia && t.transparencia !== 'recorte'
    materiales.push({
      name: t.nombre.replace(/\.pcx$/, '') + (semi ? `_${t.transparencia}` : ''),
      doubleSided: true,
      pbrMetallicRoughness: { baseColorTexture: { index: n }, metallicFactor: 0, roughnessFactor: 1 },
      ...(semi ? { alphaMode: 'BLEND' } : t.transparencia ? { alphaMode: 'MASK', alphaCutoff: 0.5 } : {}),
    })
    const vertices = p.posiciones.length / 3
    const indices = vertices > 65535 ? new Uint32Array(p.indices.length) : new Uint16Array(p.indices.length)
    for (let i = 0; i < p.indices.length; i += 3) {
      indices[i] = p.indices[i]!
      indices[i + 1] = p.indices[i + 2]!
      indices[i + 2] = p.indices[i + 1]!
    }
    const atributos = {
      POSITION: reales(p.posiciones, 'VEC3', true),
      NORMAL: reales(
        Float32Array.from(p.normales, v => -v || 0),
        'VEC3',
      ),
      TEXCOORD_0: reales(p.uv, 'VEC2'),
      ...(p.luz && {
        COLOR_0: reales(
          Float32Array.from(p.luz, v => Math.min(1, v * MEDIA_LUZ)),
          'VEC3',
        ),
      }),
    }
    accesos.push({
      bufferView: agregar(new Uint8Array(indices.buffer), { target: 34963 }),
      componentType: vertices > 65535 ? 5125 : 5123,
      count: indices.length,
      type: 'SCALAR',
    })
    return { attributes: atributos, indices: accesos.length - 1, material: n }
  })

  const json = {
    asset: { version: '2.0' },
    scene: 0,
    scenes: [{ nodes: [0] }],
    nodes: [{ name: nombre, mesh: 0 }],
    meshes: [{ name: nombre, primitives: mallas }],
    materials: materiales,
    textures: texturas,
    images: imagenes,
    samplers: [{ magFilter: 9728, minFilter: 9728, wrapS: 33071, wrapT: 33071 }],
    accessors: accesos,
    bufferViews: vistas,
    buffers: [{ byteLength: largo }],
  }
  return empaquetarGlb(json, trozos, largo)
}

/** Joins a glTF record and its binary chunk into one file. */
export function empaquetarGlb(json: object, trozos: Uint8Array[], largo: number): Uint8Array {
  const texto = new TextEncoder().encode(JSON.stringify(json))
  const largoTexto = Math.ceil(texto.length / 4) * 4
  const total = 12 + 8 + largoTexto + 8 + largo
  const salida = new Uint8Array(total)
  const v = new DataView(salida.buffer)
  v.setUint32(0, 0x46546c67, true)
  v.setUint32(4, 2, true)
  v.setUint32(8, total, true)
  v.setUint32(12, largoTexto, true)
  v.setUint32(16, 0x4e4f534a, true)
  salida.fill(0x20, 20, 20 + largoTexto)
  salida.set(texto, 20)
  let p = 20 + largoTexto
  v.setUint32(p, largo, true)
  v.setUint32(p + 4, 0x004e4942, true)
  p += 8
  for (const t of trozos) {
    salida.set(t, p)
    p += t.length
  }
  return salida
}

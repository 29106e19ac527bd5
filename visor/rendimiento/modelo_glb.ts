// What a model's file says, in a few plain lists: worked out beside the page, which then only has to make the objects.
// Everything is checked here. A file with anything in it that stands in none of these lists is left to the full loader.
import { entero, esNumero, esRegistro, lista, numeros, type Registro } from '../comun/leer'

/** Numbers within the file. `en` counts bytes from its start, `largo` is in numbers. */
export interface Numeros {
  tipo: number
  en: number
  largo: number
}

export interface ParteGlb {
  atributos: ({ nombre: string; porVertice: number } & Numeros)[]
  indice: Numeros
  /** Smallest and largest corner. */
  caja: number[]
  material: number
}

export interface NodoGlb {
  nombre: string
  hueso: boolean
  partes: ParteGlb[]
  /** The name that its parts share. */
  malla: string
  /** Number of its skin, or -1. */
  piel: number
  /**
   * Places in the model's `nodos`, not the file's own node numbers; each is greater than the
   * node's own place, since parents are listed first.
   */
  hijos: number[]
  lugar: number[] | null
  giro: number[] | null
  escala: number[] | null
}

export interface MaterialGlb {
  nombre: string
  textura: number
  doble: boolean
  mezcla: boolean
  corte: number
  metal: number
  rugoso: number
}

export interface TexturaGlb {
  nombre: string
  /** Models share a picture under this name. */
  clave: string
  tipo: string
  /**
   * Counts from the start of the model's file, even after `juntarNumeros`, which moves the numbers
   * but no pictures.
   */
  en: number
  largo: number
  /** Numbers of the file format; 0 where it leaves the choice open. */
  filtros: { mag: number; min: number; s: number; t: number }
}

export interface ModeloGlb {
  /** The first one holds the others. */
  nodos: NodoGlb[]
  /**
   * `huesos` are places in `nodos`, in the order of the matrices: bone k owns the 16 numbers from
   * k * 16 on.
   */
  pieles: { huesos: number[]; inversas: Numeros }[]
  materiales: MaterialGlb[]
  texturas: TexturaGlb[]
}

/** Something that only the full loader knows, or knows how to complain about. */
class Otro extends Error {}

/**
 * The way out for whatever is unexpected: the throw ends the whole reading, and `leerGlb` turns it
 * into null. As an assertion it also narrows the type for the lines after it.
 */
function exigir(si: boolean): asserts si {
  if (!si) throw new Otro()
}

/** A record with nothing but these members. */
function solo(v: unknown, ...claves: string[]): Registro {
  exigir(esRegistro(v))
  // Missing members pass here. One that isn't listed stops the reading, so a name may only be
  // added to a list when dropping its meaning does no harm.
  for (const k in v) exigir(claves.includes(k))
  return v
}

function nombreDe(v: unknown): string {
  exigir(typeof v === 'string' && v !== '')
  return v
}

const indiceDe = (v: unknown, de: unknown): number => {
  const i = entero(v, -1)
  exigir(i >= 0 && i < lista(de).length)
  return i
}

const POR_TIPO: Record<string, number> = { SCALAR: 1, VEC2: 2, VEC3: 3, VEC4: 4, MAT4: 16 }
/** Bytes of a number of each kind. */
const BYTES: Record<number, number> = { 5121: 1, 5123: 2, 5125: 4, 5126: 4 }

/**
 * The file's names on the left, three's on the right. Another attribute, such as a second set of
 * UVs, makes `parte` refuse the file.
 */
const ATRIBUTOS: Record<string, string> = {
  POSITION: 'position',
  NORMAL: 'normal',
  TEXCOORD_0: 'uv',
  COLOR_0: 'color',
  JOINTS_0: 'skinIndex',
  WEIGHTS_0: 'skinWeight',
}

class Lectura {
  private readonly json: Registro
  private readonly desde: number
  private readonly hasta: number

  /**
   * Checks the frame of the file before its JSON is parsed. The text begins at byte 20, with its
   * length at 12, and the header of the binary chunk follows it. With 100 bytes of text that
   * chunk's length stands at 120, its kind at 124, and its data starts at 128.
   */
  constructor(bytes: ArrayBuffer) {
    const palabras = new DataView(bytes)
    const leer = (en: number) => palabras.getUint32(en, true)
    exigir(bytes.byteLength > 28 && leer(0) === 0x46546c67 && leer(4) === 2 && leer(16) === 0x4e4f534a)
    const largo = leer(12)
    // The upper bound leaves room for the second header, which is read next.
    exigir(largo % 4 === 0 && largo < bytes.byteLength - 28 && leer(24 + largo) === 0x004e4942)
    this.desde = 28 + largo
    this.hasta = this.desde + leer(20 + largo)
    exigir(this.hasta <= bytes.byteLength)
    const texto = new TextDecoder().decode(new Uint8Array(bytes, 20, largo))
    this.json = solo(
      JSON.parse(texto),
      ...[
        'asset',
        'scene',
        'scenes',
        'nodes',
        'meshes',
        'materials',
        'textures',
        'images',
        'samplers',
        'skins',
      ],
      ...['accessors', 'bufferViews', 'buffers'],
    )
    // A `uri` would put the data outside this file. The one buffer left is the binary chunk, which
    // is why `vista` insists on buffer 0.
    exigir(
      lista(this.json.buffers).length === 1 && !('uri' in solo(lista(this.json.buffers)[0], 'byteLength')),
    )
  }

  /**
   * Turns an offset within the binary chunk into one from the file's start. `byteStride` isn't
   * accepted, so the numbers of a view stand without gaps, as `numeros` reckons.
   */
  private vista(i: unknown): { en: number; largo: number } {
    const vistas = lista(this.json.bufferViews)
    const v = solo(vistas[indiceDe(i, vistas)], 'buffer', 'byteOffset', 'byteLength', 'target')
    const en = this.desde + entero(v.byteOffset ?? 0, -1)
    const largo = entero(v.byteLength, -1)
    exigir(v.buffer === 0 && en >= this.desde && largo >= 0 && en + largo <= this.hasta)
    return { en, largo }
  }

  /**
   * Resolves an accessor to a run of numbers within its view. 24 vertices of VEC3 at 4 bytes a
   * number give a `largo` of 72 and need 288 bytes. Sparse and normalized accessors have members
   * that aren't listed, so they are refused.
   */
  private numeros(i: unknown, porVertice?: number) {
    const accesos = lista(this.json.accessors)
    const a = solo(
      accesos[indiceDe(i, accesos)],
      ...['bufferView', 'byteOffset', 'componentType', 'count', 'type', 'min', 'max'],
    )
    const vista = this.vista(a.bufferView)
    const tipo = entero(a.componentType)
    const n = POR_TIPO[String(a.type)] ?? 0
    const dentro = entero(a.byteOffset ?? 0, -1)
    const largo = entero(a.count, -1) * n
    const bytes = BYTES[tipo] ?? 0
    exigir(n > 0 && bytes > 0 && dentro >= 0 && largo > 0 && dentro + largo * bytes <= vista.largo)
    // A typed array can only start at a multiple of its number's size, counted from the buffer's
    // start, so the absolute offset is tested and not the one in the view.
    exigir((vista.en + dentro) % bytes === 0 && (porVertice === undefined || porVertice === n))
    return { tipo, en: vista.en + dentro, largo, porVertice: n, min: a.min, max: a.max }
  }

  private parte(v: unknown): ParteGlb {
    const p = solo(v, 'attributes', 'indices', 'material')
    exigir(esRegistro(p.attributes) && 'POSITION' in p.attributes && 'NORMAL' in p.attributes)
    let caja: number[] = []
    const atributos = Object.entries(p.attributes).map(([clave, i]) => {
      const nombre = ATRIBUTOS[clave]
      exigir(nombre !== undefined)
      const { min, max, ...resto } = this.numeros(i)
      if (clave === 'POSITION') caja = [...numeros(min), ...numeros(max)]
      return { nombre, ...resto }
    })
    exigir(caja.length === 6)
    const { tipo, en, largo } = this.numeros(p.indices, 1)
    exigir(tipo !== 5126)
    return {
      atributos,
      indice: { tipo, en, largo },
      caja,
      material: indiceDe(p.material, this.json.materials),
    }
  }

  private material(v: unknown): MaterialGlb {
    const m = solo(v, 'name', 'doubleSided', 'alphaMode', 'alphaCutoff', 'pbrMetallicRoughness')
    const pbr = solo(m.pbrMetallicRoughness, 'baseColorTexture', 'metallicFactor', 'roughnessFactor')
    const modo = m.alphaMode ?? 'OPAQUE'
    exigir(modo === 'OPAQUE' || modo === 'BLEND' || modo === 'MASK')
    // A factor of 0 is kept, since `??` replaces only what is missing. The values passed for `si`
    // are the format's own defaults.
    const parte = (n: unknown, si: number) => {
      exigir(n === undefined || esNumero(n, 0, 1))
      return n ?? si
    }
    return {
      nombre: nombreDe(m.name),
      textura: indiceDe(solo(pbr.baseColorTexture, 'index').index, this.json.textures),
      doble: m.doubleSided === true,
      mezcla: modo === 'BLEND',
      corte: modo === 'MASK' ? parte(m.alphaCutoff, 0.5) : 0,
      metal: parte(pbr.metallicFactor, 1),
      rugoso: parte(pbr.roughnessFactor, 1),
    }
  }

  /**
   * Needs the finished materials: one that uses picture `i` and has a name ending in _t0 is enough
   * to change the key, from `cara` to `cara#t0`.
   */
  private textura(v: unknown, i: number, materiales: readonly MaterialGlb[]): TexturaGlb {
    const { images, samplers } = this.json
    const t = solo(v, 'name', 'source', 'sampler')
    const imagen = solo(lista(images)[indiceDe(t.source, images)], 'name', 'mimeType', 'bufferView')
    const f =
      t.sampler === undefined
        ? {}
        : solo(lista(samplers)[indiceDe(t.sampler, samplers)], 'magFilter', 'minFilter', 'wrapS', 'wrapT')
    const nombre = nombreDe(t.name)
    return {
      nombre,
      clave: claveTextura(
        nombre,
        materiales.some(m => m.textura === i && m.nombre.endsWith('_t0')),
      ),
      tipo: nombreDe(imagen.mimeType),
      ...this.vista(imagen.bufferView),
      filtros: {
        mag: entero(f.magFilter),
        min: entero(f.minFilter),
        s: entero(f.wrapS),
        t: entero(f.wrapT),
      },
    }
  }

  private piel(v: unknown): ModeloGlb['pieles'][number] {
    const p = solo(v, 'name', 'joints', 'inverseBindMatrices', 'skeleton')
    const huesos = lista(p.joints).map(j => indiceDe(j, this.json.nodes))
    const { tipo, en, largo } = this.numeros(p.inverseBindMatrices, 16)
    // One matrix for each bone: 40 bones need exactly 640 numbers.
    exigir(tipo === 5126 && largo === huesos.length * 16)
    return { huesos, inversas: { tipo, en, largo } }
  }

  leer(): ModeloGlb {
    const { json } = this
    // Skins come first because the walk must know which nodes are bones, and materials come before
    // textures because the keys depend on them.
    const pieles = lista(json.skins).map(p => this.piel(p))
    const materiales = lista(json.materials).map(m => this.material(m))
    const texturas = lista(json.textures).map((t, i) => this.textura(t, i, materiales))
    const huesos = new Set(pieles.flatMap(p => p.huesos))

    // In the order of the tree. Each is met once.
    const nodos: NodoGlb[] = []
    const lugares = new Map<number, number>()
    const mallas = new Set<unknown>()
    // Goes depth first and returns the node's place. With root 5 and its childless children 2 and
    // 7, `nodos` holds 5, 2, 7 and the root's `hijos` are 1 and 2.
    const visitar = (i: number): number => {
      // Refuses a node with two parents, and also a circle, which would never end.
      exigir(!lugares.has(i))
      const en = nodos.length
      lugares.set(i, en)
      const n = solo(
        lista(json.nodes)[i],
        ...['name', 'mesh', 'skin', 'children', 'translation', 'rotation', 'scale'],
      )
      const vector = (v: unknown, largo: number) => {
        if (v === undefined) return null
        const bien = numeros(v)
        exigir(bien.length === largo)
        return bien
      }
      const nodo: NodoGlb = {
        nombre: nombreDe(n.name),
        hueso: huesos.has(i),
        partes: [],
        malla: '',
        piel: n.skin === undefined ? -1 : indiceDe(n.skin, json.skins),
        hijos: [],
        lugar: vector(n.translation, 3),
        giro: vector(n.rotation, 4),
        escala: vector(n.scale, 3),
      }
      // Must come before the children are visited: they take the places after it, and `en` holds
      // only if nothing was added since.
      nodos.push(nodo)
      if (n.mesh !== undefined) {
        exigir(!mallas.has(n.mesh))
        mallas.add(n.mesh)
        const m = solo(lista(json.meshes)[indiceDe(n.mesh, json.meshes)], 'name', 'primitives')
        nodo.malla = nombreDe(m.name)
        nodo.partes = lista(m.primitives).map(p => this.parte(p))
        exigir(nodo.partes.length > 0)
      }
      nodo.hijos = lista(n.children).map(h => visitar(indiceDe(h, json.nodes)))
      return en
    }
    exigir(lista(json.scenes).length === 1)
    const raices = lista(solo(lista(json.scenes)[0], 'nodes').nodes)
    exigir(raices.length === 1)
    visitar(indiceDe(raices[0], json.nodes))
    return {
      nodos,
      pieles: pieles.map(p => ({
        ...p,
        huesos: p.huesos.map(h => {
          // A bone that the root doesn't reach has no place, so the file is refused.
          const en = lugares.get(h)
          exigir(en !== undefined)
          return en
        }),
      })),
      materiales,
      texturas,
    }
  }
}

/**
 * A copy of the model's numbers without the rest of its file. Those of one kind stand end to end, so that parts which are
 * drawn together need not be copied again.
 */
export function juntarNumeros({ nodos, pieles }: ModeloGlb, bytes: ArrayBuffer): ArrayBuffer {
  // Attributes go by name across the parts, then come the skins' matrices, then the indices:
  // position, position, normal, normal for two parts.
  const partes = nodos.flatMap(n => n.partes)
  const nombres = new Set(partes.flatMap(p => p.atributos.map(a => a.nombre)))
  const todos: Numeros[] = [
    ...[...nombres].flatMap(n => partes.flatMap(p => p.atributos.filter(a => a.nombre === n))),
    ...pieles.map(p => p.inversas),
    ...partes.map(p => p.indice),
  ]
  const largoDe = (n: Numeros) => n.largo * BYTES[n.tipo]
  // Keeps each start a multiple of four, the largest size in BYTES: nine indices of two bytes take
  // 18 and get 20.
  const alineado = (n: number) => Math.ceil(n / 4) * 4
  const junto = new Uint8Array(todos.reduce((suma, n) => suma + alineado(largoDe(n)), 0))
  let en = 0
  // Rewrites `en` in the model itself, so afterwards its numbers must be read from the result and
  // no longer from `bytes`.
  for (const n of todos) {
    junto.set(new Uint8Array(bytes, n.en, largoDe(n)), en)
    n.en = en
    en += alineado(largoDe(n))
  }
  return junto.buffer
}

/** Half-transparent materials have pictures of their own under the same names. */
export const claveTextura = (nombre: string, t0: boolean): string => (t0 ? `${nombre}#t0` : nombre)

/** Null for a file that the full loader has to read. */
export function leerGlb(bytes: ArrayBuffer): ModeloGlb | null {
  // Also catches what DataView and JSON.parse throw at a damaged file, so the caller gets a whole
  // model or null.
  try {
    return new Lectura(bytes).leer()
  } catch {
    return null
  }
}

// What makes a stage's materials show the characters' shadows. Most of the stage lies in nobody's shadow: everything
// is drawn without, and once more, with the code for as many maps as reach it, what may be darkened.
import {
  type BufferGeometry,
  type Camera,
  LessEqualDepth,
  type Material,
  Matrix3,
  Matrix4,
  NormalBlending,
  type Object3D,
  type Texture,
  Vector3,
  Vector4,
  type WebGLRenderer,
} from 'three'
import { Celdas, Recorte } from './celdas'
import { FRAGMENTO, VERTICE, VERTICE_PUNTO } from './codigo_sombra'
import { Recuadro } from './recuadro'
import { alcances, LADOS, MAX_SOMBRAS, pasada, sombraU } from './sombras'

const PROFUNDIDAD = '#include <packing>'
const PRINCIPAL = 'void main() {'

/** The form for so many maps; others would only be more shaders to compile. */
const FORMA = [0, 1, 2, MAX_SOMBRAS, MAX_SOMBRAS] as const
type Forma = (typeof FORMA)[number]

/** The form that is drawn or compiled now. */
let forma: Forma = 0
/** Maps that there ever are at once: phones have few, and need no shaders for more. */
let maximo = MAX_SOMBRAS

/** Calls `compilar` for every form that the stage's materials can take; last for the plain one. */
export function porForma(compilar: () => void): void {
  try {
    if (sombraU.uSombraOn.value > 0.5)
      for (const f of new Set(FORMA.slice(0, maximo + 1).reverse())) {
        forma = f
        compilar()
      }
    else compilar()
  } finally {
    forma = 0
  }
}

const alMapa = new Matrix4()
const giro = new Matrix3()
const c = new Vector3()
const h = new Vector3()

const deMuchos = (o: Object3D): boolean =>
  'isInstancedMesh' in o || 'isBatchedMesh' in o || 'isSkinnedMesh' in o

/** Map k may darken this object. Leaves in `alMapa` the way from the object to the map's box. */
function alcanza(k: number, o: Object3D, g: BufferGeometry): boolean {
  if (!g.boundingBox) g.computeBoundingBox()
  const e = alMapa.multiplyMatrices(sombraU.uSombraCaja.value[k], o.matrixWorld).elements
  if (!g.boundingBox || deMuchos(o)) return true
  g.boundingBox.getCenter(c)
  g.boundingBox.getSize(h).multiplyScalar(0.5)
  for (let i = 0; i < 3; i++) {
    const medio = e[i] * c.x + e[i + 4] * c.y + e[i + 8] * c.z + e[i + 12]
    const radio = Math.abs(e[i]) * h.x + Math.abs(e[i + 4]) * h.y + Math.abs(e[i + 8]) * h.z
    if (Math.abs(medio) > 1 + radio) return false
  }
  return true
}

// ---------------------------------------------------------------- parts of a mesh

/** A mesh smaller than this is drawn whole, metres. */
const CHICA = 2

const celdas = new WeakMap<BufferGeometry, Celdas | null>()
const recortes = new WeakMap<Object3D, Recorte>()

const hacerCeldas = (g: BufferGeometry): Celdas | null =>
  g.boundingBox && g.boundingBox.getSize(h).length() > CHICA ? new Celdas(g) : null

/** Null for what is small, moves within itself or is only partly shown. */
function recorteDe(o: Object3D, g: BufferGeometry): Recorte | null {
  const entera = g.drawRange.start === 0 && g.drawRange.count === Number.POSITIVE_INFINITY
  const p = g.getAttribute('position')
  const cambia = 'version' in p && p.version > 0
  if (!entera || cambia || g.morphAttributes.position || deMuchos(o)) return null
  let suyas = celdas.get(g)
  if (suyas === undefined) celdas.set(g, (suyas = hacerCeldas(g)))
  if (!suyas) return null
  let r = recortes.get(o)
  if (r?.entera !== g) recortes.set(o, (r = new Recorte(g, suyas)))
  return r
}

/** Where the last mesh that was looked at can be darkened: its heights, metres, and the picture. */
const alturas = { bajo: 0, alto: 0 }
const recuadro = new Recuadro()

// ---------------------------------------------------------------- what the shaders read

/** Everything is outside. */
const FUERA = new Matrix4().set(0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 1)

/** The light of map b, as the lamp of map a sees it. */
function luzDesde(a: number, b: number): Vector3 {
  const { elements: d } = sombraU.uSombraMatriz.value[b]
  return c
    .set(d[2], d[6], d[10])
    .applyMatrix3(giro.setFromMatrix4(sombraU.uSombraMatriz.value[a]))
    .multiply(LADOS)
    .multiplyScalar(LADOS.z)
}

const MAPA = ['uSombraMap0', 'uSombraMap1', 'uSombraMap2', 'uSombraMap3'] as const

/** Uniforms that are sent as they lie here; vectors would be copied for each drawing. */
const lista = (cuantos: number) => ({ value: new Float32Array(MAPA.length * cuantos) })

/** What the materials show of each map; each light as the lamp of each map sees it. */
const plano = {
  caja: lista(16),
  fuerza: lista(1),
  centro: lista(3),
  medio: lista(3),
  luz: lista(3 * MAPA.length),
}
let aplanada = -1

/** Once for the maps of a frame. */
function aplanar(): void {
  if (aplanada === pasada) return
  aplanada = pasada
  for (let k = 0; k < sombraU.uSombraN.value; k++) {
    sombraU.uSombraCaja.value[k].toArray(plano.caja.value, k * 16)
    plano.fuerza.value[k] = sombraU.uSombraFuerza.value[k]
    sombraU.uSombraCentro.value[k].toArray(plano.centro.value, k * 3)
    sombraU.uSombraMedio.value[k].toArray(plano.medio.value, k * 3)
    for (let a = 0; a < sombraU.uSombraN.value; a++)
      luzDesde(a, k).toArray(plano.luz.value, (a * MAPA.length + k) * 3)
  }
}

type Lista = ReturnType<typeof lista>

/** Record k of `de`, of so many numbers, to place i. */
function copiar({ value: de }: Lista, k: number, { value: a }: Lista, i: number, cuantos: number): void {
  for (let j = 0; j < cuantos; j++) a[i * cuantos + j] = de[k * cuantos + j]
}

/** How a mesh is drawn: without shadows, with them, or first without and then its darkened part with them. */
type Modo = 'sin' | 'con' | 'encima'

/** Its faces can be drawn again over themselves. */
const repetible = (m: Material): boolean =>
  !m.transparent &&
  m.blending === NormalBlending &&
  m.depthTest &&
  m.depthWrite &&
  m.depthFunc === LessEqualDepth &&
  !m.stencilWrite

/** Under a number that it never had, the renderer sends anew all that a material shows. */
let numero = -1

/** The same material for another form: whatever is set on it counts for both. */
function variante(de: Material): Material {
  const v: Material = Object.create(de, {
    id: { value: numero, writable: true },
    _listeners: { value: undefined, writable: true },
  })
  de.addEventListener('dispose', () => v.dispose())
  return v
}

/** One material, and the maps that it shows now. */
class Receptor {
  forma: Forma = 0
  /** What to draw in that form. */
  geo: BufferGeometry | null = null
  private readonly variantes = new Map<Forma, Material>()
  private primero = 0
  private readonly mapas = MAPA.map(() => ({ value: null as Texture | null }))
  private readonly caja = lista(16)
  private readonly fuerza = lista(1)
  private readonly centro = lista(3)
  private readonly medio = lista(3)
  private readonly luz = lista(3)
  private readonly metros = { value: new Vector3() }
  private readonly encima = { value: 0 }
  readonly uniformes = {
    ...sombraU,
    uSombraCaja: this.caja,
    uSombraFuerza: this.fuerza,
    uSombraCentro: this.centro,
    uSombraMedio: this.medio,
    uSombraLuz: this.luz,
    uSombraMetros: this.metros,
    uSombraEncima: this.encima,
    uSombraMap0: this.mapas[0],
    uSombraMap1: this.mapas[1],
    uSombraMap2: this.mapas[2],
    uSombraMap3: this.mapas[3],
  }

  constructor(private readonly propio: Material) {}

  /** The material in the present form, as if it had never been drawn. */
  get material(): Material {
    let v = this.variantes.get(this.forma)
    if (!v) this.variantes.set(this.forma, (v = variante(this.propio)))
    Reflect.set(v, 'id', --numero)
    return v
  }

  /** Shows map k in place i. */
  private poner(i: number, k: number): void {
    if (!i) {
      this.primero = k
      this.metros.value.copy(sombraU.uSombraMedio.value[k]).multiply(LADOS)
    }
    copiar(plano.luz, this.primero * MAPA.length + k, this.luz, i, 3)
    copiar(plano.caja, k, this.caja, i, 16)
    copiar(plano.fuerza, k, this.fuerza, i, 1)
    copiar(plano.centro, k, this.centro, i, 3)
    copiar(plano.medio, k, this.medio, i, 3)
    this.mapas[i].value = sombraU[MAPA[k]].value
  }

  /** Before the object is drawn: chooses the maps that reach it, and the part of it that they reach. */
  preparar(o: Object3D, g: BufferGeometry, grupo: object | null, camara: Camera): Modo {
    aplanar()
    let tocan = 0
    let recorte: Recorte | null | undefined
    for (let k = 0; k < sombraU.uSombraN.value; k++) {
      if (!alcanza(k, o, g)) continue
      if (recorte === undefined) {
        recorte = grupo ? null : recorteDe(o, g)
        recorte?.marcas.fill(0)
      }
      if (!recorte || recorte.celdas.marcar(alMapa, alcances[k], recorte.marcas)) tocan |= 1 << k
    }
    if (!tocan) return 'sin'
    if (recorte) {
      recorte.celdas.alturas(o.matrixWorld, recorte.marcas, alturas)
      recuadro.vaciar(camara)
    }
    let n = 0
    for (let k = 0; k < sombraU.uSombraN.value; k++) {
      if (!(tocan & (1 << k))) continue
      const caja = sombraU.uSombraCaja.value[k]
      if (!recorte || recuadro.sumar(caja, alcances[k], alturas.bajo, alturas.alto)) this.poner(n++, k)
    }
    if (!n) return 'sin'
    this.forma = FORMA[n]
    for (let i = n; i < this.forma; i++) FUERA.toArray(this.caja.value, i * 16)
    this.geo = g
    this.encima.value = 0
    if (!recorte || !repetible(this.propio)) return 'con'
    recorte.rehacer()
    this.geo = recorte.geo
    this.encima.value = 1
    return 'encima'
  }
}

const receptores = new WeakMap<Material, Receptor>()

/** Lets this renderer draw the shadows of up to so many maps on all that receives them. */
export function mostrarSombras(R: WebGLRenderer, mapas: number): void {
  maximo = mapas
  const dibujar = R.renderBufferDirect
  const vista = new Vector4()
  const pixeles = new Vector4()
  /** Draws only these pixels, unless somebody has chosen others. */
  const recortar = (): boolean => {
    if (R.getRenderTarget()?.scissorTest ?? R.getScissorTest()) return false
    recuadro.enPixeles(R.getCurrentViewport(vista), pixeles)
    R.state.scissor(pixeles)
    R.state.setScissorTest(true)
    return true
  }
  R.renderBufferDirect = (camara, escena, geo, material, objeto, grupo) => {
    const hay = sombraU.uSombraOn.value > 0.5 && sombraU.uSombraN.value > 0
    const r = hay ? receptores.get(material) : undefined
    const modo = r?.preparar(objeto, geo, grupo, camara) ?? 'sin'
    if (modo !== 'con') dibujar(camara, escena, geo, material, objeto, grupo)
    if (!r?.geo || modo === 'sin') return
    const recorta = modo === 'encima' && recortar()
    forma = r.forma
    try {
      dibujar(camara, escena, r.geo, r.material, objeto, grupo)
    } finally {
      forma = 0
      if (recorta) R.state.setScissorTest(false)
    }
  }
}

/** Makes a stage material show the characters' shadows. Further patches chain onto this one. */
export function recibirSombra(m: Material): void {
  if (receptores.has(m)) return
  const r = new Receptor(m)
  receptores.set(m, r)
  m.onBeforeCompile = s => {
    // All forms read the same record.
    Object.assign(s.uniforms, r.uniformes)
    // What is drawn twice must lie in the same place to the last digit.
    s.vertexShader = s.vertexShader.replace(PRINCIPAL, `invariant gl_Position;\n${PRINCIPAL}`)
    if (!forma) return
    s.vertexShader = s.vertexShader
      .replace(PRINCIPAL, `${VERTICE(forma)}${PRINCIPAL}`)
      .replace('#include <project_vertex>', `#include <project_vertex>${VERTICE_PUNTO(forma)}`)
    const propio = s.fragmentShader.includes(PROFUNDIDAD) ? '' : `${PROFUNDIDAD}\n`
    s.fragmentShader = s.fragmentShader
      .replace(PRINCIPAL, `${propio}${FRAGMENTO(forma)}${PRINCIPAL}`)
      .replace(
        '#include <opaque_fragment>',
        'outgoingLight = conSombra(outgoingLight);\n#include <opaque_fragment>',
      )
  }
  m.customProgramCacheKey = () => `recibe-sombra5:${forma}`
  m.needsUpdate = true
}

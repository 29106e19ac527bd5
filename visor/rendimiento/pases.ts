// Every drawing of the renderer is a pass with a number of its own. Objects that decide for each pass whether
// they are drawn find it by the layers that they are tested against.
import {
  type ArrayCamera,
  type Camera,
  Frustum,
  FrustumArray,
  Layers,
  Matrix4,
  type Object3D,
  type Sphere,
  type WebGLRenderer,
} from 'three'

interface Pase {
  camara: Camera | ArrayCamera
  id: number
  /** Who shows only some of his children for now, and all that he has. */
  recortados: Object3D[]
  hijos: Object3D[][]
}

/** Passes may nest: a reflection is drawn within the picture. Records are reused. */
const pila: Pase[] = []
let hondo = 0
let ultimo = 0
/** A pass that never ended must not hold others up. */
const HONDO_MAX = 16

const enganchados = new WeakSet<WebGLRenderer>()

const previos = new Set<(camara: Camera) => void>()

/** Wraps the renderer's draw call, once; `antes` runs before each. */
export function engancharDibujo(R: WebGLRenderer, antes?: (camara: Camera) => void): void {
  if (antes) previos.add(antes)
  if (enganchados.has(R)) return
  enganchados.add(R)
  const dibujar = R.render.bind(R)
  R.render = (escena, camara) => {
    for (const f of previos) f(camara)
    if (hondo > HONDO_MAX) hondo = 0
    const nivel = hondo++
    const pase = (pila[nivel] ??= { camara, id: 0, recortados: [], hijos: [] })
    pase.camara = R.xr.enabled && R.xr.isPresenting ? R.xr.getCamera() : camara
    pase.id = ++ultimo
    try {
      dibujar(escena, camara)
    } finally {
      hondo = nivel
      devolver(pase)
    }
  }
}

function devolver({ recortados, hijos }: Pase): void {
  for (let i = recortados.length - 1; i >= 0; i--) recortados[i].children = hijos[i]
  recortados.length = hijos.length = 0
}

/** For the rest of this pass the renderer finds only these children. */
export function mostrarSolo(o: Object3D, hijos: Object3D[]): void {
  if (o.children === hijos) return
  const pase = pila[hondo - 1]
  pase.recortados.push(o)
  pase.hijos.push(o.children)
  o.children = hijos
}

const una = new Frustum()
const varias = new FrustumArray()
const proyeccion = new Matrix4()
let vista: Frustum | FrustumArray = una
let vistaDe = 0

/** The running pass's camera may see something of this sphere in the world. */
export function alcanzaAVer(esfera: Sphere): boolean {
  const { camara, id } = pila[hondo - 1]
  if (vistaDe !== id) {
    vistaDe = id
    if ('cameras' in camara) vista = varias.setFromArrayCamera(camara)
    else {
      proyeccion.multiplyMatrices(camara.projectionMatrix, camara.matrixWorldInverse)
      vista = una.setFromProjectionMatrix(proyeccion, camara.coordinateSystem, camara.reversedDepth)
    }
  }
  return vista.intersectsSphere(esfera)
}

/** How many passes are running, one within the other. */
export const nivelActual = (): number => hondo

/** The running pass when these are the layers of its camera or of one of its eyes; else 0. */
export function renderDe(capas: Layers): number {
  if (!hondo) return 0
  const { camara, id } = pila[hondo - 1]
  if (camara.layers === capas) return id
  if ('cameras' in camara) for (const ojo of camara.cameras) if (ojo.layers === capas) return id
  return 0
}

const NORMAL = 1
const SOMBRA = 1 << 2

/** Shadow maps see the casters' layer and not the ordinary one. */
export const paraSombra = (capas: Layers): boolean => (capas.mask & (SOMBRA | NORMAL)) === SOMBRA
export const paraVista = (capas: Layers): boolean => (capas.mask & NORMAL) !== 0

/** Of a node with many children: the renderer asks it before it goes through them. */
export class CapasNodo extends Layers {
  constructor(
    mask: number,
    private readonly antes: (pase: number, capas: Layers) => void,
  ) {
    super()
    this.mask = mask
  }

  override test(capas: Layers): boolean {
    const pase = renderDe(capas)
    if (pase) this.antes(pase, capas)
    return super.test(capas)
  }
}

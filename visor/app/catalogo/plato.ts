// The turntable on which the catalogue shows a model: a dark studio, a pool of light, and a table as high as the thing
// needs. What is too large for it is shown smaller.
import {
  Box3,
  CanvasTexture,
  Color,
  CylinderGeometry,
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  SRGBColorSpace,
  Vector3,
} from 'three'
import { limitar } from '../../comun/unidades'
import { recibirSombra } from '../../cuerpo'
import { mundo, scene } from '../escena_base'

/** Metres: the table's edge, and how much of a thing fits on it. */
const MESA = { radio: 1.25, alto: 0.07, canto: 0.045 } as const
const CABE = { radio: 1.1, alto: 2.2 } as const
/** What is lower than this stands on a column, near the eyes. */
const BAJO = 0.75
const COLUMNA = { alto: 0.95, min: 0.2, aire: 0.1 } as const
const SALA = 7

const AIRE = new Color('#12181e')
const COLORES = { luz: '#56616a', penumbra: '#232c34', mesa: '#3d474e', laton: '#b98a4a' } as const
/** The column, from its shaded side round to its lit one. */
const NOGAL = ['#1b1411', '#2c1f18', '#5a4030', '#2c1f18', '#1b1411'] as const
/** Turns a second while nobody holds it. */
const GIRO = 0.03

/** What stands there now, in metres. */
export interface Medidas {
  /** Height of the table, and of the thing on it. */
  base: number
  alto: number
  /** Radius round its middle. */
  radio: number
}

interface Plato {
  gira: Group
  encima: Group
  mesa: Mesh
  columna: Mesh
  mancha: Mesh
  materiales: MeshBasicMaterial[]
}
let plato: Plato | null = null

/** A round picture whose colours run from the middle to the edge. */
function disco(pasos: readonly (readonly [number, string])[]): CanvasTexture {
  const lienzo = document.createElement('canvas')
  lienzo.width = lienzo.height = 256
  const c = lienzo.getContext('2d')
  if (c) {
    const g = c.createRadialGradient(128, 128, 0, 128, 128, 128)
    for (const [k, color] of pasos) g.addColorStop(k, color)
    c.fillStyle = g
    c.fillRect(0, 0, 256, 256)
  }
  const t = new CanvasTexture(lienzo)
  t.colorSpace = SRGBColorSpace
  return t
}

/** The shading of a round thing, once round it. */
function vuelta(): CanvasTexture {
  const lienzo = document.createElement('canvas')
  lienzo.width = 256
  lienzo.height = 1
  const c = lienzo.getContext('2d')
  if (c) {
    const g = c.createLinearGradient(0, 0, 256, 0)
    for (const [i, color] of NOGAL.entries()) g.addColorStop(i / (NOGAL.length - 1), color)
    c.fillStyle = g
    c.fillRect(0, 0, 256, 1)
  }
  const t = new CanvasTexture(lienzo)
  t.colorSpace = SRGBColorSpace
  return t
}

/** One metre wide and high; it stands on its origin. */
function cilindro(canto: MeshBasicMaterial, tapa: MeshBasicMaterial): Mesh {
  const m = new Mesh(new CylinderGeometry(1, 1, 1, 48).translate(0, 0.5, 0), [canto, tapa, canto])
  m.userData = { propio: true, sinColision: true }
  return m
}

function lamina(lado: number, material: MeshBasicMaterial): Mesh {
  const m = new Mesh(new PlaneGeometry(lado, lado).rotateX(-Math.PI / 2), material)
  m.userData = { propio: true, sinColision: true }
  return m
}

export function montarPlato(): void {
  const aire = `#${AIRE.getHexString()}`
  const piso = new MeshBasicMaterial({
    map: disco([
      [0, COLORES.luz],
      [0.35, COLORES.penumbra],
      [0.95, aire],
    ]),
  })
  const tapa = new MeshBasicMaterial({ color: COLORES.mesa })
  const laton = new MeshBasicMaterial({ color: COLORES.laton })
  const nogal = new MeshBasicMaterial({ map: vuelta() })
  const sombra = new MeshBasicMaterial({
    map: disco([
      [0, 'rgb(0 0 0 / 0.55)'],
      [0.55, 'rgb(0 0 0 / 0.4)'],
      [1, 'rgb(0 0 0 / 0)'],
    ]),
    transparent: true,
    depthWrite: false,
    forceSinglePass: true,
  })
  for (const m of [piso, tapa]) recibirSombra(m)
  const mesa = cilindro(laton, tapa)
  const columna = cilindro(nogal, nogal)
  const mancha = lamina(1, sombra)
  const gira = new Group()
  const encima = new Group()
  gira.add(mancha, encima)
  mundo.add(lamina(SALA * 2, piso), mesa, columna, gira)
  scene.background = AIRE
  plato = { gira, encima, mesa, columna, mancha, materiales: [piso, tapa, laton, nogal, sombra] }
}

export function soltarPlato(): void {
  for (const m of plato?.materiales ?? []) {
    m.map?.dispose()
    m.dispose()
  }
  plato = null
}

const caja = new Box3()
const tam = new Vector3()
const medio = new Vector3()

/** Stands a model in the middle of the table, in its present pose and alone. */
export function poner(o: Object3D): Medidas {
  if (!plato) return { base: 0, alto: 1, radio: 1 }
  const { gira, encima, mesa, columna, mancha } = plato
  gira.rotation.y = 0
  gira.position.set(0, 0, 0)
  o.position.set(0, 0, 0)
  o.scale.setScalar(1)
  encima.clear()
  encima.add(o)
  gira.updateMatrixWorld(true)
  caja.setFromObject(o)
  if (caja.isEmpty()) caja.setFromCenterAndSize(medio.set(0, 0.5, 0), tam.setScalar(1))
  caja.getSize(tam)
  caja.getCenter(medio)
  const ancho = Math.hypot(tam.x, tam.z) / 2
  const k = Math.min(1, CABE.radio / ancho, CABE.alto / tam.y)
  const alto = tam.y * k
  const radio = ancho * k
  const baja = alto < BAJO
  const base = baja ? COLUMNA.alto : MESA.alto
  const borde = baja ? limitar(radio + COLUMNA.aire, COLUMNA.min, MESA.radio) : MESA.radio
  o.scale.setScalar(k)
  o.position.set(-medio.x * k, -caja.min.y * k, -medio.z * k)
  gira.position.y = base
  mesa.scale.set(borde, MESA.canto, borde)
  mesa.position.y = base - MESA.canto
  columna.scale.set(borde * 0.94, mesa.position.y, borde * 0.94)
  mancha.scale.set((tam.x * k + 0.1) * 1.5, 1, (tam.z * k + 0.1) * 1.5)
  mancha.position.y = 0.004
  return { base, alto, radio }
}

export function girarPlato(dt: number): void {
  if (plato) plato.gira.rotation.y += dt * GIRO * Math.PI * 2
}

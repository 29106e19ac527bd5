// The prints that the player leaves on soft ground and, with wet feet, anywhere: a ring of them, that guards
// follow. All are drawn in one go.
import {
  AddEquation,
  Color,
  CustomBlending,
  InstancedMesh,
  Matrix4,
  MeshBasicMaterial,
  OneFactor,
  PlaneGeometry,
  ReverseSubtractEquation,
  SRGBColorSpace,
  SrcAlphaFactor,
  Vector3,
  ZeroFactor,
} from 'three'
import { muestra } from '../comun/muestras'
import { FPS } from '../comun/unidades'
import { HUELLAS, PASO_HUELLA, VIDA_HUELLA } from './constantes'
import type { Juego } from './juego'
import { textura } from './marcas'

export interface Huella {
  /** The player's feet when he laid it. */
  p: Vector3
  edad: number
  viva: boolean
  /** Guards still follow it. */
  rastro: boolean
}

export interface AnilloHuellas {
  lista: (Huella | null)[]
  /** Next slot. */
  sig: number
  activas: number
  /** Wet prints left after a puddle, steps. */
  charco: number
  dist: number
  lado: 0 | 1
  /** One instance for each slot; made with the first print. */
  malla: InstancedMesh<PlaneGeometry, MeshBasicMaterial> | null
}

export const nuevasHuellas = (): AnilloHuellas => ({
  lista: new Array<Huella | null>(HUELLAS).fill(null),
  sig: 0,
  activas: 0,
  charco: 0,
  dist: 0,
  lado: 0,
  malla: null,
})

const MOJADO = 60
/** From the middle of the body to each foot, and above the floor; m. */
const PIE = { lado: 0.09, alto: 0.015 } as const

const mm = new Vector3()

export function cuadroHuellas(juego: Juego): void {
  const { huellas: r, ov, trampas } = juego
  if (r.activas > 0) envejecer(r)
  if (!trampas.get('asiato')?.length && !trampas.get('pool')?.length) return
  if (!ov.mov || juego.postura() === 2 || juego.ctx.pared?.()) return
  juego.movOrvek(mm)
  if (juego.enTrampa('pool', mm)) {
    r.charco = MOJADO
    r.dist = 0
    return
  }
  let edad = 0
  if (r.charco > 0) edad = 360 - 2 * r.charco--
  else if (!juego.enTrampa('asiato', mm)) {
    r.dist = 0
    return
  }
  r.dist += ov.vel / FPS
  if (r.dist < PASO_HUELLA) return
  r.dist = Math.min(r.dist - PASO_HUELLA, PASO_HUELLA)
  if (r.activas < HUELLAS) juego.ponerHuella(edad)
}

const color = new Color()
const marco = new Matrix4()

function envejecer(r: AnilloHuellas): void {
  for (let i = 0; i < HUELLAS; i++) {
    const h = r.lista[i]
    if (!h?.viva) continue
    if (++h.edad > VIDA_HUELLA) borrar(r, i)
    else teñir(r, i, h.edad)
  }
}

/** Older prints take less light away. */
function teñir({ malla }: AnilloHuellas, i: number, edad: number): void {
  if (!malla) return
  const gris = (48 - (edad * 48) / 690) / 128
  malla.setColorAt(i, color.setRGB(gris, gris, gris, SRGBColorSpace))
  if (malla.instanceColor) malla.instanceColor.needsUpdate = true
}

function borrar(r: AnilloHuellas, i: number): void {
  const h = r.lista[i]
  if (!h?.viva) return
  h.viva = h.rastro = false
  r.activas--
  if (!r.malla) return
  r.malla.setMatrixAt(i, marco.makeScale(0, 0, 0))
  r.malla.instanceMatrix.needsUpdate = true
  r.malla.visible = r.activas > 0
}

export function ponerHuella(juego: Juego, edad: number): void {
  const { huellas: r, ctx } = juego
  const i = r.sig
  borrar(r, i)
  r.lado = r.lado ? 0 : 1
  if (!r.malla) {
    r.malla = mallaHuellas(HUELLAS)
    ctx.mundo.add(r.malla)
  }
  const { position: p } = ctx.rig
  const yaw = ctx.yawOrvek?.() ?? 0
  const lado = r.lado ? PIE.lado : -PIE.lado
  marco.makeRotationY(yaw)
  marco.setPosition(p.x + Math.cos(yaw) * lado, p.y + PIE.alto, p.z - Math.sin(yaw) * lado)
  r.malla.setMatrixAt(i, marco)
  r.malla.instanceMatrix.needsUpdate = true
  r.malla.visible = true
  teñir(r, i, edad)

  const h = (r.lista[i] ??= { p: new Vector3(), edad, viva: true, rastro: true })
  h.p.copy(p)
  h.edad = edad
  h.viva = h.rastro = true
  r.activas++
  r.sig = (i + 1) % HUELLAS
}

/** Room for `n` prints, still empty. They darken the floor: what is drawn is taken away from it. */
export function mallaHuellas(n: number): NonNullable<AnilloHuellas['malla']> {
  const material = new MeshBasicMaterial({
    map: textura('asiato.png'),
    transparent: true,
    depthWrite: false,
    fog: false,
    polygonOffset: true,
    polygonOffsetFactor: -2,
    polygonOffsetUnits: -2,
    blending: CustomBlending,
    blendEquation: ReverseSubtractEquation,
    blendSrc: SrcAlphaFactor,
    blendDst: OneFactor,
    blendEquationAlpha: AddEquation,
    blendSrcAlpha: ZeroFactor,
    blendDstAlpha: OneFactor,
  })
  const m = new InstancedMesh(new PlaneGeometry(0.14, 0.28).rotateX(-Math.PI / 2), material, n)
  marco.makeScale(0, 0, 0)
  for (let i = 0; i < n; i++) m.setMatrixAt(i, marco)
  m.setColorAt(0, color)
  m.frustumCulled = false
  m.renderOrder = 2
  m.userData.propio = true
  m.userData.sinColision = true
  m.raycast = () => {}
  return m
}
muestra(() => mallaHuellas(HUELLAS))

/** Guards stop following the prints; they stay to be seen. */
export function limpiarHuellas({ huellas }: Juego): void {
  for (const h of huellas.lista) if (h) h.rastro = false
}

export function quitarHuellas(juego: Juego): void {
  const { malla } = juego.huellas
  malla?.removeFromParent()
  malla?.geometry.dispose()
  malla?.material.dispose()
  malla?.dispose()
  juego.huellas = nuevasHuellas()
}

// The rays of both hands: what they point at, and how the player sees it.
import {
  BufferGeometry,
  CircleGeometry,
  Group,
  Line,
  LineBasicMaterial,
  Matrix4,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  RingGeometry,
  Vector3,
} from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import { nombrarFallo } from './fallos'
import { ORDEN, SIN_FONDO } from './lienzos'
import type { FuenteCasco, Lado, Panel } from './tipos'
import type { VRPaneles } from './vr_paneles'

export const LADOS: readonly Lado[] = ['left', 'right']

/** One hand: what its ray points at, and what its fingers hold. */
export class Mano {
  /** What the ray hits, in logical pixels and in the world; null: nothing. */
  panel: Panel | null = null
  x = 0
  y = 0
  readonly punto = new Vector3()
  readonly marca = new Group()
  readonly rayo = new Line(HILO, new LineBasicMaterial({ ...SIN_FONDO, opacity: 0.85 }))

  /** The stick as directions: −1, 0 or 1. */
  palancaX = 0
  palancaY = 0
  gatillo = false
  /** Which panel the trigger has pressed. */
  pulsado: Panel | null = null
  /** The held trigger is a button of the game. */
  delJuego = false

  constructor() {
    this.marca.add(new Mesh(ARO, TINTA), new Mesh(PUNTO, TINTA))
    for (const o of [...this.marca.children, this.rayo]) {
      o.renderOrder = ORDEN.rayo
      o.frustumCulled = false
    }
    this.ocultar()
  }

  ocultar(): void {
    this.panel = null
    this.marca.visible = this.rayo.visible = false
  }
}

const ARO = new RingGeometry(0.0045, 0.009, 24)
const PUNTO = new CircleGeometry(0.0022, 12)
const TINTA = new MeshBasicMaterial(SIN_FONDO)
const HILO = new BufferGeometry().setFromPoints([new Vector3(), new Vector3(0, 0, -1)])

/** m */
const LARGO = 20
/** Logical pixels: the hand trembles by less. */
const MOVER_RAYO = 5

export const ladoDe = ({ handedness }: FuenteCasco): Lado => (handedness === 'left' ? 'left' : 'right')

/** A screen's own fault: the others go on. */
export const avisarFallo = (p: Panel, e: unknown): void =>
  registrarError('vr_paneles', `${p.id}: ${mensajeDe(e)}`)

const desde = new Vector3()
const hasta = new Vector3()
const inversa = new Matrix4()
const a = new Vector3()
const b = new Vector3()

function acepta(p: Panel, x: number, y: number): boolean {
  try {
    return p.entrada?.acepta?.(x, y) ?? true
  } catch (e) {
    nombrarFallo(p.id, e)
    return false
  }
}

/** The nearest panel that takes the ray. */
function apuntar(vr: VRPaneles, m: Mano, rayo: Object3D): void {
  rayo.updateWorldMatrix(true, false)
  desde.setFromMatrixPosition(rayo.matrixWorld)
  hasta.set(0, 0, -1).transformDirection(rayo.matrixWorld).multiplyScalar(LARGO).add(desde)
  let cerca = 1
  for (const p of vr.mostrados) {
    if (!p.entrada?.tocar && !p.entrada?.apuntar) continue
    inversa.copy(p.mesh.matrixWorld).invert()
    a.copy(desde).applyMatrix4(inversa)
    b.copy(hasta).applyMatrix4(inversa)
    // From behind it isn't there.
    if (!(a.z > 0 && b.z < 0)) continue
    const t = a.z / (a.z - b.z)
    if (t >= cerca) continue
    a.lerp(b, t)
    const u = a.x / p.plano.w + 0.5
    const v = a.y / p.plano.h + 0.5
    if (!(u >= 0 && u <= 1 && v >= 0 && v <= 1)) continue
    const x = u * p.lw
    const y = (1 - v) * p.lh
    if (!acepta(p, x, y)) continue
    cerca = t
    m.panel = p
    m.x = x
    m.y = y
  }
  if (!m.panel) return
  m.punto.copy(desde).lerp(hasta, cerca)
  m.marca.visible = m.rayo.visible = true
  m.marca.position.copy(m.punto)
  m.marca.quaternion.copy(m.panel.pivote.quaternion)
  m.rayo.position.copy(desde)
  m.rayo.quaternion.setFromRotationMatrix(inversa.extractRotation(rayo.matrixWorld))
  m.rayo.scale.z = cerca * LARGO
}

export function echarRayos(vr: VRPaneles): void {
  for (const l of LADOS) vr.manos[l].ocultar()
  const fuentes = vr.xr.fuentes()
  for (let i = 0; i < fuentes.length; i++) {
    const f = fuentes[i]
    if (!f || (f.targetRayMode && f.targetRayMode !== 'tracked-pointer')) continue
    const rayo = vr.xr.rayo(f)
    const m = vr.manos[ladoDe(f)]
    if (!rayo) continue
    m.ocultar()
    apuntar(vr, m, rayo)
  }
  sobrevolar(vr)
}

/** The active hand's ray chooses as a mouse does, once it has moved far enough. */
function sobrevolar({ manos, manoActiva, sobre }: VRPaneles): void {
  const { panel, x, y } = manos[manoActiva]
  if (!panel?.entrada?.apuntar) {
    sobre.panel = null
    return
  }
  if (sobre.panel === panel && Math.hypot(x - sobre.x, y - sobre.y) < MOVER_RAYO) return
  sobre.panel = panel
  sobre.x = x
  sobre.y = y
  try {
    panel.entrada.apuntar(x, y)
  } catch (e) {
    avisarFallo(panel, e)
  }
}

/** A choice by stick holds until the ray has moved from where it is now. */
export function quedarseAqui({ manos, manoActiva, sobre }: VRPaneles): void {
  const { panel, x, y } = manos[manoActiva]
  if (!sobre.panel || !panel) return
  sobre.panel = panel
  sobre.x = x
  sobre.y = y
}

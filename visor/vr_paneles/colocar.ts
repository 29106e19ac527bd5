// Where panels stand, and how large they are: a logical pixel covers the same angle at every distance.
import { Matrix4, type Object3D, Quaternion, Vector3 } from 'three'
import { limitar, normalizarAngulo } from '../comun/unidades'
import type { Colocado, Panel, Seguimiento } from './tipos'
import type { VRPaneles } from './vr_paneles'

/** Degrees and metres; yaw is positive to the left. */
export interface Lugar {
  dist: number
  /** Metres, whatever the picture's pixels. */
  ancho?: number
  /** So far the player may turn before it follows. */
  umbral?: number
  yaw?: number
  pitch?: number
}

export const DISPOSICION = {
  // In the room, before the player.
  centro: { dist: 1.3, umbral: 34 },
  cine: { dist: 3.2, ancho: 3.4, umbral: 45 },
  pantalla: { dist: 3, ancho: 3.6, umbral: 50, pitch: -5 },
  // Round the body.
  hud: { dist: 1, yaw: 0, pitch: -24 },
  aviso: { dist: 1.1, yaw: 0, pitch: -14 },
  arriba: { dist: 1.1, yaw: 0, pitch: 19 },
  izq: { dist: 1, yaw: 27, pitch: -28 },
  der: { dist: 1, yaw: -27, pitch: -28 },
  subtitulo: { dist: 1.15, yaw: 0, pitch: -19 },
  // Fixed to the head.
  visera: { dist: 1 },
} as const satisfies Record<string, Lugar>

export type TipoPanel = keyof typeof DISPOSICION
export type Disposicion = Readonly<Record<TipoPanel, Lugar>>

const esTipo = (t: string): t is TipoPanel => Object.hasOwn(DISPOSICION, t)

/** The table with the owner's changes laid over it. */
export function disposicion(cambios: Partial<Record<TipoPanel, Partial<Lugar>>> = {}): Disposicion {
  const disp: Record<TipoPanel, Lugar> = { ...DISPOSICION }
  for (const t of Object.keys(DISPOSICION)) if (esTipo(t)) disp[t] = { ...DISPOSICION[t], ...cambios[t] }
  return disp
}

export const lugarDe = (vr: VRPaneles, tipo: string): Lugar => vr.disp[esTipo(tipo) ? tipo : 'centro']

/** Pixels across a 2D screen, and how wide it is at which distance: 46° of the view. */
const ANCHO = 320
const ANCHO_REF = 1.1
const DIST_REF = 1.3

export const metrosPorPixel = (d: number): number => (ANCHO_REF / ANCHO) * (d / DIST_REF)

// ---------------------------------------------------------------- the head

const RAD = Math.PI / 180
const ARRIBA = new Vector3(0, 1, 0)
const LADO = new Vector3(1, 0, 0)
const matriz = new Matrix4()
const v = new Vector3()
const q = new Quaternion()
const qPitch = new Quaternion()

export function leerCabeza({ xr, cab }: VRPaneles): void {
  const m = xr.cabeza(matriz)
  if (!m) return
  cab.pos.setFromMatrixPosition(m)
  v.set(-m.elements[8], -m.elements[9], -m.elements[10]).normalize()
  cab.yaw = Math.atan2(-v.x, -v.z)
  cab.pitch = Math.asin(limitar(v.y, -1, 1))
  cab.valida = cab.pos.length() > 1e-4
}

// ---------------------------------------------------------------- placing

/** rad; straight up there would be no front. */
const PITCH_MAX = 1.45
const hacia = new Vector3()
const sitio = new Vector3()

/** Puts it in a direction from `origen`, at `dist` metres, with its front to the origin. Angles in radians. */
export function poner(
  o: Object3D,
  origen: Vector3,
  yaw: number,
  pitch: number,
  dYaw: number,
  dPitch: number,
  dist: number,
): void {
  q.setFromAxisAngle(ARRIBA, yaw).multiply(
    qPitch.setFromAxisAngle(LADO, limitar(pitch, -PITCH_MAX, PITCH_MAX)),
  )
  const plano = Math.cos(dPitch)
  hacia.set(-Math.sin(dYaw) * plano, Math.sin(dPitch), -Math.cos(dYaw) * plano).applyQuaternion(q)
  o.position.copy(origen).addScaledVector(hacia, dist)
  sitio.copy(ARRIBA).applyQuaternion(q)
  o.quaternion.setFromRotationMatrix(matriz.lookAt(origen, o.position, sitio))
}

/** It stands before the player's eyes; made anew until the headset knows where they are. */
function empezar({ cab }: VRPaneles, que: Colocado, pitch: number): Seguimiento | null {
  if (que.seg?.valida) return que.seg
  que.seg ??= { yaw: 0, pitch: 0, pos: new Vector3(), mover: false, valida: false }
  que.seg.yaw = cab.yaw
  que.seg.pitch = pitch
  que.seg.pos.copy(cab.pos)
  que.seg.mover = false
  que.seg.valida = cab.valida
  return null
}

/** Degrees below the horizon, whatever the head does. */
const BAJO = -6
/** Shares of the way that are left after a second: e^−k. */
const VUELVE = 5
const ACOMPAÑA = 4
/** Degrees within which the way back ends. */
const LLEGA = 2

/** It stands in the room, and comes along once the player has turned or walked away. */
export function fijarEnSala(vr: VRPaneles, que: Colocado, lugar: Lugar, dt: number): void {
  const { cab } = vr
  const pitch = (lugar.pitch ?? BAJO) * RAD
  const s = empezar(vr, que, pitch)
  if (s) {
    const dy = normalizarAngulo(cab.yaw - s.yaw)
    const dp = pitch - s.pitch
    if (Math.abs(dy) > (lugar.umbral ?? 0) * RAD) s.mover = true
    if (s.mover) {
      const k = 1 - Math.exp(-VUELVE * dt)
      s.yaw += dy * k
      s.pitch += dp * k
      if (Math.abs(dy) < LLEGA * RAD && Math.abs(dp) < LLEGA * RAD) s.mover = false
    }
    s.pos.lerp(cab.pos, 1 - Math.exp(-ACOMPAÑA * dt))
  }
  if (que.seg) poner(que.pivote, que.seg.pos, que.seg.yaw, que.seg.pitch, 0, 0, lugar.dist)
}

/** Degrees that the player may turn his head before what hangs on his body turns, too. */
const CUELLO = { umbral: 50, llega: 3 } as const

function seguirCuerpo(vr: VRPaneles, p: Panel, { dist, yaw = 0, pitch = 0 }: Lugar, dt: number): void {
  const { cab } = vr
  const s = empezar(vr, p, 0)
  if (s) {
    const dy = normalizarAngulo(cab.yaw - s.yaw)
    if (Math.abs(dy) > CUELLO.umbral * RAD) s.mover = true
    if (s.mover) {
      s.yaw += dy * (1 - Math.exp(-VUELVE * dt))
      if (Math.abs(dy) < CUELLO.llega * RAD) s.mover = false
    }
  }
  // Moved inwards by half its size, it faces the head from its middle: from a corner it would look skewed.
  const { esquina = '', mesh, plano } = p
  const c = esquina.endsWith('izq') ? -1 : esquina.endsWith('der') ? 1 : 0
  const r = esquina.startsWith('abajo') ? 1 : esquina.startsWith('arriba') ? -1 : 0
  const dYaw = yaw * RAD + c * Math.atan2((mesh.scale.x * plano.w) / 2, dist)
  const dPitch = pitch * RAD + r * Math.atan2((mesh.scale.y * plano.h) / 2, dist)
  poner(p.pivote, cab.pos, p.seg?.yaw ?? cab.yaw, 0, dYaw, dPitch, dist)
}

function medir(p: Panel, { dist, ancho }: Lugar): void {
  const m = metrosPorPixel(dist)
  const { mesh, plano } = p
  if (p.malla) mesh.scale.setScalar(((ANCHO * m) / plano.w) * (p.escala?.() ?? 1))
  else if (p.tipo === 'cine' && ancho) mesh.scale.set(ancho, (ancho * p.lh) / p.lw, 1)
  else mesh.scale.set(p.lw * m, p.lh * m, 1)
}

/** Size and place of a panel that shows. */
export function colocarPanel(vr: VRPaneles, p: Panel, dt: number): void {
  const lugar = lugarDe(vr, p.tipo)
  const { cab } = vr
  medir(p, lugar)
  if (p.tipo === 'visera') poner(p.pivote, cab.pos, cab.yaw, cab.pitch, 0, 0, lugar.dist)
  else if (p.tipo === 'centro' || p.tipo === 'cine' || !esTipo(p.tipo)) fijarEnSala(vr, p, lugar, dt)
  else seguirCuerpo(vr, p, lugar, dt)
}

/** The world point of a panel's logical pixel. */
export function puntoDe(p: Panel, x: number, y: number, en = new Vector3()): Vector3 {
  p.mesh.updateWorldMatrix(true, false)
  return en
    .set((x / p.lw - 0.5) * p.plano.w, (0.5 - y / p.lh) * p.plano.h, 0)
    .applyMatrix4(p.mesh.matrixWorld)
}

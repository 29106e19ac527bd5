// Only a camera that is moved: who pauses the game, reads the keys and draws is the page's business.
import { type Camera, Euler, PerspectiveCamera, Quaternion, Vector3 } from 'three'
import { limitar } from '../comun/unidades'

const VEL = 3 // m/s
const RAPIDO = 4
const LENTO = 0.25
const PITCH_MAX = 1.55
const FOV_MIN = 15
const FOV_MAX = 110
const FOV = 60
/** What one notch of the wheel does. */
const PASO_ZOOM = 1.1

/** Wishes of the moment, each −1..1: forward, right, up. */
export interface Vuelo {
  f: number
  s: number
  up: number
  rapido?: boolean
  lento?: boolean
}

const aspecto = () => innerWidth / Math.max(1, innerHeight)

export class CamaraLibre {
  readonly camara = new PerspectiveCamera(FOV, aspecto(), 0.03, 3000)
  activa = false
  /** Radians: positive turns left, up. */
  yaw = 0
  pitch = 0
  private readonly frente = new Vector3()
  private readonly giro = new Quaternion()
  private readonly angulos = new Euler(0, 0, 0, 'YXZ')

  constructor() {
    this.camara.name = 'camara_libre'
    this.camara.rotation.order = 'YXZ'
  }

  /** Begins where another camera is, looking the same way. */
  entrar(de: Camera): void {
    const { camara, angulos } = this
    de.getWorldPosition(camara.position)
    angulos.setFromQuaternion(de.getWorldQuaternion(this.giro), 'YXZ')
    this.yaw = angulos.y
    this.pitch = limitar(angulos.x, -PITCH_MAX, PITCH_MAX)
    const fov = de instanceof PerspectiveCamera ? de.fov : FOV
    this.ponerFov(fov)
    this.aplicar()
    this.activa = true
  }

  salir(): void {
    this.activa = false
  }

  /** Turns by radians, positive to the right and down like a mouse. */
  mirar(dx: number, dy: number): void {
    this.yaw -= dx
    this.pitch = limitar(this.pitch - dy, -PITCH_MAX, PITCH_MAX)
  }

  /** By notches of the wheel; positive sees more. */
  zoom(pasos: number): void {
    this.ponerFov(this.camara.fov * PASO_ZOOM ** pasos)
  }

  private ponerFov(fov: number): void {
    this.camara.fov = limitar(fov, FOV_MIN, FOV_MAX)
    this.camara.updateProjectionMatrix()
  }

  /** `dt` in seconds. Nothing is in its way. */
  update(dt: number, { f, s, up, rapido, lento }: Vuelo): void {
    const { camara, frente, yaw } = this
    const a = aspecto()
    if (Math.abs(a - camara.aspect) > 1e-4) {
      camara.aspect = a
      camara.updateProjectionMatrix()
    }
    this.aplicar()
    const v = VEL * (rapido ? RAPIDO : 1) * (lento ? LENTO : 1) * dt
    camara.position.addScaledVector(camara.getWorldDirection(frente), f * v)
    camara.position.x += Math.cos(yaw) * s * v
    camara.position.z -= Math.sin(yaw) * s * v
    camara.position.y += up * v
    camara.updateMatrixWorld()
  }

  aplicar(): void {
    this.camara.rotation.set(this.pitch, this.yaw, 0)
    this.camara.updateMatrixWorld()
  }

  /** Puts another camera in its place. */
  copiarA(otra: PerspectiveCamera): void {
    const { position, quaternion, fov } = this.camara
    otra.position.copy(position)
    otra.quaternion.copy(quaternion)
    otra.fov = fov
    otra.updateProjectionMatrix()
    otra.updateMatrixWorld()
  }
}

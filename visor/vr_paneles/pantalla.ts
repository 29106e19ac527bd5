// The game on one big screen, seen by its own camera, as on a giant television. The screen stands still in the
// player's own space while the character walks.
import {
  Group,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PerspectiveCamera,
  PlaneGeometry,
  type Scene,
  type Texture,
  Vector3,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { normalizarAngulo } from '../comun/unidades'
import { ASPECTO } from '../demo'
import { DISPOSICION, leerCabeza, poner } from './colocar'
import { SIN_FONDO } from './lienzos'
import { COLOR } from './tablas'
import { Telon } from './telon'
import type { Pieza } from './tipos'
import type { VRPaneles } from './vr_paneles'

export interface OpcionesPantalla {
  /** The game's radar, in the upper right corner. */
  radar?: Texture | null
  /** Another picture in the place of this one: under water. */
  agua?(imagen: WebGLRenderTarget): Texture | null
}

/** Pixels across the picture. */
const PIXELES = 1024
const ORDEN = { marco: 3, telon: 4, radar: 5 } as const
/** m on all sides together. */
const MARCO = 0.05
/** Parts of the screen's width. */
const RADAR = { ancho: 0.24, orilla: 0.025 } as const

const RAD = Math.PI / 180
/** How fast the screen comes back before the eyes, and follows a player who walks about his room: e^−k. */
const GIRA = 4
const ACOMPAÑA = 1.5
/** Degrees within which its way back ends. */
const LLEGA = 2
const CUADRO = 1 / 72 // s

const cabeza = new Vector3()
const ancla = new Vector3()

export class PantallaJuego implements Pieza {
  readonly pivote = new Group()
  readonly telon = new Telon(DISPOSICION.pantalla.ancho, PIXELES, ORDEN.telon)
  private readonly radar = new Mesh(new PlaneGeometry(1, 1), new MeshBasicMaterial(SIN_FONDO))
  /** The game's camera, as it stood for the last picture. */
  readonly ojo = new PerspectiveCamera(60, ASPECTO, 0.03, 3000)
  private escena: Scene | null = null
  /** Where it stands: its heading in the world, and the place of the head that it faces, in the player's space. */
  private readonly lugar = { yaw: 0, ancla: new Vector3(), mover: false, valida: false }
  /** Frame in which it was drawn last. */
  en = Number.NEGATIVE_INFINITY

  constructor(private readonly vr: VRPaneles) {
    const { pivote, telon, radar } = this
    const marco = new Mesh(
      new PlaneGeometry(telon.ancho + MARCO, telon.alto + MARCO),
      new MeshBasicMaterial({ ...SIN_FONDO, color: COLOR.marco, transparent: false }),
    )
    marco.renderOrder = ORDEN.marco
    radar.renderOrder = ORDEN.radar
    for (const m of [marco, radar]) m.frustumCulled = false
    pivote.add(marco, telon.malla, radar)
    pivote.visible = radar.visible = false
    vr.escena.add(pivote)
  }

  empezar(): void {
    this.pivote.visible = false
  }
  preparar(solo: boolean): void {
    if (solo) this.pivote.visible = false
  }
  salir(): void {
    this.lugar.valida = false
  }

  /** `cam` stands where the game's camera is. */
  proyectar(R: WebGLRenderer, cam: PerspectiveCamera, escena: Scene, op: OpcionesPantalla): void {
    const { vr, telon } = this
    this.copiar(cam)
    this.escena = escena
    // What hangs on the player's hands and head isn't part of the game's picture.
    const { parent } = cam
    const aparta = parent !== null && parent !== escena && parent.visible
    if (aparta) parent.visible = false
    try {
      const imagen = telon.filmar(R, this.rodar)
      telon.mostrar(op.agua?.(imagen) ?? imagen.texture)
    } finally {
      if (aparta) parent.visible = true
    }
    this.ponerRadar(op.radar ?? null)
    // The character has walked since the panels had their turn.
    leerCabeza(vr)
    this.ubicar(parent)
    this.pivote.visible = true
    this.en = vr.frame
    vr.fondo.dibujar(R, cam, vr)
  }

  /** Moves a point of the game to where the last picture shows it; false where it shows nothing of it. */
  alTelon(p: Vector3): boolean {
    const { ojo, telon, pivote } = this
    p.project(ojo)
    if (Math.abs(p.x) > 1 || Math.abs(p.y) > 1 || p.z > 1) return false
    pivote.localToWorld(p.set((p.x * telon.ancho) / 2, (p.y * telon.alto) / 2, 0))
    return true
  }

  private readonly rodar = (R: WebGLRenderer): void => {
    if (this.escena) R.render(this.escena, this.ojo)
  }

  private copiar(cam: PerspectiveCamera): void {
    const { ojo } = this
    cam.updateWorldMatrix(true, false)
    cam.matrixWorld.decompose(ojo.position, ojo.quaternion, ojo.scale)
    ojo.updateMatrixWorld()
    if (ojo.fov === cam.fov && ojo.near === cam.near && ojo.far === cam.far) return
    ojo.fov = cam.fov
    ojo.near = cam.near
    ojo.far = cam.far
    ojo.updateProjectionMatrix()
  }

  private ponerRadar(tex: Texture | null): void {
    const { radar, telon } = this
    const { width: w = 0, height: h = 0 } = (tex?.image ?? {}) as { width?: number; height?: number }
    radar.visible = w > 0 && h > 0
    if (!radar.visible) return
    if (radar.material.map !== tex) {
      radar.material.map = tex
      radar.material.needsUpdate = true
    }
    const ancho = RADAR.ancho * telon.ancho
    const alto = (ancho * h) / w
    const orilla = RADAR.orilla * telon.ancho
    radar.scale.set(ancho, alto, 1)
    radar.position.set((telon.ancho - ancho) / 2 - orilla, (telon.alto - alto) / 2 - orilla, 0)
  }

  private ubicar(base: Object3D | null): void {
    const { vr, lugar, pivote } = this
    const { cab } = vr
    const { dist, umbral = 0, pitch = 0 } = vr.disp.pantalla
    const dt = vr.dt || CUADRO
    cabeza.copy(cab.pos)
    base?.worldToLocal(cabeza)
    // Who comes back to it finds it before his eyes.
    if (!lugar.valida || vr.frame - this.en > 1) {
      lugar.yaw = cab.yaw
      lugar.ancla.copy(cabeza)
      lugar.mover = false
      lugar.valida = cab.valida
    } else {
      const dy = normalizarAngulo(cab.yaw - lugar.yaw)
      if (Math.abs(dy) > umbral * RAD) lugar.mover = true
      if (lugar.mover) {
        lugar.yaw += dy * (1 - Math.exp(-GIRA * dt))
        if (Math.abs(dy) < LLEGA * RAD) lugar.mover = false
      }
      lugar.ancla.lerp(cabeza, 1 - Math.exp(-ACOMPAÑA * dt))
    }
    ancla.copy(lugar.ancla)
    base?.localToWorld(ancla)
    poner(pivote, ancla, lugar.yaw, pitch * RAD, 0, 0, dist)
  }
}

// The cinema: a scene on a floating screen over black, while the player sits before it.
import { Group, type Texture, type WebGLRenderer, type WebGLRenderTarget } from 'three'
import { ASPECTO, type Demo } from '../demo'
import { CapaCine } from './capa_cine'
import { DISPOSICION, fijarEnSala } from './colocar'
import { Telon } from './telon'
import type { Pieza, Seguimiento } from './tipos'
import type { VRPaneles } from './vr_paneles'

/** Pixels across the picture. */
const PIXELES = 800
const ORDEN = { telon: 5, capa: 6 } as const
/** Frames that the screen outlives its last picture. */
const DURA = 2

/** What a scene's picture looks like under water; nothing where its camera is dry. */
export type AguaCine = (R: WebGLRenderer, imagen: WebGLRenderTarget, demo: Demo) => Texture | null | undefined

export class Cine implements Pieza {
  readonly pivote = new Group()
  seg: Seguimiento | null = null
  private readonly telon = new Telon(DISPOSICION.cine.ancho, PIXELES, ORDEN.telon)
  private readonly capa = new CapaCine(this.telon.malla.geometry, ORDEN.capa)
  /** The last one that was shown. */
  demo: Demo | null = null
  /** Frame in which it was drawn last. */
  private en = Number.NEGATIVE_INFINITY

  constructor(private readonly vr: VRPaneles) {
    this.pivote.visible = false
    this.pivote.add(this.telon.malla, this.capa.malla)
    vr.escena.add(this.pivote)
  }

  colocar(dt: number): void {
    const { vr, pivote } = this
    pivote.visible = vr.frame - this.en <= DURA
    if (pivote.visible) fijarEnSala(vr, this, vr.disp.cine, dt)
    else this.seg = null
  }
  olvidar(): void {
    this.seg = null
  }
  salir(): void {
    this.pivote.visible = false
    this.seg = null
  }

  /** Brings the scene's present picture to the screen. */
  proyectar(R: WebGLRenderer, demo: Demo): void {
    this.demo = demo
    // While it loads, the screen is black.
    this.telon.mostrar(demo.activa && demo.escena && demo.grupo ? this.filmar(R, demo) : null, demo.revelado)
    this.capa.poner(demo)
    this.en = this.vr.frame
    if (!this.pivote.visible) this.colocar(0)
  }

  private filmar(R: WebGLRenderer, demo: Demo): Texture {
    const imagen = this.telon.filmar(R, this.rodar)
    try {
      return this.vr.aguaCine?.(R, imagen, demo) ?? imagen.texture
    } catch {
      // Then it shows dry.
      return imagen.texture
    }
  }

  private readonly rodar = (R: WebGLRenderer): void => {
    const { demo } = this
    demo?._ajustar(ASPECTO)
    demo?._dibujarEscena(R)
    demo?._dibujarFundidos(R)
  }
}

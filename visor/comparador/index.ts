// The same frame twice, as the console lit it and as the enhanced picture shows it: on the screen parted by a curtain
// or side by side, in a headset by turns.
import type { PerspectiveCamera, Scene, WebGLRenderer } from 'three'
import { Vector2 } from 'three'
import { limitar } from '../comun/unidades'
import { Cortina } from './cortina'

export type Lado = 'original' | 'mejorado'
export type ModoComparador = 'cortina' | 'lado'

/** The curtain stays within the picture. */
const BORDE = 0.02

export class Comparador {
  activo = false
  modo: ModoComparador = 'cortina'
  /** Where the picture is parted, as a part of its width. */
  x = 0.5
  /** In a headset: the whole view changes by turns. */
  alterna = false
  alCambiar: ((activo: boolean) => void) | null = null
  alCambiarLado: ((lado: Lado) => void) | null = null
  private lado: Lado = 'original'
  private t = 0
  private capa: Cortina | null = null
  private readonly tam = new Vector2()

  poner(si = !this.activo): boolean {
    if (si === this.activo) return si
    this.activo = si
    if (si)
      this.capa = new Cortina({
        mover: x => this.mover(x),
        corte: () => this.corte,
        cambiarModo: () => this.cambiarModo(),
        salir: () => this.poner(false),
        modo: () => this.modo,
      })
    else {
      this.capa?.quitar()
      this.capa = null
    }
    this.alCambiar?.(si)
    return si
  }

  /** Side by side the halves are equal. */
  private get corte(): number {
    return this.modo === 'lado' ? 0.5 : this.x
  }

  mover(x: number): void {
    this.x = limitar(x, BORDE, 1 - BORDE)
    this.capa?.pintar()
  }

  cambiarModo(): void {
    this.modo = this.modo === 'cortina' ? 'lado' : 'cortina'
    this.capa?.pintar()
  }

  /** `lado` puts materials and settings of one side on the scene, or with null the chosen ones back. */
  dibujar(R: WebGLRenderer, escena: Scene, cam: PerspectiveCamera, lado: (l: Lado | null) => void): void {
    const { x: w, y: h } = R.getSize(this.tam)
    const limpia = R.autoClear
    const aspecto = cam.aspect
    const juntas = this.modo === 'lado'
    const cx = juntas ? Math.floor(w / 2) : Math.round(w * this.x)
    R.autoClear = true
    R.setScissorTest(true)
    if (juntas) {
      cam.aspect = cx / h
      cam.updateProjectionMatrix()
    }
    lado('original')
    if (juntas) R.setViewport(0, 0, cx, h)
    R.setScissor(0, 0, cx, h)
    R.render(escena, cam)
    lado('mejorado')
    if (juntas) R.setViewport(cx, 0, w - cx, h)
    R.setScissor(cx, 0, w - cx, h)
    R.render(escena, cam)
    if (juntas) {
      cam.aspect = aspecto
      cam.updateProjectionMatrix()
    }
    R.setScissorTest(false)
    R.setViewport(0, 0, w, h)
    R.autoClear = limpia
    lado(null)
  }

  /** For a headset, every frame: the side to be drawn now, or null. `cada` in seconds. */
  alternar(dt: number, cada = 2): Lado | null {
    if (!this.alterna) return null
    this.t += dt
    if (this.t >= cada) {
      this.t = 0
      this.lado = this.lado === 'original' ? 'mejorado' : 'original'
      this.alCambiarLado?.(this.lado)
    }
    return this.lado
  }

  ponerAlterna(si = !this.alterna): boolean {
    this.alterna = si
    this.t = 0
    this.lado = 'original'
    if (si) this.alCambiarLado?.('original')
    return si
  }
}

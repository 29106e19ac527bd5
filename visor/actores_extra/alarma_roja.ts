// Alarm light: the whole picture is tinted, from one colour to the other and back.
//
// Options: `-t` ticks of each change, `-s` how it blends (0 half, 1 adds, 2 subtracts), `-c` the two colours.
import { Mesh, MeshBasicMaterial, PlaneGeometry, SRGBColorSpace } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { MODO, marcarPropio, mezclar, ORDEN } from './consola'
import { MSG } from './constantes'
import { lista, num } from './opciones'
import type { ActorExtra } from './tipos'

/** Side of the sheet before the eye, and its distance; m. */
const LADO = 4
/**
 * Sides of 4 m this close fill a view of up to about 173 degrees; nearer than the camera's near
 * plane the sheet would be cut away.
 */
const DELANTE = 0.12

const NEGRO: Punto3 = [0, 0, 0]

export class AlarmaRoja implements ActorExtra {
  readonly objs: Mesh<PlaneGeometry, MeshBasicMaterial>[] = []
  muerto?: boolean
  private readonly dura: number
  private readonly mezcla: number
  private readonly colores: [Punto3, Punto3]
  /** `apaga` ends the change that runs, `cierra` is the last one, into black. */
  private estado: 'abierta' | 'apaga' | 'cierra' | 'quieta' = 'apaga'
  private t = 0
  private de = NEGRO
  private hasta = NEGRO
  private tramo = 1
  private k = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.dura = Math.max(1, num(a, 't', 64))
    this.mezcla = Math.abs(Math.trunc(num(a, 's', 1))) % 3
    const c = lista(a, 'c')
    // Needs three numbers from `i` on, so five give a first colour and the default for the second.
    // For subtracting, colours are inverted: red becomes 0, 255, 255, which takes away all but
    // red.
    const color = (i: number, si: Punto3): Punto3 => {
      const rgb: Punto3 = c.length >= i + 3 ? [c[i], c[i + 1], c[i + 2]] : si
      return this.mezcla === MODO.resta ? [255 - rgb[0], 255 - rgb[1], 255 - rgb[2]] : rgb
    }
    this.colores = [color(0, NEGRO), color(3, [255, 0, 0])]
  }

  iniciar(): void {
    const material = new MeshBasicMaterial({
      color: 0,
      transparent: true,
      opacity: this.mezcla === 0 ? 0.5 : 1,
      ...mezclar(this.mezcla),
      depthTest: false,
      depthWrite: false,
      fog: false,
    })
    material.userData.propio = true
    const m = new Mesh(new PlaneGeometry(LADO, LADO), material)
    marcarPropio(m)
    m.position.z = -DELANTE
    m.renderOrder = ORDEN.pantalla + 1
    m.frustumCulled = false
    m.visible = false
    this.E.din.cam.add(m)
    this.objs.push(m)
  }

  /**
   * Only notes the wish; the change that runs is finished first. With 64 ticks, a close that comes
   * 10 into a change leaves 54 more, then 64 into black.
   */
  mensaje(h: number): void {
    if (h === MSG.ABRE || h === MSG.OPEN) this.estado = 'abierta'
    else if (h === MSG.CIERRA || h === MSG.CLOSE || h === MSG.KILL) this.estado = 'apaga'
  }

  cuadro(): void {
    if (this.estado === 'quieta') return
    const { de, hasta, tramo } = this
    const k = Math.min(1, ++this.t / tramo)
    const [m] = this.objs
    const c = de.map((v, i) => (v + Math.trunc((hasta[i] - v) * k)) / 255)
    m.material.color.setRGB(c[0], c[1], c[2], SRGBColorSpace)
    // Black is hidden, since at half blending it would still darken the picture.
    m.visible = c.some(v => v > 0)
    if (this.t >= tramo) this.seguir()
  }

  /**
   * Runs at the end of each change and sets up the next. After the one into black it already aims
   * at the next colour and then rests, so an opening message starts from black without any
   * preparation.
   */
  private seguir(): void {
    this.t = 0
    this.de = this.hasta
    this.tramo = this.dura
    this.hasta = this.estado === 'apaga' ? NEGRO : this.colores[this.k]
    this.k ^= 1
    if (this.estado === 'cierra') this.estado = 'quieta'
    else if (this.estado === 'apaga') this.estado = 'cierra'
  }
}

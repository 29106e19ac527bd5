// Gas in the air: a ring of colour that pulses round the picture. It is a picture only; what the gas does, the
// script says.
//
// Options: `-c` colour at the inner and at the outer edge, `-s` change a tick (4096 is all of it), `-w` depth and
// `-f` speed of the pulse, `-b` how it blends, `-r` inner radius, `-a` how flat the ring is.
import {
  BufferAttribute,
  BufferGeometry,
  Camera,
  Color,
  DoubleSide,
  Mesh,
  MeshBasicMaterial,
  SRGBColorSpace,
} from 'three'
import {
  type ActorExtra,
  type ActoresExtra,
  lista,
  MODO,
  MSG,
  marcarPropio,
  mezclar,
  num,
  ORDEN,
  rsin,
} from '../actores_extra'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { limitar } from '../comun/unidades'
import { acercar } from './suelo'

/** The ring is drawn on a screen of this size in pixels, this far before the eye in metres. */
const ANCHO = 320
const ALTO = 224
const DELANTE = 0.12
/** Outer radius, beyond every corner. */
const BORDE = 230
const N = 16
const PLENO = 4096

export class EfectoGas implements ActorExtra {
  readonly objs: Mesh<BufferGeometry, MeshBasicMaterial>[] = []
  muerto?: boolean
  private readonly dentro: Punto3
  private readonly fuera: Punto3
  private readonly modo: number
  private vel: number
  private estado: 'no' | 'viene' | 'esta' | 'va' = 'no'
  private escala = 0
  private t = 0
  /** The last message of this tick. */
  private pide: { h: number; vel: number | undefined } | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [r = 0, g = 0, b = 0, r2 = 0, g2 = 0, b2 = 0] = lista(a, 'c')
    this.dentro = [r, g, b]
    this.fuera = [r2, g2, b2]
    this.modo = num(a, 'b', MODO.suma) & 3
    this.vel = num(a, 's', PLENO)
  }

  iniciar(): void {
    const { E, a } = this
    if (!(E.din.cam instanceof Camera)) {
      this.muerto = true
      return
    }
    const material = new MeshBasicMaterial({
      vertexColors: true,
      transparent: true,
      opacity: this.modo === MODO.mitad ? 0.5 : 1,
      ...mezclar(this.modo),
      depthTest: false,
      depthWrite: false,
      fog: false,
      side: DoubleSide,
      // Two passes would bring nothing.
      forceSinglePass: true,
    })
    material.userData.propio = true
    const m = new Mesh(anillo(num(a, 'r', 0), num(a, 'a', 3205) / 4096), material)
    marcarPropio(m)
    m.position.z = -DELANTE
    m.renderOrder = ORDEN.pantalla
    m.frustumCulled = false
    m.visible = false
    E.din.cam.add(m)
    this.objs.push(m)
  }

  mensaje(h: number, v: readonly number[]): void {
    if (h === MSG.ON2 || h === MSG.OFF2) this.pide = { h, vel: v[1] }
  }

  cuadro(): void {
    const { pide, objs } = this
    if (pide) {
      const viene = pide.h === MSG.ON2
      if (viene && this.estado === 'no') this.escala = 0
      this.estado = viene ? 'viene' : 'va'
      this.vel = pide.vel ?? this.vel
      this.pide = null
    }
    if (this.estado === 'viene') {
      this.escala = acercar(this.escala, PLENO, this.vel)
      if (this.escala === PLENO) this.estado = 'esta'
    } else if (this.estado === 'va') {
      this.escala = acercar(this.escala, 0, this.vel)
      if (this.escala === 0) this.estado = 'no'
    }
    const hay = this.estado !== 'no'
    objs[0].visible = hay && !this.E.ctx.termica?.()
    if (hay) this.teñir()
    this.t++
  }

  private teñir(): void {
    const { a, escala, t } = this
    const late = (escala * num(a, 'w', 410)) >> 12
    const k = escala + ((rsin((t * num(a, 'f', 128)) & 0xfff) * late) >> 12)
    const { color } = this.objs[0].geometry.attributes
    for (const [rgb, desde] of [
      [this.dentro, 0],
      [this.fuera, 2],
    ] as const) {
      const c = luz(rgb, k, this.modo === MODO.cuarto ? 0.25 : 1)
      for (let i = 0; i < N; i++) for (let e = 0; e < 2; e++) color.setXYZ(i * 4 + desde + e, c.r, c.g, c.b)
    }
    color.needsUpdate = true
  }

  /** The ring fills the picture, whatever its shape. */
  dibujar(): void {
    const [m] = this.objs
    const { cam } = this.E.din
    if (!m.visible || !(cam instanceof Camera)) return
    const p = cam.projectionMatrix.elements
    m.scale.set((2 * DELANTE) / p[0] / ANCHO, (2 * DELANTE) / p[5] / ALTO, 1)
  }
}

const tono = new Color()
const luz = (rgb: Punto3, k: number, parte: number): Color => {
  const [r, g, b] = rgb.map(c => limitar(((c * k) >> 12) * parte, 0, 255) / 255)
  return tono.setRGB(r, g, b, SRGBColorSpace)
}

function anillo(radio: number, chato: number): BufferGeometry {
  const pos: number[] = []
  const indice: number[] = []
  for (let i = 0; i < N; i++) {
    const [g0, g1] = [i, i + 1].map(k => (k / N) * Math.PI * 2)
    for (const r of [radio, BORDE])
      for (const g of [g0, g1]) pos.push(Math.cos(g) * r, -Math.sin(g) * r * chato, 0)
    const b = i * 4
    indice.push(b, b + 1, b + 2, b + 1, b + 3, b + 2)
  }
  const g = new BufferGeometry()
  g.setAttribute('position', new BufferAttribute(new Float32Array(pos), 3))
  g.setAttribute('color', new BufferAttribute(new Float32Array(pos.length), 3))
  g.setIndex(indice)
  return g
}

// The lights of a lift: the buttons inside, and the call lamp beside its door. The lift's panel works them.
//
// Options, both of the same form: x, y, z in mm, three turns, width, height, one number that nobody needs, how far
// it is raised from the wall, its picture; `-p` for the buttons, `-n` how many they are, `-b` for the lamp, with a
// second picture for when the lift is called.
import { BufferAttribute, Color, SRGBColorSpace } from 'three'
import { hex4 } from '../comun/hash'
import type { Actor } from '../comun/tipos_nivel'
import { limitar } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { type ColorConsola, mallaQuads, materialLampara, PLENO, type Quads, uvRect } from './consola'
import { colocarPanel, materialDePanel, PIEZAS } from './lampara'
import { num, valor } from './opciones'
import type { ActorExtra, InfoLampara } from './tipos'

const BOTONES = 3
const LUZ = { si: [97, 128, 138], no: [32, 32, 32] } as const satisfies Record<string, ColorConsola>
/** A lit button against the others. */
const FUERTE = new Color().setRGB(255 / 128, 255 / 128, 255 / 128, SRGBColorSpace).r

interface Parte {
  malla: Quads
  info: InfoLampara
}

export class LucesPanel implements ActorExtra {
  readonly objs: Quads[] = []
  private botones: Parte | null = null
  private lampara: Parte | null = null
  private readonly fotos: readonly [normal: number, llamado: number]
  private elegido = -1
  /** What the call lamp shows now; null before the first time. */
  private prendida: boolean | null = null
  private foto = -1

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const normal = valor(a.opts.b?.[10])
    this.fotos = [normal, valor(a.opts.b?.[11], normal)]
  }

  async iniciar(): Promise<void> {
    const { E, a } = this
    await E.infoLamp
    if (E.destruido) return
    this.botones = this.construir('p', limitar(Math.trunc(num(a, 'n', BOTONES)), 1, PIEZAS))
    this.lampara = this.construir('b', 1)
    if (this.botones) {
      const { malla, info } = this.botones
      const luces = new Float32Array(malla.n * 12).fill(1)
      malla.geometry.setAttribute('color', new BufferAttribute(luces, 3))
      malla.material.vertexColors = true
      materialLampara(malla.material, info, true, PLENO)
      malla.visible = false
    }
    if (this.lampara) materialLampara(this.lampara.malla.material, this.lampara.info, true, LUZ.no)
  }

  /** One above the other, each with its share of the picture. */
  private construir(letra: string, k: number): Parte | null {
    const { E } = this
    const n = (this.a.opts[letra] ?? []).map(v => valor(v))
    const info = E.lamp.get(hex4(n[10] ?? 0))
    if (n.length < 11 || !info) return null
    const { w, h } = info
    const fila = (i: number) => Math.trunc((h * i) / k)
    const material = materialDePanel(n[9])
    material.map = E.tex(`tex/${hex4(n[10])}`)
    const malla = mallaQuads(k, material, i => uvRect(w, h, 0, fila(i), w - 1, fila(i + 1) - 1))
    const x = Math.trunc(n[6] / 2)
    const s = Math.trunc(Math.trunc(n[7] / k) / 2)
    for (let i = 0; i < k; i++) {
      const y = Math.trunc(n[7] / 2) - s - 2 * s * i
      malla.tender(i, -x, x, y - s, y + s)
    }
    colocarPanel(malla, n)
    this.objs.push(E.agregar(malla))
    return { malla, info }
  }

  /** Shows the buttons, and lights one of them, counted from the top. */
  panel(visible: boolean, sel: number): void {
    if (!this.botones) return
    const { malla } = this.botones
    malla.visible = visible
    if (sel === this.elegido) return
    this.elegido = sel
    const { color } = malla.geometry.attributes
    color.array.fill(1)
    if (sel >= 0 && sel < malla.n) color.array.fill(FUERTE, sel * 12, sel * 12 + 12)
    color.needsUpdate = true
  }

  luz(prendida: boolean, llamado: boolean): void {
    const l = this.lampara
    if (!l) return
    const foto = this.fotos[llamado ? 1 : 0]
    if (foto !== this.foto) {
      const info = this.E.lamp.get(hex4(foto))
      if (info) {
        l.info = info
        l.malla.material.map = this.E.tex(`tex/${hex4(foto)}`)
      }
      this.foto = foto
      this.prendida = null
    }
    if (prendida === this.prendida) return
    this.prendida = prendida
    materialLampara(l.malla.material, l.info, true, prendida ? LUZ.si : LUZ.no)
  }
}

// Names of things, floating above them in the world. They are as large to the eye as on the screen, however far the
// thing is.
import {
  CanvasTexture,
  Group,
  LinearFilter,
  Mesh,
  MeshBasicMaterial,
  NearestFilter,
  PlaneGeometry,
  SRGBColorSpace,
  type Vector3,
} from 'three'
import { metrosPorPixel } from '../colocar'
import { nombrarFallo } from '../fallos'
import { lienzoNuevo, SIN_FONDO } from '../lienzos'
import type { VRPaneles } from '../vr_paneles'

export interface CartelMundo {
  readonly pos: Vector3
  /** Metres above it. */
  readonly h: number
  readonly msg: string
  readonly color: 'texto' | 'num' | 'cero' | 'bala' | 'blanco' | 'rojo' | 'negro' | 'cian'
  /** Logical pixels that it has risen. */
  readonly sube: number
  /** With a line that leads to the thing. */
  readonly cartel: boolean
}
/** Who knows the texts and has the letters. */
export interface FuenteRotulos {
  readonly listo: boolean
  /** It stands on the page now. */
  readonly visible: boolean
  /** A menu of its own is open. */
  readonly abierto: boolean
  /** Small letters; false before they have come. */
  readonly conLetras: boolean
  /** All texts that float over things now. */
  verTextos(ver: (c: CartelMundo) => void): void
  /** `alin` 2: centred. */
  letra(
    x: CanvasRenderingContext2D,
    px: number,
    py: number,
    texto: string,
    color: CartelMundo['color'],
    alin?: number,
  ): void
}

const ORDEN = 40
/** Larger than it is shown, for sharp edges. */
const K = 3
/** Textures that are kept beside a new one. */
const GUARDA = 40
/** Logical pixels. */
const SUBE_MAX = 16
/** m; nearer things would have a name too small for both eyes. */
const CERCA = 0.3

interface Textura {
  tex: CanvasTexture
  /** Logical size, and the pixel that lies on the thing. */
  w: number
  h: number
  ax: number
  ay: number
}

const plano = new PlaneGeometry(1, 1)

const claveDe = ({ msg, color, cartel }: CartelMundo) => `${msg}|${color}|${cartel}`

class Rotulo {
  readonly pivote = new Group()
  private readonly material = new MeshBasicMaterial(SIN_FONDO)
  private readonly malla = new Mesh(plano, this.material)

  constructor() {
    this.malla.renderOrder = ORDEN
    this.malla.frustumCulled = false
    this.pivote.add(this.malla)
  }

  private msg = ''
  private color: CartelMundo['color'] | null = null
  private cartel = false
  private clave = ''

  /** Made anew only when it shows something else. */
  claveDe(c: CartelMundo): string {
    const { msg, color, cartel } = c
    if (msg !== this.msg || color !== this.color || cartel !== this.cartel) {
      this.msg = msg
      this.color = color
      this.cartel = cartel
      this.clave = claveDe(c)
    }
    return this.clave
  }

  poner(
    { pos, h, sube, cartel }: CartelMundo,
    t: Textura,
    { cab: { pos: ojos }, pantalla, pantallaActiva }: VRPaneles,
  ): void {
    const { pivote, malla, material } = this
    pivote.position.copy(pos)
    pivote.position.y += h
    pivote.visible = !pantallaActiva || pantalla.alTelon(pivote.position)
    pivote.lookAt(ojos)
    const px = metrosPorPixel(Math.max(CERCA, pivote.position.distanceTo(ojos)))
    const alza = cartel ? 0 : Math.min(SUBE_MAX, Math.floor(sube))
    malla.scale.set(t.w * px, t.h * px, 1)
    malla.position.set((t.w / 2 - t.ax) * px, (t.ay - t.h / 2 + alza) * px, 0)
    if (material.map !== t.tex) {
      material.map = t.tex
      material.needsUpdate = true
    }
  }
}

function dibujar(f: FuenteRotulos, { msg, color, cartel }: CartelMundo): Textura | null {
  const ancho = Math.max(8, 6 * msg.length + 4)
  const w = cartel ? 22 + ancho + 2 : ancho + 2
  const h = cartel ? 26 : 8
  const c = lienzoNuevo(w * K, h * K).getContext('2d')
  if (!c) return null
  c.scale(K, K)
  c.imageSmoothingEnabled = false
  const ax = cartel ? 0 : Math.floor(ancho / 2)
  try {
    if (cartel) {
      c.fillStyle = '#fff'
      for (let i = 0; i < 16; i++) c.fillRect(i, 25 - i, 1, 1)
      c.fillRect(16, 9, 40, 1)
      f.letra(c, 22, 2, msg, 'negro')
      f.letra(c, 21, 1, msg, 'blanco')
    } else {
      f.letra(c, ax + 1, 2, msg, 'negro', 2)
      f.letra(c, ax, 1, msg, color, 2)
    }
  } catch (e) {
    nombrarFallo('labels', e)
    return null
  }
  const tex = new CanvasTexture(c.canvas)
  tex.colorSpace = SRGBColorSpace
  tex.generateMipmaps = false
  tex.magFilter = NearestFilter
  tex.minFilter = LinearFilter
  return { tex, w, h, ax, ay: cartel ? 25 : 7 }
}

export function ponerRotulos(vr: VRPaneles, f: FuenteRotulos): void {
  const rotulos: Rotulo[] = []
  const texturas = new Map<string, Textura>()
  let n = 0
  let seVen = false

  function texturaDe(c: CartelMundo, r: Rotulo | undefined): Textura | null {
    if (!f.conLetras) return null
    const clave = r?.claveDe(c) ?? claveDe(c)
    const hecha = texturas.get(clave)
    if (hecha) return hecha
    const t = dibujar(f, c)
    if (!t) return null
    if (texturas.size > GUARDA)
      for (const [vieja, { tex }] of texturas) {
        tex.dispose()
        texturas.delete(vieja)
        break
      }
    texturas.set(clave, t)
    return t
  }
  const ver = (c: CartelMundo) => {
    let r = rotulos[n]
    const t = seVen ? texturaDe(c, r) : null
    if (!t) return
    if (!r) {
      r = new Rotulo()
      rotulos.push(r)
      vr.escena.add(r.pivote)
    }
    n++
    r.poner(c, t, vr)
  }
  const esconder = (desde: number) => {
    for (let i = desde; i < rotulos.length; i++) {
      const r = rotulos[i]
      if (r) r.pivote.visible = false
    }
  }

  vr.piezas.push({
    colocar() {
      n = 0
      seVen = !vr.cineActivo && f.listo && f.visible && !f.abierto && !vr.hayMenu
      // Asked for in any case: that is how old ones go.
      f.verTextos(ver)
      for (const otros of vr.carteles) otros(ver)
      esconder(n)
    },
    salir: () => esconder(0),
  })
}

// The moving picture behind the challenge rooms and their menus.
import { Group, NearestFilter, NoColorSpace, type Texture, TextureLoader } from 'three'
import { Ticks } from '../comun/ticks'
import { limitar } from '../comun/unidades'
import { Animacion, TINTE } from './animacion'
import { ALTO, ANCHO, FILAS_EXTRA, Pintor, texeles } from './lienzo'
import { esfera, type Malla, panel, pantalla } from './mallas'
import { nuevosValores } from './material'

export interface OpcionesFondo {
  /** Colour of the strip, 0..3. */
  tipo?: number
  /** Colours of the layer that comes nearer, 0..3; those of `tipo` unless told. */
  tipo2?: number
  /** Row of its texture page in which the right picture starts. */
  vR?: number
  /** Where the data pack lies. */
  base?: string
  /** Shows the strip, and the layer that comes nearer. */
  vrbg?: boolean
  vrbg2?: boolean
}

/** Ticks that one frame may run, and the longest frame that counts; s. */
const MAX_CUADROS = 8
const MAX_DT = 0.5

async function textura(url: string): Promise<Texture<HTMLImageElement>> {
  const t = await new TextureLoader().loadAsync(url)
  t.colorSpace = NoColorSpace
  t.flipY = false
  t.magFilter = t.minFilter = NearestFilter
  t.generateMipmaps = false
  return t
}

function leerTexeles({ image }: Texture<HTMLImageElement>): Uint16Array {
  const cv = document.createElement('canvas')
  cv.width = image.width
  cv.height = image.height
  const g = cv.getContext('2d', { willReadFrequently: true })
  g?.drawImage(image, 0, 0)
  return texeles(g?.getImageData(0, 0, cv.width, cv.height).data ?? new Uint8ClampedArray(0))
}

/** Both pictures as the canvas reads them, and what it was last drawn for. */
interface Lienzo {
  izq: Uint16Array
  der: Uint16Array
  cv: HTMLCanvasElement
  g: CanvasRenderingContext2D | null
  pintor: Pintor
  imagen: ImageData
  cuadro: number
}

export class FondoVR {
  readonly grupo = new Group()
  /** The pictures have come. Rejects when one can't be had: its owner then does without the backdrop. */
  readonly listo: Promise<void>
  private readonly animacion = new Animacion()
  private readonly valores = nuevosValores()
  private readonly ticks = new Ticks(MAX_CUADROS)
  private readonly vR: number
  private readonly vrbg: boolean
  private readonly vrbg2: boolean
  private tipo: number
  private tipo2: number
  private texturas: Texture<HTMLImageElement>[] = []
  private pantalla: Malla | null = null
  private esfera: Malla | null = null
  private panel: Malla | null = null
  private cv: Lienzo | null = null
  private soltado = false

  constructor(op: OpcionesFondo = {}) {
    const { tipo = 1, tipo2 = tipo, vR = FILAS_EXTRA, base = 'assets/', vrbg = true, vrbg2 = true } = op
    this.grupo.name = 'fondo_vr'
    this.tipo = tipo
    this.tipo2 = tipo2
    this.vR = vR
    this.vrbg = vrbg
    this.vrbg2 = vrbg2
    const { uVR, uTira, uCapa } = this.valores
    uVR.value = vR
    uTira.value = vrbg
    uCapa.value = vrbg2
    this.mostrar()
    this.listo = this.cargar(base)
    // Nobody need wait for it.
    this.listo.catch(() => {})
  }

  private async cargar(base: string): Promise<void> {
    const pedidas = ['l', 'r'].map(lado => textura(`${base}vr/comun/fondo_${lado}.png`))
    const fin = await Promise.allSettled(pedidas)
    const llegadas = fin.flatMap(r => (r.status === 'fulfilled' ? [r.value] : []))
    if (this.soltado || llegadas.length < pedidas.length) {
      for (const t of llegadas) t.dispose()
      await Promise.all(pedidas)
      return
    }
    this.texturas = llegadas
    const { valores } = this
    valores.uIzq.value = llegadas[0]
    valores.uDer.value = llegadas[1]
    this.pantalla = pantalla(valores)
    this.esfera = esfera(valores)
    this.esfera.visible = false
    this.grupo.add(this.pantalla, this.esfera)
  }

  /** One tick of 1/30 s. */
  cuadro(): void {
    this.animacion.cuadro(this.tipo2)
    this.mostrar()
  }

  /** For owners that run with the display; `casco`: a headset shows it. */
  actualizar(dt: number, { casco = false }: { casco?: boolean } = {}): void {
    const n = this.ticks.pasar(limitar(dt, 0, MAX_DT))
    for (let i = 0; i < n; i++) this.cuadro()
    if (n === MAX_CUADROS) this.ticks.reiniciar()
    this.modoCasco(casco)
  }

  modoCasco(si: boolean): void {
    if (!this.pantalla || !this.esfera) return
    this.pantalla.visible = !si
    this.esfera.visible = si
  }

  reiniciar(): void {
    this.animacion.reiniciar()
    this.ticks.reiniciar()
    if (this.cv) this.cv.cuadro = -1
    this.mostrar()
  }

  private mostrar(): void {
    const { animacion: a, valores: v } = this
    v.uX.value.fromArray(a.x)
    v.uCual.value.fromArray(a.cual)
    v.uColor.value.fromArray(a.color)
    v.uPaso.value = a.paso
    v.uTinte.value.fromArray(this.tinte)
  }

  private get tinte() {
    return TINTE[this.tipo & 3]
  }

  set tipos({ tipo = this.tipo, tipo2 = this.tipo2 }: { tipo?: number; tipo2?: number }) {
    this.tipo = tipo
    this.tipo2 = tipo2
  }

  /** Factor on what the graphics processor draws. */
  set brillo(v: number) {
    this.valores.uBrillo.value = v
  }

  /** The plane behind the headset's menu panel, always the same; null until the pictures have come. */
  mallaPanel(): Malla | null {
    if (!this.texturas.length) return null
    this.panel ??= panel(this.valores)
    return this.panel
  }

  /**
   * The backdrop for 2D menus, 224 rows high, with the frame's centre in its middle column. Drawn once a tick; null until
   * the pictures have come.
   */
  lienzo(ancho = ANCHO): HTMLCanvasElement | null {
    const [izq, der] = this.texturas
    if (!izq || !der) return null
    const w = Math.max(ANCHO, Math.round(ancho))
    if (this.cv?.pintor.ancho !== w) {
      this.cv = this.nuevoLienzo(w, this.cv?.izq ?? leerTexeles(izq), this.cv?.der ?? leerTexeles(der))
    }
    const { cv, animacion: a, tinte, vR, vrbg, vrbg2 } = this
    if (cv.cuadro !== a.cuadros) {
      cv.cuadro = a.cuadros
      cv.pintor.pintar(a, { tinte, vR, vrbg, vrbg2 })
      cv.g?.putImageData(cv.imagen, 0, 0)
    }
    return cv.cv
  }

  private nuevoLienzo(w: number, izq: Uint16Array, der: Uint16Array): Lienzo {
    const cv = this.cv?.cv ?? document.createElement('canvas')
    cv.width = w
    cv.height = ALTO
    const pintor = new Pintor(w, izq, der)
    const imagen = new ImageData(new Uint8ClampedArray(pintor.pixeles.buffer), w, ALTO)
    return { izq, der, cv, g: cv.getContext('2d'), pintor, imagen, cuadro: -1 }
  }

  dispose(): void {
    this.soltado = true
    this.grupo.removeFromParent()
    for (const m of [this.pantalla, this.esfera, this.panel]) {
      m?.removeFromParent()
      m?.geometry.dispose()
      m?.material.dispose()
    }
    for (const t of this.texturas) t.dispose()
    this.texturas = []
    this.pantalla = this.esfera = this.panel = this.cv = null
  }
}

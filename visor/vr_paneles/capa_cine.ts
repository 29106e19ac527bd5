// What lies over a scene on the cinema screen: binoculars, captions, bars and subtitles, in pixels of the console's
// frame, each drawn at twice its size.
import {
  CanvasTexture,
  LinearFilter,
  Mesh,
  MeshBasicMaterial,
  type PlaneGeometry,
  SRGBColorSpace,
} from 'three'
import type { Demo } from '../demo'
import { lienzoNuevo, SIN_FONDO } from './lienzos'
import { escribirRenglones, vecesQueCabe } from './renglones'

const K = 2
const W = 320 * K
const H = 224 * K
const BARRAS = { arriba: 24 * K, abajo: 40 * K } as const
/** Room for a line in the pack's own letters, and what stays free below it. */
const DICHO = { w: 632, h: 76, pie: 4 } as const
const LETRA = { letra: 19, entre: 21, borde: 3, x: W / 2, base: 'alphabetic' } as const
const PIE = 10

const LUGAR = { x: 0, y: 0, kx: K, ky: K } as const

export class CapaCine {
  readonly malla: Mesh<PlaneGeometry, MeshBasicMaterial>
  private tex: CanvasTexture | null = null
  private mira: CanvasRenderingContext2D | null = null
  private firma: string | null = null

  constructor(forma: PlaneGeometry, orden: number) {
    this.malla = new Mesh(forma, new MeshBasicMaterial(SIN_FONDO))
    this.malla.renderOrder = orden
    this.malla.frustumCulled = false
  }

  /** Draws anew what has changed. */
  poner(demo: Demo): void {
    const { material } = this.malla
    const { _salida: salida } = demo
    // A cut darkens it with the picture.
    material.opacity = salida ? Math.max(0, 1 - salida.t / salida.dur) : 1
    const { barras, subtitulo, miraHud } = demo
    const firma =
      demo.activa && demo.escena
        ? `${barras} ${subtitulo.version} ${miraHud?.firma ?? ''} ${demo._firmaTelops()}`
        : ''
    if (firma === this.firma) return
    this.firma = firma
    if (!this.tex) {
      this.tex = new CanvasTexture(lienzoNuevo(W, H))
      this.tex.colorSpace = SRGBColorSpace
      this.tex.generateMipmaps = false
      this.tex.minFilter = LinearFilter
      material.map = this.tex
      material.needsUpdate = true
    }
    const c = this.tex.image.getContext('2d')
    if (!c) return
    c.clearRect(0, 0, W, H)
    if (firma) this.pintar(c, demo)
    this.tex.needsUpdate = true
  }

  private pintar(c: CanvasRenderingContext2D, demo: Demo): void {
    this.pintarMira(c, demo)
    demo._pintarTelops(c, LUGAR)
    if (demo.barras) {
      c.fillStyle = '#000'
      c.fillRect(0, 0, W, BARRAS.arriba)
      c.fillRect(0, H - BARRAS.abajo, W, BARRAS.abajo)
    }
    const { lienzo, texto } = demo.subtitulo
    if (lienzo) {
      const k = vecesQueCabe(lienzo, DICHO.w, DICHO.h)
      const w = lienzo.width * k
      const h = lienzo.height * k
      c.imageSmoothingEnabled = false
      c.drawImage(lienzo, Math.round((W - w) / 2), H - DICHO.pie - h, w, h)
    } else if (texto) {
      const filas = texto.split('\n')
      escribirRenglones(c, filas, { ...LETRA, y: H - PIE - (filas.length - 1) * LETRA.entre })
    }
  }

  /** Its lines are one pixel wide: they are drawn at their own size first. */
  private pintarMira(c: CanvasRenderingContext2D, { miraHud }: Demo): void {
    if (!miraHud) return
    this.mira ??= lienzoNuevo(W / K, H / K).getContext('2d')
    const { mira } = this
    if (!mira) return
    mira.clearRect(0, 0, W / K, H / K)
    miraHud.pintar(mira, 0, 0, W / K, H / K)
    c.imageSmoothingEnabled = false
    c.drawImage(mira.canvas, 0, 0, W, H)
  }
}

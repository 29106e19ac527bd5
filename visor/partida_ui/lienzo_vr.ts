// The same menus on a canvas, for a panel in the headset. It notes where everything stands, for the rays.
import type { Pie } from './capa'
import type { Menu } from './menu'
import { COLOR, leida, limpiar, PARPADEO } from './textos'

/** Logical size, and how much larger it is drawn. */
const W = 320
const H = 240
const K = 2
/** Column of the rows. */
const ANCHO = 236
/**
 * Centres the rows: (320 - 236) / 2 = 42 on either side.
 */
const X0 = 42
const MEDIO = W / 2

/**
 * A touchable box in logical pixels, before the enlargement by K.
 */
interface Zona {
  x: number
  y: number
  w: number
  h: number
  /** Item of the menu, or an answer. */
  que: number | boolean
}

const GRANDE = '9px QVR8'
const CHICA = '8px QVR'

/** The blinking help line shows now. */
export const seVe = (ahora = performance.now()): boolean => ahora % PARPADEO.ciclo < PARPADEO.visible

export class LienzoVR {
  /**
   * Made on first use by the getter, so an instance can be built without touching the document.
   */
  private cv: HTMLCanvasElement | null = null
  private zonas: Zona[] = []

  get lienzo(): HTMLCanvasElement {
    if (!this.cv) {
      this.cv = document.createElement('canvas')
      this.cv.width = W * K
      this.cv.height = H * K
    }
    return this.cv
  }

  /**
   * Expects logical coordinates, 0 to 320 and 0 to 240, not canvas pixels. Row 0 and the answer NO
   * (false) are valid hits, so compare the result with null instead of testing its truth. Right
   * and lower edges don't count, and the gaps between boxes give null.
   */
  en(x: number, y: number): number | boolean | null {
    return this.zonas.find(z => x >= z.x && x < z.x + z.w && y >= z.y && y < z.y + z.h)?.que ?? null
  }

  dibujar(m: Menu | null, pie: Pie): void {
    const c = this.lienzo.getContext('2d')
    if (!c) return
    // Emptied before the early return below, so without a menu nothing can be hit.
    this.zonas = []
    // Replaces the transform instead of multiplying it, so repeated drawing doesn't pile up the
    // scale.
    c.setTransform(K, 0, 0, K, 0, 0)
    c.imageSmoothingEnabled = false
    c.clearRect(0, 0, W, H)
    c.fillStyle = COLOR.fondo
    c.fillRect(0, 0, W, H)
    c.strokeStyle = COLOR.borde
    c.strokeRect(0.5, 0.5, W - 1, H - 1)
    if (!m) return

    const { filas, titulo, subtitulo = '', centradas } = m.datos
    // One row with details makes all rows taller, which keeps the spacing even.
    const alto = filas.some(f => f.detalle?.length) ? 26 : 18
    const conBotones = m.botones.length > 0 || pie.pregunta !== null
    // Must agree with the steps of y below. Three plain rows with buttons: 31 + 54 + 6 + 20 + 14 =
    // 125, so y starts at 58; a menu too tall for the canvas starts at 6.
    const total =
      12 + 5 + 9 + 5 + filas.length * alto + (filas.length - 1) * 3 + (conBotones ? 20 : 0) + 5 + 9
    let y = Math.max(6, Math.round((H - total) / 2))

    const escribir = (
      t: string,
      x: number,
      y: number,
      font: string,
      color: string,
      alin: CanvasTextAlign,
    ) => {
      c.font = font
      c.fillStyle = color
      c.textAlign = alin
      c.textBaseline = 'top'
      c.fillText(limpiar(t), x, y)
    }
    // Paints a box and notes its zone in one go, so what is seen and what is hit stay the same.
    const caja = (x: number, y: number, w: number, h: number, elegida: boolean, que: Zona['que']) => {
      c.fillStyle = elegida ? COLOR.elegida : COLOR.caja
      c.fillRect(x, y, w, h)
      c.strokeStyle = '#000'
      c.strokeRect(x + 0.5, y + 0.5, w - 1, h - 1)
      c.strokeStyle = elegida ? COLOR.brillo : COLOR.borde
      c.strokeRect(x + 1.5, y + 1.5, w - 3, h - 3)
      this.zonas.push({ x, y, w, h, que })
    }

    escribir(leida(titulo), MEDIO, y, '10px QVR8', COLOR.brillo, 'center')
    y += 17
    if (m.lienzoSub) c.drawImage(m.lienzoSub, Math.round(MEDIO - m.lienzoSub.width / 2), y - 3)
    else escribir(subtitulo, MEDIO, y, CHICA, COLOR.tenue, 'center')
    y += 14

    filas.forEach((f, i) => {
      const elegida = i === m.sel
      caja(X0, y, ANCHO, alto, elegida, i)
      if (f.num) escribir(f.num, X0 + 12, y + 5, GRANDE, elegida ? COLOR.brillo : COLOR.numero, 'center')
      const x = centradas ? MEDIO : X0 + (f.num ? 26 : 6)
      const color = elegida ? COLOR.brillo : f.vacia ? COLOR.tenue : COLOR.nombre
      if (f.lienzo) c.drawImage(f.lienzo, centradas ? Math.round(x - f.lienzo.width / 2) : x, y + 2)
      else escribir(f.texto, x, y + 5, GRANDE, color, centradas ? 'center' : 'left')
      if (f.marca) escribir(f.marca, X0 + ANCHO - 6, y + 5, CHICA, COLOR.tenue, 'right')
      // measureText uses the current font, and the name may have left the larger one set.
      c.font = CHICA
      // Each width includes a gap of 8. In a centred menu, details of 190 in all start at 278 -
      // 190 = 88 instead of 110.
      const anchos = f.detalle?.map(d => Math.ceil(c.measureText(limpiar(d)).width) + 8) ?? []
      // A long name of a place begins further to the left.
      let dx = centradas ? Math.min(110, X0 + ANCHO - anchos.reduce((a, b) => a + b, 0)) : x
      f.detalle?.forEach((d, k) => {
        escribir(d, dx, y + 15, CHICA, elegida ? COLOR.brillo : COLOR.cuerpo, 'left')
        dx += anchos[k] ?? 0
      })
      y += alto + 3
    })

    y += 2
    if (conBotones) {
      const { pregunta } = pie
      // Buttons count on after the rows, as m.sel does. While a question is asked its answers take
      // their place, with booleans as zones; the rows keep theirs.
      const cajas =
        pregunta === null
          ? m.botones.map((t, i) => {
              const que = i + filas.length
              return { t: leida(t), que, elegida: m.sel === que }
            })
          : [true, false].map(si => ({ t: si ? 'YES' : 'NO', que: si, elegida: si === pregunta }))
      // Two boxes get (236 - 3) / 2 = 116.5 each.
      const w = (ANCHO - 3 * (cajas.length - 1)) / cajas.length
      cajas.forEach(({ t, que, elegida }, i) => {
        const x = X0 + i * (w + 3)
        caja(x, y, w, 15, elegida, que)
        escribir(t, x + w / 2, y + 4, CHICA, elegida ? COLOR.brillo : COLOR.cuerpo, 'center')
      })
      y += 20
    }
    // The blink is decided at the moment of drawing, so it shows only if the menu is drawn again
    // and again.
    if (pie.fija || seVe())
      escribir(pie.ayuda, MEDIO, y, CHICA, pie.fija ? COLOR.brillo : COLOR.numero, 'center')
  }
}

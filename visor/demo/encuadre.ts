// How a scene's picture lies on the screen. The frame has 224 rows; cinema bars cover the top 24 and the bottom 40
// of them; row 112 lies on the camera's axis.
import { limitar } from '../comun/unidades'
import type { Demo } from './demo'
import type { Caja, Ventana } from './tipos'

/**
 * Half the height of the 224 rows of a frame, in units of the projection: the console squeezes its picture by
 * 58/64 from above.
 */
export const ALTO_PROY = (112 * 64) / 58
/** Width to height of the 320×224 frame as it is meant to be seen. */
export const ASPECTO = 160 / ALTO_PROY

/** Pixels of the frame. */
export const COLUMNAS = 320
export const FILAS = 224
const EJE = FILAS / 2
/** Rows between the bars, their first one and their middle. */
export const LIBRE = { desde: 24, filas: 160, medio: 104 } as const
/** Width of the frame, counted in rows. */
const ANCHO = FILAS * ASPECTO

const GRADOS = 180 / Math.PI

/** The rectangle that the picture takes of a canvas. */
export function cajaDe(modo: Demo['modo'], W: number, H: number, en?: Caja | null): Caja {
  const c = en ?? { x: 0, y: 0, w: 0, h: 0 }
  const alto = Math.min(H, W / ASPECTO)
  const entera = modo !== 'juego'
  c.w = entera ? W : Math.round(Math.min(W, alto * ASPECTO))
  c.h = entera ? H : Math.round(alto)
  c.x = Math.round((W - c.w) / 2)
  c.y = Math.round((H - c.h) / 2)
  return c
}

/** What a cinema screen of this shape shows: wide ones more at the sides, tall ones more above and below. */
export function ventanaCine(asp: number): Ventana & { wW: number } {
  if (asp >= ANCHO / LIBRE.filas) return { yT: LIBRE.desde, hW: LIBRE.filas, wW: asp * LIBRE.filas }
  const hW = ANCHO / asp
  return { yT: LIBRE.medio - hW / 2, hW, wW: ANCHO }
}

/** Half the height of what the camera sees at a distance of 1, for rows counted from its axis. */
const angulo = (fov: number, filas: number) =>
  2 * Math.atan(Math.tan(fov / GRADOS / 2) * (filas / EJE)) * GRADOS

/** Rebuilds the camera's projection; its `fov` stays the one that the frame asked for. */
export function encuadrar(demo: Demo): void {
  const { camara, modo } = demo
  const { fov } = camara
  const asp = demo._aspecto
  if (modo === 'cine') {
    const { yT, hW, wW } = ventanaCine(asp)
    demo._ventana = { yT, hW }
    // A frame high enough to hold the window, with the axis in its middle; the screen shows a band of it.
    const alto = 2 * Math.max(EJE, EJE - yT, yT + hW - EJE)
    camara.fov = limitar(angulo(fov, alto / 2), 1, 179)
    camara.setViewOffset(wW, alto, 0, alto / 2 - EJE + yT, wW, hW)
  } else {
    camara.clearViewOffset()
    camara.aspect = asp
    if (modo === 'llenar' && asp < ASPECTO) camara.fov = angulo(fov, (EJE * ASPECTO) / asp)
    camara.updateProjectionMatrix()
  }
  camara.fov = fov
}

/** The projection for a picture of this shape; worked out anew only when something has changed. */
export function ajustar(demo: Demo, asp: number): void {
  if (Math.abs(asp - demo._aspecto) < 1e-4 && demo._modoPuesto === demo.modo) return
  demo._aspecto = asp
  demo._modoPuesto = demo.modo
  encuadrar(demo)
}

// Keeps the frame rate by giving up, first, other characters' shadows, then resolution; and takes both
// back when there is room.
import { Vector2 } from 'three'
import { limitar } from '../comun/unidades'
import { cam, enVR, R, TACTIL } from './escena_base'

/** Parts of the display's own resolution. */
const ESCALAS = [1, 0.85, 0.7, 0.55]
const VENTANA = 2.5 // s
const OTROS_MAX = TACTIL ? 1 : 3

export const RES = {
  /** Step in `ESCALAS`. */
  paso: 0,
  /** Characters besides the player that cast a real shadow. */
  otrosSombra: OTROS_MAX,
  /** Scenes run: they have the display's own. */
  plena: false,
}
const tam = new Vector2()
let tiempo = 0
let cuadros = 0
/** Windows in a row that ran near the headset's full rate. */
let holgados = 0

export const escala = () => (RES.plena ? 1 : ESCALAS[RES.paso]) * Math.min(devicePixelRatio, 2)

export function ajustarTamaño(): void {
  if (enVR()) return
  R.setPixelRatio(escala())
  // Each call makes the picture's memory anew, though nothing has changed.
  const { x, y } = R.getSize(tam)
  if (x !== innerWidth || y !== innerHeight) R.setSize(innerWidth, innerHeight, false)
  cam.aspect = innerWidth / Math.max(1, innerHeight)
  cam.updateProjectionMatrix()
}

export function adaptarResolucion(dtReal: number): void {
  // A hidden page or a stall says nothing about the machine.
  if (dtReal > 0.5) return
  tiempo += dtReal
  cuadros++
  if (tiempo < VENTANA) return
  const fps = cuadros / tiempo
  tiempo = 0
  cuadros = 0
  if (enVR()) {
    const meta = R.xr.getSession()?.frameRate ?? 72
    holgados = fps > meta * 0.97 ? holgados + 1 : 0
    if (fps < meta * 0.9) RES.otrosSombra = Math.max(0, RES.otrosSombra - 1)
    else if (holgados >= 2) RES.otrosSombra = Math.min(OTROS_MAX, RES.otrosSombra + 1)
    return
  }
  const antes = RES.paso
  if (fps < 28) {
    if (RES.otrosSombra > 0) RES.otrosSombra--
    else RES.paso++
  } else if (fps > 55) {
    if (RES.paso > 0) RES.paso--
    else RES.otrosSombra = Math.min(OTROS_MAX, RES.otrosSombra + 1)
  }
  RES.paso = limitar(RES.paso, 0, ESCALAS.length - 1)
  if (RES.paso !== antes) ajustarTamaño()
}

// The briefing in its box: it opens from a line, types itself, and closes on any button.
import { Vector3 } from 'three'
import { MM } from '../comun/unidades'
import { modular } from '../pantallas_vr'
import { dibujarVentana as dibujarTraducida, ventana as traducida, type VentanaTraducida } from '../vr_textos'
import type { Cendral } from './cendral'
import { ALTO, SE, W } from './constantes'
import type { Ventana } from './reglas'
import type { Marco } from './tipos'

export const VENTANA = {
  espera: 0,
  linea: 1,
  crece: 2,
  escribe: 3,
  encoge: 4,
  cierra: 5,
  nada: 6,
} as const

export interface VentanaAbierta {
  /** See `VENTANA`. */
  st: number
  step: number
  /** Letters typed. */
  n: number
  lineas: readonly string[]
  /** Letters of all lines, one after the other. */
  letras: string
  ancho: number
  alto: number
  x: number
  y: number
  /** In the player's language. */
  idioma: VentanaTraducida | null
}

/** Ticks of each state but the typing, and how it goes on. */
const PASOS: Readonly<Record<number, { t: number; luego: number } | undefined>> = {
  [VENTANA.linea]: { t: 5, luego: VENTANA.crece },
  [VENTANA.crece]: { t: 5, luego: VENTANA.escribe },
  [VENTANA.encoge]: { t: 5, luego: VENTANA.cierra },
  [VENTANA.cierra]: { t: 5, luego: VENTANA.nada },
}
const QUEDA = 3
/** Letters a tick, and how loud a letter is. */
const LETRAS = 2
const TECLEO = 32
const RENGLON = 18

export function armarVentana(c: Cendral, v: Ventana): void {
  const idioma = traducida(v)
  const { lineas, ancho, alto } = idioma ?? v
  c.win = {
    st: VENTANA.linea,
    step: 0,
    n: 0,
    lineas,
    letras: lineas.join(''),
    ancho,
    alto,
    x: (W - ancho) >> 1,
    y: (ALTO - alto) >> 1,
    idioma,
  }
}

function escribir(c: Cendral, w: VentanaAbierta): void {
  const total = w.letras.length
  const antes = w.n
  w.n = Math.min(total, w.n + LETRAS)
  const ultima = w.letras[w.n - 1]
  if (w.n > antes && ultima !== undefined && ultima !== ' ') c.sonar(SE.ESCRIBE, TECLEO)
  if (w.n === total) w.st = VENTANA.espera
}

export function cuadroVentana(c: Cendral): void {
  const w = c.win
  if (!w) return
  const paso = PASOS[w.st]
  if (paso) {
    if (++w.step >= paso.t) {
      w.st = paso.luego
      w.step = 0
    }
  } else if (w.st === VENTANA.escribe) escribir(c, w)
  else if (w.st === VENTANA.nada && ++w.step >= QUEDA) c.win = null
  if (c.win && w.st >= VENTANA.encoge && c.estado === 'ventana') {
    if (c.ventanaTr) c.cerrarVentanaTrampa()
    else c.empezarIntro()
  }
}

/** Also while it is opening or typing: it goes back the way it came. */
export function cerrarVentana(c: Cendral): void {
  const w = c.win
  if (!w || w.st >= VENTANA.encoge) return
  if (w.st === VENTANA.linea || w.st === VENTANA.crece) {
    w.st = w.st === VENTANA.linea ? VENTANA.cierra : VENTANA.encoge
    w.step = 4 - w.step
  } else {
    w.st = VENTANA.encoge
    w.step = 0
  }
  c.sonar(SE.ELEGIR)
}

/** A second one, which the room's script opens during play. */
export function abrirVentanaTrampa(c: Cendral): void {
  const v = c.vr?.ventanaTrampa
  if (c.estado !== 'juego' || !v) return
  c.armarVentana(v)
  c.ventanaTr = { proc: v.proc }
  c.sonar(SE.ELEGIR)
  c.estado = 'ventana'
}

export function cerrarVentanaTrampa(c: Cendral): void {
  const proc = c.ventanaTr?.proc
  c.ventanaTr = null
  c.estado = 'juego'
  if (proc !== undefined) c.guion?.correr(Number.parseInt(proc, 16))
}

/** Width and height of the box as it stands; null for none. */
function caja({ st, step, ancho, alto }: VentanaAbierta): [w: number, h: number] | null {
  if (st === VENTANA.linea) return [(ancho * step) / 5, 1]
  if (st === VENTANA.crece) return [ancho, (alto * step) / 4]
  if (st === VENTANA.encoge) return [ancho, (alto * (4 - step)) / 4]
  if (st === VENTANA.cierra) return [(ancho * (4 - step)) / 4, 1]
  return st === VENTANA.nada ? null : [ancho, alto]
}

export function dibujarVentana(c: Cendral, x: CanvasRenderingContext2D): void {
  const w = c.win
  const r = w && caja(w)
  if (!r || r[0] <= 0) return
  const [ancho, alto] = r
  const X = Math.round(w.x + (w.ancho - ancho) / 2)
  const Y = Math.round(w.y + (w.alto - alto) / 2)
  x.fillStyle = 'rgb(0 0 0 / .5)'
  x.fillRect(X, Y, ancho, alto)
  x.strokeStyle = 'rgb(64 64 64)'
  x.lineWidth = 1
  x.strokeRect(X, Y, Math.round(ancho), Math.round(alto))
  if (w.st !== VENTANA.espera && w.st !== VENTANA.escribe) return
  // A bright floor shines through the box.
  const pixel = c.marco().sx
  x.shadowColor = '#000'
  x.shadowOffsetX = x.shadowOffsetY = pixel
  x.shadowBlur = 2 * pixel
  escrito(c, x, w)
  x.shadowColor = 'transparent'
}

function escrito(c: Cendral, x: CanvasRenderingContext2D, w: VentanaAbierta): void {
  let quedan = w.st === VENTANA.escribe ? w.n : w.letras.length
  if (w.idioma) {
    dibujarTraducida(x, w.idioma, w.x, w.y, quedan)
    return
  }
  for (const [i, l] of w.lineas.entries()) {
    if (quedan <= 0) break
    c.texto(x, l.slice(0, quedan), w.x + 16, w.y + 12 + RENGLON * i)
    quedan -= l.length
  }
}

const punto = new Vector3()

/** What of the player's arrival isn't in the world: glints in the lens, and the white that washes over it. */
export function dibujarMaterializacion(c: Cendral, xs: CanvasRenderingContext2D, M: Marco): void {
  const { materia } = c
  if (!materia) return
  const destellos = materia.lente(p => {
    punto.set(p.x, p.y, p.z).multiplyScalar(MM).project(c.ctx.camara)
    return punto.z > 1
      ? null
      : { x: W / 2 + punto.x * (W / 2 + M.margenX), y: ALTO / 2 - punto.y * (ALTO / 2 + M.margenY) }
  })
  for (const { x, y, lado, k } of destellos) {
    const lente = modular(c.imgLente, [k, k, k], true)
    if (lente) xs.drawImage(lente, x - lado / 2, y - lado / 2, lado, lado)
  }
  const b = materia.blanco
  if (b <= 0) return
  xs.fillStyle = `rgb(255 255 255 / ${b / 255})`
  xs.fillRect(-M.margenX, -M.margenY, W + 2 * M.margenX, ALTO + 2 * M.margenY)
}

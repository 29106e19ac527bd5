// The mode's 2D picture, whole, once in every frame. Everything counts in pixels of a 320×224 frame.
import { FPS } from '../comun/unidades'
import { type ArmaHud, CAJA_HUD, disposicionHud } from '../hud'
import { ALINEA, CLEAR, type DatosHud, GRIS as GRIS_FUENTE, LUGAR_CLEAR } from '../pantallas_vr'
import type { Cendral } from './cendral'
import { ALTO, W } from './constantes'
import { ajustar } from './lienzos'
import type { EstadoSalas, Marco } from './tipos'

type X = CanvasRenderingContext2D

const ceros = (n: number, cifras: number) => String(n).padStart(cifras, '0')

const LETRA = 'QVR, Consolas, monospace'
const GRIS = '206,206,206'

export type Texto = [
  x: X,
  s: string,
  X: number,
  Y: number,
  /** "r,g,b" */
  color?: string,
  alin?: CanvasTextAlign,
  tam?: number,
]

/**
 * Y is the top edge of the letters, not their baseline. Font, alignment and colour stay set on the
 * context afterwards, so later drawing mustn't count on older values.
 */
export function texto(...[x, s, X, Y, color = GRIS, alin = 'left', tam = 8]: Texto): void {
  x.font = `${tam}px ${LETRA}`
  x.textBaseline = 'top'
  x.textAlign = alin
  x.fillStyle = `rgb(${color})`
  x.fillText(s, X, Y)
}

/** States in which the mode takes clicks. */
const TOCA: { readonly [E in EstadoSalas]?: (c: Cendral) => boolean } = {
  menu: () => true,
  ventana: () => true,
  pausa: () => true,
  clear: c => c.clearInput,
  derrota: c => c.over?.eligiendo ?? false,
}

/** The whole window, in pixels of the frame. */
function llenar(x: X, { margenX, margenY }: Marco, color: string): void {
  x.fillStyle = color
  // The origin is the frame's corner, so the margins lie at negative coordinates: with margenX 53
  // the fill starts at -53 and is W + 106 wide.
  x.fillRect(-margenX, -margenY, W + 2 * margenX, ALTO + 2 * margenY)
}

function preparar(cv: HTMLCanvasElement, x: X, M: Marco): void {
  // The size comes first, because a canvas whose size is set loses its context's settings.
  // Clearing needs the identity transform to reach the whole bitmap in its own pixels; after that
  // the frame's scale and origin are put in place for the drawing that follows.
  ajustar(cv)
  x.setTransform(1, 0, 0, 1, 0, 0)
  x.clearRect(0, 0, cv.width, cv.height)
  x.imageSmoothingEnabled = false
  x.setTransform(M.sx, 0, 0, M.sy, M.ox, M.oy)
}

export function dibujar(c: Cendral): void {
  const M = c.marco()
  preparar(c.cvSuma, c.gs, M)
  preparar(c.cv, c.g, M)
  // A state without an entry in TOCA yields undefined and so 'none', which lets clicks fall
  // through to what lies below. The style is written just when it changes, as this runs every
  // frame.
  const toca = TOCA[c.estado]?.(c) ? 'auto' : 'none'
  if (c.cv.style.pointerEvents !== toca) c.cv.style.pointerEvents = toca
  // Nothing of the mode lies over the game.
  const fuera = c.estado === 'off'
  if (c.cv.hidden !== fuera) c.cv.hidden = c.cvSuma.hidden = fuera
  if (fuera) return
  if (c.estado === 'menu') dibujarMenu(c, c.g, M)
  else if (c.estado === 'cargando') llenar(c.g, M, '#000')
  else dibujarSala(c, c.g, M)
  if (c.aviso) {
    // The results have their last choice there, and the menu the way to the catalogue.
    const y = c.estado === 'clear' ? 206 : llevaAlCatalogo(c) ? 190 : 200
    // The band is 14 high. On the menu's first page it runs from 190 to 204, clear of the label at
    // 210 and of its touch corner, which begins at 204; at the usual 200 it would cover both.
    c.g.fillStyle = 'rgb(0 0 0 / .7)'
    c.g.fillRect(20, y, 280, 14)
    c.texto(c.g, c.aviso.texto, 160, y + 3, '255,150,60', 'center')
  }
}

const llevaAlCatalogo = ({ estado, tituloD, menuD, menuVR }: Cendral): boolean =>
  estado === 'menu' && !tituloD?.activo && menuD?.hay === true && !menuD.activo && menuVR?.pag === 0

function dibujarMenu(c: Cendral, x: X, M: Marco): void {
  if (M.margenY > 0) llenar(x, M, '#000')
  // The bonus title goes before the catalogue, and that before the room menu: the same precedence
  // that keys and touches follow. Another order here would show one menu while a different one
  // answers.
  if (c.tituloD?.activo) c.tituloD.dibujar(x, M.margenX)
  else if (c.menuD?.activo) c.menuD.dibujar(x, M.margenX)
  else {
    c.menuVR?.dibujar(x, M.margenX)
    if (llevaAlCatalogo(c) && c.menuVR?.estado === 0)
      c.fuente?.texto(x, 'CENDRAL >', 312, 210, [208, 107, 57], ALINEA.der)
  }
}

/**
 * One object is refilled for each drawing, so a receiver that kept it would find the next frame's
 * values in it.
 */
const reloj: Required<DatosHud> = { limite: null, tiempo: 0, final: null, demo: false }

function datosReloj({ limite, tiempo, resultado, demoTec }: Cendral): DatosHud {
  reloj.limite = limite
  reloj.tiempo = tiempo
  reloj.final = resultado?.final ?? null
  reloj.demo = demoTec !== null
  return reloj
}

function dibujarSala(c: Cendral, x: X, M: Marco): void {
  const { estado, gs } = c
  const { margenX: margen } = M
  if (!c.enCasco) c.dibujarCinema(x, M)
  if (c.hud && !c.hudOculto && estado !== 'ventana' && estado !== 'pausa' && estado !== 'gameover')
    c.hud.dibujar(x, datosReloj(c))
  c.dibujarArma(x, margen)
  c.dibujarCuenta(x)
  if (c.win) c.dibujarVentana(x)
  // Nobody could read the pause through a flash that stands.
  if (c.foto && estado !== 'pausa') {
    c.foto.dibujar(x, texto)
    if (c.foto.blanco > 0) llenar(gs, M, `rgb(255 255 255 / ${c.foto.blanco})`)
  }
  c.dibujarMaterializacion(gs, M)
  if (estado === 'pausa') c.pausa?.dibujar(x, margen, gs)
  if (estado === 'clear') {
    c.clear?.dibujar(x, margen, c.img, gs)
    dibujarTitulo(c, x)
  }
  if (estado === 'derrota') c.over?.dibujar(x, margen)
  const { fade } = c
  if (fade) {
    // `n` counts up towards `total`, and the minimum holds the result at 255 past the end. At 5 of
    // 10, `parte` is 127: 'entra' draws black at 128/255 and 'sale' at 127/255. A finished 'entra'
    // gives 0 and draws nothing.
    const parte = Math.min(255, Math.floor((fade.n * 255) / fade.total))
    const v = fade.modo === 'entra' ? 255 - parte : parte
    if (v > 0) llenar(x, M, `rgb(0 0 0 / ${v / 255})`)
  }
}

const TITULO = { x: 300, y: 10, renglon: 10, aire: 8 } as const

/** A mission's results say of which they are: the title of its briefing, beside the screen's own. */
function dibujarTitulo({ vr, clear, fuente }: Cendral, x: X): void {
  if (!vr?.disco || !vr.ventana || !clear || clear.estado === CLEAR.llega) return
  const cabeza = clear.it[LUGAR_CLEAR.titulo]
  // Width left for the briefing's title, measured from its right edge at 300: a heading at 20 that
  // is 100 wide leaves 300 - 8 - 120 = 172. Lines are split to that width, and each piece moves y
  // down by ten.
  const libre = TITULO.x - TITULO.aire - (cabeza ? cabeza.x + cabeza.w : 0)
  let y: number = TITULO.y
  for (const l of vr.ventana.lineas.slice(0, 2))
    for (const trozo of fuente.partir(l, libre)) {
      fuente.texto(x, trozo, TITULO.x, y, GRIS_FUENTE, ALINEA.der)
      y += TITULO.renglon
    }
}

const arma: ArmaHud = { balas: 0, reserva: 0, recargando: false }

/** Its corner in the frame: below, but on a phone, whose buttons lie there, where the weapon's box always stands. */
function lugarArma(c: Cendral, margen: number): readonly [x: number, y: number] {
  const { abreAbajo, arma: caja, kcss } = disposicionHud()
  if (c.enCasco || !abreAbajo) return [Math.round(W + margen - 16 - 69), ALTO - 16 - 26]
  const { sx, sy, ox, oy } = c.marco()
  // Undoes the frame's scale and origin, as `clic` does for touches. The box's right edge is
  // carried over and its unscaled width taken off afterwards, so that edge matches even where the
  // two scales differ.
  const derecha = ((caja[0] + CAJA_HUD.w) * kcss - ox) / sx
  return [Math.round(derecha) - CAJA_HUD.w, Math.round((caja[1] * kcss - oy) / sy)]
}

/** The weapon of a room without an inventory. */
export function dibujarArma(c: Cendral, x: X, margen: number): void {
  const { J, estado } = c
  if (c.conInventario || !c.vr?.municion || !J || !c.ctx.hud) return
  if (estado === 'ventana' || (estado === 'intro' && !c.relojCorre)) return
  arma.balas = J.arma.balas
  arma.reserva = J.arma.reserva
  arma.recargando = J.arma.recargando > 0
  c.ctx.hud.recuadroArma(x, ...lugarArma(c, margen), arma)
}

const APAGADO = '120,120,120'
const AMARILLO = '255,255,0'
const CLARO = '200,200,200'
const SOMBRA = '100,100,100'
/** Behind the countdown for points: floors are as light as its letters. */
const CAJA_PUNTOS = [133, 184, 68, 32] as const
const RESTO: ReadonlySet<EstadoSalas> = new Set(['clear', 'derrota'])

export function dibujarCuenta(c: Cendral, x: X): void {
  const { vr, vr2, estado } = c
  if (vr2 && vr?.vr2 && (RESTO.has(estado) || (estado === 'juego' && c.relojCorre))) {
    x.fillStyle = 'rgb(0 0 0 / 0.6)'
    x.fillRect(...CAJA_PUNTOS)
    chico(x, 'SCORE', 138, 188)
    chico(x, ceros(vr2.puntos, 3), 182, 194, vr2.amarillo > 0 ? AMARILLO : APAGADO)
    // Drawing itself counts this down, as it does `cuentaRojo` below, so the yellow lasts that
    // many drawn frames; a second call within one frame would shorten it.
    if (vr2.amarillo > 0) vr2.amarillo--
    chico(x, 'TIME', 138, 200)
    const resta = Math.max(0, vr.vr2.limite - c.tiempo)
    const seg = Math.floor(resta / FPS)
    // In the last ten seconds the colour alternates within each second: red while more than 14
    // ticks of it remain, grey for the rest.
    const apura = seg < 10 && resta % FPS > 14
    chico(x, cuentaAtras(resta), 138, 206, apura ? '120,48,48' : APAGADO)
    return
  }
  if (!vr?.blancos || c.nombresCuenta.size === 0 || c.metaLista || !c.relojCorre || estado !== 'juego') return
  const cuantos = `${c.cuenta}/${vr.blancos.n}`
  const color = c.cuentaRojo > 0 ? AMARILLO : CLARO
  if (c.cuentaRojo > 0) c.cuentaRojo--
  texto(x, 'TARGET', 271, 76, SOMBRA, 'right')
  texto(x, cuantos, 271, 84, SOMBRA, 'right')
  texto(x, 'TARGET', 270, 75, CLARO, 'right')
  texto(x, cuantos, 270, 83, color, 'right')
}

const chico = (x: X, s: string, X: number, Y: number, color = APAGADO) => texto(x, s, X, Y, color, 'left', 6)

/** Ticks as minutes, seconds and hundredths. */
export function cuentaAtras(ticks: number): string {
  const seg = Math.floor(ticks / FPS)
  const dos = (n: number) => ceros(n % 100, 2)
  // Each field wraps at 100, so a hundred minutes would read 00. 61 * FPS ticks give 01:01:00.
  return `${dos(Math.floor(seg / 60))}:${dos(seg % 60)}:${dos(Math.floor(((ticks % FPS) * 100) / FPS))}`
}

// The title's picture: by state and screen into the frame, then the fades, then onto the page.
import { aparato, nombreDe } from '../controles'
import { ADD, ALTO, blit, type Color, fundir, limpiar, OPACO, type Textura } from './cuadro'
import { DURA } from './estados'
import { ABRE, type Apertura, CIERRA, COLOR } from './panel'
import { enteros } from './plancha'
import type { Estado } from './tipos'
import type { Titulo } from './titulo'
import { VISIBLE } from './vista'

/** Whoever must press something sees it for so many of the pulse's ticks. */
const SE_VE = 52

/** Light of the picture behind the very first question. */
const ESPERA = 0.55
/** Rows that it lies lower: the question stands in the sky. */
const CIELO = 44

/** A finger rather than keys. */
const conDedo = (): boolean => aparato() === 'tactil'

const empezar = (): string =>
  conDedo() ? 'TOUCH TO START' : `PRESS ${nombreDe(aparato() === 'mando' ? 'start' : 'ok').toUpperCase()}`

function centrado(t: Titulo, fb: Textura, texto: string, y: number, [r, g, b]: Color): void {
  const tex = t.texto('menu', texto)
  blit(fb, tex, 160 - (tex.ancho ?? tex.w) / 2, y, tex.w, tex.h, r, g, b, ADD)
}

/** Light of a splash screen: 128 is its own. */
export const luzLogo = (f: number): number =>
  f <= 20 ? 6 * f : f <= DURA.logoSale ? 128 : Math.max(0, 120 - 6 * (f - DURA.logoSale))

function logo(t: Titulo, fb: Textura, nombre: string): void {
  const b = luzLogo(t.f)
  blit(fb, t.R.tex.get(`${nombre}_l`), 0, 0, 160, ALTO, b, b, b, OPACO)
  blit(fb, t.R.tex.get(`${nombre}_r`), 160, 0, 160, ALTO, b, b, b, OPACO)
}

/** Reused by every frame. */
const apertura = { f: ABRE, k: 1 }
function apertor(t: Titulo, abre: boolean, cierra: boolean): Apertura {
  apertura.f = abre ? t.f : ABRE
  apertura.k = cierra ? Math.max(0, 1 - t.f / (CIERRA - 1)) : 1
  return apertura
}

const SIN_ARTE: ReadonlySet<Estado> = new Set(['logo1', 'logo2', 'tocar', 'negro', 'demo'])

/** How much of its light the whole frame has. */
function fundido({ estado, f }: Titulo): number {
  if (estado === 'fundido') return Math.max(0, 128 - (4 * f) / 3) / 128
  if (estado === 'saliendo') return f < 8 ? 1 : Math.max(0, 1 - (f - 8) / 12)
  if (estado === 'modo') return Math.min(1, f / DURA.modo)
  if (estado === 'modo_sale') return Math.max(0, 1 - f / DURA.modo)
  return 1
}

/** The title's own picture goes on beyond the frame, with `k` of its light there; it may lie some rows lower. */
function paisaje({ arte, vista }: Titulo, fb: Textura, k: number, baja = 0): void {
  if (vista) {
    vista.ajustar(VISIBLE.titulo)
    const { amplia, mx, my } = vista
    arte?.dibujar(amplia.t, amplia.px, mx, my + baja)
    vista.tomarCentro()
    fundir(amplia.t, k)
  } else arte?.dibujar(fb, enteros(fb), 0, baja)
}

function arte(t: Titulo, fb: Textura, k: number): void {
  const { arte, estado } = t
  if (!arte) return
  paisaje(t, fb, k)
  if (estado === 'menu' || (estado === 'saliendo' && t.elegida)) t.rueda.dibujar(fb, t.colorPulso)
  else if (arte.conAviso) centrado(t, fb, empezar(), arte.yAviso, t.colorPulso)
}

export function dibujar(t: Titulo): void {
  const { estado, pantalla, buf: fb, vista } = t
  const k = fundido(t)
  const conArte = pantalla === 'titulo' && t.arte !== null && !SIN_ARTE.has(estado)
  limpiar(fb)
  if (!conArte && estado !== 'tocar')
    vista?.ajustar(
      pantalla === 'extra' || estado === 'logo1' || estado === 'logo2' ? VISIBLE.todo : VISIBLE.menus,
      pantalla === 'opciones' && t.dedos !== null,
    )
  if (estado === 'logo1' || estado === 'logo2') logo(t, fb, estado)
  else if (estado === 'tocar') {
    // The night lies there already, and waits.
    paisaje(t, fb, ESPERA, CIELO)
    fundir(fb, ESPERA)
    if (t.pulso < SE_VE) centrado(t, fb, conDedo() ? 'TOUCH THE SCREEN' : 'PRESS ANY BUTTON', 104, COLOR.item)
  } else if (estado === 'modo' || estado === 'modo_sale') t.modo.dibujar(fb, t.colorPulso)
  else if (pantalla === 'opciones') {
    const a = apertor(t, estado === 'opc_abre', estado === 'opc_cierra')
    t.opciones.dibujar(fb, t.cabezaOpciones, a)
    if (t.dedos) vista?.extender((en, x0, y0) => t.opciones.dibujarParaDedos(en, x0, y0, a))
  } else if (pantalla === 'especial')
    t.especial.dibujar(fb, apertor(t, estado === 'esp_abre', estado === 'esp_cierra'))
  else if (pantalla === 'extra') {
    if (estado === 'extra') t.sub?.dibujar(fb)
  } else if (conArte) arte(t, fb, k)
  fundir(fb, k)
  vista?.mostrar()
}

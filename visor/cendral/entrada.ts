// Keys, buttons and touches of the mode, state by state.
import { CLEAR, PausaVR } from '../pantallas_vr'
import type { Cendral } from './cendral'
import { type Boton, PAD, SE } from './constantes'
import { CLAVE, guardarLS } from './registros'
import type { EstadoSalas } from './tipos'

/** The room menu shows its first page, and waits. */
const enPortada = (c: Cendral): boolean => c.menuVR?.pag === 0 && c.menuVR.estado === 0

/** The bonus title; a pack without one has its catalogue here. */
function abrirTitulo(c: Cendral): void {
  if (c.tituloD?.hay) {
    c.sonar(SE.ENTRAR)
    c.tituloD.abrir(1)
  } else c.abrirDisco()
}

function teclaMenu(c: Cendral, codigo: string): void {
  const { menuVR, menuD, tituloD } = c
  if (tituloD?.activo) tituloD.tecla(codigo, true)
  else if (menuD?.activo) menuD.tecla(codigo, true)
  else if (menuD?.hay && codigo === 'KeyM') c.abrirDisco()
  else if (
    menuD?.hay &&
    (codigo === 'ArrowRight' || codigo === 'KeyD') &&
    enPortada(c) &&
    // Nothing to go to on that side.
    (menuVR?.it[menuVR.cur]?.vec[3] ?? -1) < 0
  )
    abrirTitulo(c)
  else if (codigo === 'KeyU') {
    c.todo = !c.todo
    guardarLS(CLAVE.todo, c.todo)
    c.sonar(SE.CURSOR)
    void c.abrirMenu()
  } else menuVR?.tecla(codigo, true)
}

type Tecla = (c: Cendral, b: Boton | undefined, codigo: string) => boolean

/** States that aren't listed leave every key to the page. */
const TECLAS: { readonly [E in EstadoSalas]?: Tecla } = {
  menu(c, _b, codigo) {
    teclaMenu(c, codigo)
    return true
  },
  ventana(c, b) {
    if (b) c.cerrarVentana()
    return true
  },
  intro: () => true,
  juego(c, b) {
    // What plays by itself knows nothing of the player's keys.
    if (c.demoTec) return true
    if (b !== 'start') return false
    pausar(c)
    return true
  },
  pausa(c, b) {
    if (c.pausa?.tecla(b === undefined || b === 'cruz' ? '' : b) === 'continuar') c.estado = 'juego'
    return true
  },
  clear(c, b) {
    if (c.clear && c.clearInput) c.clear.tecla(b ?? 'cualquiera')
    return true
  },
  derrota(c, b) {
    c.over?.tecla(b ?? 'cualquiera')
    return true
  },
}

function pausar(c: Cendral): void {
  c.estado = 'pausa'
  c.pausa ??= new PausaVR({
    tex: c.img,
    marco: c.img.get('marco') ?? null,
    fuente: c.fuente,
    sonar: id => c.sonar(id),
    sonido: c.ctx.sonido ?? null,
  })
  c.pausa.abrir()
}

export const entrada = (c: Cendral, codigo: string): boolean =>
  TECLAS[c.estado]?.(c, PAD.get(codigo), codigo) ?? false

/** The menus hear it whatever shows by now: they would believe the key held for ever. */
export function soltar(c: Cendral, codigo: string): void {
  c.menuVR?.tecla(codigo, false)
  c.tituloD?.tecla(codigo, false)
}

/** The pause screen's rows, and how far from one a finger still hits it. */
const FILAS = [151, 169, 188]
const CERCA = 9
/** The corner label that leads to the bonus title. */
const ESQUINA = { x: 214, y: 204 }

type Toque = (c: Cendral, x: number, y: number) => void

const TOQUES: { readonly [E in EstadoSalas]?: Toque } = {
  menu(c, x, y) {
    if (c.tituloD?.activo) c.tituloD.clic(x, y)
    else if (c.menuD?.activo) c.menuD.clic(x, y)
    else if (c.menuD?.hay && c.menuVR?.pag === 0 && x >= ESQUINA.x && y >= ESQUINA.y) abrirTitulo(c)
    else c.menuVR?.clic(x, y)
  },
  ventana: c => c.cerrarVentana(),
  pausa(c, _x, y) {
    const i = FILAS.findIndex(fila => Math.abs(y - fila - 4) < CERCA)
    if (i < 0 || !c.pausa || c.pausa.fade) return
    if (i === c.pausa.sel) c.entrada('Enter')
    else {
      c.pausa.sel = i
      c.sonar(SE.CURSOR)
    }
  },
  clear(c, x, y) {
    const { clear } = c
    if (!clear || !c.clearInput || clear.estado !== CLEAR.menu) return
    const i = clear.it.findIndex(
      ({ tex, barra }) =>
        tex !== null &&
        barra !== null &&
        c.img.get(tex) &&
        x >= barra[0] &&
        x <= barra[0] + barra[2] &&
        y >= barra[1] &&
        y <= barra[1] + barra[3],
    )
    if (i < 0) return
    if (i === clear.sel && i === clear.cur) clear.tecla('ok')
    else {
      clear.sel = i
      c.sonar(SE.CURSOR)
    }
  },
  derrota: (c, x, y) => c.over?.clic(x, y),
}

export function clic(c: Cendral, px: number, py: number): void {
  const { sx, sy, ox, oy } = c.marco()
  TOQUES[c.estado]?.(c, (px - ox) / sx, (py - oy) / sy)
}

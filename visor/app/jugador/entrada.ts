// Keyboard and mouse: who gets a key press, and what it does in play.
import { asomarse } from '../../asomarse'
import { soltarMouse } from '../../comun/mouse'
import { enVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { menuAbierto, pantalla, puede } from '../modos'
import {
  abrirVocast,
  alternarMenu,
  disparar,
  girarVista,
  lienzo,
  mostrarPanel,
  soltarDisparo,
  soltarTeclas,
} from './acciones'
import { alternarAgachado, golpearPared } from './posturas'
import { esSostenida, tecla } from './teclas'
import { cambiarVista } from './vistas'
import { alternarVuelo, saltar } from './vuelo'

export { mandoCuadro, soltarMando } from './mando'

const RATON = 0.0022 // rad a pixel

interface Accion {
  /** Where it may: see `puede`. */
  que: Parameters<typeof puede>[0]
  /** Also on the keyboard's own repeats. */
  repite?: boolean
  hacer(): void
}

/** What a key does besides being held. */
const TECLAS: Record<string, Accion | undefined> = {
  Tab: { que: 'menu', repite: true, hacer: alternarMenu },
  KeyM: { que: 'menu', hacer: alternarMenu },
  KeyL: { que: 'imagen', repite: true, hacer: () => ganchos.alternarLuz?.() },
  KeyP: { que: 'imagen', repite: true, hacer: () => ganchos.alternarPixel?.() },
  KeyF: { que: 'vista', repite: true, hacer: alternarVuelo },
  Space: { que: 'cuerpo', repite: true, hacer: saltar },
  KeyC: { que: 'cuerpo', repite: true, hacer: alternarAgachado },
  KeyG: { que: 'cuerpo', repite: true, hacer: () => E.juego && golpearPared() },
  KeyR: { que: 'cuerpo', repite: true, hacer: () => (E.armas ?? E.juego)?.recargar() },
  KeyV: { que: 'vista', repite: true, hacer: () => cambiarVista() },
  KeyT: { que: 'radio', repite: true, hacer: abrirVocast },
  Backspace: { que: 'radio', repite: true, hacer: abrirVocast },
  KeyJ: { que: 'cuerpo', hacer: disparar },
}

/** Keys that went down in play. One that was pressed on another screen does nothing here until it is pressed anew. */
const suyas = new Set<string>()

const TECLAS_FOTO = new Set(['KeyF', 'KeyP', 'KeyB', 'KeyT'])

/** The browser has uses of its own for some keys. */
function quitarAlNavegador(e: KeyboardEvent): void {
  const { que } = TECLAS[e.code] ?? {}
  // In play it must not press the button that was clicked last.
  if (que === 'menu' || que === 'radio' || (e.code === 'Space' && !menuAbierto())) e.preventDefault()
  // The menu's own key listener would toggle it once more.
  if (que === 'menu') e.stopImmediatePropagation()
}

/** The rooms' own keys: their screens, their pause. Answers whether they took it. */
function enSalas({ code, repeat }: KeyboardEvent): boolean {
  const c = E.cendral
  if (!c?.activo) return false
  // Only the menus repeat a held key, and only to move: else it would open a screen and close it.
  const mueve = c.estado === 'menu' && /^(Arrow|Key[WASD]$)/.test(code)
  return repeat && !mueve ? c.bloqueaControl || c.demoActiva : c.entrada(code)
}

function alApretar(e: KeyboardEvent): void {
  if (e.target instanceof HTMLInputElement && /^(search|text)$/.test(e.target.type)) return
  // Letters typed in a list choose in it.
  if (e.target instanceof HTMLSelectElement && e.key.length === 1) return
  const { code, repeat } = e
  if (!repeat) suyas.delete(code)
  if (code === 'KeyO') {
    if (!repeat) ganchos.modoCamara?.()
    return
  }
  const quien = pantalla()
  if (quien === 'foto') {
    // What flies the camera; the player's own keys would act as soon as it is over.
    if (!TECLAS[code]) E.teclas[code] = true
    if (code === 'Tab') e.preventDefault()
    if (!repeat && TECLAS_FOTO.has(code)) ganchos.teclaFoto?.(code, e.shiftKey)
    return
  }
  if (quien === 'listas') return
  if ((quien === 'salas' || quien === 'equipo' || puede('cuerpo')) && enSalas(e)) {
    e.preventDefault()
    e.stopImmediatePropagation()
    return
  }
  quitarAlNavegador(e)
  // Whoever holds a direction goes on that way when the screen is his again.
  if (esSostenida(code)) tecla(code, true)
  const accion = TECLAS[code]
  if (!puede(accion?.que ?? 'cuerpo') || (repeat && !suyas.has(code))) return
  if (!repeat) {
    suyas.add(code)
    tecla(code, true)
  }
  if (accion && (accion.repite || !repeat)) accion.hacer()
}

function alSoltar(e: KeyboardEvent): void {
  suyas.delete(e.code)
  tecla(e.code, false)
  if (e.code === 'KeyJ') soltarDisparo()
}

// ---------------------------------------------------------------- mouse

const capturado = () => document.pointerLockElement === lienzo()

/** Asks for the mouse; the browser may refuse. */
export async function pedirMouse(): Promise<void> {
  try {
    await lienzo().requestPointerLock()
  } catch {
    // Refused: the next click asks again.
  }
}

/** Taken from the player for a screen on which he points: it is his again afterwards. */
let prestado = false

/** Once in every frame. */
export function mouseCuadro(): void {
  if (!puede('mouse')) {
    if (capturado()) prestado = soltarMouse()
  } else if (prestado) {
    prestado = false
    if (!enVR() && E.modo !== 'catalogo') void pedirMouse()
  }
}

/** The mouse was captured when the browser last spoke of it. */
let tomado = false

/** A mouse that the player lets go of opens the menu; the click that captures it has closed it already. */
function alCapturar(): void {
  const solto = tomado && !capturado()
  tomado = capturado()
  // Not he let go of it, but what took the screen.
  if (!solto || !enJuegoReal() || enVR() || prestado || !puede('mouse') || pantalla() === 'foto') return
  // The browser keeps the Escape that frees the mouse.
  if (E.cendral?.activo) E.cendral.entrada('Escape')
  else if (puede('menu')) mostrarPanel(true)
}

function alMoverMouse(e: MouseEvent): void {
  if (!capturado()) return
  if (E.camLibre?.activa) E.camLibre.mirar(e.movementX * RATON, e.movementY * RATON)
  else if (!E.inventario?.abierto && !E.padDemo?.activo && !asomarse.bandera)
    girarVista(e.movementX, e.movementY, RATON)
}

function alBajarBoton(e: MouseEvent): void {
  if (e.button === 2) E.apuntaRaton = true
  if (e.button !== 0 || !capturado() || !enJuegoReal() || !puede('cuerpo')) return
  E.mouseCuadrado = true
  disparar()
}

function alSubirBoton(e: MouseEvent): void {
  if (e.button === 2) E.apuntaRaton = false
  if (e.button !== 0) return
  E.mouseCuadrado = false
  soltarDisparo()
}

/** Registers the page's listeners of keyboard and mouse, once. */
export function conectarEntrada(): void {
  addEventListener('keydown', alApretar)
  addEventListener('keyup', alSoltar)
  lienzo().addEventListener('mousedown', alBajarBoton)
  addEventListener('mouseup', alSubirBoton)
  addEventListener('blur', () => {
    // Buttons that come up elsewhere are never heard of.
    if (E.mouseCuadrado || E.teclas.KeyJ) soltarDisparo()
    E.mouseCuadrado = E.apuntaRaton = false
    suyas.clear()
    soltarTeclas()
  })
  lienzo().addEventListener('contextmenu', e => e.preventDefault())
  document.addEventListener('pointerlockchange', alCapturar)
  addEventListener('mousemove', alMoverMouse)
}

// Keyboard and mouse: who gets a key press, and what it does in play.
import { asomarse } from '../../asomarse'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { enListas } from '../modos'
import {
  abrirVocast,
  alternarMenu,
  disparar,
  girarVista,
  lienzo,
  menuAbierto,
  mostrarPanel,
  soltarDisparo,
  soltarTeclas,
} from './acciones'
import { alternarAgachado, golpearPared } from './posturas'
import { tecla } from './teclas'
import { cambiarVista } from './vistas'
import { alternarVuelo, saltar } from './vuelo'

export { mandoCuadro, soltarMando } from './mando'

const RATON = 0.0022 // rad a pixel

/** What a key does besides being held. `repite`: also on the keyboard's own repeats. */
const TECLAS: Record<string, { repite?: boolean; hacer: (e: KeyboardEvent) => void }> = {
  Tab: { repite: true, hacer: menu },
  KeyM: { hacer: menu },
  KeyL: { repite: true, hacer: () => ganchos.alternarLuz?.() },
  KeyP: { repite: true, hacer: () => ganchos.alternarPixel?.() },
  KeyF: { repite: true, hacer: alternarVuelo },
  Space: { repite: true, hacer: espacio },
  KeyC: { repite: true, hacer: alternarAgachado },
  KeyG: { repite: true, hacer: () => E.juego && golpearPared() },
  KeyR: { repite: true, hacer: () => (E.armas ?? E.juego)?.recargar() },
  KeyV: { repite: true, hacer: () => cambiarVista() },
  KeyT: { repite: true, hacer: vocast },
  Backspace: { repite: true, hacer: vocast },
  KeyJ: { hacer: disparar },
}

function menu(e: KeyboardEvent): void {
  e.preventDefault()
  // The menu's own key listener would toggle it once more.
  e.stopImmediatePropagation()
  alternarMenu()
}

function espacio(e: KeyboardEvent): void {
  // In play it must not press the button that was clicked last.
  if (!menuAbierto()) e.preventDefault()
  saltar()
}

function vocast(e: KeyboardEvent): void {
  if (!enJuegoReal()) return
  e.preventDefault()
  abrirVocast()
}

/** What the player's body does: it waits while the menu lies over the game. */
const DEL_CUERPO = new Set(['KeyC', 'KeyG', 'KeyR', 'KeyJ'])
const TECLAS_FOTO = new Set(['KeyF', 'KeyP', 'KeyB', 'KeyT'])

function alApretar(e: KeyboardEvent): void {
  if (e.target instanceof HTMLInputElement && /^(search|text)$/.test(e.target.type)) return
  // Letters typed in a list choose in it.
  if (e.target instanceof HTMLSelectElement && e.key.length === 1) return
  const { code, repeat } = e
  if (code === 'KeyO') {
    if (!repeat) ganchos.modoCamara?.()
    return
  }
  if (E.camLibre?.activa) {
    E.teclas[code] = true
    if (code === 'Tab') e.preventDefault()
    if (!repeat && TECLAS_FOTO.has(code)) ganchos.teclaFoto?.(code, e.shiftKey)
    return
  }
  // Of the rooms' screens only the menus repeat a held key, and only to move: else it would open one and close it.
  const mueve = E.cendral?.estado === 'menu' && /^(Arrow|Key[WASD]$)/.test(code)
  const repetida = repeat && E.cendral?.activo === true && !mueve
  if (repetida ? E.cendral?.bloqueaControl || E.cendral?.demoActiva : E.cendral?.entrada(code)) {
    e.preventDefault()
    e.stopImmediatePropagation()
    return
  }
  if (enListas()) return
  tecla(code, true)
  if (DEL_CUERPO.has(code) && menuAbierto()) return
  const accion = TECLAS[code]
  if (accion && (accion.repite || !repeat) && !(code === 'KeyM' && e.defaultPrevented)) accion.hacer(e)
}

function alSoltar(e: KeyboardEvent): void {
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

function alCapturar(): void {
  const si = capturado()
  if (!enJuegoReal() || E.camLibre?.activa) return
  if (E.cendral?.activo) {
    // The browser keeps the Escape that frees the mouse.
    if (!si && E.cendral.estado === 'juego' && !menuAbierto()) E.cendral.entrada('Escape')
    return
  }
  const ocupada =
    document.body.classList.contains('ui-bloqueada') || E.enDemo || E.demo?.ocupada || pantallaAjena()
  // Not the player let go of the mouse, but what took the screen.
  if (!si && ocupada) return
  mostrarPanel(!si)
}

const pantallaAjena = () =>
  !!(E.vocast?.abierto || E.titulo?.visible || E.gameOver?.activo || E.partidaUI?.abierta)

function alMoverMouse(e: MouseEvent): void {
  if (!capturado()) return
  if (E.camLibre?.activa) E.camLibre.mirar(e.movementX * RATON, e.movementY * RATON)
  else if (!E.inventario?.abierto && !E.padDemo?.activo && !asomarse.bandera)
    girarVista(e.movementX, e.movementY, RATON)
}

function alBajarBoton(e: MouseEvent): void {
  if (e.button === 2) E.apuntaRaton = true
  if (e.button !== 0 || !capturado() || E.camLibre?.activa || !enJuegoReal() || E.cendral?.bloqueaControl)
    return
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
    soltarTeclas()
  })
  lienzo().addEventListener('contextmenu', e => e.preventDefault())
  document.addEventListener('pointerlockchange', alCapturar)
  addEventListener('mousemove', alMoverMouse)
}

// From keys, mouse and pad to the player: who gets a key press, and what it does in play.
import { asomarse } from '../../asomarse'
import { limitar } from '../../comun/unidades'
import { B, hayMandoDemo, type Mando, mando, palanca } from '../../controles'
import { FlancosMando, NavMando } from '../../nav_mando'
import { enVR, R } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { alternarAgachado, golpearPared } from './posturas'
import { cambiarVista } from './vistas'
import { alternarVuelo, saltar } from './vuelo'

const RATON = 0.0022 // rad a pixel
const MAX_PITCH = 1.5
/** Right stick: dead zone, and rad/s at full throw. */
const MIRA_MANDO = { muerta: 0.15, yaw: 2.6, pitch: 1.9 } as const
const MUERTA_IZQ = 0.2

/** Pad edges as the keys that menus know. */
const CODIGO_DIR = {
  arriba: 'ArrowUp',
  abajo: 'ArrowDown',
  izq: 'ArrowLeft',
  der: 'ArrowRight',
  ok: 'Enter',
  atras: 'Backspace',
  start: 'Escape',
} as const
/** Directions repeat while they are held, until their button is let go. */
const BOTON_DIR = { ArrowUp: B.ARRIBA, ArrowDown: B.ABAJO, ArrowLeft: B.IZQ, ArrowRight: B.DER } as const
type TeclaDir = keyof typeof BOTON_DIR

/** Face buttons that stand for keys while they are held. */
const CARAS: readonly [boton: number, tecla: string][] = [
  [B.TRIANGULO, 'KeyE'],
  [B.CRUZ, 'KeyC'],
  [B.CIRCULO, 'KeyG'],
  [B.START, 'Enter'],
]
const MIRADOS = [B.CRUZ, B.CIRCULO, B.CUADRADO, B.TRIANGULO, B.START, B.SELECT]

const lienzo = () => R.domElement

const el = (id: string) => document.getElementById(id)
export const menuAbierto = () => !(el('panel')?.classList.contains('oculto') ?? true)

/** Shows or folds the side panel where no menu component is there to do it. */
export function mostrarPanel(si: boolean): void {
  el('panel')?.classList.toggle('oculto', !si)
  const boton = el('mostrar')
  if (boton) boton.hidden = si
}

export function alternarMenu(): void {
  if (ganchos.alternarMenu) ganchos.alternarMenu()
  else mostrarPanel(!menuAbierto())
  // Keys belong to the game again, not to the button pressed last.
  if (!menuAbierto()) lienzo().focus({ preventScroll: true })
}

/** Turns the view; `k` is rad for each unit of x and y. */
export function girarVista(dx: number, dy: number, kx: number, ky = kx): void {
  E.yaw -= dx * kx
  E.pitch = limitar(E.pitch - dy * ky, -MAX_PITCH, MAX_PITCH)
}

/** Lets go of every key and centres the stick. */
export function soltarTeclas(): void {
  for (const k of Object.keys(E.teclas)) E.teclas[k] = false
  E.tac.x = E.tac.y = 0
  E.tac.correr = false
}

const enEscenario = () => E.modo === 'escenarios' && E.juego !== null

export function abrirVocast(): void {
  if (!enEscenario() || !E.vocast) return
  soltarTeclas()
  E.vocast.abrir()
}

/** Fires, unless a challenge room holds the controls. */
function disparar(): void {
  if (enEscenario() && !E.cendral?.bloqueaControl) ganchos.disparar?.()
}

export function soltarDisparo(): void {
  if (enEscenario()) ganchos.soltarDisparo?.()
}

// ---------------------------------------------------------------- keyboard

/** What a key does besides being held. `repite`: also on the keyboard's own repeats. */
const TECLAS: Record<string, { repite?: boolean; hacer: (e: KeyboardEvent) => void }> = {
  Tab: { repite: true, hacer: menu },
  KeyM: { hacer: menu },
  KeyL: { repite: true, hacer: () => ganchos.alternarLuz?.() },
  KeyP: { repite: true, hacer: () => ganchos.alternarPixel?.() },
  KeyF: { repite: true, hacer: alternarVuelo },
  Space: { repite: true, hacer: saltar },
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

function vocast(e: KeyboardEvent): void {
  if (!enEscenario()) return
  e.preventDefault()
  abrirVocast()
}

const TECLAS_FOTO = new Set(['KeyF', 'KeyP', 'KeyB', 'KeyT'])

function alApretar(e: KeyboardEvent): void {
  if (e.target instanceof HTMLInputElement && /^(search|text)$/.test(e.target.type)) return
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
  if (E.cendral?.entrada(code)) {
    e.preventDefault()
    e.stopImmediatePropagation()
    return
  }
  E.teclas[code] = true
  const accion = TECLAS[code]
  if (accion && (accion.repite || !repeat) && !(code === 'KeyM' && e.defaultPrevented)) accion.hacer(e)
}

function alSoltar(e: KeyboardEvent): void {
  E.teclas[e.code] = false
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
  const mira = el('mira')
  if (mira) mira.hidden = !si
  if (!enJuegoReal() || E.cendral?.activo || E.camLibre?.activa) return
  const ocupada =
    document.body.classList.contains('ui-bloqueada') || E.enDemo || E.demo?.ocupada || pantallaAjena()
  // Not the player let go of the mouse, but what took the screen.
  if (!si && ocupada) return
  mostrarPanel(!si)
}

const pantallaAjena = () =>
  !!(E.vocast?.abierto || E.titulo?.activo || E.gameOver?.activo || E.partidaUI?.activo)

function alMoverMouse(e: MouseEvent): void {
  if (!capturado()) return
  if (E.camLibre?.activa) E.camLibre.mirar(e.movementX, e.movementY, RATON)
  else if (!E.inventario?.abierto && !E.padDemo?.activo && !asomarse.bandera)
    girarVista(e.movementX, e.movementY, RATON)
}

function alBajarBoton(e: MouseEvent): void {
  if (e.button === 2) E.apuntaRaton = true
  if (e.button !== 0 || !capturado() || E.camLibre?.activa || !enEscenario() || E.cendral?.bloqueaControl)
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
    E.mouseCuadrado = E.apuntaRaton = false
    soltarTeclas()
  })
  lienzo().addEventListener('contextmenu', e => e.preventDefault())
  document.addEventListener('pointerlockchange', alCapturar)
  addEventListener('mousemove', alMoverMouse)
}

// ---------------------------------------------------------------- pad

const flancosMando = new FlancosMando()

/** All that can be used in the side panel, one below the other. */
const navMenu = new NavMando(() =>
  Array.from(
    document.querySelectorAll<HTMLElement>(
      '#panel summary, #panel .grupo button, #panel input, #panel select, #panel li:not(.grupo-lista)',
    ),
    e => [e],
  ),
)

/** Directions that a challenge room's menu believes held. */
const dirVR = new Set<TeclaDir>()

/** Buttons that went down in a menu or on another screen: the game doesn't know them until they are let go. */
let ajenos = 0

function apretados(pad: Mando): number {
  let bits = 0
  for (const i of MIRADOS) if (pad.buttons[i]?.pressed) bits |= 1 << i
  return bits
}

/** Lets go of all that the pad holds. */
export function soltarMando(): void {
  for (const [boton, tecla] of CARAS) if (E.mandoAnt & (1 << boton)) E.teclas[tecla] = false
  E.mandoAnt = 0
  if (!E.mandoMovia) return
  E.mandoMovia = false
  E.tac.x = E.tac.y = 0
  E.tac.correr = false
}

function enSalas(pad: Mando): void {
  for (const f of flancosMando.leer(pad)) {
    if (!(f in CODIGO_DIR)) continue
    const codigo = CODIGO_DIR[f as keyof typeof CODIGO_DIR]
    E.cendral?.entrada(codigo)
    if (codigo in BOTON_DIR) dirVR.add(codigo as TeclaDir)
  }
  for (const d of dirVR) {
    if (pad.buttons[BOTON_DIR[d]]?.pressed) continue
    dirVR.delete(d)
    E.cendral?.soltar(d)
  }
}

function enMenu(pad: Mando): void {
  for (const f of flancosMando.leer(pad)) {
    if (f === 'arriba' || f === 'abajo') navMenu.mover(f)
    else if (f === 'ok') {
      if (navMenu.el) navMenu.activar()
      else navMenu.ubicar()
    } else if (f === 'atras' || f === 'start') {
      navMenu.limpiar()
      alternarMenu()
    }
  }
}

function enGameOver(pad: Mando): void {
  for (const f of flancosMando.leer(pad)) {
    const codigo = f === 'start' ? 'Enter' : f === 'izq' || f === 'der' || f === 'ok' ? CODIGO_DIR[f] : null
    if (codigo) E.gameOver?.tecla?.({ key: codigo, code: codigo })
  }
}

const p = { x: 0, y: 0, m: 0 }

function palancaIzquierda(pad: Mando): void {
  if (E.tac.joy !== null) return
  const b = (i: number) => (pad.buttons[i]?.pressed ? 1 : 0)
  palanca(pad.axes[0], pad.axes[1], MUERTA_IZQ, p)
  let x = b(B.DER) - b(B.IZQ)
  let y = b(B.ARRIBA) - b(B.ABAJO)
  if (!x && !y) {
    x = p.x
    y = -p.y
  }
  const m = Math.hypot(x, y)
  if (m === 0 && !E.mandoMovia) return
  E.tac.x = m && x / m
  E.tac.y = m && y / m
  E.tac.correr = false
  E.mandoMovia = m > 0
}

function enJuego(pad: Mando, dt: number): void {
  for (const f of flancosMando.leer(pad)) {
    if (f !== 'start') continue
    if (E.cendral?.activo) {
      E.cendral.entrada('Escape')
      return
    }
    navMenu.limpiar()
    alternarMenu()
  }
  ajenos &= apretados(pad)
  const estado = apretados(pad) & ~ajenos
  const nuevos = estado & ~E.mandoAnt
  const sueltos = E.mandoAnt & ~estado
  E.mandoAnt = estado
  const es = (bits: number, boton: number) => (bits & (1 << boton)) !== 0

  for (const [boton, tecla] of CARAS) {
    if (es(nuevos, boton)) E.teclas[tecla] = true
    else if (es(sueltos, boton)) E.teclas[tecla] = false
  }
  if (es(nuevos, B.SELECT)) abrirVocast()
  if (es(nuevos, B.CRUZ)) alternarAgachado()
  if (es(nuevos, B.CIRCULO) && E.juego) golpearPared()
  if (es(nuevos, B.CUADRADO)) disparar()
  if (es(sueltos, B.CUADRADO)) soltarDisparo()

  palancaIzquierda(pad)
  palanca(pad.axes[2], pad.axes[3], MIRA_MANDO.muerta, p)
  if (p.m && !E.padDemo?.activo && !asomarse.bandera)
    girarVista(p.x * p.m * dt, p.y * p.m * dt, MIRA_MANDO.yaw, MIRA_MANDO.pitch)
}

/** Who gets the pad in this frame. */
function dueño(): keyof typeof LECTORES {
  const pantalla = E.titulo?.activo || E.partidaUI?.activo || E.vocast?.abierto || E.camLibre?.activa
  if (pantalla || (enVR() && !hayMandoDemo())) return 'nadie'
  if (E.gameOver?.activo) return 'gameOver'
  if (E.cendral?.activo && E.cendral.bloqueaControl) return 'salas'
  if (E.enDemo || E.demo?.ocupada) return 'nadie'
  if (menuAbierto()) return 'menu'
  return E.inventario?.abierto || E.din?.ascensorUI.visible ? 'inventario' : 'juego'
}

const LECTORES = {
  nadie: () => void flancosMando.leer(null),
  gameOver: enGameOver,
  salas: enSalas,
  menu: enMenu,
  /** It reads the pad itself. */
  inventario: (pad: Mando) => void flancosMando.leer(pad),
  juego: enJuego,
}

/** Once in every frame, before anything ends it early: the pad goes to whoever owns the screen. */
export function mandoCuadro(dt: number): void {
  const pad = mando()
  const quien = pad ? dueño() : 'nadie'
  if (quien !== 'juego') {
    soltarMando()
    ajenos = pad ? apretados(pad) : 0
  }
  if (pad) LECTORES[quien](pad, dt)
  else LECTORES.nadie()
}

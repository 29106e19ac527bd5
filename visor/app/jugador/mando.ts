// The game pad: in every frame it goes to whoever owns the screen, else to the player.
import { asomarse } from '../../asomarse'
import { limitar } from '../../comun/unidades'
import { B, hayMandoDemo, type Mando, mando, mirarAparato, palanca } from '../../controles'
import { type Flanco, FlancosMando, NavMando } from '../../nav_mando'
import { enVR } from '../escena_base'
import { E } from '../estado'
import { menuAbierto, type Pantalla, pantalla } from '../modos'
import { abrirVocast, alternarMenu, disparar, girarVista, soltarDisparo } from './acciones'
import { alternarAgachado, golpearPared } from './posturas'
import { cuadroTeclas } from './teclas'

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
  if (E.mandoAnt) for (const [boton, tecla] of CARAS) if (E.mandoAnt & (1 << boton)) E.teclas[tecla] = false
  if (E.mandoAnt & (1 << B.CUADRADO)) soltarDisparo()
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
    // Believed held, it could choose only once.
    else E.cendral?.soltar(codigo)
  }
  soltarDirecciones(pad)
}

/** Also when the pad or the menu has gone with a direction held. */
function soltarDirecciones(pad: Mando | null): void {
  for (const d of dirVR) {
    if (pad?.buttons[BOTON_DIR[d]]?.pressed) continue
    dirVR.delete(d)
    E.cendral?.soltar(d)
  }
}

/** A pad can't open a list: left and right choose in it, the button takes what it shows. */
function enLista(f: Flanco): boolean {
  const lista = navMenu.el
  if (!(lista instanceof HTMLSelectElement)) return false
  // Choosing a stage loads it: that waits for the button.
  const carga = lista.id === 'esc-sel'
  if (f === 'izq' || f === 'der') {
    lista.selectedIndex = limitar(lista.selectedIndex + (f === 'izq' ? -1 : 1), 0, lista.length - 1)
    if (!carga) lista.dispatchEvent(new Event('change'))
  } else if (f !== 'ok' || !carga) return false
  else if (lista.value !== E.nivel?.id) {
    lista.dispatchEvent(new Event('change'))
    if (menuAbierto()) alternarMenu()
  }
  return true
}

function enMenu(pad: Mando): void {
  for (const f of flancosMando.leer(pad)) {
    if (enLista(f)) continue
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

/** What the pad does on each screen. Those that aren't listed read it themselves, or need none. */
const LECTORES: { readonly [P in Pantalla]?: (pad: Mando, dt: number) => void } = {
  resultados(pad) {
    if (flancosMando.leer(pad).length) E.rango?.boton('o')
  },
  gameOver: enGameOver,
  salas: enSalas,
  menu: enMenu,
  torre: enJuego,
  barras: enJuego,
  juego: enJuego,
}

/** Once in every frame, before anything ends it early: the pad goes to whoever owns the screen. */
export function mandoCuadro(dt: number): void {
  cuadroTeclas()
  const pad = mando()
  mirarAparato()
  // In the headset its own controllers play.
  const leer = pad && (!enVR() || hayMandoDemo()) ? LECTORES[pantalla()] : undefined
  if (leer !== enJuego) {
    soltarMando()
    ajenos = pad ? apretados(pad) : 0
  }
  if (pad && leer) leer(pad, dt)
  // What other screens have heard is no news afterwards.
  else flancosMando.leer(pad)
  if (leer !== enSalas) soltarDirecciones(null)
}

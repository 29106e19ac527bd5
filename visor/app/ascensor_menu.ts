// The lifts' floor menu on the page: its picture over the game, and keys, pad, mouse and fingers that work it.
// Credit lines of scripts are shown the same way.
import { mouseTomado } from '../comun/mouse'
import { mando } from '../controles'
import type { BotonMenu } from '../dinamicos'
import { FlancosMando } from '../nav_mando'
import { dibujarCreditos } from '../telops'
import { rig } from './escena_base'
import { E } from './estado'
import { pantalla } from './modos'

const TECLAS: Record<string, BotonMenu> = {
  ArrowUp: 'arriba',
  KeyW: 'arriba',
  ArrowDown: 'abajo',
  KeyS: 'abajo',
  Enter: 'circulo',
  NumpadEnter: 'circulo',
  Space: 'circulo',
  KeyE: 'circulo',
  KeyG: 'circulo',
  Escape: 'cruz',
  Backspace: 'cruz',
  KeyC: 'cruz',
  KeyX: 'cruz',
}
const FLANCOS: Record<string, BotonMenu> = { arriba: 'arriba', abajo: 'abajo', ok: 'circulo', atras: 'cruz' }
/** Pixels that a captured mouse moves from one button to the next. */
const TIRON = 40

const flancos = new FlancosMando()
let capa: HTMLElement | null = null
let accionAntes = false
let tiron = 0

/** The menu while the player works it, with nothing else over it. */
const menu = () => (pantalla() === 'panel' ? E.din?.ascensorUI : undefined)

/** The menu's picture lies over the whole page, so that no touch beside it reaches the game. */
function crearCapa(lienzo: HTMLCanvasElement): HTMLElement {
  const c = document.createElement('div')
  c.id = 'ascensor-menu'
  c.style.cssText = 'position:fixed;inset:0;z-index:20;display:grid;place-items:center;touch-action:none'
  lienzo.style.cssText = 'height:min(100vh,75vw);image-rendering:pixelated'
  const en = (e: PointerEvent): [number, number] => {
    const r = lienzo.getBoundingClientRect()
    return [((e.clientX - r.left) * 320) / r.width, ((e.clientY - r.top) * 240) / r.height]
  }
  c.addEventListener('pointermove', e => menu()?.apuntar(...en(e)))
  c.addEventListener('pointerdown', e => {
    e.preventDefault()
    if (!mouseTomado()) menu()?.tocar(...en(e))
  })
  c.append(lienzo)
  document.body.append(c)
  return c
}

/** Shows or takes away what the moving parts draw over the page. */
export function mostrarCapas(): void {
  mostrarMenu()
  mostrarTelop()
}

function mostrarMenu(): void {
  const ui = E.din?.ascensorUI
  const lienzo = ui?.visible ? ui.lienzo : null
  if (!lienzo) {
    capa?.remove()
    capa = null
  } else capa ??= crearCapa(lienzo)
}

/** Credit lines lie over the picture; drawn anew only while they fade. */
function mostrarTelop(): void {
  const t = E.din?.telopVR
  if (!t?.visible) {
    telop?.remove()
    telop = null
    return
  }
  const firma = `${t.firma()} ${innerWidth} ${innerHeight}`
  if (telop && firma === firmaTelop) return
  firmaTelop = firma
  const lineas = t.lineas.map(l => ({ ...l, img: l.img instanceof HTMLImageElement ? l.img : null }))
  telop = dibujarCreditos(telop, lineas)
}
let telop: HTMLCanvasElement | null = null
let firmaTelop = ''

/** Once a frame: opens the menu when the action button is pressed in its reach, and reads the pad. */
export function pasoMenu(): void {
  const accion = E.teclas.KeyG === true
  if (accion && !accionAntes && !E.congeladoJefe && !E.juego?.muerto) E.din?.ascensorUI.llamar(rig.position)
  accionAntes = accion
  const abierto = menu()
  if (E.juego?.muerto) E.din?.ascensorUI.cerrar()
  for (const f of flancos.leer(abierto ? mando() : null)) if (FLANCOS[f]) abierto?.boton(FLANCOS[f], true)
}

function tragar(e: Event): void {
  e.preventDefault()
  e.stopImmediatePropagation()
}

/** While the menu is open, keys and the captured mouse are its own. */
export function escucharMenu(): void {
  addEventListener(
    'keydown',
    e => {
      const abierto = menu()
      if (!abierto || !(e.code in TECLAS)) return
      tragar(e)
      if (!e.repeat) abierto.boton(TECLAS[e.code], true)
    },
    true,
  )
  addEventListener(
    'mousemove',
    e => {
      const abierto = menu()
      if (!abierto || !mouseTomado()) return
      tragar(e)
      tiron += e.movementY
      if (Math.abs(tiron) < TIRON) return
      abierto.boton(tiron < 0 ? 'arriba' : 'abajo', true)
      tiron = 0
    },
    true,
  )
  addEventListener(
    'mousedown',
    e => {
      const abierto = menu()
      if (!abierto || !mouseTomado()) return
      tragar(e)
      abierto.boton(e.button === 0 ? 'circulo' : 'cruz', true)
    },
    true,
  )
}

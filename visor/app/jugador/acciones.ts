// What keys, mouse, pad and fingers have in common: the side menu, the view, firing, the radio.
import { limitar } from '../../comun/unidades'
import { R } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { menuAbierto, puede } from '../modos'

const MAX_PITCH = 1.5

export const lienzo = () => R.domElement

const panel = document.getElementById('panel')
const boton = document.getElementById('mostrar')

/** Shows or folds the side panel where no menu component is there to do it. */
export function mostrarPanel(si: boolean): void {
  panel?.classList.toggle('oculto', !si)
  if (boton) boton.hidden = si
}

export function alternarMenu(): void {
  if (ganchos.alternarMenu) ganchos.alternarMenu()
  else mostrarPanel(!menuAbierto())
  // Keys belong to the game again, not to the button pressed last.
  if (!menuAbierto()) lienzo().focus({ preventScroll: true })
}

/** Turns the view; `k` is rad for each unit of x and y. What a scope brings near would race past otherwise. */
export function girarVista(dx: number, dy: number, kx: number, ky = kx): void {
  // What a room shows by itself goes its recorded way, whoever touches the mouse.
  if (E.cendral?.demoActiva) return
  const cerca = E.armas?.fovFactor() ?? 1
  E.yaw -= (dx * kx) / cerca
  E.pitch = limitar(E.pitch - (dy * ky) / cerca, -MAX_PITCH, MAX_PITCH)
}

/** Lets go of every key and centres the stick. */
export function soltarTeclas(): void {
  for (const k of Object.keys(E.teclas)) E.teclas[k] = false
  E.inventario?.teclasPuestas.clear()
  E.tac.x = E.tac.y = 0
  E.tac.correr = false
}

/** `quien` takes the player's control away, or lets go of him. Whatever he held is let go: nobody will hear of it. */
export function sujetar(quien: string, si: boolean): void {
  if (si === E.sujetan.has(quien)) return
  if (!si) {
    E.sujetan.delete(quien)
    return
  }
  E.sujetan.add(quien)
  ganchos.soltarDisparo?.()
  soltarTeclas()
}

export function abrirVocast(): void {
  if (enJuegoReal()) E.vocast?.abrir()
}

/** The fire button fires or grabs: a challenge room may leave him nothing to do with it. */
export const tieneFuego = (): boolean => E.armas !== null || !E.desarmado

export function disparar(): void {
  if (enJuegoReal() && puede('cuerpo') && (tieneFuego() || E.otroCuerpo?.activo)) ganchos.disparar?.()
}

export function soltarDisparo(): void {
  if (enJuegoReal()) ganchos.soltarDisparo?.()
}

// Something of the game couldn't go on by itself: says so, and offers to try again.
import { decir, type Frase } from '../../paquete'
import { abrirModal } from './modal'

/** This may be all that the page ever shows: nobody else puts its buttons into the player's language. */
const REINTENTAR = { en: 'Try again', es: 'Reintentar' }
const CERRAR = { en: 'Close', es: 'Cerrar' }

/** `salir`: where whoever doesn't try again goes; without it the page stays as it is. */
export function mostrarFallo(
  texto: string,
  reintentar: (() => void) | null,
  salir?: { dice: Frase; hacer: () => void },
): void {
  const ventana = document.getElementById('fallo')
  const parrafo = document.getElementById('fallo-texto')
  if (!(ventana instanceof HTMLDialogElement) || !parrafo) return
  parrafo.textContent = texto
  // A key closes it, too.
  let elige = salir?.hacer
  ventana.onclose = () => elige?.()
  const boton = (id: string, dice: Frase, hacer: (() => void) | null | undefined) => {
    const b = document.getElementById(id)
    if (!b) return
    b.textContent = decir(dice)
    b.hidden = hacer === null
    b.onclick = () => {
      elige = hacer ?? undefined
      ventana.close()
    }
  }
  boton('fallo-reintentar', REINTENTAR, reintentar)
  boton('fallo-cerrar', salir?.dice ?? CERRAR, salir?.hacer)
  abrirModal(ventana)
}

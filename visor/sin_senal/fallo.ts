// Something of the game couldn't go on by itself: says so, and offers to try again.
import { decir, type Frase } from '../../paquete'
import { abrirModal } from './modal'

/** This may be all that the page ever shows: nobody else puts its buttons into the player's language. */
const REINTENTAR = { en: 'Try again', es: 'Reintentar' }
const CERRAR = { en: 'Close', es: 'Cerrar' }

export function mostrarFallo(texto: string, reintentar: (() => void) | null): void {
  const ventana = document.getElementById('fallo')
  const parrafo = document.getElementById('fallo-texto')
  if (!(ventana instanceof HTMLDialogElement) || !parrafo) return
  parrafo.textContent = texto
  const boton = (id: string, dice: Frase, hacer: (() => void) | null) => {
    const b = document.getElementById(id)
    if (!b) return
    b.textContent = decir(dice)
    b.hidden = hacer === null
    b.onclick = () => {
      ventana.close()
      hacer?.()
    }
  }
  boton('fallo-reintentar', REINTENTAR, reintentar)
  boton('fallo-cerrar', CERRAR, () => {})
  abrirModal(ventana)
}

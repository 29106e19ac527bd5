// Something of the game couldn't go on by itself: says so, and offers to try again.
import { abrirModal } from './modal'

export function mostrarFallo(texto: string, reintentar: (() => void) | null): void {
  const ventana = document.getElementById('fallo')
  const parrafo = document.getElementById('fallo-texto')
  if (!(ventana instanceof HTMLDialogElement) || !parrafo) return
  parrafo.textContent = texto
  const boton = (id: string, hacer: (() => void) | null) => {
    const b = document.getElementById(id)
    if (!b) return
    b.hidden = hacer === null
    b.onclick = () => {
      ventana.close()
      hacer?.()
    }
  }
  boton('fallo-reintentar', reintentar)
  boton('fallo-cerrar', () => {})
  abrirModal(ventana)
}

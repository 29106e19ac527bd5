// The offline dialog: says whether the game can be played without a network, and takes a pack.
import './ventana.css'
import { type ContextoPanel, decir, PanelPaquete } from '../../paquete'
import { abrirModal } from './modal'

/**
 * Holds the dialog's frame and texts, while `PanelPaquete` does the work with the pack. The
 * element is built once and stays in the document; opening and closing only show and hide it.
 */
export class VentanaPaquete {
  readonly panel: PanelPaquete
  private readonly raiz = document.createElement('dialog')
  private readonly texto = document.createElement('p')
  private readonly nota = document.createElement('p')

  constructor(ctx: ContextoPanel & { alCerrar(): void }) {
    this.panel = new PanelPaquete(ctx)
    const titulo = document.createElement('h2')
    titulo.id = 'sin-señal-titulo'
    titulo.textContent = decir({ en: 'Play offline', es: 'Jugar sin señal' })
    const cerrar = document.createElement('button')
    cerrar.type = 'button'
    cerrar.textContent = decir({ en: 'Close', es: 'Cerrar' })
    cerrar.onclick = () => this.raiz.close()
    this.raiz.id = 'sin-señal'
    this.raiz.setAttribute('aria-labelledby', titulo.id)
    this.nota.className = 'nota'
    this.raiz.append(titulo, this.texto, this.panel.raiz, this.nota, cerrar)
    // Listens on the dialog itself, so the button, the Escape key and a pad's back order all end
    // in `alCerrar`.
    this.raiz.addEventListener('close', () => ctx.alCerrar())
    document.body.append(this.raiz)
  }

  get abierta(): boolean {
    return this.raiz.open
  }

  decir(texto: string, nota: string, puede: boolean): void {
    this.texto.textContent = texto
    this.nota.textContent = nota
    // Where no pack can be stored the panel disappears, and the text alone explains why.
    this.panel.raiz.hidden = !puede
  }

  /**
   * Calling it while the dialog is open does nothing, because `abrirModal` returns early.
   */
  abrir(): void {
    abrirModal(this.raiz)
  }
}

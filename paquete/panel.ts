// The part of a page that takes a pack: a button for the file, the copy's progress, and one line that says what
// to do when something went wrong. The first screen and the player's own dialog both show it.
import './panel.css'
import { buscarParte, type Parte } from './almacen'
import { type Copia, copiarPaquete, type OyenteCopia } from './copia'
import { FalloPaquete, tamaño, textoFallo } from './fallo'
import { decir } from './frases'
import { nombreDe } from './fuente'
import { cadaTanto, Ritmo, textoFalta } from './ritmo'

export interface ContextoPanel {
  /** `cambio`: another pack than before is active now. The panel can be used again once this is done. */
  alTerminar(cambio: boolean): void | Promise<void>
  alEmpezar?(): void
  /** The copy stopped short. */
  alDetener?(): void
  /** The old pack is about to be deleted. */
  alSoltarViejo?(): void
  /** Stands in for the file picker, where a shell has its own. */
  elegir?(): void
}

const boton = (clase: string, texto: string) => {
  const b = document.createElement('button')
  b.type = 'button'
  b.className = clase
  b.textContent = texto
  return b
}

const EN_ESPERA = {
  en: 'Another tab is copying a pack. This one goes on when that is done.',
  es: 'Otra pestaña está copiando un paquete. Esta sigue cuando termine.',
}
const deTotal = (hecho: number, total: number) =>
  `${tamaño(hecho)} ${decir({ en: 'of', es: 'de' })} ${tamaño(total)}`

/** Milliseconds between two changes of the words: the bar shows the rest. */
const CADA = 500

export class PanelPaquete {
  readonly raiz = document.createElement('div')
  readonly elegir = boton('copia-elegir', decir({ en: 'Choose the pack', es: 'Elegir el paquete' }))
  /** For a pack that the site itself offers; shown by `ofrecer`. */
  readonly bajar = boton('copia-otra', '')
  private readonly borrar = boton(
    'copia-otra',
    decir({ en: 'Delete the old one and go on', es: 'Borrar el anterior y seguir' }),
  )
  private readonly cancelar = boton('copia-otra', decir({ en: 'Cancel', es: 'Cancelar' }))
  /** The file that the words below are about. */
  private readonly nombre = document.createElement('p')
  private readonly barra = document.createElement('progress')
  private readonly linea = document.createElement('p')
  private readonly archivo = document.createElement('input')
  private copia: Copia | null = null
  /** What is or was being copied: the question about the old pack needs it again. */
  private origen: File | URL | null = null

  constructor(private readonly ctx: ContextoPanel) {
    this.raiz.className = 'copia'
    this.nombre.className = 'copia-nombre'
    this.linea.className = 'copia-linea'
    this.linea.setAttribute('role', 'status')
    this.barra.setAttribute('aria-label', decir({ en: 'Copying the pack', es: 'Copia del paquete' }))
    // No list of endings: pickers on phones grey out what they don't know.
    this.archivo.type = 'file'
    this.archivo.hidden = true
    for (const e of [this.bajar, this.borrar, this.cancelar, this.barra]) e.hidden = true
    this.raiz.append(
      this.nombre,
      this.barra,
      this.linea,
      this.elegir,
      this.bajar,
      this.borrar,
      this.cancelar,
      this.archivo,
    )

    this.elegir.onclick = () => (ctx.elegir ? ctx.elegir() : this.archivo.click())
    this.archivo.onchange = () => {
      const elegido = this.archivo.files?.[0]
      if (elegido) void this.copiar(elegido)
      // The same file can be chosen again.
      this.archivo.value = ''
    }
    this.borrar.onclick = () => void (this.origen && this.copiar(this.origen, true))
    this.cancelar.onclick = () => this.copia?.cancelar()
  }

  get copiando(): boolean {
    return this.copia !== null
  }

  decir(texto: string, mal = false, nombre = ''): void {
    this.nombre.textContent = nombre
    this.linea.textContent = texto
    this.linea.classList.toggle('mal', mal)
  }

  /** The site names a pack that can be downloaded. */
  ofrecer(url: URL, bytes: number): void {
    this.bajar.textContent = `${decir({ en: 'Download', es: 'Descargar' })} (${tamaño(bytes)})`
    this.bajar.onclick = () => void this.copiar(url)
    this.bajar.hidden = this.copiando
  }

  /** Tells of a copy that was cut off. */
  mostrarParte({ nombre, hecho, total }: Parte): void {
    if (this.copiando) return
    this.barra.max = total
    this.barra.value = hecho
    this.barra.hidden = false
    this.decir(
      decir({
        en: `${deTotal(hecho, total)} are copied. Choose the same file and it goes on from there.`,
        es: `Quedó copiado hasta ${deTotal(hecho, total)}. Elige el mismo archivo y sigue desde ahí.`,
      }),
      false,
      nombre || decir({ en: 'A copy was cut off', es: 'Hay una copia a medias' }),
    )
  }

  private mostrar(copiando: boolean): void {
    this.elegir.hidden = copiando
    this.bajar.hidden = copiando || !this.bajar.textContent
    this.barra.hidden = this.cancelar.hidden = !copiando
    this.borrar.hidden = true
  }

  /** Answers what shows the progress of one copy. */
  private contador(nombre: string): OyenteCopia['progreso'] {
    let ritmo = new Ritmo()
    let antes = true
    const toca = cadaTanto(CADA)
    return (hecho, total, viejos) => {
      this.barra.max = total
      this.barra.value = hecho
      // Proving goes at another pace than copying.
      if (viejos !== antes) ritmo = new Ritmo()
      antes = viejos
      if (!toca(hecho, total, viejos)) return
      const falta = ritmo.falta(hecho, total, performance.now())
      const cuanto = deTotal(hecho, total)
      if (hecho === total) this.decir(decir({ en: 'Finishing…', es: 'Terminando…' }), false, nombre)
      else if (viejos) this.decir(`${decir({ en: 'Checking', es: 'Revisando' })}: ${cuanto}`, false, nombre)
      else this.decir(falta === null ? cuanto : `${cuanto}, ${textoFalta(falta)}`, false, nombre)
    }
  }

  private async copiar(origen: File | URL, borrarViejo = false): Promise<void> {
    if (this.copia) return
    this.origen = origen
    const nombre = nombreDe(origen instanceof URL ? origen.href : origen)
    this.barra.removeAttribute('value')
    this.decir(decir({ en: 'Reading the pack…', es: 'Leyendo el paquete…' }), false, nombre)
    this.copia = copiarPaquete(origen, borrarViejo, {
      progreso: this.contador(nombre),
      enEspera: () => this.decir(decir(EN_ESPERA), false, nombre),
      soltarViejo: () => this.ctx.alSoltarViejo?.(),
    })
    this.mostrar(true)
    this.ctx.alEmpezar?.()
    try {
      const cambio = await this.copia.final
      this.copia = null
      this.cancelar.hidden = true
      this.decir(decir({ en: 'Done.', es: 'Listo.' }), false, nombre)
      await this.ctx.alTerminar(cambio)
      this.mostrar(false)
      this.decir('')
    } catch (e) {
      const f = e instanceof FalloPaquete ? e : new FalloPaquete('mover')
      this.copia = null
      this.mostrar(false)
      await this.explicar(f, nombre)
      this.ctx.alDetener?.()
    }
  }

  private async explicar({ codigo, detalle }: FalloPaquete, nombre: string): Promise<void> {
    const parte = codigo === 'cancelado' ? await buscarParte() : null
    if (parte) this.mostrarParte(parte)
    else if (detalle.cabeSinViejo) {
      this.borrar.hidden = false
      const faltan = tamaño(detalle.faltan ?? 0)
      const frase = {
        en: `About ${faltan} of room are missing. It fits once the pack that is here is deleted; saved games stay.`,
        es: `Faltan unos ${faltan} de lugar. Alcanza si antes se borra el paquete que ya está; las partidas guardadas quedan.`,
      }
      this.decir(decir(frase), true, nombre)
    } else this.decir(textoFallo(codigo, detalle), codigo !== 'cancelado', nombre)
  }
}

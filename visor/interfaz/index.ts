// The side menu over the game and the button that opens it: where they stand, what they are called, and
// when they may not show.

import { guardar, leerJson } from '../comun/preferencias'
import { alCambiarNombres, aparato, nombreDe } from '../controles'
import { configurarHud, disposicionHud, type ModoHud, modoHud, ponerModoHud } from '../hud'
import { alCambiarIdioma, decir, type Frase } from '../idioma'

const CLAVE = 'hw_menu_grupos'
/**
 * Saved states are laid over these; a group in neither starts closed.
 */
const ABIERTOS_AL_INICIO: Record<string, boolean> = { 'g-juego': true }
/** Group that opens with the menu, by the mode being played. */
const GRUPO_DEL_MODO: Record<string, string> = {
  escenarios: 'g-escenarios',
  museo: 'g-museo',
  catalogo: 'g-museo',
}
/**
 * Width in pixels assumed until the button has once been measured.
 */
const ANCHO_BOTON = 96
/** Gap between button and panel, and between neighbouring buttons. */
const AIRE = 6

const ROTULOS = {
  abrir: {
    simbolo: '☰',
    texto: { en: 'MENU', es: 'MENÚ' },
    titulo: { en: 'Open the menu (Tab or M)', es: 'Abrir el menú (Tab o M)' },
    expandido: 'false',
  },
  cerrar: {
    simbolo: '✕',
    texto: { en: 'CLOSE', es: 'CERRAR' },
    titulo: {
      en: 'Close the menu and go back (Tab, M or Escape)',
      es: 'Cerrar el menú y volver (Tab, M o Escape)',
    },
    expandido: 'true',
  },
}
const TEXTOS_HUD: Record<ModoHud, readonly [nombre: Frase, linea: Frase]> = {
  adaptado: [
    { en: 'HUD: fitted to the screen', es: 'HUD: adaptado a la pantalla' },
    {
      en: 'LIFE, radar, weapon and item in the corners of the screen (upright or wide), clear of the touch controls; LIFE always in view.',
      es: 'LIFE, radar, arma e ítem en las esquinas de la pantalla (vertical u horizontal), sin tapar los controles táctiles; LIFE siempre a la vista.',
    },
  ],
  original: [
    { en: 'HUD: original', es: 'HUD: original' },
    {
      en: 'The game’s 320×240 frame, enlarged and centred; LIFE appears when it changes and goes after 5 s.',
      es: 'El cuadro de 320×240 del juego, ampliado y centrado; LIFE aparece cuando cambia la vida y se va a los 5 s.',
    },
  ],
}

/** What holds the screen; while any is true the menu may not show. */
export interface Ocupado {
  /** A scene or a chain of scenes. */
  cine?: boolean
  titulo?: boolean
  vocast?: boolean
  gameOver?: boolean
}

/**
 * True while keys belong to a form field. Inputs that take no text, such as checkboxes and
 * buttons, don't count, so the menu keys still work after one is clicked.
 */
function escribiendo(): boolean {
  const e = document.activeElement
  if (e instanceof HTMLInputElement) return !/^(checkbox|radio|range|button|submit|reset)$/.test(e.type)
  return e instanceof HTMLSelectElement || e instanceof HTMLTextAreaElement
}

/**
 * Whether the menu is open is kept only in the panel's class `oculto`. Other code may change it,
 * so `cuadro` compares it with the previous frame and brings the page into line.
 */
export class Interfaz {
  readonly tactil: boolean
  alCerrar: (() => void) | null
  alAbrir: (() => void) | null
  readonly panel = document.getElementById('panel')
  readonly boton = document.getElementById('mostrar')
  bloqueada = false
  readonly estadoGrupos: Record<string, boolean> = { ...ABIERTOS_AL_INICIO }

  /** Radio buttons on the page: a live list. */
  private readonly radio = document.getElementsByClassName('vocast-boton')
  /**
   * Layout that `ubicar` last applied; emptying it makes the next call measure and write
   * everything again.
   */
  private _clavePos = ''
  private _claveBoton = ''
  private _abiertoAntes = false
  /** Group that opens by itself: that isn't remembered. */
  private _abriendo: Element | null = null
  private rotulo: Element | null = null
  /**
   * One element for the button's whole life: relabelling puts it back in, and `rotularTecla`
   * changes its text in place.
   */
  private readonly tecla = document.createElement('kbd')
  private anchoBoton = 0

  constructor(opc: { tactil?: boolean; alCerrar?: () => void; alAbrir?: () => void } = {}) {
    this.tactil = opc.tactil ?? false
    this.alCerrar = opc.alCerrar ?? null
    this.alAbrir = opc.alAbrir ?? null
    configurarHud({ tactil: this.tactil })
    this.prepararGrupos()
    this.prepararOpcionHud()
    addEventListener('keydown', e => this._tecla(e))
    addEventListener('resize', () => this.olvidarPlaza())
    alCambiarNombres(() => this.rotularTecla())
    // The open state hasn't changed, so without emptying the key the old language would stay on
    // the button.
    alCambiarIdioma(() => {
      this._claveBoton = ''
      this._rotularBoton()
    })
    if (this.boton) new ResizeObserver(() => this.olvidarPlaza()).observe(this.boton)
    // The label goes in before the button is placed, because its width decides where the radio
    // button stands.
    this._rotularBoton()
    this.ubicar()
  }

  get abierto(): boolean {
    return this.panel !== null && !this.panel.classList.contains('oculto')
  }

  abrirMenu(): void {
    if (this.bloqueada || !this.panel) return
    this.mostrarPanel(true)
    this._abrirGrupoDelModo()
    this.alAbrir?.()
    this._rotularBoton()
  }

  /**
   * The state is read before hiding, so `alCerrar` runs only if the menu really was open.
   */
  cerrarMenu(): void {
    const estaba = this.abierto
    this.mostrarPanel(false)
    this._rotularBoton()
    if (estaba) this.alCerrar?.()
  }

  alternarMenu(): void {
    if (this.abierto) this.cerrarMenu()
    else this.abrirMenu()
  }

  /** Once in every drawn frame, before anything ends the frame early. */
  cuadro(e: Ocupado): void {
    // When the screen becomes held, the panel is hidden directly and not through `cerrarMenu`, so
    // `alCerrar` isn't called.
    const bloqueada = Boolean(e.cine || e.titulo || e.vocast || e.gameOver)
    if (bloqueada !== this.bloqueada) {
      this.bloqueada = bloqueada
      document.body.classList.toggle('ui-bloqueada', bloqueada)
    }
    // Something else may have opened it, such as the mouse that a scene lets go.
    if (bloqueada && this.abierto) this.mostrarPanel(false)
    const { abierto } = this
    // This catches every way of opening or closing, including those that bypass `abrirMenu`. After
    // `abrirMenu` the group is asked for twice, which does no harm: one already open is left
    // alone.
    if (abierto !== this._abiertoAntes) {
      this._abiertoAntes = abierto
      document.body.classList.toggle('menu-abierto', abierto)
      if (abierto) this._abrirGrupoDelModo()
    }
    // Label first: a new one forgets the place, and `ubicar` then measures the new width in the
    // same frame.
    this._rotularBoton()
    this.ubicar()
  }

  /** Puts the button in its place and tells the page's style where panel and radio button go. */
  ubicar(): void {
    const { boton } = this
    if (!boton) return
    const d = disposicionHud()
    // The first radio button to appear, or the last to go, changes the key and so forces a new
    // placing even if the HUD's layout is the same.
    const clave = this.radio.length ? `${d.clave} radio` : d.clave
    if (clave === this._clavePos) return
    this._clavePos = clave
    // A button that isn't being displayed measures 0; then the last known width serves. With x =
    // 10 and a width of 96 the radio button goes to 10 + 96 + 6 = 112.
    this.anchoBoton = boton.offsetWidth || this.anchoBoton || ANCHO_BOTON
    const { x, y, alto } = d.botonMenu
    boton.style.left = `${x}px`
    boton.style.top = `${y}px`
    const raiz = document.documentElement.style
    raiz.setProperty('--menu-left', `${Math.max(8, x)}px`)
    raiz.setProperty('--menu-top', `${y + alto + AIRE}px`)
    raiz.setProperty('--hud-k', String(d.kcss))
    raiz.setProperty('--vocast-x', `${x + this.anchoBoton + AIRE}px`)
    raiz.setProperty('--vocast-y', `${y}px`)
    raiz.setProperty('--aviso-y', `${d.avisos.y}px`)
    raiz.setProperty('--aviso-ancho', `${d.avisos.ancho}px`)
  }

  /**
   * Only marks the place as stale; the measuring waits for the next `ubicar`, so several changes
   * within a frame cost one layout.
   */
  private olvidarPlaza(): void {
    this._clavePos = ''
  }

  private mostrarPanel(si: boolean): void {
    this.panel?.classList.toggle('oculto', !si)
    if (this.boton) this.boton.hidden = si
  }

  private _rotularBoton(): void {
    const { boton } = this
    if (!boton) return
    const clave = this.abierto ? 'cerrar' : 'abrir'
    // Others may write into the button: then its text part is gone.
    if (clave === this._claveBoton && this.rotulo?.parentNode === boton) return
    // From here the content is rebuilt whole, which also takes out the key's element; it is
    // appended again unless the menu was set up for touch.
    this._claveBoton = clave
    const r = ROTULOS[clave]
    this.rotulo = document.createElement('span')
    this.rotulo.textContent = decir(r.texto)
    boton.replaceChildren(`${r.simbolo} `, this.rotulo)
    if (!this.tactil) boton.append(' ', this.tecla)
    this.rotularTecla()
    boton.title = decir(r.titulo)
    boton.setAttribute('aria-expanded', r.expandido)
  }

  /** The button itself stays as it is: it may be under the mouse that has just come down. */
  private rotularTecla(): void {
    this.tecla.hidden = aparato() === 'tactil'
    this.tecla.textContent = this.tecla.hidden ? '' : nombreDe('start')
    this.olvidarPlaza()
  }

  /**
   * Auto-repeat is ignored, or holding M would open and close the menu in turn. Escape counts only
   * with the menu open, and keys not used here keep their default action.
   */
  private _tecla(e: KeyboardEvent): void {
    if (e.repeat || this.bloqueada || document.body.classList.contains('modo-camara') || escribiendo()) return
    if (e.code === 'KeyM') this.alternarMenu()
    else if (e.code === 'Escape' && this.abierto) this.cerrarMenu()
    else return
    e.preventDefault()
  }

  private prepararGrupos(): void {
    const guardado = leerJson(CLAVE)
    // Only booleans are taken over, so damaged storage can't put other values into the states.
    if (guardado && typeof guardado === 'object')
      for (const [id, v] of Object.entries(guardado)) if (typeof v === 'boolean') this.estadoGrupos[id] = v
    for (const g of this.panel?.querySelectorAll<HTMLDetailsElement>('details.grupo') ?? []) {
      g.open = this.estadoGrupos[g.id] ?? false
      g.addEventListener('toggle', () => {
        if (g === this._abriendo) {
          this._abriendo = null
          return
        }
        // The event comes after the change, also for the `open` set above at the start; a state
        // equal to the stored one needs no saving. Closing a group that opened by itself ends here
        // too if it was stored as closed.
        if (g.open === (this.estadoGrupos[g.id] ?? false)) return
        this.estadoGrupos[g.id] = g.open
        guardar(CLAVE, JSON.stringify(this.estadoGrupos))
      })
    }
  }

  private _abrirGrupoDelModo(): void {
    const k = document.getElementById('g-esc-k')
    const sel = document.getElementById('esc-sel')
    if (k) k.textContent = sel instanceof HTMLSelectElement ? sel.value : ''
    const modo = this.panel?.querySelector<HTMLElement>('.activo[data-modo]')?.dataset.modo ?? ''
    const g = document.getElementById(GRUPO_DEL_MODO[modo] ?? '')
    // A group already open must not be marked: setting `open` again fires no event, and the mark
    // would stay and swallow the player's next toggle.
    if (!(g instanceof HTMLDetailsElement) || g.open) return
    // Marked before opening, so that the listener in `prepararGrupos` clears the mark and stores
    // nothing.
    this._abriendo = g
    g.open = true
  }

  private prepararOpcionHud(): void {
    const boton = document.getElementById('opt-hud')
    if (!boton) return
    const info = document.getElementById('hud-info')
    const rotular = () => {
      const [nombre, linea] = TEXTOS_HUD[modoHud()]
      boton.textContent = decir(nombre)
      if (info) info.textContent = decir(linea)
    }
    // The click only sets the mode; the texts are rewritten on 'hud-modo', so a change made
    // elsewhere that sends this event shows here as well.
    boton.addEventListener('click', () => ponerModoHud(modoHud() === 'original' ? 'adaptado' : 'original'))
    addEventListener('hud-modo', () => {
      rotular()
      this.olvidarPlaza()
    })
    alCambiarIdioma(rotular)
    rotular()
  }
}

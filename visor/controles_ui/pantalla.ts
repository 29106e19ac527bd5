// The controls screen: a full-page layer over game, title and menus. While it is open it owns the keyboard
// and the pad. It stores nothing: every change goes at once to the settings that it shows.

import { soltarMouse } from '../comun/mouse'
import {
  ACCIONES,
  alCambiar,
  bloquearEntrada,
  bloquearMando,
  mandoConectado,
  restaurarMando,
  restaurarQuest,
  restaurarTactil,
  restaurarTeclado,
  TACTIL,
  tipoMando,
  vibrar,
} from '../controles'
import { alCambiarIdioma, decir, type Frase, idioma } from '../idioma'
import { FlancosMando, NavMando } from '../nav_mando'
import { type Capa, type Captura, CONTENIDO, crearCapa, ESTADO, PESTANAS, type Pestana } from './dibujo'
import { apretados, pasoMando, teclaPantalla } from './entrada'
import { conectarPanel, rotularPanel } from './menu_lateral'
import { nombreTipo, type Opcion } from './opciones'

/** Milliseconds that a passing notice stays. */
const AVISO = 3000

const FABRICA: Readonly<Record<Pestana, readonly [restaurar: () => void, aviso: Frase]>> = {
  teclado: [restaurarTeclado, { en: 'Keyboard as it came.', es: 'Teclado de fábrica.' }],
  joystick: [
    restaurarMando,
    {
      en: 'Pad as it came (the console’s buttons; type automatic).',
      es: 'Joystick de fábrica (los botones de la consola; tipo automático).',
    },
  ],
  celular: [restaurarTactil, { en: 'Touch pad as it came.', es: 'Mando táctil de fábrica.' }],
  quest: [
    restaurarQuest,
    {
      en: 'Quest as it came (right-handed, snaps of 30°, walks where the controller points).',
      es: 'Quest de fábrica (diestro, giro de a 30°, marcha hacia el control).',
    },
  ],
}

const esPestana = (v: unknown): v is Pestana => PESTANAS.some(p => p.id === v)

export class PantallaControles {
  abierta = false
  pestana: Pestana = 'teclado'
  esperando: Captura | null = null
  readonly nav = new NavMando(() => this.filas())
  flancos = new FlancosMando()
  /** Raw buttons that are ignored until they have been let go: "pad:button". */
  sostenidos = new Set<string>()
  opts = new Map<string, Opcion>()
  /** Whether the page shows in the headset, where this layer can't be seen. */
  enVR: (() => boolean) | null = null
  /** Opens the headset's own controls menu instead. */
  alAbrirVR: (() => void) | null = null

  private capa: Capa | null = null
  private lengua = ''
  private cuadro = 0
  private reloj: ReturnType<typeof setTimeout> | undefined

  constructor() {
    if (typeof document === 'undefined') return
    const refrescar = () => {
      this.rotularPanel()
      if (this.abierta) this.dibujar()
    }
    alCambiar(refrescar)
    alCambiarIdioma(refrescar)
    addEventListener('gamepaddisconnected', refrescar)
    addEventListener('gamepadconnected', e => {
      refrescar()
      this._aviso(
        `${decir({ en: 'Pad connected', es: 'Joystick conectado' })}: ${nombreTipo(tipoMando(e.gamepad))} (${e.gamepad.id})`,
      )
    })
    addEventListener('qvr:controles', e => {
      const detalle: unknown = e instanceof CustomEvent ? e.detail : null
      this.abrir(detalle && typeof detalle === 'object' && 'pestana' in detalle ? detalle.pestana : undefined)
    })
    const conectar = () => conectarPanel(this)
    if (document.readyState === 'loading') document.addEventListener('DOMContentLoaded', conectar)
    else conectar()
  }

  abrir(pestana?: unknown): void {
    if (typeof document === 'undefined') return
    if (this.enVR?.()) {
      this.alAbrirVR?.()
      return
    }
    // Its fixed labels are in the language in which it was built.
    if (!this.abierta && this.lengua !== idioma.texto) {
      this.capa?.raiz.remove()
      this.capa = null
    }
    this.lengua = idioma.texto
    this.capa ??= this.construir()
    if (this.abierta) {
      if (esPestana(pestana)) this.ponerPestana(pestana)
      return
    }
    const propia = TACTIL ? 'celular' : mandoConectado() ? 'joystick' : 'teclado'
    this.pestana = esPestana(pestana) ? pestana : propia
    this.abierta = true
    this.capa.raiz.hidden = false
    this.esperando = null
    soltarMouse()
    bloquearMando(true)
    bloquearEntrada(e => this._tecla(e))
    this.nav.limpiar()
    this.capa.tabla.scrollTop = 0
    this.dibujar()
    this.enfocarPestana()
    const sinCasillas = this.pestana === 'celular' || this.pestana === 'quest'
    this._aviso(
      sinCasillas
        ? decir({
            en: 'Choose an option and change it with ‹ › (or ← →).',
            es: 'Elegí una opción y cambiala con ‹ › (o ← →).',
          })
        : decir({
            en: 'Choose a field and press the new key or button.',
            es: 'Elegí una casilla y apretá la tecla o el botón nuevo.',
          }),
    )
    // The button that opened the screen must not act on it.
    this.flancos = new FlancosMando()
    this.sostenidos = apretados()
    const girar = () => {
      this.cuadro = requestAnimationFrame(girar)
      this._cuadro()
    }
    this.cuadro = requestAnimationFrame(girar)
  }

  cerrar(): void {
    if (!this.abierta || !this.capa) return
    this.abierta = false
    this.esperando = null
    this._aviso('')
    this.capa.raiz.hidden = true
    this.nav.limpiar()
    cancelAnimationFrame(this.cuadro)
    bloquearEntrada(null)
    bloquearMando(false)
    this.rotularPanel()
    dispatchEvent(new CustomEvent('qvr:controles-cerrado'))
  }

  ponerPestana(pestana: Pestana): void {
    if (this.esperando) this.cancelar()
    this.pestana = pestana
    if (this.capa) this.capa.tabla.scrollTop = 0
    this.dibujar()
    if (this.nav.el?.dataset.pest) this.enfocarPestana()
  }

  /** Steps an option of the shown tab. */
  cambiar(id: string, paso: number): void {
    try {
      const negativa = this.opts.get(id)?.cambiar(paso)
      if (negativa) this._aviso(negativa)
    } catch (e) {
      console.warn('controles_ui', e)
    }
    this.dibujar()
  }

  /** Starts to wait for the new key or pad button of an action. */
  esperar(id: string, tipo: Captura['tipo']): void {
    const accion = ACCIONES.find(a => a.id === id)
    if (!accion) return
    this.esperando = { accion, tipo, desde: performance.now() }
    this._aviso(
      tipo === 'tecla'
        ? decir({
            en: `Press a key for “${accion.en}” (Esc = cancel).`,
            es: `Apretá una tecla para «${accion.texto}» (Esc = cancelar).`,
          })
        : decir({
            en: `Press a button of the pad for “${accion.en}” (Esc or 6 s of waiting = cancel).`,
            es: `Apretá un botón del joystick para «${accion.texto}» (Esc o esperar 6 s = cancelar).`,
          }),
      false,
    )
    this.sostenidos = apretados()
    this.dibujar()
  }

  /** Ends the capture with a notice. */
  terminar(aviso: string): void {
    this.esperando = null
    this._aviso(aviso)
    this.dibujar()
  }

  cancelar(): void {
    this.terminar(decir({ en: 'Cancelled.', es: 'Cancelado.' }))
  }

  /** Factory settings of the shown tab. */
  restaurar(): void {
    this.esperando = null
    const [restaurar, aviso] = FABRICA[this.pestana]
    restaurar()
    this._aviso(decir(aviso))
  }

  probar(): void {
    vibrar('harpool')
  }

  rotularPanel(): void {
    rotularPanel()
  }

  dibujar(): void {
    const capa = this.capa
    if (!capa) return
    const clave = this.nav.el?.dataset.k
    for (const p of capa.pestanas) p.setAttribute('aria-selected', String(p.dataset.pest === this.pestana))
    const { filas, opciones } = CONTENIDO[this.pestana](this.esperando)
    this.opts = new Map(opciones.map(o => [o.id, o]))
    const alto = capa.tabla.scrollTop
    capa.tabla.replaceChildren(...filas)
    capa.tabla.scrollTop = alto
    capa.estado.textContent = ESTADO[this.pestana]()
    if (clave === undefined) return
    const mismo = this.filas()
      .flat()
      .find(el => el.dataset.k === clave)
    if (mismo) this.nav.pintar(mismo)
    else this.nav.ubicar()
  }

  /** Left and right: a step of the focused option, else along the row; tabs follow the focus. */
  _lado(paso: number): void {
    const opcion = this.nav.el?.dataset.op
    if (opcion !== undefined) {
      this.cambiar(opcion, paso)
      return
    }
    this.nav.mover(paso < 0 ? 'izq' : 'der')
    const pestana = this.nav.el?.dataset.pest
    if (esPestana(pestana) && pestana !== this.pestana) this.ponerPestana(pestana)
  }

  _otraPestana(paso: number): void {
    const n = PESTANAS.length
    const i = PESTANAS.findIndex(p => p.id === this.pestana)
    this.ponerPestana(PESTANAS[(i + paso + n) % n]!.id)
    this.enfocarPestana()
  }

  _tecla(e: KeyboardEvent): boolean {
    return teclaPantalla(this, e)
  }

  _cuadro(): void {
    pasoMando(this)
  }

  /** A passing notice goes by itself; one for a capture stays until the next. */
  _aviso(texto: string, pasajero = true): void {
    if (!this.capa) return
    const linea = this.capa.aviso
    clearTimeout(this.reloj)
    linea.textContent = texto
    if (!pasajero || !texto) return
    this.reloj = setTimeout(() => {
      if (!this.esperando) linea.textContent = ''
    }, AVISO)
  }

  private enfocarPestana(): void {
    const el = this.capa?.pestanas.find(p => p.dataset.pest === this.pestana)
    if (el) this.enfocar(el)
  }

  private enfocar(el: HTMLElement): void {
    this.nav.pintar(el)
    this.nav.ubicar()
  }

  /** What keys and pad can focus: the tabs, one row for each row of the table, the footer. */
  private filas(): HTMLElement[][] {
    if (!this.capa) return []
    const { pestanas, tabla, pie } = this.capa
    const filas = Array.from(tabla.children, f => [...f.querySelectorAll<HTMLElement>('[data-k]')])
    return [pestanas, ...filas, pie]
  }

  private construir(): Capa {
    const capa = crearCapa()
    for (const tipo of ['pointerdown', 'mousedown', 'touchstart'] as const) {
      capa.raiz.addEventListener(tipo, e => e.stopPropagation(), { passive: true })
    }
    capa.raiz.addEventListener('click', e => {
      e.stopPropagation()
      const boton = e.target instanceof Element ? e.target.closest('button') : null
      if (boton) this.apretar(boton)
    })
    document.body.append(capa.raiz)
    return capa
  }

  private apretar(boton: HTMLElement): void {
    const { pest, op, paso, hace, accion, tipo } = boton.dataset
    // A click moves the focus, too, so that keys go on from there. Arrows stand for their value.
    const foco = boton.dataset.k ? boton : boton.parentElement?.querySelector<HTMLElement>('[data-k]')
    if (foco) this.enfocar(foco)
    if (esPestana(pest)) this.ponerPestana(pest)
    else if (op !== undefined) this.cambiar(op, Number(paso ?? 1))
    else if (hace === 'probar' || hace === 'restaurar' || hace === 'cerrar') this[hace]()
    else if (accion !== undefined) this.esperar(accion, tipo === 'boton' ? 'boton' : 'tecla')
  }
}

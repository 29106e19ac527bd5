// The title: a layer over the whole page with a clock of its own, from the first gesture over the splash screens and
// the picture to the menus, until the player has chosen what to do. What each state does stands in `estados.ts`.

import { guardarTodas } from '../comun/guardadas'
import type { Registro } from '../comun/leer'
import { interruptores } from '../comun/preferencias'
import { mensajeDe, registrarError } from '../comun/registro'
import { Ticks } from '../comun/ticks'
import { TACTIL } from '../controles'
import { type Foto, leerFotos } from '../fotos'
import { alCambiarIdioma, decir, decirRotulo, idioma } from '../idioma'
import { Arte } from './arte'
import { ALTO, ANCHO, type Color, type Textura, texVacia } from './cuadro'
import { dibujarCursor } from './cursor'
import { dibujar } from './dibujo'
import { Entrada } from './entrada'
import { ENTRADAS, type EntradaMenu, ofrecidas } from './entradas'
import { MenuEspecial } from './especial'
import { alEntrar, PASOS } from './estados'
import { enLengua } from './lengua'
import { rotuloBorde, rotuloCaja, rotuloPlano, textoMenu } from './letras'
import type { Dedos } from './lista_dedos'
import { MenuModo, PASOS_INICIO } from './modo'
import { Musica } from './musica'
import { leerOpciones, type Opciones, pagina, refrescarCompartidas } from './opciones'
import { escuchar } from './oyentes'
import { PantallaOpciones } from './pantalla_opciones'
import { leerExtras, type RecursosTitulo, recursosTitulo } from './recursos'
import { Rueda } from './rueda'
import type { Anfitrion, Boton, Estado, Pantalla, Punto, SonidoTitulo } from './tipos'
import { Vista } from './vista'

export type Desde = 'logos' | 'titulo' | 'start' | 'entrada' | 'menu'

/** What the player has decided. */
export interface Eleccion {
  entrada: string
  /** Absent where whoever takes over asks for it. */
  dificultad?: number
  opciones: Opciones
}

/** Starts the demonstration below the title. It calls `fin` when it ends by itself, with true when it was cut short;
 * the function that it answers ends it. */
export type GanchoDemo = (fin: (cortada: boolean) => void) => (() => void) | undefined

export interface OpcionesTitulo {
  contenedor?: HTMLElement
  sonido?: SonidoTitulo
  /** The main menu's rows; a function is asked at every show. */
  entradas?: readonly EntradaMenu[] | (() => Promise<readonly EntradaMenu[]>)
  alDemo?: GanchoDemo
  /** False: the owner calls `update` or `avanzar`. */
  reloj?: boolean
  /** Stacking order. */
  capa?: number
  /** Start-up screens before the splash screens. */
  inicio?: boolean
}

const NADA = texVacia(1, 1)
const MUDO: SonidoTitulo = { se() {}, cancion() {}, codigo() {} }
/** Longest time that one frame may bring, seconds, and its ticks. */
const CUADRO_MAX = 0.25
const TICKS_MAX = 8
const PULSO = 80

/** Start-up screens that this page has still to show. */
const pendientes = [...PASOS_INICIO]

/** Colours of whatever asks for a press, by the pulse. */
const PULSOS = Array.from({ length: PULSO }, (_, p): Color => {
  if (p < 32) return [255, 64, 64]
  if (p < 56) return [255 - 8 * (p - 31), 64 - 2 * (p - 31), 64 - 2 * (p - 31)]
  return [63 + 8 * (p - 55), 16 + 2 * (p - 55), 16 + 2 * (p - 55)]
})

/** Where in the first state a show begins. */
const PRIMERO: Readonly<Record<Desde, Estado>> = {
  logos: 'logo1',
  titulo: 'start',
  start: 'start',
  entrada: 'entrada',
  menu: 'menu',
}

export class Titulo implements Anfitrion {
  visible = false
  estado: Estado = 'cerrado'
  /** What is drawn in the states that share their drawing. */
  pantalla: 'titulo' | 'opciones' | 'especial' | 'extra' | 'modo' = 'titulo'
  n = 0
  f = 0
  /** Ticks without any input. */
  quieto = 0
  pulso = 0
  /** Every state since the last show: its tick, and the page's clock. */
  readonly registro: { estado: Estado; cuadro: number; ms: number }[] = []

  alDemo: GanchoDemo | null
  /** The page plays the demonstration below. */
  demoAtraccion = false
  fotosAlbum: (() => Foto[]) | null = null
  opc: Opciones = leerOpciones()
  vrPosible = false
  R: RecursosTitulo = SIN_RECURSOS
  extras: Registro = {}
  /** The hosted screen, and the state to go back to. */
  sub: Pantalla | null = null
  vuelta: Estado = 'menu'
  arte: Arte | null = null
  /** A splash screen was skipped. */
  salteado = false
  cortarDemo: (() => void) | null = null
  elegida: EntradaMenu | null = null
  cabezaOpciones: Textura = NADA

  readonly sonido: SonidoTitulo
  readonly musica: Musica
  readonly entrada: Entrada
  readonly rueda = new Rueda()
  readonly modo = new MenuModo(this)
  readonly especial = new MenuEspecial(this)
  readonly opciones = new PantallaOpciones(this)
  readonly conReloj: boolean
  _tPrev = 0
  /** The frame. */
  buf: Textura = NADA

  private readonly entradas: () => Promise<readonly EntradaMenu[]>
  private readonly inicio: boolean
  private readonly orden: number
  private readonly contenedor: HTMLElement | undefined
  /** Made for the first show, and kept. */
  vista: Vista | null = null
  private readonly ticks = new Ticks(TICKS_MAX)
  private textos = new Map<string, Textura & { ancho?: number }>()
  private pedidoExtras: Promise<Registro> | null = null
  private callar: (() => void) | null = null
  /** Ends listening for another language. */
  private sordo: (() => void) | null = null
  private pedido = 0
  private listo: ((e: Eleccion | null) => void) | null = null

  constructor(op: OpcionesTitulo = {}) {
    this.sonido = op.sonido ?? MUDO
    this.musica = new Musica(this.sonido)
    this.entrada = new Entrada(() => this.musica.despertar())
    const { entradas = ENTRADAS } = op
    this.entradas = typeof entradas === 'function' ? entradas : async () => entradas
    this.alDemo = op.alDemo ?? null
    this.conReloj = op.reloj ?? true
    this.inicio = (op.inicio ?? true) && interruptores.get('inicio') !== '0'
    this.orden = op.capa ?? 40
    this.contenedor = op.contenedor
    const xr = typeof navigator === 'undefined' ? undefined : navigator.xr
    xr?.isSessionSupported('immersive-vr').then(
      si => {
        this.vrPosible = si
      },
      () => {},
    )
  }

  // ---------------------------------------------------------------- a show

  /** Shows the title until the player has chosen; null when it was closed without a choice. */
  async mostrar({
    desde = 'logos',
    cursor,
  }: {
    desde?: Desde
    cursor?: string
  } = {}): Promise<Eleccion | null> {
    this.cerrar()
    this.visible = true
    this.estado = 'carga'
    this.montar()
    const resultado = new Promise<Eleccion | null>(listo => {
      this.listo = listo
    })
    // Closed and shown again meanwhile: that is another show.
    const { listo } = this
    const sigue = () => this.visible && this.listo === listo
    // Asked for at the same time, and once.
    this.pedidoExtras ??= leerExtras()
    const filas = this.entradas()
    try {
      // Until then nobody knows which languages the pack has.
      await idioma.iniciar()
      const R = await enLengua(await recursosTitulo())
      if (!sigue()) return resultado
      this.R = R
    } catch (e) {
      registrarError('título', `título: no cargaron las texturas: ${mensajeDe(e)}`)
      if (sigue()) this.cerrar()
      return resultado
    }
    const [extras, entradas] = await Promise.all([this.pedidoExtras, filas])
    if (!sigue()) return resultado
    this.extras = extras
    this.preparar(ofrecidas(entradas, extras), cursor)
    const primero = PRIMERO[desde] ?? 'logo1'
    this.ir(primero !== 'logo1' ? primero : this.conSonido() ? this.primeraPantalla() : 'tocar')
    if (primero === 'start' || primero === 'menu') this.completarArte()
    this.presentar()
    this.correr()
    return resultado
  }

  private preparar(entradas: readonly EntradaMenu[], cursor: string | undefined): void {
    this.rueda.poner(entradas, cursor)
    this.rotular()
    this.opc = leerOpciones()
    this.n = this.f = this.quieto = this.pulso = 0
    this.ticks.reiniciar()
    this.musica.olvidar()
    this.arte = null
    this.elegida = null
    this.pantalla = 'titulo'
    this.registro.length = 0
    if (!this.opc.sonido) this.sonido.setVolumen?.(0)
  }

  /** What is written once and then drawn, in the player's language. */
  private rotular(): void {
    const { f8, tex } = this.R
    this.rueda.rotular(e => (e.tex && tex.get(e.tex)) || rotuloBorde(f8, decirRotulo(e)))
    this.cabezaOpciones = rotuloCaja(f8, decir({ en: 'OPTIONS', es: 'OPCIONES' }), 20)
    this.textos.clear()
    this.vista?.capa.setAttribute('aria-label', decir({ en: 'Quenvar: title', es: 'Quenvar: título' }))
  }

  /** Another language was chosen: pictures take their time, letters don't. */
  private async traducir(): Promise<void> {
    if (this.estado === 'carga') return
    this.rotular()
    const lengua = idioma.texto
    const R = await recursosTitulo()
      .then(enLengua)
      .catch(() => null)
    if (!R || !this.visible || lengua !== idioma.texto) return
    this.R = R
    this.rotular()
  }

  /** Without a gesture of the player nothing can be heard yet. */
  private conSonido(): boolean {
    return this.sonido === MUDO || this.sonido.ctx?.state === 'running'
  }

  /** The start-up screen that is still due in this page, else the first splash screen. */
  primeraPantalla(): Estado {
    return (this.inicio && pendientes.shift()) || 'logo1'
  }

  /** Closes at once. */
  cerrar(): void {
    if (!this.visible) return
    this.visible = false
    this.estado = 'cerrado'
    this.cortarLaDemo()
    this.sub = null
    this.musica.parar()
    this.desmontar()
    const { listo } = this
    this.listo = null
    listo?.(null)
  }

  destruir(): void {
    this.cerrar()
    this.rueda.poner([], undefined)
    this.textos.clear()
    this.R = SIN_RECURSOS
    this.cabezaOpciones = this.buf = NADA
    this.arte = this.vista = null
  }

  /** The player has chosen and the picture has gone dark. */
  terminar(): void {
    const { elegida, opc, listo } = this
    refrescarCompartidas(opc)
    guardarTodas(opc)
    this.listo = null
    this.cerrar()
    if (!elegida) return
    listo?.({
      entrada: elegida.id,
      ...(elegida.preguntaNivel ? {} : { dificultad: opc.dificultad }),
      opciones: { ...opc },
    })
  }

  private montar(): void {
    this.entrada.reiniciar()
    if (typeof document === 'undefined') {
      this.buf = texVacia(ANCHO, ALTO)
      return
    }
    this.vista ??= new Vista(this.contenedor ?? document.body, this.orden)
    const { vista } = this
    this.buf = vista.cuadro.t
    vista.poner()
    this.sordo = alCambiarIdioma(() => void this.traducir())
    this.callar = escuchar({
      capa: vista.capa,
      entrada: this.entrada,
      logico: (x, y) => vista.logico(x, y),
      alEmpezar: () => this.musica.despertar(),
    })
  }

  private desmontar(): void {
    if (this.pedido) cancelAnimationFrame(this.pedido)
    this.pedido = 0
    this.callar?.()
    this.sordo?.()
    this.callar = this.sordo = null
    this.vista?.quitar()
  }

  // ---------------------------------------------------------------- time

  private correr(): void {
    if (!this.conReloj || typeof requestAnimationFrame === 'undefined') return
    cancelAnimationFrame(this.pedido)
    this._tPrev = performance.now()
    const cuadro = (t: number) => {
      if (!this.visible) return
      this.pedido = requestAnimationFrame(cuadro)
      const dt = (t - this._tPrev) / 1000
      this._tPrev = t
      this.update(dt)
    }
    this.pedido = requestAnimationFrame(cuadro)
  }

  /** `dt` in seconds. */
  update(dt: number): void {
    if (!this.visible || this.estado === 'carga') return
    const n = this.ticks.pasar(Math.min(CUADRO_MAX, Math.max(0, dt)))
    for (let i = 0; i < n && this.visible; i++) this.cuadro()
    if (this.visible && (n > 0 || this.vista?.cambio())) this.presentar()
  }

  /** Runs so many ticks at once. */
  avanzar(ticks = 1) {
    for (let i = 0; i < ticks && this.visible && this.estado !== 'carga'; i++) this.cuadro()
    this.presentar()
    return { estado: this.estado, f: this.f, g: this.arte?.g ?? null, sel: this.rueda.sel }
  }

  private cuadro(): void {
    this.n++
    const { entrada } = this
    entrada.leerPad()
    if (this.estado === 'opciones' || this.estado === 'modo' || this.estado === 'extra') entrada.repetir()
    this.pulso = (this.pulso + 1) % PULSO
    this.quieto = entrada.pulsadas.length || entrada.hayDireccion() ? 0 : this.quieto + 1
    entrada.sigueDedo = this.estado === 'opciones' && this.dedos !== null
    if (this.pantalla === 'titulo') this.arte?.paso()
    this.f++
    PASOS[this.estado](this)
    entrada.pulsadas.length = 0
  }

  ir(estado: Estado, f = 0): void {
    this.estado = estado
    this.f = f
    this.quieto = 0
    this.registro.push({ estado, cuadro: this.n, ms: Math.round(performance.now()) })
    this.vista?.transparente(estado === 'demo')
    alEntrar(this, estado)
  }

  // ---------------------------------------------------------------- picture

  hacerArte(): void {
    this.arte ??= new Arte(this.R.arte, this.R.tex)
  }

  completarArte(): void {
    this.hacerArte()
    this.arte?.completar()
  }

  presentar(): void {
    if (!this.visible || this.estado === 'carga') return
    // Nobody sees it then; one frame may have run its ticks up to here.
    if (this.estado !== 'demo' || this.f <= TICKS_MAX) dibujar(this)
  }

  /** Colour of whatever asks for a press. */
  get colorPulso(): Color {
    return PULSOS[this.pulso] ?? [255, 64, 64]
  }

  cursor(fb: Textura, x: number, y: number, w: number, h: number, brillo?: number, modo?: number): void {
    dibujarCursor(fb, this.R.tex, x, y, w, h, brillo, modo)
  }

  texto(clase: string, texto: string): Textura & { ancho?: number } {
    const clave = `${clase} ${texto}`
    let t = this.textos.get(clave)
    if (!t) {
      t = (clase === 'menu' ? textoMenu : rotuloPlano)(this.R.f8, texto)
      this.textos.set(clave, t)
    }
    return t
  }

  // ---------------------------------------------------------------- input

  get pulsadas(): (Boton | Punto)[] {
    return this.entrada.pulsadas
  }
  pulsado(...botones: Boton[]): Boton | null {
    return this.entrada.pulsado(...botones)
  }
  tomarToque(): Punto | null {
    return this.entrada.tomarToque()
  }
  sostenido(b: Boton): boolean {
    return this.entrada.sostenido(b)
  }
  get dedos(): Dedos | null {
    return TACTIL && !pagina.enVR() ? (this.vista?.dedos ?? null) : null
  }
  tomarArrastre(): number | null {
    return this.entrada.tomarArrastre()
  }
  _hover(): Punto | null {
    return this.entrada.hover()
  }
  se(id: number): void {
    this.musica.se(id)
  }

  boton(b: Boton): void {
    this.entrada.pulsadas.push(b)
    this.quieto = 0
  }
  toque(x: number, y: number): void {
    this.entrada.pulsadas.push({ x, y })
  }

  get lienzoVR(): HTMLCanvasElement | null {
    return this.visible ? (this.vista?.cuadro.lienzo ?? null) : null
  }
  botonVR(b: Boton, abajo = true): void {
    if (this.visible) this.entrada.tecla(b, abajo)
  }
  apuntarVR(x: number, y: number): void {
    if (this.visible) this.entrada.apuntar({ x, y })
  }
  tocarVR(x: number, y: number): void {
    if (!this.visible) return
    this.musica.despertar()
    this.toque(x, y)
  }

  // ---------------------------------------------------------------- what the states share

  hayFotos(): boolean {
    return (this.fotosAlbum?.() ?? leerFotos()).length > 0
  }

  cortarLaDemo(): void {
    const { cortarDemo } = this
    this.cortarDemo = null
    try {
      cortarDemo?.()
    } catch {
      // It is over either way.
    }
  }
}

const SIN_RECURSOS: RecursosTitulo = {
  tex: new Map(),
  info: new Map(),
  f8: null,
  f5: null,
  arte: { fondo: '', x: 0, y: 0, agua: 0, tarda: 1, yAviso: 180, capas: [] },
}

// How the campaign went: the last screen before the title. Its counts come in one after the other, the rank last.
import { dosCifras } from '../comun/cifras'
import { mensajeDe, registrarError } from '../comun/registro'
import { Ticks } from '../comun/ticks'
import { decir, type Frase } from '../idioma'
import type { Rango } from '../partida'
import {
  ADD,
  ALTO,
  ANCHO,
  blit,
  type Color,
  limpiar,
  OPACO,
  Plancha,
  type RecursosTitulo,
  rotuloCaja,
  type Textura,
  textoMenu,
} from '../titulo'

/** As the hands name them: confirm, back, start, any other. */
export type BotonRango = 'o' | 'x' | 'start' | 'otro' | 'arriba' | 'abajo' | 'izq' | 'der'

const SE = { CUENTA: 31, RANGO: 32 } as const
/** Ticks: the first count, from one to the next, and until the rank after the last. */
const PRIMERA = 20
const CADA = 12
const ESPERA = 22
const GRIS = 34
const CLARO: Color = [180, 244, 172]
const SUAVE: Color = [100, 160, 135]
/**
 * Names begin at IZQ and values end at DER, which leaves 78 pixels free on either side of a
 * picture 320 wide.
 */
const IZQ = 78
const DER = 242
const FILA = 15

const CABEZA: Frase = { en: 'THE NIGHT IN FIGURES', es: 'LA NOCHE EN CIFRAS' }
const RANGO: Frase = { en: 'RANK', es: 'RANGO' }

/** The letters have no colon. */
function duracion(segundos: number): string {
  // Whole seconds first: 3725.9 becomes 3725, that is 1 hour, 62 % 60 = 2 minutes and 5 seconds.
  // Hours are not wrapped, so a long campaign just shows a larger number.
  const s = Math.floor(segundos)
  return `${Math.floor(s / 3600)}H ${dosCifras(Math.floor(s / 60) % 60)}M ${dosCifras(s % 60)}S`
}

const FILAS: readonly { frase: Frase; valor: (r: Rango) => string }[] = [
  { frase: { en: 'TIME', es: 'TIEMPO' }, valor: r => duracion(r.segundos) },
  { frase: { en: 'ALERTS', es: 'ALERTAS' }, valor: r => String(r.alertas) },
  { frase: { en: 'KILLS', es: 'MUERTES' }, valor: r => String(r.muertes) },
  { frase: { en: 'RATIONS', es: 'RACIONES' }, valor: r => String(r.raciones) },
  { frase: { en: 'SAVES', es: 'GUARDADOS' }, valor: r => String(r.guardados) },
]
/**
 * 20 + 5 × 12 + 22 = 102. The rows come at ticks 20, 32, 44, 56 and 68.
 */
const TODO = PRIMERA + FILAS.length * CADA + ESPERA

export class PantallaRango {
  activo = false
  cargando = false
  /** Plays an effect. */
  se: ((id: number) => void) | null = null
  private plancha: Plancha | null = null
  private capa: HTMLElement | null = null
  private R: RecursosTitulo | null = null
  private rango: Rango | null = null
  private n = 0
  private alCerrar: (() => void) | null = null
  private readonly ticks = new Ticks()

  /** The canvas of 320 × 224. */
  get buf(): HTMLCanvasElement | null {
    return this.plancha?.lienzo ?? null
  }

  /** Changes whenever the picture does. */
  firma(): string {
    return `${this.activo}|${Math.min(this.n, TODO)}`
  }

  /** Shows the rank until the player has seen it. */
  async mostrar(rango: Rango, recursos: Promise<RecursosTitulo>): Promise<void> {
    // Set before the wait, so the screen already counts as active while `cuadro` and `boton`
    // ignore everything until the letters are there.
    this.activo = this.cargando = true
    try {
      this.R = await recursos
    } catch (e) {
      registrarError('rango', `no letters to show it in: ${mensajeDe(e)}`)
      // No layer is open yet, so this only clears the flags. The promise still resolves, and the
      // caller goes on without the screen.
      this.cerrar()
      return
    }
    this.cargando = false
    this.rango = rango
    this.n = 0
    this.ticks.reiniciar()
    this.abrirCapa()
    this.dibujar()
    // Stays pending until `cerrar` calls `alCerrar`.
    return new Promise(listo => {
      this.alCerrar = listo
    })
  }

  private abrirCapa(): void {
    // Canvas and layer are made once and kept for the next showing; `cerrar` only takes the layer
    // out of the page. The window's listeners are added anew each time.
    this.plancha ??= new Plancha(ANCHO, ALTO)
    const { lienzo } = this.plancha
    if (!this.capa) {
      this.capa = document.createElement('div')
      this.capa.id = 'rango'
      this.capa.append(lienzo)
      this.capa.addEventListener('pointerdown', () => this.tocar())
    }
    this.capa.setAttribute('role', 'application')
    this.capa.setAttribute('aria-label', decir({ en: 'Results', es: 'Resultados' }))
    document.body.append(this.capa)
    this.ajustar()
    addEventListener('resize', this.ajustar)
    // Capturing, so it hears a key before the elements of the page do. The removal in `cerrar`
    // must pass the same function and the same flag.
    addEventListener('keydown', this.tecla, true)
  }

  /** Each pixel of the picture covers whole pixels of the device. */
  private readonly ajustar = (): void => {
    const lienzo = this.plancha?.lienzo
    if (!lienzo) return
    // Device pixels for each picture pixel. A window of 1000 × 700 at ratio 2 gives 6.25, floored
    // to 6, so the canvas is 320 × 6 / 2 = 960 CSS pixels wide. A window too small for factor 1
    // cuts the picture instead of shrinking it.
    const cabe = Math.min(innerWidth / ANCHO, innerHeight / ALTO) * devicePixelRatio
    lienzo.style.width = `${(ANCHO * Math.max(1, Math.floor(cabe))) / devicePixelRatio}px`
  }

  private cerrar(): void {
    this.activo = this.cargando = false
    this.capa?.remove()
    removeEventListener('resize', this.ajustar)
    removeEventListener('keydown', this.tecla, true)
    // Taken out before the call, so that a listener which opens the screen again doesn't lose its
    // new `alCerrar`.
    const listo = this.alCerrar
    this.alCerrar = null
    listo?.()
  }

  /** Every display frame, `dt` in seconds. */
  cuadro(dt: number): void {
    if (!this.activo || this.cargando) return
    // A slow frame may bring several ticks; each is stepped singly so that no row is passed over.
    for (let i = this.ticks.pasar(dt); i > 0 && this.n < TODO; i--) {
      this.n++
      // Whole only on a tick at which a row appears: 32 gives 1, 33 gives 1.08. Tick 80 gives 5,
      // which is past the last row and stays silent.
      const fila = (this.n - PRIMERA) / CADA
      if (this.n === TODO) this.se?.(SE.RANGO)
      else if (Number.isInteger(fila) && fila >= 0 && fila < FILAS.length) this.se?.(SE.CUENTA)
      else continue
      this.dibujar()
    }
  }

  // ---------------------------------------------------------------- input

  private readonly tecla = (e: KeyboardEvent): void => {
    // Keys of the browser stay its own.
    if (e.ctrlKey || e.metaKey || e.altKey || /^F\d+$/.test(e.key)) return
    e.preventDefault()
    // Keeps the key from listeners that come later. Repeats are swallowed too, but don't press, so
    // a held key can't skip the counts and close the screen in one go.
    e.stopImmediatePropagation()
    if (!e.repeat) this.boton('o')
  }

  /** The first press brings everything at once, the next one ends the screen. */
  boton(_b: BotonRango): void {
    if (!this.activo || this.cargando) return
    if (this.n >= TODO) {
      this.cerrar()
      return
    }
    this.n = TODO
    this.se?.(SE.RANGO)
    this.dibujar()
  }

  tocar(): void {
    this.boton('o')
  }

  // ---------------------------------------------------------------- picture

  private dibujar(): void {
    const { plancha, R, rango } = this
    if (!plancha || !R || !rango) return
    const fb = plancha.t
    // The texts are added to what is there, so each drawing starts from a cleared picture and a
    // fresh backdrop.
    limpiar(fb)
    const { fondo, x, y } = R.arte
    blit(fb, R.tex.get(fondo), 0, 0, ANCHO, ALTO, GRIS, GRIS, GRIS, OPACO, x, y, ANCHO, ALTO)

    const poner = (t: Textura, x: number, y: number, [r, g, b]: Color, escala = 1) =>
      blit(fb, t, x, y, t.w * escala, t.h * escala, r, g, b, ADD)
    const cabeza = rotuloCaja(R.f8, decir(CABEZA))
    poner(cabeza, (ANCHO - cabeza.w) / 2, 26, SUAVE)
    FILAS.forEach(({ frase, valor }, i) => {
      // The same ticks as in `cuadro`, so a row appears together with its sound.
      if (this.n < PRIMERA + i * CADA) return
      const y = 60 + i * FILA
      poner(textoMenu(R.f8, decir(frase)), IZQ, y, SUAVE)
      const v = textoMenu(R.f8, valor(rango))
      poner(v, DER - v.ancho, y, CLARO)
    })
    if (this.n >= TODO && rango.nombre) {
      const rotulo = textoMenu(R.f8, decir(RANGO))
      poner(rotulo, (ANCHO - rotulo.ancho) / 2, 152, SUAVE)
      const nombre = textoMenu(R.f8, rango.nombre)
      // Drawn at double size, so the doubled width is centred: a name 40 wide starts at (320 - 80)
      // / 2 = 120.
      poner(nombre, (ANCHO - nombre.ancho * 2) / 2, 168, CLARO, 2)
    }
    plancha.mostrar()
  }
}

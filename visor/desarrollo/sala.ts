// The developer room: the pack's menus that start a stage with its flags set, play a scene or a voice, or open the
// vibration editor. It has a picture and a clock of its own; in the headset its rows stand in the headset's menu.
import { traerArchivo } from '../comun/archivo'
import { mensajeDe, registrarError } from '../comun/registro'
import { Ticks } from '../comun/ticks'
import { limitar } from '../comun/unidades'
import type { Boton } from './botones'
import { Capa } from './capa'
import { type Datos, type Escena, leerDatos, leerEscenas, type Nodo } from './datos'
import { dibujar } from './dibujo'
import { entradasCasco } from './entradas'
import * as editor from './vib'

/**
 * What the room asks of its host. Each call may be missing: without `voz` a voice counts as not to
 * be had, and without `demo` a scene is over at once.
 */
export interface OpcionesDesarrollo {
  /** Plays a scene; done when it has ended. */
  demo?(e: Escena): Promise<unknown>
  /** Plays a voice; false when it can't be had. */
  voz?(id: number): Promise<boolean>
  pararVoz?(): void
  vibrar?(p: editor.PatronVib): void
  enVR?(): boolean
  /** Opens the headset's menu with the room's rows. */
  reabrirVR?(): void
}

interface Nivel {
  nodos: readonly Nodo[]
  i: number
}

/**
 * Copied for each notice, since `tic` counts the notice's own `t` down.
 */
const NO_HAY = { texto: 'NOT AVAILABLE', t: 60 } as const
/** Ticks until a held direction repeats, and from then on. */
const REPITE = { espera: 10, cada: 2 } as const
const DIEZ = 10

/**
 * Call `cargar` and wait for it, then `abrir`, whose promise `salir` settles. Between them buttons
 * come in through `apretar` and go to the screen in `pant`, while rows of the headset call
 * `elegir`, `oir` and the editor directly. Both ways change the same state, so either can go on
 * from the other.
 */
export class SalaDesarrollo {
  datos: Datos | null = null
  activa = false
  /** The line whose scene plays. */
  jugando: Nodo | null = null
  /**
   * The open branches, the root first and the one on view last. Each keeps its own `i`, so closing
   * a branch returns to the line that opened it.
   */
  pila: Nivel[] = []
  pant: 'menu' | 'sonido' | 'vib' = 'menu'
  aviso: { texto: string; t: number } | null = null
  readonly snd = { i: 0, sonando: false }
  /**
   * Stays set after the editor is closed, until it is opened anew or the room is.
   */
  vib: editor.Vib | null = null

  private escenas = new Map<string, Escena>()
  private carga: Promise<Datos> | null = null
  private capa: Capa | null = null
  private readonly ticks = new Ticks(4)
  private dir = 0
  private repite = 0
  private terminar: ((r: { carga: Nodo } | null) => void) | null = null

  constructor(readonly op: OpcionesDesarrollo = {}) {}

  /**
   * Loads once: later calls get the same promise, also after a failure, which isn't tried again.
   */
  cargar(): Promise<Datos> {
    this.carga ??= (async () => {
      // Each file fails by itself: without the scenes' index the menus still work.
      const [datos, indice] = await Promise.all(
        ['extras/desarrollo.json', 'demos/indice.json'].map(r => traerArchivo(r).catch(() => null)),
      )
      this.escenas = leerEscenas(indice)
      this.datos = leerDatos(datos)
      return this.datos
    })()
    return this.carga
  }

  get hay(): boolean {
    return (this.datos?.raiz.length ?? 0) > 0
  }

  get nivel(): Nivel {
    // Before the room is first opened there is no level; what is given then is a throwaway, and a
    // change to its `i` is lost.
    return this.pila.at(-1) ?? { nodos: [], i: 0 }
  }

  /** Done when he leaves: with the line of the stage that he wants, or null. */
  abrir(): Promise<{ carga: Nodo } | null> {
    this.activa = true
    // Reads what `cargar` has left: opened before that is done, the room has no lines.
    this.pila = [{ nodos: this.datos?.raiz ?? [], i: 0 }]
    this.pant = 'menu'
    this.aviso = null
    this.vib = null
    Object.assign(this.snd, { i: 0, sonando: false })
    this.mostrar()
    return new Promise(si => {
      this.terminar = si
    })
  }

  salir(r: { carga: Nodo } | null = null): void {
    if (!this.activa) return
    // First of all, so that a second call does nothing and a scene still playing doesn't bring the
    // screen back when it ends.
    this.activa = false
    this.ocultar()
    this.callar()
    if (this.vib) editor.guardarVib(this.vib)
    this.terminar?.(r)
    this.terminar = null
  }

  // ---------------------------------------------------------------- screen

  get visible(): boolean {
    return this.capa !== null
  }

  mostrar(): void {
    // Where there is no document the room works on without a picture, by its methods alone.
    if (this.capa || typeof document === 'undefined') return
    const capa = new Capa(b => this.apretar(b))
    this.capa = capa
    this.ticks.reiniciar()
    this.dir = 0
    let antes = performance.now()
    const cuadro = (ahora: number) => {
      // A closed screen ends its own loop. Comparing with this very one matters: hidden and shown
      // again between two frames, there would else be two loops running.
      if (this.capa !== capa) return
      // At most a quarter of a second counts: after a pause of ten the room doesn't run through
      // all the ticks missed.
      const dt = Math.min(0.25, Math.max(0, ahora - antes) / 1000)
      antes = ahora
      for (let n = this.ticks.pasar(dt); n > 0 && this.capa === capa; n--) this.tic(capa.leer())
      if (this.capa !== capa) return
      dibujar(this, capa.x)
      requestAnimationFrame(cuadro)
    }
    requestAnimationFrame(cuadro)
  }

  ocultar(): void {
    this.capa?.cerrar()
    this.capa = null
  }

  private tic(hay: ReadonlySet<Boton>): void {
    if (this.aviso && --this.aviso.t <= 0) this.aviso = null
    // Up wins when both are held.
    const dir = hay.has('ar') ? -1 : hay.has('ab') ? 1 : 0
    if (dir !== 0 && dir === this.dir) {
      // The press itself has moved the first step through `apretar`. From 10, the count falls
      // below zero on the 11th tick still held, which moves again; from 2, every third tick does.
      if (--this.repite < 0) {
        this.mover(dir * (this.pant === 'sonido' && hay.has('l1') ? DIEZ : 1))
        this.repite = REPITE.cada
      }
    } else this.repite = REPITE.espera
    this.dir = dir
    if (this.pant === 'vib' && this.vib) editor.cuadroVib(this.vib, hay)
  }

  // ---------------------------------------------------------------- buttons

  /** Ignored while a scene plays. */
  apretar(b: Boton): void {
    if (!this.activa || this.jugando) return
    if (this.pant === 'menu') this.teclaMenu(b)
    else if (this.pant === 'sonido') this.teclaSonido(b)
    else if (this.vib && editor.teclaVib(this.vib, b, p => this.sentir(p))) this.pant = 'menu'
  }

  private mover(d: number): void {
    if (this.pant === 'menu') {
      const n = this.nivel
      // The inner `max` keeps the range upright for an empty list, whose last index would be -1.
      n.i = limitar(n.i + d, 0, Math.max(0, n.nodos.length - 1))
    } else if (this.pant === 'sonido' && !this.snd.sonando)
      this.snd.i = limitar(this.snd.i + d, 0, Math.max(0, (this.datos?.sonido.length ?? 0) - 1))
  }

  private teclaMenu(b: Boton): void {
    if (b === 'ar' || b === 'ab') this.mover(b === 'ar' ? -1 : 1)
    else if (b === 'x') this.volver()
    else if (b === 'o') {
      const { nodos, i } = this.nivel
      const n = nodos[i]
      if (n) this.elegir(n)
    }
  }

  volver(): void {
    // The root is never taken off: going back from it leaves the room.
    if (this.pila.length > 1) this.pila.pop()
    else this.salir()
  }

  elegir(n: Nodo): void {
    // The kind comes from the pack and may be one that isn't known here; then the line only shows
    // the notice.
    const hacer = ELEGIR.get(n.tipo)
    if (hacer) hacer(this, n)
    else this.negar()
  }

  negar(): void {
    this.aviso = { ...NO_HAY }
  }

  async ver(n: Nodo): Promise<void> {
    // Both sides are in small letters by now, the line's name and the map's keys.
    const escena = this.escenas.get(n.dmo)
    if (!escena) {
      this.negar()
      return
    }
    // Set before the wait: from here buttons are ignored.
    this.jugando = n
    const estaba = this.visible
    // Takes the screen away, and with it the loop that draws and ticks, until the scene is done.
    this.ocultar()
    try {
      await this.op.demo?.(escena)
    } catch (e) {
      // A failed scene is only logged; what follows gives the room back as after a good one.
      registrarError('desarrollo', `demo: ${mensajeDe(e)}`)
    }
    this.jugando = null
    // The room may have been left while the scene played, and must then stay shut.
    if (!this.activa) return
    if (this.op.enVR?.()) this.op.reabrirVR?.()
    else if (estaba) this.mostrar()
  }

  // ---------------------------------------------------------------- voices

  private teclaSonido(b: Boton): void {
    if (this.snd.sonando) {
      // While a voice plays, back only stops it; a further press, once it has ended, goes to the
      // menu.
      if (b === 'x') this.callar()
    } else if (b === 'ar' || b === 'ab') this.mover(b === 'ar' ? -1 : 1)
    else if (b === 'x') this.pant = 'menu'
    else if (b === 'o') void this.oir(this.snd.i)
  }

  /**
   * Only asks for silence. `sonando` falls in `oir`, when the voice's own promise is done.
   */
  callar(): void {
    try {
      this.op.pararVoz?.()
    } catch {
      // Nothing played, then.
    }
  }

  async oir(i: number): Promise<void> {
    const voz = this.datos?.sonido[i]
    if (!voz || this.snd.sonando) return
    this.snd.i = i
    this.snd.sonando = true
    // A voice that breaks off with an error counts as had, so the notice is kept for those that
    // answer false, or for a host with no `voz`.
    const hubo = await (this.op.voz?.(voz.id) ?? Promise.resolve(false)).catch(() => true)
    this.snd.sonando = false
    if (!hubo) this.aviso = { texto: 'NO DATA', t: 45 }
  }

  // ---------------------------------------------------------------- vibration

  sentir(p: editor.PatronVib): void {
    try {
      this.op.vibrar?.(p)
    } catch {
      // The line runs all the same.
    }
  }

  abrirVib(): editor.Vib {
    this.vib = editor.abrirVib()
    return this.vib
  }

  /** Back to the menu from one of the other two screens. */
  alMenu(): void {
    // For the headset's back row; on the pad `teclaVib` has saved already when it reports leaving.
    if (this.pant === 'vib' && this.vib) editor.guardarVib(this.vib)
    this.pant = 'menu'
  }

  /**
   * An arrow, so that it can be handed on as a function and still know its room.
   */
  entradasVR = () => entradasCasco(this)
}

/** What choosing a line does, by its kind. */
const ELEGIR = new Map<string, (s: SalaDesarrollo, n: Nodo) => void>(
  Object.entries({
    menu(s: SalaDesarrollo, n: Nodo) {
      s.pila.push({ nodos: n.hijos, i: 0 })
    },
    volver: (s: SalaDesarrollo) => s.volver(),
    titulo: (s: SalaDesarrollo) => s.salir(),
    carga: (s: SalaDesarrollo, n: Nodo) => s.salir({ carga: n }),
    sonido(s: SalaDesarrollo) {
      s.pant = 'sonido'
      s.snd.sonando = false
    },
    vib(s: SalaDesarrollo) {
      // Reads the banks from storage anew, so the editor begins at bank 0 and pair 0 each time.
      s.abrirVib()
      s.pant = 'vib'
    },
    demo: (s: SalaDesarrollo, n: Nodo) => void s.ver(n),
  }),
)

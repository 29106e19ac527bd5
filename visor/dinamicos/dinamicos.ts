// What moves in a stage by itself: doors, lifts, shutters, lamps, shaking machines, current, water, weather.
// One object for each stage; a scene builds one of its own for its sky and snow.
import type { Mesh, Object3D, Texture, Vector3 } from 'three'
import { PALABRA } from '../comun/palabras'
import { type Sonoras, todas } from '../comun/sonoras'
import { ESCALON } from '../comun/suelos'
import { Ticks } from '../comun/ticks'
import type { Actor, Cielo } from '../comun/tipos_nivel'
import { type Ascensor, crearAscensor, dibujarAscensor, pisoAscensor, ticAscensor } from './ascensores'
import { type Baliza, crearBaliza, dibujarBaliza, mensajeBaliza, soltarBaliza, ticBaliza } from './balizas'
import {
  type CieloVivo,
  crearCielo,
  crearNieve,
  dibujarCielo,
  dibujarNieve,
  type Nieve,
  soltarCielo,
  soltarNieve,
} from './cielo'
import { crearDescarga, type Descarga, mensajeDescarga, ticDescarga, type Vida } from './corriente'
import { crearGotera, type Gotera, Ondas, ticGotera } from './ondas'
import { crearPanel, MenuAscensor, type PanelAscensor } from './panel_ascensor'
import {
  crearPuerta,
  crucePuerta,
  dibujarPuerta,
  mensajePersiana,
  type Puerta,
  soltarPuerta,
  ticPuerta,
} from './puertas'
import { type Imagen, type LineaTelop, Telops } from './telop'
import { crearTemblor, mensajeTemblor, soltarTemblor, type Temblor, ticTemblor } from './temblores'
import type {
  CajaTrampa,
  Escena,
  GestorProps,
  GuardiaMovil,
  InfoCuadro,
  NivelPuerta,
  Veredicto,
} from './tipos'

/** Ticks that one frame may run. */
const MAX_TICKS = 7
/** Messages to this name switch the snow. */
const NIEVE = { nombre: PALABRA.NIEVE, si: PALABRA.ON, no: PALABRA.OFF } as const

/** What builds an actor of a type from its record and its model. */
type Construir = (din: Dinamicos, a: Actor, o: Object3D) => void
const FILAS = {
  DOOR: (din, a, o) => void din.puertas.push(crearPuerta(din, a, o)),
  SHUTTER: (din, a, o) => void din.persianas.push(crearPuerta(din, a, o)),
  ELEVATOR: (din, a, o) => void din.elevadores.push(crearAscensor(a, o)),
  ELEVPANEL: (din, a, o) => void din.paneles.push(crearPanel(din, a, o)),
  PATOLAMP: (din, a, o) => void din.balizas.push(crearBaliza(a, o)),
  SHAKEMODEL: (din, a, o) => void din.temblores.push(crearTemblor(a, o)),
  RIPPLES: (din, a) => void din.goteras.push(crearGotera(a)),
  // Its model is the surface; nobody collides with water.
  RSURFACE: (_, __, o) => o.traverse(m => void (m.userData.sinColision = true)),
  SNOW: (din, a) => din.ponerNieve(a),
  SNOWAREA: (din, a) => din.ponerNieve(a),
  TELOP: (din, a) => void din.telops.mostrar(a),
} satisfies Record<string, Construir>
const CONSTRUIR: Record<string, Construir> = FILAS
export type TipoDinamico = keyof typeof FILAS

/** Effects that they are given in their options. */
export const SONORAS_DINAMICOS: Partial<Record<TipoDinamico, Sonoras>> = {
  DOOR: { X: todas },
  SHUTTER: { X: todas },
  ELEVATOR: { X: v => v.slice(0, 3) },
  PATOLAMP: { s: todas },
}

/** Types that `construir` knows. */
export const TIPOS_DINAMICOS: readonly string[] = Object.keys(CONSTRUIR)

export class Dinamicos {
  /** Makes the manager of a stage's props; the props put it here when they load. */
  static crearExtras: ((din: Dinamicos) => GestorProps) | null = null

  readonly scene: Object3D
  readonly mundo: Object3D
  readonly cam: Object3D
  readonly paredes: Mesh[] | undefined
  readonly extras: GestorProps | null

  // ---- Hooks; a scene sets none

  /** Effect, place in metres, loudest volume, mode. */
  sonido: ((id: number, pos?: Vector3 | null, vol?: number, modo?: string) => void) | null = null
  /** Runs a procedure of the stage script now. */
  correrProc: ((id: number, args: number[]) => void) | null = null
  /** The wall list has changed. */
  alCambiarParedes: (() => void) | null = null
  /** A lift has left or arrived: its script is told which. */
  alElevador: ((a: Actor, estado: number) => void) | null = null
  /** Moves the player by a step, metres. */
  llevarOrvek: ((paso: Vector3) => void) | null = null
  /** A guard whom a lift has brought may go. */
  alBajar: ((g: GuardiaMovil) => void) | null = null
  /** The lamps beside a door. */
  alPuerta: ((p: Puerta, que: 'abre' | 'cierra' | 'niega') => void) | null = null
  /** Breakable things of the stage: answers how many broke. */
  alExplotar: ((p: Vector3, arma?: number) => number) | null = null
  /** Credit lines in the player's language. */
  telopsGuion: ((lineas: LineaTelop[]) => LineaTelop[]) | null = null
  /** Draws one of them sharp, `escala` times its size; false when it can't. */
  dibujarTelop:
    | ((c: CanvasRenderingContext2D, l: LineaTelop, img: Imagen, escala: number, alfa: number) => boolean)
    | null = null
  cargarImagen: ((ruta: string) => Promise<Imagen | null>) | null = null

  // ---- Parts

  readonly puertas: Puerta[] = []
  readonly persianas: Puerta[] = []
  readonly elevadores: Ascensor[] = []
  readonly paneles: PanelAscensor[] = []
  readonly balizas: Baliza[] = []
  readonly temblores: Temblor[] = []
  readonly descargas: Descarga[] = []
  readonly goteras: Gotera[] = []
  readonly telops = new Telops(this)
  /** The lift's floor menu, for the page and the headset. */
  readonly ascensorUI = new MenuAscensor(this)
  nieve: Nieve | null = null
  private cielo: CieloVivo | null = null
  private readonly ondas: Ondas
  private readonly niveles = new Map<number, NivelPuerta>()

  private readonly ticks = new Ticks(MAX_TICKS)
  private t = 0
  private citas: { t: number; fn: () => void }[] = []

  constructor({ scene, mundo, cam, paredes }: Escena) {
    this.scene = scene
    this.mundo = mundo
    this.cam = cam
    this.paredes = paredes
    this.ondas = new Ondas(mundo)
    this.extras = Dinamicos.crearExtras?.(this) ?? null
  }

  // ---- Building

  /** Makes an actor of `TIPOS_DINAMICOS` move. Its model stands where the record says, and in the world. */
  construir(a: Actor, o: Object3D): void {
    CONSTRUIR[a.tipo]?.(this, a, o)
  }
  danoElectrico(a: Actor, vida: Vida): void {
    this.descargas.push(crearDescarga(a, vida))
  }
  /** A stage has one sky and one snowfall: the first. */
  ponerCielo(c: Cielo, tex: Texture): void {
    this.cielo ??= crearCielo(this.scene, c, tex)
  }
  ponerNieve(a: Actor): void {
    this.nieve ??= crearNieve(this.scene, a)
  }
  /** Runs once at a time of the stage, in seconds. */
  agenda(t: number, fn: () => void): void {
    this.citas.push({ t, fn })
    this.citas.sort((a, b) => a.t - b.t)
  }

  // ---- Frame

  /** `dt`: game seconds, 0 while the game waits. */
  update(dt: number, info: InfoCuadro): void {
    this.t += dt
    while (this.citas.length && this.citas[0].t <= this.t) this.citas.shift()?.fn()
    this.extras?.update(dt, info)
    for (let n = this.ticks.pasar(dt); n > 0; n--) this.tic(info)
    this.dibujar(dt, info)
  }

  private tic(info: InfoCuadro): void {
    for (const p of this.puertas) ticPuerta(this, p, info)
    for (const p of this.persianas) ticPuerta(this, p, info)
    for (const a of this.elevadores) ticAscensor(this, a, info)
    for (const b of this.balizas) ticBaliza(this, b)
    for (const t of this.temblores) ticTemblor(t)
    for (const d of this.descargas) ticDescarga(this, d)
    for (const g of this.goteras) ticGotera(g, this.onda)
    this.ondas.tic()
    this.ascensorUI.tic()
    this.telops.tic()
  }

  /** Everything that travels is shown between its last two ticks, so that it moves as smoothly as the display. */
  private dibujar(dt: number, info: InfoCuadro): void {
    const f = this.ticks.fraccion
    for (const p of this.puertas) dibujarPuerta(p, f)
    for (const p of this.persianas) dibujarPuerta(p, f)
    for (const a of this.elevadores) dibujarAscensor(this, a, info, f)
    for (const b of this.balizas) dibujarBaliza(b, f)
    this.ondas.dibujar(f)
    this.ascensorUI.alumbrar()
    if (this.cielo) dibujarCielo(this.cielo, this.cam, dt)
    if (this.nieve) dibujarNieve(this.nieve, this.cam, dt)
  }

  // ---- Questions

  /** A floor menu is open or a lift rides with the player: he has no control. */
  get bloqueaControl(): boolean {
    return this.ascensorUI.visible || this.elevadores.some(a => a.conOrvek)
  }
  get hayAscensorEnMarcha(): boolean {
    return this.elevadores.some(a => a.marcha)
  }
  /** Script credits for the headset; null before any were shown. */
  get telopVR(): Telops | null {
    return this.telops.lienzo ? this.telops : null
  }
  /** Top of the highest platform under a point that somebody at height `y` can stand on. */
  pisoExtra(x: number, z: number, y: number): number | null {
    let mejor: number | null = null
    for (const a of this.elevadores) {
      const h = pisoAscensor(a, x, z)
      if (h !== null && h <= y + ESCALON && (mejor === null || h > mejor)) mejor = h
    }
    return mejor
  }
  /** The first shut door or shutter on a line from `o`, nearer than `largo` lengths of `d`; null when it is free. */
  puertaEn(o: Vector3, d: Vector3, largo: number): { t: number; puerta: Puerta } | null {
    cruce.t = largo
    const puertas = this.masCerca(this.puertas, o, d)
    return this.masCerca(this.persianas, o, d) || puertas ? cruce : null
  }

  /** Leaves a nearer one in `cruce`. Guards look so often that the loops make no iterators. */
  private masCerca(lista: readonly Puerta[], o: Vector3, d: Vector3): boolean {
    let hay = false
    for (let i = 0; i < lista.length; i++) {
      const t = crucePuerta(lista[i], o, d)
      if (t >= cruce.t) continue
      cruce.t = t
      cruce.puerta = lista[i]
      hay = true
    }
    return hay
  }

  // ---- Doors and who may pass

  ponerNiveles(filas: readonly NivelPuerta[]): void {
    for (const f of filas) this.niveles.set(f.nombre, f)
  }
  /** Replaced by the inventory, which knows the player's cards. Without one every door opens that has a level. */
  puedeAbrir(nombre: number, esOrvek: boolean): Veredicto {
    const n = this.niveles.get(nombre)
    if (n?.nivel === null) return { abre: false, evento: true }
    return { abre: esOrvek || !n?.solo_orvek }
  }
  /** Zones of the script in which a door opens. */
  ponerTrampas(nombre: number, cajas: CajaTrampa[]): void {
    for (const p of this.puertas) if (p.actor.nombre === nombre) p.trampas = [{ cajas }]
  }
  /** A door that messages from trap zones may open: it doesn't look after any zone itself. */
  puertaDeEvento(nombre: number): boolean {
    if (this.puedeAbrir(nombre, true).evento) return true
    return this.puertas.some(p => p.actor.nombre === nombre && !p.trampas)
  }

  // ---- What happens to them

  /** A script message; props are asked first. Doors and lifts hear theirs from the default handler. */
  mensaje(destino: number, valores: readonly number[]): boolean {
    if (this.extras?.mensaje(destino, valores)) return true
    const m = valores[0] & 0xffff
    let tomado = false
    for (const d of this.descargas)
      if (d.actor.nombre === destino) tomado = mensajeDescarga(this, d, m) || tomado
    for (const p of this.persianas) if (p.actor.nombre === destino) tomado = mensajePersiana(p, m) || tomado
    for (const b of this.balizas) if (b.nombre === destino) tomado = mensajeBaliza(b, m) || tomado
    for (const t of this.temblores) if (t.nombre === destino) tomado = mensajeTemblor(t, m, valores) || tomado
    if (destino !== NIEVE.nombre) return tomado
    if (this.nieve && (m === NIEVE.si || m === NIEVE.no)) this.nieve.pts.visible = m === NIEVE.si
    return true
  }
  /** A blast, in metres, and the weapon that made it. Answers how many walls it broke. */
  explosion(p: Vector3, arma?: number): number {
    this.extras?.explosion(p)
    return this.alExplotar?.(p, arma) ?? 0
  }
  /** A ring on the water, metres; `escala` 4096 is the full size. */
  onda = (x: number, y: number, z: number, escala: number): void => this.ondas.nueva(x, y, z, escala)

  /** Forgets everything that was built for a record. */
  quitar(a: Actor): void {
    this.extras?.quitar(a)
    for (const lista of [this.puertas, this.persianas])
      sacar(
        lista,
        p => p.actor === a,
        p => soltarPuerta(this, p),
      )
    sacar(
      this.paneles,
      p => p.actor === a || p.ascensor?.actor === a,
      p => this.apagarPanel(p),
    )
    sacar(this.elevadores, e => e.actor === a)
    sacar(this.descargas, d => d.actor === a)
    sacar(this.goteras, g => g.actor === a)
    sacar(this.balizas, b => b.o.userData.actor === a, soltarBaliza)
    sacar(this.temblores, t => t.o.userData.actor === a, soltarTemblor)
  }
  private apagarPanel(p: PanelAscensor): void {
    this.ascensorUI.cerrar()
    if (p.luces) this.extras?.matar(p.luces)
  }

  destruir(): void {
    this.extras?.destruir()
    this.ascensorUI.cerrar()
    this.telops.soltar()
    for (const p of [...this.puertas, ...this.persianas]) soltarPuerta(this, p)
    for (const b of this.balizas) soltarBaliza(b)
    for (const t of this.temblores) soltarTemblor(t)
    for (const l of [this.puertas, this.persianas, this.elevadores, this.paneles, this.balizas]) l.length = 0
    for (const l of [this.temblores, this.descargas, this.goteras, this.citas]) l.length = 0
    this.ondas.soltar()
    if (this.cielo) soltarCielo(this.cielo)
    if (this.nieve) soltarNieve(this.nieve)
    this.cielo = this.nieve = null
  }
}

const cruce = {} as { t: number; puerta: Puerta }

function sacar<T>(lista: T[], cual: (x: T) => boolean, soltar?: (x: T) => void): void {
  for (let i = lista.length - 1; i >= 0; i--)
    if (cual(lista[i])) for (const x of lista.splice(i, 1)) soltar?.(x)
}

// The stage's props: makes them from their records, steps them at 30 ticks a second, hands them messages, shots
// and blasts, and takes them out again. What each kind does stands in its own file; `clases.ts` lists them.
import type { Group, Matrix4, Mesh, Object3D, Quaternion, Texture } from 'three'
import { Vector3 } from 'three'
import { traerArchivo } from '../comun/archivo'
import { WP } from '../comun/equipo'
import { interruptores } from '../comun/preferencias'
import { mensajeDe, registrarError } from '../comun/registro'
import { Ticks } from '../comun/ticks'
import type { Actor } from '../comun/tipos_nivel'
import { FPS } from '../comun/unidades'
import type { Dinamicos, GestorProps } from '../dinamicos'
import { primerGolpeVisible } from '../rayos_camara'
import { Anime } from './anime'
import { Chispas } from './chispas'
import { CLASES, TIPOS_EXTRA } from './clases'
import { soltar } from './consola'
import { MSG } from './constantes'
import { derretir } from './derretir'
import { DAÑO, explosion, explotar, golpeBala, golpeCaja } from './golpes'
import { Humo } from './humo'
import { LucesPanel } from './luces_panel'
import { Plasma } from './plasma'
import { sembrar } from './semillas'
import { Sueltos } from './sueltos'
import { leerLamparas, leerTexturas, Texturas } from './texturas'
import type {
  ActorExtra,
  AlGolpe,
  Blanco,
  ContextoExtras,
  DefAnime,
  Efecto,
  InfoLampara,
  InfoTextura,
  InicioAnime,
} from './tipos'
import { VIVOS } from './vivos'

/** Seconds that one frame may bring: seven ticks. */
const MAX_DT = 0.25
/** How far below itself a prop looks for the floor, m. */
const HONDO = 20
/** Diagnostics: `?extras=0` builds stages without props. */
const apagado = interruptores.get('extras') === '0'
/** Heights of the player's bones where nobody sees his body, m. */
const CABEZA = { hueso: 6, alto: 1.55 } as const

type PuntoEnRadar = ReturnType<GestorProps['puntosRadar']>[number]

export class ActoresExtra implements GestorProps {
  /** What the stage gives. Empty in a scene. */
  ctx: ContextoExtras = {}

  readonly actores: ActorExtra[] = []
  readonly efectos: Efecto[] = []
  readonly blancos: Blanco[] = []
  /** Who hears the messages to a name. A kind may add itself under a name that many share. */
  readonly porNombre = new Map<number, ActorExtra[]>()
  /** Walls that props have added to the stage's: shots stop at them. */
  readonly muros: Mesh[] = []

  /** Ticks since the start. */
  cuadros = 0
  /** Diagnostics: nothing moves. */
  pausa = false
  destruido = false

  /** Sizes and blending of the lamps' textures, by their id; complete when `infoLamp` is. */
  lamp: ReadonlyMap<string, InfoLampara> = new Map()
  readonly infoLamp: Promise<void>
  /** The same of all other textures, by name. Nobody waits for it: what isn't there has a default. */
  infoTex: ReadonlyMap<string, InfoTextura> = new Map()

  private readonly texturas = new Texturas()
  private readonly sueltos = new Sueltos(this)
  private readonly ticks = new Ticks(MAX_DT * FPS)
  private semillas: Group | null = null
  private orvek: Vector3 | null = null
  /** Whose turn it is in this tick; kept, so that no list is made per tick. */
  private readonly turno: ActorExtra[] = []
  private readonly enRadar: PuntoEnRadar[] = []

  constructor(readonly din: Dinamicos) {
    VIVOS.add(this)
    this.infoLamp = traerArchivo('actores/tex/indice.json').then(
      x => void (this.lamp = leerLamparas(x)),
      () => {},
    )
    traerArchivo('actores/texturas.json').then(
      x => void (this.infoTex = leerTexturas(x)),
      () => {},
    )
  }

  // ---- Making and removing

  maneja(a: Actor | null | undefined): boolean {
    return !apagado && !!a && TIPOS_EXTRA.has(a.tipo)
  }

  /** False when no kind has this type. A start that fails is named in the log, and the stage goes on without it. */
  async crear(a: Actor): Promise<boolean> {
    const Clase = CLASES.get(a.tipo)
    if (!Clase) return false
    this.semillas ??= sembrar(this)
    let x: ActorExtra | null = null
    try {
      x = new Clase(this, a)
      if (Clase.temprano) this.registrar(x, a.nombre)
      await x.iniciar?.()
      if (x.muerto) this.olvidar(x)
      else if (this.destruido) this.matar(x)
      else {
        if (!Clase.temprano) this.registrar(x, a.nombre)
        this.actores.push(x)
        x.listo?.()
      }
    } catch (e) {
      // A stage that has gone stops its loads.
      if (!this.destruido) registrarError('actores', `actores: no se pudo crear ${a.tipo}: ${mensajeDe(e)}`)
      if (x) this.matar(x)
    }
    return true
  }

  /** Lights of a lift's panel; null when it has none. */
  async lucesPanel(a: Actor): Promise<LucesPanel | null> {
    const x = new LucesPanel(this, a)
    try {
      await x.iniciar()
    } catch (e) {
      registrarError('actores', `actores: luces del ascensor: ${mensajeDe(e)}`)
      this.matar(x)
      return null
    }
    if (this.destruido || !x.objs.length) {
      this.matar(x)
      return null
    }
    this.actores.push(x)
    return x
  }

  /** Messages to this name reach the prop. `matar` takes back its own name; any other is the prop's business. */
  registrar(x: ActorExtra, nombre: number): void {
    if (nombre === 0) return
    const hay = this.porNombre.get(nombre)
    if (hay) hay.push(x)
    else this.porNombre.set(nombre, [x])
  }
  olvidar(x: ActorExtra, nombre = x.a.nombre): void {
    const hay = this.porNombre.get(nombre)
    if (!hay) return
    sacar(hay, x)
    if (!hay.length) this.porNombre.delete(nombre)
  }

  matar(x: ActorExtra): void {
    if (x.muerto && !this.actores.includes(x)) return
    x.muerto = true
    sacar(this.actores, x)
    this.olvidar(x)
    this.intentar(x.a.tipo, () => x.morir?.())
    for (const o of x.objs) soltar(o)
    for (const b of x.blancos ?? []) this.matarBlanco(b)
  }

  /** Kills all props of a record. */
  quitar(a: Actor): void {
    for (const x of this.actores.filter(x => x.a === a)) this.matar(x)
  }

  destruir(): void {
    this.destruido = true
    VIVOS.delete(this)
    for (const x of [...this.actores]) this.matar(x)
    for (const e of this.efectos.splice(0)) this.intentar('efecto', () => e.quitar?.())
    if (this.semillas) soltar(this.semillas)
    this.blancos.length = 0
    this.porNombre.clear()
    this.texturas.soltar()
  }

  // ---- Frame

  /** `dt`: game seconds, 0 while the game waits. */
  update(dt: number, { jugador }: { jugador?: Vector3 | null }): void {
    if (jugador) this.orvek = jugador
    const libre = MAX_DT - this.acum
    for (let n = this.ticks.pasar(this.pausa ? 0 : Math.min(dt, libre)); n > 0; n--) this.tic()
    this.dibujar()
  }
  /** Seconds towards the next tick. */
  get acum(): number {
    return this.ticks.fraccion / FPS
  }
  /** The same as a part of a tick, 0..1: for drawing what moves between two of them. */
  get fraccion(): number {
    return this.ticks.fraccion
  }

  private tic(): void {
    this.cuadros++
    this.porTurno(cuadroDe)
    for (let i = this.efectos.length - 1; i >= 0; i--) {
      const e = this.efectos[i]
      if (this.sigue(e)) continue
      sacar(this.efectos, e)
      e.quitar?.()
    }
  }
  private sigue(e: Efecto): boolean {
    try {
      return e.cuadro()
    } catch (error) {
      registrarError('actores', `actores: efecto: ${mensajeDe(error)}`)
      return false
    }
  }
  private dibujar(): void {
    this.porTurno(dibujarDe)
    for (const e of this.efectos) {
      try {
        e.dibujar?.()
      } catch {
        // One picture less of something that is soon over.
      }
    }
  }
  /** Calls every prop that is there now. One that throws ends alone. */
  private porTurno(que: (x: ActorExtra) => void): void {
    const { turno, actores } = this
    turno.length = 0
    for (let i = 0; i < actores.length; i++) turno.push(actores[i])
    for (let i = 0; i < turno.length; i++) {
      const x = turno[i]
      if (x.muerto) continue
      try {
        que(x)
      } catch (e) {
        registrarError('actores', `actores: ${x.a.tipo}: ${mensajeDe(e)}`)
        this.matar(x)
      }
    }
  }

  // ---- What happens to them

  /** A script message: true when a prop of that name hears messages at all. */
  mensaje(destino: number, v: readonly number[]): boolean {
    const h = v[0] & 0xffff
    let tomado = false
    for (const x of [...(this.porNombre.get(destino) ?? [])]) {
      if (h === MSG.RETIRA) this.matar(x)
      else if (x.mensaje) x.mensaje(h, v)
      else continue
      tomado = true
    }
    return tomado
  }

  /** One bullet hits the nearest prop on its way. `hasta`: where it stopped. */
  golpeBala(o: Vector3, dir: Vector3, hasta?: Vector3 | null, daño?: number) {
    return golpeBala(this, o, dir, hasta, daño)
  }
  /** Hits every prop in a box. `medio`: half its size. */
  golpeCaja(centro: Vector3, medio: Vector3, modo: number, daño?: number) {
    return golpeCaja(this, centro, medio, modo, daño)
  }
  /** A blast reaches the props round it. */
  explosion(p: Vector3): void {
    explosion(this, p)
  }
  /** What a bullet does that brings no damage of its own. */
  dañoBala(): number {
    return this.ctx.arma?.() === WP.OSTRID ? DAÑO.ostrid : DAÑO.bala
  }

  // ---- What props ask for

  /** Puts an object into the stage. */
  agregar<T extends Object3D>(o: T): T {
    this.din.mundo.add(o)
    return o
  }
  blanco(x: ActorExtra, centro: Vector3, medio: Vector3, alGolpe: AlGolpe): Blanco {
    const b = { x, centro, medio, alGolpe }
    x.blancos ??= []
    x.blancos.push(b)
    this.blancos.push(b)
    return b
  }
  matarBlanco(b: Blanco): void {
    sacar(this.blancos, b)
  }
  /** Blows up here: hurts, pushes, breaks, is heard. */
  explotar(p: Vector3): void {
    explotar(this, p)
  }

  /** Without a place it is heard everywhere. `modo` "bomba" carries far. */
  sonido(id: number, p: Vector3 | null = null, modo?: string): void {
    this.intentar('sonido', () => this.din.sonido?.(id, p, undefined, modo))
  }
  /** Runs a procedure of the stage's script. */
  proc(id: number | null, args: number[] = []): void {
    if (id !== null) this.intentar(`proc ${id}`, () => this.din.correrProc?.(id, args))
  }
  /** Runs what others gave, whose faults aren't the prop's. */
  intentar<T>(que: string, fn: () => T): T | undefined {
    try {
      return fn()
    } catch (e) {
      registrarError('actores', `actores: ${que}: ${mensajeDe(e)}`)
      return undefined
    }
  }

  /** The player's feet; null where there is no player. */
  jugador(): Vector3 | null {
    return this.orvek
  }
  /** A bone of his in the world, or about where it would be. */
  hueso(i: number): Vector3 | null {
    const v = this.ctx.hueso?.(i)
    if (v || !this.orvek) return v ?? null
    const alto = i === CABEZA.hueso ? CABEZA.alto : 0.6 + (i % 7) * 0.15
    return this.orvek.clone().setY(this.orvek.y + alto)
  }
  /** Height of the floor below a point, looked for from `arriba` above it; null without one. */
  piso(p: Vector3, arriba = 0.5): number | null {
    const pisos = this.ctx.pisos?.()
    if (!pisos?.length) return null
    desde.set(p.x, p.y + arriba, p.z)
    const g = primerGolpeVisible(desde, ABAJO, HONDO, pisos, esExtra)
    return g && desde.y - g.distance
  }
  /** What the radar shows of them. The list is reused. */
  puntosRadar(): readonly PuntoEnRadar[] {
    const { actores, enRadar } = this
    let n = 0
    for (let i = 0; i < actores.length; i++) {
      const p = actores[i].radar?.()
      if (!p) continue
      if (n < enRadar.length) enRadar[n].p = p
      else enRadar.push({ p, dis: 0, enAltura: true })
      n++
    }
    enRadar.length = n
    return enRadar
  }

  /** The shared texture `assets/actores/<nombre>.png`. */
  tex(nombre: string): Texture {
    return this.texturas.tex(nombre)
  }
  /** A copy with its own offset and repeat. */
  texCopia(nombre: string): Texture {
    return this.texturas.copia(nombre)
  }
  /** The loose numbers of the record's statement in the script, or null. */
  numerosDe(a: Actor, tipo: string): Promise<readonly number[] | null> {
    return this.sueltos.numerosDe(a, tipo)
  }

  // ---- Effects

  efecto<T extends Efecto>(e: T): T {
    this.efectos.push(e)
    return e
  }
  chispas(p: Vector3, escala = 1, q?: Quaternion): Chispas {
    return this.efecto(new Chispas(this, p, escala, q))
  }
  /** An arc between two points. `ancho` in metres. */
  plasma(p1: Vector3, p2: Vector3, cuadros: number, ancho?: number): Plasma {
    return this.efecto(new Plasma(this, p1, p2, cuadros, ancho))
  }
  /** A puff; `vel` in mm a tick. */
  humo(p: Vector3, vel?: readonly number[]): Humo {
    return this.efecto(new Humo(this, p, vel))
  }
  /** Sprites that run a program. `marco`: the frame in which their places are given; without it the world. */
  anime(def: DefAnime, inicios: InicioAnime | InicioAnime[], marco?: Matrix4): Anime {
    return this.efecto(new Anime(this, def, [inicios].flat(), marco))
  }
  /** Smoke of something that melts at a place in mm, for about `n` ticks. */
  meltDie(p: readonly number[], n = 60): Efecto {
    return this.efecto(derretir(this, p, n))
  }
}

const cuadroDe = (x: ActorExtra) => x.cuadro?.()
const dibujarDe = (x: ActorExtra) => x.dibujar?.()

const desde = new Vector3()
const ABAJO = new Vector3(0, -1, 0)
/** Floors that props have brought themselves. */
const esExtra = (m: Mesh) => m.userData.extra === true

function sacar<T>(lista: T[], x: T): void {
  const i = lista.indexOf(x)
  if (i >= 0) lista.splice(i, 1)
}

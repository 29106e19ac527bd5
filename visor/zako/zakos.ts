// The squads of a stage. One object for each set of rules: it steps commanders and soldiers after the guards, and
// keeps what they share.
import type { Vector3 } from 'three'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { FPS, MM } from '../comun/unidades'
import type { Guardia, Juego } from '../juego'
import type { Torvane } from '../torres'
import type { Comandante } from './comandante'
import { cuadroGranadas, type GranadaZako, lanzar } from './granadas'
import { MapaZako } from './mapas'
import { PIEZAS, type Pieza } from './piezas'
import type { Zako } from './soldado'
import { type ContextoZako, SIN_DIRECCION } from './tipos'

export interface Suceso {
  /** Step. */
  f: number
  t: string
  [dato: string]: unknown
}

const MAX_REGISTRO = 400
/** The player moves when he has come this far in a step, m. */
const QUIETO = 0.004

export class Zakos {
  readonly soldados: Zako[] = []
  /** By the type of their soldiers. */
  readonly comandantes = new Map<string, Comandante>()
  readonly granadas: GranadaZako[] = []
  /** Whose body it is. */
  readonly deGuardia = new WeakMap<Guardia, Zako>()
  readonly registro: Suceso[] = []
  vivo = true
  frame = 0
  /** The rules' own step runs: they don't think for soldiers. */
  enCuadro = false
  private porUpdate = false
  orvekMueve = false
  /** All soldiers of the stage's entry are there. */
  listoEntrada = false
  private readonly orvekPrev: Vector3
  /** Set pieces by the type of their actors. */
  readonly piezas = new Map<string, Pieza>()
  private readonly mapas = new Map<number, Promise<MapaZako | null>>()
  private readonly mapasListos = new Set<MapaZako>()
  private readonly todos: Guardia[] = []

  /** The squads of these rules. Later calls bring what the context lacked. */
  static de(J: Juego, ctx: ContextoZako): Zakos {
    const hay = zakosDe(J)
    if (hay) Object.assign(hay.ctx, ctx)
    return hay ?? new Zakos(J, ctx)
  }

  constructor(
    readonly J: Juego,
    readonly ctx: ContextoZako,
  ) {
    this.orvekPrev = J.ctx.rig.position.clone()
    J.__zakos = this
    this.instalar()
  }

  get torre(): Torvane | null {
    return this.ctx.torre?.() ?? null
  }

  log(t: string, d: Record<string, unknown> = {}): void {
    this.registro.push({ f: this.frame, t, ...d })
    if (this.registro.length > MAX_REGISTRO) this.registro.shift()
  }

  // ---- with the rules

  private instalar(): void {
    const { J } = this
    const antes = {
      activos: J.activos,
      cuadro: J.cuadro,
      cuadroOrvek: J.cuadroOrvek,
      update: J.update,
      bala: J.bala,
      comandanteDespues: J.comandanteDespues,
      destruir: J.destruir,
    }
    J.activos = () => {
      const lista = antes.activos.call(J)
      return this.enCuadro ? lista.filter(g => !this.deGuardia.get(g)?.propio) : lista
    }
    J.cuadro = () => {
      this.antes()
      this.enCuadro = true
      try {
        antes.cuadro.call(J)
      } finally {
        this.enCuadro = false
      }
      this.cuadro()
    }
    // The player's fists find soldiers, too.
    J.cuadroOrvek = espectador => {
      const dentro = this.enCuadro
      this.enCuadro = false
      try {
        antes.cuadroOrvek.call(J, espectador)
      } finally {
        this.enCuadro = dentro
      }
    }
    J.update = dt => {
      this.porUpdate = true
      try {
        antes.update.call(J, dt)
      } finally {
        this.porUpdate = false
      }
      if (dt > 0) this.animar(dt)
    }
    J.bala = g => {
      const z = this.deGuardia.get(g)
      if (z) z.bala()
      else antes.bala.call(J, g)
    }
    J.comandanteDespues = () => {
      antes.comandanteDespues.call(J)
      this.despuesComandante()
    }
    J.destruir = () => {
      this.destruir()
      antes.destruir.call(J)
    }
  }

  /** Whose alert is the stage's. */
  maestro(): Comandante | null {
    for (const c of this.comandantes.values()) if (c.vivo && c.mandaAlerta) return c
    return null
  }
  private antes(): void {
    const m = this.maestro()
    if (m && m.alerta > 0) this.J.alertaExterna(m.alerta)
  }
  private despuesComandante(): void {
    if (this.maestro()?.modo === 0 && this.J.com.modo === 2) this.J.ponerModo(0)
  }

  // ---- one step

  cuadro(): void {
    const { J, orvekPrev } = this
    this.frame++
    const { position } = J.ctx.rig
    this.orvekMueve = Math.hypot(position.x - orvekPrev.x, position.z - orvekPrev.z) > QUIETO
    orvekPrev.copy(position)
    for (const p of this.piezas.values()) p.cuadro()
    for (const c of this.comandantes.values()) if (c.vivo) c.cuadro()
    this.contarTodos()
    // Backwards: whoever goes leaves the others in their places.
    for (let i = this.soldados.length - 1; i >= 0; i--) {
      const z = this.soldados[i]
      if (z?.listo && z.propio) z.cuadro()
    }
    cuadroGranadas(this)
    if (!this.porUpdate) this.animar(1 / FPS)
  }

  /** Soldiers make room for everybody, not only for those for whom the rules think. */
  private contarTodos(): void {
    const { todos, J } = this
    todos.length = 0
    for (const g of J.ctx.guardias) if (!g.inactivo && !g.faseout) todos.push(g)
    J.vivos = todos
  }

  animar(dt: number): void {
    for (const z of this.soldados) if (!z.oculto) z.g?.an.mx.update(dt)
  }

  granada(o: Vector3, paso: Vector3, espoleta: number): void {
    lanzar(this, o, paso, espoleta)
    this.log('granada', { p: o.toArray().map(v => Math.round(v / MM)), espoleta })
  }

  /** The player has come to another section of the tower: 1 up, 2 down. */
  cambioSeccion(cambio: 1 | 2): void {
    this.log('seccion', { cambio })
    for (const z of this.soldados) if (z.listo) z.familia?.cambioSeccion?.(z, cambio)
    for (const c of this.comandantes.values()) c.jugadorAddr = SIN_DIRECCION
  }

  // ---- who belongs to them

  agregarComandante<C extends Comandante>(c: C): C {
    this.comandantes.get(c.soldado)?.destruir()
    this.comandantes.set(c.soldado, c)
    return c
  }
  comandanteDe(tipo: string): Comandante | null {
    const c = this.comandantes.get(tipo)
    return c?.vivo ? c : null
  }
  quitar(z: Zako): void {
    const i = this.soldados.indexOf(z)
    if (i >= 0) this.soldados.splice(i, 1)
  }

  /** Hands an actor to the set piece of its type, which begins with the first one. */
  agregarPieza(a: Actor): boolean {
    const hacer = PIEZAS.get(a.tipo)
    if (!hacer) return false
    let p = this.piezas.get(a.tipo)
    if (!p) this.piezas.set(a.tipo, (p = hacer(this)))
    return p.crear(a)
  }

  // ---- maps

  /** The ways of a map of the stage; null when it has none. Everybody gets the same. */
  mapa(id: number): Promise<MapaZako | null> {
    let m = this.mapas.get(id)
    if (!m) {
      m = this.armarMapa(id).catch((e: unknown) => {
        registrarError('zako', `mapa ${id}: ${mensajeDe(e)}`)
        return null
      })
      this.mapas.set(id, m)
    }
    return m
  }

  private async armarMapa(id: number): Promise<MapaZako | null> {
    const { nivel, zqc, mapaVisible } = this.ctx
    const m = nivel.mapas.find(x => x.id === id) ?? nivel.mapas.find(x => x.id === nivel.principal)
    // Asked for under a number that the stage doesn't have.
    if (m && m.id !== id) return this.mapa(m.id)
    const archivo = m?.zqc_json[0]
    if (!m || !archivo) return null
    const hz = await zqc(archivo)
    if (!hz) throw new Error(`${archivo} is missing or broken`)
    if (!this.vivo) return null
    const visibles = nivel.visibles.length ? nivel.visibles : [nivel.principal]
    const listo = new MapaZako(m, hz, visibles.includes(m.id) || mapaVisible?.(m.id) === true, this.ctx)
    this.mapasListos.add(listo)
    return listo
  }

  destruir(): void {
    this.vivo = false
    for (const z of [...this.soldados]) z.destruir()
    for (const c of this.comandantes.values()) c.destruir()
    for (const e of this.granadas) e.obj.removeFromParent()
    for (const p of this.piezas.values()) p.destruir()
    for (const m of this.mapasListos) m.destruir()
    this.soldados.length = this.granadas.length = 0
    this.comandantes.clear()
    this.piezas.clear()
    this.mapasListos.clear()
    this.mapas.clear()
  }
}

/** The squads of these rules, if the stage has any. */
export const zakosDe = (J: Juego | null | undefined): Zakos | null =>
  J?.__zakos instanceof Zakos ? J.__zakos : null

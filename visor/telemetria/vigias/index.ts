// Everybody who watches the game for the probe. They change nothing in it: a few methods are wrapped, which are always
// called as before, and the rest is looked at four times a second.
import type { Inventario } from '../../inventario'
import type { Juego } from '../../juego'
import type { Observadores } from '../sonda'
import { callado, enCasco, type Mirador, type PaginaVista, progresoDe } from '../vista'
import { Alertas } from './alertas'
import { Equipaje } from './equipaje'
import { Escenas } from './escenas'
import { Heridas } from './heridas'
import { VigiaJefes } from './jefes'
import { Puertas } from './puertas'
import { Opciones, Trabas } from './trabas'

/** Time between two looks, ms; and every how many looks the slower ones have their turn. */
export const CADA = 250
/**
 * Counted in looks of CADA: 2 make half a second, 4 a second, 20 five seconds.
 */
const MEDIO = 2
const SEGUNDO = 4
const CINCO = 20

/**
 * "escenario salina (desde muelle)" gives salina and muelle; without the bracket the second group
 * is undefined.
 */
const EMPIEZA = /^escenario (\w+)(?: \(desde (\w+)\))?/
/**
 * "salina listo en 3.2 s" gives the stage and the text 3.2, which becomes a number only in the
 * event.
 */
const LISTO = /^(\w+) listo en ([\d.]+) s/

export class Vigias implements Pick<Observadores, 'leer' | 'resumir'> {
  private readonly heridas: Heridas
  private readonly alertas: Alertas
  private readonly puertas: Puertas
  private readonly equipaje: Equipaje
  private readonly escenas: Escenas
  private readonly jefes: VigiaJefes
  private readonly trabas: Trabas
  private readonly opciones: Opciones
  private n = 0
  private juego: Juego | null = null
  private inventario: Inventario | null = null
  /**
   * The load that has begun, kept until the next one begins, because the line that ends a load
   * doesn't say where he came from.
   */
  private carga: { esc: string; desde: string | undefined } | null = null
  /**
   * Story progress as last seen, shared by `mirarProgreso` and `leerCarga`. Undefined means not
   * known yet, and then no change is told.
   */
  private progreso: number | undefined

  constructor(private readonly m: Mirador) {
    this.heridas = new Heridas(m)
    this.alertas = new Alertas(m)
    this.puertas = new Puertas(m)
    this.equipaje = new Equipaje(m)
    this.escenas = new Escenas(m, () => progresoDe(this.m))
    // Takes the same `Heridas` that is looked at here, since the end of an encounter is judged by
    // its `muertoEn`; it has to exist by now.
    this.jefes = new VigiaJefes(m, this.heridas)
    this.trabas = new Trabas(m)
    this.opciones = new Opciones(m)
  }

  /**
   * One look, to be called every CADA ms. Each watcher runs in a `callado` of its own, so that one
   * that throws doesn't cost the others their turn.
   */
  sondear(): void {
    const p = this.m.pagina()
    if (!p) return
    this.n++
    // Comes before the watchers: on a change of stage they must drop their old levels before they
    // compare anything with the new objects.
    this.conocer(p)
    const { juego, inventario } = p
    if (juego && inventario) callado(() => this.heridas.mirar(juego, inventario))
    callado(() => this.alertas.mirar(juego))
    callado(() => this.escenas.mirar(p))
    // Tells the luggage watcher that a load is under way, in the game or in the VR rooms.
    const quieto = !!p.trabas.carga || p.vr?.estado === 'cargando'
    if (this.n % MEDIO === 0 && inventario) callado(() => this.equipaje.mirar(inventario, quieto))
    if (this.n % SEGUNDO === 0) {
      callado(() => this.jefes.mirar(juego))
      callado(() => this.trabas.mirar(this.libre(p)))
      callado(() => this.mirarProgreso())
    }
    if (this.n % CINCO !== 0) return
    callado(() => this.opciones.mirar())
    if (p.guion) this.puertas.mirarGuion(p.guion)
  }

  /** Each stage has rules of its own. */
  private conocer({ juego, inventario, guion }: PaginaVista): void {
    // Goes by identity: another object, or null, means another stage. An alert still open is
    // closed here, before the new game is wrapped.
    if (juego !== this.juego) {
      this.juego = juego
      this.heridas.otroEscenario()
      this.equipaje.olvidar()
      this.alertas.cerrar('cambio de escenario')
      if (juego) {
        this.heridas.envolver(juego)
        this.alertas.envolver(juego)
      }
    }
    if (inventario !== this.inventario) {
      this.inventario = inventario
      if (inventario) this.puertas.envolverInventario(inventario)
    }
    // Called at every look without comparing first; `envolverGuion` itself lets each script
    // through once.
    if (guion) this.puertas.envolverGuion(guion)
  }

  /**
   * True when nothing ordinary explains that he stands still: no title, open call, running demo or
   * pause, and he is alive by the game's word as well as by `Heridas`.
   */
  private libre({ titulo, vocast, demo, juego, trabas }: PaginaVista): boolean {
    const ocupado = titulo?.visible || vocast?.abierto || demo?.estado === 'reproduciendo' || trabas.pausa
    return !ocupado && !!juego && !juego.muerto && this.heridas.vivo
  }

  private mirarProgreso(): void {
    const a = progresoDe(this.m)
    // Without a script there is no progress to read. The old value stays, and the comparison
    // resumes when one is back.
    if (a === undefined) return
    if (this.progreso !== undefined && a !== this.progreso)
      this.m.poner({ tipo: 'progreso', esc: this.m.esc(), de: this.progreso, a })
    this.progreso = a
  }

  // ---------------------------------------------------------------- for the probe

  /** The log tells of deaths and of loads. */
  leer(tipo: string, msg: string): void {
    if (tipo === 'juego') {
      // Has to be set before `morir`, which searches this text for the cause.
      this.heridas.dicho = msg
      if (msg.includes('Orvek muere') || msg.includes('acero fundido')) this.heridas.morir('juego')
      if (msg === 'GAME OVER') this.m.poner({ tipo: 'gameover', esc: this.m.esc() })
    } else if (tipo === 'carga') this.leerCarga(msg)
  }

  private leerCarga(msg: string): void {
    // No match gives an empty list, so `esc` is undefined and the line is tried as the end of a
    // load.
    const [, esc, desde] = EMPIEZA.exec(msg) ?? []
    if (esc) {
      this.carga = { esc, desde }
      return
    }
    const [, listo, s] = LISTO.exec(msg) ?? []
    if (!listo) return
    const { m } = this
    const progreso = progresoDe(this.m)
    // The origin counts only if the load that began is the one that ended; for another stage it
    // would be a wrong one.
    const de = this.carga?.esc === listo ? this.carga.desde : undefined
    m.poner({
      tipo: 'escenario',
      esc: listo,
      desde: de,
      s: Number(s),
      progreso,
      dificultad: m.pagina()?.inventario?.dificultad,
      vr: enCasco(m),
    })
    // A load never advances the story: something has overwritten it.
    if (de && this.progreso !== undefined && progreso !== undefined && progreso !== this.progreso)
      m.poner({
        tipo: 'rareza',
        que: 'el progreso cambió al cargar',
        esc: listo,
        desde: de,
        de: this.progreso,
        a: progreso,
        modo: m.modo(),
      })
    // The key holds stage and progress, so the same stage is marked again once the story has moved
    // on.
    m.marcarUnaVez(`esc${listo}:${progreso}`, 'escenario cargado', 3000)
    m.vigilar()
    // Taken over here, or `mirarProgreso` would tell the same change a second time.
    this.progreso = progreso
  }

  resumir(): void {
    this.heridas.resumir()
    this.equipaje.resumir()
  }

  /** The page goes away. */
  cerrar(): void {
    this.alertas.cerrar('salida de la página')
  }
}

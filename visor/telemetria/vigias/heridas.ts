// What hurts the player, and what he dies of.
import { IT } from '../../comun/equipo'
import type { Inventario } from '../../inventario'
import type { Juego } from '../../juego'
import { callado, dos, enCasco, type Mirador, posDe, unaVez } from '../vista'
import { jefeActivo } from './jefes'

/**
 * Keyed by the second argument of `dañoOrvek`. A mode without an entry is still told apart: 7
 * would come out as `a_mode 7`.
 */
const MODOS: Readonly<Record<number, string | undefined>> = {
  1: 'bala',
  2: 'derribo/explosión',
  3: 'golpe',
  4: 'aturdidora',
  8: 'sacudón',
}
/** ms */
const RECIENTE = 600
/**
 * How long, in ms, a hit or a loss of life can still be named as the cause of a death. RECIENTE is
 * the shorter span in which a hit explains a drop in life.
 */
const CAUSA = 5000
const REVIVE = 2000
const AIRE = 1024

export class Heridas {
  private fuente: { t: number; fuente: string } | null = null
  private total = 0
  private fuentes: Record<string, number> = {}
  private ultima: { vida: number; max: number; fuente: string; t: number } | null = null
  /**
   * Life at the last look. Null means there is nothing to compare with, so the next look only
   * takes the level.
   */
  private antes: number | null = null
  private muerto = false
  muertoEn = -Infinity
  /** The last thing that the rules have said. */
  dicho = ''
  private readonly nueva = unaVez()

  constructor(private readonly m: Mirador) {}

  /**
   * Puts a wrapper on the instance itself, so `nueva` has to let each game through just once;
   * otherwise wrappers would pile up. An omitted `modo` is passed on as 1.
   */
  envolver(J: Juego): void {
    if (!this.nueva(J)) return
    const daño = J.dañoOrvek.bind(J)
    J.dañoOrvek = (cuanto, modo = 1, ...mas) => {
      const dio = daño(cuanto, modo, ...mas)
      // Blows that the rules turn down leave no source behind.
      if (dio)
        callado(() => {
          const jefe = jefeActivo(J)
          const de = MODOS[modo] ?? `a_mode ${modo}`
          this.fuente = { t: this.m.ahora(), fuente: jefe ? `${de} (${jefe})` : de }
        })
      return dio
    }
  }

  /**
   * Life in the next stage may start at another level, and that step must not count as damage. The
   * sums stay; `resumir` empties them.
   */
  otroEscenario(): void {
    this.antes = null
    this.muerto = false
  }

  mirar(J: Juego, inv: Inventario): void {
    const { m } = this
    const v = inv.getVida()
    const ahora = m.ahora()
    // Losses count and gains only move the level: from 100 down to 68 adds 32 to the total and to
    // its source.
    if (this.antes !== null && this.antes - v > 0.01) {
      const cuanto = this.antes - v
      const fuente = this.deDonde(J, inv, ahora)
      this.total += cuanto
      this.fuentes[fuente] = (this.fuentes[fuente] ?? 0) + cuanto
      this.ultima = { vida: v, max: inv.vidaMax, fuente, t: ahora }
    }
    this.antes = v
    if (J.muerto && v <= 0) this.morir('vida')
    else if (!J.muerto && v > 0 && this.muerto && ahora - this.muertoEn > REVIVE) this.muerto = false
  }

  private deDonde(J: Juego, inv: Inventario, ahora: number): string {
    // The order decides. A hit just recorded by the wrapper goes before an encounter that merely
    // is going on, and the item in hand and the air come after both.
    if (this.fuente && ahora - this.fuente.t < RECIENTE) return this.fuente.fuente
    const jefe = jefeActivo(J)
    if (jefe) return `jefe ${jefe}`
    if (inv.item === IT.CIGS) return 'cigarrillos'
    if (J.o2 < AIRE || J.o2s.some(o => o.dañoOn)) return 'gas/oxígeno'
    return 'otro'
  }

  /** One event for each death, wherever it is noticed first. */
  morir(origen: 'juego' | 'vida'): void {
    // The log and the look at life may both notice the same death; the first one tells it. The
    // flag falls with a new stage, or when he lives and REVIVE has passed.
    if (this.muerto) return
    const { m } = this
    const ahora = m.ahora()
    this.muerto = true
    this.muertoEn = ahora
    const hace = (x: { t: number; fuente: string } | null) =>
      x && ahora - x.t < CAUSA ? x.fuente : undefined
    const J = m.pagina()?.juego
    m.poner({
      tipo: 'muerte',
      esc: m.esc(),
      causa: this.dicho.includes('acero fundido')
        ? 'acero fundido'
        : (hace(this.fuente) ?? hace(this.ultima) ?? 'sin daño reciente (guion)'),
      origen,
      pos: posDe(m),
      alerta: J?.modo,
      jefe: J ? jefeActivo(J) : undefined,
      vr: enCasco(m),
    })
  }

  get vivo(): boolean {
    return !this.muerto
  }

  resumir(): void {
    if (this.total <= 0) return
    const fuentes = Object.fromEntries(Object.entries(this.fuentes).map(([k, v]) => [k, dos(v)]))
    this.m.poner({
      tipo: 'daño',
      esc: this.m.esc(),
      total: dos(this.total),
      fuentes,
      vida: dos(this.ultima?.vida ?? 0),
      max: this.ultima?.max,
    })
    // `ultima` is kept, so a death soon after a summary can still name its cause.
    this.total = 0
    this.fuentes = {}
  }
}

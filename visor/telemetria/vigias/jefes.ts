// Encounters: how they begin, change and end.
import { jefesDe, type Participante } from '../../jefes'
import type { Juego } from '../../juego'
import { type Mirador, segundos } from '../vista'
import type { Heridas } from './heridas'

/**
 * What is remembered of a participant between looks. `fin` says that its end has been told, while
 * it may still stand in the list.
 */
interface Conocido {
  ini: number
  fase: string | number | undefined
  cambios: number
  tUlt: number
  esc: string | undefined
  barras: unknown
  fin: boolean
}
/**
 * Limits for each encounter: after 40 told changes, or within 2 s of the last one told, a change
 * is followed but not reported.
 */
const CAMBIOS_MAX = 40
const ENTRE = 2000 // ms

/** The list also holds what only moves with them: crates, crowds, traps. */
const seEnfrenta = (x: Participante) => Boolean(x.actor && (x.pelea || x.barras?.length))

/** Type of the encounter that goes on. */
export const jefeActivo = (J: Juego): string | undefined =>
  jefesDe(J)?.lista.find(x => seEnfrenta(x) && x.vivo !== false && x.listo !== false)?.actor.tipo

const barrasDe = (x: Participante) => x.barras?.map(b => ({ n: b.conf.nombre, v: b.now, max: b.max }))

/**
 * Participants name their phase differently; the first of the three fields that holds a string or
 * a number is taken, in this order.
 */
function faseDe(x: Participante): string | number | undefined {
  for (const k of ['fase', 'estado', 'etapa']) {
    const v: unknown = Reflect.get(x, k)
    if (typeof v === 'string' || typeof v === 'number') return v
  }
  return undefined
}

export class VigiaJefes {
  /**
   * Keyed by the object, so a second fight with a new object of the same type is a new encounter.
   */
  private readonly vistos = new Map<Participante, Conocido>()

  constructor(
    private readonly m: Mirador,
    private readonly heridas: Heridas,
  ) {}

  mirar(J: Juego | null): void {
    const jefes = jefesDe(J)
    const lista = (jefes?.lista ?? []).filter(seEnfrenta)
    for (const x of lista) this.uno(x)
    // Whoever has left the list is closed here. Deleting from a Map while going through it is
    // allowed and skips nobody.
    for (const [x, k] of this.vistos) {
      if (lista.includes(x)) continue
      this.vistos.delete(x)
      if (k.fin) continue
      // `muertoEn` is -Infinity until the first death, and an older death lies before `ini`, so
      // only one during this encounter counts.
      const murio = this.heridas.muertoEn > k.ini
      this.fin(x, k, jefes?.ganado ? 'vencido' : murio ? 'Orvek murió' : 'salió del escenario', k.barras)
    }
  }

  private uno(x: Participante): void {
    const { m } = this
    const ahora = m.ahora()
    const fase = faseDe(x)
    const barras = barrasDe(x)
    const k = this.vistos.get(x)
    if (!k) {
      this.vistos.set(x, { ini: ahora, fase, cambios: 0, tUlt: -Infinity, esc: m.esc(), barras, fin: false })
      m.poner({ tipo: 'jefe', fase: 'inicio', jefe: x.actor.tipo, esc: m.esc(), barras })
      return
    }
    if (fase !== k.fase) {
      if (k.cambios < CAMBIOS_MAX && ahora - k.tUlt > ENTRE) {
        k.cambios++
        k.tUlt = ahora
        const s = segundos(ahora - k.ini)
        m.poner({ tipo: 'jefe', fase: 'cambio', jefe: x.actor.tipo, de: k.fase, a: fase, s, barras })
      }
      // Follows changes that weren't told too, so `de` in the next event is the phase just before
      // it, not the last one reported.
      k.fase = fase
    }
    // Kept for the case that the participant vanishes and can't be asked any more.
    k.barras = barras
    // Only an explicit false is a defeat; a participant without `vivo` counts as living.
    if (x.vivo !== false || k.fin) return
    k.fin = true
    this.fin(x, k, 'vencido')
  }

  private fin(x: Participante, k: Conocido, motivo: string, barras?: unknown): void {
    this.m.poner({
      tipo: 'jefe',
      fase: 'fin',
      jefe: x.actor.tipo,
      motivo,
      dur: segundos(this.m.ahora() - k.ini),
      esc: k.esc,
      barras,
    })
  }
}

// Doors that refuse the player, and scripts that ask for what isn't there.
import type { GuionVivo } from '../../guion_vivo'
import type { Inventario } from '../../inventario'
import { callado, hex, type Mirador, posDe, unaVez } from '../vista'

/**
 * A run of refusals at one door: its first and its latest time, and whether it has been told.
 */
interface Racha {
  ini: number
  ult: number
  avisada: boolean
}
/** ms: longer pauses end a run of refusals; shorter runs are a touch in passing. */
const PAUSA = 3000
const INSISTE = 1500

export class Puertas {
  private readonly rachas = new Map<string, Racha>()
  private readonly faltan = new Set<string>()
  private sinSoporte: Record<string, number> = {}
  private readonly nueva = unaVez()

  constructor(private readonly m: Mirador) {}

  /**
   * Reports only refusals that concern the player, and hands back the result of the real method
   * untouched.
   */
  envolverInventario(inv: Inventario): void {
    if (!this.nueva(inv)) return
    const abre = inv.puedeAbrir.bind(inv)
    inv.puedeAbrir = (puerta, esOrvek = true) => {
      const r = abre(puerta, esOrvek)
      if (esOrvek && !r.abre) callado(() => this.negar(inv, puerta, 'evento' in r && r.evento === true))
      return r
    }
  }

  private negar(inv: Inventario, puerta: Parameters<Inventario['puedeAbrir']>[0], evento: boolean): void {
    const { m } = this
    // A door comes as a number or as its record. Both lead to one id, so the two ways of asking
    // share a run.
    const ficha = typeof puerta === 'number' ? inv.puertas.get(puerta) : puerta
    const id = typeof puerta === 'number' ? puerta : ficha?.nombre
    const clave = `${m.esc()}:${id}`
    const t = m.ahora()
    let racha = this.rachas.get(clave)
    // Measured from the latest refusal, not from the first: pushing without a break keeps one run
    // going, and it is told once however long it lasts.
    if (!racha || t - racha.ult > PAUSA) {
      racha = { ini: t, ult: t, avisada: false }
      this.rachas.set(clave, racha)
    }
    racha.ult = t
    // With a refusal every 250 ms the one at 1500 is still too early, and the one at 1750 is told.
    if (racha.avisada || t - racha.ini <= INSISTE) return
    racha.avisada = true
    m.poner({
      tipo: 'puerta',
      esc: m.esc(),
      puerta: hex(id),
      nivel: ficha?.nivel ?? null,
      evento: evento || undefined,
      tarjeta: inv.tarjeta,
      item: m.nombreItem(inv.item),
      pos: posDe(m),
    })
  }

  envolverGuion(g: GuionVivo): void {
    if (!this.nueva(g)) return
    const proc = g.proc.bind(g)
    g.proc = (id, args, contexto) => {
      // Runs before the call, so the missing procedure is noted even if the call then throws.
      callado(() => {
        const procs = g.script?.procs
        const clave = `${g.st}:${hex(id)}`
        // The table's keys are four hex digits, so 0x2a is looked up as `002a`. Without a table
        // nothing can be said to be missing.
        if (!procs || (id & 0xffff).toString(16).padStart(4, '0') in procs || this.faltan.has(clave)) return
        this.faltan.add(clave)
        this.m.poner({
          tipo: 'guion',
          falla: 'proc inexistente',
          esc: this.m.esc(),
          proc: hex(id),
          desde: contexto ?? '',
        })
      })
      return proc(id, args, contexto)
    }
  }

  /** What nobody could serve: the table only grows, so each line of it is told once. */
  mirarGuion(g: GuionVivo): void {
    for (const k of Object.keys(g.sinSoporte))
      if (!(k in this.sinSoporte))
        this.m.poner({ tipo: 'guion', falla: 'sin soporte', esc: this.m.esc(), que: k })
    // A copy is needed: with the same object kept, new lines would appear on both sides and never
    // be noticed.
    this.sinSoporte = { ...g.sinSoporte }
  }
}

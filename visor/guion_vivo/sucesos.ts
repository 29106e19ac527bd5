// What happens outside the script and makes it run: alerts, actors that reach a moment of theirs, and the end
// of camera cut-ins.
import type { Actor } from '../comun/tipos_nivel'
import { bloqueDe, entero, procDe, SIN_ARGS, type Valor } from '../vocast_zsl'
import type { GuionVivo } from './guion_vivo'
import type { ActorGuion, CorteGuion, EsperaViva, Origen } from './tipos'

/** What the alert procedure is told for the guards' modes normal, alert and evasion. */
const ALERTA = [0, 2, 1]

export function alerta(g: GuionVivo, modo: unknown): void {
  if (typeof modo !== 'number') return
  g.alertaArg = ALERTA[modo] ?? 0
  if (g.procSistema.a === undefined) return
  g.anotar('alerta', { arg: g.alertaArg })
  g.procDeSistema('a', g.alertaArg)
}

export function eventoActor(g: GuionVivo, a: Actor, letra: string, args: readonly Valor[]): boolean {
  const k = a._k ?? a.k
  const s = k === undefined ? undefined : g.nodos.get(k)
  const x = s && g.opciones(s)[letra]?.[0]
  if (x === undefined) return false
  const origen: Origen = { tipo: 'actor', k, letra }
  const bloque = bloqueDe(x)
  const pid = procDe(x) ?? entero(g.v(x))
  if (!bloque && pid <= 0) return false
  g.ejecutarDesde(origen, () => (bloque ? g.bloque(bloque, args, 'actor') : g.proc(pid, args, 'actor')))
  return true
}

/** A running cut-in. With a procedure it also waits in the delay queue. */
export interface EntradaCorte {
  corte: CorteGuion
  espera: EsperaViva | null
  /** Tick at which it ends by itself. */
  t: number
}

export function catIn(g: GuionVivo, a: ActorGuion): void {
  const e = a.opts.e?.[0]
  const proc = typeof e === 'object' && e && 'proc' in e ? e.proc : typeof e === 'number' ? e : 0
  const largo = a.opts.t?.find(x => typeof x === 'number')
  const t = g.t + Math.max(0, typeof largo === 'number' ? largo : 0) + 1
  const corte: CorteGuion = { nombre: a.nombre, m: a.opts.m?.[0] === 1 }
  let espera: EsperaViva | null = null
  if (proc > 0) {
    const origen: Origen = { tipo: 'actor', k: a.k, letra: 'e' }
    espera = { k: 'proc', o: proc, t, n: g.orden++, a: SIN_ARGS, origen, catIn: corte }
    g.sumar(g.cola, espera)
  }
  g.cortes.set(a.nombre, { corte, espera, t })
}

export function catInYa(g: GuionVivo, nombre: number): boolean {
  const c = g.cortes.get(nombre)
  if (!c) return false
  g.cortes.delete(nombre)
  if (c.espera) {
    if (!g.cola.includes(c.espera)) return false
    c.espera.t = Math.min(c.espera.t, g.t + 1)
  } else if (g.t > c.t) return false
  g.intentar('finCorte', () => g.op.finCorte?.(c.corte))
  return true
}

/** A button was pressed: ends the cut-ins that allow it. */
export function saltarCortes(g: GuionVivo): void {
  for (const [nombre, c] of g.cortes) if (c.corte.m) g.catInYa(nombre)
}

// How squads come into a stage: from its record when it is entered, and by the script while it runs.
import { hex4 } from '../comun/hash'
import { PALABRA } from '../comun/palabras'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor, Opciones, ValoresMensaje } from '../comun/tipos_nivel'
import type { Juego } from '../juego'
import { Comandante, ComandanteVigia } from './comandante'
import { FAMILIAS } from './familias'
import { PIEZAS } from './piezas'
import { Zako } from './soldado'
import { COMANDANTES, type ContextoZako, esZako, procs, SOLDADOS } from './tipos'
import { Zakos, zakosDe } from './zakos'

const KILL = PALABRA.KILL

/** Creates a commander, or a soldier who is there as soon as `cargando` says so. Null for anybody else. */
export function crearZako(a: Actor, J: Juego, ctx: ContextoZako): Comandante | Zako | null {
  if (!esZako(a)) return null
  const mgr = Zakos.de(J, ctx)
  const manda = COMANDANTES[a.tipo]
  if (manda) {
    const familia = FAMILIAS.get(SOLDADOS[manda]?.familia ?? '')
    const c = mgr.agregarComandante(familia?.comandante?.(a, mgr) ?? new ComandanteVigia(a, mgr))
    a._zako = c
    mgr.log('comandante', { tipo: a.tipo, procs: procs(a, 'n') })
    return c
  }
  const z = new Zako(a, mgr)
  mgr.soldados.push(z)
  a._zako = z
  z.registrar()
  z.cargando = z.iniciar().catch((e: unknown) => {
    // Who was sent away while he was still loading is no fault.
    if (mgr.vivo && mgr.soldados.includes(z)) registrarError('zako', `${a.tipo}: ${mensajeDe(e)}`)
    z.destruir()
    return null
  })
  return z
}

export interface Entrados {
  comandantes: Comandante[]
  soldados: Zako[]
}

const ceder = () => new Promise<void>(si => setTimeout(si))

/** Everybody who is there from the start. Null, and the rules stay untouched, in a stage without squads. */
export async function zakosAlEntrar(J: Juego, ctx: ContextoZako): Promise<Entrados | null> {
  const { actores } = ctx.nivel
  if (!actores.some(a => esZako(a) || PIEZAS.has(a.tipo))) return null
  const mgr = Zakos.de(J, ctx)
  const ahora = actores.filter(a => !a.evento && !(a.t && a.t > 0))
  for (const a of ahora) mgr.agregarPieza(a)
  for (const a of ahora) {
    const soldado = COMANDANTES[a.tipo]
    // The script may have brought them already.
    if (!soldado || mgr.comandanteDe(soldado)) continue
    const c = crearZako(a, J, ctx)
    const n = procs(a, 'n')
    if (c instanceof Comandante) for (const p of n) c.correr(p, '-n')
    for (let i = 0; i < 3; i++) await ceder()
    if (!mgr.vivo) return null
    if (mgr.soldados.some(z => z.tipo === soldado)) continue
    // No script has made them: the record knows which of its actors those procedures create.
    const deEllos = new Set(n.map(p => `proc_${hex4(p)}`))
    for (const s of actores)
      if (s.tipo === soldado && deEllos.has(s.ctx ?? ''))
        crearZako({ ...s, opts: conVariables(s, ctx) }, J, ctx)
  }
  await ceder()
  await Promise.all(mgr.soldados.map(z => z.cargando))
  if (!mgr.vivo) return null
  mgr.listoEntrada = true
  return { comandantes: [...mgr.comandantes.values()], soldados: [...mgr.soldados] }
}

const conVariables = ({ opts }: Actor, { variable }: ContextoZako): Opciones =>
  Object.fromEntries(
    Object.entries(opts).map(([l, v]) => [
      l,
      v?.map(x => (typeof x === 'object' && x && 'var' in x ? (variable?.(x.var) ?? null) : x)),
    ]),
  )

/** A script message to a commander or a set piece; soldiers hear theirs as guards do. */
export function mensajeZako(J: Juego | null, destino: number, v: ValoresMensaje): boolean {
  const mgr = zakosDe(J)
  if (!mgr) return false
  for (const p of mgr.piezas.values()) if (p.mensaje?.(destino, v)) return true
  for (const c of mgr.comandantes.values()) {
    if (c.actor.nombre !== destino) continue
    if (v[0] === KILL) {
      c.destruir()
      mgr.log('kill', { tipo: c.tipo })
    }
    return true
  }
  return false
}

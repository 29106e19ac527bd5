// Ties a session to the interpreter and to the radio. Their callbacks are wrapped once and for all; they act for
// the session that is marked on them at that moment.
import { limitar } from '../comun/unidades'
import { bloqueDe, entero, esOpcion, type Guion, type Orden, type Valor, VarsZSL } from '../vocast_zsl'
import type { Partida } from './partida'
import { guardarVariables } from './punto'

/** The session on whose behalf an object acts. */
export const ENGANCHE: unique symbol = Symbol.for('qvr.partida')
const PUESTO: unique symbol = Symbol.for('qvr.partida.puesto')

interface Marcas {
  [ENGANCHE]?: Partida | null
  [PUESTO]?: true
}
type GuionMarcado = Pick<Guion, 'op'> & Marcas

/** What the session needs of the radio screen. */
export interface RadioPartida extends Marcas {
  op: { alGuardar?(datos: RegistroRadio): unknown }
}
export interface RegistroRadio {
  area?: unknown
  areaIdx?: unknown
  freq?: unknown
}

const sesionDe = (o: GuionMarcado | RadioPartida): Partida | null => o[ENGANCHE] ?? null

export interface Partes {
  guion?: Guion | null
  inventario?: Partida['inventario']
  vocast?: RadioPartida | null
}

export function conectar(p: Partida, { guion, inventario, vocast }: Partes): Partida {
  if (guion) {
    guion.vars.g.set(p.vars.g)
    guion.vars.l.set(p.vars.l)
    p.vars = guion.vars
    p.guion = guion
    engancharGuion(guion)
    marcar(guion, p)
    const { memoria } = guion
    memoria.lista = p.memoria.lista.map(c => ({ ...c }))
    memoria.actual = limitar(p.memoria.actual, 0, Math.max(0, memoria.lista.length - 1))
    memoria.guardar()
  }
  if (vocast) {
    p.vocast = vocast
    engancharVocast(vocast)
    marcar(vocast, p)
  }
  if (inventario) p.aplicarInventario(inventario)
  return p
}

const marcar = (o: GuionMarcado | RadioPartida, p: Partida | null): void => {
  o[ENGANCHE] = p
}

export function desconectar(p: Partida): void {
  for (const o of [p.guion, p.vocast]) if (o && sesionDe(o) === p) marcar(o, null)
  // A stage entry may still run for it, and save: by then the interpreter holds the next campaign.
  if (p.guion) {
    const { vars, memoria } = p.guion
    p.vars = new VarsZSL()
    p.vars.g.set(vars.g)
    p.vars.l.set(vars.l)
    p.memoria = { lista: memoria.lista.map(c => ({ ...c })), actual: memoria.actual }
  }
  p.guion = p.inventario = p.vocast = null
}

function engancharGuion(guion: Guion): void {
  const marcas: GuionMarcado = guion
  if (marcas[PUESTO]) return
  marcas[PUESTO] = true

  const { op } = guion
  const cargar = op.cargar?.bind(op)
  op.cargar = (st, info) => {
    sesionDe(marcas)?.alPedirCarga(st, info)
    return cargar?.(st, info)
  }

  const comando = guion.comando.bind(guion)
  guion.comando = (s: Orden, args: readonly Valor[], ctx: string) => {
    const p = sesionDe(marcas)
    if (p && s.cmd === 'varsave') {
      const cuales = variablesDe(s)
      // What he has taken a moment ago belongs to it, like the flag that says so.
      if (!cuales) p.sincronizar()
      guardarVariables(p, cuales)
    }
    if (p && s.cmd === 'func') {
      const { a } = guion.opciones(s)
      if (a) {
        guion.vars.resultado = p.historialArea(entero(guion.v(a[0], args)))
        return null
      }
    }
    return comando(s, args, ctx)
  }
}

/** Null: all of them. */
const variablesDe = (s: Orden): string[] | null =>
  s.args.some(x => esOpcion(x) && x.opt === 'a')
    ? null
    : s.args.flatMap(x => (typeof x === 'object' && x && !bloqueDe(x) && 'var' in x ? [x.var] : []))

/** What the radio's own save page stores becomes the session's record. */
export function engancharVocast(vocast: RadioPartida): void {
  if (vocast[PUESTO]) return
  vocast[PUESTO] = true
  const { op } = vocast
  const alGuardar = op.alGuardar?.bind(op)
  op.alGuardar = datos => {
    const otro = alGuardar?.(datos)
    const propio: RegistroRadio = typeof otro === 'object' && otro !== null ? otro : datos
    return sesionDe(vocast)?.paraVocast(propio) ?? propio
  }
}

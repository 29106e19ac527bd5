// Which of a stage's items lie there now, and what happens when one is taken.
import { entero, esNumero } from '../comun/leer'
import type { Actor, Punto3, ValorOpcion } from '../comun/tipos_nivel'
import { type Bloque, type DocumentoGuion, Guion, SIN_ARGS } from '../vocast_zsl'
import { MEMORIA_MUDA } from './ensayo'
import type { CreadoConClave, Partida } from './partida'
import type { ItemSesion } from './sesion'

/** What the filter leaves on an actor: the statement that made it. */
interface Marca {
  k: number
  clave: string
}

export const claveItem = (b: number, i: number, p: readonly number[]): string =>
  `${Math.trunc(b)}:${Math.trunc(i)}:${p.slice(0, 3).map(Math.trunc).join(',')}`

const numeros = (v: readonly ValorOpcion[] | undefined): number[] => (v ?? []).filter(x => esNumero(x))

export const claveActor = (a: Actor): string =>
  claveItem(numeros(a.opts.b)[0] ?? 0, numeros(a.opts.i)[0] ?? 0, a.p ?? numeros(a.opts.p))

const esMarca = (v: unknown): v is Marca => typeof v === 'object' && v !== null && 'k' in v && 'clave' in v

/** The actors to build now. Rewrites the items' `evento` marks: by them the script knows what stands already. */
export function filtrarActores(p: Partida, actores: Actor[]): Actor[] {
  const base = actores.filter(a => !a.evento)
  const { ensayo } = p
  if (!ensayo || ensayo.st !== p.st) return base
  const items = actores.filter(a => a.tipo === 'ITEM')
  const libres = new Set(items)
  const recordados = p.op.recordarSinMarca ? (p.sinMarca[p.st] ?? []) : []
  const puestos: Actor[] = []
  for (const { k, clave, p: lugar } of ensayo.creados) {
    const item = ensayo.datos.items.get(k)
    if (!item || recordados.includes(clave)) continue
    const iguales = [...libres].filter(a => claveActor(a) === clave)
    const a = iguales.find(a => !a.evento) ?? iguales[0] ?? armar(item, lugar, items)
    libres.delete(a)
    a._partida = { k, clave } satisfies Marca
    puestos.push(a)
  }
  const elegidos = new Set(puestos)
  for (const a of items) {
    if (elegidos.has(a)) delete a.evento
    else a.evento = true
  }
  return [...base.filter(a => a.tipo !== 'ITEM'), ...puestos]
}

/** An item that the level record doesn't have. */
function armar(item: ItemSesion, lugar: readonly number[], otros: readonly Actor[]): Actor {
  const { b, i, h, n, m, nombre } = item
  const p: Punto3 = [lugar[0] ?? 0, lugar[1] ?? 0, lugar[2] ?? 0]
  const modelo = otros.find(a => a.modelo && numeros(a.opts.b)[0] === b)?.modelo
  return {
    tipo: 'ITEM',
    nombre,
    p,
    d: [0, 0, 0],
    opts: {
      p,
      b: [b],
      i: [i],
      ...(h === undefined ? {} : { h: [h] }),
      ...(n === undefined ? {} : { n: [n] }),
      ...(m === undefined ? {} : { m: [m] }),
    },
    ctx: 'partida',
    ...(modelo ? { modelo } : {}),
    ...(m === undefined ? {} : { item: m }),
  }
}

const buscar = (creados: readonly CreadoConClave[], clave: string) => creados.find(c => c.clave === clave)?.k

/** Runs what the script has for it. False when the session doesn't know the item. */
export function alTomarItem(p: Partida, a: Actor): boolean {
  const { ensayo } = p
  if (!ensayo || ensayo.st !== p.st) return false
  const marca = esMarca(a._partida) ? a._partida : null
  const clave = marca?.clave ?? claveActor(a)
  const k = marca?.k ?? buscar(ensayo.creados, clave)
  const item = k === undefined ? undefined : ensayo.datos.items.get(k)
  if (!item) return false
  if (p.op.recordarSinMarca && item.clase === 'sin_marca') (p.sinMarca[p.st] ??= []).push(clave)
  if (item.x || item.e > 0) correr(p, a, item, ensayo.datos.procsItem)
  const valor = item.var ? ` ${item.var} = ${p.vars.get(item.var)}` : ''
  p.log(`levantó ${item.m ?? ''} (${item.clase}${valor})`)
  return true
}

/** Exactly one of them runs it: the actor's own statement, the stage's interpreter, one for the moment. */
function correr(p: Partida, a: Actor, { x, e }: ItemSesion, procs: Record<string, Bloque>): void {
  const { guion, vivo } = p
  const aqui = guion?.st === p.st
  if (aqui && vivo?.alTomarItem(a)) return
  if (aqui && guion?.script) {
    if (x) guion.ejecutar(() => guion.bloque(x, SIN_ARGS, 'item'))
    else guion.correrProc(e)
    return
  }
  const script: DocumentoGuion = { main: [], procs, zonas: {} }
  const suelto = new Guion({ vars: p.vars, memoria: MEMORIA_MUDA, base: '' })
  suelto.script = script
  if (x) suelto.ejecutar(() => suelto.bloque(x, SIN_ARGS, 'item'))
  else suelto.correrProc(entero(e))
}

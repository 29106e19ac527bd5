// Asks whether the finished pack has all that its stages name: kinds of actors, models, motions, effects, voices, scenes.
// The engine would pass over what it can't find, and leave a hole in the stage.
import { CLASES as PROPS } from '../../visor/actores_extra'
import { numeros } from '../../visor/comun/leer'
import type { Actor } from '../../visor/comun/tipos_nivel'
import { type Argumento, esOpcion, type Orden } from '../../visor/vocast_zsl'
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import { libretoDe } from '../guion'
import type { Paquete } from '../paquete'
import { ESCENARIOS as SONIDOS } from '../sonido'
import { DE_ESCENARIO, RESIDENTES } from '../sonido/efectos'
import { CLASES, sonorasDe } from './clases'
import { Faltas, lugarDe } from './lugar'
import { parecido } from './parecido'

type Letras = readonly (readonly [letra: string, valores: readonly unknown[]])[]

/** What an actor or a statement needs of the pack. */
interface Pedido {
  tipo?: string
  efectos?: readonly number[]
  /** Below `assets/`. */
  archivos?: readonly string[]
}

const esRuta = (x: unknown): x is string => typeof x === 'string' && /^[^/]+\/.*\.\w+$/.test(x)

function deClase(tipo: string, letras: Letras): Required<Pedido> {
  const sonoras = sonorasDe(tipo)
  const dados = letras.flatMap(([letra, v]) => sonoras[letra]?.(numeros(v)) ?? [])
  return {
    tipo,
    // Who is given some does without the usual ones.
    efectos: dados.length ? dados : (PROPS.get(tipo)?.efectos ?? []),
    archivos: letras.flatMap(([, v]) => v.filter(esRuta)),
  }
}

function deActor({ tipo, opts, modelo, anims, elevador }: Actor): Pedido {
  const p = deClase(
    tipo,
    Object.entries(opts).map(([l, v]) => [l, v ?? []]),
  )
  return {
    tipo,
    efectos: [...p.efectos, ...(elevador?.snd ?? [])],
    archivos: [...p.archivos, ...(modelo ? [modelo] : []), ...(anims ? [`anim/${anims}.json`] : [])],
  }
}

const llano = (x: Argumento) => (typeof x === 'object' && x && 'str' in x ? x.str : x)

/** Statements that name things of the pack. */
const ORDENES: Record<string, (letras: Letras, o: Orden) => Pedido> = {
  chara: (letras, { tipo = '' }) => deClase(tipo, letras),
  sound: letras => {
    const de = (letra: string) => numeros(letras.find(([l]) => l === letra)?.[1] ?? [])
    return { efectos: de('e').slice(2), archivos: de('v').map(n => `vocast/vox/${n}.json`) }
  },
  demo: letras => ({
    archivos: letras.flatMap(([l, v]) => (l === 's' ? numeros(v).map(n => `demos/${n}/demo.json`) : [])),
  }),
}

const deOrden = (o: Orden): Pedido =>
  ORDENES[o.cmd]?.(
    o.args.flatMap(x => (esOpcion(x) ? [[x.opt, x.v.map(llano)] as const] : [])),
    o,
  ) ?? {}

/** What these records and statements of a stage ask for in vain, a line for each place that does. */
export function faltas(
  p: Paquete,
  st: IdEscenario,
  actores: readonly Actor[],
  ordenes: readonly Orden[],
): string[] {
  const qtn = SONIDOS[st]?.qtn
  const banco = { ...RESIDENTES, ...new Map(Object.entries(DE_ESCENARIO)).get(qtn ?? '') }
  const mirar = (o: object, { tipo, efectos = [], archivos = [] }: Pedido): string[] => {
    const mudos = new Set(efectos.filter(n => n && !(n in banco)))
    return [
      ...(tipo === undefined || CLASES.has(tipo)
        ? []
        : [`the engine knows no actors of the kind ${tipo}${parecido(tipo, CLASES)}`]),
      ...archivos.filter(a => !p.leer(a)).map(a => `the pack has no ${a}${parecido(a, p.rutas)}`),
      ...(mudos.size ? [`${st} has no effect ${[...mudos].sort().join(', ')}`] : []),
    ].map(que => `${lugarDe(o) ?? st}: ${que}`)
  }
  return [...actores.flatMap(a => mirar(a, deActor(a))), ...ordenes.flatMap(o => mirar(o, deOrden(o)))]
}

export function revisar(p: Paquete): void {
  const todas = (Object.keys(ESCENARIOS) as IdEscenario[]).flatMap(st =>
    faltas(p, st, escenario(st).nivel.actores, libretoDe(st).ordenes),
  )
  if (todas.length) throw new Faltas(new Set(todas))
}

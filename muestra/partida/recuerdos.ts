// What every stage remembers without its story saying so: things that were taken stay away, things that were
// broken stay broken. And whoever gets further than ever before can carry more.
import { MSG } from '../../visor/actores_extra/constantes'
import { hex4, strcode } from '../../visor/comun/hash'
import type { Actor } from '../../visor/comun/tipos_nivel'
import { MAXIMOS } from '../../visor/inventario/datos'
import { LV } from '../../visor/partida'
import type { Argumento, Bloque, DocumentoGuion, Item } from '../../visor/vocast_zsl'
import { variableDe } from '../guion/banderas'

/** Bytes of the scripts' memory, one row of them for each stage; stories' own flags lie behind. */
const MEMORIA = 0x100
const FILA = 32
const FILAS = 8
const BITS = FILA * 8

/** Operators of the script's expressions. */
const OP = { no: 2, mas: 4, menos: 5, por: 6, menor: 11, desde: 14, poner: 20 } as const

type Variable = { var: string }
export const palabraL = (i: number): Variable => ({ var: `$w:L${hex4(i * 2)}` })
export const VARIABLE = {
  area: { var: '$b:G00aa' },
  historia: { var: '$w:G0044' },
  progreso: { var: '$w:G000a' },
} as const

const poner = (v: Variable, ...x: Item[]) => ({ eval: [v, ...x, { op: OP.poner }] })
const si = (condicion: Item[], bloque: Bloque) => ({ cmd: 'if', args: [{ expr: condicion }, { bloque }] })

/** Panes, screens and drums tell the script when they break. A chair can be put up again. */
const ROMPIBLES = ['GLASS', 'MONITOR1', 'DRUMCAN']

/** A place for each thing, found by its name: it keeps it when others come and go. */
function repartir(fila: number) {
  const ocupados = new Set<number>()
  return ({ nombre }: Actor): Variable => {
    // Where nothing can be taken or broken, a stage does without a row.
    if (fila >= FILAS) throw new Error('no more than eight stages remember things')
    if (ocupados.size === BITS) throw new Error('a stage remembers no more than 256 things')
    let bit = nombre % BITS
    while (ocupados.has(bit)) bit = (bit + 1) % BITS
    ocupados.add(bit)
    return variableDe((MEMORIA + fila * FILA) * 8 + bit)
  }
}

/** Puts a stage's memory into its script. `fila`: the stage's number; `nivel`: its story level. */
export function recordar(
  doc: DocumentoGuion,
  actores: readonly Actor[],
  { fila, nivel, area }: { fila: number; nivel: number; area: number },
): DocumentoGuion {
  const lugar = repartir(fila)
  const final: Bloque = []
  const main = doc.main.map((s, n) => {
    const a = actores[n]
    if (!a || !('cmd' in s) || s.cmd !== 'chara') return s
    if (a.tipo === 'ITEM') {
      const tomada = lugar(a)
      const x: Argumento = { opt: 'x', v: [{ bloque: [poner(tomada, 1)] }] }
      return si([0, tomada, { op: OP.no }], [{ ...s, args: [...s.args, x] }])
    }
    const e = a.opts.e?.[0]
    if (ROMPIBLES.includes(a.tipo) && typeof e === 'object' && e && 'proc' in e) {
      const rota = lugar(a)
      const id = hex4(e.proc)
      doc.procs[id] = [poner(rota, 1), ...(doc.procs[id] ?? [])]
      final.push(si([rota], [{ cmd: 'mesg', args: [{ id: a.nombre }, { id: MSG.RETIRA }] }, ...restos(a, n)]))
    }
    return s
  })
  return { ...doc, main: [...main, ...crecer(nivel), poner(VARIABLE.area, area), ...final] }
}

/** What is left of a broken thing: screens stay on their desks. */
function restos(a: Actor, n: number): Bloque {
  if (a.tipo !== 'MONITOR1') return []
  const op = (letra: string, ...v: number[]): Argumento => ({ opt: letra, v })
  const args = [{ id: strcode(a.tipo) }, { id: a.nombre }, op('p', ...a.p), op('d', ...a.d), op('b', 1)]
  const rota = { cmd: 'chara', tipo: a.tipo, k: RESTOS + n, args }
  // While a stage is entered its script makes nothing.
  return [{ cmd: 'delay', args: [op('t', 1), { opt: 'e', v: [{ bloque: [rota] }] }] }]
}
/** Numbers of statements that no level record knows. */
const RESTOS = 5000

/** Maxima of a story level, for whoever gets there for the first time. */
function crecer(nivel: number): Bloque {
  const m = MAXIMOS[nivel]
  if (!m) return []
  const [vida, vidaMax] = [palabraL(LV.Vitality), palabraL(LV.VitalityMax)]
  return [
    si(
      [VARIABLE.historia, nivel, { op: OP.menor }],
      [
        poner(VARIABLE.historia, nivel),
        poner(VARIABLE.progreso, nivel * 10),
        poner(vida, vida, m.vida, { op: OP.mas }, vidaMax, { op: OP.menos }),
        poner(vidaMax, m.vida),
        ...m.armas.map((n, k) => poner(palabraL(LV.WeaponsMax + k), n)),
        poner(palabraL(LV.ItemsMax), ...porDificultad(m.racion)),
        poner(palabraL(LV.ItemsMax + 1), m.medicina),
        poner(palabraL(LV.ItemsMax + 2), m.calvedin),
      ],
    ),
  ]
}

/** A value for easy, normal, hard and extreme, as one expression: each step adds its difference. */
function porDificultad([facil = 0, ...otras]: readonly number[]): Item[] {
  let antes = facil
  return [
    facil,
    ...otras.flatMap((n, i): Item[] => {
      const paso = n - antes
      antes = n
      return [palabraL(LV.GameLevel), i + 1, { op: OP.desde }, paso, { op: OP.por }, { op: OP.mas }]
    }),
  ]
}

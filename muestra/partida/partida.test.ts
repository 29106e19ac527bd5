// The session files are made from the stages' own scripts: both must tell the same about what lies in a stage.
import { beforeAll, expect, test } from 'vitest'
import { MSG } from '../../visor/actores_extra/constantes'
import { strcode } from '../../visor/comun/hash'
import { GuionVivo } from '../../visor/guion_vivo'
import { claveActor, claveItem, Ensayo, leerSesion, leerTablas, Partida } from '../../visor/partida'
import { VarsZSL } from '../../visor/vocast_zsl'
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import { guionDe } from '../guion'
import { sesionDe } from '.'
import { nueva, tablas } from './nueva'

const TODOS = Object.keys(ESCENARIOS) as IdEscenario[]
beforeAll(() => {
  for (const st of TODOS) escenario(st)
})

/**
 * Turns the data into what a reader of the written file would get: keys with undefined values are
 * gone and nothing is shared with the maker.
 */
const enJson = (x: unknown): unknown => JSON.parse(JSON.stringify(x))
const ROMPIBLES = ['GLASS', 'MONITOR1', 'DRUMCAN']

test.each(TODOS)(
  '%s: on the first visit everything lies there; what was taken or broken never again',
  async st => {
    const { nivel } = escenario(st)
    const datos = leerSesion(enJson(sesionDe(st)))
    if (!datos) throw new Error('no session file')
    // Rehearses the pruned script on the given variables and returns a key for each item that lies
    // there. Entering must not lead on to another stage, hence the null.
    const hay = (vars: VarsZSL) => {
      const { items, carga } = new Ensayo(datos, vars, new Partida()).correr()
      expect(carga).toBeNull()
      return items.map(c => claveItem(datos.items.get(c.k)?.b ?? 0, datos.items.get(c.k)?.i ?? 0, c.p))
    }
    expect(hay(new VarsZSL())).toEqual(
      nivel.actores.filter(a => a.tipo === 'ITEM' && !a.evento).map(claveActor),
    )

    const idos = new Set<number>()
    // The full script runs here, not the pruned one. Its callback notes who is told to go; after
    // `add` the size is at least 1, so it answers true to RETIRA and false to other messages.
    const g = new GuionVivo({
      cargarJSON: async () => enJson(guionDe(st)),
      mensaje: (d, v) => v[0] === MSG.RETIRA && idos.add(d).size > 0,
    })
    const entrar = () => g.cargarEscenario(st, { nivel, entrada: 'partida', carga: {} })
    await entrar()
    for (const a of nivel.actores) {
      if (a.tipo === 'ITEM') g.alTomarItem(a)
      const e = a.opts.e?.[0]
      if (ROMPIBLES.includes(a.tipo) && typeof e === 'object' && e && 'proc' in e) g.correrProc(e.proc)
    }
    // Forgets the first visit, so that what follows counts messages of the second entry alone.
    idos.clear()
    await entrar()
    const rotas = nivel.actores.filter(a => ROMPIBLES.includes(a.tipo)).map(a => a.nombre)
    expect([...idos].sort()).toEqual(rotas.sort())
    // The same variables, now with the taken flags set, go through the pruned script: both forms
    // must agree on them.
    expect(hay(g.vars)).toEqual([])
  },
)

test('a new game begins where the first stage says, with what its level allows', () => {
  const { st, niveles } = nueva()
  const vars = new VarsZSL()
  // Level 2 is hard. Counted from very easy as 0 it is difficulty 3, and with no deaths or alerts
  // yet it gives the third name of the first group.
  vars.cargar(niveles['2'])
  leerTablas(enJson(tablas()))
  const orvek = escenario('salina').nivel.actores.find(a => a.tipo === 'ORVEK')
  const p = new Partida()
  p.vars = vars
  expect([st, p.dificultad, p.getL(6)]).toEqual(['salina', 3, (strcode('salina') << 16) >> 16])
  expect(p.entradaDeVars).toEqual({ p: orvek?.p, rot: orvek?.d[1] })
  expect(p.rango.nombre).toBe('MOONLIGHT')
})

/*
 * Runs a small script through a stage entry and checks which lifts `deLaEntrada` answers: the
 * record's own first, then those built from the trace.
 */
import { expect, test } from 'vitest'
import { actor, bloque, chara, cmd, entrar, nivel, opt, proc } from '../guion_vivo/pruebas_guion'
import { deLaEntrada } from './entrada'

const EL = 'TORVANE_EL'

test('the lifts that the entry pass has asked for: of the record, and beside it', async () => {
  const doc = {
    main: [
      chara(1, EL, 10),
      cmd('if', 0, bloque(chara(2, EL, 20))),
      chara(3, EL, 30, opt('h', 120), opt('o', proc(5))),
      chara(4, 'GLASS', 40),
    ],
    nivel: [1, 2],
  }
  const nv = nivel([actor(EL, 10), actor(EL, 20)])
  const g = await entrar(doc, {}, { nivel: nv })
  const hay = deLaEntrada(nv, g, [EL])
  // 20 stands in a block whose condition is 0, and 40 has another type; 30 isn't in the record, so
  // it comes last.
  expect(hay.map(a => a.nombre)).toEqual([10, 30])
  expect(hay[1].opts).toEqual({ h: [120], o: [{ proc: 5 }] })
  // Another stage's requests are no longer of interest.
  await g.cargarEscenario('bombas', { nivel: nv })
  expect(deLaEntrada(nv, g, [EL])).toHaveLength(2)
})

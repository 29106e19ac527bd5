/*
 * Checks that whatever a stage names in vain is reported together with the place that wrote it.
 * The first test gathers what `faltas` says about actors and statements, held against a pack with
 * a single file. The second takes errors thrown while something is being built and looks at how
 * `explicar` words them. Both rest on stack traces, so where the calls stand in this file is part
 * of what is tested.
 */
import { expect, test } from 'vitest'
import { Libreto } from '../guion/libreto'
import { Escenario } from '../mundo/escenario'
import { Paquete } from '../paquete'
import { faltas } from '.'
import { explicar } from './lugar'

const negro = [0, 0, 0] as const
const cielo = { luna: [0, -1, 0] as const, colorLuna: negro, abierto: negro, cerrado: negro }
/**
 * A new stage for each use, so that no actors carry over from one case to another.
 */
const nuevo = () => new Escenario('salina', { cielo, fondo: [0, 0, 0], ambiente: [0, 0, 0] })

test('what a stage asks for in vain is told with the line that does', () => {
  const e = nuevo()
  const p = new Paquete()
  // Empty, as only the path matters; it is also the word that `parecido` should offer for balisa.
  p.escribir('actores/baliza.glb', '')
  e.actor('PATOLAMP', 'A', [0, 0, 0], { modelo: 'actores/baliza.glb' })
  e.actor('PATOLAMP', 'B', [0, 0, 0], { modelo: 'actores/balisa.glb' })
  // 169 and 168 exist and must bring no complaint; the other two are given out of order and told
  // sorted.
  e.actor('ASIOTOKUN', 'C', [0, 0, 0], { opts: { f: [169, 168, 173, 172] } })
  // Its frames are no effects.
  e.actor('MOTIONSE', 'D', [0, 0, 0], { opts: { s: [250, 1, 251, 252] } })
  e.actor('CERROJO', 'F', [0, 0, 0], { opts: { n: [5], s: [253] } })
  // As data from elsewhere could bring it; here the compiler would say so.
  const ajena = { ...e.actor('CHAIR', 'E', [0, 0, 0]), tipo: 'CHAIRS' }
  const l = new Libreto('salina', nuevo().construir())
  // Has to be found although it stands inside a condition.
  l.si(0, () => l.sonar(99))
  l.orden('sound', { opt: 'v', v: [7] })

  // Swaps the last actor, CHAIR, for its altered copy, which still remembers the line because a
  // spread copies symbol keys, too.
  const lineas = faltas(p, 'salina', [...e.actores.slice(0, -1), ajena], l.ordenes)
  const dichas = lineas.map(x => /^muestra\/revisar\/revisar\.test\.ts:(\d+): (.*)/.exec(x) ?? [x])
  expect(dichas.map(d => d[2])).toEqual([
    'the pack has no actores/balisa.glb; is it actores/baliza.glb?',
    'salina has no effect 172, 173',
    'salina has no effect 252',
    'salina has no effect 253',
    'the engine knows no actors of the kind CHAIRS; is it CHAIR?',
    'salina has no effect 99',
    'the pack has no vocast/vox/7.json',
  ])
  // Compares the distance, not the numbers, so lines may be added above; but the actors B and C
  // must stay on neighbouring lines.
  const [balisa, pasos] = dichas.map(d => Number(d[1]))
  expect(pasos - balisa).toBe(1)
})

test.each<[string, () => void]>([
  ['salina: nobody called "NADIE"', () => new Libreto('salina', nuevo().construir()).abrir('NADIE')],
  // The compiler would have said so, but nobody has asked it.
  [
    'no material is called "ladrilo"; is it ladrillo?',
    () => nuevo().solido(0, 1, 0, 1, 0, 1, JSON.parse('"ladrilo"')),
  ],
])('a word that can’t be built tells who said it: %s', (dice, decir) => {
  // Without this, a `decir` that throws nothing would pass, as the checks below would not run. It
  // is called twice, so each case builds its own things.
  expect(decir).toThrow()
  try {
    decir()
  } catch (e) {
    const [primera, ...camino] = explicar(e).split('\n')
    // The pattern allows no second dot, so this file can't be the first place named; it has to
    // turn up in the way there.
    expect(primera).toMatch(/^muestra\/[a-z/]+\.ts:\d+: /)
    expect(primera.replace(/^\S+ /, '')).toBe(dice)
    expect(camino.some(l => l.includes('revisar.test.ts:'))).toBe(true)
  }
})

/*
 * Checks the pad's edges, the walking focus and the help text through the folder's public entry.
 * Pads and page controls are plain objects with just the members that the code reads, so no
 * browser page is needed. The help test changes key and headset settings that the module keeps, so
 * its default texts must be checked before those changes.
 */
import { expect, test } from 'vitest'
import { asignarTecla, type Mando, ponerQuest } from '../controles'
import { FlancosMando, NavMando, textoAyuda } from '.'

/**
 * Sixteen buttons, of which the given indices are held. The empty `axes` makes every stick
 * direction read as 0.
 */
const pad = (...apretados: number[]) =>
  ({
    axes: [],
    buttons: Array.from({ length: 16 }, (_, i) => ({ pressed: apretados.includes(i) })),
  }) as never as Mando

// Repeats come when the count is above 12 and the excess divides by 4: 16, 20 and 24. Button 1 has
// no axis, so it reports only its first read.
test('a held direction repeats, a held button does not; a read without a pad starts anew', () => {
  const f = new FlancosMando()
  const veces: Record<string, number[]> = {}
  for (let n = 1; n <= 24; n++) for (const e of f.leer(pad(12, 1))) (veces[e] ??= []).push(n)
  expect(veces).toEqual({ arriba: [1, 16, 20, 24], ok: [1] })
  f.leer(null)
  expect(f.leer(pad(1))).toEqual(['ok'])
  // Axis 0 at 0.6 passes 0.55 to the right; axis 1 at −0.6 times its sign −1 passes it upwards.
  // The result follows the order of the sources, not of the axes.
  expect(f.leer({ ...pad(), axes: [0.6, -0.6] })).toEqual(['arriba', 'der'])
})

test('buttons are read where the player put them', () => {
  const f = new FlancosMando()
  expect(f.leer(pad(10), b => (b === 1 ? 10 : b))).toEqual(['ok'])
})

/** As much of a page control as the focus needs. */
const control = (id: string) => {
  const clases = new Set<string>()
  return {
    ...{ id, visible: true, clases },
    classList: { add: (c: string) => clases.add(c), remove: (c: string) => clases.delete(c) },
    matches: () => false,
    // A method, not an arrow function, so `this.visible` is read anew and the test can hide a
    // control later.
    checkVisibility() {
      return this.visible
    },
    focus() {},
    scrollIntoView() {},
    click() {},
  }
}

// The empty row is dropped, leaving three. Going up from row 0 gives (0 + 3 − 1) % 3 = 2, which is
// d; its single column pulls the column to 0, so the way back ends on a, not b.
test('the focus wraps between rows, stops at their ends and finds its place after a change', () => {
  const [a, b, c, d] = ['a', 'b', 'c', 'd'].map(control) as [
    ReturnType<typeof control>,
    ReturnType<typeof control>,
    ReturnType<typeof control>,
    ReturnType<typeof control>,
  ]
  const nav = new NavMando(() => [[a, b], [], [c], [d]] as never)
  nav.ubicar()
  const camino = (['der', 'der', 'arriba', 'arriba', 'arriba', 'izq', 'izq'] as const).map(x => {
    nav.mover(x)
    return nav.el?.id
  })
  expect(camino).toEqual(['b', 'b', 'd', 'c', 'a', 'a', 'a'])
  nav.mover('abajo')
  // With c hidden, the focus first settles on d, now at row 1, and then moves up to a. Painting d
  // is what takes the mark off c.
  c.visible = false
  nav.mover('arriba')
  expect([nav.el?.id, [...a.clases], [...c.clases]]).toEqual(['a', ['foco-mando'], []])
})

test('the help names the keys and buttons of now', () => {
  const lineas = textoAyuda({ tactil: false }).split('\n')
  expect(lineas[0]).toBe(
    'Clic = capturar mouse / DISPARAR (también J) · R = recargar · Z/X = ítems/armas (mantener) · ' +
      '1/2 = sacar/poner · W A S D + mouse · Shift izq./Shift der. = caminar despacio · Espacio = saltar · ' +
      'O = modo Cámara',
  )
  expect(lineas).toHaveLength(3)
  asignarTecla('cuadrado', 'Semicolon')
  ponerQuest('giro', 'saltos')
  const otra = textoAyuda({ tactil: false, escenarios: true })
  expect(otra).toContain('(también Ñ)')
  expect(otra).toContain(
    'girar 30° · Clic palanca izq. = menú del casco · Gatillo der. = disparar / poner personaje',
  )
  expect(textoAyuda({ tactil: true }).split('\n')).toHaveLength(2)
})

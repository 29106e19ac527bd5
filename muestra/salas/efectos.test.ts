/*
 * Checks two things the rooms compute for the viewer: the network of edges along which sparks run,
 * and the briefing windows with their Spanish text. The first is measured on a small hand-made
 * world whose edge lengths are known. The second goes through the pack: a window is made, the
 * translations are written, and the file is read back.
 */
import { expect, test } from 'vitest'
import { Bloques } from '../mundo/bloques'
import { MATERIALES } from '../mundo/materiales'
import { Paquete } from '../paquete'
import { chispasDe } from './chispas'
import { ventana, ventanasSalas } from './ventanas'

test('sparks find the edges of a room and of its crates, and every way leads both ways', () => {
  const b = new Bloques()
  b.llenar([-1, 7, -1, 4, -1, 7], MATERIALES.madera)
  // Hollowing out the filled block leaves a shell one metre thick, so the room's borders are real
  // edges between solid and air.
  b.vaciar([0, 6, 0, 3, 0, 6])
  // Two crates side by side are one box: the seam between them is none.
  b.llenar([2, 3, 0, 1, 2, 3], MATERIALES.madera)
  b.llenar([3, 4, 0, 1, 2, 3], MATERIALES.madera)
  b.cerrar()
  const [{ v, ady }] = chispasDe(b, [0, 6, 0, 3, 0, 6]).piezas
  const largo = (i: number, k: number) => Math.hypot(...[0, 1, 2].map(e => v[i]![e]! - v[k]![e]!))
  let total = 0
  ady.forEach((vecinas, i) => {
    for (const k of vecinas) {
      expect(ady[k]).toContain(i)
      expect(largo(i, k)).toBeLessThanOrEqual(1500)
      // Each stretch is listed at both its ends, so half its length is added each time. The sum
      // must be 60 m for the room and 16 m for the crates; a seam would add to it.
      total += largo(i, k) / 2
    }
  })
  // Edges of 6 × 3 × 6 m, and of 2 × 1 × 1 m.
  expect(total).toBe(1000 * (4 * (6 + 3 + 6) + 4 * (2 + 1 + 1)))
  expect(v.some(([x, y, z]) => x === 3000 && y === 1000 && z === 2500)).toBe(false)
})

test('a briefing is found in Spanish by its English words', () => {
  const p = new Paquete()
  const en = ['Reach the chalk mark unseen.', 'Salt crunches: crouch on it.']
  const es = ['Llega a la marca sin que te vean.', 'La sal cruje: agáchate.']
  const { lineas, cuadro_consola } = ventana(p, ['ROOM 1', 'QUIET FEET'], { en, es })
  expect([lineas.slice(3), cuadro_consola]).toEqual([en, { ancho: 256, alto: 108 }])
  ventanasSalas(p)
  // The key is the English text below the title, its lines joined by a line break; changing a word
  // there loses the translation.
  const { ventanas } = JSON.parse(new TextDecoder().decode(p.leer('vr/disco/idiomas/es.json')))
  expect(ventanas[lineas.slice(3).join('\n')].tj).toHaveLength(2)
})

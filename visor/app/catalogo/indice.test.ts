/*
 * Feeds the index reader a list with broken and odd entries, then checks which models survive,
 * under what names, and that input of the wrong shape ends as an empty list.
 */
import { expect, test } from 'vitest'
import { esPersonaje, leerModelos, nombreArchivo } from './indice'

test('an index of any form gives safe models with a name in both languages', () => {
  const { modelos, sala } = leerModelos({
    sala: '../../otro.glb',
    modelos: [
      null,
      { nombre: 'nobody' },
      { archivo: '/etc/x.glb', nombre: 'out' },
      { archivo: 'a/uno.glb' },
      { archivo: 'a/dos.glb', nombre: { es: 'Dos' }, categoria: 7, anims: 3 },
      {
        archivo: 'a/tres.glb',
        nombre: { en: 'Three', es: 'Tres' },
        categoria: 'Gente',
        anims: 'gente',
        movimientos: { 'anim 4': 'Camina', 'anim 0': 5, constructor: { en: 'Sits' } },
      },
    ],
  })
  expect(sala).toBeUndefined()
  // Null, the entry without a path and the absolute path are gone; `anims: 3` is no string, so
  // 'dos' is no character.
  expect(modelos.map(m => [nombreArchivo(m.archivo), m.nombre, esPersonaje(m)])).toEqual([
    ['uno', { en: 'uno', es: 'uno' }, false],
    ['dos', { en: 'Dos', es: 'Dos' }, false],
    ['tres', { en: 'Three', es: 'Tres' }, true],
  ])
  // The 5 is dropped, while 'constructor' counts as an ordinary key.
  expect([...(modelos[2]?.movimientos ?? [])]).toEqual([
    ['anim 4', { en: 'Camina', es: 'Camina' }],
    ['constructor', { en: 'Sits', es: 'Sits' }],
  ])
  for (const roto of [null, [], 'x', { modelos: 4 }]) expect(leerModelos(roto)).toEqual({ modelos: [] })
})

/*
 * Feeds the readers of outside data with wrong types, ranges and forms, and checks that they
 * answer with a default or undefined.
 */
import { expect, test } from 'vitest'
import { entero, mapaDe, nombreSeguro, numero, numeroProc, numeros, rutaSegura } from './leer'

test('a number that is none, or out of its range, is the default', () => {
  for (const v of ['7', null, Number.NaN, Infinity, 1e300, -1, 11]) expect(numero(v, 5, 0, 10)).toBe(5)
  // Both ends of the range count as inside; 2.5 is a number but no whole one.
  expect([numero(0, 5, 0, 10), numero(10, 5, 0, 10), entero(2.5, 5), entero(2, 5)]).toEqual([0, 10, 5, 2])
  expect(numeros([1, '2', Infinity, 3])).toEqual([1, 3])
  // Text is read as hexadecimal, so '1f' gives 31.
  expect([7, '1f', '', 'x1', 2.5, -1, null].map(numeroProc)).toEqual([7, 31, ...Array(5).fill(undefined)])
})

test.each([
  ['niveles/salina/a.glb', true],
  ['personajes/peón 2.glb', true],
  ...['', '/a', 'a//b', '../a', 'a/../b', './a', 'a/..', 'a\\b', 'http:a', 'a?b', 'a#b', '%2e%2e/a', 7].map(
    (r): [unknown, boolean] => [r, false],
  ),
])('the path %j: %s', (ruta, vale) => {
  expect(rutaSegura(ruta)).toBe(vale ? ruta : undefined)
})

test('names from outside meet no member that every object has', () => {
  // `JSON.parse` makes `__proto__` an ordinary key, where an object literal would set the
  // prototype; hence the text.
  const m = mapaDe(JSON.parse('{ "__proto__": 1, "a": 2 }'), v => numero(v))
  expect([m.get('__proto__'), m.get('constructor'), m.get('a')]).toEqual([1, undefined, 2])
  expect(['salina', 'a/b', '..', ''].map(nombreSeguro)).toEqual(['salina', undefined, undefined, undefined])
})

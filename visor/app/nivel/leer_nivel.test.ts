/*
 * Feeds damaged stage and collision data to leerNivel and leerZqc and checks what survives. Input
 * is written as plain objects and passed through json(), so a number too big for JSON can take
 * part. Where the log matters, console.warn is replaced first and its recorded calls are read as
 * one string afterwards.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { leerNivel, leerZqc } from './leer_nivel'

/** As the pack brings it: JSON reads 1e999 as Infinity. */
const json = (v: unknown): unknown => JSON.parse(JSON.stringify(v).replaceAll('"sin fin"', '1e999'))
const oir = () => vi.spyOn(console, 'warn').mockImplementation(() => {})
// Without this the spy of one test would go on holding back warnings in the next.
afterEach(() => vi.restoreAllMocks())

const MAPA = { id: 4, piezas: ['niveles/x/a.glb'], modelos: [7], zqc_json: ['niveles/x/a.json'] }

test.each<[string, object, number[] | null, RegExp]>([
  ['no map', { mapas: [] }, null, /x\/nivel.json: no map/],
  ['a map with nothing in it', { mapas: [{ id: 4, piezas: ['../a.glb'] }] }, null, /no map to show/],
  ['a main map that is missing', { mapas: [MAPA], principal: 9, visibles: [9] }, [4], /main map 9/],
  ['maps on show that are missing', { mapas: [MAPA], principal: 4, visibles: [9] }, [4], /^$/],
])('a level with %s', (_, datos, visibles, dicho) => {
  const aviso = oir()
  expect(leerNivel(json(datos), 'x')?.visibles ?? null).toEqual(visibles)
  // With no calls the string is empty, so /^$/ demands that falling back to the main map stays
  // silent.
  expect(String(aviso.mock.calls)).toMatch(dicho)
})

test('a path that climbs out of the pack is left out, and the other pieces keep their numbers', () => {
  const mapa = { ...MAPA, piezas: ['a.glb', '../b.glb', 'c.glb'], modelos: [1, 2, 3] }
  expect(leerNivel(json({ mapas: [mapa] }), 'x')?.mapas[0]).toMatchObject({
    piezas: ['a.glb', 'c.glb'],
    modelos: [1, 3],
  })
})

test('walls and floors that reach beyond every stage are left out and counted in the log', () => {
  const aviso = oir()
  const piso = (x: unknown) => ({ puntos: [[0, 0, 0], [9, 0, 0], [x, 0, 9], [0, 0, 9]], atr: 1 }) // biome-ignore format: a row
  const z = leerZqc(
    json({
      grupos: [
        {
          pisos: [9, 900_000, 3e9, 'sin fin'].map(piso),
          paredes: [{ a: [0, 0, 0], b: [5, 0, 'sin fin'] }],
          // A box may say "everywhere".
          triggers: [{ tipo: 'trap', nombre: 'z', caja: [[-2e9, 0, 0], [2e9, 1, 1]] }], // biome-ignore format: a row
        },
      ],
    }),
    'a.json',
  )
  expect([z?.grupos[0].pisos.length, z?.grupos[0].paredes.length]).toEqual([1, 0])
  expect(z?.grupos[0].triggers[0].caja[1][0]).toBeGreaterThan(500_000)
  // Three floors (900,000, 3e9 and the endless one) and one wall make the 4; the wide trap box
  // isn't among them.
  expect(String(aviso.mock.calls)).toContain('a.json: 4 walls')
})

test('when a zone is damaged the others still know their neighbours', () => {
  const zona = (x: unknown, ...vecinas: unknown[]) => ({
    p: [x, 0, 0],
    w: 1,
    h: 1,
    vecinas,
    dist: [10, 20, 30],
  })
  const z = leerZqc(
    json({ grupos: [], zonas: [zona(0, 1, 2, 77), zona('sin fin', 0, 2), zona(2, 1.5, 1, 0)] }),
    'a.json',
  )
  // Zone 1 is lost, so old zone 2 becomes 1. The first zone keeps that neighbour with its second
  // distance, 20; the last keeps zone 0 with 30, since 1.5 and 1 lead nowhere.
  expect(z?.zonas.map(({ vecinas, dist }) => [vecinas, dist])).toEqual([
    [[1], [20]],
    [[0], [30]],
  ])
})

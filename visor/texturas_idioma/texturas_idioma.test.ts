/*
 * Runs the lookup of translated pictures, caption shifts and script credits against a small
 * made-up set of index files. `con` stores a pair of languages, imports the module and waits for
 * its `listo`; the tests then ask the module what holds for that pair.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { ponerPagina } from '../comun/pagina_falsa'
import { servirArchivos } from '../comun/paquete_falso'

/**
 * `de` is offered as a language but has no texture index here, so `traer` ends in null and
 * everything stays as it is. Under `es`, the shift for scene 7 is no pair of numbers and the path
 * of `roto` leaves its folder; neither may come through.
 */
const INDICES: Record<string, unknown> = {
  'assets/idiomas/indice.json': {
    idiomas: { es: { texto: true, voz: true }, de: { texto: true, voz: true } },
  },
  'assets/idiomas/es/texturas/indice.json': {
    texturas: {
      '0640': { png: 'tex_0640.png', w: 40, h: 12, desp: { 100: [3, -2], 7: 'x' } },
      // Names a speaker.
      actriz: { png: 'actriz.png', w: 90, h: 12, voz: true },
      roto: { png: '../../x.png' },
    },
    muelle: { usa: { 'a.png|b.png': 1 }, lista: { 1: [{ img: 'c.png', x: 5, y: 6, espera: 2, dur: 3 }] } },
  },
}

class Imagen {
  complete = true
  naturalWidth = 10
  src = ''
}

const elegido = new Map<string, string>()
beforeEach(() => {
  // The module keeps its indexes and pictures in module-level maps, so each test needs a new copy.
  vi.resetModules()
  elegido.clear()
  ponerPagina()
  vi.stubGlobal('localStorage', almacenFalso(elegido))
  vi.stubGlobal('Image', Imagen)
  vi.stubGlobal('fetch', servirArchivos(INDICES))
})
afterEach(() => vi.unstubAllGlobals())

async function con(texto: string, voz: string) {
  // Must come before the import, which already starts reading the chosen languages.
  elegido.set('hw_idioma_texto', texto).set('hw_idioma_voz', voz)
  const m = await import('.')
  await m.listo
  return m
}

test.each([
  ['es', 'en', [40, null], [3, -2]],
  ['en', 'es', [null, 90], null],
  ['es', 'es', [40, 90], [3, -2]],
  ['de', 'de', [null, null], null],
])('text in %s, voices in %s: each picture follows its own language', async (texto, voz, anchos, mueve) => {
  const m = await con(texto, voz)
  // `buscar` gets `0640` and `actriz`: the prefix goes, and the ending in either case.
  expect([m.reemplazo('tex_0640')?.w ?? null, m.reemplazo('actriz.PCX')?.w ?? null]).toEqual(anchos)
  expect(m.desplazamiento('demos/100/tex_0640.png')).toEqual(mueve)
  expect([m.desplazamiento('demos/7/tex_0640.png'), m.reemplazo('roto'), m.reemplazo(null)]).toEqual([
    null,
    null,
    null,
  ])
})

test('credits of a script come in the language that is heard, and are marked as chosen', async () => {
  const ab = [
    { img: 'a.png', x: 0, y: 0 },
    { img: 'b.png', x: 0, y: 9 },
  ]
  const es = await con('en', 'es')
  // The names joined as `a.png|b.png` lead to list 1; `a.png` alone leads to none and keeps its
  // own line.
  expect(es.telopsGuion(ab)).toEqual([{ img: 'c.png', x: 5, y: 6, espera: 2, dur: 3, sinIdioma: true }])
  expect(es.telopsGuion([ab[0]])).toEqual([{ ...ab[0], sinIdioma: true }])
})

test('a change of language holds once its index is there', async () => {
  const m = await con('en', 'en')
  expect(m.reemplazo('0640')).toBeNull()
  const { idioma } = await import('../idioma')
  idioma.poner('texto', 'es')
  // Read through `m` after the change, `listo` is the new promise; a copy taken earlier would be
  // the old one.
  await m.listo
  expect(m.reemplazo('0640')).toMatchObject({ url: 'assets/idiomas/es/texturas/tex_0640.png', listo: true })
})

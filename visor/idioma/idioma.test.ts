/*
 * Checks the choice of languages and the search for recordings against a small fake pack. Before
 * each test the storage, `fetch` and the page are replaced, and the two records behind them,
 * stored keys and requested files, start empty. Each test builds its own `Idioma`, whose
 * constructor reads the storage at once, so saved choices must be put there first.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { ponerPagina } from '../comun/pagina_falsa'
import { servirArchivos } from '../comun/paquete_falso'
import { alCambiarIdioma, Idioma } from '.'

const ARCHIVOS: Record<string, unknown> = {
  'assets/idiomas/indice.json': {
    idiomas: {
      es: { texto: true, voz: true },
      de: { nombre: 'Deutsch', texto: false, voz: true },
      '../x': { texto: true, voz: true },
    },
  },
  'assets/idiomas/es/vox/mapa.json': { 10: 70, 11: 70, 12: 'x' },
  'assets/idiomas/de/vox/mapa.json': { 10: 90 },
}
let guardado: Map<string, string>
let pedidos: string[]

beforeEach(() => {
  guardado = new Map()
  pedidos = []
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  vi.stubGlobal('fetch', servirArchivos(ARCHIVOS, pedidos))
  ponerPagina()
})
afterEach(() => vi.unstubAllGlobals())

test('the choice counts once the pack has its data, and stays chosen without', async () => {
  guardado.set('hw_idioma_texto', 'de').set('hw_idioma_voz', 'es')
  const i = new Idioma()
  expect([i.texto, i.voz]).toEqual(['en', 'en'])
  // Both calls share one pending read, hence the single request expected below.
  await Promise.all([i.iniciar(), i.iniciar()])
  // German has voices but no texts here, so the texts fall back to English while `elegido` keeps
  // 'de'.
  expect([i.texto, i.voz, i.elegido.texto]).toEqual(['en', 'es', 'de'])
  expect([i.opciones('texto'), i.opciones('voz')]).toEqual([
    ['en', 'es'],
    ['en', 'es', 'de'],
  ])
  expect(['en', 'es', 'de', 'fr'].map(k => i.nombre(k))).toEqual(['ENGLISH', 'CASTELLANO', 'Deutsch', 'FR'])
  expect(pedidos).toHaveLength(1)
})

test('turning goes round, is stored and told', async () => {
  const i = new Idioma()
  const oido: string[] = []
  const callar = alCambiarIdioma(p => oido.push(`${p} ${i.elegido[p]}`))
  // Until the index is read English is the only option, so turning lands on it again, yet still
  // stores and tells: the first 'voz en'.
  expect(i.rotar('voz')).toBe('en')
  await i.iniciar()
  // The voices are en, es, de: −1 from index 0 wraps to 'de', and +1 from index 2 gives 3 % 3 = 0,
  // 'en' again.
  expect([i.rotar('voz', -1), i.rotar('voz'), i.rotar('texto')]).toEqual(['de', 'en', 'es'])
  callar()
  i.poner('texto', 'en')
  expect(oido).toEqual(['voz en', 'voz de', 'voz en', 'texto es'])
  expect([...guardado]).toEqual([
    ['hw_idioma_voz', 'en'],
    ['hw_idioma_texto', 'en'],
  ])
})

// Numbers cross languages through English: Spanish 70 goes back to 10, the first of the two that
// share it, and German has 90 for 10. Nothing maps to Spanish 71, so only its own recording
// remains.
test.each([
  ['English', 10, 'en', 'en', ['vocast/vox/ 10']],
  ['an English voice in Spanish', 10, 'en', 'es', ['idiomas/es/vox/ 70', 'vocast/vox/ 10']],
  ['one that Spanish lacks', 13, 'en', 'es', ['vocast/vox/ 13']],
  ['a Spanish one in Spanish', 70, 'es', 'es', ['idiomas/es/vox/ 70', 'vocast/vox/ 10']],
  ['a Spanish one in English', 70, 'es', 'en', ['vocast/vox/ 10', 'idiomas/es/vox/ 70']],
  ['a Spanish one in German', 70, 'es', 'de', ['idiomas/de/vox/ 90', 'vocast/vox/ 10', 'idiomas/es/vox/ 70']],
  ['one that only Spanish has', 71, 'es', 'de', ['idiomas/es/vox/ 71']],
  ['a language without a map', 10, 'en', 'it', ['vocast/vox/ 10']],
  ['the edition', 500_003, 'es', 'de', ['plenar/vox/ 3']],
  ['past the edition', 700_000, 'en', 'en', ['vocast/vox/ 700000']],
])('where to look for %s', async (_, id, desde, voz, donde) => {
  const lista = await new Idioma().resolverVoz(id, desde, voz)
  expect(lista.map(d => d.join(' '))).toEqual(donde.map(d => `assets/${d}`))
})

test('a broken index leaves English', async () => {
  // The answer is a good one with broken JSON, so it is the parsing that fails; `iniciar` must
  // still resolve.
  vi.stubGlobal('fetch', async () => new Response('{'))
  vi.spyOn(console, 'warn').mockImplementation(() => {})
  const i = await new Idioma().iniciar()
  expect([...i.lista.keys()]).toEqual(['en'])
})

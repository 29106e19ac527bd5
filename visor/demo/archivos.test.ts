/*
 * Feeds the scene loaders from a faked fetch that serves a table of files by URL. The tests go
 * from the frame file through the time map and the header to the languages, and look at what comes
 * out as well as at the messages of what fails. Fetch is put back after each test, but the
 * language choice is shared module state, which the last test sets and restores itself.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { type Archivos, servirArchivos } from '../comun/paquete_falso'
import { idioma } from '../idioma'
import { aplicarIdioma, leerInfo, traerInfo } from './cabecera'
import { bajarCuadros } from './cuadros'
import { cabecera, codificar } from './maqueta'
import { mapearTiempo } from './tiempo'

afterEach(() => vi.unstubAllGlobals())

const servir = (archivos: Archivos) => {
  const pedidos: string[] = []
  vi.stubGlobal('fetch', servirArchivos(archivos, pedidos))
  return pedidos
}

test('frames come back exactly, packed or not, also where a difference ran over', async () => {
  // The first column steps from 32767 to -32768, a difference of -65535 that 16 bits can't hold,
  // and then back again.
  const cuadros = [
    [32767, -5, 0],
    [-32768, 32767, 1],
    [32767, -32768, 2],
  ]
  // Two bytes more than the frames need: the surplus is ignored.
  const largo = new Uint8Array([...codificar(cuadros, false), 9, 9])
  servir({ gz: codificar(cuadros), crudo: codificar(cuadros, false), largo })
  for (const url of ['gz', 'crudo', 'largo'])
    expect([...(await bajarCuadros(url, 3, 3))]).toEqual(cuadros.flat())
})

test('a frame file that is missing, short or cut off says so', async () => {
  const cuadros = [
    [1, 2],
    [3, 4],
  ]
  // Two frames of two 16-bit values make 8 bytes, and one is missing here. The packed file is cut
  // at 14 bytes; how many come out of it isn't pinned down, hence the pattern below.
  servir({ corto: codificar(cuadros, false).slice(0, 7), roto: codificar(cuadros).slice(0, 14) })
  await expect(bajarCuadros('nada', 2, 2)).rejects.toThrow('cuadros.bin 404')
  await expect(bajarCuadros('corto', 2, 2)).rejects.toThrow('cuadros.bin trae 7 bytes, esperaba 8')
  await expect(bajarCuadros('roto', 2, 2)).rejects.toThrow(/cuadros.bin trae \d bytes, esperaba 8/)
})

// Progress is told after 401 frames when more follow, and at the end: 402 frames give 401/402 and
// then 1, while 401 give a single 1. One frame alone reports nothing.
test.each([
  [1, []],
  [401, [1]],
  [402, [401 / 402, 1]],
])('%i frames leave the page its turns', async (n, avances) => {
  servir({ x: codificar(Array.from({ length: n }, (_, i) => [i])) })
  const oidos: number[] = []
  const v = await bajarCuadros('x', n, 1, f => oidos.push(f))
  expect(oidos).toEqual(avances)
  expect(v[n - 1]).toBe(n - 1)
})

// Inside the map 5 of 10 seconds fall on 6 of 12. Outside it time runs on at its own pace: 11 lies
// one second past the end, so 12 + 1 = 13. Backwards, 6 gives 5 again.
test.each([
  [5, false, 6],
  [-1, false, -1],
  [0, false, 0],
  [11, false, 13],
  [6, true, 5],
])('second %d, back %s: %d', (s, inversa, sale) => {
  const mapa = [
    [0, 0],
    [10, 12],
  ] as const
  expect(mapearTiempo(mapa, s, inversa)).toBeCloseTo(sale)
  expect(mapearTiempo(null, s, inversa)).toBe(s)
})

test('an old header, a missing one and one without frames fail by name', async () => {
  servir({ 'assets/demos/4/demo.json': cabecera(3, { version: 1 }) })
  await expect(traerInfo('assets/', 4)).rejects.toThrow('demo 4: demo.json viejo (versión 1)')
  await expect(traerInfo('assets/', 5)).rejects.toThrow('demo 5: demo.json 404')
  // A count of 1e9 is beyond MAX_CUADROS and is treated like a missing one.
  expect(() => leerInfo(cabecera(1e9), 6)).toThrow('demo 6')
})

test('what is broken inside a header is left out', () => {
  // The end frame is cut to the scene's 3, the text in a number field is dropped and the 1 becomes
  // true.
  const efecto = { tipo: 3, id: 1, c0: 1, c1: 1e8, d: { cuadros: 'x', blanco: 1 }, p: [] }
  const fuera = { glb: 'b.glb', nombre: 'b', tipo: 2, visible_cuadros: 3, offset: 17, huesos: 9 }
  const i = leerInfo(
    cabecera(3, { efectos: [efecto, null], modelos: [fuera], mapas: [{ glb: '../../x.glb' }] }),
    1,
  )
  expect(i.efectos).toMatchObject([{ c1: 3, d: { blanco: true } }])
  // Its place in the list stays.
  expect(i.modelos).toMatchObject([{ glb: null, tipo: 2 }])
  expect(i.mapas).toEqual([])
})

test('the languages bring their own lines and their own sound', async () => {
  const es = {
    subtitulos: [{ t: 5, d: 5, tj: 'hola', glifos: [] }],
    fuente: 'vocast/letra',
    mapa_tiempo: [
      [0, 0],
      [10, 12],
    ],
    audio: { archivo: '1.m4a' },
  }
  const pedidos = servir({
    'assets/idiomas/indice.json': {
      idiomas: { es: { texto: true, voz: true }, de: { texto: true, voz: false } },
    },
    'assets/idiomas/es/demos/1.json': es,
    'assets/idiomas/de/demos/1.json': {
      subtitulos: [
        { t: 0, d: 1, texto: 'ja' },
        { t: 1, d: 1 },
      ],
    },
  })
  idioma.listo = null
  Object.assign(idioma.elegido, { texto: 'es', voz: 'es' })
  const info = leerInfo(cabecera(3, { subtitulos: [{ t: 0, d: 1, texto: 'hello' }] }), 1)
  expect(await aplicarIdioma('assets/', 1, info)).toEqual({
    carpeta: 'assets/idiomas/es/demos/',
    mapa: es.mapa_tiempo,
  })
  expect(info.audio.archivo).toBe('1.m4a')
  // The line runs from 5 to 10 on the sound's clock, which the map turns into 6 to 12. The font
  // folder gains its closing slash.
  expect(info.subtitulos).toMatchObject([
    [6, 12, '', { tj: 'hola', carpeta: 'assets/idiomas/es/vocast/letra/' }],
  ])
  // Text and voice are both Spanish, so one request serves the two.
  expect(pedidos.filter(u => u.endsWith('/1.json'))).toHaveLength(1)

  // A line without text: none of them is taken. English has no file.
  Object.assign(idioma.elegido, { texto: 'de', voz: 'en' })
  const otra = leerInfo(cabecera(3, { subtitulos: [{ t: 0, d: 1, texto: 'hello' }] }), 1)
  expect(await aplicarIdioma('assets/', 1, otra)).toEqual({ carpeta: 'assets/demos/1/', mapa: null })
  // The German file has one good line, yet the header's own stays rather than a mixture.
  expect(otra.subtitulos).toEqual([[0, 1, 'hello']])
  Object.assign(idioma.elegido, { texto: 'en', voz: 'en' })
})

/*
 * Checks the path from sample blocks to something playable: decoding, the WAV file, then the
 * loading of voices and their addresses. The decoder cases use blocks of constant value, so each
 * expected sample can be worked out by hand. The loading cases run on a table of files behind a
 * stubbed fetch and a bare audio context. The format guess lives in the module and outlasts a
 * test, so the order of calls matters there.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { servirArchivos } from '../comun/paquete_falso'
import { cargarVoz, decodificarADPCM, urlAudio, urlVoz, wavADPCM } from './index'

/** Blocks whose samples are all `nibble` × 4096. */
const bloques = (n: number, nibble: number) =>
  new Array(n).fill([0, 0, ...new Array(14).fill(nibble * 0x11)]).flat()

// The low half of a byte comes first: 0x78 gives 8, then 7.
test('decoding follows the filters and clamps', () => {
  // Shift 0: nibble 8 is the lowest value, 7 the highest.
  expect([
    ...decodificarADPCM(Uint8Array.from([0, 0, 0x78, ...new Array(13).fill(0)]))[0]!.slice(0, 3),
  ]).toEqual([-32768, 28672, 0])
  // Filter 1 keeps 60/64 of the sample before.
  const [x] = decodificarADPCM(Uint8Array.from([0x10, 0, 0x07, ...new Array(13).fill(0)]))
  expect([...x!.slice(0, 3)]).toEqual([28672, 26880, 25200])
  // Filter 2 adds earlier output to the highest nibble, so the sum passes 16 bits and has to stop
  // at the top instead of wrapping.
  const alto = decodificarADPCM(Uint8Array.from([0x20, 0, ...new Array(14).fill(0x77)]))[0]!
  expect(Math.max(...alto)).toBe(32767)
})

test('mono data ends with its last whole block', () => {
  // 40 bytes hold two blocks of 16, 28 samples each; the last 8 bytes are dropped.
  expect(decodificarADPCM(new Uint8Array(40))[0]).toHaveLength(56)
})

test.each([
  [
    'whole packets',
    [...bloques(2, 1), ...bloques(2, 2), ...bloques(2, 3), ...bloques(2, 4)],
    [2, 2, 4, 4],
    [1, 1, 3, 3],
  ],
  ['a cut left side', [...bloques(2, 1), ...bloques(1, 2)], [2, 0], [1, 1]],
  ['a cut right side', [...bloques(2, 1), ...bloques(2, 2), ...bloques(1, 3)], [2, 2, 0], [1, 1, 3]],
])('stereo, right channel first: %s', (_, datos, izq, der) => {
  // With 32 bytes a channel, a packet is two blocks of right, then two of left. In the last case
  // 16 bytes follow a whole packet: right gains one block and left is padded to the same length.
  const canales = decodificarADPCM(Uint8Array.from(datos), 2, 32)
  const porBloque = (x: Int16Array) => [...x].filter((_, i) => i % 28 === 14).map(v => v / 4096)
  expect(canales.map(porBloque)).toEqual([izq, der])
})

test('a WAV file has its lengths and interleaves left and right', async () => {
  const datos = Uint8Array.from([...bloques(1, 1), ...bloques(1, 2)])
  const blob = wavADPCM(datos.buffer, { canales: 2, hz: 37800, bloque: 16 })
  const v = new DataView(await blob.arrayBuffer())
  expect(v.byteLength).toBe(44 + 4 * 28)
  expect([v.getUint32(4, true), v.getUint32(24, true), v.getUint32(28, true), v.getUint32(40, true)]).toEqual(
    [36 + 4 * 28, 37800, 37800 * 4, 4 * 28],
  )
  // The first frame is left, 2 × 4096, then right, although right comes first in the source.
  expect([v.getInt16(44, true), v.getInt16(46, true)]).toEqual([8192, 4096])
})

let archivos: Record<string, unknown>
let pedidos: string[]
beforeEach(() => {
  pedidos = []
  // Both variables are read at each request, so a test can fill archivos or empty pedidos after
  // this has run.
  vi.stubGlobal('fetch', (url: string) => servirArchivos(archivos, pedidos)(url))
})
afterEach(() => vi.unstubAllGlobals())

/** Decodes whatever it is given to `largo` samples at 48 kHz. */
const contexto = (largo = 0) => {
  const crear = (canales: number, length: number, sampleRate: number) => ({
    numberOfChannels: canales,
    length,
    sampleRate,
    // A new array each time: written samples are lost, so only lengths and rates can be checked.
    getChannelData: () => new Float32Array(length),
  })
  return {
    sampleRate: 48000,
    createBuffer: crear,
    decodeAudioData: async () => crear(1, largo, 48000),
  } as unknown as BaseAudioContext
}

test('voices: the format is guessed from the last one, and a wrong guess is thrown away', async () => {
  archivos = {
    'v/a.json': { formato: 'adpcm', archivo: 'a.adpcm', canales: 1, hz: 18900 },
    'v/a.adpcm': Uint8Array.from(bloques(2, 1)),
    'v/b.json': { muestras: 44100, hz_m4a: 44100 },
    'v/b.m4a': new Uint8Array(4),
  }
  const a = await cargarVoz('v/', 'a', contexto())
  expect(a).toMatchObject({ offset: 0, buffer: { length: 56, sampleRate: 18900 } })
  pedidos = []
  await cargarVoz('v/', 'a', contexto())
  // The audio is asked for before its description, and a right guess is not fetched again.
  expect(pedidos).toEqual(['v/a.adpcm', 'v/a.json'])
  pedidos = []
  expect(await cargarVoz('v/', 'b', contexto(48000))).toMatchObject({ offset: 0 })
  expect(pedidos).toEqual(['v/b.adpcm', 'v/b.json', 'v/b.m4a'])
  expect(await cargarVoz('v/', 'falta', contexto())).toBeNull()
})

test('a compressed voice that still has its leading samples starts after them', async () => {
  archivos = { 'v/b.json': { muestras: 44100, hz_m4a: 44100 }, 'v/b.m4a': new Uint8Array(4) }
  // 95% of the 1024 leading samples at 48 kHz, 1059, passes the 90% threshold of about 1003; the
  // offset is still the full 1024.
  const extra = Math.ceil((0.95 * 1024 * 48000) / 44100)
  expect((await cargarVoz('v/', 'b', contexto(48000 + extra)))!.offset).toBeCloseTo(1024 / 44100, 6)
})

test('addresses for media elements', async () => {
  archivos = {
    'v/a.json': { formato: 'adpcm', archivo: 'a.adpcm', hz: 18900 },
    'v/a.adpcm': new Uint8Array(32),
  }
  expect(await urlVoz('v/', 'b')).toEqual({ url: 'v/b.m4a', esBlob: false })
  // A description handed in saves the request, but its file name counts only for adpcm.
  expect(await urlVoz('v/', 'b', { archivo: 'otro.m4a' })).toEqual({ url: 'v/b.m4a', esBlob: false })
  const { url, esBlob } = await urlVoz('v/', 'a')
  expect([url.startsWith('blob:'), esBlob]).toEqual([true, true])
  URL.revokeObjectURL(url)
  await expect(urlAudio('v/', { formato: 'adpcm', archivo: 'x.adpcm' })).rejects.toThrow('audio x.adpcm: 404')
  await expect(urlAudio('v/', { archivo: '../../log.php' })).rejects.toThrow('not a file name')
})

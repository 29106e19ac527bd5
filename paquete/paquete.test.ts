import { describe, expect, test } from 'vitest'
import { deArchivo } from './fuente'
import { escribirIndice, Indice, LUGAR } from './indice'
import { comprimir, empaquetar, FICHA, renombrar } from './maqueta'
import { leerTabla } from './tabla'

const leer = (zip: Buffer) => leerTabla(deArchivo(new Blob([new Uint8Array(zip)])))

describe('the directory of a pack', () => {
  const NFD = 'nin\u0303o.txt'
  const archivos = { 'sonido/': '', 'sonido/a.wav': 'a'.repeat(500), [NFD]: 'b' }

  test.each([
    ['compressed', {}, true],
    ['stored', { level: 0 }, false],
    ['with long records', { level: 0, zip64: true }, false],
    ['written as a stream', { dataDescriptor: true }, true],
  ])('%s', async (_, opciones, comprimido) => {
    const { entradas } = await leer(await empaquetar(archivos, opciones))
    expect(entradas.map(e => e.nombre)).toEqual(['paquete.json', 'sonido/a.wav', 'ni\u00f1o.txt'])
    expect(entradas[1]).toMatchObject({ comprimido, bytes: 500 })
  })

  test('the name follows the content', async () => {
    const uno = await leer(await empaquetar({ a: '1' }, { lastModDate: new Date(0) }))
    const otro = await leer(await empaquetar({ a: '2' }, { lastModDate: new Date(0) }))
    expect(uno.id).not.toBe(otro.id)
  })

  const con = (nombre: string) => empaquetar({ XXXX: '' }).then(z => renombrar(z, 'XXXX', nombre))
  test.each<[string, () => Promise<Buffer>, RegExp]>([
    ['a way up', () => con('../x'), /nombre/],
    ['a way from the root', () => con('/etc'), /nombre/],
    ['a drive', () => con('C:/x'), /nombre/],
    ['a backslash', () => con('a\\bc'), /nombre/],
    ['an empty step', () => con('a//b'), /nombre/],
    [
      'a name twice',
      () => empaquetar({ AAAA: '', BBBB: '' }).then(z => renombrar(z, 'AAAA', 'BBBB')),
      /dos veces/,
    ],
    ['a password', () => empaquetar({ a: 'a' }, { password: 'x', zipCrypto: true }), /contraseña/],
    ['all in a folder', () => comprimir({ 'datos/paquete.json': FICHA }), /carpeta/],
    [
      'a later version',
      () => empaquetar({ 'paquete.json': '{"formato":"hw-paquete","version":2}' }),
      /más nuevo/,
    ],
    ['another file', async () => Buffer.from('no es un zip '.repeat(20)), /formato/],
    ['a cut end', async () => (await empaquetar({ a: 'a' })).subarray(0, -40), /formato/],
    [
      'a cut start',
      async () => (await empaquetar({ a: 'a'.repeat(99) }, { level: 0 })).subarray(90),
      /cortado|formato/,
    ],
  ])('%s is refused', async (_, hacer, texto) => {
    await expect(leer(await hacer())).rejects.toMatchObject({
      codigo: 'formato',
      message: expect.stringMatching(texto),
    })
  })
})

test('the index finds each name, and none that only resembles one', () => {
  // UTF-8 and UTF-16 order the last two differently.
  const nombres = ['a', 'a/b', 'ab', 'ñ', '', '\u{ff5e}', '\u{1f511}']
  const indice = new Indice(
    escribirIndice(
      nombres.map((nombre, i) => ({ nombre, lugar: LUGAR.tal, desde: i * 5e9, largo: i, bytes: i })),
    ),
  )
  expect(nombres.map(n => indice.buscar(n)?.desde)).toEqual(nombres.map((_, i) => i * 5e9))
  for (const n of ['b', 'a/', 'abc', 'A', '\u{1f512}']) expect(indice.buscar(n)).toBeNull()
  expect(() => new Indice(escribirIndice([]).slice(0, 10))).toThrow()
})

/*
 * Builds small packs in memory and runs the directory reader, the index, the copy with its proof,
 * and the estimate of time left against them. Most packs come from `empaquetar`, pass through
 * `leer` or `leerTabla`, and are then renamed, cut or altered by a byte to provoke a refusal or a
 * repair. `mango` stands in for a file on the device, and its content carries over from one copy
 * to the next within a test.
 */
import { describe, expect, test } from 'vitest'
import { copiarZip, type Mango, soltarMedios } from './disco'
import { deArchivo } from './fuente'
import { escribirIndice, type Ficha, Indice, LUGAR } from './indice'
import { comprimir, empaquetar, FICHA, renombrar } from './maqueta'
import { Ritmo, textoFalta } from './ritmo'
import { leerTabla } from './tabla'

const leer = (zip: Buffer) => leerTabla(deArchivo(new Blob([new Uint8Array(zip)])))

describe('the directory of a pack', () => {
  // The name is written as n plus a combining tilde and expected back as the single letter ñ. The
  // folder entry `sonido/` must not be listed at all.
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
    // Name, length and date are equal in both packs, so only the content can tell the ids apart.
    const uno = await leer(await empaquetar({ a: '1' }, { lastModDate: new Date(0) }))
    const otro = await leer(await empaquetar({ a: '2' }, { lastModDate: new Date(0) }))
    expect(uno.id).not.toBe(otro.id)
  })

  // `renombrar` writes over the name in place, so each replacement must have four characters like
  // `XXXX`.
  const con = (nombre: string) => empaquetar({ XXXX: '' }).then(z => renombrar(z, 'XXXX', nombre))
  test.each<[string, () => Promise<Buffer>, RegExp]>([
    ['a way up', () => con('../x'), /name/],
    ['a way from the root', () => con('/etc'), /name/],
    ['a drive', () => con('C:/x'), /name/],
    ['a backslash', () => con('a\\bc'), /name/],
    ['an empty step', () => con('a//b'), /name/],
    [
      'a name twice',
      () => empaquetar({ AAAA: '', BBBB: '' }).then(z => renombrar(z, 'AAAA', 'BBBB')),
      /twice/,
    ],
    ['a password', () => empaquetar({ a: 'a' }, { password: 'x', zipCrypto: true }), /password/],
    ['all in a folder', () => comprimir({ 'datos/paquete.json': FICHA }), /folder/],
    [
      'a later version',
      () => empaquetar({ 'paquete.json': '{"formato":"hw-paquete","version":2}' }),
      /newer/,
    ],
    ['a list without end', () => empaquetar({ 'niveles/indice.json': '['.repeat(3e6) }), /too big/],
    ['another file', async () => Buffer.from('no es un zip '.repeat(20)), /formato/],
    ['a cut end', async () => (await empaquetar({ a: 'a' })).subarray(0, -40), /formato/],
    [
      'a cut start',
      async () => (await empaquetar({ a: 'a'.repeat(99) }, { level: 0 })).subarray(90),
      /cut off|formato/,
    ],
  ])('%s is refused', async (_, hacer, texto) => {
    // The code is the same for each refusal; only the message shows that the intended rule refused
    // the pack.
    await expect(leer(await hacer())).rejects.toMatchObject({
      codigo: 'formato',
      message: expect.stringMatching(texto),
    })
  })
})

test('the index finds each name, and none that only resembles one', () => {
  // UTF-8 and UTF-16 order the last two differently.
  const nombres = ['a', 'a/b', 'ab', 'ñ', '', '\u{ff5e}', '\u{1f511}']
  // Sorted as strings, U+1F511 would come before U+FF5E, because its first surrogate is d83d;
  // halving compares UTF-8 bytes and would then miss names. Offsets reach 6 * 5e9, far beyond 32
  // bits.
  const indice = new Indice(
    escribirIndice(
      nombres.map((nombre, i) => ({ nombre, lugar: LUGAR.tal, desde: i * 5e9, largo: i, bytes: i })),
    ),
  )
  expect(nombres.map(n => indice.buscar(n)?.desde)).toEqual(nombres.map((_, i) => i * 5e9))
  for (const n of ['b', 'a/', 'abc', 'A', '\u{1f512}']) expect(indice.buscar(n)).toBeNull()
  // Ten bytes are fewer than the 16 of the header, so the constructor has no mark to read.
  expect(() => new Indice(escribirIndice([]).slice(0, 10))).toThrow()
})

/** A file on the device, in memory. As in older browsers, all but its bytes come late. */
function mango(datos: Uint8Array = new Uint8Array()): Mango & { datos: Uint8Array } {
  // Cuts or lengthens; what is added stays zero.
  const cortar = (d: Uint8Array, n: number) => {
    const otro = new Uint8Array(n)
    otro.set(d.subarray(0, n))
    return otro
  }
  // Growing or truncating replaces `datos`, so read it from the object each time instead of
  // keeping the array.
  return {
    datos,
    read(a, { at }) {
      const d = this.datos.subarray(at, at + a.length)
      a.set(d)
      return d.length
    },
    write(a, { at }) {
      if (at + a.length > this.datos.length) this.datos = cortar(this.datos, at + a.length)
      this.datos.set(a, at)
      return a.length
    },
    async truncate(n) {
      this.datos = cortar(this.datos, n)
    },
    async getSize() {
      return this.datos.length
    },
    async flush() {},
    async close() {},
  }
}

const iguales = (a: Uint8Array, b: Uint8Array) => Buffer.compare(a, b) === 0

describe('what lies on the device is proved', () => {
  const BLOQUE = 8 << 20
  const voz = Uint8Array.from({ length: 3e5 }, (_, i) => (i * i) >> 7)
  const archivos = { 'a.bin': voz, 'b.wav': voz.slice(1), 'c.txt': 'hola' }

  // `op` goes to the zip writer; `mas` adds files behind the usual three.
  async function preparar(op = {}, mas = {}) {
    const zip = new Uint8Array(await empaquetar({ ...archivos, ...mas }, op))
    const fuente = deArchivo(new Blob([zip]))
    const { entradas } = await leerTabla(fuente)
    return { zip, fuente, entradas }
  }
  /** The same pack with one byte of that entry changed. */
  function dañar(
    { zip, entradas }: Awaited<ReturnType<typeof preparar>>,
    nombre: string,
  ): Uint8Array<ArrayBuffer> {
    const otro = zip.slice()
    const e = entradas.find(x => x.nombre === nombre)!
    // Skips the 30 fixed bytes of the local header and the name, then flips one bit about halfway
    // through the data. The directory keeps the sound checksum.
    otro[e.cabecera + 30 + nombre.length + (e.largo >> 1)]! ^= 1
    return otro
  }

  test.each([
    ['stored', { level: 0 }],
    ['compressed', {}],
  ])('a damaged pack is named by its file, and the sound one mends the copy: %s', async (_, op) => {
    const bueno = await preparar(op)
    const copia = mango()
    const malo = deArchivo(new Blob([dañar(bueno, 'b.wav')]))
    await expect(copiarZip(copia, malo, bueno.entradas, () => {})).rejects.toMatchObject({
      codigo: 'dañado',
      detalle: { archivo: 'b.wav' },
    })
    const leido: number[] = []
    const contada = {
      ...bueno.fuente,
      leer(desde: number, largo: number) {
        leido.push(largo)
        return bueno.fuente.leer(desde, largo)
      },
    }
    // Runs over the same `copia`, which still holds what the failed run wrote.
    await copiarZip(copia, contada, bueno.entradas, () => {})
    expect(iguales(copia.datos, bueno.zip)).toBe(true)
    // Only the damaged file came again.
    expect(leido.reduce((a, b) => a + b, 0)).toBeLessThan(bueno.zip.length * 0.6)
  })

  test('a part that never reached the disk is brought again', async () => {
    const grande = new Uint8Array(BLOQUE * 2 + 9).fill(1)
    const { zip, fuente, entradas } = await preparar({ level: 0 }, { 'z.bin': grande })
    // The length suggests that two blocks are there, but all after the first 8 MB is zero. The
    // small files lie within that first block and `z.bin` runs across its end.
    const copia = mango(zip.slice(0, BLOQUE * 2 + 5))
    copia.datos.fill(0, BLOQUE)
    const vistos: (number | boolean)[] = []
    await copiarZip(copia, fuente, entradas, (hecho, viejos = false) => void vistos.push(viejos || hecho))
    expect(iguales(copia.datos, zip)).toBe(true)
    // Proves the old files, then goes on after the one good block.
    expect(vistos.find(v => v !== true)).toBe(BLOQUE)
  })

  test('compressed media are unpacked, and again where they were damaged', async () => {
    const { fuente, entradas } = await preparar()
    const wav = entradas[2]!
    const zip = mango()
    const inicios = await copiarZip(zip, fuente, entradas, () => {})
    // Made anew for each round, since `soltarMedios` rewrites the record to point into the media
    // file.
    const ficha = (): Ficha => ({
      nombre: 'b.wav',
      lugar: LUGAR.comprimido,
      desde: inicios.get(wav)!,
      largo: wav.largo,
      bytes: wav.bytes,
    })
    // Starts with wrong bytes and nine too many, so the file must be both overwritten and
    // shortened.
    const medios = mango(new Uint8Array(wav.bytes + 9).fill(3))
    for (let i = 0; i < 2; i++) {
      const f = ficha()
      await soltarMedios(zip, medios, new Map([[wav, f]]), () => {})
      expect(iguales(medios.datos, archivos['b.wav'])).toBe(true)
      expect(f).toMatchObject({ lugar: LUGAR.medios, desde: 0, largo: wav.bytes })
      // Spoils one byte, so that the second round finds a file of the right length with wrong
      // content.
      medios.datos[7]! ^= 1
    }
  })
})

test('the time that is left follows the pace of the last seconds', () => {
  const r = new Ritmo()
  const dicho: (string | null)[] = []
  for (let s = 0; s <= 60; s += 5) {
    // 1 MB a second, then four times as fast.
    const hecho = s <= 30 ? s : 30 + (s - 30) * 4
    const falta = r.falta(hecho, 300, s * 1000)
    dicho.push(falta === null ? null : textoFalta(falta))
  }
  // At 5 s, 295 MB at 1 MB a second round to 5 min. At 60 s the oldest sample kept is from 45 s:
  // 60 MB in 15 s leave 150 MB for 37.5 s, rounded up to 40.
  expect([dicho[0], dicho[1], dicho[6], dicho.at(-1)]).toEqual([
    null,
    '5 min left',
    '5 min left',
    '40 s left',
  ])
  // 59 s is past the 55 where seconds end, so it reads as a minute; 4000 s round to 67 min.
  expect([3, 59, 4000].map(textoFalta)).toEqual(['almost done', '1 min left', '1 h 7 min left'])
})

/*
 * Drives a complete chip by its messages and listens to the blocks it renders, with small banks,
 * songs and effects built byte by byte. Every test starts with a fresh chip that holds instrument
 * 1, and with an empty `avisos`, which collects state answers and channel notices alike. Codes and
 * effects wait for the next tick, so a test sends its messages, lets `correr` run some ticks, and
 * then looks at peaks, at the state or at the driver's fields.
 */
import { beforeEach, expect, test } from 'vitest'
import { type AvisoCanal, type EstadoChip, SPU } from './spu'

/**
 * The sample ends with its only block, whereas `PARA_SIEMPRE` repeats that block for as long as
 * the note is held.
 */
const SOLO_UNA_VEZ = 1
const PARA_SIEMPRE = 7

/** A bank with one instrument: a loud tone of blocks with these flags. */
function banco({ ranura = 1, direccion = 0x1000, largo = 16, banderas = PARA_SIEMPRE } = {}): ArrayBuffer {
  // A 16-byte header, one instrument record, a 16-byte header for the samples, and one block of
  // sample data.
  const b = new Uint8Array(32 + 16 + 16)
  const v = new DataView(b.buffer)
  v.setUint32(0, ranura * 16)
  v.setUint32(4, 16)
  // The address in the record is little-endian, unlike the numbers in the two headers.
  v.setUint32(16, direccion, true)
  // From `note` to `decl_vol`. `tone_set` inverts the rates, so 0x7f for the attack arrives as 0,
  // and pan 10 becomes 20, the middle.
  b.set([0, 0, 0, 0x7f, 0x0f, 1, 0, 15, 1, 0x1f, 10, 0], 20)
  v.setUint32(32, direccion)
  v.setUint32(36, largo)
  b.set([0, banderas, ...new Array(14).fill(0x33)], 48)
  return b.buffer
}

/** Instrument 1 at full volume, one long note. */
const TONO = [0, 0, 1, 0xd2, 0, 0, 255, 0xd5, 127, 100, 250, 47, 0, 0, 0, 0xff]

/** A song file whose song `n` plays a program on the tracks `pistas`. */
function cancion(n: number, pistas: number[], programa = TONO): ArrayBuffer {
  // Offsets of the songs, then 13 track offsets of 4 bytes (52), then the program that all chosen
  // tracks share, at 116. `n` has to stay below 16, or its entry would fall into the track
  // offsets.
  const f = new Uint8Array(64 + 52 + programa.length)
  f[4 * n] = 64
  for (const t of pistas) f[64 + 4 * t] = 116
  f.set(programa, 116)
  return f.buffer
}

let avisos: (AvisoCanal | EstadoChip)[]
let chip: SPU
beforeEach(() => {
  avisos = []
  chip = new SPU(m => avisos.push(m))
  chip.mensaje({ tipo: 'banco', buf: banco() })
})

/**
 * Output 0 is stereo and the others mono. 448 frames are one tick, so each `process` call advances
 * the driver once.
 */
const salidas = (n = 9) =>
  Array.from({ length: n }, (_, i) => Array.from({ length: i ? 1 : 2 }, () => new Float32Array(448)))
const pico = (x: Float32Array) => x.reduce((a, v) => Math.max(a, Math.abs(v)), 0)

/** Runs ticks; answers the peak of each output in the last one. */
function correr(ticks: number, n = 9): number[] {
  const s = salidas(n)
  for (let i = 0; i < ticks; i++) chip.process(s)
  return s.map(c => Math.max(...c.map(pico)))
}

/**
 * The answer comes within the call, so it is the last entry. It stays in `avisos`, which matters
 * to a test that compares the whole list.
 */
const estado = (): EstadoChip => {
  chip.mensaje({ tipo: 'estado' })
  return avisos.at(-1) as EstadoChip
}
const codigo = (...c: number[]) => {
  for (const codigo of c) chip.mensaje({ tipo: 'codigo', codigo })
}
const efecto = (id: number, pri: number, mas = {}) => ({
  [id]: { pri, kind: 1, character: 0, pistas: [TONO], ...mas },
})

test('a bank fills its own slots; samples that do not fit are dropped, truncated ones taken', () => {
  expect(estado().instrumentos).toBe(1)
  expect(chip.ram[0x1002]).toBe(0x33)
  // 16 bytes from 0x7fff8 on would pass the end of memory: the instrument is taken, but not even
  // the part of the samples that fits is written.
  chip.mensaje({ tipo: 'banco', buf: banco({ ranura: 64, direccion: 0x7fff8 }) })
  expect(estado().instrumentos).toBe(2)
  expect(chip.ram[0x7fff9]).toBe(0)
  chip.mensaje({ tipo: 'banco', buf: banco({ ranura: 65, direccion: 0x2000, largo: 999 }) })
  expect(chip.ram[0x2002]).toBe(0x33)
  // Cut off in the header, in the record, and in the sample header. The 40 bytes still hold a
  // whole record, but for slot 1, which is filled already.
  for (const n of [0, 5, 20, 40]) chip.mensaje({ tipo: 'banco', buf: banco().slice(0, n) })
  expect(estado().instrumentos).toBe(3)
})

test('a song starts, is not restarted by its own code, and ends by itself', () => {
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0, 12]) })
  codigo(0x01000001)
  correr(3)
  // One bit for each of the 21 tracks, set when it has ended: 0x1fffff without bits 0 and 12.
  expect(estado()).toMatchObject({ status: 3, play: 0x01000001, voces: 2, song_end: '1feffe' })
  codigo(0x01000001)
  // Long enough for the note of 250 steps to run out.
  correr(260)
  expect(estado()).toMatchObject({ status: 2, play: 0, song_end: '1fffff' })
  codigo(0x01000001)
  correr(3)
  expect(estado().status).toBe(3)
})

test('a song without a file returns to idle', () => {
  codigo(0x01000003)
  correr(3)
  expect(estado()).toMatchObject({ status: 2, play: 0 })
})

test('fades: out to the end, straight into the next song, in from silence', () => {
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0]) })
  codigo(0x01000001, 0x01ffff03)
  correr(5)
  const bajo = correr(1)[0]!
  correr(110)
  expect(correr(1)[0]!).toBeGreaterThan(bajo * 5)
  codigo(0x01ffff0a)
  correr(30)
  expect(estado().play).toBe(-1)
  codigo(0x01ffff03)
  correr(25)
  expect(estado()).toMatchObject({ play: 0, status: 2 })

  codigo(0x01000001)
  correr(3)
  // Both codes are sent before a tick, so the song is asked for while the fade has yet to begin.
  codigo(0x01ffff0b, 0x01000001)
  correr(3)
  expect(estado()).toMatchObject({ play: 0x01000001, fade: [0, 0, 0, 0] })
})

test('ducks: a voice and the first person lower the music, the deeper one counts', () => {
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0]) })
  codigo(0x01000001, 0x01ffff20)
  correr(120)
  expect(estado().master[0]).toBe(0x10000 - 0x5000)
  chip.mensaje({ tipo: 'vox', on: true })
  correr(110)
  // The deeper of 0x5000 and 0x6000, not their sum.
  expect(estado().master[0]).toBe(0x10000 - 0x6000)
  chip.mensaje({ tipo: 'vox', on: false })
  codigo(0x01ffff21)
  correr(20)
  expect(estado().master[0]).toBeGreaterThan(0x10000 - 0x6000)
})

test('the evasion thins the song out from the third track on and slows it down', () => {
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0, 1, 2, 3]) })
  codigo(0x01000001)
  correr(2)
  codigo(0x01ffff10)
  correr(100)
  const { master } = estado()
  expect(master.slice(0, 2)).toEqual([0x10000, 0x10000])
  expect(master[2]).toBeLessThan(0x10000)
  // At 100 `sound_sub` takes 100 >> 5 = 3 from each tick's advance.
  expect(chip.drv.kaihi_time).toBe(100)
})

test('the pause silences the music but not the effects', () => {
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0]) })
  codigo(0x01000001)
  correr(4)
  codigo(0x01ffff01)
  // The music's gain falls to about a quarter per tick and is soon gone; the rest of the time is
  // for the reverb to die away.
  correr(250)
  expect(correr(1)[0]).toBeLessThan(1e-3)
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50) })
  chip.mensaje({ tipo: 'se', codigo: 0x3f05 })
  expect(correr(4)[0]).toBeGreaterThan(0.1)
})

test('a positional effect leaves the mix for its own output and tells its channel when it starts', () => {
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50) })
  chip.mensaje({ tipo: 'espacial', on: true })
  chip.mensaje({ tipo: 'se', codigo: 0x3f05, fuente: 77 })
  // Asking alone sends no notice; that comes with the tick that starts the effect.
  expect(avisos).toEqual([])
  const s = correr(4)
  expect(avisos).toEqual([{ tipo: 'canal', i: 0, fuente: 77 }])
  expect(s[0]).toBe(0)
  expect(s[1]).toBeGreaterThan(0.1)
  // Without a source, or without outputs of its own, it is part of the mix.
  expect(correr(2, 1)[0]).toBeGreaterThan(0.1)
  chip.mensaje({ tipo: 'se', codigo: 0x3f05 })
  expect(correr(4)[0]).toBeGreaterThan(0.1)
})

/** Ids on the eight channels, after a tick. */
const canales = () => {
  // Requests only take a channel on a tick; that is why some calls below ignore the answer.
  correr(1)
  return chip.drv.se_playing.map(e => e.code & 0xff)
}
const se = (...ids: number[]) => {
  for (const id of ids) chip.mensaje({ tipo: 'se', codigo: 0x3f00 | id })
}

test('channels go to the more important effect, the same id and the same group', () => {
  const datos = Object.assign(
    {},
    ...[1, 2, 3, 4, 5, 6, 7, 8].map(id => efecto(id, 5)),
    efecto(20, 4),
    efecto(21, 5),
    efecto(30, 1, { character: 3 }),
    efecto(31, 1, { character: 3 }),
  )
  chip.mensaje({ tipo: 'residente', datos })
  se(1, 1, 2)
  expect(canales()).toEqual([1, 2, 0, 0, 0, 0, 0, 0])
  se(1)
  expect(canales()).toEqual([1, 2, 0, 0, 0, 0, 0, 0])
  se(30)
  canales()
  se(31)
  // 31 shares its `character` with 30 and replaces it, although other channels are free.
  expect(canales()).toEqual([1, 2, 31, 0, 0, 0, 0, 0])
  se(3, 4, 5, 6, 7)
  canales()
  se(20)
  // All channels are taken, and 20 with priority 4 displaces 31 with priority 1.
  expect(canales()).toEqual([1, 2, 20, 3, 4, 5, 6, 7])
  se(8)
  canales()
  se(20)
  // Now every channel has priority 5, so 20 is turned away.
  expect(canales()).toEqual([1, 2, 8, 3, 4, 5, 6, 7])
  se(21)
  // An equal priority is enough to displace an effect, here the one on the last channel.
  expect(canales()).toEqual([1, 2, 8, 3, 4, 5, 6, 21])
})

test('pan and volume are those of the caller, or the effect’s own when its kind is 0', () => {
  const izquierda = 0xe03f05
  for (const [kind, lado] of [
    [1, 0],
    [0, 1],
  ] as const) {
    chip.mensaje({ tipo: 'residente', datos: efecto(5, 50, { kind }) })
    chip.mensaje({ tipo: 'se', codigo: izquierda })
    correr(4)
    // Voice 13 belongs to the first effect channel. Kind 1 follows the caller to the left; kind 0
    // uses the instrument's middle pan, with both sides equal.
    const v = chip.voces[13]!
    expect(v.volR / v.volL).toBeCloseTo(lado, 5)
  }
})

test('effects without a definition and broken tables are ignored', () => {
  chip.mensaje({ tipo: 'qtn', buf: new ArrayBuffer(10) })
  se(5, 200, 255)
  expect(canales()).toEqual([0, 0, 0, 0, 0, 0, 0, 0])
})

test('a resident effect with gaps in its record sounds, and so do the others', () => {
  // 4 has no record and 6 no usable track, so both are dropped. 5 lacks all but its track and gets
  // kind 1 by default.
  const datos = JSON.parse(
    `{ "4": null, "5": { "pistas": [${JSON.stringify(TONO)}] }, "6": { "pistas": [null] } }`,
  )
  chip.mensaje({ tipo: 'residente', datos: { ...datos, ...efecto(7, 1) } })
  se(4, 5, 6, 7)
  expect(canales()).toEqual([5, 7, 0, 0, 0, 0, 0, 0])
  correr(3)
  expect(estado().voces).toBe(2)
})

test('silence is at once, but an effect asked for before it still starts', () => {
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50) })
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0]) })
  codigo(0x01000001)
  correr(3)
  se(5)
  // Effect 5 has not had a tick yet, so it has no voice to silence and its request stays.
  chip.mensaje({ tipo: 'callar' })
  expect(estado()).toMatchObject({ status: 2, play: 0, song_end: '1fffff', voces: 0 })
  correr(3)
  expect(estado().voces).toBe(1)
})

test.each([
  ['all is silenced', { tipo: 'callar' }],
  ['the sound is switched off', { tipo: 'volumen', v: 0 }],
] as const)('nothing clicks when %s', (_, orden) => {
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50) })
  chip.mensaje({ tipo: 'sng', buf: cancion(1, [0]) })
  codigo(0x01000001)
  se(5)
  correr(6)
  const s = salidas()
  const [x] = s[0]!
  chip.process(s)
  // Read before the next call overwrites the same buffer, so that the step from one block to the
  // next is measured too.
  let antes = x!.at(-1)!
  expect(Math.abs(antes)).toBeGreaterThan(0.1)
  chip.mensaje(orden)
  chip.process(s)
  let salto = 0
  for (const v of x!) {
    salto = Math.max(salto, Math.abs(v - antes))
    antes = v
  }
  expect(salto).toBeLessThan(0.01)
  // Not exactly 0, as reverb of the music may remain.
  expect(Math.abs(antes)).toBeLessThan(0.05)
})

test('the master volume silences every output', () => {
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50) })
  chip.mensaje({ tipo: 'espacial', on: true })
  chip.mensaje({ tipo: 'volumen', v: 0 })
  chip.mensaje({ tipo: 'se', codigo: 0x3f05, fuente: 1 })
  // The volume falls by 1/256 per frame and reaches 0 within the first tick; only the last one is
  // measured.
  expect(Math.max(...correr(4))).toBe(0)
})

test('a looping effect stops when told, but not for an order from before a silence', () => {
  // The same note over and over, then the end.
  const bucle = [...TONO.slice(0, 8), 0, 0, 0, 0xe7, 127, 100, 2, 47, 0, 0, 0, 0xe8, 0, 0, 0, 0xff]
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50, { pistas: [bucle] }) })
  codigo(0xff0000fe)
  correr(2)
  chip.mensaje({ tipo: 'callar' })
  se(5)
  correr(60)
  // Only bit 13 is missing, the first effect track: the loop still runs, despite the stop code
  // sent before the silence.
  expect(estado().song_end).toBe('1fdfff')
  codigo(0xff0000fe)
  correr(10)
  expect(estado().song_end).toBe('1fffff')
})

test('a sound that has ended leaves its channel', () => {
  chip.mensaje({ tipo: 'banco', buf: banco({ banderas: SOLO_UNA_VEZ }) })
  chip.mensaje({ tipo: 'residente', datos: efecto(5, 50) })
  se(5)
  correr(4)
  // The program would hold its note for 250 steps, so it is the sample's end that frees the voice.
  expect(estado().voces).toBe(0)
})

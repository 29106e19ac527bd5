/*
 * Runs short track programs through the real driver and checks what arrives at voice 0. A helper
 * packs the words into a song with a single track, lets the driver load it and ticks it, while the
 * voice's key-on and key-off are replaced by entries in a log. Pitch and volume are read from the
 * voice once per step, after the first of its two ticks. The expected figures therefore depend on
 * the half tempo that the helper sets.
 */
import { expect, test } from 'vitest'
import { Driver } from './driver'
import type { Instrumento } from './estado'
import { FREQ } from './tablas'
import { Voz } from './voz'

type Palabra = [c: number, d2?: number, d3?: number, d4?: number]

const FIN: Palabra = [0xff]
const nota = (n: number, largo = 2, puerta = 50, fuerza = 127): Palabra => [n, largo, puerta, fuerza]

const instrumento = (addr: number): Instrumento => ({
  addr,
  note: 0,
  tune: 0,
  a_mode: 0,
  ar: 0x7f,
  dr: 0x0f,
  s_mode: 1,
  sr: 0x10,
  sl: 5,
  r_mode: 1,
  rr: 0x1f,
  pan: 10,
  decl_vol: 0,
})

/** Plays a song of one track at half speed: each step takes two ticks. */
function tocar(programa: Palabra[], pasos: number, mas: Partial<Pick<Driver, 'stop_jouchuu_se'>> = {}) {
  // 64 bytes for the song table and 13 track pointers of 4 bytes put the program at byte 116.
  const cabeza = 64 + 13 * 4
  const sng = new Uint8Array(cabeza + programa.length * 4 + 12)
  // Song 1 has its entry at byte 4, since the driver multiplies the code's low four bits by 4. The
  // other track pointers stay 0, which leaves those tracks ended.
  sng.set([64], 4)
  sng.set([cabeza], 64)
  // Tempo 128 is half of the 256 that makes a step in each tick. The volume must be set, because a
  // fresh track is silent.
  const todo: Palabra[] = [[0xd0, 128], [0xd2, 1], [0xd5, 255], ...programa]
  todo.forEach(([c, d2 = 0, d3 = 0, d4 = 0], i) => {
    // The command takes the highest of the four bytes. The mask turns a negative operand into one
    // byte: −12 becomes 0xf4.
    sng.set([d4 & 0xff, d3 & 0xff, d2 & 0xff, c], cabeza + i * 4)
  })
  const chip = Array.from({ length: 24 }, () => new Voz(new Uint8Array(0x80000)))
  const d = new Driver(chip, () => {})
  for (const n of [1, 2, 0x4f, 0x86]) d.voces[n] = instrumento(n * 16)
  d.sng = sng
  d.codigos.push(0x01000001)
  // Only loads the song: the tracks take their first step in the next tick, which is why the log
  // starts at step 0 after it.
  d.tick()
  Object.assign(d, mas)
  const voz = chip[0]!
  const diario: string[] = []
  let paso = 0
  const tono = () => {
    const i = FREQ.indexOf(voz.pitch)
    return i < 0 ? `p${voz.pitch}` : `${i}`
  }
  // The driver writes the registers before it keys on, so the pitch read here is already the new
  // note's.
  voz.keyOn = () => void diario.push(`${paso}:on${tono()}`)
  voz.keyOff = () => {
    // Repeated key-offs after one note collapse into a single entry.
    if (diario.at(-1)?.includes('on')) diario.push(`${paso}:off`)
  }
  const tonos: number[] = []
  const volumenes: [number, number][] = []
  for (; paso < pasos; paso++) {
    d.tick()
    tonos.push(voz.pitch)
    volumenes.push([voz.volL, voz.volR])
    d.tick()
  }
  return { d, voz, w: d.w[0]!, diario: diario.join(' '), tonos, volumenes }
}

// A gate of 100 ties a note to the next, so rows that want separate key-ons use 99. A loop's
// transposition counts 32 to the semitone: 36, 37, 38. In the bracket the second 0xee leads back
// to the start; on the second pass the first 0xee skips 31 and goes on to 32.
test.each<[que: string, programa: Palabra[], pasos: number, diario: string]>([
  ['a gate of 50 % ends the note halfway', [nota(36, 4), FIN], 5, '0:on36 2:off'],
  [
    'a tied note only changes the pitch of the next',
    [nota(36, 2, 100), nota(40, 2, 100), FIN],
    5,
    '0:on36 4:off',
  ],
  [
    'a rest lets the next note begin',
    [nota(36, 1, 100), [0xf2, 2], nota(38, 1, 100), FIN],
    5,
    '0:on36 1:off 3:on38 4:off',
  ],
  ['a note without velocity is silent', [nota(36, 1, 50, 0), nota(38, 1, 100), FIN], 3, '1:on38 2:off'],
  ['an extended note goes on', [nota(36, 1, 100), [0xf3, 3, 100], FIN], 6, '0:on36 4:off'],
  [
    'loop 1 plays three times and climbs',
    [[0xe7], nota(36, 1, 99), [0xe8, 3, 0, 32], FIN],
    5,
    '0:on36 1:on37 2:on38 3:off',
  ],
  [
    'loop 2 keeps its pitch afterwards',
    [[0xe9], nota(36, 1, 99), [0xea, 2, 0, 32], nota(36, 1, 99), FIN],
    5,
    '0:on36 1:on37 2:on37 3:off',
  ],
  [
    'loops nest',
    [[0xe9], [0xe7], nota(36, 1, 99), [0xe8, 2], nota(40, 1, 99), [0xea, 2], FIN],
    8,
    '0:on36 1:on36 2:on40 3:on36 4:on36 5:on40 6:off',
  ],
  [
    'a bracket plays A B A C',
    [[0xed], nota(30, 1, 99), [0xee], nota(31, 1, 99), [0xee], nota(32, 1, 99), FIN],
    6,
    '0:on30 1:on31 2:on30 3:on32 4:off',
  ],
  ['a repeat mark repeats for ever', [[0xeb], nota(36, 1, 99), [0xec]], 4, '0:on36 1:on36 2:on36 3:on36'],
  [
    'without a mark reading goes on',
    [nota(36, 1, 99), [0xec], nota(38, 1, 99), FIN],
    4,
    '0:on36 1:off 1:on38 2:off',
  ],
  [
    'a loop end without a start is ignored',
    [nota(36, 1, 99), [0xe8, 0], [0xea, 0], nota(38, 1, 99), FIN],
    4,
    '0:on36 1:on38 2:off',
  ],
  ['transposing', [[0xdf, -12], nota(48, 1, 99), FIN], 3, '0:on36 1:off'],
  [
    'unknown commands and missing instruments change nothing',
    [[0x9c], [0xd2, 99], nota(36, 1, 99), FIN],
    3,
    '0:on36 1:off',
  ],
  ['a bend read as an event does nothing', [[0xe4, 1, 1, 50], nota(36, 1, 99), FIN], 3, '0:on36 1:off'],
])('%s', (_, programa, pasos, diario) => {
  expect(tocar(programa, pasos).diario).toBe(diario)
})

test('an endless loop goes on until it is told to stop', () => {
  const bucle: Palabra[] = [[0xe7], nota(36, 1, 99), [0xe8, 0], nota(40, 1, 99), FIN]
  expect(tocar(bucle, 20).diario).not.toContain('on40')
  expect(tocar(bucle, 20, { stop_jouchuu_se: 1 }).diario).toBe('0:on36 1:on40 2:off')
})

// The mark and the jump back to it never reach a note, so without a limit the tick would not
// return.
test('a program without notes ends after 256 words', () => {
  const { d } = tocar([[0xeb], [0xec]], 3)
  expect(d.song_end & 1).toBe(1)
})

test('drum notes choose their own instrument and pitch', () => {
  // The instrument is the note plus 7: 0x48 gives 0x4f, 0x7f gives 0x86. As addresses are the
  // number × 16, `start` tells which one was taken.
  expect(tocar([nota(0x48), FIN], 1).voz).toMatchObject({ start: 0x4f * 16, pitch: FREQ[0x24] })
  expect(tocar([nota(0x7f), FIN], 1).voz).toMatchObject({ start: 0x86 * 16, pitch: FREQ[0x24] })
})

test('envelope commands reach the voice', () => {
  const { voz } = tocar([[0xd7, 0x70, 0x0e, 7], [0xd8, 0x60], [0xd9, 0x1a], nota(36), FIN], 1)
  // Rates arrive inverted: 0x7f − 0x70 = 0x0f for the attack, 0x1f − 0x1a = 5 for the release.
  expect(voz).toMatchObject({ amode: 1, ar: 0x0f, dr: 1, sl: 7, smode: 3, sr: 0x1f, rmode: 3, rr: 5 })
})

test('tempo: 128 steps every second tick, 0 never; a slide arrives', () => {
  // The first step loads 8 into the counter, and three more bring it to 5.
  expect(tocar([nota(36, 8), FIN], 4).w.ngc).toBe(5)
  expect(tocar([[0xd0, 0], nota(36, 8), FIN], 9).w.ngc).toBe(8)
  expect(tocar([[0xd1, 4, 200], nota(36, 99), FIN], 9).w.tmp).toBe(200)
})

test('volume: slides arrive, and a slide without steps sets nothing in motion', () => {
  expect(tocar([[0xd6, 4, 60], nota(36, 99), FIN], 6).w.pvod >> 8).toBe(60)
  // 255 is the volume set ahead of the program.
  expect(tocar([[0xd6, 0, 60], nota(36, 99), FIN], 6).w.pvod >> 8).toBe(255)
})

test.each([
  [-20, 1, 0],
  [0, 0.5, 0.5],
  [20, 0, 1],
])('pan %i', (pan, izq, der) => {
  // Instrument 2 has a pan of its own, yet the one commanded before it must hold.
  const { voz } = tocar([[0xdd, 1, pan], [0xd2, 2], nota(36, 9), FIN], 3)
  const todo = voz.volL + voz.volR
  expect(voz.volL / todo).toBeCloseTo(izq, 5)
  expect(voz.volR / todo).toBeCloseTo(der, 5)
})

test('a pan slide moves from one side to the other', () => {
  const { volumenes } = tocar([[0xdd, 1, -20], [0xde, 8, 20], nota(36, 99), FIN], 12)
  expect(volumenes[1]![1]).toBeLessThan(volumenes[1]![0])
  expect(volumenes[11]![0]).toBe(0)
})

const sube = (x: number[]) => x.every((v, i) => i === 0 || v >= x[i - 1]!)

test('pitch movements: sweep, bend and portamento arrive at their note', () => {
  // The sweep starts at the note less its last operand: 48 − 12 = 36, and below 36 + 12 = 48.
  const barrido = tocar([[0xe5, 1, 8, 12], nota(48, 40), FIN], 14).tonos
  expect(barrido[0]).toBe(FREQ[36])
  expect(sube(barrido)).toBe(true)
  expect(barrido.at(-1)).toBe(FREQ[48])

  const desdeArriba = tocar([[0xe5, 0, 8, -12], nota(36, 40), FIN], 14).tonos
  expect(desdeArriba[0]).toBe(FREQ[48])
  expect(desdeArriba.at(-1)).toBe(FREQ[36])

  // A bend counts only right behind its note, and names the target note itself.
  const doblez = tocar([nota(36, 40), [0xe4, 2, 8, 41], FIN], 16).tonos
  expect(doblez[1]).toBe(FREQ[36])
  expect(doblez.at(-1)).toBe(FREQ[41])

  const ligado = tocar([nota(36, 4, 100), [0xe6, 60], nota(48, 60, 100), FIN], 60).tonos
  expect(ligado[4]).toBeLessThan(FREQ[40]!)
  expect(sube(ligado)).toBe(true)
  expect(ligado.at(-1)).toBe(FREQ[48])
})

test('fine tune, vibrato and random pitch stay around the note', () => {
  const medio = (FREQ[36]! + FREQ[37]!) / 2
  // Here 32 is half a semitone, unlike in the loops.
  expect(Math.abs(tocar([[0xe0, 32], nota(36), FIN], 1).voz.pitch - medio)).toBeLessThan(3)

  const vibrato = tocar([[0xe1, 2, 40, 60], [0xe2, 4], nota(48, 99), FIN], 60).tonos
  expect(vibrato.slice(0, 2)).toEqual([FREQ[48], FREQ[48]])
  expect(Math.max(...vibrato)).toBeGreaterThan(FREQ[48]!)
  expect(Math.min(...vibrato)).toBeLessThan(FREQ[48]!)
  expect(Math.max(...vibrato)).toBeLessThan(FREQ[50]!)

  const azar = new Set(tocar([[0xe3, 200, 0, 0xff], nota(48, 99), FIN], 40).tonos)
  expect(azar.size).toBeGreaterThan(8)
})

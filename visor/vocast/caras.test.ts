/*
 * Plays portraits on a test radio and compares their state after each drawn tick. `conCaras` puts
 * a finished call with the given faces in place; a test then asks for one with `pedirCara` and
 * steps through with `ver`. The request is carried out within the first tick drawn, so that tick
 * already counts towards fades and waits. The spy in place of `despertarTarea` shows when a
 * waiting task would go on.
 */
import { afterEach, expect, test, vi } from 'vitest'
import type { Cara, ImagenesCara } from './llamada'
import { bancoDeRadio } from './pruebas_vocast'
import { SE } from './sonidos'

afterEach(() => vi.unstubAllGlobals())

const SIN_IMAGENES: ImagenesCara = { base: null, ojos: [], boca: [], cuadros: [] }
const paso = (img: string | undefined, mas: object = {}) => ({ img, fundido: 0, espera: 0, arg: 0, ...mas })
/**
 * A command has no picture: `img` undefined is what tells it from a step that shows.
 */
const repetir = (arg: number) => paso(undefined, { comando: 'repetir', arg })
const completa = (...cuadros: ReturnType<typeof paso>[]): Cara => ({
  tipo: 'completa',
  carpeta: 'x',
  cuadros,
})

/** A call that shows these faces, numbered from 1; what wakes its task is counted. */
function conCaras(...caras: Cara[]) {
  const { v, se } = bancoDeRadio({})
  // Keys are four hex digits and must match what `hex4` makes of the requested code. They start at
  // 0001 because code 0 stands for static.
  const clave = (n: number) => (n + 1).toString(16).padStart(4, '0')
  const datos = {
    eventos: [],
    caras: new Map(caras.map((c, n) => [clave(n), c])),
    imagenes: new Map(caras.map((_, n) => [clave(n), SIN_IMAGENES])),
    glifosBytes: {},
    flags: 0,
    idioma: 'en',
    fuenteTablero: null,
    vocesOrden: [],
  }
  v.cs.llamada = { cargando: false, freq: 0, code: 0, datos, error: null }
  // Normally `abrirCaras` sets this. Without it faces are neither moved nor drawn, and as `vel`
  // stays 0 they count as fully open.
  v.cs.listas = true
  const despierta = vi.fn()
  v.despertarTarea = despierta
  const x = v.pantalla?.x
  if (!x) throw new Error('no canvas')
  /** Draws n ticks and answers what `que` gives after each. */
  const ver = <T>(n: number, que: () => T): T[] =>
    Array.from({ length: n }, () => {
      v.caras(x)
      return que()
    })
  return { v, se, ver, despierta, izq: v.cs.lados[0] }
}

const SIMPLE: Cara = { tipo: 'simple', carpeta: 'x', ojos: [], boca: [] }

test('a face fades in for as long as it was asked to, then whoever waits goes on, once', () => {
  const { v, ver, despierta, izq } = conCaras(SIMPLE)
  v.pedirCara(0, 9, 1, 3, true)
  // The first tick takes the request and already lowers 3 to 2. The fade is at 0 after the third,
  // but the wake comes with the fourth, when the face first gets to speak.
  expect(ver(5, () => [izq.fundido, despierta.mock.calls.length])).toEqual([
    [2, 0],
    [1, 0],
    [0, 0],
    [0, 1],
    [0, 1],
  ])
})

test('a blink shows three frames for two ticks each; another one within it is dropped', () => {
  const { v, ver, izq } = conCaras(SIMPLE)
  v.pedirCara(0, 9, 1, 0, false)
  v.paku = () => ({ boca: 2, ojo: 1 })
  // `cuadro` holds mouth * 4 + eye + 1, so the remainder less one is the eye frame: with mouth 2,
  // eye 0 gives 9, and 9 % 4 - 1 is 0.
  const ojos = ver(8, () => (izq.cuadro % 4) - 1)
  expect(ojos).toEqual([0, 0, 1, 1, 2, 2, 0, 0])
  v.paku = () => ({ boca: 0, ojo: 0 })
  expect(ver(6, () => izq.cuadro).at(-1)).toBe(0)
})

// The last column is the tick of the wake. In three rounds, picture a takes two ticks and b one;
// the command counts 3 down to 1 and ends the row on tick 9. At 255 the wake comes when the first
// round is over, on tick 3.
test.each([
  ['its pictures once', completa(paso('a', { espera: 2 }), paso('b')), [0, 0, 1, 1, 1, 1, 1, 1], 4],
  ['three rounds', completa(paso('a', { espera: 1 }), paso('b'), repetir(3)), [0, 1, 0, 0, 1, 0, 0, 1], 9],
  // Nobody waits for the end of what has none.
  ['for ever', completa(paso('a', { espera: 1 }), paso('b'), repetir(255)), [0, 1, 0, 0, 1, 0, 0, 1], 3],
  ['nothing but rounds', completa(repetir(255)), [0, 0, 0, 0, 0, 0, 0, 0], 1],
])('a complete portrait plays %s', (_, cara, cuadros, despiertaEn) => {
  const { v, ver, despierta, izq } = conCaras(cara)
  v.pedirCara(0, 9, 1, 0, true)
  const vistos = ver(12, () => ({ cuadro: izq.cuadro, despierto: despierta.mock.calls.length }))
  expect(vistos.slice(0, cuadros.length).map(t => t.cuadro)).toEqual(cuadros)
  expect(vistos.findIndex(t => t.despierto > 0) + 1).toBe(despiertaEn)
  expect(despierta).toHaveBeenCalledTimes(1)
})

test('portraits grow, fold up again, and are heard', () => {
  const { v, ver, se, izq } = conCaras(SIMPLE, SIMPLE)
  v.pedirCara(0, 9, 1, 0, false)
  v.pedirCara(1, 8, 2, 0, false)
  v.abrirCaras(1)
  expect(ver(12, () => izq.abre)).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 10, 10])
  // Both sides open, but only the left one sounds; on closing each has its own sound.
  expect([se, v.carasCerradas()]).toEqual([[SE.CONNECT], false])
  v.cerrarCaras(true)
  expect(ver(10, () => izq.abre).at(-1)).toBe(0)
  expect([se.slice(1), v.carasCerradas()]).toEqual([[SE.DISCONNECT, SE.DISCONNECT], true])
})

test('a face that nobody defined keeps the one that shows; static comes at once', () => {
  const { v, ver, despierta, izq } = conCaras(SIMPLE)
  v.pedirCara(0, 9, 1, 0, false)
  ver(1, () => 0)
  v.pedirCara(0, 7, 99, 0, true)
  // Code 99 leaves animation and speaker as they were, yet still wakes the task, which would
  // otherwise wait for good.
  expect(ver(1, () => [izq.anim, izq.chara, despierta.mock.calls.length])).toEqual([[1, 9, 1]])
  v.pedirCara(0, 7, 0, 0, true)
  expect(ver(1, () => [izq.anim, izq.chara, despierta.mock.calls.length])).toEqual([[3, 7, 2]])
})

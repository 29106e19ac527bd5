/*
 * Checks how foreign lines are stretched to a voice, and when `Subtitulo` reports something new to
 * draw. Picture making is replaced by promises whose resolvers collect in `dibujos` in order of
 * request, so a test decides when each picture arrives.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import type { InfoVoz, LineaVoz } from '../audio_consola'
import { caption } from '../caption'
import { idioma } from '../idioma'

/**
 * `vi.mock` is hoisted above the imports, so the function that its factory uses must be hoisted
 * too.
 */
const { lienzoTexto } = vi.hoisted(() => ({ lienzoTexto: vi.fn() }))
vi.mock('../letras', () => ({ lienzoTexto }))

import { lienzoSub, Subtitulo, subsTexto } from './index'

const dibujos: ((cv: unknown) => void)[] = []
beforeEach(() => {
  dibujos.length = 0
  lienzoTexto.mockReset().mockImplementation(() => new Promise(listo => dibujos.push(listo)))
})
afterEach(() => vi.restoreAllMocks())

/** Lets pictures arrive that are ready. */
const llegar = () => new Promise(listo => setTimeout(listo))

test('lines of another language are drawn out to fit the voice, within bounds', async () => {
  vi.spyOn(idioma, 'texto', 'get').mockReturnValue('es')
  const voz = (fin: number): InfoVoz => ({ sub: [[0, fin, 'own']] })
  const otras = async (): Promise<LineaVoz[]> => [[1, 10, 'suya']]
  // 20 / 10 = 2 is capped at 1.5; the next two fit exactly, with factors 1.2 and 0.8.
  expect(await subsTexto(voz(20), otras)).toEqual([[1.5, 15, 'suya']])
  expect(await subsTexto(voz(12), otras)).toEqual([[1.2, 12, 'suya']])
  expect(await subsTexto({ seg: 8 }, otras)).toEqual([[0.8, 8, 'suya']])
  expect(await subsTexto(voz(12), async () => null)).toEqual([[0, 12, 'own']])
  expect(await subsTexto({ ...voz(12), idioma: 'es' }, otras)).toEqual([[0, 12, 'own']])
})

test('the version rises for each other line and for its picture, and never while nothing changes', async () => {
  const s = new Subtitulo()
  const lineas: LineaVoz[] = [
    [0, 1, 'uno'],
    [1, 2, '', { tj: 'dos', i: 'es', glifos: [] }],
    [2, 3, '', { tj: 'tres', i: 'es', glifos: [] }],
    [3, 4, '', { tj: 'nobody can write it', glifos: [] }],
  ]
  // Shows the same moment twice, with time for a picture between; the second call must not raise
  // the version.
  const ver = async (t: number) => {
    s.mostrar(lineas, t)
    await llegar()
    s.mostrar(lineas, t)
    return [s.version, s.texto, s.lienzo, s.visible]
  }
  expect(await ver(0)).toEqual([1, 'uno', null, true])
  expect(await ver(0.9)).toEqual([1, 'uno', null, true])
  expect(await ver(1)).toEqual([2, '', null, false])
  dibujos[0]?.('DOS')
  expect(await ver(1)).toEqual([3, '', 'DOS', true])
  // A picture that comes too late belongs to nobody; the next time it is there at once.
  expect(await ver(2)).toEqual([4, '', null, false])
  expect(await ver(0)).toEqual([5, 'uno', null, true])
  // The line has changed, so this picture is dropped without a new version, but it stays cached
  // for the next showing.
  dibujos[1]?.('TRES')
  expect(await ver(0)).toEqual([5, 'uno', null, true])
  expect(await ver(2)).toEqual([6, '', 'TRES', true])
  expect(lienzoSub(lineas[2])).toBe('TRES')
  expect(lienzoTexto).toHaveBeenCalledTimes(2)
  // With neither `carpeta` nor `i` there is no font to draw from: the line raises the version to
  // 7, its null picture to 8.
  expect([await ver(3), s.falla]).toEqual([[8, '', null, false], true])

  caption.poner(false)
  expect(await ver(0)).toEqual([9, '', null, false])
  caption.poner(true)
  expect(await ver(0)).toEqual([10, 'uno', null, true])
  expect(await ver(9)).toEqual([11, '', null, false])
})

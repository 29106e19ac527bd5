// Drawing on canvases that only keep pixels and calls.
import { beforeEach, expect, test, vi } from 'vitest'
import { dibujarCursor, dibujarRotulo, Fuente, type Imagen, modular } from '.'

/**
 * The pixels lie in one flat list, four numbers for each.
 */
interface Falso {
  width: number
  height: number
  px: number[]
}
/**
 * Reads of pixels since the test began: a copy that comes from the cache adds none.
 */
let leidos = 0

/**
 * Drawing hands over the source's whole list, whatever place and size are asked for. Reading makes
 * a new list, so that colouring leaves the source as it was.
 */
function lienzo(): Falso {
  const cv: Falso & { getContext(): unknown } = {
    width: 0,
    height: 0,
    px: [],
    getContext: () => ({
      canvas: cv,
      drawImage: (img: Falso) => void (cv.px = img.px),
      getImageData: (_x: number, _y: number, width: number, height: number) => {
        leidos++
        return { data: Uint8ClampedArray.from(cv.px), width, height }
      },
      putImageData: (d: ImageData) => void (cv.px = [...d.data]),
    }),
  }
  return cv
}
vi.stubGlobal('document', { createElement: lienzo })
beforeEach(() => {
  leidos = 0
})

const imagen = (width: number, height: number, px: number[]) => ({ width, height, px }) as unknown as Imagen
const pixeles = (cv: unknown) => (cv as Falso).px

/**
 * Keeps source and target of each copy, and the blend mode at the moment of the call, since the
 * mode is put back afterwards.
 */
function hoja() {
  const copias: { de: number[]; a: number[]; suma: boolean }[] = []
  const c = {
    globalCompositeOperation: 'source-over',
    fillRect: vi.fn(),
    drawImage: (_: unknown, ...n: number[]) =>
      void copias.push({ de: n.slice(0, 4), a: n.slice(4), suma: c.globalCompositeOperation === 'lighter' }),
  }
  return { copias, c: c as unknown as CanvasRenderingContext2D }
}

test('a picture is coloured in five bits, once for each colour', () => {
  // Red: 200 >> 3 is 25, times 128 >> 7 stays 25, and 25 of 31 is 206. Green halves to 12, so 99.
  // Blue is cut off at 31. The clear pixel is skipped.
  const img = imagen(2, 1, [200, 200, 255, 255, 90, 90, 90, 0])
  const copia = modular(img, [128, 64, 255])
  expect(pixeles(copia)).toEqual([206, 99, 255, 255, 90, 90, 90, 0])
  expect(modular(img, [128, 64, 255])).toBe(copia)
  expect(leidos).toBe(1)
  expect(modular(img, [128, 64, 254])).not.toBe(copia)
  expect(modular(null, [1, 2, 3])).toBeNull()
})

test('a text shows as many letters as it may; blanks are none', () => {
  const f = new Fuente(imagen(1, 1, [255, 0, 0, 40]))
  expect(pixeles(f.img)).toEqual([132, 132, 132, 255])
  const escribir = (texto: string, ...mas: number[]) => {
    const { copias, c } = hoja()
    f.texto(c, texto, 100, 7, [148, 148, 148], ...mas)
    return copias.map(({ a }) => a[0])
  }
  // The second letter stands at 100 + 9, and one further for the room before an "i".
  expect(escribir('limit', 0, 2)).toEqual([100, 110])
  // The blank moves "b" on by 4 without using up one of the two letters.
  expect(escribir('a b', 0, 2)).toEqual([100, 113])
  expect(escribir('ab', 1)).toEqual([82, 91])
  expect(escribir('ab', 2)).toEqual([91, 100])
})

test('the glow goes to the canvas that lights up the world, where there is one; a narrow bar has none', () => {
  const marco = imagen(1, 1, [9, 9, 9, 255])
  const [propia, suma] = [hoja(), hoja()]
  dibujarCursor(propia.c, marco, 10, 10, 80, 14)
  // Four corners, two stretched rows and two stretched columns.
  expect(propia.copias.map(p => p.suma)).toEqual(Array.from({ length: 8 }, () => true))
  expect(propia.c.globalCompositeOperation).toBe('source-over')
  dibujarCursor(propia.c, marco, 10, 10, 80, 14, suma.c)
  expect([propia.copias.length, suma.copias.length, suma.copias[0]?.suma]).toEqual([8, 8, false])
  // Below a width of 7 the bar is filled without glow; with no size at all nothing is filled,
  // hence three fills.
  dibujarCursor(propia.c, marco, 10, 10, 6, 14)
  dibujarCursor(propia.c, marco, 10, 10, 0, 0)
  expect([propia.copias.length, vi.mocked(propia.c.fillRect).mock.calls.length]).toEqual([8, 3])
})

test('a label is squeezed into its place, without its last row and column', () => {
  const { copias, c } = hoja()
  const img = imagen(40, 8, [1, 1, 1, 255])
  dibujarRotulo(c, img, { x: 5, y: 6, w: 20, h: 1 })
  dibujarRotulo(c, img, null)
  expect(copias).toEqual([])
  // From column 10, 40 − 10 − 1 leaves 29 columns.
  dibujarRotulo(c, img, { x: 5, y: 6, w: 2, h: 8 }, undefined, false, 10)
  expect(copias).toEqual([{ de: [10, 0, 29, 7], a: [5, 6, 1, 7], suma: false }])
})

/*
 * Checks how captions are fitted, looked up and drawn, with a fake page, picture class, brush and
 * `fetch` in place of the real ones. The brush draws nothing; it appends a line to `dibujado`, so
 * order and strength can be compared as plain text. The module is imported inside each test, after
 * the fakes are set.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { ponerPagina } from '../comun/pagina_falsa'

/** Every word is half as wide as it is high, ten units of ink to the left of its pen. */
const tinta = (t: string) => ({ asc: 100, izq: 10, der: 50 * t.length - 10 })

class Imagen {
  complete = true
  naturalWidth = 8
  naturalHeight = 4
  src = ''
}

let dibujado: string[]
/** Notes what is drawn, and how strongly. */
const pincel = () => {
  const x = {
    globalAlpha: 1,
    save() {},
    restore() {},
    translate() {},
    scale() {},
    strokeText: (t: string) => dibujado.push(`line ${t}`),
    fillText: (t: string) => dibujado.push(`text ${t}`),
    measureText: (t: string) => ({
      actualBoundingBoxAscent: 100,
      actualBoundingBoxLeft: 10,
      actualBoundingBoxRight: 50 * t.length - 10,
      width: 50 * t.length,
    }),
    // Reads `x.globalAlpha` at the moment of the call, so a strength set just before drawing is
    // what gets noted.
    drawImage: (i: Imagen, ...caja: number[]) => dibujado.push(`${i.src} ${caja.join(',')} ${x.globalAlpha}`),
  }
  return x as unknown as CanvasRenderingContext2D
}

beforeEach(() => {
  dibujado = []
  // Makes each `import('.')` run the module afresh, so no captions or pictures carry over.
  vi.resetModules()
  ponerPagina()
  vi.stubGlobal('Image', Imagen)
  vi.stubGlobal('fetch', async (url: string) =>
    url === 'assets/telops/textos.json'
      ? Response.json({ 'a.png': { L: [{ b: 10, p: [['Salt', 0, 20, 0]] }], c: [9, 9, 9] }, 'b.png': {} })
      : new Response(null, { status: 404 }),
  )
})
afterEach(() => vi.unstubAllGlobals())

test('words of a row share one size, unless one is clearly larger; they fill their ink as far as that looks well', async () => {
  const { armar } = await import('.')
  const p = [
    ['ab', 0, 10, 10],
    ['cd', 12, 23, 9],
    ['ef', 30, 32, 6],
  ] as const
  // Against 20, the last numbers leave heights of 10, 11 and 14; the first two come out as 11.
  const [a, b, c] = armar({ b: 20, p: [...p] }, tinta)
  expect([a.fs, b.fs, c.fs]).toEqual([11, 11, 14])
  // Eleven units high, the first is eleven wide and has ten.
  expect(a.sx).toBeCloseTo(10 / 11)
  // Two units of room for fourteen of ink would be 0.14; the squeeze stops at 0.7.
  expect(c.sx).toBe(0.7)
})

test('a caption is written where its words are known, else drawn; without strength it is neither', async () => {
  const { dibujarTelop, telopsListos, esTexto } = await import('.')
  await telopsListos
  const img = Object.assign(new Imagen(), { src: 'own' }) as unknown as HTMLImageElement
  const o = { x: 1, y: 2, kx: 3, ky: 3, img }
  expect([esTexto('a.png'), esTexto('b.png')]).toEqual([true, false])
  expect(dibujarTelop(pincel(), 'a.png', { ...o, alfa: 0 })).toBe(false)
  expect(dibujarTelop(pincel(), 'a.png', { ...o, sombra: 'a.png' })).toBe(true)
  // `splice(0)` also empties the list for the next check.
  expect(dibujado.splice(0)).toEqual(['line Salt', 'text Salt', 'line Salt'])
  // A larger copy is on its way or missing: then the texture itself.
  expect(dibujarTelop(pincel(), 'b.png', { ...o, alfa: 7 })).toBe(true)
  // The 8 by 4 picture at three times its size gives 24 by 12, and a strength of 7 ends as 1.
  expect(dibujado).toEqual(['assets/telops/x4/b.png 1,2,24,12 1'])
  expect(dibujarTelop(pincel(), 'b.png', { ...o, img: null, w: 0 })).toBe(false)
})

/*
 * Exercises the two ways in which a list of pieces becomes a screen: blitted in software into a
 * 320×224 frame, and laid out as quads under a panel. Clipping and blitting are tried on their own
 * first; then a small subclass with a settable list drives both outputs. Each output remembers the
 * tick and sub-screen it last showed, so the tests raise `f` by hand wherever new content has to
 * appear.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ADD, blit, limpiar, OPACO, RESTA, type Textura, texVacia } from '../titulo'
import { Compositor } from './compositor'
import { blitPieza, type Pieza, pieza, recortar, velo } from './piezas'

/** A white picture. */
function blanca(w: number, h: number): Textura {
  const t = texVacia(w, h)
  t.d.fill(255)
  return t
}
const rojo = (fb: Textura, x: number, y: number) => fb.d[(y * fb.w + x) * 4]

/**
 * Hands out whatever list the test sets and counts the calls, which tells a fresh layout from a
 * reused one.
 */
class Prueba extends Compositor {
  lista: Pieza[] = []
  armadas = 0
  override armar() {
    this.armadas++
    return this.lista
  }
}

afterEach(() => vi.unstubAllGlobals())

// Off the left edge, 40 texels span 20 px, so cutting 10 px skips 20 texels and leaves 20. The
// gradient loses 4 of its 8 rows, so its new top is halfway from 0 to 80.
test.each<[string, Pieza, Partial<Pieza> | null]>([
  ['inside', pieza(blanca(8, 8), 10, 10), { x: 10, w: 8, sx: 0, sw: 8 }],
  ['off the left edge', pieza(blanca(40, 8), -10, 0, 20, 8), { x: 0, w: 10, sx: 20, sw: 20 }],
  ['off the lower right', pieza(blanca(8, 8), 316, 220), { x: 316, w: 4, sw: 4, h: 4, sh: 4 }],
  ['outside', pieza(blanca(8, 8), 320, 0), null],
  ['without width', pieza(blanca(8, 8), 10, 0, 0, 8), null],
  [
    'a gradient cut above',
    pieza(blanca(1, 8), 0, -4, 1, 8, [0, 0, 0], OPACO, { c2: [80, 80, 80] }),
    { y: 0, h: 4, c: [40, 40, 40], c2: [80, 80, 80] },
  ],
])('clipping: %s', (_, p, esperada) => {
  if (esperada) expect(recortar(p)).toMatchObject(esperada)
  else expect(recortar(p)).toBe(null)
})

test('pieces and veils on the frame', () => {
  const fb = texVacia(320, 224)
  limpiar(fb)
  blitPieza(fb, pieza(blanca(2, 2), -1, 0, 2, 2, [128, 128, 128]))
  blitPieza(fb, pieza(blanca(1, 1), 4, 0, 1, 4, [0, 0, 0], ADD, { c2: [128, 128, 128] }))
  // Only the white piece's second column is on the frame, at x 0. Two of four rows down, the
  // gradient's tint is 64, half the neutral 128, so white adds about 128.
  expect([rojo(fb, 0, 0), rojo(fb, 1, 0), rojo(fb, 4, 0), rojo(fb, 4, 2)]).toEqual([255, 0, 0, 128])
  blitPieza(fb, velo(0.5))
  expect([rojo(fb, 0, 0), rojo(fb, 4, 2)]).toEqual([128, 64])
})

test('the same pieces as quads: laid out once a tick, kept for the next, given back', () => {
  const c = new Prueba()
  const t = blanca(32, 16)
  // The piece at x 400 misses the frame and takes no quad: 0 is the ground, 1 the cut piece, 2 the
  // subtracting one, 3 the veil.
  c.lista = [pieza(t, -16, 0), pieza(t, 400, 0), pieza(t, 0, 0, 32, 16, [64, 64, 64], RESTA), velo(0.5)]
  c.pintarGPU(9)
  c.pintarGPU(9)
  expect(c.armadas).toBe(1)
  const grupo = c.mallaPanel()
  expect(grupo.visible).toBe(false)
  // Black ground, the two pieces on the frame, the veil.
  expect(grupo.children.map(q => q.visible)).toEqual([true, true, true, true])
  const q = c.quadGPU(1)
  // The visible 16 px are centred at x 8; downwards, the margin of 8 plus half the height gives 16
  // of 240 lines.
  expect(q.position.toArray()).toEqual([8 / 320 - 0.5, 0.5 - 16 / 240, 0])
  expect([q.scale.x, q.scale.y]).toEqual([16 / 320, 16 / 240])
  expect(q.renderOrder).toBeLessThan(c.quadGPU(2).renderOrder)
  expect(q.parte.value.toArray()).toEqual([0.5, 0, 1, 1])
  expect([c.quadGPU(3).alfa.value, c.quadGPU(1).tex.value]).toEqual([0.5, c.quadGPU(2).tex.value])

  // Without a new tick the emptied list would go unnoticed.
  c.f++
  c.lista = []
  c.pintarGPU(9)
  expect(grupo.children.map(o => o.visible)).toEqual([true, false, false, false])
  const suelta = vi.fn()
  c.texGPU(t).addEventListener('dispose', suelta)
  c.dispose()
  expect([suelta.mock.calls.length, grupo.children.length]).toEqual([1, 0])
})

test('the canvas is painted once a tick, and not at all while the quads draw', () => {
  const hechos: string[] = []
  const x = {
    fillRect: (...r: number[]) => hechos.push(`negro ${r}`),
    clearRect: (...r: number[]) => hechos.push(`nada ${r}`),
    drawImage: () => hechos.push('lienzo'),
    putImageData: () => hechos.push('pintado'),
  } as unknown as CanvasRenderingContext2D
  vi.stubGlobal('document', { createElement: () => ({ getContext: () => x }) })
  vi.stubGlobal(
    'ImageData',
    class {
      data = new Uint8ClampedArray(320 * 224 * 4)
    },
  )
  const c = new Prueba()
  c.dibujar(x)
  expect(hechos).toEqual([])
  c.activo = true
  c.T = new Map()
  c.dibujar(x, 10.5)
  c.dibujar(x)
  // The margin of 10.5 is rounded up to 11 on both sides, so the width is 320 + 22. The second
  // call reuses the painted canvas.
  expect(hechos).toEqual(['negro -11,0,342,224', 'pintado', 'lienzo', 'negro 0,0,320,224', 'lienzo'])
  const antes = c.firma
  c.f++
  expect(c.firma).not.toBe(antes)

  c.gpuAparte = () => true
  hechos.length = 0
  c.dibujar(x)
  // The signature stays fixed while the quads draw, so the panel needn't take the canvas again.
  const firma = c.firma
  c.f++
  expect([hechos, c.firma]).toEqual([['negro 0,0,320,224', 'nada 0,0,320,224'], firma])

  // The album has no pieces: it always goes by the canvas, and signs with what it shows.
  let nivel = 0
  c.pant = 'album'
  c.album = { dibujar: fb => blit(fb, blanca(1, 1), 0, 0, 320, 224, nivel, nivel, nivel) }
  c.dibujar(x)
  const oscura = c.firma
  c.f++
  nivel = 128
  c.dibujar(x)
  expect(c.firma).not.toBe(oscura)
  expect(hechos.at(-1)).toBe('lienzo')
})

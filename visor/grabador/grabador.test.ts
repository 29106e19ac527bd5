import { afterEach, expect, test, vi } from 'vitest'
import { Grabador } from '.'

/** Writes one chunk, and its end only a moment after it was stopped. */
class Grabadora extends EventTarget {
  /**
   * Refuses all but the last entry of the recorder's list, so both files get the plain type.
   */
  static isTypeSupported = (t: string) => t === 'video/webm'
  stream = { getTracks: () => [] }
  start() {}
  stop() {
    setTimeout(() => {
      this.dispatchEvent(Object.assign(new Event('dataavailable'), { data: new Blob(['x']) }))
      this.dispatchEvent(new Event('stop'))
    })
  }
}
class Lienzo {
  width = 0
  height = 0
  getContext() {
    return { fillRect() {} }
  }
  captureStream() {
    return { getVideoTracks: () => [] }
  }
}

afterEach(() => vi.unstubAllGlobals())

// 1200 lines shrink by 0.9 to 1080, and 1920 becomes 1728. The odd 1001 × 601 isn't scaled, only
// rounded down to even numbers.
test.each([
  [1920, 1200, 1728, 1080],
  [1001, 601, 1000, 600],
])('scenes of %i × %i that follow each other at once are all recorded', async (w, h, ancho, alto) => {
  vi.stubGlobal('MediaRecorder', Grabadora)
  vi.stubGlobal('MediaStream', Object)
  vi.stubGlobal('HTMLCanvasElement', Lienzo)
  vi.stubGlobal('document', { createElement: () => new Lienzo() })
  const g = new Grabador({
    lienzo: Object.assign(document.createElement('canvas'), { width: w, height: h }),
    sonido: { ctx: null, nodo: null, panners: [] },
    demo: { _audio: null, _ui: null },
    movie: { activo: false, media: null, lienzoVR: () => null },
  })
  expect(await g.terminar()).toBeNull()
  expect(g.empezar()).toBe(true)
  expect([g.cv?.width, g.cv?.height]).toEqual([ancho, alto])
  // Not awaited: `terminar` frees the recorder before its first wait, so the next `empezar`
  // succeeds at once and only the one after it is refused.
  const primera = g.terminar()
  expect([g.empezar(), g.empezar()]).toEqual([true, false])
  const archivos = await Promise.all([primera, g.terminar()])
  expect(archivos.map(a => [a?.size, a?.type])).toEqual([
    [1, 'video/webm'],
    [1, 'video/webm'],
  ])
})

/*
 * Runs one player through films from `iniciar` to their end, with network, page layers, gamepad
 * and media element replaced by fakes. Loading passes through the faked `fetch`; after that each
 * `actualizar` call is one frame, and a film ends by button or by the `ended` event. Player, pad
 * and touch callbacks are shared, so the hook after each test cuts the film and restores sound and
 * touch.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest'

/**
 * Mock factories run before the imports, so whatever they use has to be created here.
 */
const { gestos, pad, sonido } = vi.hoisted(() => ({
  gestos: [] as (() => void)[],
  pad: { buttons: [{ pressed: false }] },
  sonido: { codigo() {}, monoElemento() {}, volumen: 0.9 },
}))
vi.mock('../comun/estreno', () => ({
  alGesto: (f: () => void) => gestos.push(f),
  estrenar: async () => true,
}))
vi.mock('../controles', () => ({ B: { CRUZ: 0, START: 9 }, mando: () => pad }))
vi.mock('../sonido', () => ({ sonido }))
vi.mock('../idioma', () => ({
  idioma: { iniciar: async () => {}, voz: 'en', texto: 'es', carpeta: (k: string) => `assets/idiomas/${k}/` },
}))
vi.mock('./capa', () => ({
  armarCapa: () => ({ sub: {}, quitar() {} }),
  ponerEnBanda() {},
  ponerNegro() {},
  ponerSalto: () => () => {},
}))

import { Movie } from './movie'

/** As much of a media element as the player asks for. */
class Video extends EventTarget {
  currentTime = 0
  paused = true
  volume = 1
  muted = false
  async play() {
    // The player retries without sound on this error name; any other would leave the film paused.
    if (!this.muted && !tocada) throw new DOMException('', 'NotAllowedError')
    this.paused = false
  }
  pause() {
    this.paused = true
  }
  removeAttribute() {}
  load() {}
}

/** The browser lets an element sound from within a touch, and from then on. */
let tocada = true

const archivos: Record<string, unknown> = {}
const m = new Movie()
const fin = vi.fn()
const video = async (): Promise<void> => {
  // The name 0xab is padded to four hex digits and asks for `00ab.json`. `iniciar` returns before
  // that is read, hence the wait.
  m.iniciar({ nombre: 0xab, opts: {} }, { alTerminar: fin })
  await vi.waitFor(() => expect(m.estado).toBe('reproduciendo'))
}

beforeEach(() => {
  vi.stubGlobal('document', { createElement: () => new Video() })
  vi.stubGlobal('fetch', async (url: string) => ({ ok: url in archivos, json: async () => archivos[url] }))
  archivos['assets/demos/movie/00ab.json'] = {
    archivo: 'a.webm',
    cuadros: 300,
    fps: 30,
    sub: [[0, 9, 'Water']],
  }
})
afterEach(() => {
  m.cortar()
  vi.unstubAllGlobals()
  vi.clearAllMocks()
  tocada = true
  sonido.volumen = 0.9
})

test('the button that cut one video has to be let go before it cuts the next', async () => {
  const apretar = (si: boolean) => {
    pad.buttons[0] = { pressed: si }
    m.actualizar(0.03)
  }
  await video()
  // A new film takes the button as held, so it must be seen released once before a press counts.
  apretar(false)
  apretar(true)
  expect(fin).toHaveBeenCalledOnce()
  await video()
  apretar(true)
  expect(m.activo).toBe(true)
  apretar(false)
  apretar(true)
  expect(fin).toHaveBeenCalledTimes(2)
})

test('lines come from the language of the texts, also where it has no video of its own', async () => {
  archivos['assets/idiomas/es/demos/movie/00ab.json'] = { sub: [[0, 9, 'Agua']] }
  await video()
  m.actualizar(0.03)
  expect(m.subtitulo.texto).toBe('Agua')
})

test('a video that nobody counted plays to its own end, and is silent where sound is off', async () => {
  // Without a count the film has 5,184,000 frames. Second 50 is frame 1501 at the default 30 a
  // second, far from the last, so `ended` has to finish it.
  archivos['assets/demos/movie/00ab.json'] = { archivo: 'a.webm' }
  sonido.volumen = 0
  await video()
  const { media } = m
  if (media) media.currentTime = 50
  m.actualizar(0.03)
  // Phones ignore the volume.
  expect([m.activo, media?.volume, media?.muted]).toEqual([true, 0, true])
  media?.dispatchEvent(new Event('ended'))
  expect(fin).toHaveBeenCalledOnce()
})

test.each([
  ['brings the sound that the browser refused', 0.9, false],
  ['leaves off what the player has switched off', 0, true],
])('a touch during the film %s', async (_, volumen, callada) => {
  sonido.volumen = volumen
  tocada = false
  await video()
  // The refusal arrives after the state has changed, so the muted second attempt needs its own
  // wait.
  await vi.waitFor(() => expect(m.media).toMatchObject({ muted: true, paused: false }))
  tocada = true
  for (const f of gestos) f()
  expect(m.media?.muted).toBe(callada)
})

test('the next film plays on the element that has been allowed to sound', async () => {
  await video()
  const { media } = m
  // Cutting clears `media`, so the same object can come back only from the module that keeps the
  // element.
  m.cortar()
  await video()
  expect(m.media).toBe(media)
})

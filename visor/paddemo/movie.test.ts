import { afterEach, beforeEach, expect, test, vi } from 'vitest'

const { pad, sonido } = vi.hoisted(() => ({
  pad: { buttons: [{ pressed: false }] },
  sonido: { codigo() {}, monoElemento() {}, volumen: 0.9 },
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
  async play() {
    this.paused = false
  }
  pause() {
    this.paused = true
  }
  removeAttribute() {}
  load() {}
}

const archivos: Record<string, unknown> = {}
const m = new Movie()
const fin = vi.fn()
const video = async (): Promise<void> => {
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
})

test('the button that cut one video has to be let go before it cuts the next', async () => {
  const apretar = (si: boolean) => {
    pad.buttons[0] = { pressed: si }
    m.actualizar(0.03)
  }
  await video()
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
  archivos['assets/demos/movie/00ab.json'] = { archivo: 'a.webm' }
  sonido.volumen = 0
  await video()
  const { media } = m
  if (media) media.currentTime = 50
  m.actualizar(0.03)
  expect([m.activo, media?.volume]).toEqual([true, 0])
  media?.dispatchEvent(new Event('ended'))
  expect(fin).toHaveBeenCalledOnce()
})

/*
 * Loads two labels, then changes the language and expects only the one with a replacement to
 * change. The mocked loader returns the address itself, which shows what was chosen.
 */
import { expect, test, vi } from 'vitest'
import { cargarRotulos, type Imagen } from '.'

let lengua = 'en'
let cambiar = () => {}
vi.mock('../comun/imagen', () => ({ cargarImg: async (url: string) => url }))
vi.mock('../idioma', () => ({
  alCambiarIdioma: (f: () => void) => {
    cambiar = f
  },
}))
vi.mock('../texturas_idioma', () => ({
  listo: Promise.resolve(),
  reemplazo: (clave: string) => (lengua === 'es' && clave === 'vr_edaf' ? { url: 'es/edaf.png' } : null),
}))

test('labels follow the language that the player reads; what it lacks stays as it was', async () => {
  const img = new Map<string, Imagen | null>()
  await cargarRotulos(img, 'tex/', ['edaf', 'b25c'])
  expect([...img]).toEqual([
    ['edaf', 'tex/edaf.png'],
    ['b25c', 'tex/b25c.png'],
  ])
  lengua = 'es'
  cambiar()
  // The listener starts loading without handing back a promise, so the test has to poll.
  await vi.waitFor(() => expect(img.get('edaf')).toBe('es/edaf.png'))
  expect(img.get('b25c')).toBe('tex/b25c.png')
})

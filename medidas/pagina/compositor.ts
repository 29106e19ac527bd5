// Runs in a page of its own: the same pieces painted in software and drawn as quads, pixel against pixel.
import { OrthographicCamera, Scene, WebGLRenderer, WebGLRenderTarget } from 'three'
import { ADD, OPACO, RESTA, texVacia } from '../../visor/titulo/cuadro'
import { Compositor, type Pieza, pieza, velo } from '../../visor/titulo_vr_disco'

/** A picture of 64 × 64 with a different colour in each texel and a hole in the middle. */
const dibujo = texVacia(64, 64)
for (let i = 0; i < 64 * 64; i++) {
  const [x, y] = [i % 64, i >> 6]
  const hueco = Math.hypot(x - 32, y - 32) < 12
  dibujo.d.set([x * 4, y * 4, 255 - x * 2, hueco ? 0 : 255], i * 4)
}

const gris = (n: number) => [n, n, n] as const
/** Enlarged by whole numbers only: between them the two round to different texels. */
const LISTAS: Record<string, Pieza[]> = {
  replace: [pieza(dibujo, 20, 30), pieza(dibujo, 100, 30, 128, 64, [255, 128, 64])],
  'off the edges': [pieza(dibujo, -20, -10, 128, 128), pieza(dibujo, 290, 200)],
  gradient: [pieza(dibujo, 0, 0, 64, 128, gris(0), OPACO, { c2: gris(255) })],
  'add and subtract': [
    pieza(dibujo, 0, 0, 320, 192),
    pieza(dibujo, 40, 20, 64, 64, gris(128), ADD),
    pieza(dibujo, 140, 20, 64, 64, gris(90), RESTA),
  ],
  veil: [pieza(dibujo, 0, 0, 320, 192), velo(0.5)],
}

class Muestra extends Compositor {
  lista: Pieza[] = []
  override armar() {
    return this.lista
  }
}

/** The greatest difference of a colour, 0..255, and the textures on the graphics processor, by list. */
export function comparar(): Record<string, [diferencia: number, texturas: number]> {
  const R = new WebGLRenderer()
  const destino = new WebGLRenderTarget(320, 240)
  const cam = new OrthographicCamera(-0.5, 0.5, 0.5, -0.5, -1, 1)
  const escena = new Scene()
  const c = new Muestra()
  escena.add(c.mallaPanel())
  c.mallaPanel().visible = true
  const vistos = new Uint8Array(320 * 240 * 4)
  const r: Record<string, [number, number]> = {}
  for (const [nombre, lista] of Object.entries(LISTAS)) {
    c.lista = lista
    c.f++
    c.pintarGPU()
    R.setRenderTarget(destino)
    R.render(escena, cam)
    R.readRenderTargetPixels(destino, 0, 0, 320, 240, vistos)
    const pintados = c.lienzo().getContext('2d')?.getImageData(0, 0, 320, 224).data ?? []
    let peor = 0
    for (let i = 0; i < 320 * 224 * 4; i++) {
      const fila = 231 - Math.floor(i / 1280)
      if (i % 4 < 3) peor = Math.max(peor, Math.abs(pintados[i] - vistos[fila * 1280 + (i % 1280)]))
    }
    r[nombre] = [peor, R.info.memory.textures]
  }
  c.dispose()
  r.left = [0, R.info.memory.textures]
  R.dispose()
  return r
}

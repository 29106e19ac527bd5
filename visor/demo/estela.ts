// The trail of a scene: each new picture is mixed into those before it.
import {
  type Color,
  NormalBlending,
  type ShaderMaterial,
  Vector4,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { crearLamina, crearPase, cubrir } from '../comun/pantalla_completa'
import type { Demo } from './demo'
import type { Caja } from './tipos'

/**
 * `mezcla` lays `nueva` over `suma`, and `copia` shows the result. Each pass holds the texture of
 * its target, so all four are made and freed together.
 */
export interface Estela {
  /** The new picture, and all of them together. */
  nueva: WebGLRenderTarget
  suma: WebGLRenderTarget
  mezcla: ShaderMaterial
  copia: ShaderMaterial
}

const FRAGMENTO = `
uniform sampler2D tFuente; uniform float alfa; varying vec2 vUv;
void main() { gl_FragColor = vec4(texture2D(tFuente, vUv).rgb, alfa); }`

const pase = (fuente: WebGLRenderTarget, op: Parameters<typeof crearPase>[0] = {}) =>
  crearPase({
    uniforms: { tFuente: { value: fuente.texture }, alfa: { value: 1 } },
    fragmentShader: FRAGMENTO,
    ...op,
  })

export function soltarEstela(demo: Demo): void {
  const { _estela: e } = demo
  e?.nueva.dispose()
  e?.suma.dispose()
  e?.mezcla.dispose()
  e?.copia.dispose()
  demo._estela = null
  // New targets hold no trail yet, so the next picture has to go in whole.
  demo._rtListo = false
}

/** Targets of the picture's size in device pixels. */
function piezas(demo: Demo, R: WebGLRenderer, { w, h }: Caja): Estela {
  const k = R.getPixelRatio()
  const ancho = Math.max(1, Math.round(w * k))
  const alto = Math.max(1, Math.round(h * k))
  const hay = demo._estela
  // The pieces serve until the size changes: a box of 320 × 224 at a pixel ratio of 2 asks for 640
  // × 448. A change of size loses the trail.
  if (hay?.nueva.width === ancho && hay.nueva.height === alto) return hay
  soltarEstela(demo)
  const muestras = R.getContext().getContextAttributes()?.antialias ? 4 : 0
  // Only this one has a scene drawn into it and needs depth and smooth edges; `suma` takes flat
  // pictures.
  const nueva = crearLamina(ancho, alto, { profundidad: true, muestras })
  const suma = crearLamina(ancho, alto)
  demo._estela = {
    nueva,
    suma,
    mezcla: pase(nueva, { blending: NormalBlending, transparent: true }),
    copia: pase(suma),
  }
  return demo._estela
}

const zona = new Vector4()

/** Draws the scene through its trail into `destino`, whose viewport is the picture's box. `queda`: 0..1 */
export function dibujarEstela(
  demo: Demo,
  R: WebGLRenderer,
  destino: WebGLRenderTarget | null,
  caja: Caja,
  fondo: Color,
  queda: number,
): void {
  const e = piezas(demo, R, caja)
  R.getViewport(zona)
  R.setScissorTest(false)
  R.setRenderTarget(e.nueva)
  R.setClearColor(fondo, 1)
  R.clear()
  demo._dibujarEscena(R)
  // With `queda` at 0.75 the new picture counts 0.25 and the sum keeps 0.75 of itself, so a
  // picture fades from 0.25 to 0.19 to 0.14. The first one covers `suma` whole.
  e.mezcla.uniforms.alfa.value = demo._rtListo ? 1 - queda : 1
  R.setRenderTarget(e.suma)
  cubrir(R, e.mezcla)
  demo._rtListo = true
  R.setRenderTarget(destino)
  R.setViewport(zona)
  // The final copy may touch nothing outside the picture's box.
  R.setScissor(zona)
  R.setScissorTest(true)
  cubrir(R, e.copia)
}

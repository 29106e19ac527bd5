// The tile that fades lay over a scene's picture: black takes light away, white adds it.
import { AddEquation, type ShaderMaterial, type WebGLRenderer } from 'three'
import { crearPase, cubrir } from '../comun/pantalla_completa'
import type { Demo } from './demo'
import { RESTAR } from './sombras'

/** A grey of strength `uShade` on top of the picture, or off it. */
export const matFundido = (blanco: boolean): ShaderMaterial =>
  crearPase({
    uniforms: { uShade: { value: 0 } },
    fragmentShader: 'uniform float uShade; void main() { gl_FragColor = vec4(vec3(uShade), 1.0); }',
    ...RESTAR,
    ...(blanco ? { blendEquation: AddEquation } : {}),
  })

/** `fuerza`: 0..1 */
export function dibujarFundido(demo: Demo, R: WebGLRenderer, blanco: boolean, fuerza: number): void {
  if (fuerza <= 0) return
  const material = blanco ? demo._matBlanco : demo._matNegro
  material.uniforms.uShade.value = fuerza
  cubrir(R, material, R.render, demo._mallaFundido)
}

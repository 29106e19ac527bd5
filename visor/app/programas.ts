// The renderer asks every new shader for its three logs, and each question waits for the graphics card. Shaders that
// could be linked have nothing to tell: only of the others the logs are fetched.
import type { WebGLRenderer } from 'three'

export function preguntarMenos(R: WebGLRenderer): void {
  const gl = R.getContext()
  const delPrograma = gl.getProgramInfoLog.bind(gl)
  const deLaParte = gl.getShaderInfoLog.bind(gl)
  /** The program that was asked about last is sound; the renderer goes on to its parts. */
  let sano = false
  gl.getProgramInfoLog = p => {
    sano = gl.getProgramParameter(p, gl.LINK_STATUS) === true
    return sano ? '' : delPrograma(p)
  }
  gl.getShaderInfoLog = s => (sano ? '' : deLaParte(s))
}

// The renderer that feeds the headset, once the page has named it.
import type { WebGLRenderer } from 'three'

let conocido: WebGLRenderer | null = null

export const renderer = (): WebGLRenderer | null => conocido
export function ponerRenderer(R: WebGLRenderer): void {
  conocido = R
}

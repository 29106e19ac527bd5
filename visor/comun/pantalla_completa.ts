// For whoever works on the finished picture: targets that hold it just as the screen does, and passes that cover
// the whole of one.
import {
  BufferAttribute,
  BufferGeometry,
  Color,
  LinearFilter,
  type Material,
  Mesh,
  type NearestFilter,
  NoBlending,
  OrthographicCamera,
  ShaderMaterial,
  type ShaderMaterialParameters,
  SRGBColorSpace,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'

const NEGRO = new Color(0)

export interface OpcionesLamina {
  /** Depth and stencil, for a target that a scene is drawn into. */
  profundidad?: boolean
  /** Samples of each pixel's edges. */
  muestras?: number
  filtro?: typeof LinearFilter | typeof NearestFilter
}

/**
 * A target that the renderer treats like a headset's screen: materials write display colours into it with the
 * very shaders that they use on the canvas, so nothing is compiled anew and half-transparent layers mix alike.
 */
export function crearLamina(ancho: number, alto: number, op: OpcionesLamina = {}): WebGLRenderTarget {
  const { profundidad = false, muestras = 0, filtro = LinearFilter } = op
  const lamina = new WebGLRenderTarget(ancho, alto, {
    depthBuffer: profundidad,
    stencilBuffer: profundidad,
    samples: muestras,
    magFilter: filtro,
    minFilter: filtro,
    generateMipmaps: false,
    colorSpace: SRGBColorSpace,
    // Colours come encoded; the graphics card must not encode them again.
    internalFormat: 'RGBA8',
  })
  return Object.assign(lamina, { isXRRenderTarget: true })
}

/** What the renderer was set to. */
const antes = {
  destino: null as WebGLRenderTarget | null,
  xr: true,
  autoClear: true,
  color: new Color(),
  alfa: 1,
}

/** Has a flat picture drawn over black, whatever a headset shows; the renderer is left as it was, also after a failure. */
export function filmar(
  R: WebGLRenderer,
  lamina: WebGLRenderTarget,
  dibujar: (R: WebGLRenderer) => void,
): void {
  antes.destino = R.getRenderTarget()
  antes.xr = R.xr.enabled
  antes.autoClear = R.autoClear
  antes.alfa = R.getClearAlpha()
  R.getClearColor(antes.color)
  try {
    R.xr.enabled = false
    R.autoClear = true
    R.setClearColor(NEGRO, 1)
    R.setRenderTarget(lamina)
    dibujar(R)
  } finally {
    R.xr.enabled = antes.xr
    R.autoClear = antes.autoClear
    R.setClearColor(antes.color, antes.alfa)
    R.setRenderTarget(antes.destino)
    antes.destino = null
  }
}

/** Whether a target holds display colours; the canvas itself, null, does. */
export const guardaPantalla = (d: WebGLRenderTarget | null): boolean =>
  d === null || ('isXRRenderTarget' in d && d.isXRRenderTarget === true)

const VERTICE = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = vec4(position.xy, 0.0, 1.0);
}
`

/** A material for such a pass: `vUv` runs over the picture, v up; what it writes stays as it is. */
export const crearPase = (op: ShaderMaterialParameters): ShaderMaterial =>
  new ShaderMaterial({
    vertexShader: VERTICE,
    depthTest: false,
    depthWrite: false,
    toneMapped: false,
    blending: NoBlending,
    ...op,
  })

/** One triangle that reaches beyond the screen on two sides. */
const geometria = new BufferGeometry()
geometria.setAttribute('position', new BufferAttribute(new Float32Array([-1, -1, 0, 3, -1, 0, -1, 3, 0]), 3))
geometria.setAttribute('uv', new BufferAttribute(new Float32Array([0, 0, 2, 0, 0, 2]), 2))

const malla = new Mesh(geometria)
malla.frustumCulled = false
malla.matrixAutoUpdate = false
const camara = new OrthographicCamera(-1, 1, 1, -1, 0, 1)

/**
 * Draws a pass over all of the bound target, without clearing it. The renderer's count of draw calls goes on
 * counting the frame. `render` may stand in for the renderer's own.
 */
export function cubrir(
  R: WebGLRenderer,
  material: Material,
  render: WebGLRenderer['render'] = R.render,
  forma: Mesh = malla,
): void {
  const limpia = R.autoClear
  const reinicia = R.info.autoReset
  const xr = R.xr.enabled
  R.autoClear = false
  R.info.autoReset = false
  R.xr.enabled = false
  forma.material = material
  try {
    render.call(R, forma, camara)
  } finally {
    R.autoClear = limpia
    R.info.autoReset = reinicia
    R.xr.enabled = xr
  }
}

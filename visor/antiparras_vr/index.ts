// The last colour step of every material: the player's image settings, and in a headset the goggles that he wears.
// While neither is wanted the materials go without the step.
import {
  AdditiveBlending,
  type Blending,
  CustomToneMapping,
  Material,
  MultiplyBlending,
  NoToneMapping,
  ShaderChunk,
  SubtractiveBlending,
  type WebGLRenderer,
} from 'three'
import { ajustes, EJE, LUMA } from '../ajustes_imagen'

export type Antiparras = 'nvg' | 'termica' | null

/** Exposures that mean goggles instead of settings. */
const DE_ANTIPARRAS = { nvg: 1, termica: 2 } as const
/** From here on the exposure holds settings. */
const DE_AJUSTES = 2.5

const PROPIO = 'vec3 CustomToneMapping( vec3 color ) { return color; }'

const PASO = /* glsl */ `
vec3 CustomToneMapping(vec3 color) {
  vec3 a;
  if (toneMappingExposure >= ${DE_AJUSTES.toFixed(1)}) {
    float v = toneMappingExposure - 3.0;
    float s = floor(v / 81.0 + 0.001);
    float novenos = floor(v / 9.0 + 0.001);
    float c = novenos - 9.0 * s;
    float b = floor(v - 9.0 * novenos + 0.5);
    a = pow(pow(max(color, 0.0), vec3(1.0 / 2.2)), vec3(pow(0.85, b - 2.0)));
    a = (a - ${EJE}) * (1.0 + (c - 2.0) * 0.15) + ${EJE};
    float l = dot(a, vec3(${LUMA.join(', ')}));
    a = l + (a - l) * (1.0 + (s - 2.0) * 0.25);
  } else {
    float m = pow(max(max(color.r, color.g), max(color.b, 0.0)), 1.0 / 2.2);
    if (toneMappingExposure < 1.5) {
      a = min(1.0, 2.0 * m) * vec3(0.25, 0.75, 0.2) + vec3(0.05, 0.14, 0.04);
    } else {
      m *= 4.0 / 3.0;
      a = vec3(min(1.0, 0.5 * m + 0.0645) + 0.314, 0.25 * m, 0.25 * m);
    }
  }
  return pow(clamp(a, 0.0, 1.0), vec3(2.2));
}
`

/** Before the first material is compiled that has the step. */
function instalar(): void {
  const antes = ShaderChunk.tonemapping_pars_fragment
  const ahora = antes.replace(PROPIO, PASO)
  if (ahora === antes) console.warn('antiparras: the renderer has no colour step of ours to fill')
  ShaderChunk.tonemapping_pars_fragment = ahora
}
instalar()

/**
 * What only adds to the picture behind it, or takes from it, goes without the step: there black means nothing, and
 * with less contrast it would become a grey veil.
 */
const SOBRE_OTRO = new Set<Blending>([AdditiveBlending, SubtractiveBlending, MultiplyBlending])
Object.defineProperty(Material.prototype, 'toneMapped', {
  configurable: true,
  get(this: Material & { _toneMapped: boolean }) {
    return this._toneMapped && !SOBRE_OTRO.has(this.blending)
  },
  set(this: Material & { _toneMapped: boolean }, v: boolean) {
    this._toneMapped = v
  },
})

/** After every change of the settings, of the goggles, and when the headset starts or stops showing. */
export function antiparrasVR(R: WebGLRenderer, filtro: Antiparras): void {
  const puestas = R.xr.isPresenting ? filtro : null
  const tono = puestas || !ajustes.neutro ? CustomToneMapping : NoToneMapping
  if (R.toneMapping !== tono) R.toneMapping = tono
  if (puestas) R.toneMappingExposure = DE_ANTIPARRAS[puestas]
  else if (!ajustes.neutro) R.toneMappingExposure = ajustes.exposicion
}

/** For a view that shows part of the picture with settings of its own: does nothing while goggles are shown. */
export function ponerExposicion(R: WebGLRenderer, exposicion: number): void {
  if (R.toneMapping === CustomToneMapping && R.toneMappingExposure >= DE_AJUSTES)
    R.toneMappingExposure = exposicion
}

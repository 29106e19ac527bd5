// The last colour step of every material: the player's image settings, and in a headset the goggles that he wears.
// While neither is wanted the materials go without the step.
import {
  AdditiveBlending,
  type Blending,
  Color,
  CustomToneMapping,
  Material,
  MultiplyBlending,
  NoToneMapping,
  Scene,
  ShaderChunk,
  SubtractiveBlending,
  type WebGLRenderer,
} from 'three'
import { ajustes, colorDe, contrasteDe, EJE, EXPOSICION_NEUTRA, gammaDe, LUMA } from '../ajustes_imagen'
import { guardaPantalla } from '../comun/pantalla_completa'
import { limitar } from '../comun/unidades'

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

// ---------------------------------------------------------------- background

const GAMMA = 2.2
const aPantalla = (v: number) => Math.max(v, 0) ** (1 / GAMMA)
const aLineal = (v: number) => limitar(v, 0, 1) ** GAMMA

/** The same step for a colour that no material draws. */
function tonar(exposicion: number, c: Color, da: Color): Color {
  if (exposicion === EXPOSICION_NEUTRA) return da.copy(c)
  if (exposicion < DE_AJUSTES) {
    const m = aPantalla(Math.max(c.r, c.g, c.b))
    const t = (m * 4) / 3
    if (exposicion < 1.5)
      da.setRGB(0.25, 0.75, 0.2)
        .multiplyScalar(Math.min(1, 2 * m))
        .add(VERDOR)
    else da.setRGB(Math.min(1, 0.5 * t + 0.0645) + 0.314, 0.25 * t, 0.25 * t)
  } else {
    const gamma = gammaDe(ajustes.paso('brillo'))
    const contraste = contrasteDe(ajustes.paso('contraste'))
    const color = colorDe(ajustes.paso('color'))
    const r = (aPantalla(c.r) ** gamma - EJE) * contraste + EJE
    const g = (aPantalla(c.g) ** gamma - EJE) * contraste + EJE
    const b = (aPantalla(c.b) ** gamma - EJE) * contraste + EJE
    const l = LUMA[0] * r + LUMA[1] * g + LUMA[2] * b
    da.setRGB(l + (r - l) * color, l + (g - l) * color, l + (b - l) * color)
  }
  return da.setRGB(aLineal(da.r), aLineal(da.g), aLineal(da.b))
}
const VERDOR = new Color(0.05, 0.14, 0.04)

/** The colour that a scene was given, and the one that it has while it is drawn. */
const fondos = new WeakMap<Scene, { propio: Color; tonado: Color }>()

// A background is cleared, not drawn: without the step it would show as a hole between what is.
Scene.prototype.onBeforeRender = function (this: Scene, R: WebGLRenderer) {
  const { background: fondo } = this
  if (R.toneMapping !== CustomToneMapping || !(fondo instanceof Color)) return
  if (!guardaPantalla(R.getRenderTarget())) return
  let suyo = fondos.get(this)
  if (!suyo) fondos.set(this, (suyo = { propio: fondo, tonado: new Color() }))
  // It still has that one when its last drawing failed.
  if (fondo !== suyo.tonado) suyo.propio = fondo
  this.background = tonar(R.toneMappingExposure, suyo.propio, suyo.tonado)
}
Scene.prototype.onAfterRender = function (this: Scene) {
  const suyo = fondos.get(this)
  if (suyo && this.background === suyo.tonado) this.background = suyo.propio
}

// ---------------------------------------------------------------- what is wanted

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

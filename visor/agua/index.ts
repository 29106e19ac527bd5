// What the eye sees under water: the picture in strips of two lines, each pushed up or down by a wave that runs
// through them, and tinted by the water's colour.
import { SRGBColorSpace, type Texture, Vector2, Vector3, type WebGLRenderer, WebGLRenderTarget } from 'three'
import { crearLamina, crearPase, cubrir, guardaPantalla } from '../comun/pantalla_completa'
import type { Actor } from '../comun/tipos_nivel'
import { FPS, MM } from '../comun/unidades'

type Punto = Pick<Vector3, 'x' | 'y' | 'z'>

export interface ZonaAgua {
  /** Metres. */
  caja: { min: Punto; max: Punto }
  /** What the picture's channels are multiplied by. */
  color: readonly [r: number, g: number, b: number]
  tipo: string
}

/** Tints by the type of actor, where 128 is 1. */
const TINTE_AGUA = [100, 128, 120]
const TINTES = new Map([
  ['WT_AREA', TINTE_AGUA],
  ['WT_AREA2', TINTE_AGUA],
  ['WT_VIEW', TINTE_AGUA],
  ['FURNACE', [64, 10, 10]],
])

const numeros = (v: readonly unknown[] | undefined) => (v ?? []).filter(x => typeof x === 'number')

/** The zones among a stage's actors; those that come with an event of the script have none. */
export function zonasAguaDe(actores: readonly Actor[]): ZonaAgua[] {
  return actores.flatMap(({ tipo, evento, opts }) => {
    const propio = TINTES.get(tipo)
    const b = numeros(opts.b)
    if (!propio || evento || b.length < 6) return []
    const c = numeros(opts.c)
    const [r, g, a] = c.length < 3 ? propio : c
    const esquina = (f: typeof Math.min): Punto =>
      new Vector3(f(b[0], b[3]), f(b[1], b[4]), f(b[2], b[5])).multiplyScalar(MM)
    return [
      { caja: { min: esquina(Math.min), max: esquina(Math.max) }, color: [r / 128, g / 128, a / 128], tipo },
    ]
  })
}

const dentro = (p: Punto, { min, max }: ZonaAgua['caja']) =>
  p.x >= min.x && p.x <= max.x && p.y >= min.y && p.y <= max.y && p.z >= min.z && p.z <= max.z

/** The first zone round a point in metres. */
export function zonaEn(p: Punto, zonas: readonly ZonaAgua[]): ZonaAgua | null {
  for (const z of zonas) if (dentro(p, z.caja)) return z
  return null
}

/** Steps of the wave's table; strips of two lines on the console's screen, and how far they move. */
const PASOS = 32
const FRANJAS = 112
const ALTURA = 4 / 224

const FRAGMENTO = /* glsl */ `
uniform sampler2D tFuente;
uniform bool uCodificada;
uniform vec3 uTinte;
uniform float uPaso;
varying vec2 vUv;
void main() {
  float franja = floor((1.0 - vUv.y) * ${FRANJAS}.0);
  float d = sin((franja + uPaso) * ${((2 * Math.PI) / PASOS).toFixed(8)}) * ${ALTURA.toFixed(8)};
  vec4 c = texture2D(tFuente, vec2(vUv.x, clamp(vUv.y + d, 0.0, 1.0)));
  if (uCodificada) c = sRGBTransferEOTF(c);
  gl_FragColor = vec4(c.rgb * uTinte, 1.0);
  #include <colorspace_fragment>
}
`

export class VistaAgua {
  /** Where the wave stands, 0..31. */
  paso = 0
  private resto = 0
  private imagen: WebGLRenderTarget | null = null
  private cine: WebGLRenderTarget | null = null
  private readonly tam = new Vector2()
  private readonly material = crearPase({
    name: 'agua',
    fragmentShader: FRAGMENTO,
    uniforms: {
      tFuente: { value: null },
      uCodificada: { value: false },
      uTinte: { value: new Vector3(1, 1, 1) },
      uPaso: { value: 0 },
    },
  })

  /** `muestras`: samples of each pixel's edges in the picture that is to be waved. */
  constructor(private readonly op: { muestras?: number } = {}) {}

  zonaEn = zonaEn

  /**
   * The target that the scene is to be drawn into. It holds the picture as the screen would, so the materials use
   * the shaders that they have, and a dive doesn't stall.
   */
  preparar(R: WebGLRenderer): WebGLRenderTarget {
    const { x, y } = R.getDrawingBufferSize(this.tam)
    if (this.imagen?.width !== x || this.imagen.height !== y) {
      this.imagen?.dispose()
      this.imagen = crearLamina(Math.max(1, x), Math.max(1, y), { ...this.op, profundidad: true })
    }
    return this.imagen
  }

  avanzar(dt: number): void {
    this.resto += dt * FPS
    const n = Math.floor(this.resto)
    this.resto -= n
    this.paso = (this.paso + n) % PASOS
  }

  /** Shows what was drawn into that target on the screen. */
  mostrar(R: WebGLRenderer, dt: number, zona: ZonaAgua): void {
    if (!this.imagen) return
    this.avanzar(dt)
    R.autoClear = true
    R.setScissorTest(false)
    this.aplicar(R, this.imagen.texture, null, zona)
  }

  /** For the cinema in a headset: answers a second target with the watery picture of `origen`. */
  sobre(R: WebGLRenderer, origen: WebGLRenderTarget, zona: ZonaAgua, dt: number): WebGLRenderTarget {
    this.avanzar(dt)
    const { width, height, texture } = origen
    if (
      this.cine?.width !== width ||
      this.cine.height !== height ||
      this.cine.texture.type !== texture.type ||
      guardaPantalla(this.cine) !== guardaPantalla(origen)
    ) {
      this.cine?.dispose()
      this.cine = guardaPantalla(origen)
        ? crearLamina(width, height)
        : new WebGLRenderTarget(width, height, { type: texture.type, depthBuffer: false })
    }
    this.aplicar(R, texture, this.cine, zona)
    return this.cine
  }

  /** The watery picture of any texture in any target; null is the screen. */
  aplicar(R: WebGLRenderer, tex: Texture, destino: WebGLRenderTarget | null, zona: ZonaAgua): void {
    const { uniforms: u } = this.material
    u.tFuente.value = tex
    // Other pictures in these colours are decoded by the graphics card.
    u.uCodificada.value = tex.colorSpace === SRGBColorSpace && tex.internalFormat === 'RGBA8'
    u.uTinte.value.fromArray(zona.color)
    u.uPaso.value = this.paso
    const antes = R.getRenderTarget()
    const xr = R.xr.enabled
    R.xr.enabled = false
    R.setRenderTarget(destino)
    cubrir(R, this.material)
    R.setRenderTarget(destino ? antes : null)
    R.xr.enabled = xr
  }

  /** Frees the targets; the next dive makes them again. */
  soltar(): void {
    this.imagen?.dispose()
    this.cine?.dispose()
    this.imagen = this.cine = null
  }
}

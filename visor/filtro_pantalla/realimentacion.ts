// Draws the blur of level scripts: the new picture, and over it the last one, bent and half transparent.
import {
  AddEquation,
  BufferAttribute,
  BufferGeometry,
  CustomBlending,
  DoubleSide,
  Mesh,
  OneFactor,
  OneMinusSrcAlphaFactor,
  ReverseSubtractEquation,
  type ShaderMaterial,
  SrcAlphaFactor,
  type Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { type BlurGuion, type Grilla, PANTALLA } from '../blur_guion'
import { crearLamina, crearPase, cubrir, type OpcionesLamina } from '../comun/pantalla_completa'

/** How the last picture is laid over the new one, by the grid's mode. */
const MEZCLAS = [
  { alfa: 0.5, ecuacion: AddEquation, destino: OneMinusSrcAlphaFactor },
  { alfa: 1, ecuacion: AddEquation, destino: OneFactor },
  { alfa: 1, ecuacion: ReverseSubtractEquation, destino: OneFactor },
  { alfa: 0.25, ecuacion: AddEquation, destino: OneFactor },
] as const

/** The console cuts each quad from its upper right to its lower left corner. */
const INDICE = [0, 1, 3, 4].flatMap(a => {
  const [b, c, d] = [a + 1, a + 3, a + 4]
  return [a, b, c, b, d, c]
})

const FRAGMENTO = /* glsl */ `
uniform sampler2D tFuente;
uniform float uAlfa;
varying vec2 vUv;
void main() {
  gl_FragColor = vec4(texture2D(tFuente, vUv).rgb, uAlfa);
}
`

export class Realimentacion {
  private mezcla: WebGLRenderTarget | null = null
  private anterior: WebGLRenderTarget | null = null
  private hayAnterior = false
  private readonly forma = new Mesh(new BufferGeometry())
  private readonly pos = new BufferAttribute(new Float32Array(27), 3)
  private readonly uv = new BufferAttribute(new Float32Array(18), 2)
  private readonly velo: ShaderMaterial = crearPase({
    fragmentShader: FRAGMENTO,
    uniforms: { tFuente: { value: null }, uAlfa: { value: 0.5 } },
    side: DoubleSide,
    transparent: true,
    forceSinglePass: true,
    blending: CustomBlending,
    blendSrc: SrcAlphaFactor,
  })

  constructor(private readonly blur: BlurGuion) {
    const { geometry } = this.forma
    geometry.setAttribute('position', this.pos)
    geometry.setAttribute('uv', this.uv)
    geometry.setIndex(INDICE)
    this.forma.frustumCulled = false
  }

  /**
   * Answers the picture to be shown. `atar` and `render` are the renderer's own, past the redirection; `copia`
   * lays the captured picture into the bound target.
   */
  dibujar(
    R: WebGLRenderer,
    captura: WebGLRenderTarget,
    copia: ShaderMaterial,
    op: OpcionesLamina,
    atar: (d: WebGLRenderTarget) => void,
    render: WebGLRenderer['render'],
  ): Texture {
    const { width, height } = captura
    if (this.mezcla?.width !== width || this.mezcla.height !== height) this.soltar()
    const mezcla = (this.mezcla ??= crearLamina(width, height, op))
    const anterior = (this.anterior ??= crearLamina(width, height, op))
    const tic = this.blur.tic(performance.now())
    const geo = this.blur.actual?.geo
    atar(mezcla)
    cubrir(R, copia, render)
    if (geo && this.hayAnterior) {
      this.colocar(geo)
      this.velo.uniforms.tFuente.value = anterior.texture
      cubrir(R, this.velo, render, this.forma)
    }
    if (tic) {
      this.mezcla = anterior
      this.anterior = mezcla
      this.hayAnterior = true
    }
    return mezcla.texture
  }

  private colocar({ pos, tex, abr }: Grilla): void {
    const { ancho, alto } = PANTALLA
    for (let i = 0; i < 9; i++) {
      this.pos.setXY(i, (pos[i * 2] / ancho) * 2 - 1, 1 - (pos[i * 2 + 1] / alto) * 2)
      this.uv.setXY(i, tex[i * 2] / ancho, 1 - tex[i * 2 + 1] / alto)
    }
    this.pos.needsUpdate = true
    this.uv.needsUpdate = true
    const { alfa, ecuacion, destino } = MEZCLAS[abr]
    this.velo.uniforms.uAlfa.value = alfa
    this.velo.blendEquation = ecuacion
    this.velo.blendDst = destino
  }

  soltar(): void {
    this.mezcla?.dispose()
    this.anterior?.dispose()
    this.mezcla = this.anterior = null
    this.hayAnterior = false
  }
}

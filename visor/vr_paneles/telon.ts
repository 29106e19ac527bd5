// A screen in the room for a picture of its own: it is drawn once, flat, whatever the headset does with the rest.
import {
  Mesh,
  PlaneGeometry,
  ShaderMaterial,
  type Texture,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import { crearLamina, filmar } from '../comun/pantalla_completa'
import { ASPECTO, type Revelado } from '../demo'

/** Looks, by their number in the shader; 0 leaves the picture as it is. */
const REVELADOS: Record<Revelado, number> = { gris: 1, sepia: 2, nvg: 3, termica: 4 }

/** The picture holds display colours, and they stay what they are. */
const VERTICE = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = uv;
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`
const FRAGMENTO = /* glsl */ `
uniform sampler2D tFuente;
uniform int uRevelado;
varying vec2 vUv;
void main() {
  vec3 c = clamp(texture2D(tFuente, vUv).rgb, 0.0, 1.0);
  float l = dot(c, vec3(0.299, 0.587, 0.114));
  float m = max(max(c.r, c.g), c.b);
  if (uRevelado == 1) c = vec3(l);
  else if (uRevelado == 2) c = mix(c, l * vec3(1.07, 0.74, 0.43), 0.9);
  else if (uRevelado == 3) c = min(1.0, 2.0 * m) + vec3(0.22, 0.47, 0.157);
  else if (uRevelado == 4) {
    m *= 4.0 / 3.0;
    c = vec3(min(1.0, 0.5 * m + 0.0645) + 0.314, 0.25 * m, 0.25 * m);
  }
  // Goggles show the lines of their display.
  if (uRevelado > 2 && mod(floor((1.0 - vUv.y) * 224.0), 2.0) < 0.5) c *= 0.75;
  gl_FragColor = vec4(clamp(c, 0.0, 1.0), 1.0);
}
`

export class Telon {
  /** `ancho` in metres. */
  readonly malla: Mesh<PlaneGeometry, ShaderMaterial>
  private lamina: WebGLRenderTarget | null = null

  /** `pixeles`: width of the picture. */
  constructor(
    readonly ancho: number,
    private readonly pixeles: number,
    orden: number,
  ) {
    this.malla = new Mesh(
      new PlaneGeometry(ancho, this.alto),
      new ShaderMaterial({
        uniforms: { tFuente: { value: null }, uRevelado: { value: 0 } },
        vertexShader: VERTICE,
        fragmentShader: FRAGMENTO,
        depthTest: false,
        depthWrite: false,
        toneMapped: false,
      }),
    )
    this.malla.renderOrder = orden
    this.malla.frustumCulled = false
  }

  get alto(): number {
    return this.ancho / ASPECTO
  }

  /** Has the picture drawn, over black. */
  filmar(R: WebGLRenderer, dibujar: (R: WebGLRenderer) => void): WebGLRenderTarget {
    const { pixeles } = this
    this.lamina ??= crearLamina(pixeles, Math.round(pixeles / ASPECTO), { profundidad: true, muestras: 4 })
    filmar(R, this.lamina, dibujar)
    return this.lamina
  }

  /** Without a picture it is black. */
  mostrar(imagen: Texture | null, revelado: Revelado | null = null): void {
    const { uniforms: u } = this.malla.material
    u.tFuente.value = imagen
    u.uRevelado.value = revelado ? REVELADOS[revelado] : 0
  }
}

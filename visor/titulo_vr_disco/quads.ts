// Pieces as quads of the graphics processor, hung under a headset panel: textures go up once, and from then on only
// places, crops and colours change.
import {
  AddEquation,
  CustomBlending,
  DataTexture,
  Group,
  Mesh,
  NearestFilter,
  NoBlending,
  NormalBlending,
  OneFactor,
  PlaneGeometry,
  ReverseSubtractEquation,
  RGBAFormat,
  ShaderMaterial,
  UnsignedByteType,
  Vector3,
  Vector4,
} from 'three'
import { ALTO, ANCHO, type Color, OPACO, RESTA, texVacia } from '../titulo'
import { type Pieza, pieza, recortar, type TexturaPieza, VELO } from './piezas'

/** The panel shows 240 lines; the frame begins this far down. */
const LINEAS = 240
const MARGEN = 8

const VERTICE = /* glsl */ `
varying vec2 vUv;
void main() {
  vUv = vec2(uv.x, 1.0 - uv.y);
  gl_Position = projectionMatrix * modelViewMatrix * vec4(position, 1.0);
}
`
/** `uParte`: left, top, right and bottom of the texture's part, rows running down. */
const FRAGMENTO = /* glsl */ `
uniform sampler2D uTex;
uniform vec4 uParte;
uniform vec3 uArriba;
uniform vec3 uAbajo;
uniform float uAlfa;
varying vec2 vUv;
void main() {
  vec4 t = texture2D(uTex, mix(uParte.xy, uParte.zw, vUv));
  if (t.a < 0.5) discard;
  gl_FragColor = vec4(min(t.rgb * mix(uArriba, uAbajo, vUv.y) / 128.0, 1.0), uAlfa);
}
`

export class Quad extends Mesh<PlaneGeometry, ShaderMaterial> {
  /** Blend mode in force; −1 before the first. */
  modo = -1
  readonly tex = { value: null as DataTexture | null }
  readonly parte = { value: new Vector4() }
  readonly arriba = { value: new Vector3() }
  readonly abajo = { value: new Vector3() }
  readonly alfa = { value: 1 }

  constructor(plano: PlaneGeometry) {
    const material = new ShaderMaterial({
      vertexShader: VERTICE,
      fragmentShader: FRAGMENTO,
      transparent: true,
      depthTest: false,
      depthWrite: false,
      fog: false,
      toneMapped: false,
    })
    super(plano, material)
    const { tex, parte, arriba, abajo, alfa } = this
    Object.assign(material.uniforms, {
      uTex: tex,
      uParte: parte,
      uArriba: arriba,
      uAbajo: abajo,
      uAlfa: alfa,
    })
    this.frustumCulled = false
    this.visible = false
    this.userData.sinColision = true
  }

  /** No pointing ray hits it: the panel behind it answers for all. */
  override raycast(): void {}
}

const negro: Color = [0, 0, 0]

export class Quads {
  readonly grupo = new Group()
  readonly todos: Quad[] = []
  /** How many show something. */
  usados = 0
  private readonly plano = new PlaneGeometry(1, 1)
  private readonly subidas = new Set<TexturaPieza>()
  private readonly blanca: TexturaPieza = texVacia(1, 1)
  /** Opaque black wherever nothing else draws. */
  private readonly fondo = pieza(this.blanca, 0, 0, ANCHO, ALTO, negro)

  constructor() {
    this.grupo.visible = false
    this.blanca.d.fill(255)
  }

  /** The picture's copy on the graphics processor, made once. */
  texGPU(t: TexturaPieza): DataTexture {
    if (t.gpu) return t.gpu
    const gpu = new DataTexture(new Uint8Array(t.d), t.w, t.h, RGBAFormat, UnsignedByteType)
    gpu.magFilter = gpu.minFilter = NearestFilter
    gpu.generateMipmaps = false
    gpu.flipY = false
    gpu.needsUpdate = true
    this.subidas.add(t)
    t.gpu = gpu
    return gpu
  }

  quadGPU(i: number): Quad {
    while (this.todos.length <= i) {
      const q = new Quad(this.plano)
      this.todos.push(q)
      this.grupo.add(q)
    }
    return this.todos[i]
  }

  modoGPU(material: ShaderMaterial, m: number): void {
    if (m === OPACO) material.blending = NoBlending
    else if (m === VELO) material.blending = NormalBlending
    else {
      material.blending = CustomBlending
      material.blendSrc = material.blendDst = OneFactor
      material.blendEquation = m === RESTA ? ReverseSubtractEquation : AddEquation
    }
  }

  /** Lays a list out, back first; draw order begins just above `base`. */
  poner(piezas: readonly Pieza[], base: number): void {
    this.usados = 0
    this.agregar(this.fondo, base)
    for (const p of piezas) this.agregar(p, base)
    for (let i = this.usados; i < this.todos.length; i++) this.todos[i].visible = false
  }

  private agregar(entera: Pieza, base: number): void {
    const p = recortar(entera)
    const t = p && (p.m === VELO ? this.blanca : p.t)
    if (!p || !t) return
    const q = this.quadGPU(this.usados)
    q.tex.value = this.texGPU(t)
    q.parte.value.set(p.sx / t.w, p.sy / t.h, (p.sx + p.sw) / t.w, (p.sy + p.sh) / t.h)
    q.arriba.value.set(...p.c)
    q.abajo.value.set(...p.c2)
    q.alfa.value = p.m === VELO ? (p.a ?? 1) : 1
    if (q.modo !== p.m) {
      q.modo = p.m
      this.modoGPU(q.material, p.m)
    }
    q.position.set((p.x + p.w / 2) / ANCHO - 0.5, 0.5 - (p.y + MARGEN + p.h / 2) / LINEAS, 0)
    q.scale.set(p.w / ANCHO, p.h / LINEAS, 1)
    q.renderOrder = base + 0.1 + this.usados * 0.001
    q.visible = true
    this.usados++
  }

  dispose(): void {
    this.grupo.removeFromParent()
    this.grupo.clear()
    for (const q of this.todos) q.material.dispose()
    this.todos.length = 0
    this.usados = 0
    this.plano.dispose()
    for (const t of this.subidas) {
      t.gpu?.dispose()
      t.gpu = undefined
    }
    this.subidas.clear()
  }
}

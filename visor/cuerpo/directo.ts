// Draws characters into shadow maps without the renderer, whose way to a handful of meshes is longer than theirs to
// the graphics card. All bones are sent at once, and a map takes one call for all who look alike. This has to know of
// everything that is changed here and read by the renderer.
import {
  type BufferAttribute,
  type BufferGeometry,
  type Material,
  type Matrix4,
  ShaderChunk,
  type WebGLRenderer,
  type WebGLRenderTarget,
} from 'three'
import type { Figura } from './figura'
import { PUNTO, type Silueta } from './silueta'

/** What a map shows. */
export interface Vista {
  readonly mapa: WebGLRenderTarget
  /** From the world to the map. */
  readonly matriz: Matrix4
  readonly dentro: readonly Figura[]
}

/** Numbers of a matrix, and bytes of a number. */
const MATRIZ = 16
const NUMERO = Float32Array.BYTES_PER_ELEMENT
/** Matrices that are sent at once, on cards that take so many: those of sixty characters. */
const CUPO = 1024

const VERTICE = (cupo: number) => /* glsl */ `#version 300 es
  layout(location = 0) in vec4 punto;
  layout(std140) uniform Matrices { mat4 matrices[${cupo}]; };
  // The map's matrix; the first bone of the first character; bones of each.
  uniform ivec3 lugar;
  out highp float hondo;
  void main() {
    int hueso = lugar.y + gl_InstanceID * lugar.z + int(punto.w);
    gl_Position = matrices[lugar.x] * (matrices[hueso] * vec4(punto.xyz, 1.0));
    hondo = 0.5 * gl_Position.z + 0.5;
  }`

const FRAGMENTO = /* glsl */ `#version 300 es
  precision highp float;
  ${ShaderChunk.packing}
  in highp float hondo;
  out vec4 texel;
  void main() {
    texel = packDepthToRGBA(hondo);
  }`

interface Programa {
  programa: WebGLProgram
  lugar: WebGLUniformLocation | null
}

function compilar(gl: WebGL2RenderingContext, cupo: number): Programa {
  const programa = gl.createProgram()
  for (const [tipo, codigo] of [
    [gl.VERTEX_SHADER, VERTICE(cupo)],
    [gl.FRAGMENT_SHADER, FRAGMENTO],
  ] as const) {
    const s = gl.createShader(tipo)
    if (!s) continue
    gl.shaderSource(s, codigo)
    gl.compileShader(s)
    gl.attachShader(programa, s)
    gl.deleteShader(s)
  }
  gl.linkProgram(programa)
  // It stays bound: nobody else has uniform buffers.
  gl.bindBufferBase(gl.UNIFORM_BUFFER, 0, gl.createBuffer())
  gl.bufferData(gl.UNIFORM_BUFFER, cupo * MATRIZ * NUMERO, gl.DYNAMIC_DRAW)
  return { programa, lugar: gl.getUniformLocation(programa, 'lugar') }
}

/** A character's vertices on the card, the same for all of his copies. */
interface Malla {
  vertices: WebGLVertexArrayObject
  cuantos: number
  tipo: number
}

const enTarjeta = (p: unknown): p is { __webglFramebuffer: WebGLFramebuffer } =>
  typeof p === 'object' && p !== null && '__webglFramebuffer' in p

export class Directo {
  private readonly gl: WebGL2RenderingContext
  private programa: Programa | null = null
  private mallas = new WeakMap<BufferGeometry, Malla>()
  /** Those that are drawn next. */
  private readonly vistas: Vista[] = []
  /** Of each of them the map's matrix, then the bones of those whom it shows. */
  private readonly matrices: Float32Array
  private usadas = 0

  /** `material` tells how faces are drawn. */
  constructor(
    private readonly R: WebGLRenderer,
    private readonly material: Material,
  ) {
    const gl = R.getContext()
    if (!(gl instanceof WebGL2RenderingContext)) throw new Error('WebGL 2 is missing')
    this.gl = gl
    const caben = gl.getParameter(gl.MAX_UNIFORM_BLOCK_SIZE) / (MATRIZ * NUMERO)
    this.matrices = new Float32Array(Math.min(CUPO, caben) * MATRIZ)
    R.domElement.addEventListener('webglcontextrestored', () => {
      this.programa = null
      this.mallas = new WeakMap()
    })
  }

  private mallaDe({ geo, silueta }: Figura): Malla | null {
    if (!geo?.index || !silueta) return null
    return this.mallas.get(geo) ?? this.hacerMalla(geo, geo.index, silueta)
  }

  private hacerMalla(geo: BufferGeometry, index: BufferAttribute, silueta: Silueta): Malla {
    const { gl } = this
    const vertices = gl.createVertexArray()
    const buferes = [silueta.puntos, index.array].map((datos, i) => {
      const cual = i ? gl.ELEMENT_ARRAY_BUFFER : gl.ARRAY_BUFFER
      const b = gl.createBuffer()
      gl.bindVertexArray(vertices)
      gl.bindBuffer(cual, b)
      gl.bufferData(cual, datos, gl.STATIC_DRAW)
      return b
    })
    gl.enableVertexAttribArray(0)
    gl.vertexAttribPointer(0, PUNTO, gl.FLOAT, false, 0, 0)
    const tipo = index.array instanceof Uint32Array ? gl.UNSIGNED_INT : gl.UNSIGNED_SHORT
    const malla = { vertices, cuantos: index.count, tipo }
    this.mallas.set(geo, malla)
    const soltar = () => {
      geo.removeEventListener('dispose', soltar)
      this.mallas.delete(geo)
      gl.deleteVertexArray(vertices)
      for (const b of buferes) gl.deleteBuffer(b)
    }
    geo.addEventListener('dispose', soltar)
    return malla
  }

  /** Takes in a map for the next drawing; false when the renderer has to draw it. */
  sumar(vista: Vista): boolean {
    const { matrices, usadas } = this
    let hasta = (usadas + 1) * MATRIZ
    if (hasta > matrices.length) return false
    for (const { entera, silueta, huesos } of vista.dentro) {
      if (!entera || !silueta || !huesos || hasta + huesos.length > matrices.length) return false
      matrices.set(huesos, hasta)
      hasta += silueta.huesos * MATRIZ
    }
    matrices.set(vista.matriz.elements, usadas * MATRIZ)
    this.usadas = hasta / MATRIZ
    this.vistas.push(vista)
    return true
  }

  /** Draws all that was taken in; answers in how many calls. Afterwards the renderer's target must be set again. */
  dibujar(): number {
    const { gl, R, matrices, vistas } = this
    if (!vistas.length) return 0
    const { state } = R
    this.programa ??= compilar(gl, matrices.length / MATRIZ)
    const { programa, lugar } = this.programa
    // The renderer counts on the vertices that it chose last.
    const suyos = gl.getParameter(gl.VERTEX_ARRAY_BINDING)
    state.setMaterial(this.material, false, 0)
    state.useProgram(programa as never)
    state.buffers.color.setClear(1, 1, 1, 1, false)
    state.setScissorTest(true)
    gl.bufferSubData(gl.UNIFORM_BUFFER, 0, matrices, 0, this.usadas * MATRIZ)
    let llamadas = 0
    let matriz = 0
    let puesta: Malla | null = null
    for (const { mapa, dentro } of vistas) {
      this.empezar(mapa)
      let hueso = matriz + 1
      for (let i = 0; i < dentro.length; ) {
        const { geo, silueta } = dentro[i]
        const malla = this.mallaDe(dentro[i])
        let iguales = 1
        while (dentro[i + iguales]?.geo === geo) iguales++
        const huesos = silueta?.huesos ?? 0
        if (malla) {
          if (malla !== puesta) gl.bindVertexArray(malla.vertices)
          puesta = malla
          gl.uniform3i(lugar, matriz, hueso, huesos)
          gl.drawElementsInstanced(gl.TRIANGLES, malla.cuantos, malla.tipo, 0, iguales)
          llamadas++
        }
        hueso += iguales * huesos
        i += iguales
      }
      matriz = hueso
    }
    gl.bindVertexArray(suyos)
    // The renderer's own colour again.
    R.setClearAlpha(R.getClearAlpha())
    vistas.length = this.usadas = 0
    return llamadas
  }

  /** The renderer's way to a target is long, and maps differ in little. */
  private empezar(mapa: WebGLRenderTarget): void {
    const { gl, R } = this
    R.initRenderTarget(mapa)
    const p = R.properties.get(mapa)
    if (enTarjeta(p)) R.state.bindFramebuffer(gl.FRAMEBUFFER, p.__webglFramebuffer)
    R.state.viewport(mapa.viewport)
    R.state.scissor(mapa.scissor)
    gl.clear(gl.COLOR_BUFFER_BIT | gl.DEPTH_BUFFER_BIT)
  }
}

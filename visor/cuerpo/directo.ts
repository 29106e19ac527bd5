// Draws characters into shadow maps without the renderer, whose way to a handful of meshes is longer than theirs to
// the graphics card. It has to know of everything that is changed here and read by it.
import { type BufferGeometry, type Material, type Matrix4, ShaderChunk, type WebGLRenderer } from 'three'
import type { Figura } from './figura'
import { PUNTO } from './silueta'

/** Every card has room for so many. */
const HUESOS = 60

const VERTICE = /* glsl */ `#version 300 es
  layout(location = 0) in vec4 punto;
  uniform mat4 camara;
  uniform mat4 huesos[${HUESOS}];
  out highp float hondo;
  void main() {
    gl_Position = camara * (huesos[int(punto.w)] * vec4(punto.xyz, 1.0));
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
  camara: WebGLUniformLocation | null
  huesos: WebGLUniformLocation | null
}

function compilar(gl: WebGL2RenderingContext): Programa {
  const programa = gl.createProgram()
  for (const [tipo, codigo] of [
    [gl.VERTEX_SHADER, VERTICE],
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
  return {
    programa,
    camara: gl.getUniformLocation(programa, 'camara'),
    huesos: gl.getUniformLocation(programa, 'huesos'),
  }
}

/** A character's vertices on the card, the same for all of his copies. */
interface Malla {
  vertices: WebGLVertexArrayObject
  cuantos: number
  tipo: number
}

export class Directo {
  private readonly gl: WebGL2RenderingContext
  private programa: Programa | null = null
  private mallas = new WeakMap<BufferGeometry, Malla>()
  /** The card is set for these drawings. */
  private enMarcha = false
  private puesta: Malla | null = null
  /** The vertices that the renderer chose last: it counts on them. */
  private suyos: WebGLVertexArrayObject | null = null

  /** `material` tells how faces are drawn. */
  constructor(
    private readonly R: WebGLRenderer,
    private readonly material: Material,
  ) {
    const gl = R.getContext()
    if (!(gl instanceof WebGL2RenderingContext)) throw new Error('WebGL 2 is missing')
    this.gl = gl
    R.domElement.addEventListener('webglcontextrestored', () => {
      this.programa = null
      this.mallas = new WeakMap()
    })
  }

  private mallaDe({ geo, silueta }: Figura): Malla | null {
    if (!geo?.index || !silueta) return null
    const hecha = this.mallas.get(geo)
    if (hecha) return hecha
    const { gl } = this
    const vertices = gl.createVertexArray()
    const buferes = [silueta.puntos, geo.index.array].map((datos, i) => {
      const cual = i ? gl.ELEMENT_ARRAY_BUFFER : gl.ARRAY_BUFFER
      const b = gl.createBuffer()
      gl.bindVertexArray(vertices)
      gl.bindBuffer(cual, b)
      gl.bufferData(cual, datos, gl.STATIC_DRAW)
      return b
    })
    gl.enableVertexAttribArray(0)
    gl.vertexAttribPointer(0, PUNTO, gl.FLOAT, false, 0, 0)
    const tipo = geo.index.array instanceof Uint32Array ? gl.UNSIGNED_INT : gl.UNSIGNED_SHORT
    const malla = { vertices, cuantos: geo.index.count, tipo }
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

  /** Draws them into the present target; false, with nothing done, when the renderer has to. */
  dibujar(figuras: readonly Figura[], camara: Matrix4): boolean {
    for (const { entera, silueta } of figuras)
      if (!entera || !silueta || silueta.huesos > HUESOS) return false
    const { gl, R } = this
    this.programa ??= compilar(gl)
    const { programa } = this
    if (!this.enMarcha) {
      this.enMarcha = true
      this.suyos = gl.getParameter(gl.VERTEX_ARRAY_BINDING)
      R.state.setMaterial(this.material, false, 0)
      R.state.useProgram(programa.programa as never)
    }
    R.clear(true, true, false)
    gl.uniformMatrix4fv(programa.camara, false, camara.elements)
    for (const f of figuras) {
      const malla = this.mallaDe(f)
      if (!malla || !f.huesos || !f.silueta) continue
      if (malla !== this.puesta) gl.bindVertexArray(malla.vertices)
      this.puesta = malla
      gl.uniformMatrix4fv(programa.huesos, false, f.huesos, 0, f.silueta.huesos * 16)
      gl.drawElements(gl.TRIANGLES, malla.cuantos, malla.tipo, 0)
    }
    return true
  }

  /** Before the renderer draws again. */
  terminar(): void {
    if (!this.enMarcha) return
    this.enMarcha = false
    this.puesta = null
    this.gl.bindVertexArray(this.suyos)
  }
}

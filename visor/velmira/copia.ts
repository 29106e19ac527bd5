// Copies a rectangle of the picture that is being drawn into a texture, past the renderer and without its noticing.
import {
  LinearFilter,
  type Texture,
  UnsignedByteType,
  Vector2,
  type WebGLRenderer,
  WebGLRenderTarget,
} from 'three'
import type { Recuadro } from './recuadro'

/** Where the picture is drawn to. The first copy from each place is checked, which waits for the card. */
interface Origen {
  ancho: number
  alto: number
  /** A blit also joins the samples of smoothed edges. */
  metodo: 'textura' | 'blit'
  probado: boolean
}

export type Resultado = 'bien' | 'despues' | 'imposible'

/** Stale faults that aren't ours. */
const AJENOS_MAX = 8

export class CopiaFondo {
  private destino: WebGLRenderTarget | null = null
  private readonly lienzo: Origen = { ancho: 0, alto: 0, metodo: 'textura', probado: false }
  private readonly laminas = new WeakMap<WebGLRenderTarget, Origen>()
  private readonly medida = new Vector2()
  /** Size of the copy in pixels; a uniform reads it. */
  readonly tam = new Vector2(1, 1)
  copias = 0
  pixeles = 0
  /** Code of the graphics fault that ended all copying. */
  fallo = 0

  get textura(): Texture | null {
    return this.destino?.texture ?? null
  }

  /** Frees the copy; the next one makes it again. */
  soltar(): void {
    this.destino?.dispose()
    this.destino = null
  }

  private origenDe(lamina: WebGLRenderTarget | null, ancho: number, alto: number): Origen {
    let o = lamina ? this.laminas.get(lamina) : this.lienzo
    if (!o) {
      o = { ancho, alto, metodo: 'blit', probado: false }
      if (lamina) this.laminas.set(lamina, o)
    }
    if (o.ancho !== ancho || o.alto !== alto) {
      o.ancho = ancho
      o.alto = alto
      o.probado = false
    }
    return o
  }

  /** `dibuja` is what the renderer draws into: making a target unbinds it. */
  private preparar(R: WebGLRenderer, ancho: number, alto: number, dibuja: WebGLFramebuffer | null): void {
    if (this.destino?.width === ancho && this.destino.height === alto) return
    this.destino?.dispose()
    this.destino = new WebGLRenderTarget(ancho, alto, {
      type: UnsignedByteType,
      minFilter: LinearFilter,
      magFilter: LinearFilter,
      generateMipmaps: false,
      depthBuffer: false,
    })
    this.tam.set(ancho, alto)
    R.initRenderTarget(this.destino)
    // Through the renderer, which remembers what is bound.
    R.state.bindFramebuffer(R.getContext().FRAMEBUFFER, dibuja)
  }

  copiar(R: WebGLRenderer, r: Recuadro): Resultado {
    const gl = R.getContext()
    if (!(gl instanceof WebGL2RenderingContext)) return 'imposible'
    const lamina = R.getRenderTarget()
    const { x: ancho, y: alto } = lamina
      ? this.medida.set(lamina.width, lamina.height)
      : R.getDrawingBufferSize(this.medida)
    const origen = this.origenDe(lamina, ancho, alto)
    // A view may end a pixel beyond the picture: the renderer rounds one of them and cuts off the other.
    const { x, y } = r
    const finX = Math.min(x + r.ancho, ancho)
    const finY = Math.min(y + r.alto, alto)
    if (finX <= x || finY <= y) return 'despues'

    const dibuja = gl.getParameter(gl.DRAW_FRAMEBUFFER_BINDING) as WebGLFramebuffer | null
    this.preparar(R, ancho, alto, dibuja)
    const lee = gl.getParameter(gl.READ_FRAMEBUFFER_BINDING) as WebGLFramebuffer | null
    const propio = gpu<WebGLFramebuffer>(R, this.destino, '__webglFramebuffer')
    const textura = gpu<WebGLTexture>(R, this.textura, '__webglTexture')
    if (!origen.probado) for (let i = 0; i < AJENOS_MAX && gl.getError(); i++);

    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, dibuja)
    if (origen.metodo === 'blit') {
      const recorta = gl.isEnabled(gl.SCISSOR_TEST)
      if (recorta) gl.disable(gl.SCISSOR_TEST)
      gl.bindFramebuffer(gl.DRAW_FRAMEBUFFER, propio)
      gl.blitFramebuffer(x, y, finX, finY, x, y, finX, finY, gl.COLOR_BUFFER_BIT, gl.NEAREST)
      if (recorta) gl.enable(gl.SCISSOR_TEST)
    } else {
      const atada = gl.getParameter(gl.TEXTURE_BINDING_2D) as WebGLTexture | null
      gl.bindTexture(gl.TEXTURE_2D, textura)
      gl.copyTexSubImage2D(gl.TEXTURE_2D, 0, x, y, x, y, finX - x, finY - y)
      gl.bindTexture(gl.TEXTURE_2D, atada)
    }
    gl.bindFramebuffer(gl.DRAW_FRAMEBUFFER, dibuja)
    gl.bindFramebuffer(gl.READ_FRAMEBUFFER, lee)
    this.copias++
    this.pixeles += (finX - x) * (finY - y)

    if (origen.probado) return 'bien'
    origen.probado = true
    const fallo = gl.getError()
    if (!fallo) return 'bien'
    if (origen.metodo === 'blit') {
      origen.metodo = 'textura'
      origen.probado = false
      return 'despues'
    }
    this.fallo = fallo
    return 'imposible'
  }
}

/** What the renderer keeps on the graphics card for one of its objects. */
function gpu<T>(R: WebGLRenderer, o: object | null, clave: string): T | null {
  const suyo = o && R.properties.get(o)
  return suyo && typeof suyo === 'object' ? ((Reflect.get(suyo, clave) as T | undefined) ?? null) : null
}

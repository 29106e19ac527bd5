// The bytes of textures, exactly as they were painted. A 2D canvas gives them at once, but loses the colour of
// transparent texels: pictures with any go through the graphics card, whose answer has to be waited for.
// Stages repeat their textures, so each is read once for all models.
import { LinearFilter, NoColorSpace, Texture, Vector2, type WebGLRenderer, WebGLRenderTarget } from 'three'
import { empaquetar } from './empaquetar'
import { Lector } from './lector'
import { type Tamaño, tamañoDe } from './textura'

const leidos = new WeakMap<Texture['source'], Promise<Uint8Array>>()

/** Side of the picture in which textures are gathered to be read at once. */
const LADO = 2048

let lector: Lector | null = null

/** Null when the picture has transparent texels, or when the canvas can't be trusted. */
function porLienzo(imagen: CanvasImageSource, tam: Tamaño): Uint8Array | null {
  lector ??= new Lector(document.createElement('canvas').getContext('2d', { willReadFrequently: true }))
  return lector.leer(imagen, tam)
}

const esImagen = (i: unknown): i is ImageBitmap | HTMLImageElement =>
  i instanceof ImageBitmap || i instanceof HTMLImageElement

/** What can be had without waiting. */
function alInstante({ image }: Texture, tam: Tamaño): Uint8Array | null {
  if (typeof image === 'object' && image && 'data' in image)
    return image.data instanceof Uint8Array && image.data.length === tam.width * tam.height * 4
      ? image.data
      : null
  return esImagen(image) ? porLienzo(image, tam) : null
}

/** The texture's picture without colour conversion, for one copy. */
function cruda(t: Texture): Texture {
  const c = new Texture(t.image)
  c.colorSpace = NoColorSpace
  c.minFilter = LinearFilter
  c.generateMipmaps = false
  return c
}

/** Pictures with a colour profile of their own are copied as they are, too. */
function sinConvertir(R: WebGLRenderer, copiar: () => void): void {
  const gl = R.getContext()
  const antes: unknown = gl.getParameter(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL)
  gl.pixelStorei(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL, gl.NONE)
  try {
    copiar()
  } finally {
    gl.pixelStorei(gl.UNPACK_COLORSPACE_CONVERSION_WEBGL, Number(antes))
  }
}

interface Pedido {
  t: Texture
  width: number
  height: number
}

/** Copies textures into one picture and reads it back while the page goes on. */
async function leer(pedidos: Pedido[], R: WebGLRenderer): Promise<Map<Texture, Uint8Array>> {
  const plan = empaquetar(pedidos, LADO, LADO)
  if (!plan) {
    // More than fits at once.
    const medio = pedidos.length >> 1
    if (!medio) throw new Error(`texture of ${pedidos[0].width} x ${pedidos[0].height}`)
    const partes = await Promise.all([leer(pedidos.slice(0, medio), R), leer(pedidos.slice(medio), R)])
    return new Map(partes.flatMap(p => [...p]))
  }
  const ancho = Math.max(...plan.lugares.map(l => l.x + l.pieza.width))
  const destino = new WebGLRenderTarget(ancho, plan.alto, { depthBuffer: false, generateMipmaps: false })
  try {
    R.initRenderTarget(destino)
    const en = new Vector2()
    sinConvertir(R, () => {
      for (const { pieza, x, y } of plan.lugares)
        R.copyTextureToTexture(cruda(pieza.t), destino.texture, null, en.set(x, y))
    })
    const todo = new Uint8Array(ancho * plan.alto * 4)
    if (!(await R.readRenderTargetPixelsAsync(destino, 0, 0, ancho, plan.alto, todo)))
      throw new Error('the graphics card gave nothing back')
    return new Map(
      plan.lugares.map(({ pieza, x, y }) => {
        const fila = pieza.width * 4
        const bytes = new Uint8Array(fila * pieza.height)
        for (let j = 0; j < pieza.height; j++) {
          const desde = ((y + j) * ancho + x) * 4
          bytes.set(todo.subarray(desde, desde + fila), j * fila)
        }
        return [pieza.t, bytes]
      }),
    )
  } finally {
    destino.dispose()
  }
}

/** RGBA bytes of each texture, its picture's first row first. */
export async function texeles(
  texturas: Iterable<Texture>,
  R: WebGLRenderer,
): Promise<Map<Texture, Uint8Array>> {
  const todas = [...texturas]
  const faltan: Pedido[] = []
  for (const t of todas) {
    const tam = tamañoDe(t)
    if (!tam || leidos.has(t.source)) continue
    const bytes = alInstante(t, tam)
    if (bytes) leidos.set(t.source, Promise.resolve(bytes))
    else faltan.push({ t, ...tam })
  }
  if (faltan.length) {
    const lectura = leer(faltan, R)
    for (const { t } of faltan) {
      const suya = lectura.then(m => m.get(t) ?? new Uint8Array())
      leidos.set(t.source, suya)
      // A later model tries again.
      suya.catch(() => leidos.delete(t.source))
    }
  }
  const salida = new Map<Texture, Uint8Array>()
  await Promise.all(
    todas.map(async t => {
      const bytes = await leidos.get(t.source)
      if (bytes) salida.set(t, bytes)
    }),
  )
  return salida
}

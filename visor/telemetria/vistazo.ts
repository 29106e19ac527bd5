// Draws the last frame once more, for a picture of it. The player sees nothing of that.
import { type Camera, Mesh, PerspectiveCamera, Vector2, type WebGLRenderTarget } from 'three'
import { crearLamina } from '../comun/pantalla_completa'
import type { Pasada, Pasadas } from './pasadas'
import { dos } from './vista'

/**
 * A picture ready for `ImageData`; `medir` has already turned its rows and made it opaque.
 */
export interface Vista {
  w: number
  h: number
  /** RGBA, the top row first. */
  px: Uint8ClampedArray<ArrayBuffer>
  /** Mean and largest brightness, 0 to 255. */
  luz: number
  max: number
}

/** Pixels, either way. */
const MENOR = 16
/**
 * JPEG quality, on the scale from 0 to 1.
 */
const CALIDAD = 0.72

/** The left eye, standing by itself. */
function copiarOjo({ R }: Pasadas): { ojo: PerspectiveCamera; aspecto: number } | null {
  const ambos = R.xr.getCamera()
  // The XR camera holds one camera for each eye, the left one first; without any, the joint camera
  // serves.
  const suyo = ambos.cameras[0] ?? ambos
  if (!suyo) return null
  const ojo = new PerspectiveCamera()
  // Rendering rebuilds the world matrix of a camera without a parent from position, rotation and
  // scale, so a copied matrix alone would be lost.
  suyo.matrixWorld.decompose(ojo.position, ojo.quaternion, ojo.scale)
  ojo.projectionMatrix.copy(suyo.projectionMatrix)
  ojo.projectionMatrixInverse.copy(suyo.projectionMatrixInverse)
  ojo.layers.mask = suyo.layers.mask
  const v = 'viewport' in suyo ? suyo.viewport : undefined
  // In a Vector4 viewport `z` is the width and `w` the height.
  return { ojo, aspecto: v?.w ? v.z / v.w : 1 }
}

/**
 * Draws one recorded pass into the target and puts back what it changed on the scene, even if the
 * drawing throws.
 */
function repetir({ R }: Pasadas, p: Pasada, lamina: WebGLRenderTarget, ojo: Camera | null): void {
  const { width: w, height: h } = lamina
  // The zone is in fractions of the picture: a `z` of 0.5 on a target 320 wide gives 160 pixels.
  const { x, y, z, w: alto } = p.zona
  const entera = p.xr || (z === 1 && alto === 1)
  if (entera) lamina.viewport.set(0, 0, w, h)
  else lamina.viewport.set(x * w, y * h, z * w, alto * h).round()
  lamina.scissor.copy(lamina.viewport)
  // Without the scissor a pass that clears would wipe the whole picture and not just its own part.
  lamina.scissorTest = !entera
  // The renderer takes over viewport and scissor from the target at this call, so they have to be
  // set before it.
  R.setRenderTarget(lamina)
  R.autoClear = p.auto
  const deshacer = p.retoques.map(r => r())
  const forma = p.material && p.escena instanceof Mesh ? p.escena : null
  const antes = forma?.material
  if (forma) forma.material = p.material
  try {
    R.render(p.escena, p.xr && ojo ? ojo : p.camara)
  } finally {
    if (forma) forma.material = antes
    // Undone last first, so that where two touch the same thing the oldest value is the one that
    // remains.
    for (const f of deshacer.reverse()) f()
  }
}

/** The last frame, so many pixels wide; null where it can't be drawn. */
export function dibujarVista(pasadas: Pasadas | null, ancho: number): Vista | null {
  if (!pasadas?.lista.length) return null
  const { R } = pasadas
  const xr = R.xr.isPresenting
  const deCasco = xr ? copiarOjo(pasadas) : null
  if (xr && !deCasco) return null
  const buffer = R.getDrawingBufferSize(new Vector2())
  // With a drawing buffer of 1920 × 1080 and a width of 320 the height becomes 180; a buffer
  // without height falls back to 16:9.
  const aspecto = deCasco?.aspecto ?? (buffer.y ? buffer.x / buffer.y : 16 / 9)
  const w = Math.max(MENOR, Math.round(ancho))
  const h = Math.max(MENOR, Math.round(w / aspecto))
  const px = new Uint8ClampedArray(w * h * 4)
  const antes = {
    destino: R.getRenderTarget(),
    xr: R.xr.enabled,
    limpia: R.autoClear,
    cuenta: R.info.autoReset,
  }
  const lamina = crearLamina(w, h, { profundidad: true })
  // Raised only while the passes are repeated; the `finally` lowers it on every way out.
  pasadas.redibuja = true
  try {
    // While XR is enabled and presenting, the renderer would put the headset's camera in place of
    // the one handed to it.
    R.xr.enabled = false
    // Otherwise each repeated pass would reset the renderer's statistics.
    R.info.autoReset = false
    R.setRenderTarget(lamina)
    R.clear()
    // The frame's own list goes on meanwhile.
    for (const p of [...pasadas.lista]) repetir(pasadas, p, lamina, deCasco?.ojo ?? null)
    R.readRenderTargetPixels(lamina, 0, 0, w, h, px)
  } catch {
    return null
  } finally {
    R.xr.enabled = antes.xr
    R.info.autoReset = antes.cuenta
    R.autoClear = antes.limpia
    R.setRenderTarget(antes.destino)
    pasadas.redibuja = false
    lamina.dispose()
  }
  return { w, h, px, ...medir(px, w, h) }
}

/** Turns the rows round, and looks how bright it is. */
function medir(px: Uint8ClampedArray, w: number, h: number): { luz: number; max: number } {
  const fila = w * 4
  // Pixels are read from the bottom row up. Rows are swapped in pairs; with an odd height the
  // middle one stays where it is.
  for (let y = 0; y < h >> 1; y++) {
    // `slice` makes a copy, which is needed because the next line overwrites this row.
    const arriba = px.slice(y * fila, (y + 1) * fila)
    px.copyWithin(y * fila, (h - 1 - y) * fila, (h - y) * fila)
    px.set(arriba, (h - 1 - y) * fila)
  }
  let suma = 0
  let max = 0
  for (let i = 0; i < px.length; i += 4) {
    // The weights add up to 256, so the shift by 8 brings white back to 255.
    const luma = (54 * px[i] + 183 * px[i + 1] + 19 * px[i + 2]) >> 8
    suma += luma
    if (luma > max) max = luma
    // Whatever alpha the passes left behind, the picture must not come out see-through.
    px[i + 3] = 255
  }
  return { luz: dos(suma / (w * h)), max }
}

/**
 * Turns the pixels into a JPEG data URL; undefined if the canvas or the encoding throws.
 */
export function revelar({ px, w, h }: Vista): string | undefined {
  try {
    const lienzo = document.createElement('canvas')
    lienzo.width = w
    lienzo.height = h
    lienzo.getContext('2d')?.putImageData(new ImageData(px, w, h), 0, 0)
    return lienzo.toDataURL('image/jpeg', CALIDAD)
  } catch {
    return undefined
  }
}

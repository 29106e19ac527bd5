// The display's pictures are index images: each pixel is a place in a colour table, so that one small
// file gives digits and letters in any colour.

export type Tinte = readonly [r: number, g: number, b: number]
/** Leaves colours as they are. */
export const SIN_TINTE: Tinte = [128, 128, 128]

export interface Indices {
  w: number
  h: number
  /** One colour table index, 0..15, for each pixel. */
  i: Uint8Array
}

export const ATLAS = {
  idxNum: null as Indices | null,
  idxRadar: null as Indices | null,
  /** Full-colour picture of the fallback pistol. */
  icono: null as HTMLImageElement | null,
  /** Coloured copies of the number atlas by tint, 0xRRGGBB. */
  cache: new Map<number, HTMLCanvasElement>(),
}

export const ARCHIVOS = {
  num: 'assets/hud/num_idx.png',
  radar: 'assets/hud/radar_idx.png',
  icono: 'assets/hud/icono_tervik.png',
}

/** Colour table of the number atlas; index 0 is transparent. */
export const CLUT_NUM: readonly Tinte[] = [
  [0, 0, 0],
  [0, 0, 0],
  [240, 176, 8],
  [8, 216, 80],
  [56, 120, 248],
  [240, 24, 0],
  [40, 0, 0],
  [64, 0, 0],
  [112, 8, 0],
  [144, 16, 16],
  [168, 32, 24],
  [144, 32, 40],
  [104, 40, 48],
  [56, 48, 64],
  [32, 48, 72],
  [184, 184, 184],
]

/** Tints a 5-bit channel and widens it to 8 bits. */
export function teñir5(v5: number, tinte: number): number {
  const v = Math.min(31, (v5 * tinte) >> 7)
  return (v << 3) | (v >> 2)
}

function cargarImagen(url: string): Promise<HTMLImageElement | null> {
  return new Promise(listo => {
    const img = new Image()
    img.onload = () => listo(img)
    img.onerror = () => listo(null)
    img.src = url
  })
}

export function lienzoDe(
  w: number,
  h: number,
  opciones?: CanvasRenderingContext2DSettings,
): [HTMLCanvasElement, CanvasRenderingContext2D] {
  const cv = document.createElement('canvas')
  cv.width = w
  cv.height = h
  const x = cv.getContext('2d', opciones)
  if (!x) throw new Error('no 2D canvas')
  x.imageSmoothingEnabled = false
  return [cv, x]
}

/** The file stores an index as the grey level index × 17. */
async function indices(url: string): Promise<Indices | null> {
  const img = await cargarImagen(url)
  if (!img) return null
  const { naturalWidth: w, naturalHeight: h } = img
  const cv = document.createElement('canvas')
  cv.width = w
  cv.height = h
  // From the graphics card it would come back only after all that a starting page has to send there.
  const x = cv.getContext('2d', { willReadFrequently: true })
  if (!x) return null
  x.drawImage(img, 0, 0)
  const { data } = x.getImageData(0, 0, w, h)
  return { w, h, i: Uint8Array.from({ length: w * h }, (_, n) => Math.round((data[n * 4] ?? 0) / 17)) }
}

let carga: Promise<boolean> | null = null

/** Loads the pictures once for everybody; false when one of the two index images is missing. */
export function cargarAtlasHud(): Promise<boolean> {
  carga ??= (async () => {
    const [num, radar, icono] = await Promise.all([
      indices(ARCHIVOS.num),
      indices(ARCHIVOS.radar),
      cargarImagen(ARCHIVOS.icono),
    ])
    Object.assign(ATLAS, { idxNum: num, idxRadar: radar, icono })
    return num !== null && radar !== null
  })()
  return carga
}

/** The number atlas in a tint; null until it is loaded. */
export function atlasNum(mod: Tinte = SIN_TINTE): HTMLCanvasElement | null {
  const T = ATLAS.idxNum
  if (!T) return null
  const clave = (mod[0] << 16) | (mod[1] << 8) | mod[2]
  const hay = ATLAS.cache.get(clave)
  if (hay) return hay
  const [cv, x] = lienzoDe(T.w, T.h)
  const img = x.createImageData(T.w, T.h)
  const px = new Uint32Array(img.data.buffer)
  const colores = CLUT_NUM.map(c => {
    const [r, g, b] = c.map((v, n) => teñir5(v >> 3, mod[n] ?? 128))
    return ((255 << 24) | ((b ?? 0) << 16) | ((g ?? 0) << 8) | (r ?? 0)) >>> 0
  })
  for (let n = 0; n < px.length; n++) px[n] = T.i[n] ? (colores[T.i[n] ?? 0] ?? 0) : 0
  x.putImageData(img, 0, 0)
  ATLAS.cache.set(clave, cv)
  return cv
}

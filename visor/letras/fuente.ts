// The pack's bitmap fonts: a sheet of glyphs with four levels of ink, and a file that says where each one lies.
import { entero, esNumero, lista, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { pincelDe } from './pincel'

/** Left column in the sheet, rows to move it down by, width. */
export type GlifoAngosto = readonly [x: number, dy: number, w: number]

export interface FuenteVocast {
  /** By character code − 32; a gap means no glyph. */
  ascii: readonly (GlifoAngosto | undefined)[]
  /** How many wide glyphs the sheet holds, the row of their strip, and the step from one to the next. */
  zen: number
  zenY: number
  zenPaso: number
  /** Carries accented letters. */
  europea: boolean
  /** Width of the sheet. */
  aw: number
  /** Ink of each of its pixels, 0 to 3. */
  niv: Uint8Array
}

/** Rows of every glyph, and columns of a wide one. */
export const ALTO = 12

/** No sheet is larger. */
const LADO = 1 << 14

function glifo(v: unknown): GlifoAngosto | undefined {
  const [x, dy, w] = lista(v)
  return esNumero(x, 0, LADO) && esNumero(dy, -LADO, LADO) && esNumero(w, 0, LADO)
    ? [Math.trunc(x), Math.trunc(dy), Math.trunc(w)]
    : undefined
}

/** `rgba` is the sheet, `aw` pixels wide. */
export function armarFuente(datos: unknown, aw: number, rgba: ArrayLike<number>): FuenteVocast {
  const d = registro(datos)
  const niv = new Uint8Array(rgba.length >> 2)
  for (let n = 0; n < niv.length; n++) niv[n] = rgba[n * 4 + 3] ? Math.round((rgba[n * 4] ?? 0) / 85) : 0
  return {
    ascii: lista(d.ascii).map(glifo),
    zen: entero(d.zen, 0, 0, LADO),
    zenY: entero(d.zen_y, 0, 0, LADO),
    zenPaso: entero(d.zen_paso, ALTO, 0, LADO),
    europea: d.europea === true,
    aw,
    niv,
  }
}

async function cargar(base: string): Promise<FuenteVocast | null> {
  try {
    const hoja = new Image()
    hoja.src = `${base}fuente.png`
    const datos = fetch(`${base}fuente.json`).then(r => {
      if (!r.ok) throw new Error(`fuente.json: ${r.status}`)
      return r.json()
    })
    const [json] = await Promise.all([datos, hoja.decode()])
    const { naturalWidth: w, naturalHeight: h } = hoja
    const x = pincelDe(w, h)
    x.drawImage(hoja, 0, 0)
    return armarFuente(json, w, x.getImageData(0, 0, w, h).data)
  } catch (e) {
    registrarError('vocast', `font ${base}: ${mensajeDe(e)}`)
    return null
  }
}

const fuentes = new Map<string, Promise<FuenteVocast | null>>()

/** The font of a folder, loaded once for everybody; null when it can't be read. */
export function fuenteDe(base: string): Promise<FuenteVocast | null> {
  let f = fuentes.get(base)
  if (!f) {
    f = cargar(base)
    fuentes.set(base, f)
  }
  return f
}

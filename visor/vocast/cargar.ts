// Fonts and pictures of the radio. Without its fonts it stays shut.
import { esNumero, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { clutColor, fuenteDe } from '../letras'
import type { Vocast } from './vocast'

/** Of the names in the memory. */
const COLOR_MEMORIA = 0x1d05
/** The dial shows five digits and reaches 199 steps up. */
const FREQ_MAX = 99999 - 199

/**
 * `decode` settles once the picture can be drawn, and rejects if it can't be loaded or decoded;
 * `adorno` turns that into null, `cargar` gives up.
 */
async function imagen(url: string): Promise<HTMLImageElement> {
  const img = new Image()
  img.src = url
  await img.decode()
  return img
}

/** One that the radio can do without. */
const adorno = (url: string): Promise<HTMLImageElement | null> =>
  imagen(url).catch(() => {
    registrarError('vocast', `no picture ${url}`)
    return null
  })

/**
 * A minimum given in the options wins and nothing is fetched. Errors end here, so a missing or
 * broken file can't keep the radio shut.
 */
async function ajustes(v: Vocast): Promise<void> {
  if (v.op.frecuenciaMinima !== undefined) return
  const url = `${v.base}radio.json`
  try {
    const r = await fetch(url)
    const { frecuenciaMinima } = registro(r.ok ? await r.json() : null)
    // At the limit, 99800, the top step is 99800 + 199 = 99999, still five digits. The dial moves
    // in whole steps and looks up its segments by whole digits, hence no fraction.
    if (esNumero(frecuenciaMinima, 0, FREQ_MAX)) v.ponerFrecuenciaMinima(Math.trunc(frecuenciaMinima))
  } catch (e) {
    registrarError('vocast', `${url}: ${mensajeDe(e)}`)
  }
}

export async function cargar(v: Vocast): Promise<boolean> {
  const hud = v.op.rutaHud ?? `${v.base}../hud/`
  try {
    const [fuente, marco, call, num, grande] = await Promise.all([
      fuenteDe(`${v.base}ui/`),
      adorno(`${v.base}ui/marco.png`),
      adorno(`${v.base}ui/call.png`),
      imagen(`${hud}num.png`),
      imagen(`${hud}fuente.png`),
      ajustes(v),
    ])
    if (!fuente) throw new Error('no font')
    v.fuente = v.tablero.f = v.tabMem.f = fuente
    v.tabMem.clut[2] = clutColor(COLOR_MEMORIA)
    v.img = { marco, call, num, fuente: grande }
    // Last, because `abrir` refuses until this is set, and drawing needs the fonts and pictures.
    v.listo = true
  } catch (e) {
    registrarError('vocast', `the radio stays shut: ${mensajeDe(e)}`)
  }
  return v.listo
}

// Voices and scene audio of the pack: console sample blocks become audio buffers or WAV files, compressed
// files play as they are.
import { esNumero, esRegistro, lista, listaDe, nombreSeguro, numero } from '../comun/leer'
import { BYTES_BLOQUE, decodificarBloque, MUESTRAS_BLOQUE } from '../spu-worklet'

/** Bytes for each channel in one packet of stereo data. */
const BLOQUE = 4096
/** Samples that the compressed files' encoder puts in front; some browsers leave them in. */
const CEBADO = 1024

export interface InfoAudio {
  /** "adpcm": console blocks; else a compressed file. */
  formato?: string
  archivo?: string
  canales?: number
  hz?: number
  bloque?: number
}

/** A line that only a font of the pack can write. */
export interface LineaFuente {
  /** In the font's codes. */
  tj: string
  /** The language whose font it is; or the font's own folder. Without either nothing can write it. */
  i?: string
  carpeta?: string
  /** Its own wide glyphs, table 3 of the text. */
  glifos: unknown
}

/** Start and end in seconds, plain text. */
export type LineaVoz = [ini: number, fin: number, texto: string, enFuente?: LineaFuente]

/** A voice's description `<id>.json`. */
export interface InfoVoz extends InfoAudio {
  /** Length of the voice in samples at `hz_m4a`. */
  muestras?: number
  hz_m4a?: number
  seg?: number
  /** Subtitle lines. */
  sub?: LineaVoz[]
  /** Seconds, character id in hexadecimal, value: 0 to 3 mouth opening, 4 blink. */
  lip?: [t: number, personaje: string, valor: number][]
  idioma?: string
}

export interface VozCargada {
  datos: InfoVoz
  buffer: AudioBuffer
  /** Seconds to skip when playing starts. */
  offset: number
}

export interface DireccionAudio {
  url: string
  /** The caller releases the address when it no longer needs it. */
  esBlob: boolean
}

/** The last two samples of a channel, the newer one first. */
export type Historia = [s1: number, s2: number]

/** Decodes the whole blocks of `u8[ini..fin)` into `sal` from `pos` on; answers the index after the last sample. */
export function tramo(
  u8: Uint8Array,
  ini: number,
  fin: number,
  sal: Int16Array,
  pos: number,
  est: Historia,
): number {
  for (let a = ini; a + BYTES_BLOQUE <= fin; a += BYTES_BLOQUE) {
    decodificarBloque(u8, a, sal, pos, est[0], est[1])
    pos += MUESTRAS_BLOQUE
    est[0] = sal[pos - 1]!
    est[1] = sal[pos - 2]!
  }
  return pos
}

const muestrasDe = (bytes: number) => Math.floor(bytes / BYTES_BLOQUE) * MUESTRAS_BLOQUE

/** One array for each channel, left first, all of one length: what a cut packet lacks is silence. */
export function decodificarADPCM(
  datos: ArrayBuffer | Uint8Array,
  canales = 1,
  bloque = BLOQUE,
): Int16Array<ArrayBuffer>[] {
  const u8 = datos instanceof Uint8Array ? datos : new Uint8Array(datos)
  if (canales < 2 || !(bloque >= BYTES_BLOQUE)) {
    const mono = new Int16Array(muestrasDe(u8.length))
    tramo(u8, 0, u8.length, mono, 0, [0, 0])
    return [mono]
  }
  const paquete = 2 * bloque
  const resto = u8.length % paquete
  const largo = Math.floor(u8.length / paquete) * muestrasDe(bloque) + muestrasDe(Math.min(resto, bloque))
  const izq = new Int16Array(largo)
  const der = new Int16Array(largo)
  const estIzq: Historia = [0, 0]
  const estDer: Historia = [0, 0]
  let posIzq = 0
  let posDer = 0
  for (let a = 0; a < u8.length; a += paquete) {
    const medio = Math.min(a + bloque, u8.length)
    posDer = tramo(u8, a, medio, der, posDer, estDer)
    posIzq = tramo(u8, medio, Math.min(a + paquete, u8.length), izq, posIzq, estIzq)
  }
  return [izq, der]
}

export function bufferADPCM(ctx: BaseAudioContext, datos: ArrayBuffer, info: InfoAudio): AudioBuffer {
  const canales = decodificarADPCM(datos, info.canales, info.bloque)
  const buffer = ctx.createBuffer(canales.length, Math.max(1, canales[0]!.length), info.hz ?? ctx.sampleRate)
  canales.forEach((c, i) => {
    const sal = buffer.getChannelData(i)
    for (let k = 0; k < c.length; k++) sal[k] = c[k]! / 32768
  })
  return buffer
}

export function wavADPCM(datos: ArrayBuffer, info: InfoAudio): Blob {
  return new Blob([wav(decodificarADPCM(datos, info.canales, info.bloque), info.hz ?? 44100)], {
    type: 'audio/wav',
  })
}

/** A 16-bit WAV file of one or two channels. */
export function wav(canales: Int16Array[], hz: number): ArrayBuffer {
  const n = canales.length
  const largo = canales[0]!.length
  const bytes = largo * n * 2
  const buf = new ArrayBuffer(44 + bytes)
  const v = new DataView(buf)
  const letras = (p: number, t: string) => {
    for (let i = 0; i < t.length; i++) v.setUint8(p + i, t.charCodeAt(i))
  }
  letras(0, 'RIFF')
  v.setUint32(4, 36 + bytes, true)
  letras(8, 'WAVEfmt ')
  v.setUint32(16, 16, true)
  v.setUint16(20, 1, true)
  v.setUint16(22, n, true)
  v.setUint32(24, hz, true)
  v.setUint32(28, hz * n * 2, true)
  v.setUint16(32, n * 2, true)
  v.setUint16(34, 16, true)
  letras(36, 'data')
  v.setUint32(40, bytes, true)
  canales.forEach((c, i) => {
    for (let k = 0; k < largo; k++) v.setInt16(44 + (k * n + i) * 2, c[k]!, true)
  })
  return buf
}

/** Descriptions come from the pack: they name a file beside them, never a way to somewhere else. */
const juntoA = (dir: string, archivo: string): string => {
  if (/[\\/:?#%]/.test(archivo)) throw new Error(`audio ${archivo}: not a file name`)
  return dir + archivo
}

/** A playable address for an audio description; fails with "audio <file>: <status>". */
export async function urlAudio(dir: string, info: InfoAudio): Promise<DireccionAudio> {
  const archivo = info.archivo ?? ''
  const url = juntoA(dir, archivo)
  if (info.formato !== 'adpcm') return { url, esBlob: false }
  const r = await fetch(url)
  if (!r.ok) throw new Error(`audio ${archivo}: ${r.status}`)
  return { url: URL.createObjectURL(wavADPCM(await r.arrayBuffer(), info)), esBlob: true }
}

/** Format of the last description read: all voices of a pack share one, so the audio needn't wait for it. */
let formatoVoz: 'adpcm' | 'm4a' | null = null

const pedir = (url: string): Promise<Response | null> =>
  fetch(url).then(
    r => (r.ok ? r : null),
    () => null,
  )

/** Null when the voice is missing; fails when its description or its audio can't be read. */
export async function cargarVoz(base: string, id: string, ctx: BaseAudioContext): Promise<VozCargada | null> {
  const apuesta = formatoVoz
  const adelanto = apuesta && pedir(`${base}${id}.${apuesta}`)
  const descripcion = await pedir(`${base}${id}.json`)
  if (!descripcion) return null
  const datos = leerInfo(await descripcion.json())
  const formato = datos.formato === 'adpcm' ? 'adpcm' : 'm4a'
  formatoVoz = formato
  const usual = `${id}.${formato}`
  const archivo = datos.archivo ?? usual
  const sirve = adelanto && formato === apuesta && archivo === usual
  const audio = await (sirve ? adelanto : pedir(juntoA(base, archivo)))
  if (!audio) return null
  const bytes = await audio.arrayBuffer()
  if (formato === 'adpcm') return { datos, buffer: bufferADPCM(ctx, bytes, datos), offset: 0 }
  const buffer = await ctx.decodeAudioData(bytes)
  return { datos, buffer, offset: comienzo(datos, buffer) }
}

/** Where a compressed voice begins: after the encoder's leading samples, if they are still there. */
function comienzo({ muestras, hz_m4a }: InfoVoz, buffer: { length: number; sampleRate: number }): number {
  if (!muestras || !hz_m4a) return 0
  const escala = buffer.sampleRate / hz_m4a
  return buffer.length - muestras * escala >= 0.9 * CEBADO * escala ? CEBADO / hz_m4a : 0
}

/** A playable address of a voice for a media element; without a description it is the compressed file's. */
export async function urlVoz(base: string, id: string, dj?: InfoVoz | null): Promise<DireccionAudio> {
  const datos = dj ?? (await pedir(`${base}${id}.json`).then(r => r?.json().then(leerInfo)))
  return datos?.formato === 'adpcm' ? urlAudio(base, datos) : { url: `${base}${id}.m4a`, esBlob: false }
}

const texto = (v: unknown): string | undefined => (typeof v === 'string' ? v : undefined)
/** Counts, lengths and rates: what isn't above 0 counts as missing. */
const positivo = (v: unknown): number | undefined => numero(v, 0, 0) || undefined

function lineaFuente(v: unknown): LineaFuente | null {
  if (!esRegistro(v) || typeof v.tj !== 'string' || !v.tj) return null
  return { tj: v.tj, i: nombreSeguro(v.i) ?? 'ja', glifos: v.glifos }
}

/** Subtitle lines of a voice or a video; what isn't one is left out. */
export const leerLineas = (v: unknown): LineaVoz[] =>
  listaDe(v, l => {
    const [ini, fin, linea, extra] = lista(l)
    if (!esNumero(ini) || !esNumero(fin)) return null
    const enFuente = lineaFuente(extra)
    return enFuente ? [ini, fin, texto(linea) ?? '', enFuente] : [ini, fin, texto(linea) ?? '']
  })

/** A voice's description alone; null when it is missing or unreadable. */
export const leerInfoVoz = (base: string, id: string): Promise<InfoVoz | null> =>
  pedir(`${base}${id}.json`)
    .then(async r => r && leerInfo(await r.json()))
    .catch(() => null)

function leerInfo(v: unknown): InfoVoz {
  if (!esRegistro(v)) throw new Error('voice description: not an object')
  return {
    formato: texto(v.formato),
    archivo: texto(v.archivo),
    canales: positivo(v.canales),
    hz: positivo(v.hz),
    bloque: positivo(v.bloque),
    muestras: positivo(v.muestras),
    hz_m4a: positivo(v.hz_m4a),
    seg: positivo(v.seg),
    sub: leerLineas(v.sub),
    lip: listaDe(v.lip, l => {
      const [t, personaje, valor] = lista(l)
      return esNumero(t) && esNumero(valor) ? [t, String(personaje), valor] : null
    }),
    idioma: texto(v.idioma),
  }
}

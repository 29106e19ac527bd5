// The door for scene headers and for what a language changes in them. A broken header ends the scene; whatever is
// broken inside it is left out.
import type { InfoAudio, LineaVoz } from '../audio_consola'
import {
  entero,
  esNumero,
  esRegistro,
  lista,
  listaDe,
  mapaDe,
  nombreSeguro,
  numero,
  numeros,
  registro,
  rutaSegura,
  texto,
} from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import { idioma } from '../idioma'
import {
  BLOQUE,
  CAMARA,
  type InfoDemo,
  type MapaTiempo,
  type ModeloDemo,
  type ParametrosEfecto,
  type PiezaDemo,
  type TexturaDemo,
  type TramoEfecto,
  VERSION,
} from './datos'
import { mapearTiempo } from './tiempo'

/** Beyond every scene: nine hours, and a hundred models with forty bones each. */
const MAX_CUADROS = 1_000_000
/**
 * Counted in values per frame, not bytes: at three values a bone, those 4000 bones alone take
 * 12,000.
 */
const MAX_STRIDE = 16_384
/** Frames in which effects are present, all of them together. */
const MAX_PRESENCIAS = 5_000_000

/**
 * Flags may come as true or as any number but 0; text such as "true" doesn't count.
 */
const si = (v: unknown): boolean => v === true || (esNumero(v) && v !== 0)

/**
 * Gives back an entry even for rubbish, where the other readers answer null, because a model's
 * index must not shift.
 */
function modelo(v: unknown, stride: number): ModeloDemo {
  const m = registro(v)
  const [x, y, z] = lista(m.t0)
  const leido: ModeloDemo = {
    glb: rutaSegura(m.glb) ?? null,
    nombre: texto(m.nombre),
    tipo: numero(m.tipo),
    visible_cuadros: numero(m.visible_cuadros),
    offset: entero(m.offset, -1, CAMARA.valores),
    huesos: entero(m.huesos, 0, 0, MAX_STRIDE),
    t0: [numero(x), numero(y), numero(z)],
  }
  // An unusable offset was read as -1 and is caught by the first test. The second adds the fixed
  // part of the block and three values for each bone, so that reading a pose can't run past the
  // frame's end into the next one.
  if (leido.offset < 0 || leido.offset + BLOQUE.huesos + 3 * leido.huesos > stride) {
    // An entry that named no usable file had nothing to show, so only a lost model is logged.
    if (leido.glb) registrarError('demo', `${leido.nombre}: its pose lies outside the frame`)
    return { ...leido, glb: null, offset: CAMARA.valores, huesos: 0 }
  }
  return leido
}

function pieza(v: unknown): PiezaDemo | null {
  const { glb, nombre } = registro(v)
  const ruta = rutaSegura(glb)
  return ruta ? { glb: ruta, nombre: texto(nombre) } : null
}

function parametros(v: unknown): ParametrosEfecto {
  const d = registro(v)
  const p: ParametrosEfecto = {}
  for (const k of ['cuadros', 'tex', 'tex2', 'reload', 'x', 'y', 'destino', 'modelo', 'v1', 'v2'] as const) {
    // Fields that aren't numbers get no key at all, so a missing value can be told from a 0.
    const n = d[k]
    if (esNumero(n)) p[k] = n
  }
  for (const k of ['blanco', 'sacar', 'prender'] as const) if (si(d[k])) p[k] = true
  for (const k of ['mensaje', 'huesos', 'rgb'] as const) if (Array.isArray(d[k])) p[k] = numeros(d[k])
  return p
}

function tramos(v: unknown, n: number): TramoEfecto[] {
  // Shared by all the spans: once it goes over the limit it stays over, and every span after that
  // is dropped too.
  let presencias = 0
  const bien = listaDe(v, x => {
    const t = registro(x)
    if (!esNumero(t.tipo) || !esNumero(t.id)) return null
    // Frames count from 1 to n, both included, and the span is cut to that range.
    const c0 = Math.max(1, entero(t.c0, 1))
    const c1 = Math.min(n, entero(t.c1, c0))
    // Frames 2 to 4 count as 3. A span that ends before it starts adds nothing, so it can't lower
    // the sum.
    presencias += Math.max(0, c1 - c0 + 1)
    if (presencias > MAX_PRESENCIAS) return null
    return { tipo: t.tipo, id: t.id, c0, c1, n: texto(t.n), d: parametros(t.d), p: numeros(t.p) }
  })
  if (presencias > MAX_PRESENCIAS)
    registrarError('demo', 'more effects than any scene has: the last are left out')
  return bien
}

/**
 * Turns start and length into start and end: t 5 with d 5 gives 5 to 10. A non-empty tj wins over
 * plain text, whose place then holds an empty string.
 */
function subtitulo(v: unknown): LineaVoz | null {
  const { t, d, texto: linea, tj, glifos } = registro(v)
  if (!esNumero(t) || !esNumero(d)) return null
  if (typeof tj === 'string' && tj) return [t, t + d, '', { tj, glifos }]
  return typeof linea === 'string' ? [t, t + d, linea] : null
}

function textura(v: unknown): TexturaDemo | null {
  const { png, w, h } = registro(v)
  const ruta = rutaSegura(png)
  return ruta ? { png: ruta, w: numero(w, 0, 0, 4096), h: numero(h, 0, 0, 4096) } : null
}

/**
 * The fallbacks 0 and '' become undefined, so a caller can test a field for presence, as
 * aplicarIdioma() does with archivo.
 */
function audio(v: unknown): InfoAudio {
  const a = registro(v)
  return {
    archivo: texto(a.archivo) || undefined,
    formato: texto(a.formato) || undefined,
    canales: entero(a.canales, 0, 1, 2) || undefined,
    hz: numero(a.hz, 0, 0, 384_000) || undefined,
    bloque: entero(a.bloque, 0, 0) || undefined,
  }
}

/** Checks a parsed header. Fails with the scene's own message when it is of another version. */
export function leerInfo(v: unknown, sector: number): InfoDemo {
  const i = registro(v)
  // Checked before anything else, since the fields below mean something only in this version.
  if (i.version !== VERSION)
    throw new Error(
      `demo ${sector}: demo.json viejo (versión ${String(i.version)}); reexportar con tools/demos_export`,
    )
  const c = registro(i.cuadros)
  const n = entero(i.n_cuadros, 0, 1, MAX_CUADROS)
  const stride = entero(c.stride, 0, CAMARA.valores, MAX_STRIDE)
  const archivo = rutaSegura(c.archivo)
  // Both numbers fall back to 0, so this one test catches missing and impossible values. Without
  // these three no frame can be read, and the scene fails instead of being patched.
  if (!n || !stride || !archivo) throw new Error(`demo ${sector}: demo.json roto (cuadros)`)
  return {
    version: VERSION,
    n_cuadros: n,
    cuadros: { archivo, stride },
    modelos: lista(i.modelos).map(m => modelo(m, stride)),
    mapas: listaDe(i.mapas, pieza),
    contexto: nombreSeguro(i.contexto) ?? null,
    efectos: tramos(i.efectos, n),
    subtitulos: listaDe(i.subtitulos, subtitulo),
    texturas: mapaDe(i.texturas, textura),
    audio: audio(i.audio),
  }
}

/**
 * A bad status, broken JSON and a refused header all reject, and the caller decides what becomes
 * of the scene.
 */
export async function traerInfo(base: string, sector: number): Promise<InfoDemo> {
  const r = await fetch(`${base}demos/${sector}/demo.json`)
  if (!r.ok) throw new Error(`demo ${sector}: demo.json ${r.status}`)
  return leerInfo(await r.json(), sector)
}

// ---------------------------------------------------------------- languages

interface Traduccion {
  /**
   * Ends in a slash; the font folder and the sound folder are both built on it.
   */
  carpeta: string
  /**
   * Still unchecked apart from being an object: each field goes through its reader when it is
   * used.
   */
  datos: Record<string, unknown>
  mapa: MapaTiempo | null
}

/** Pairs whose two columns grow; a step back would turn time round. */
function mapaTiempo(v: unknown): MapaTiempo | null {
  const pares = listaDe(v, p => {
    const [a, b] = lista(p)
    return esNumero(a) && esNumero(b) ? ([a, b] as const) : null
  })
  // Equal neighbours may pass, as in 10, 10. A pair that steps back, such as [10, 12] followed by
  // [9, 13], discards the whole map.
  const crece = pares.every(([a, b], i) => i === 0 || (a >= pares[i - 1][0] && b >= pares[i - 1][1]))
  return pares.length && crece ? pares : null
}

async function traducir(base: string, sector: number, k: string): Promise<Traduccion | null> {
  // English is what the headers themselves carry, so nothing is requested.
  if (k === 'en') return null
  const carpeta = `${base}idiomas/${k}/`
  try {
    const r = await fetch(`${carpeta}demos/${sector}.json`)
    // A language without a file for this scene is normal and isn't logged; only a failed request
    // or unreadable JSON is.
    if (!r.ok) return null
    const datos: unknown = await r.json()
    return esRegistro(datos) ? { carpeta, datos, mapa: mapaTiempo(datos.mapa_tiempo) } : null
  } catch (e) {
    registrarError('demo', `${sector} in ${k}: ${mensajeDe(e)}`)
    return null
  }
}

/** The language's own lines, on the picture's clock; null when one of them has no text. */
function lineas({ carpeta, datos, mapa }: Traduccion): LineaVoz[] | null {
  const todas = lista(datos.subtitulos)
  const bien = listaDe(todas, subtitulo)
  // listaDe() drops unreadable lines, so a shorter list betrays a gap. All or nothing keeps two
  // languages from mixing in one scene.
  if (!bien.length || bien.length < todas.length) return null
  const letra = rutaSegura(datos.fuente)
  // Leaves exactly one slash at the end, whether or not the file wrote it.
  const fuente = letra ? `${carpeta}${letra.replace(/\/?$/, '/')}` : undefined
  return bien.map(([ini, fin, llano, enFuente]) => [
    mapearTiempo(mapa, ini),
    mapearTiempo(mapa, fin),
    llano,
    enFuente && { ...enFuente, carpeta: fuente },
  ])
}

/** Where a scene's sound lies, and how its seconds fall on the picture's. */
export interface Pista {
  carpeta: string
  mapa: MapaTiempo | null
}

/** Puts the player's languages into a header; answers where its sound lies then. */
export async function aplicarIdioma(base: string, sector: number, info: InfoDemo): Promise<Pista> {
  // The choice of languages is read only after this has finished.
  await idioma.iniciar()
  const { texto: kT, voz: kV } = idioma
  const pedido = traducir(base, sector, kT)
  // With the same language for both, the one promise is awaited twice and the file is fetched
  // once.
  const [escrito, hablado] = await Promise.all([pedido, kV === kT ? pedido : traducir(base, sector, kV)])
  info.subtitulos = (escrito && lineas(escrito)) ?? info.subtitulos
  const voz = audio(hablado?.datos.audio)
  // Without a spoken file the sound stays the scene's own and runs on the picture's clock, even
  // when the subtitles above were translated.
  if (!hablado || !voz.archivo) return { carpeta: `${base}demos/${sector}/`, mapa: null }
  info.audio = voz
  return { carpeta: `${hablado.carpeta}demos/`, mapa: hablado.mapa }
}

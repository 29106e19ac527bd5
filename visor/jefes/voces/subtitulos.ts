// The lines of a voice: which language they come from, and how one reaches the screen.
import type { InfoVoz, LineaFuente, LineaVoz } from '../../audio_consola'
import { mensajeDe, registrarError } from '../../comun/registro'
import { limitar } from '../../comun/unidades'
import { idioma } from '../../idioma'

/** A plain text, or a line that only a font of the pack can write. */
export type SubJefe = string | LineaVoz

const enFuente = (l: LineaVoz): LineaFuente | null => (l[3]?.tj ? l[3] : null)

export function subDeLinea(l: LineaVoz | null): SubJefe | null {
  if (!l) return null
  return enFuente(l) ? l : l[2] || null
}

/** Pictures of lines in a pack font: null while one is made, or when it can't be. */
const lienzos = new WeakMap<LineaFuente, HTMLCanvasElement | null>()

export function lienzoSub(l: LineaVoz): HTMLCanvasElement | null {
  const f = enFuente(l)
  if (!f) return null
  const hay = lienzos.get(f)
  if (hay !== undefined) return hay
  lienzos.set(f, null)
  // The radio comes along only where it is needed: encounters also run without a page.
  void import('../../vocast')
    .then(({ lienzoTexto }) => lienzoTexto(f.tj, `${idioma.carpeta(f.i)}vocast/ui/`, { 3: f.glifos }))
    .then(cv => lienzos.set(f, cv))
    .catch((e: unknown) => registrarError('jefes', `subtitle: ${mensajeDe(e)}`))
  return null
}

const conTexto = (lineas: readonly LineaVoz[]): boolean => lineas.some(l => subDeLinea(l) !== null)
const fin = (lineas: readonly LineaVoz[] | undefined): number => lineas?.at(-1)?.[1] ?? 0

/** How far lines of another language are drawn out to fit the voice that is heard. */
const ESTIRA = [0.6, 1.5] as const

/**
 * The lines to show with a voice, in the language that the player reads. `traer` gets them in another language
 * than the voice's own.
 */
export async function subsTexto(
  voz: InfoVoz,
  traer?: (lengua: string) => Promise<LineaVoz[] | null>,
): Promise<LineaVoz[]> {
  const propias = voz.sub ?? []
  const lengua = idioma.texto
  if (lengua === (voz.idioma ?? 'en') && conTexto(propias)) return propias
  const otras = await traer?.(lengua).catch(() => null)
  if (!otras?.length) return propias
  const suyo = fin(otras)
  const mio = propias.length ? fin(propias) : (voz.seg ?? suyo)
  const k = suyo > 0 ? limitar(mio / suyo, ...ESTIRA) : 1
  return otras.map(([ini, hasta, t, extra]) =>
    extra ? [ini * k, hasta * k, t, extra] : [ini * k, hasta * k, t],
  )
}

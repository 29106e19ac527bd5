// The lines of a voice: which language they come from, and which of them sounds.
import type { InfoVoz, LineaVoz } from '../audio_consola'
import { limitar } from '../comun/unidades'
import { idioma } from '../idioma'

/** The line that is heard at second `t`. */
export function lineaEn(lineas: readonly LineaVoz[], t: number): LineaVoz | null {
  for (const l of lineas) if (l[0] <= t && t < l[1]) return l
  return null
}

export const conTexto = (lineas: readonly LineaVoz[]): boolean =>
  lineas.some(([, , texto, enFuente]) => texto !== '' || enFuente !== undefined)

const fin = (lineas: readonly LineaVoz[]): number => lineas.at(-1)?.[1] ?? 0

/** How far lines of another language are drawn out to fit the voice that is heard. */
const ESTIRA = [0.6, 1.5] as const

/**
 * The lines to show with a voice, in the language that the player reads. `traer` gets them in another language
 * than the voice's own.
 */
export async function subsTexto(
  voz: InfoVoz,
  traer?: (lengua: string) => Promise<readonly LineaVoz[] | null>,
): Promise<readonly LineaVoz[]> {
  const propias = voz.sub ?? []
  const lengua = idioma.texto
  if (lengua === (voz.idioma ?? 'en') && conTexto(propias)) return propias
  const otras = (await traer?.(lengua).catch(() => null)) ?? []
  const suyo = fin(otras)
  if (!(suyo > 0)) return propias
  const mio = propias.length ? fin(propias) : (voz.seg ?? suyo)
  const k = limitar(mio / suyo, ...ESTIRA)
  return otras.map(([ini, hasta, ...resto]): LineaVoz => [ini * k, hasta * k, ...resto])
}

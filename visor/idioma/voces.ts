// Where a voice lies. Each language numbers its recordings anew; a map for each language says which of its
// numbers says the same as which English one.
import { entero, registro } from '../comun/leer'

/** Folder and number of a recording. */
export type DondeVoz = [carpeta: string, numero: number]

export interface MapaVoces {
  /** English number to this language's. */
  directo: ReadonlyMap<number, number>
  inverso: ReadonlyMap<number, number>
}

export const BASE = 'en'
/** The expanded edition's own voices: English only, in a folder of their own, counted from 0. */
const VOZ_PLENAR = 500_000
const CUANTAS_PLENAR = 200_000

export function leerMapa(v: unknown): MapaVoces {
  const directo = new Map<number, number>()
  const inverso = new Map<number, number>()
  for (const [clave, valor] of Object.entries(registro(v))) {
    const base = entero(Number(clave || Number.NaN), -1)
    const local = entero(valor, -1)
    if (base < 0 || local < 0) continue
    directo.set(base, local)
    if (!inverso.has(local)) inverso.set(local, base)
  }
  return { directo, inverso }
}

const carpetaVoz = (k: string, raiz: string) =>
  k === BASE ? `${raiz}vocast/vox/` : `${raiz}idiomas/${k}/vox/`

/**
 * The recordings to try, best first, for voice `id` as language `desde` counts it, to be heard in `voz`.
 * `mapa` gives a language's numbers, null for English.
 */
export async function resolver(
  id: number,
  desde: string,
  voz: string,
  raiz: string,
  mapa: (k: string) => Promise<MapaVoces | null>,
): Promise<DondeVoz[]> {
  if (id >= VOZ_PLENAR && id < VOZ_PLENAR + CUANTAS_PLENAR) return [[`${raiz}plenar/vox/`, id - VOZ_PLENAR]]
  if (desde === BASE && voz === BASE) return [[carpetaVoz(BASE, raiz), id]]
  const enIngles = desde === BASE ? id : (await mapa(desde))?.inverso.get(id)
  const lista: DondeVoz[] = []
  if (desde === voz) lista.push([carpetaVoz(voz, raiz), id])
  else if (voz !== BASE && enIngles !== undefined) {
    const suya = (await mapa(voz))?.directo.get(enIngles)
    if (suya !== undefined) lista.push([carpetaVoz(voz, raiz), suya])
  }
  if (enIngles !== undefined) lista.push([carpetaVoz(BASE, raiz), enIngles])
  if (desde !== BASE && desde !== voz) lista.push([carpetaVoz(desde, raiz), id])
  return lista
}

// The pack's scenes and films in story order.
import { entero, listaDe, nombreSeguro, registro, rutaSegura, texto } from '../comun/leer'
import { duracion, jsonDe, type Tablas } from './tablas'
import { primeraLinea } from './textos'

interface Comun {
  /** The stage after which its place is named. */
  st: string | undefined
  disco: number
  /** Seconds. */
  dur: number
  /** Its first words, in English; none for a silent one. */
  en: string
  /** Its place in the list, from 1 on. */
  n: number
}
export type Pieza = Comun & ({ tipo: 'demo'; id: number } | { tipo: 'video'; id: string })

type SinNumero<T> = T extends Pieza ? Omit<T, 'n'> : never
type Suelta = SinNumero<Pieza>

function escena(v: unknown): Suelta | null {
  const d = registro(v)
  const id = entero(d.id, -1)
  if (id < 0) return null
  const [primera] = listaDe(d.stages, nombreSeguro)
  return {
    tipo: 'demo',
    id,
    st: nombreSeguro(d.contexto) ?? primera,
    disco: entero(d.disco, 1),
    dur: duracion(d.duracion),
    en: primeraLinea(texto(d.primer_subtitulo)),
  }
}

const video =
  ({ videos }: Tablas) =>
  (v: unknown): Suelta | null => {
    const d = registro(v)
    const id = rutaSegura(d.id)
    if (!id) return null
    return {
      tipo: 'video',
      id,
      st: videos.get(id)?.st,
      disco: entero(d.disco, 1),
      dur: duracion(d.duracion),
      en: primeraLinea(texto(d.primer_subtitulo)),
    }
  }

export async function leerPiezas(base: string, tablas: Tablas): Promise<Pieza[]> {
  const [escenas, videos] = await Promise.all([
    jsonDe(`${base}demos/indice.json`),
    jsonDe(`${base}demos/movie/indice.json`),
  ])
  // Scenes are numbered in story order.
  const sueltas = listaDe(registro(escenas).demos, escena).sort((a, b) => Number(a.id) - Number(b.id))
  const faltan = new Map(listaDe(registro(videos).videos, video(tablas)).map(v => [v.id, v]))
  const todas: Suelta[] = []
  for (const s of sueltas) {
    todas.push(s)
    for (const [id, { tras }] of tablas.videos) {
      const v = tras === s.id ? faltan.get(id) : undefined
      if (!v) continue
      todas.push(v)
      faltan.delete(id)
    }
  }
  todas.push(...faltan.values())
  return todas.map((p, i) => ({ ...p, n: i + 1 }))
}

/** Its first words in another language, from that language's folder. */
export async function lineaEn(carpeta: string, p: Pieza): Promise<string | null> {
  const d = registro(await jsonDe(`${carpeta}demos/${p.tipo === 'video' ? 'movie/' : ''}${p.id}.json`))
  const lineas =
    p.tipo === 'video'
      ? listaDe(d.sub, r => (Array.isArray(r) ? texto(r[2]) : null))
      : listaDe(d.subtitulos, s => texto(registro(s).texto) || null)
  return lineas[0] ? primeraLinea(lineas[0]) : null
}

// Every song of the pack, once: which place uses it, and as what.
import { esRegistro, lista, mapaDe, nombreSeguro, numeros, registro } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import type { SonidoEscenario } from '../sonido'
import { cancionesSgq } from './canciones'
import { jsonDe, leerTablas, lugarDe, type MusicaDisco, ordenDe } from './tablas'

export interface Tema {
  /** Its place in the list, from 1 on. */
  i: number
  /** File, and the song's number in it. */
  sgq: string
  n: number
  /** The stage whose instruments play it. */
  st: string
  lugar: string
  /** What its place plays it for, in Spanish and in English. */
  uso: string
  en: string
  /** All stages with that file. */
  sts: readonly string[]
  /** What the sound's table needs to know of it first. */
  tabla?: SonidoEscenario
}

const DISCO = 'vr/disco/sonido/'
/** The same folder as the sound reads names: from the folders of its stages. */
const DESDE_SONIDO = `../../${DISCO}`

async function cancionesDe(url: string) {
  try {
    const r = await fetch(url)
    if (r.ok) return cancionesSgq(new Uint8Array(await r.arrayBuffer()))
    registrarError('musica', `${url}: ${r.status}`)
  } catch (e) {
    registrarError('musica', `${url}: ${mensajeDe(e)}`)
  }
  return []
}

interface Grupo {
  sgq: string
  sts: string[]
  canciones: number[]
}

/** Stages by their song file, in story order. */
function agrupar(escenarios: unknown, orden: (st: string) => number): Grupo[] {
  const tabla = [...mapaDe(escenarios, (v, st) => (esRegistro(v) && nombreSeguro(st) ? v : null))]
  tabla.sort(([a], [b]) => orden(a) - orden(b) || (a < b ? -1 : 1))
  const grupos = new Map<string, Grupo>()
  for (const [st, e] of tabla) {
    const sgq = nombreSeguro(e.sgq)
    if (!sgq) continue
    let g = grupos.get(sgq)
    if (!g) grupos.set(sgq, (g = { sgq, sts: [], canciones: [] }))
    g.sts.push(st)
    if (!g.canciones.length) g.canciones = numeros(lista(e.canciones))
  }
  return [...grupos.values()]
}

type Uso = Pick<Tema, 'uso' | 'en'>
const numerado = (n: number): Uso => ({ uso: `TEMA ${n}`, en: `SONG ${n}` })

function usoDe({ canciones: [normal, alerta] }: Grupo, n: number): Uso {
  if (n === normal) return { uso: 'TEMA DEL LUGAR', en: 'MAIN THEME' }
  return n === alerta ? { uso: 'ALERTA', en: 'ALERT' } : numerado(n)
}

const tablaDisco = ({ bancos, sgq, qtn }: MusicaDisco, n: number): SonidoEscenario => ({
  bancos: bancos.map(b => DESDE_SONIDO + b),
  sgq: DESDE_SONIDO + sgq,
  ...(qtn && { qtn: DESDE_SONIDO + qtn }),
  canciones: [n, n],
})

export async function leerTemas(base: string): Promise<Tema[]> {
  const [tablas, sonidos] = await Promise.all([leerTablas(base), jsonDe(`${base}sonido/escenarios.json`)])
  const grupos = agrupar(registro(sonidos), ordenDe(tablas))
  const [deGrupos, deDisco] = await Promise.all([
    Promise.all(grupos.map(g => cancionesDe(`${base}sonido/sgq/${g.sgq}.sgq`))),
    Promise.all(tablas.disco.map(m => cancionesDe(`${base}${DISCO}${m.sgq}.sgq`))),
  ])
  const vistas = new Set<string>()
  const nueva = ({ firma }: { firma: string }) => !vistas.has(firma) && !!vistas.add(firma)
  const temas: Tema[] = []
  const agregar = (t: Omit<Tema, 'i'>) => temas.push({ ...t, i: temas.length + 1 })
  grupos.forEach((g, k) => {
    for (const { n } of deGrupos[k].filter(nueva)) {
      const st = tablas.bancosDe.get(`${g.sgq}:${n}`) ?? g.sts[0]
      agregar({ sgq: g.sgq, n, st, lugar: lugarDe(tablas, st), ...usoDe(g, n), sts: g.sts })
    }
  })
  tablas.disco.forEach((m, k) => {
    const st = `disco:${m.sgq}:${m.bancos.join(',')}`
    for (const { n } of deDisco[k].filter(nueva))
      agregar({
        ...{ sgq: m.sgq.split('_')[0], n, st, lugar: m.nombre, ...numerado(n), sts: [st] },
        tabla: tablaDisco(m, n),
      })
  })
  return temas
}

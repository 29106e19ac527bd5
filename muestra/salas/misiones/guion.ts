// A mission's story in the form in which its room wants it: the script, and apart from it who starts what by going where.
import { hex4 } from '../../../visor/comun/hash'
import type { Caja } from '../../../visor/comun/tipos_nivel'
import { type Argumento, bloqueDe, type DocumentoGuion } from '../../../visor/vocast_zsl'
import { Libreto } from '../../guion/libreto'
import type { Construido } from '../../mundo/escenario'

interface Guion {
  documento: DocumentoGuion
  /** For the mission's own block. */
  trampas: { zona: number; chara: number; ev: number; proc: string }[]
  zonas: Record<string, readonly Caja[]>
}

/** Numbers of the procedures that traps start: far from those that the story counts. */
const PRIMERA = 0x4000

const idDe = (x: Argumento | undefined): number =>
  typeof x === 'object' && x && 'id' in x && typeof x.id === 'number' ? x.id : 0

export function guionDe(clave: string, c: Construido, contar: (l: Libreto) => void): Guion {
  const l = new Libreto(clave, c)
  l.contar(clave, contar)
  const { main, procs, zonas, vars } = l.documento()
  const trampas: Guion['trampas'] = []
  const propios = { ...procs }
  const usadas: Guion['zonas'] = {}
  // The room has made its own actors by the time the script begins.
  const resto = main.slice(c.nivel.actores.length).filter(o => {
    if (!('cmd' in o) || o.cmd !== 'trap') return true
    const [zona, chara, ev] = o.args.slice(0, 3).map(idDe)
    const proc = hex4(PRIMERA + trampas.length)
    propios[proc] = bloqueDe(o.args[3]) ?? []
    trampas.push({ zona: zona ?? 0, chara: chara ?? 0, ev: ev ?? 0, proc })
    const cajas = zonas[zona ?? 0]
    if (cajas) usadas[hex4(zona ?? 0)] = cajas
    return false
  })
  return { documento: { vars, main: resto, procs: propios, zonas: {}, nivel: [] }, trampas, zonas: usadas }
}

// The edges of a room, along which its sparks run: wherever two surfaces of its boxes meet.
import type { Punto3 } from '../../visor/comun/tipos_nivel'
import { type Bloque, type Bloques, cajaMm } from '../mundo/bloques'

export interface DatosChispas {
  /** Corners in mm, and for each one those that an edge joins to it. */
  piezas: { v: Punto3[]; ady: number[][] }[]
}

/** A spark takes so long a way in one go; mm. */
const TRAMO = 1500

/** Of the four quarters about an edge, how many are solid: a flat surface has two side by side. */
function esArista(b: Bloques, eje: 0 | 1 | 2, medio: Punto3): boolean {
  const [j, k] = eje === 0 ? [1, 2] : eje === 1 ? [0, 2] : [0, 1]
  const lleno = (dj: number, dk: number): boolean => {
    const p: Punto3 = [...medio]
    p[j as 0] += dj
    p[k as 0] += dk
    return b.macizo(...p)
  }
  const [a, c, d, e] = [lleno(-1, -1), lleno(1, -1), lleno(-1, 1), lleno(1, 1)]
  const n = [a, c, d, e].filter(Boolean).length
  return n === 1 || n === 3 || (n === 2 && a === e)
}

/** For a closed world (`Bloques.cerrar`, which building a stage does); only edges within `dentro`, borders included. */
export function chispasDe(b: Bloques, dentro: Bloque): DatosChispas {
  const [min, max] = cajaMm(dentro)
  const cortes = b.cortes.map((c, i) => c.filter(v => v >= min[i as 0] && v <= max[i as 0]))
  const v: Punto3[] = []
  const ady: number[][] = []
  const lugar = new Map<string, number>()
  const vertice = (p: Punto3): number => {
    const clave = p.join()
    let i = lugar.get(clave)
    if (i === undefined) {
      lugar.set(clave, (i = v.length))
      v.push(p)
      ady.push([])
    }
    return i
  }
  for (const eje of [0, 1, 2] as const) {
    const [j, k] = ([0, 1, 2] as const).filter(n => n !== eje) as [0 | 1, 1 | 2]
    for (const cj of cortes[j] ?? [])
      for (const ck of cortes[k] ?? []) {
        const en = (c: number): Punto3 => {
          const p: Punto3 = [0, 0, 0]
          p[eje] = c
          p[j] = cj
          p[k] = ck
          return p
        }
        const c = cortes[eje] ?? []
        for (let i = 1; i < c.length; i++) {
          const [de, a] = [c[i - 1] ?? 0, c[i] ?? 0]
          if (!esArista(b, eje, en((de + a) / 2))) continue
          const n = Math.ceil((a - de) / TRAMO)
          let previo = vertice(en(de))
          for (let s = 1; s <= n; s++) {
            const nuevo = vertice(en(Math.round(de + ((a - de) * s) / n)))
            ady[previo]?.push(nuevo)
            ady[nuevo]?.push(previo)
            previo = nuevo
          }
        }
      }
  }
  return { piezas: v.length ? [{ v, ady }] : [] }
}

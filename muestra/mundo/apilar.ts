// A tall stage is described in one piece, in its true heights. The engine wants it as storeys of one height, each
// a map of its own that counts from its own floor, and stacks them again: here is where it is cut.
import { hex4, strcode } from '../../visor/comun/hash'
import type { Actor, NodoRuta, Opciones, Punto3, ValorOpcion, Zqc } from '../../visor/comun/tipos_nivel'
import { mm } from './bloques'
import { ALTO_CONTROL, type Construido } from './escenario'

/** Height of the player's control point, as the engine chooses his storey by it. */
const CONTROL = mm(ALTO_CONTROL)
/** A wall goes on this far above its storey: whoever climbs the last steps is still held by it. */
const ENCIMA = 2000

export interface Pisos {
  /** Names of the maps, the lowest first. */
  mapas: readonly [string, string, string]
  /** From floor to floor, m. */
  alto: number
}

/** The storey between whose floor and ceiling something at this height (m) is. */
const plantaDe = ({ alto }: Pisos, y: number): 0 | 1 | 2 => (y < alto - 0.3 ? 0 : y < 2 * alto - 0.3 ? 1 : 2)

/** The storey to which the engine counts whoever stands at this height (m): it changes halfway up the stairs. */
const pisoDe = ({ alto }: Pisos, y: number): 0 | 1 | 2 => {
  const n = Math.floor((y + alto / 2 + CONTROL / 1000) / alto)
  return n < 1 ? 0 : n > 1 ? 2 : 1
}

/** Upper storeys are one model each. */
export const piezaDePiso =
  (p: Pisos) =>
  ([, y]: readonly [number, number, number]): [string, number] | null => {
    const n = plantaDe(p, y)
    return n ? [p.mapas[n], n * p.alto] : null
  }

/** `datos`: what the tower's file holds besides maps and pieces. */
export function apilar(c: Construido, p: Pisos, datos: object): Construido {
  const { id, mapas: hechos } = c.nivel
  const dy = (n: number) => mm(p.alto * n)
  const ids = p.mapas.map(strcode)
  const rutaDe = (n: number) => `niveles/${id}/${hex4(ids[n]!)}.glb`
  const abajo = hechos[0]!
  const suelos = Object.fromEntries(
    p.mapas.map((_, n) => [n ? `suelo_${n}` : 'suelo', sueloDe(c.zqc, n, p, dy(n))]),
  )
  const tabla = Array.from({ length: 48 }, (_, i) => (i % 16 ? -1 : i / 16 - 1))
  const arriba = [1, 2].map(rutaDe)
  return {
    ...c,
    suelos,
    nivel: {
      ...c.nivel,
      principal: ids[0]!,
      visibles: [ids[0]!],
      mapas: [0, 1, 2].map(n => {
        const piezas = n ? [rutaDe(n)] : abajo.piezas.filter(r => !arriba.includes(r))
        return {
          id: ids[n]!,
          piezas,
          modelos: piezas.map(r => Number.parseInt(r.slice(-8, -4), 16)),
          zqc_json: [`niveles/${id}/${n ? `suelo_${n}` : 'suelo'}.json`],
        }
      }),
      actores: c.nivel.actores.map(a => {
        const n = plantaDe(p, a.p[1] / 1000)
        return { ...bajar(a, dy(n)), mapa: ids[n]! }
      }),
    },
    datos: {
      ...c.datos,
      torvane: {
        mapas: ids,
        tabla,
        piezas: arriba,
        modelos: {},
        seccion: dy(1),
        paso: dy(1),
        base: 0,
        altura_orvek: CONTROL,
        umbral_menos: 0,
        ...datos,
      },
    },
  }
}

const baja = (q: readonly number[], dy: number): Punto3 => [q[0]!, q[1]! - dy, q[2]!]
const bajaNodo = (q: NodoRuta, dy: number): NodoRuta => ({ ...q, p: baja(q.p, dy) })

/** Options that hold places: a point, or the two corners of a box. */
function bajarOpciones(opts: Opciones, dy: number): Opciones {
  const nuevas: Opciones = { ...opts }
  const v = (l: 'p' | 'b', largo: number) => {
    const o = opts[l]
    if (o?.length !== largo) return
    nuevas[l] = o.map((x, i): ValorOpcion => (i % 3 === 1 && typeof x === 'number' ? x - dy : x))
  }
  v('p', 3)
  v('b', 6)
  return nuevas
}

function bajar(a: Actor, dy: number): Actor {
  if (!dy) return a
  return {
    ...a,
    p: baja(a.p, dy),
    opts: bajarOpciones(a.opts, dy),
    ...(a.puntos ? { puntos: a.puntos.map(q => bajaNodo(q, dy)) } : {}),
  }
}

/** One storey's collision file. Walls that reach through several storeys stand in each. */
function sueloDe(z: Zqc, n: number, p: Pisos, dy: number): Zqc {
  const de = (y: number) => pisoDe(p, y / 1000)
  const suelo = dy - mm(p.alto) / 2 - CONTROL
  const techo = suelo + mm(p.alto) + ENCIMA
  const nuevo = new Map<number, number>()
  z.zonas.forEach((q, i) => {
    if (de(q.p[1]) === n) nuevo.set(i, nuevo.size)
  })
  return {
    grupos: z.grupos.map(g => ({
      paredes: g.paredes.flatMap(w => {
        const [bajo, alto] = [Math.min(w.a[1], w.b[1]), Math.max(w.a[1], w.b[1]) + w.alto]
        if ((n && alto <= suelo) || (n < 2 && bajo >= techo)) return []
        // Only upright ones can be cut: the others are no longer than a few steps.
        const corta = w.a[1] === w.b[1]
        const y = corta && n ? Math.max(bajo, suelo) : bajo
        const h = corta ? Math.min(alto, n < 2 ? techo : alto) - y : w.alto
        const en = (q: Punto3): Punto3 => [q[0], (corta ? y : q[1]) - dy, q[2]]
        return [{ ...w, a: en(w.a), b: en(w.b), alto: h }]
      }),
      pisos: g.pisos
        .filter(q => de(Math.max(...q.puntos.map(v => v[1]))) === n)
        .map(q => ({ ...q, puntos: q.puntos.map(v => baja(v, dy)) as typeof q.puntos })),
      triggers: g.triggers
        .filter(t => de(t.caja[0][1]) === n)
        .map(t => ({ ...t, caja: [baja(t.caja[0], dy), baja(t.caja[1], dy)] as typeof t.caja })),
    })),
    zonas: [...nuevo.keys()].map(i => {
      const q = z.zonas[i]!
      const quedan = q.vecinas
        .map((v, k) => [nuevo.get(v), q.dist[k]!] as const)
        .filter(v => v[0] !== undefined)
      return {
        ...q,
        p: baja(q.p, dy),
        vecinas: quedan.map(v => v[0]!),
        dist: quedan.map(v => v[1]),
      }
    }),
    // All routes in every file: so their numbers stay the same.
    rutas: z.rutas.map(r => ({ puntos: r.puntos.map(q => bajaNodo(q, dy)) })),
  }
}

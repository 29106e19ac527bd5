// The way: a search through places and moments for the fastest one on which nobody looks.
import type { Vector3 } from 'three'
import { ESCALON } from '../../../visor/comun/suelos'
import { PARED } from '../../../visor/comun/tipos_nivel'
import { ANG } from '../../../visor/comun/unidades'
import type { Viaje } from '.'
import { Q, t } from './reloj'
import { CADA, difRumbo, igual, MEDIA_VUELTA, miradas, type Ojo, ojos, ubicar, type Visto } from './vigias'

/** How somebody goes: seconds for a quarter of a metre, and the heights at which walls stop him and guards see him. */
interface Andar {
  paso: number
  cadera: number
  visto: number
}

/**
 * Metres between places. Half a metre makes two units of a quarter metre, which is DERECHO; the
 * 0.71 m across a corner count as 0.75, which is CRUZADO.
 */
const LADO = 0.5
/** Units of time for a step to a neighbour, across a corner, and for a moment's wait. */
const [DERECHO, CRUZADO, ESPERA] = [2, 3, 3]
const RADIO = 0.3

const DE_PIE: Andar = { paso: 0.1, cadera: 0.75, visto: 1.1 }
const andar = (despacio: boolean): Andar => {
  const { reptando } = Q().trabas
  if (reptando) return { paso: 0.36, cadera: 0.25, visto: 0.136 }
  return despacio || Q().juego?.ov.enAgua ? { ...DE_PIE, paso: 0.2 } : DE_PIE
}

interface Celda {
  x: number
  y: number
  z: number
  vecinas: number[] | null
}
export interface Plan {
  puntos: { x: number; y: number; z: number; t: number }[]
  /** Looks again: the rest of the way, so much later, is still free. */
  atrasar: (i: number, ms: number) => boolean
  /** What each guard was expected to do. */
  revisar: () => boolean
}

export const SIN_FIN = 'the search has no end'
/** Places lie in a grid about him. Narrow gaps may slip through its meshes: then it is moved by so much. */
export const REJILLAS = [
  [0, 0],
  [0.25, 0.25],
  [0.25, 0],
  [0, 0.25],
] as const

/** The fastest way that nobody sees; a text says why there is none. */
export function planear(
  { evita = [], luego = [], sin = [], cerca = 0.4, despacio = false, desde }: Viaje,
  [metaX, metaZ, metaY]: Viaje['a'][number],
  limite: number,
  [correX, correZ]: (typeof REJILLAS)[number] = REJILLAS[0],
): Plan | string {
  const j = Q().juego
  if (!j) return 'no game'
  const { muros } = j
  const como = desde ? DE_PIE : andar(despacio)
  // pasa overwrites v as a scratch vector, so o keeps the start apart: the keys of the grid are
  // reckoned from it.
  const v: Vector3 = Q().rig.position.clone()
  if (desde) v.set(desde[0], desde[1], desde[2])
  const o = v.clone()

  const guardias: { ojo: Ojo; ronda: Visto[]; fase: number; duda: number }[] = []
  for (const [quien, ojo] of ojos) {
    if ('nombre' in quien && typeof quien.nombre === 'number' && sin.includes(quien.nombre)) continue
    // One guard whose round is unknown ends the planning, since ven looks its states up in known
    // rounds.
    if (!ubicar(ojo) || !ojo.ronda) return 'mirando'
    for (const duda of [0, ...ojo.dudas])
      guardias.push({ ojo, ronda: ojo.ronda, fase: ojo.fase + duda + ojo.ronda.length * 30, duda })
  }
  /** Where he will be so many looks from now. */
  const estado = ({ ronda, fase }: (typeof guardias)[number], luego: number): Visto =>
    ronda[(fase + luego) % ronda.length]!
  // Looks per unit of time, at 30 frames a second: with 0.1 s a unit this is 0.6, so unit 10 falls
  // on look 6.
  const porPaso = (como.paso * 30) / CADA
  const ven = (c: { x: number; y: number; z: number }, paso: number): boolean => {
    const m = Math.round(paso * porPaso + ((desde?.[3] ?? 0) * 30) / CADA)
    for (const q of guardias) {
      // A guard may be a little early or late, so the looks three before and four after count as
      // well, and one of them seeing him is enough. Nothing before the first look is asked for.
      const antes = estado(q, Math.max(0, m - 3))
      const luego = estado(q, m + 4)
      // Who turns about may do so on either side.
      const gira = difRumbo(antes.rumbo, luego.rumbo) > MEDIA_VUELTA
      for (const s of [antes, estado(q, m), luego]) {
        // On such a turn he is taken to face the place itself, so his heading hides nobody;
        // distance, height and walls still can.
        const mira = gira ? { ...s, rumbo: Math.atan2(c.x - s.x, c.z - s.z) / ANG } : s
        if (q.ojo.ve(mira, c.x, c.y + como.visto, c.z)) return true
      }
    }
    return false
  }

  // Checks what he does after arriving, with times in seconds from then on, every quarter of a
  // second. Between points at 0 s and 2 s, s = 0.5 gives k = 0.25, a quarter of the way. The first
  // point has none before it and is tested once, at its own time.
  const libreLuego = (paso: number): boolean => {
    for (const [i, [hasta, x, y, z]] of luego.entries()) {
      const [de, x0, y0, z0] = luego[i - 1] ?? [hasta, x, y, z]
      for (let s = de; s <= hasta; s += 0.25) {
        const k = hasta > de ? (s - de) / (hasta - de) : 1
        const p = { x: x0 + (x - x0) * k, y: y0 + (y - y0) * k, z: z0 + (z - z0) * k }
        if (ven(p, paso + s / como.paso)) return false
      }
    }
    return true
  }

  const celdas: Celda[] = []
  const donde = new Map<string, number[]>()
  // One column of the grid may hold several floors; heights less than 0.15 m apart are one place.
  // An index stays valid because celdas only grows.
  const celda = (x: number, y: number, z: number): number => {
    const k = `${Math.round((x - o.x - correX) / LADO)},${Math.round((z - o.z - correZ) / LADO)}`
    const aqui = donde.get(k) ?? []
    for (const i of aqui) if (Math.abs((celdas[i]?.y ?? 0) - y) < 0.15) return i
    celdas.push({ x, y, z, vecinas: null })
    aqui.push(celdas.length - 1)
    donde.set(k, aqui)
    return celdas.length - 1
  }
  // The ray at hip height runs RADIO past the target, so a wall just behind it counts too. Then
  // the body is set down there: if walls push it 0.08 m or more aside, it has no room.
  const pasa = (a: Celda, x: number, y: number, z: number): boolean => {
    const [dx, dy, dz] = [x - a.x, y - a.y, z - a.z]
    const d = Math.hypot(dx, dy, dz)
    if (muros.rayo(a.x, a.y + como.cadera, a.z, dx / d, dy / d, dz / d, d + RADIO, PARED.jugador) < Infinity)
      return false
    v.set(x, y, z)
    muros.empujar(v, RADIO, PARED.jugador)
    return Math.hypot(v.x - x, v.z - z) < 0.08
  }
  const vecinas = (i: number): number[] => {
    const c = celdas[i]!
    if (c.vecinas) return c.vecinas
    c.vecinas = []
    for (const [ix, iz] of [
      [1, 0],
      [-1, 0],
      [0, 1],
      [0, -1],
      [1, 1],
      [1, -1],
      [-1, 1],
      [-1, -1],
    ] as const) {
      // Just the first place, index 0, adds the shift, and the rest inherit it: with 0.25, a start
      // at x = 0 gets neighbours at 0.75, 0.25 and -0.25.
      const x = c.x + ix * LADO + (i ? 0 : correX)
      const z = c.z + iz * LADO + (i ? 0 : correZ)
      const y = j.alturaPiso(x, z, c.y)
      if (y === null || Math.abs(y - c.y) > ESCALON) continue
      // Without a height the rectangle bars any floor, as piso is then y itself; with 12 it bars
      // floors above 11.
      if (evita.some(([x0, x1, z0, z1, piso = y]) => x > x0 && x < x1 && z > z0 && z < z1 && y > piso - 1))
        continue
      // A diagonal needs both straight steps beside it free, or he would cut through a corner.
      if (ix && iz && (!pasa(c, c.x, c.y, z) || !pasa(c, x, c.y, c.z))) continue
      if (pasa(c, x, y, z)) c.vecinas.push(celda(x, y, z))
    }
    return c.vecinas
  }

  // Every state is a place at a time; the nearest to the goal goes first.
  const falta = (c: Celda) => Math.max(0, Math.hypot(c.x - metaX, c.z - metaZ) - cerca) * (DERECHO / LADO)
  // States still to be opened, by the least total time they promise. Opened ones go to nodos,
  // where de is the index of the one before, -1 at the start.
  const capas: { i: number; paso: number; de: number }[][] = []
  const nodos: { i: number; paso: number; de: number }[] = []
  const vistos = new Set<number>()
  // A place may be entered again at another time, so the key holds both; 8192 keeps them apart
  // because states open below layer 8000. No state goes into a layer before its parent's, which
  // the loop has already left.
  const meter = (i: number, paso: number, de: number, desde = 0) => {
    const clave = i * 8192 + paso
    if (vistos.has(clave)) return
    vistos.add(clave)
    const f = Math.max(desde, Math.ceil(paso + falta(celdas[i]!)))
    const capa = (capas[f] ??= [])
    capa.push({ i, paso, de })
  }
  meter(celda(o.x, o.y, o.z), 0, -1)
  const maximo = Math.min(8000, limite / como.paso)
  for (let f = 0; f < maximo; f++) {
    const capa = capas[f]
    if (!capa) continue
    for (let s = capa.pop(); s; s = capa.pop()) {
      const c = celdas[s.i]!
      // Where he stands now can't be helped, so moment 0 goes unchecked, unless the start is an
      // imagined one.
      if ((s.paso > 0 || desde) && ven(c, s.paso)) continue
      const yo = nodos.push(s) - 1
      const llega = Math.hypot(c.x - metaX, c.z - metaZ) <= cerca && Math.abs(c.y - (metaY ?? c.y)) < 1
      // If what follows would be seen, the state is opened like the others, and waiting here may
      // still bring a later arrival.
      if (llega && libreLuego(s.paso)) return armar(yo)
      if (nodos.length > 400_000) return SIN_FIN
      for (const k of vecinas(s.i)) {
        const q = celdas[k]!
        meter(k, s.paso + (Math.abs(q.x - c.x) + Math.abs(q.z - c.z) > LADO * 1.5 ? CRUZADO : DERECHO), yo, f)
      }
      meter(s.i, s.paso + ESPERA, yo, f)
    }
  }
  return `no unseen way to ${metaX}, ${metaZ} from ${o.x.toFixed(1)}, ${o.z.toFixed(1)} within ${limite} s (${celdas.length} places)`

  function armar(fin: number): Plan {
    const puntos: Plan['puntos'] = []
    for (let k = fin; k >= 0; k = nodos[k]!.de) {
      const { i, paso } = nodos[k]!
      const c = celdas[i]!
      puntos.unshift({ x: c.x, y: c.y, z: c.z, t: t + paso * como.paso * 1000 })
    }
    // Here desde is the count of looks when the plan was made, from which ven and estado reckon.
    const desde = miradas
    const inicio = t
    return {
      puntos,
      atrasar: (i, ms) => {
        const van = miradas - desde
        for (const q of guardias) {
          if (!ubicar(q.ojo) || !q.ojo.ronda) return false
          q.ronda = q.ojo.ronda
          const n = q.ronda.length
          // The phase is today's, so the looks gone by are taken off: phase 2 after 5 looks in a
          // round of 10 gives 7, and estado adds the 5 again. The second remainder keeps it from
          // being negative.
          q.fase = (((q.ojo.fase + q.duda - van) % n) + n) % n
        }
        const resto = puntos.slice(i)
        const dentro = (a: (typeof puntos)[number]) => (a.t + ms - inicio) / 1000 / como.paso
        if (resto.some(a => ven(a, dentro(a)))) return false
        // Times move only once the whole rest is free; after a refusal the points stand as before.
        for (const a of resto) a.t += ms
        return true
      },
      revisar: () =>
        guardias.every(q => {
          // Copies with a doubt are guesses and can't fail the plan; a guard's main entry must
          // match his latest look.
          const ahora = q.ojo.l.at(-1)
          return !!q.duda || !ahora || igual(q.ojo.tolera, ahora, estado(q, miradas - desde))
        }),
    }
  }
}

// Guards are solid to each other: they walk round whoever is in the way and make room in a narrow place. All
// of it gives way a little, so that nobody ever stays stuck.
import { Vector3 } from 'three'
import { ANG, limitar } from '../comun/unidades'
import type { Juego } from './juego'
import { abierto, deCuerpo, mismoPiso, pisable } from './lugares'
import type { Guardia } from './tipos'

/** Two guards keep this far from each other, m. */
const ESPACIO = 0.5

// ---------------------------------------------------------------- round each other

/** A guard looks this far ahead for others, m. */
const ADELANTE = 1.3
/** Distance between two who go the same way, m, and the speed of whoever comes too near. */
const FILA = 1.1
const DESPACIO = 0.75
/** Room beside whom he passes, m. */
const AL_LADO = 0.6
/** Having turned this far, he keeps to the side that he chose. */
const INDECISO = 100
/** From straight ahead he turns no further than this to pass. */
const DESVIO_MAX = 800

/**
 * The way to walk so as to pass beside the nearest one ahead; `dir` itself when nobody is. Behind somebody who
 * goes the same way he slows down.
 */
export function rodear(juego: Juego, g: Guardia, dir: number): number {
  const { vivos } = juego
  const p = g.o.position
  const sen = Math.sin(dir * ANG)
  const cos = Math.cos(dir * ANG)
  let cerca = ADELANTE
  let lado = 0
  let despacio = false
  for (let i = 0; i < vivos.length; i++) {
    const otro = vivos[i]
    const q = otro.o.position
    const dx = q.x - p.x
    const dz = q.z - p.z
    const frente = dx * sen + dz * cos
    if (frente <= 0 || frente >= cerca || otro === g) continue
    // To the left of the way is positive.
    const izq = dx * cos - dz * sen
    if (Math.abs(izq) >= AL_LADO || !mismoPiso(p, q) || !deCuerpo(otro)) continue
    // Whoever goes the same way as fast is no obstacle, but followed at a distance.
    if (otro.vel >= g.vel * DESPACIO && Math.cos((otro.rot - dir) * ANG) > 0.5) {
      despacio ||= Math.abs(izq) < AL_LADO / 2 && frente < FILA
      continue
    }
    cerca = frente
    lado = izq
  }
  if (despacio) g.vel *= DESPACIO
  const quiere = cerca === ADELANTE || g.roce < 0 ? 0 : elegirLado(juego, g, dir, cerca, lado)
  g.rodeo = Math.abs(quiere - g.rodeo) < 8 ? quiere : g.rodeo + (quiere - g.rodeo) / 3
  return (dir + Math.round(g.rodeo)) & 4095
}

/** Face to face both pass on the right, else each where he has more room; and he doesn't waver. */
function elegirLado(juego: Juego, g: Guardia, dir: number, frente: number, izq: number): number {
  const antes = Math.abs(g.rodeo) > INDECISO ? Math.sign(g.rodeo) : izq > -0.05 ? -1 : 1
  const a = desvio(frente, izq, antes)
  if (abierto(juego, g, dir + a, ESPACIO)) return a
  const b = desvio(frente, izq, -antes)
  return abierto(juego, g, dir + b, ESPACIO) ? b : 0
}

/** Turn that leads past somebody `frente` ahead and `izq` to the left, on his left (1) or right (−1). */
const desvio = (frente: number, izq: number, signo: number): number =>
  limitar(Math.round(Math.atan2(izq + signo * AL_LADO, frente) / ANG), -DESVIO_MAX, DESVIO_MAX)

// ---------------------------------------------------------------- apart

/** What a step gives way at most, m; and the share of his own way that a walking guard loses. */
const CEDE = 0.03
const FRENA = 0.5
/** Steps against somebody until a walking guard squeezes past, and how long he may. */
const PACIENCIA = 50
const COLARSE = 25

const destino = new Vector3()

/** Moves a guard out of the others. Walls come after this, and have the last word. */
export function apartar(juego: Juego, g: Guardia, otros: readonly Guardia[]): void {
  if (g.roce < 0) {
    g.roce++
    return
  }
  if (!deCuerpo(g)) return
  const p = g.o.position
  let x = 0
  let z = 0
  for (let i = 0; i < otros.length; i++) {
    const otro = otros[i]
    const q = otro.o.position
    const dx = p.x - q.x
    const dz = p.z - q.z
    if (Math.abs(dx) >= ESPACIO || Math.abs(dz) >= ESPACIO || otro === g || otro.roce < 0) continue
    const d = Math.hypot(dx, dz)
    if (d >= ESPACIO || !mismoPiso(p, q) || !deCuerpo(otro)) continue
    const falta = ESPACIO - d
    if (d > 0.01) {
      x += (dx / d) * falta
      z += (dz / d) * falta
    } else {
      // On the very same spot everybody has a direction of his own.
      x += Math.sin(g.num * 2.4) * falta
      z += Math.cos(g.num * 2.4) * falta
    }
  }
  if (x === 0 && z === 0) {
    g.roce = 0
    return
  }
  const sen = Math.sin(g.rot * ANG)
  const cos = Math.cos(g.rot * ANG)
  const izq = limitar(x * cos - z * sen, -CEDE, CEDE)
  const anda = g.vel > 0
  const frente = limitar(x * sen + z * cos, anda ? -FRENA * g.vel : -CEDE, anda ? 0 : CEDE)
  if (anda && frente < 0 && ++g.roce > PACIENCIA) g.roce = -COLARSE
  destino.set(p.x + izq * cos + frente * sen, p.y, p.z + frente * cos - izq * sen)
  // Nobody is pushed off a floor, or to where no way leads.
  if (!pisable(juego, destino.x, p.y - g.altCtrl, destino.z)) return
  if (juego.zonaDe(p) < 0 || juego.zonaDe(destino) >= 0) p.copy(destino)
}

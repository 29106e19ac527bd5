// Keeps the player out of walls: his step slides along them, and his body stays clear of their corners.
import { type Mesh, Vector3 } from 'three'
import { limitar } from '../../comun/unidades'
import { deCuerpo, mismoPiso } from '../../juego'
import { paredCercana } from '../../rayos_camara'
import { E } from '../estado'
import { esDeOrvek, primerGolpe } from '../nivel/rayos'

export const RADIO = 0.3
export const PASO = 0.45
/** Walls and corners never come nearer to the middle of the body: the eye would look through them. */
const HOLGURA = 0.2
/** No step ends nearer to the wall ahead than this. */
const ROCE = 0.05
const PASADAS = 2
/** Two people stand no nearer than this, middle to middle. */
const CUERPO = 0.5

/**
 * Heights above the feet at which walls are felt. Only the first one decides whether there is a wall to lean
 * on; the others keep the head out of ledges that leave room for the legs.
 */
const ALTURAS = { parado: [0.75, 1.1, 1.4], bajo: [0.25], visible: [PASO, 1, 1.5] } as const

const desde = new Vector3()
const d = new Vector3()
const n = new Vector3()
const choque = { n: new Vector3(), punto: new Vector3() }

/** Collision walls when the stage has them, else what is seen. */
export const paredes = () => (E.colParedes.length ? E.colParedes : E.colisiones)

const conParedes = () => E.modo === 'escenarios' && E.colParedes.length > 0

/**
 * Bends the step `mov` of somebody who stands at `pos` so that it enters no wall, and returns it. `pos`
 * stays. The wall touched is left in `E.choquePared`.
 */
export function deslizar(pos: Vector3, mov: Vector3): Vector3 {
  const queria = mov.length()
  if (queria < 1e-6) return mov
  const conCol = conParedes()
  const mallas = conCol ? E.colParedes : E.colisiones
  const alturas = ALTURAS[!conCol ? 'visible' : E.agachado && !E.vuelo ? 'bajo' : 'parado']
  for (let pasada = 0; pasada <= PASADAS; pasada++) {
    const len = mov.length()
    if (len < 1e-6) break
    d.copy(mov).divideScalar(len)
    for (const h of alturas) {
      desde.copy(pos)
      desde.y += h
      const g = primerGolpe(desde, d, len + RADIO, mallas)
      if (!g) continue
      n.copy(g.normal).setY(0)
      const largo = n.length()
      if (largo < 0.001) continue
      n.divideScalar(largo)
      if (n.dot(d) > 0) n.negate()
      // On a slow machine a step is as long as the body is wide: it leads up to the wall, not just to where it began.
      const libre = limitar((g.distancia - RADIO) / len, 0, 1)
      const entra = mov.dot(n) * (1 - libre)
      if (pasada === PASADAS) {
        // Still a wall ahead after sliding along two: a crease. Going on would lead through one of them.
        if (entra < -0.01 * len) mov.set(0, 0, 0)
        break
      }
      if (entra < 0) mov.addScaledVector(n, -entra)
      if (conCol && h === alturas[0]) {
        choque.n.copy(n)
        choque.punto.copy(g.punto)
        E.choquePared = choque
      }
      if (g.distancia < RADIO) mov.addScaledVector(n, (RADIO - g.distancia) * 0.5)
      break
    }
  }
  apartar(pos, mov, alturas[0], mallas, queria)
  if (alturas.length > 1) apartar(pos, mov, alturas[alturas.length - 1], mallas, queria)
  // In a gap narrower than he is, one wall would push him through the other: there he stays where he is.
  const len = mov.length()
  if (len < 1e-6) return mov
  desde.copy(pos).y += alturas[0]
  if (primerGolpe(desde, d.copy(mov).divideScalar(len), len + ROCE, mallas)) mov.set(0, 0, 0)
  return mov
}

/** Nobody walks through people: a step leads round who stands in its way. He may come nearer by himself. */
export function rodearGente(pos: Vector3, mov: Vector3): void {
  const gente = E.juego?.vivos
  if (gente)
    for (let i = 0; i < gente.length; i++) {
      const g = gente[i]
      if (deCuerpo(g) && g !== E.juego?.agarrado) rodear(pos, mov, g.o.position, CUERPO)
    }
  const otros = E.jefes?.lista
  if (otros)
    for (let i = 0; i < otros.length; i++) {
      const { solido, vivo, o } = otros[i]
      if (solido && vivo && o) rodear(pos, mov, o.position, solido)
    }
}

function rodear(pos: Vector3, mov: Vector3, q: Vector3, cerca: number): void {
  const x = pos.x - q.x
  const z = pos.z - q.z
  const hacia = mov.x * x + mov.z * z
  if (hacia >= 0 || (x + mov.x) ** 2 + (z + mov.z) ** 2 > cerca ** 2 || !mismoPiso(pos, q)) return
  const lejos = Math.sqrt(x * x + z * z)
  if (lejos < 0.01) return
  mov.x -= (x * hacia) / (lejos * lejos)
  mov.z -= (z * hacia) / (lejos * lejos)
}

/**
 * One ray ahead doesn't feel a corner beside it, nor a wall met at a shallow angle. What stands too near to
 * the end of the step pushes it away, never by more than the step itself, so that nothing jumps.
 */
function apartar(pos: Vector3, mov: Vector3, altura: number, mallas: readonly Mesh[], queria: number): void {
  let resto = queria * 1.5
  for (let i = 0; i < 3 && resto > 1e-6; i++) {
    desde.copy(pos).add(mov)
    desde.y += altura
    const c = paredCercana(desde, HOLGURA, mallas, esDeOrvek)
    if (!c) return
    const dist = Math.sqrt(c.d2)
    if (dist < 1e-5) return
    const falta = Math.min(HOLGURA - dist, resto)
    resto -= falta
    mov.x += ((desde.x - c.x) / dist) * falta
    mov.z += ((desde.z - c.z) / dist) * falta
  }
}

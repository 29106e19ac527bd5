// Worms that creep about in circles on the floor.
//
// Options: `-c` centres, `-r` their radii in mm, `-n` worms for each, `-m` not 0: slower.
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, mallaQuads, materialDeConsola, type Quads } from './consola'
import { lista, num, randS, randU, rsin, vecs } from './opciones'
import type { ActorExtra } from './tipos'

/** mm */
const RADIO = 100
/**
 * Half the width: dibujar sets the edges this far to either side of the middle.
 */
const ANCHO = 5
const LEVANTA = 2
/** Worms of one actor. */
const MAXIMO = 4000

/**
 * Lengths are in mm; `rumbo` and `fase` are in steps of the turn, and `rumbo` may grow past a full
 * one since only its sine and cosine are used.
 */
interface Gusano {
  centro: Punto3
  radio: number
  x: number
  z: number
  rumbo: number
  fase: number
}

export class Gusanos implements ActorExtra {
  readonly objs: Quads[] = []
  private readonly todos: Gusano[] = []
  private readonly paso: number
  private t = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.paso = num(a, 'm', 0) ? 2 : 4
    const radios = lista(a, 'r')
    const centros = vecs(a, 'c')
    // At least one worm a circle, whatever `-n` says; MAXIMO also bounds the sum over all circles
    // in the loop below.
    const n = Math.min(MAXIMO, Math.max(1, Math.trunc(num(a, 'n', 1))))
    ;(centros.length ? centros : [[0, 0, 0] satisfies Punto3]).forEach((centro, i) => {
      // A missing radius gives NaN here and a zero gives 0, so both fall back to RADIO.
      const radio = Math.abs(radios[i]) || RADIO
      for (let k = 0; k < n && this.todos.length < MAXIMO; k++) {
        // The remainder stays below the radius, so each worm starts inside its circle, as cuadro
        // expects.
        const d = randS(4096) % radio
        const g = randS(4096) * ANG
        const [x, z] = [centro[0] + Math.sin(g) * d, centro[2] + Math.cos(g) * d]
        this.todos.push({ centro, radio, x, z, rumbo: randS(4096), fase: randU(4096) })
      }
    })
  }

  iniciar(): void {
    const { E } = this
    const m = materialDeConsola(E.tex('uji'), MODO.cuarto, [64, 64, 50], { subir: 2 })
    const q = mallaQuads(this.todos.length, m)
    this.objs.push(E.agregar(q))
    // The bounding sphere is measured from the positions, so they must be written first.
    this.dibujar()
    // They never leave their circles by more than their own length.
    q.geometry.computeBoundingSphere()
    // A worm may cross to the far edge of its circle, hence twice the largest radius: 200 mm for
    // one of 100.
    if (q.geometry.boundingSphere)
      q.geometry.boundingSphere.radius += 2 * Math.max(...this.todos.map(g => g.radio)) * MM
    q.frustumCulled = true
  }

  cuadro(): void {
    const { paso } = this
    this.t++
    for (const g of this.todos) {
      const gira = randU(4)
      if (gira === 0) g.rumbo += randU(4096) % (paso * 8)
      else if (gira === 1) g.rumbo -= randU(4096) % (paso * 8)
      // Turning goes on each tick, but a step is taken only when this draw is 0.
      if (randU(16) !== 0) continue
      const x = g.x + Math.sin(g.rumbo * ANG) * paso
      const z = g.z + Math.cos(g.rumbo * ANG) * paso
      // A step that would leave the circle isn't taken; the worm turns about and stays where it
      // is.
      if (Math.hypot(x - g.centro[0], z - g.centro[2]) > g.radio) g.rumbo += 2048
      else {
        g.x = x
        g.z = z
      }
    }
  }

  dibujar(): void {
    const [q] = this.objs
    const t = this.t + this.E.fraccion
    for (let i = 0; i < this.todos.length; i++) {
      const g = this.todos[i]
      const largo = (rsin((t + g.fase) * 64) >> 10) + 14
      const s = Math.sin(g.rumbo * ANG)
      const c = Math.cos(g.rumbo * ANG)
      // Bit 0 of k picks the side, k < 2 the front end. With `rumbo` 0 and `largo` 14, corner 1
      // lies 5 mm along x and 14 mm along z from the middle.
      for (let k = 0; k < 4; k++) {
        const x = k & 1 ? ANCHO : -ANCHO
        const w = k < 2 ? largo : -largo
        const en = i * 12 + k * 3
        q.pos[en] = (g.x + x * c + w * s) * MM
        q.pos[en + 1] = (g.centro[1] + LEVANTA) * MM
        q.pos[en + 2] = (g.z - x * s + w * c) * MM
      }
    }
    q.mover()
  }
}

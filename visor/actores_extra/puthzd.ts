// Adds the walls and floors of a collision file to the stage for as long as it lives.
import { Group, type Mesh } from 'three'
import { traerArchivo } from '../comun/archivo'
import { hex4 } from '../comun/hash'
import { listaDe, numero, punto3, registro } from '../comun/leer'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MSG } from './constantes'
import { mallaInvisible, ponerPared } from './muros'
import { lista, num } from './opciones'
import type { ActorExtra } from './tipos'

interface Archivo {
  paredes: { a: Punto3; b: Punto3; alto: number }[]
  /** Convex, corners in order. */
  pisos: Punto3[][]
}

function leerPuthzd(datos: unknown): Archivo {
  const d = registro(datos)
  return {
    paredes: listaDe(d.paredes, x => {
      const w = registro(x)
      const [a, b] = [punto3(w.a), punto3(w.b)]
      // A wall needs both of its ends; without one of them this gives no wall object.
      return a && b && { a, b, alto: numero(w.alto) }
    }),
    pisos: listaDe(d.pisos, x => {
      const puntos = listaDe(registro(x).puntos, punto3)
      return puntos.length >= 3 ? puntos : null
    }),
  }
}

export class PonerHzd implements ActorExtra {
  readonly objs: (Mesh | Group)[] = []
  muerto?: boolean
  private muro: Mesh | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  async iniciar(): Promise<void> {
    const { E, a } = this
    const id = num(a, 'h', -1)
    const datos = id < 0 ? null : await traerArchivo(`actores/zqc/${hex4(id)}.json`).catch(() => null)
    // Loading takes time, and the stage may be gone by then. In that case, as without an id or a
    // file, nothing is added and the actor counts as dead.
    if (datos === null || E.destruido) {
      this.muerto = true
      return
    }
    const { paredes, pisos } = leerPuthzd(datos)
    const p = lista(a, 'p')
    const [dx, dy, dz] = p.length >= 3 ? p : [0, 0, 0]
    const en = ([x, y, z]: Punto3, alto = 0) => [(x + dx) * MM, (y + dy + alto) * MM, (z + dz) * MM]

    if (paredes.length) {
      // Two triangles to a wall, both starting at the foot of `a`: one by way of the foot of `b`
      // to its top, the other from there to the top of `a`.
      const pos = paredes.flatMap(({ a, b, alto }) =>
        [en(a), en(b), en(b, alto), en(a), en(b, alto), en(a, alto)].flat(),
      )
      this.muro = mallaInvisible(new Float32Array(pos))
      this.objs.push(E.agregar(this.muro))
      ponerPared(E, this.muro, true)
    }
    const suelo = new Group()
    suelo.userData.actor = { tipo: 'DYNFLOOR', nombre: a.nombre }
    // Each floor becomes a fan around its first corner, which is right only because it is convex.
    // Four corners give the triangles 0, 1, 2 and 0, 2, 3; `slice(2)` is there just to count them,
    // two fewer than corners.
    const pos = pisos.flatMap(q =>
      q.slice(2).flatMap((_, i) => [en(q[0]), en(q[i + 1]), en(q[i + 2])].flat()),
    )
    if (pos.length) {
      const m = mallaInvisible(new Float32Array(pos))
      // One stands on it.
      m.userData.sinColision = false
      suelo.add(m)
    }
    this.objs.push(E.agregar(suelo))
    E.ctx.alCambiar?.()
  }

  mensaje(h: number): void {
    if (h === MSG.OFF2) this.E.matar(this)
  }

  /**
   * Undoes what `iniciar` did: the meshes leave the scene, the wall is taken out, and the stage is
   * told of the change. Without walls in the file there is none to take out.
   */
  morir(): void {
    for (const o of this.objs) o.removeFromParent()
    if (this.muro) ponerPared(this.E, this.muro, false)
    this.E.ctx.alCambiar?.()
  }
}

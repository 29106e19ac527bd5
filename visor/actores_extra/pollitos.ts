// Three stars that turn round a head that was hit.
import type { Sprite, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { ANG } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, PLENO, sprite } from './consola'
import { lugarDe, v3 } from './opciones'
import type { ActorExtra } from './tipos'

const CUANTAS = 3
const GIRA = 256 // 4096ths a tick
const RADIO = 0.1 // m

export class Pollitos implements ActorExtra {
  readonly objs: Sprite[] = []
  private readonly centro: Vector3

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    // Read once: the stars circle this fixed point.
    this.centro = v3(lugarDe(a))
  }

  iniciar(): void {
    for (let i = 0; i < CUANTAS; i++)
      this.objs.push(this.E.agregar(sprite(this.E.tex('hosi'), MODO.suma, PLENO, 100, 100)))
    this.dibujar()
  }

  dibujar(): void {
    const { E, centro, objs } = this
    for (let i = 0; i < objs.length; i++) {
      // The angle comes straight from the clock, so no state is kept and the turn is smooth
      // between ticks. At 256 a tick a round takes 16 ticks, and the three stars stay a third of a
      // turn apart.
      const a = ((E.cuadros + E.fraccion) * GIRA + (4096 * i) / CUANTAS) * ANG
      // The minus on z makes them go anticlockwise seen from above.
      objs[i].position.set(centro.x + RADIO * Math.cos(a), centro.y, centro.z - RADIO * Math.sin(a))
    }
  }
}

// Three stars that turn round a head that was hit.
import type { Sprite } from 'three'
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

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    for (let i = 0; i < CUANTAS; i++)
      this.objs.push(this.E.agregar(sprite(this.E.tex('hosi'), MODO.suma, PLENO, 100, 100)))
    this.dibujar()
  }

  dibujar(): void {
    const { E } = this
    const centro = v3(lugarDe(this.a))
    this.objs.forEach((s, i) => {
      const a = ((E.cuadros + E.fraccion) * GIRA + (4096 * i) / CUANTAS) * ANG
      s.position.set(centro.x + RADIO * Math.cos(a), centro.y, centro.z - RADIO * Math.sin(a))
    })
  }
}

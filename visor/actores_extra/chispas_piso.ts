// Arcs that jump over a floor.
//
// Options: `-b` two corners of the floor, `-t` ticks between two arcs, about, `-l` their length in mm.
import { Vector3 } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { ANG, limitar } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MSG, SE } from './constantes'
import { num, randS, randU, v3, vecs } from './opciones'
import type { ActorExtra } from './tipos'

/** Beyond this line, in mm along z, nobody hears them. */
const SE_OYE_DESDE = -6000

const entre = (v: number, a: number, b: number) => limitar(v, Math.min(a, b), Math.max(a, b))

export class ChispasPiso implements ActorExtra {
  static readonly efectos = [SE.ELECTRICO]
  readonly objs = []
  private va = false
  private readonly esquinas: [Punto3, Punto3]
  private readonly cada: number
  private readonly largo: number
  private cuenta: number

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [b0 = [0, 0, 0], b1 = b0] = vecs(a, 'b')
    this.esquinas = [b0, b1]
    this.cada = this.cuenta = num(a, 't', 30)
    this.largo = num(a, 'l', 1000)
  }

  mensaje(h: number): void {
    if (h === MSG.EMPIEZA) this.va = true
    else if (h === MSG.PARA) this.va = false
  }

  cuadro(): void {
    if (!this.va) return
    const { E } = this
    if (randU(64) === 0) {
      const p = v3(this.punto())
      if (this.cerca()) E.sonido(SE.ELECTRICO, p)
    }
    if (this.cuenta-- < 0) this.arco()
  }

  private arco(): void {
    const { E, cada, largo, esquinas } = this
    this.cuenta = cada + Math.trunc((cada * randS(4096)) / 4096)
    const p = this.punto()
    const r = randU(4096) * ANG
    const l = largo + Math.trunc((largo * randU(4096)) / 8192)
    const x = entre(p[0] + Math.round(l * Math.cos(r)), esquinas[0][0], esquinas[1][0])
    const z = entre(p[2] - Math.round(l * Math.sin(r)), esquinas[0][2], esquinas[1][2])
    const [p1, p2] = [v3(p), v3([x, p[1], z])]
    E.plasma(p1, p2, this.cuenta)
    if (!this.cerca()) return
    E.sonido(SE.ELECTRICO, p1)
    E.chispas(new Vector3().lerpVectors(p1, p2, randU(4096) / 4096), (randU(256) + 1024) / 4096)
  }

  /** On the line between the two corners. */
  private punto(): Punto3 {
    const [a, b] = this.esquinas
    const f = randU(4096) / 4096
    return [a[0] + Math.trunc((b[0] - a[0]) * f), a[1], a[2] + Math.trunc((b[2] - a[2]) * f)]
  }

  private cerca(): boolean {
    const j = this.E.jugador()
    return j !== null && j.z * 1000 > SE_OYE_DESDE
  }
}

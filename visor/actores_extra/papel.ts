// A pile of papers on a desk: whatever hits it sends some of them up.
import { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { SE } from './constantes'
import { lugarDe, v3 } from './opciones'
import { Papeles } from './papeles'
import type { ActorExtra } from './tipos'

/** Ticks until the next ones fly. */
const ESPERA = 25

export class Papel implements ActorExtra {
  readonly objs = []
  private espera = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    const { E, a } = this
    const p = v3(lugarDe(a))
    E.blanco(this, p, new Vector3(0.3, 0.5, 0.3), (_, dir) => {
      if (this.espera > 0) return
      this.espera = ESPERA
      E.sonido(SE.PAPEL, p)
      E.efecto(new Papeles(E, p, Math.atan2(dir.x, dir.z)))
    })
  }

  cuadro(): void {
    if (this.espera > 0) this.espera--
  }
}

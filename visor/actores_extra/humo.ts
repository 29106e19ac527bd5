// A puff of smoke that rises, grows and fades.
import type { Sprite, Texture, Vector3 } from 'three'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, ponerColor, ponerCuadro, soltar, sprite } from './consola'
import type { Efecto } from './tipos'

const DURA = 30 // ticks
const GRIS = 48
/** mm, at the start and more a tick. */
const LADO = 300
/**
 * After 30 ticks a side measures 300 + 15 · 30 = 750 mm.
 */
const CRECE = 15
const SUBE = [0, 10, 0]
/** Frames of the texture `smoke`. */
export const CUADROS_HUMO = [8, 4] as const

export class Humo implements Efecto {
  private t = 0
  /**
   * A copy of its own, because cuadro sets the frame on the texture itself and puffs differ in
   * age.
   */
  private readonly tex: Texture
  private readonly s: Sprite

  constructor(
    E: ActoresExtra,
    p: Vector3,
    private readonly vel: readonly number[] = SUBE,
  ) {
    this.tex = E.texCopia('smoke')
    ponerCuadro(this.tex, 0, ...CUADROS_HUMO)
    this.s = E.agregar(sprite(this.tex, MODO.suma, [GRIS, GRIS, GRIS], LADO, LADO))
    this.s.position.copy(p)
  }

  /**
   * Returns false on the tick after DURA, without touching the sprite; taking it away is left to
   * quitar.
   */
  cuadro(): boolean {
    if (++this.t > DURA) return false
    const { t, s, vel } = this
    s.position.x += vel[0] * MM
    s.position.y += vel[1] * MM
    s.position.z += vel[2] * MM
    s.scale.setScalar((LADO + CRECE * t) * MM)
    ponerCuadro(this.tex, Math.min(31, t), ...CUADROS_HUMO)
    // The grey falls evenly to black: 48 at the start, 24 at tick 15, 0 at tick 30.
    const c = GRIS * (1 - t / DURA)
    ponerColor(s.material, [c, c, c], MODO.suma)
    return true
  }

  quitar(): void {
    soltar(this.s)
  }
}

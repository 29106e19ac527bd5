// Steam that hangs in one place, fades, and comes again. Whoever makes one says where; see `vapores_guion.ts`.
import type { Sprite, Texture, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { MODO, PLENO, ponerColor, ponerCuadro, sprite } from './consola'
import { CUADROS_HUMO } from './humo'
import { randU } from './opciones'
import type { ActorExtra } from './tipos'

/** mm */
const ANCHO = 1000
const ALTO = 2000
/** Ticks of its pictures, two for each. */
const CUADROS = 59
/** Ticks: at full strength, on its way up or down, gone. */
const QUEDA = 100
const CAMBIA = 128
const FALTA = 30

export class Vapor implements ActorExtra {
  readonly objs: Sprite[] = []
  private fase: 'queda' | 'va' | 'falta' | 'viene' = 'queda'
  private c = 0
  private gris = 128
  private f = randU(31)
  private tex: Texture | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
    private readonly p: Vector3,
  ) {}

  iniciar(): void {
    this.tex = this.E.texCopia('smoke')
    const s = sprite(this.tex, MODO.suma, PLENO, ANCHO, ALTO)
    s.position.copy(this.p)
    this.objs.push(this.E.agregar(s))
    this.mostrar()
  }

  cuadro(): void {
    this.respirar()
    if (++this.f >= CUADROS) this.f = 0
    this.mostrar()
  }

  private mostrar(): void {
    const [s] = this.objs
    // Nothing is drawn of what adds nothing.
    s.visible = this.gris > 0
    if (!this.tex || !s.visible) return
    ponerCuadro(this.tex, this.f >> 1, ...CUADROS_HUMO)
    ponerColor(s.material, [this.gris, this.gris, this.gris])
  }

  private respirar(): void {
    switch (this.fase) {
      case 'queda':
        if (this.c > QUEDA) {
          this.c = 0
          this.fase = 'va'
        }
        this.c++
        break
      case 'va':
        if (this.c > CAMBIA) {
          this.c = FALTA
          this.fase = 'falta'
        } else this.gris = 64 - (this.c++ >> 1)
        break
      case 'falta':
        if (--this.c <= 0) {
          this.c = 0
          this.fase = 'viene'
        }
        break
      case 'viene':
        if (this.c > CAMBIA) {
          this.c = 0
          this.fase = 'queda'
        } else this.gris = this.c++ >> 1
    }
  }
}

// Somebody has seen something: once a place shows in his own view, the player's head is turned towards it, and its
// procedure runs.
//
// Options: `-p` the place, `-s` half the window of the picture in which it counts, `-w` ticks of the turn, `-e` the
// procedure.
import { Camera, Vector3 } from 'three'
import { type ActorExtra, type ActoresExtra, lista, num, procDe, v3 } from '../actores_extra'
import { PALABRA } from '../comun/palabras'
import type { Actor } from '../comun/tipos_nivel'
import { normalizarAngulo } from '../comun/unidades'
import { H } from '../guion_vivo'

/** Look back, and be your own master again. */
const VUELVE = PALABRA.VUELVE
/** Half the size of the picture in which the window is given, pixels. */
const MEDIO = [160, 112] as const
/** The turn itself takes the last of its ticks. */
const GIRA = 16

interface Mirada {
  rumbo: number
  pitch: number
}

const ojo = new Vector3()
const visto = new Vector3()

export class FindTrap implements ActorExtra {
  readonly objs = []
  private readonly pos: Vector3
  private readonly ventana: readonly [number, number]
  /** What the zone says: nothing more happens there until he has left it. */
  private zona: 'fuera' | 'atento' | 'visto' = 'fuera'
  /** Where his head is being turned. */
  private gira: 'no' | 'alli' | 'vuelve' = 'no'
  private cuenta = -1
  private antes: Mirada | null = null
  private destino: Mirada | null = null
  private tiene = false

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [x = MEDIO[0], y = MEDIO[1]] = lista(a, 's')
    this.pos = v3(lista(a, 'p'))
    this.ventana = [x, y]
  }

  mensaje(h: number): void {
    if (h === H.ENTRAR && this.zona === 'fuera') this.zona = 'atento'
    else if (h === H.SALIR) this.zona = 'fuera'
    else if (h === VUELVE) {
      this.zona = 'visto'
      this.gira = 'vuelve'
      this.cuenta = num(this.a, 'w', 0)
      this.destino = this.antes
    }
  }

  cuadro(): void {
    if (this.cuenta >= 0) this.girar()
    if (this.zona === 'atento') this.atender()
  }

  private atender(): void {
    const { E } = this
    const { ctx } = E
    const { cam } = E.din
    if (!ctx.primeraPersona?.() || ctx.enGameOver?.() || !(cam instanceof Camera) || !this.enVista(cam))
      return
    this.zona = 'visto'
    this.gira = 'alli'
    this.tiene = true
    ctx.padDemo?.(true)
    const m = ctx.mirada?.()
    this.antes = m ? { ...m } : null
    const d = visto.copy(this.pos).sub(cam.getWorldPosition(ojo))
    this.destino = { rumbo: Math.atan2(-d.x, -d.z), pitch: Math.atan2(d.y, Math.hypot(d.x, d.z)) }
    this.cuenta = num(this.a, 'w', 0)
  }

  private enVista(cam: Camera): boolean {
    cam.updateWorldMatrix(true, false)
    cam.matrixWorldInverse.copy(cam.matrixWorld).invert()
    const { x, y, z } = visto.copy(this.pos).project(cam)
    const [sx, sy] = this.ventana
    return Math.abs(z) < 1 && Math.abs(x * MEDIO[0]) < sx && Math.abs(y * MEDIO[1]) < sy
  }

  private girar(): void {
    const { E, destino } = this
    if (this.cuenta < GIRA) {
      const m = E.ctx.mirada?.()
      const n = Math.max(1, this.cuenta)
      if (m && destino)
        E.ctx.ponerMirada?.(
          m.rumbo + normalizarAngulo(destino.rumbo - m.rumbo) / n,
          m.pitch + (destino.pitch - m.pitch) / n,
        )
      this.cuenta--
    }
    if (--this.cuenta >= 0) return
    if (destino) E.ctx.ponerMirada?.(destino.rumbo, destino.pitch)
    const proc = procDe(this.a, 'e')
    // Who was carried out of the zone meanwhile would wait for ever to be told to look back.
    if (this.gira === 'vuelve' || this.zona === 'fuera') this.soltar()
    else if (proc) E.proc(proc)
    this.gira = 'no'
  }

  private soltar(): void {
    if (this.tiene) this.E.ctx.padDemo?.(false)
    this.tiene = false
  }

  morir(): void {
    this.soltar()
  }
}

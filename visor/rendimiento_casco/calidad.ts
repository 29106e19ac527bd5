// How much of the picture a headset that can't keep up gives away.
import { guardar, leer } from '../comun/preferencias'
import { decir } from '../idioma'
import { renderer } from './renderer'

const CLAVE = 'hw_vrcalidad'

interface Nivel {
  es: string
  en: string
  /** Whose shadows show: others' and the player's own. */
  otros: boolean
  orvek: boolean
  /** The wrist is drawn in every frame. */
  muñeca: boolean
  /** Resolution, as a part of the headset's own. */
  escala: number
}
export const NIVELES: readonly [Nivel, ...Nivel[]] = [
  { es: 'ALTA', en: 'HIGH', otros: true, orvek: true, muñeca: true, escala: 1 },
  { es: 'EQUILIBRADA', en: 'BALANCED', otros: false, orvek: true, muñeca: false, escala: 1 },
  { es: 'RAPIDA', en: 'FAST', otros: false, orvek: false, muñeca: false, escala: 0.8 },
]

/** Time of the frames in which the wrist wasn't drawn, and whether this one is such a frame. */
let junto = 0
let salta = false

export const calidadCasco = {
  nivel: Math.max(0, ['0', '1', '2'].indexOf(leer(CLAVE, ''))),

  get valores(): Nivel {
    return NIVELES[this.nivel] ?? NIVELES[0]
  },
  nombre(): string {
    return decir(this.valores)
  },

  poner(n: number): number {
    const total = NIVELES.length
    this.nivel = ((n % total) + total) % total
    junto = 0
    salta = false
    guardar(CLAVE, String(this.nivel))
    this.aplicarEscala()
    return this.nivel
  },
  rotar(d = 1): number {
    return this.poner(this.nivel + d)
  },

  maxOtrosSombra(max: number): number {
    return this.valores.otros ? max : 0
  },
  sombraOrvek(): boolean {
    return this.valores.orvek
  },
  escalaFb(): number {
    return this.valores.escala
  },

  /** Seconds for this frame's drawing of the wrist; null leaves it out. */
  dtHud(dt: number): number | null {
    if (this.valores.muñeca) {
      junto = 0
      return dt
    }
    junto += dt
    salta = !salta
    if (salta) return null
    const todo = junto
    junto = 0
    return todo
  },

  /** It can only be chosen before a session begins: a change within one counts from the next on. */
  aplicarEscala(): void {
    const xr = renderer()?.xr
    if (xr && !xr.isPresenting) xr.setFramebufferScaleFactor(this.escalaFb())
  },
}

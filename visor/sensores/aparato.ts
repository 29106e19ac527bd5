// What every security device is: an actor record, a place in the manager's list, a step, and what shows of it.
import type { Group, Object3D, Sprite } from 'three'
import { Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { numero, procDe } from '../dinamicos'
import type { Rgb } from './constantes'
import type { Sensores } from './sensores'
import type { EntradaRadar, LuzTmp, ResumenAparato } from './tipos'

export abstract class Aparato {
  readonly tipo: string
  readonly nombre: number
  mapa: number | undefined
  /** The record again, where the script made the device during play. */
  actor: Actor | null = null

  /** Where it is; null for what has no place of its own. */
  readonly mov: Vector3 | null = null
  readonly rot: Vector3 | null = null

  /** Phase, step, and ticks in the present state. */
  m1 = 0
  m2 = 0
  t = 0
  /** A device that is off keeps its place in the list. */
  activo = true
  /** Leaves the list at the end of the tick. */
  muerta = false
  /** 0 while whole; counts once it broke. */
  dest = 0
  /** Attack mode of a hit that waits for the next step. */
  golpe: number | null = null
  /** Light on whoever stands close by. */
  luzTmp: LuzTmp | null = null

  obj: Group | null = null
  cuerpo: Object3D | null = null
  brazo: Object3D | null = null
  led: Rgb | null = null
  ledSpr: Sprite | null = null
  marcaSpr: Sprite | null = null
  marcaT = 0
  cartelSpr: Sprite | null = null
  cartelTxt = ''
  cartelT = 0
  /** Ticks for which a caption has been rising. */
  f130 = 0
  /** Its entry on the radar, written anew each time. */
  readonly radar: EntradaRadar = {
    p: new Vector3(),
    r: 0,
    alerta: false,
    dis: 0,
    mitad: 0,
    color: 'amarillo',
    tipo: '',
    enAltura: false,
  }

  constructor(
    protected readonly S: Sensores,
    readonly a: Actor,
  ) {
    this.tipo = this.radar.tipo = a.tipo
    this.nombre = a.nombre
    this.mapa = a.mapa
  }

  /** One tick. */
  abstract cuadro(): void

  /** A script message, other than the one that removes it. */
  mensaje(_msg: number): void {}

  /** Adds to `obj` what the device has besides body, arm and marker. */
  vestir(): void {}

  /** Moves those to where the device is now. */
  dibujar(): void {}

  /** Frees what `vestir` made. */
  soltar(): void {}

  /** Writes `radar`; `dy` is its height over the player's. False keeps it off the screen. */
  enRadar(_dy: number): boolean {
    return false
  }

  resumen(): ResumenAparato {
    const { tipo, nombre, m1, m2, t, rot, led, dest, activo } = this
    return { tipo, nombre, m: [m1, m2], t, rot: rot && { x: rot.x, y: rot.y }, led, dest, activo }
  }
}

// ---------------------------------------------------------------- options of the actor record

/** Three values of an option; whatever isn't a number reads as 0. */
export const vec = (a: Actor, letra: string, i = 0): Vector3 =>
  new Vector3(numero(a, letra, 0, i), numero(a, letra, 0, i + 1), numero(a, letra, 0, i + 2))

export const hay = (a: Actor, letra: string): boolean => a.opts[letra] !== undefined

export const procDeAparato = (a: Actor): number => procDe(a, 'e') ?? -1

export { numero }

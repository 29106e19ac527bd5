// The hand of another body where a weapon would be: before the player's eyes, and in the headset in his own hand.
import { Group, type Object3D, Vector3 } from 'three'
import type { Mallas } from '../../manos_orvek'
import type { Vessik } from '../../vessik'
import { vr } from '../casco/ajustes'
import { enVR } from '../escena_base'
import { E } from '../estado'
import { adelantarModelo } from './modelo'

const ADELANTE = new Vector3(0, 0, -1)
const ARRIBA = new Vector3(0, 1, 0)
/** Seen on a screen, a hand as long as a tool would fill it. */
const LUGAR = { x: 0.03, y: -0.02, z: -0.1, alza: 0.2, grueso: 0.8 } as const

type Clave = readonly [tick: number, giro: number, alza: number, avanza: number]
/** Ticks of a blow: turn to the left and up (rad), and way ahead (m). */
const GESTOS: Readonly<Record<NonNullable<Vessik['que']>, readonly Clave[]>> = {
  espada: [
    [0, 0, 0, 0],
    [4, -0.55, 0.45, 0.02],
    [8, 0.85, -0.2, -0.12],
    [11, 0.95, -0.25, -0.1],
    [20, 0, 0, 0],
  ],
  rayo: [
    [0, 0, 0, 0],
    [4, 0, 0.1, 0.08],
    [6, 0, -0.03, -0.12],
    [14, 0, 0, -0.08],
    [24, 0, 0, 0],
  ],
}

export class BrazoVista {
  readonly mano: Object3D
  private readonly grupo = new Group()
  private readonly antebrazo: Object3D | null = null

  constructor({ right, brazos }: Mallas) {
    this.mano = right.clone()
    this.grupo.add(this.mano)
    if (brazos) {
      const { obj, largo } = brazos.right[1]
      this.antebrazo = obj.clone()
      this.antebrazo.quaternion.setFromUnitVectors(ARRIBA, ADELANTE)
      this.antebrazo.position.set(0, 0, largo)
      this.antebrazo.scale.set(LUGAR.grueso, 1, LUGAR.grueso)
      this.grupo.add(this.antebrazo)
    }
    this.mano.visible = true
    adelantarModelo(this.grupo)
    E.armaVista?.grupo.add(this.grupo)
  }

  /** Once in every frame; `entre`: part of the next tick that has passed. */
  cuadro({ que, t: tick, reves }: Vessik, entre: number): void {
    const { grupo, antebrazo } = this
    const casco = enVR()
    // There his own hands are seen already.
    grupo.visible = !(casco && vr.manos)
    if (antebrazo) antebrazo.visible = !casco
    grupo.position.set(0, 0, 0)
    grupo.rotation.set(0, 0, 0)
    if (casco) return
    grupo.position.set(LUGAR.x, LUGAR.y, LUGAR.z)
    grupo.rotation.x = LUGAR.alza
    const claves = que && GESTOS[que]
    const t = tick + entre
    const i = claves ? claves.findIndex(c => c[0] > t) : -1
    if (!claves || i < 1) return
    const [a, b] = [claves[i - 1], claves[i]]
    const parte = (t - a[0]) / (b[0] - a[0])
    const k = parte * parte * (3 - 2 * parte)
    const giro = a[1] + (b[1] - a[1]) * k
    grupo.rotation.set(LUGAR.alza + a[2] + (b[2] - a[2]) * k, reves ? -giro : giro, 0)
    grupo.position.z += a[3] + (b[3] - a[3]) * k
  }

  soltar(): void {
    this.grupo.removeFromParent()
  }
}

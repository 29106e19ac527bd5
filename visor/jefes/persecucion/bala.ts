// Tracer bullets of a chase. They fly in the frame of the player's vehicle, and know from the start which wall stops
// them; whom they hit is asked in every step.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Line,
  LineBasicMaterial,
  type Object3D,
} from 'three'
import { randU } from '../numeros'
import { Blanco, enLineaBlancos, LADO, P, powerTarget, T } from './blancos'
import { MJ, mover, poner, trunc, type V, V3 } from './numeros'
import type { Recursos } from './recursos'
import type { Sistema } from './sistema'
import { chispa } from './sprites'

/** Range, and way in a step at full scale. */
const NORMAL = { alcance: 15000, paso: 750 } as const
const LARGA = { alcance: 100000, paso: 5000 } as const
/** It starts this far behind the muzzle, at full scale. */
const ATRAS = 400
const TAM = V3(100, 100, 100)
const FUERZA = { orvek: 64, otros: 42 } as const
/** Real milliseconds for which its last stretch is still seen. */
const SE_VE = 30

export type ParedJeep = (origen: V, dir: V, largo: number) => { dist: number; punto: V } | null

export interface OpcionesBalaJeep {
  /** Of the weapon in the half-size world. */
  escala?: number
  /** 2: the long-range kind. */
  mode2?: number
  conPared?: boolean
  pared?: ParedJeep
  /** False: none at the wall. */
  chispa?: boolean
  alChocar?(p: V): void
}

const redondo = ({ x, y, z }: V, k = 1): V => V3(Math.round(x * k), Math.round(y * k), Math.round(z * k))
const masAlla = (p: V, { x, y, z }: V, k: number): V => redondo(V3(p.x + x * k, p.y + y * k, p.z + z * k))

export class BalaJeep {
  vivo = true
  readonly maxDist: number
  readonly rangeStep: number
  readonly pos: V
  readonly step: V
  range = 0
  /** 1: a wall ends its way, at `hitPoint`. */
  readonly hit: 0 | 1
  readonly hitDist: number
  readonly hitPoint: V
  readonly blanco: Blanco
  readonly alChocar: ((p: V) => void) | null
  private readonly chispea: boolean
  private readonly linea: Line<BufferGeometry, LineBasicMaterial>
  private readonly puntos = new BufferAttribute(new Float32Array(6), 3)
  private readonly siguiente = V3()

  constructor(
    readonly sis: Sistema,
    readonly rec: Recursos,
    readonly raiz: Object3D,
    boca: V,
    dir: V,
    readonly lado: number,
    op: OpcionesBalaJeep = {},
  ) {
    const { escala = 0.5 } = op
    const { alcance, paso } = op.mode2 === 2 ? LARGA : NORMAL
    this.maxDist = alcance
    this.rangeStep = trunc(paso * escala)
    this.pos = masAlla(boca, dir, -ATRAS * escala)
    this.step = redondo(dir, this.rangeStep)
    const choca = op.conPared ? op.pared?.(this.pos, dir, alcance * escala) : null
    this.hit = choca ? 1 : 0
    this.hitDist = choca ? choca.dist : alcance
    this.hitPoint = choca ? redondo(choca.punto) : masAlla(this.pos, dir, alcance * escala)
    this.chispea = op.chispa ?? true
    this.alChocar = op.alChocar ?? null

    const { x, y, z } = this.step
    this.blanco = new Blanco(sis, 0, lado, TAM).power(
      P.CONST,
      1,
      lado === LADO.ORVEK ? FUERZA.orvek : FUERZA.otros,
      0,
      V3(x >> 3, y >> 3, z >> 3),
    )
    this.linea = this.trazar()
    raiz.add(this.linea)
    sis.balas.push(this)
  }

  private trazar(): Line<BufferGeometry, LineBasicMaterial> {
    const r = randU(128) - 32 + 128
    const material = new LineBasicMaterial({
      blending: AdditiveBlending,
      transparent: true,
      depthWrite: false,
    })
    const gb = (trunc(r / 3) * 2) / 255
    material.color.setRGB(Math.min(255, r) / 255, gb, gb)
    const linea = new Line(new BufferGeometry().setAttribute('position', this.puntos), material)
    linea.frustumCulled = false
    linea.userData.sinColision = true
    linea.raycast = () => {}
    this.dibujar(this.pos, this.pos)
    return linea
  }
  private dibujar(a: V, b: V): void {
    this.puntos.setXYZ(0, a.x * MJ, a.y * MJ, a.z * MJ)
    this.puntos.setXYZ(1, b.x * MJ, b.y * MJ, b.z * MJ)
    this.puntos.needsUpdate = true
  }

  act(): void {
    if (!this.vivo) return
    const { sis, pos, siguiente, blanco } = this
    this.range += this.rangeStep
    const acaba = this.range > this.hitDist
    if (acaba && !this.hit) {
      // It has flown its whole range already.
      this.destruir()
      return
    }
    if (acaba) poner(siguiente, this.hitPoint)
    else mover(poner(siguiente, pos), this.step)
    const dado = enLineaBlancos(sis, pos, siguiente, this.lado)
    this.dibujar(pos, dado ? dado.p : siguiente)
    if (dado) {
      // Nobody else's blow finds it: it takes part only now.
      blanco.mover(dado.p)
      blanco.clase = T.POWER
      powerTarget(sis, blanco)
      blanco.clase = 0
      this.destruir()
      return
    }
    poner(pos, siguiente)
    if (!acaba) return
    if (this.chispea) chispa(sis, this.rec, this.raiz, this.hitPoint)
    this.alChocar?.(this.hitPoint)
    this.destruir()
  }

  destruir(): void {
    if (!this.vivo) return
    this.vivo = false
    this.blanco.liberar()
    const { balas } = this.sis
    const i = balas.indexOf(this)
    if (i >= 0) balas.splice(i, 1)
    setTimeout(() => {
      this.linea.removeFromParent()
      this.linea.geometry.dispose()
      this.linea.material.dispose()
    }, SE_VE)
  }
}

const turno: BalaJeep[] = []

/** One step of all that fly; those that end leave the list. */
export function cuadroBalas({ balas }: Sistema): void {
  turno.length = 0
  for (const b of balas) turno.push(b)
  for (const b of turno) b.act()
  // Those of a chase that has ended would keep its stage in memory.
  turno.length = 0
}

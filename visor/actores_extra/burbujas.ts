// Bubbles that rise through water: from the player's head while that is under, else from the ground.
//
// Options: `-b` low and high corner of the water, `-r` not 0: rings where they come out, `-s` the current.
import type { Sprite } from 'three'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, sprite } from './consola'
import { MSG } from './constantes'
import { lista, num, randS, randU, vecs } from './opciones'
import type { ActorExtra } from './tipos'

const CABEZA = 6
const CUANTAS = 4
const SUBE = 15 // mm a tick
const ONDA = 2000

interface Burbuja {
  s: Sprite
  viva: boolean
  p: Punto3
  edad: number
}

export class Burbujas implements ActorExtra {
  readonly objs: Sprite[] = []
  private readonly todas: Burbuja[] = []
  private readonly bajo: Punto3
  private readonly alto: Punto3
  private readonly corriente: readonly number[]
  private readonly ondas: boolean

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [bajo = [0, 0, 0], alto = bajo] = vecs(a, 'b')
    this.bajo = bajo
    this.alto = alto
    const [x = 0, y = 0, z = 0] = lista(a, 's')
    this.corriente = [x, y, z]
    this.ondas = num(a, 'r', 0) !== 0
  }

  iniciar(): void {
    for (let i = 0; i < CUANTAS; i++) {
      const s = this.E.agregar(sprite(this.E.tex('awa_s'), MODO.suma, [64, 64, 64], 30, 30))
      s.visible = false
      this.objs.push(s)
      this.todas.push({ s, viva: false, p: [0, 0, 0], edad: 0 })
    }
  }

  mensaje(h: number): void {
    if (h === MSG.BURBUJA_REVIENTA || h === MSG.KILL) this.E.matar(this)
  }

  cuadro(): void {
    const libre = this.todas.find(b => !b.viva)
    if (libre) this.nacer(libre)
    for (const b of this.todas) if (b.viva) this.subir(b)
  }

  private nacer(b: Burbuja): void {
    const { E, bajo, alto } = this
    const cabeza = E.hueso(CABEZA)
    const [x, y, z] = cabeza ? [cabeza.x / MM, cabeza.y / MM, cabeza.z / MM] : alto
    const dentro = x > bajo[0] && x < alto[0] && y > bajo[1] && y < alto[1] && z > bajo[2] && z < alto[2]
    if (dentro) {
      if (randU(32) !== 0) return
      b.p = [x, y, z]
    } else {
      // In bursts.
      if (!(E.cuadros & 16)) return
      const en = (eje: 0 | 2) => bajo[eje] + (((alto[eje] - bajo[eje]) * randU(4096)) >> 12)
      b.p = [en(0), bajo[1], en(2)]
    }
    b.edad = 0
    b.viva = b.s.visible = true
  }

  private subir(b: Burbuja): void {
    const { p, s } = b
    const [cx, cy, cz] = this.corriente
    const alto = Math.min(40, (++b.edad >> 3) + 20)
    p[0] += cx + randS(16)
    p[1] += cy + SUBE
    p[2] += cz + randS(16)
    s.position.set(p[0] * MM, p[1] * MM, p[2] * MM)
    s.scale.set((alto + ((randU(4096) % alto) >> 2)) * MM, alto * MM, 1)
    if (p[1] <= this.alto[1]) return
    b.viva = s.visible = false
    if (this.ondas) this.E.din.onda(s.position.x, s.position.y, s.position.z, ONDA)
  }
}

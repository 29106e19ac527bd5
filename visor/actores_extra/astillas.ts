// The splinters of a pane: they leave it from the middle outwards, fall, and slide on the floor.
import type { Matrix4 } from 'three'
import type { ActoresExtra } from './actores_extra'
import { entreTicks, mallaQuads, materialDeConsola, ponerColor, type Quads, soltar, uvRect } from './consola'
import { randS, randU } from './opciones'
import type { Efecto, InfoTextura } from './tipos'

const DURA = 32 // ticks
const MAXIMO = 64
/** No splinter begins nearer to the pane's edge, mm. */
const BORDE = 64
const CAE = 12

/** Size of the texture `glass` where no table tells it. */
export const VIDRIO: InfoTextura = { w: 180, h: 120, semi: 0 }

export class Astillas implements Efecto {
  private t = DURA
  private readonly n: number
  /** Corners in the pane's own frame, mm: a tick ago, and now. */
  private readonly antes: Float32Array
  private readonly ahora: Float32Array
  private readonly vel: Float32Array
  /** Ticks until each leaves its place. */
  private readonly espera: Int16Array
  private readonly malla: Quads

  /** `medio`: half of the pane's width and height, `piso`: where its floor lies; both in mm in the pane's frame. */
  constructor(
    private readonly E: ActoresExtra,
    matriz: Matrix4,
    medio: readonly number[],
    private readonly piso: number,
    n: number,
  ) {
    this.n = Math.max(0, Math.min(MAXIMO, Math.trunc(n)))
    this.ahora = new Float32Array(this.n * 12)
    this.vel = new Float32Array(this.n * 3)
    this.espera = new Int16Array(this.n)
    this.romper(medio[0] - BORDE, medio[1] - BORDE)
    this.antes = this.ahora.slice()

    const { w, h } = E.infoTex.get('glass') ?? VIDRIO
    const uv = uvRect(w, h, Math.trunc((3 * w) / 4), 0, w - 1, h - 1)
    this.malla = mallaQuads(this.n, materialDeConsola(E.tex('glass'), 0, [255, 255, 255]), () => uv)
    this.malla.matrixAutoUpdate = false
    this.malla.matrix.copy(matriz)
    E.agregar(this.malla)
    this.dibujar()
  }

  private romper(sx: number, sy: number): void {
    const { ahora, vel, espera } = this
    const cada = Math.max(1, Math.trunc(sy / 8))
    for (let i = 0; i < this.n; i++) {
      const x = Math.trunc(Math.random() * 2 * sx) - sx
      const y = Math.trunc(Math.random() * 2 * sy) - sy
      const r = () => randU(128)
      const q = [
        x + r(),
        y + r(),
        0,
        x + r(),
        y - r(),
        0,
        x - r(),
        y + r(),
        0,
        x - randU(64),
        y - randU(64),
        0,
      ]
      ahora.set(q, i * 12)
      vel[i * 3] = Math.trunc(x / 64)
      vel[i * 3 + 2] = 32 - Math.trunc(Math.abs(y) / 32)
      espera[i] = y > 0 ? Math.trunc(y / cada) - 3 : Math.trunc(-y / cada) + 3
    }
  }

  cuadro(): boolean {
    if (--this.t <= 0) return false
    const { ahora, vel, espera } = this
    this.antes.set(ahora)
    for (let i = 0; i < this.n; i++) {
      if (--espera[i] > 0) continue
      const v = i * 3
      const q = i * 12
      vel[v + 1] -= CAE
      if (ahora[q + 1] < this.piso) {
        vel[v] -= Math.trunc(vel[v] / 4)
        vel[v + 1] = Math.trunc(-vel[v + 1] / 4)
        vel[v + 2] -= Math.trunc(vel[v + 2] / 4)
        // It tumbles.
        const r = randS(64)
        ahora[q + 5] = ahora[q + 2] + r
        ahora[q + 8] = ahora[q + 2] - r
      }
      for (let k = 0; k < 12; k++) ahora[q + k] += vel[v + (k % 3)]
    }
    const c = Math.min(255, 3 * this.t + 100)
    ponerColor(this.malla.material, [c, c, c])
    return true
  }

  dibujar(): void {
    entreTicks(this.malla, this.antes, this.ahora, this.E.fraccion)
  }

  quitar(): void {
    soltar(this.malla)
  }
}

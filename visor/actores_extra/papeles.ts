// Papers that fly up from a desk and sink, swinging.
import { DoubleSide, MeshBasicMaterial, type Texture, Vector3 } from 'three'
import type { ActoresExtra } from './actores_extra'
import { entreTicks, mallaQuads, ponerColor, type Quads, soltar } from './consola'
import { eulerYXZ, randS, randU } from './opciones'
import type { Efecto } from './tipos'

const N = 8
const DURA = 64 // ticks
/** Corners of a sheet that lies, mm. */
const HOJA = [
  [-105, 145],
  [105, 145],
  [-105, -145],
  [105, -145],
] as const
/** Fall speed at the top of each swing, mm a tick. */
const CAE = -24

/** In their last ticks they shrink to nothing: one that is still in the air doesn't simply go out. */
const ACABA = 8

const v = new Vector3()

export function materialDePapel(map: Texture): MeshBasicMaterial {
  const m = new MeshBasicMaterial({ map, side: DoubleSide, alphaTest: 0.5, fog: false })
  m.userData.propio = true
  return m
}

/**
 * Draws the four corners of each sheet towards their middle: `k` 1 leaves them, 0 makes a point. A
 * sheet takes 12 numbers, and `e` picks the axis.
 */
function encoger(pos: Float32Array, k: number): void {
  for (let q = 0; q < pos.length; q += 12)
    for (let e = q; e < q + 3; e++) {
      // The middle must be taken before the loop below moves the first corner.
      const medio = (pos[e] + pos[e + 3] + pos[e + 6] + pos[e + 9]) / 4
      for (let i = e; i < e + 12; i += 3) pos[i] = medio + (pos[i] - medio) * k
    }
}

export class Papeles implements Efecto {
  private t = DURA
  private readonly antes: Float32Array
  private readonly ahora = new Float32Array(N * 12)
  /** Motion of each sheet, and how its sideways part changes, mm a tick. */
  private readonly off = new Float32Array(N * 3)
  private readonly deriva = new Float32Array(N * 2)
  private readonly malla: Quads

  constructor(
    private readonly E: ActoresExtra,
    p: Vector3,
    giroY: number,
  ) {
    for (let i = 0; i < N; i++) {
      // Each sheet gets its own tilt here and keeps it: later only its place changes.
      const q = eulerYXZ(randS(128), randS(256), randS(128))
      const [x, z] = [randS(128), randS(128)]
      HOJA.forEach(([hx, hz], k) => {
        v.set(hx, 0, hz)
          .applyQuaternion(q)
          .toArray(this.ahora, i * 12 + k * 3)
        this.ahora[i * 12 + k * 3] += x
        this.ahora[i * 12 + k * 3 + 2] += z
      })
      this.off.set([randS(32), randS(64) + 150, randU(32) + 32], i * 3)
      this.deriva[i * 2] = randS(8)
    }
    // Copied once all sheets are laid, so the first draw has no motion to blend.
    this.antes = this.ahora.slice()
    this.malla = E.agregar(mallaQuads(N, materialDePapel(E.tex('paper'))))
    this.malla.position.copy(p)
    // The sheets move in the mesh's own frame. `Papel` passes atan2(dir.x, dir.z), which turns
    // their +z to where the hit was going.
    this.malla.rotation.y = giroY
    this.dibujar()
  }

  cuadro(): boolean {
    if (--this.t <= 0) return false
    const { ahora, off, deriva } = this
    this.antes.set(ahora)
    for (let i = 0; i < N; i++) {
      // Copies from before the changes below: this tick moves by the old speed, and the doubling
      // during the rise never gets into `off`.
      let [x, y, z] = off.subarray(i * 3)
      // The drift pulls against the present sideways speed, so that speed swings about zero.
      deriva[i * 2] += x > 0 ? -2 : 2
      deriva[i * 2 + 1] += z > 0 ? -2 : 2
      off[i * 3] += deriva[i * 2]
      off[i * 3 + 2] += deriva[i * 2 + 1]
      if (y > 0) {
        x *= 2
        z *= 2
        // A rise that begins at 150 loses 12 a tick and turns into a fall after 13 ticks, at -6.
        off[i * 3 + 1] -= 12
      } else if (++off[i * 3 + 1] > 0) {
        // The fall slows by 1 a tick. From -24 it passes zero after 25 ticks, and a new swing
        // begins with a new drift.
        off[i * 3 + 1] = CAE
        deriva[i * 2] = randS(8)
        deriva[i * 2 + 1] = randS(8)
      }
      for (let k = i * 12; k < i * 12 + 12; k += 3) {
        ahora[k] += x
        ahora[k + 1] += y
        ahora[k + 2] += z
      }
    }
    // Full until `t` is 20, then darker each tick: 126 at 19, 54 at 1.
    const c = Math.min(128, 4 * this.t + 50)
    ponerColor(this.malla.material, [c, c, c], 0)
    return true
  }

  dibujar(): void {
    entreTicks(this.malla, this.antes, this.ahora, this.E.fraccion)
    if (this.t < ACABA) encoger(this.malla.pos, this.t / ACABA)
  }

  quitar(): void {
    soltar(this.malla)
  }
}

// The doll's eyes: their picture is moved on the eyeball, so that they look at a place.
import { type BufferAttribute, type BufferGeometry, type Mesh, type Object3D, Vector3 } from 'three'
import { desprender } from '../comun/mallas'
import { ANG, limitar } from '../comun/unidades'

/** How much of the way is left after each tick, by mode; mode 0 comes even and in time. */
const PARTE = [0, 1 / 2, 1 / 4, 1 / 8]
/** From the head's origin, metres. */
const ALTO = 0.09
const DELANTE = 0.1
/** Angles (4096ths) at which an eye can't turn further, and how far its picture has moved by then (256ths). */
const GIRO = 512
const CABECEO = 256
const LADO = 32
const ALZA = 24

interface Ojo {
  geometria: BufferGeometry
  uv: BufferAttribute & { array: Float32Array }
  /** As the file has it. */
  quieto: Float32Array
  /** Left 1, right −1. */
  lado: number
}

export class Ojos {
  private readonly ojos: Ojo[] = []
  private modo = 0
  private ticks = 0
  private readonly pedido = new Vector3(0, 1.2, 20)
  private readonly actual = this.pedido.clone()
  private readonly visto = new Vector3()
  private u = 0
  private v = 0

  agregar(mallas: readonly Mesh[], lado: 1 | -1): void {
    for (const m of mallas) {
      const uv = desprender(m, 'uv')
      this.ojos.push({ geometria: m.geometry, uv, quieto: uv.array.slice(), lado })
    }
  }

  /** Scene metres. Modes 1 to 3 go half, a quarter or an eighth of the way in each tick. */
  mirar(modo: number, ticks: number, punto: Vector3): void {
    this.modo = modo
    this.ticks = ticks
    this.pedido.copy(punto)
    if (ticks <= 0) this.actual.copy(punto)
  }

  cuadro(cabeza: Object3D | undefined): void {
    if (this.ticks > 0) {
      const parte = this.modo === 0 ? 1 / this.ticks : (PARTE[this.modo] ?? 1 / 8)
      this.actual.lerp(this.pedido, parte)
      this.ticks--
    } else this.actual.copy(this.pedido)
    if (!cabeza || this.ojos.length === 0) return

    const p = cabeza.worldToLocal(this.visto.copy(this.actual))
    p.y -= ALTO
    p.z -= DELANTE
    const giro = Math.atan2(p.x, p.z) / ANG
    const cabeceo = Math.atan2(-p.y, Math.hypot(p.x, p.z)) / ANG
    this.mover(
      (-LADO * limitar(giro, -GIRO, GIRO)) / GIRO / 256,
      (-ALZA * limitar(cabeceo, -CABECEO, CABECEO)) / CABECEO / 256,
    )
  }

  private mover(u: number, v: number): void {
    if (u === this.u && v === this.v) return
    this.u = u
    this.v = v
    for (const { uv, quieto, lado } of this.ojos) {
      const a = uv.array
      for (let i = 0; i < a.length; i += 2) {
        a[i] = quieto[i] + u * lado
        a[i + 1] = quieto[i + 1] + v
      }
      uv.needsUpdate = true
    }
  }

  soltar(): void {
    for (const { geometria } of this.ojos) geometria.dispose()
  }
}

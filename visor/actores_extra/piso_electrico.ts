// The glow over an electrified floor. Who is hurt there is the business of the stage's moving parts.
//
// Option: `-a` not 0: on at the start.
import { Material, Mesh, type MeshBasicMaterial, type Object3D, Texture } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { MODO, materialDeConsola, ponerColor } from './consola'
import { MSG } from './constantes'
import { num, rsin } from './opciones'
import type { ActorExtra } from './tipos'

/** In the stage's own coordinates. */
const MODELO = 'actores/piso_electrico.glb'
/** Below this a channel that fades is as good as black. */
const OSCURO = 5

const mapaDe = (m: Material): Texture | null => ('map' in m && m.map instanceof Texture ? m.map : null)

export class PisoElectrico implements ActorExtra {
  readonly objs: Object3D[] = []
  private on: boolean
  private i = 0
  private readonly color: [number, number, number] = [0, 0, 0]
  private readonly materiales: MeshBasicMaterial[] = []

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.on = num(a, 'a', 0) !== 0
  }

  async iniciar(): Promise<void> {
    const { E } = this
    const o = await E.ctx.cargar?.(MODELO)
    if (!o) throw new Error(`nobody loads ${MODELO}`)
    o.traverse(m => {
      m.userData.extra = m.userData.sinColision = true
      if (!(m instanceof Mesh)) return
      const nuevos = [m.material]
        .flat()
        .map(de =>
          materialDeConsola(de instanceof Material ? mapaDe(de) : null, MODO.suma, [0, 0, 0], { subir: 8 }),
        )
      m.material = nuevos.length === 1 ? nuevos[0] : nuevos
      m.renderOrder = 3
      this.materiales.push(...nuevos)
    })
    this.objs.push(E.agregar(o))
  }

  mensaje(h: number): void {
    if (h === MSG.ON2) this.on = true
    else if (h === MSG.OFF2) this.on = false
  }

  cuadro(): void {
    const { color } = this
    this.i++
    if (this.on) {
      const s = rsin(64 * this.i)
      color[0] = Math.trunc(s / 512) + 16
      color[1] = Math.trunc((20 * s) / 4096) + 40
      color[2] = Math.trunc(s / 128) + 64
      if (this.i & 1) for (let k = 0; k < 3; k++) color[k] = Math.trunc((color[k] * 3) / 4)
    } else {
      if (!this.objs[0].visible) return
      for (let k = 0; k < 3; k++) {
        const c = color[k] + Math.trunc((1 - color[k]) / 4)
        color[k] = c < OSCURO ? 1 : c
      }
    }
    this.objs[0].visible = this.on || color.some(c => c > 1)
    for (const m of this.materiales) ponerColor(m, color)
  }

  morir(): void {
    // The model's shapes and pictures belong to its cache.
    for (const m of this.materiales) m.dispose()
  }
}

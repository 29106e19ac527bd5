// All steam of a stage. The level record doesn't say where it hangs: that stands in the script's `chara SMOKE`
// statements, so the first such actor reads them and makes it all; the others end at once.
import type { Object3D } from 'three'
import { traerArchivo } from '../comun/archivo'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { v3 } from './opciones'
import { indexar } from './sueltos'
import type { ActorExtra } from './tipos'
import { Vapor } from './vapor'

/** The stage whose steam each manager has built. */
const hechos = new WeakMap<ActoresExtra, string>()

export class VaporesDelScript implements ActorExtra {
  readonly objs: Object3D[] = []
  muerto?: boolean
  private readonly hijos: Vapor[] = []

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  async iniciar(): Promise<void> {
    const { E, a, hijos } = this
    for (const p of await this.lugares()) {
      if (E.destruido) break
      const x = new Vapor(E, a, v3(p))
      x.iniciar()
      E.actores.push(x)
      hijos.push(x)
      this.objs.push(...x.objs)
    }
    this.muerto = !hijos.length
  }

  /** Each place once, mm. */
  private async lugares(): Promise<number[][]> {
    const { E } = this
    const st = E.ctx.st?.() ?? null
    if (st === null || hechos.get(E) === st) return []
    hechos.set(E, st)
    if (E.ctx.sinGuion?.(st)) return []
    const doc = await traerArchivo(`guion/st/${st}.json`).catch(() => null)
    const lugares = new Map<string, number[]>()
    for (const [clave, veces] of indexar(doc))
      if (clave.startsWith('SMOKE:'))
        for (const { numeros } of veces)
          if (numeros.length >= 3) lugares.set(numeros.slice(0, 3).join(), numeros)
    return [...lugares.values()]
  }

  morir(): void {
    for (const x of this.hijos) this.E.matar(x)
  }
}

// Things that are seen for some steps: flashes, sparks, smoke. Those of the world drift by with it; the others ride
// with the player's vehicle.
import type { Material, Object3D } from 'three'
import { aVisor, copiar, mover, type V } from './numeros'
import type { Sistema } from './sistema'

export interface Efecto {
  o: Object3D
  /** Steps run, and to run. Who sets `t` to `dur` ends it. */
  t: number
  dur: number
  fn: ((t: number, e: Efecto) => void) | null
  mundo: boolean
  p: V | null
  fin(): void
}

export interface OpcionesEfecto {
  mundo?: boolean
  p?: V
  fin?(): void
}

export function soltarMaterial(o: Object3D & { material?: Material | Material[] }): void {
  for (const m of [o.material ?? []].flat()) m.dispose()
}

export function efecto(
  sis: Sistema,
  raiz: Object3D,
  o: Object3D,
  dur: number,
  fn: Efecto['fn'] = null,
  op: OpcionesEfecto = {},
): Efecto {
  raiz.add(o)
  if (op.p) aVisor(op.p, o.position)
  const e: Efecto = {
    o,
    t: 0,
    dur,
    fn,
    mundo: op.mundo ?? false,
    p: op.p ? copiar(op.p) : null,
    fin() {
      o.removeFromParent()
      soltarMaterial(o)
      op.fin?.()
    },
  }
  sis.fx.push(e)
  return e
}

const turno: Efecto[] = []

export function cuadroEfectos(sis: Sistema): void {
  // An effect may start others or end the chase.
  turno.length = 0
  for (const e of sis.fx) turno.push(e)
  for (const e of turno) {
    if (!sis.fx.includes(e)) continue
    e.t++
    if (e.mundo && e.p) aVisor(mover(e.p, sis.pos), e.o.position)
    e.fn?.(e.t, e)
    if (e.t < e.dur) continue
    const i = sis.fx.indexOf(e)
    if (i < 0) continue
    sis.fx.splice(i, 1)
    e.fin()
  }
  turno.length = 0
}

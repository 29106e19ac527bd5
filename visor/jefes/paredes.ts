// Two small things that fights put into their place: a model that only stands there, and a wall that nobody sees.
import {
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
} from 'three'
import { hex4 } from '../comun/hash'
import { punto3 } from '../comun/leer'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { paredDinamica as paredDeGuion } from '../guion_vivo'
import { cargarModelo } from './cuerpo'
import type { Jefes } from './jefes'
import { ANG, MM } from './numeros'
import type { ContextoJefes, Soltable } from './tipos'

export interface Utilero extends Soltable {
  readonly actor: Actor
  readonly o: Object3D
  /** Made at the stage's entry: it goes when the script restarts. */
  __sinCrear?: boolean
}

export const PAREDES: ReadonlySet<string> = new Set(['WALL', 'DYNWALL'])

function archivoDe({ modelo, opts }: Actor, st: string): string | null {
  if (modelo) return modelo
  const m = opts.m?.[0]
  const n = typeof m === 'object' && m && 'id' in m ? m.id : m
  return typeof n === 'number' ? `niveles/${st}/${hex4(n)}.glb` : null
}

/** A record without place or turn has zeros there: then its option tells. */
const terna = (a: Actor, que: 'p' | 'd'): Punto3 =>
  a[que].some(v => v !== 0) ? a[que] : (punto3(a.opts[que]) ?? a[que])

/** `WALL`. Null when it names no model, or one that can't be had. */
export async function ponerPared(actor: Actor, st: string, mgr: Jefes): Promise<Utilero | null> {
  const archivo = archivoDe(actor, st)
  if (archivo === null) return null
  let o: Object3D
  try {
    o = await cargarModelo(mgr.ctx, archivo)
  } catch (e) {
    if (mgr.vivo) registrarError('jefes', `WALL ${archivo}: ${mensajeDe(e)}`)
    return null
  }
  if (!mgr.vivo) return null
  const [x, y, z] = terna(actor, 'p')
  const [ax, ay, az] = terna(actor, 'd')
  o.position.set(x, y, z).multiplyScalar(MM)
  o.rotation.set(ax * ANG, ay * ANG, az * ANG, 'YXZ')
  o.userData.actor = actor
  mgr.mundo.add(o)
  mgr.ctx.teñir?.(o)
  const pared: Utilero = {
    actor,
    o,
    destruir() {
      o.removeFromParent()
      mgr.ctx.soltar?.(o)
    },
  }
  mgr.extras.push(pared)
  return pared
}

const TRES = { BufferGeometry, DoubleSide, Float32BufferAttribute, Mesh, MeshBasicMaterial }

/** `DYNWALL`: stops the player. Null without its two points. */
export function paredDinamica(actor: Actor, { paredes, mundo, juego }: ContextoJefes): Utilero | null {
  const donde = mundo ?? juego?.ctx.mundo
  const o = paredes && donde ? paredDeGuion(actor, TRES) : null
  if (!paredes || !donde || !o) return null
  o.updateMatrixWorld()
  donde.add(o)
  paredes.push(o)
  return {
    actor,
    o,
    destruir() {
      o.removeFromParent()
      const i = paredes.indexOf(o)
      if (i >= 0) paredes.splice(i, 1)
      o.geometry.dispose()
      for (const m of [o.material].flat()) m.dispose()
    },
  }
}

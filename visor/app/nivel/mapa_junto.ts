// Lets the renderer find the pieces of each map joined.
import type { Object3D } from 'three'
import { MapaJunto } from '../../rendimiento'
import { mundo, R } from '../escena_base'

const junto = new MapaJunto(mundo, R)
const juntadas = new WeakSet<Object3D>()

/** Takes in all pieces that have come since the last time. */
export function juntarMapas(): void {
  const mapas = new Map<number, Object3D[]>()
  for (const o of mundo.children) {
    const id: unknown = o.userData.mapa
    if (typeof id !== 'number' || juntadas.has(o)) continue
    juntadas.add(o)
    const suyas = mapas.get(id)
    if (suyas) suyas.push(o)
    else mapas.set(id, [o])
  }
  for (const piezas of mapas.values()) junto.unir(piezas)
}

export const soltarMapas = (): void => junto.soltar()

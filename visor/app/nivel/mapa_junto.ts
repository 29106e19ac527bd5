// Lets the renderer find the pieces of each map joined.
import type { Object3D } from 'three'
import { MapaJunto } from '../../rendimiento'
import { mundo, R } from '../escena_base'

const junto = new MapaJunto(mundo, R)

/** Takes in new pieces of the maps, in the order of the stage's record. */
export function juntarMapas(piezas: readonly (Object3D | null)[]): void {
  const mapas = new Map<unknown, Object3D[]>()
  for (const o of piezas) {
    if (!o) continue
    const suyas = mapas.get(o.userData.mapa)
    if (suyas) suyas.push(o)
    else mapas.set(o.userData.mapa, [o])
  }
  for (const suyas of mapas.values()) junto.unir(suyas)
}

/** Takes in what lies about to be picked up. */
export const juntarCosas = (cosas: readonly Object3D[]): void => junto.unirCosas(cosas)

export const soltarMapas = (): void => junto.soltar()

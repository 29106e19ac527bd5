// The people of the game: their models and all their motions.
import type { Paquete } from '../paquete'
import { guardia } from './guardia'
import { animsCaso } from './mov_caso'
import { animsGuardia } from './mov_guardia'
import { animsOdrel } from './mov_odrel'
import { animsOrvek } from './mov_orvek'
import { animsSoldadora } from './mov_soldadora'
import { odrel } from './odrel'
import { orvek } from './orvek'
import { soldadora } from './soldadora'

/**
 * Builds each model and motion set on the spot and hands it to the package, models through
 * `escribir` as GLB, motions through `json`. The soldiers' model goes out as `guardia` but their
 * motions as `enemy`, and `caso` is a motion set with no model beside it.
 */
export function personajes(p: Pick<Paquete, 'escribir' | 'json'>): void {
  p.escribir('personajes/orvek.glb', orvek())
  p.escribir('personajes/guardia.glb', guardia())
  p.escribir('personajes/odrel.glb', odrel())
  p.escribir('personajes/soldadora.glb', soldadora())
  p.json('anim/orvek.json', animsOrvek())
  p.json('anim/enemy.json', animsGuardia())
  p.json('anim/caso.json', animsCaso())
  p.json('anim/odrel.json', animsOdrel())
  p.json('anim/soldadora.json', animsSoldadora())
}

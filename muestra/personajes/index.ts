// The people of the game: their models and all their motions.
import type { Paquete } from '../paquete'
import { guardia } from './guardia'
import { animsGuardia } from './mov_guardia'
import { animsOrvek } from './mov_orvek'
import { orvek } from './orvek'

export function personajes(p: Pick<Paquete, 'escribir' | 'json'>): void {
  p.escribir('personajes/orvek.glb', orvek())
  p.escribir('personajes/guardia.glb', guardia())
  p.json('anim/orvek.json', animsOrvek())
  p.json('anim/enemy.json', animsGuardia())
}

// The catalogue of models that the player may look at; it lists what the pack really holds.
import type { Paquete } from './paquete'

const MODELOS = [
  { archivo: 'personajes/orvek.glb', nombre: 'Orvek', categoria: 'People', anims: 'orvek' },
  { archivo: 'personajes/guardia.glb', nombre: 'Hired soldier', categoria: 'People', anims: 'enemy' },
  { archivo: 'personajes/obrero.glb', nombre: 'Night-shift worker', categoria: 'People', anims: 'doll_870a' },
  { archivo: 'personajes/jardinera.glb', nombre: 'Gardener', categoria: 'People', anims: 'doll_5e8f' },
]

export function escribirCatalogo(paquete: Paquete): void {
  paquete.json('modelos/indice.json', { modelos: MODELOS.filter(m => paquete.leer(m.archivo)) })
}

// Odrel, the foreman: the fight in the hall above the tower.
import type { ModuloJefes } from '../registro'
import { Odrel } from './odrel'

export const ODREL = {
  tipos: { ODREL: Odrel },
  recetas: {
    cima: {
      // The stage's story begins anew, and brings him; he waits for whoever steps into the middle of his hall.
      guion: g => g.hacerReinicio(),
      tipos: ['ODREL'],
      orvek: { p: [0, 0, 6500], rot: 2048 },
    },
  },
} satisfies ModuloJefes

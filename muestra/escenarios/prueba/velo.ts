// Somebody in optical camouflage before the steps: one sees him by what he bends.
import type { Aporte } from '../aporte'
import { PRUEBA } from './nombres'

export const velo: Aporte = {
  nombre: 'velo',
  mundo: e => {
    e.actor('VELMIRA', PRUEBA.velo, PRUEBA.lugarVelo, { modelo: 'personajes/guardia.glb', anims: 'enemy' })
  },
}

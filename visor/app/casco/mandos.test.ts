/*
 * Switches the weapon hand outside and inside the headset and checks that buttons and vibration
 * reach the panels either way, while the weapon is moved only on a change of hand in the headset.
 */
import { Group } from 'three'
import { expect, test, vi } from 'vitest'

/**
 * `vi.mock` factories are lifted above the imports, so what they share must be hoisted as well;
 * `enVR` reads it at each call.
 */
const casco = vi.hoisted(() => ({ puesto: false }))
vi.mock('../escena_base', () => {
  const grupos = [new Group(), new Group()]
  const xr = { getController: (i: number) => grupos[i], getControllerGrip: () => new Group() }
  return { R: { xr }, enVR: () => casco.puesto }
})
vi.mock('../arma/vista', () => ({ ponerArmaEnMano: vi.fn() }))

import { alCambiar, ponerQuest } from '../../controles'
import { VRPaneles } from '../../vr_paneles'
import { ponerArmaEnMano } from '../arma/vista'
import { E } from '../estado'
import { aplicarZurdo, manoArma } from './mandos'

test('who changes hands in the headset finds his weapon in the other one, and his buttons', () => {
  alCambiar(aplicarZurdo)
  // Before the panels are there.
  ponerQuest('zurdo', false)
  const paneles = new VRPaneles()
  E.paneles = paneles
  // This first call has no earlier hand to compare with, and notes it.
  aplicarZurdo()
  ponerQuest('zurdo', true)
  expect([manoArma(), paneles.mapa.left[0]]).toEqual(['left', 'cuadrado'])
  expect(ponerArmaEnMano).not.toHaveBeenCalled()
  casco.puesto = true
  ponerQuest('vibra', 0.5)
  expect([paneles.intensidadVibra, vi.mocked(ponerArmaEnMano).mock.calls.length]).toEqual([0.5, 0])
  ponerQuest('zurdo', false)
  expect(ponerArmaEnMano).toHaveBeenCalledOnce()
})

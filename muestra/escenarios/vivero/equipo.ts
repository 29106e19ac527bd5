// Eyes for the glasshouse, each pair before what only it can see; a rifle where soldiers rest, and wax from the
// quarry in the gardener's hiding place.
import { cosa } from '../../mundo/cosas'
import type { Aporte } from '../aporte'

export const equipo: Aporte = {
  nombre: 'equipo',
  mundo: e => {
    // In the porch, on the side of the beds with the mines.
    cosa(e, 'detector', [-1.5, 0, 13.2])
    // Before the corridor with beams.
    cosa(e, 'termicas', [12.7, 0, 10.6])
    // Where the duct lets one out into the cold store.
    cosa(e, 'nocturnas', [-13.4, 0, 0.8])
    cosa(e, 'brannoc', [-5.2, 0, -6.4])
    cosa(e, 'cargador', [-5, 0, -8.6])
    cosa(e, 'plastico', [15.6, 0, -9.6])
  },
}

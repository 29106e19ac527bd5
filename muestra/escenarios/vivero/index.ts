// The glasshouse in which the archive's plants are kept alive. One arrives in a porch of glass in the south and
// sees the lit way out straight ahead, with a gun and a slow gate before it. Three ways lead there: between the beds in
// the west and through the cold store, along the beams in the east, or, for whoever blinds the gun, down the middle.
//
// x grows to the east, z to the south; the floor is at height 0.
import { etapa } from '../aporte'
import { aire } from './aire'
import { aves } from './aves'
import { entrada } from './entrada'
import { equipo } from './equipo'
import { escenas } from './escenas'
import { espejo } from './espejo'
import { fondo } from './fondo'
import { fria } from './fria'
import { guardias } from './guardias'
import { jardinera } from './jardinera'
import { mirador } from './mirador'
import { nave } from './nave'
import { radio } from './radio'
import { rayos } from './rayos'
import { ropero } from './ropero'
import { sensores } from './sensores'
import { utileriaViva } from './utileria_viva'
import { vida } from './vida'
import { vidrios } from './vidrios'
import { vistas } from './vistas'

export { LUGARES, VIDRIOS, VIVERO } from './nombres'

export const vivero = etapa(
  'vivero',
  {
    cielo: {
      luna: [0.42, -0.86, -0.28],
      colorLuna: [0.85, 1.1, 1.6],
      abierto: [0.12, 0.155, 0.24],
      cerrado: [0.042, 0.048, 0.056],
    },
    fondo: [9, 13, 27],
    ambiente: [60, 68, 82],
    pasoLuz: 0.5,
    interior: true,
  },
  // The glasshouse first: all other rooms are cut into its walls.
  [
    nave,
    entrada,
    vidrios,
    fria,
    rayos,
    fondo,
    guardias,
    aire,
    vistas,
    utileriaViva,
    equipo,
    sensores,
    vida,
    aves,
    espejo,
    ropero,
    radio,
    escenas,
    jardinera,
    mirador,
  ],
)

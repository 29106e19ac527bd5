// The salt works by night. The player comes over the bank in the south and sees it all: pans and brine
// ponds between dykes, a yard with two sheds on piers in the east, a deep canal in the west, and at the far
// end the pump house with its lit gate. Two ways lead there unseen: wading up the canal to the old drain,
// or crawling under the sheds and along the great pipe to the gate.
//
// x grows to the east, z to the south; the dykes are at height 0.
import { etapa } from '../aporte'
import { aire } from './aire'
import { aparecida } from './aparecida'
import { banco } from './banco'
import { canal } from './canal'
import { equipo } from './equipo'
import { escenas } from './escenas'
import { estanques } from './estanques'
import { guardias } from './guardias'
import { mirador } from './mirador'
import { palabras } from './palabras'
import { paseo } from './paseo'
import { patio } from './patio'
import { porton } from './porton'
import { punto } from './punto'
import { radio } from './radio'
import { sensores } from './sensores'
import { sentidos } from './sentidos'
import { terreno } from './terreno'
import { utileriaViva } from './utileria_viva'
import { vida } from './vida'
import { vistas } from './vistas'

export { ESCALERA, SALINA } from './nombres'

export const salina = etapa(
  'salina',
  {
    cielo: {
      luna: [0.8, -0.57, 0.16],
      colorLuna: [0.34, 0.45, 0.7],
      abierto: [0.05, 0.068, 0.12],
      cerrado: [0.03, 0.034, 0.05],
    },
    fondo: [8, 12, 26],
    ambiente: [96, 108, 138],
  },
  // Ground first: what comes later is set on it or cut into it.
  [
    terreno,
    banco,
    canal,
    estanques,
    patio,
    porton,
    guardias,
    aire,
    vistas,
    equipo,
    utileriaViva,
    sensores,
    vida,
    radio,
    escenas,
    aparecida,
    palabras,
    paseo,
    mirador,
    punto,
    sentidos,
  ],
)

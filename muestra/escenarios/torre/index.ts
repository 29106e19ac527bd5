// The old water tower: three storeys one above the other round the shaft of a lift. Up lead the stairs, each flight
// across the room from the last; the lift, from the ground straight to the archive; and, for whoever finds the
// hatch, the pipes outside. It is described in its true heights and cut into its three maps at the end.
//
// x grows to the east, z to the south; floors lie at 0, 6 and 12.
import { apilar } from '../../mundo/apilar'
import { type Etapa, etapa } from '../aporte'
import { afuera } from './afuera'
import { aire } from './aire'
import { archivo } from './archivo'
import { ASCENSOR, ascensor } from './ascensor'
import { cuenta } from './cuenta'
import { cuerpo } from './cuerpo'
import { equipo } from './equipo'
import { escenas } from './escenas'
import { escuadra } from './escuadra'
import { galeria } from './galeria'
import { guardias } from './guardias'
import { libro } from './libro'
import { mirador } from './mirador'
import { PISOS, pieza } from './pisos'
import { puertaCima } from './puerta_cima'
import { punto } from './punto'
import { radio } from './radio'
import { valvulas } from './valvulas'
import { vistas } from './vistas'

export { ALTO, LUGARES, POZO, TORRE } from './nombres'

const entera = etapa(
  'torre',
  {
    cielo: {
      luna: [0.72, -0.6, 0.34],
      colorLuna: [0.6, 0.78, 1.2],
      abierto: [0.07, 0.09, 0.15],
      cerrado: [0.062, 0.066, 0.08],
    },
    fondo: [8, 12, 26],
    ambiente: [58, 64, 80],
    pasoLuz: 0.5,
    interior: true,
    pieza,
  },
  // The tower first: rooms and hatches are cut into it.
  [
    cuerpo,
    valvulas,
    galeria,
    archivo,
    afuera,
    ascensor,
    guardias,
    aire,
    vistas,
    equipo,
    radio,
    escenas,
    libro,
    puertaCima,
    escuadra,
    cuenta,
    mirador,
    punto,
  ],
)

export const torre: Etapa = {
  ...entera,
  construir: () => apilar(entera.construir(), PISOS, { ascensor: ASCENSOR }),
}

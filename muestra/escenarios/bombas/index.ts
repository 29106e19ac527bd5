// The pump house: a hall on two floors round a pit, three great pumps at its bottom and moonlight through
// the roof. From the works one arrives on the gallery (the gate) or down in the sump (the drain). The way on
// is the red door in the north, which opens only when the pumps stand still: somebody has to cross the
// electrified floor for that.
//
// x grows to the east, z to the south. The gallery is at height 0, the pit at −3.6.
import { etapa } from '../aporte'
import { caldera } from './caldera'
import { camaraFotos } from './camara_fotos'
import { control } from './control'
import { corriente } from './corriente'
import { deposito } from './deposito'
import { desague } from './desague'
import { entrada } from './entrada'
import { equipo } from './equipo'
import { escenas } from './escenas'
import { foso } from './foso'
import { gas } from './gas'
import { guardias } from './guardias'
import { mareo } from './mareo'
import { mirador } from './mirador'
import { norte } from './norte'
import { obrero } from './obrero'
import { paso } from './paso'
import { prismaticos } from './prismaticos'
import { punto } from './punto'
import { radio } from './radio'
import { sala } from './sala'
import { sensores } from './sensores'
import { tableros } from './tableros'
import { utileriaViva } from './utileria_viva'
import { vida } from './vida'
import { vistas } from './vistas'

export { BOMBAS, PASO } from './nombres'

export const bombas = etapa(
  'bombas',
  {
    cielo: {
      luna: [0.34, -0.92, 0.2],
      colorLuna: [1.5, 1.9, 2.7],
      abierto: [0.16, 0.2, 0.3],
      cerrado: [0.042, 0.046, 0.056],
    },
    fondo: [8, 12, 24],
    ambiente: [56, 60, 72],
    pasoLuz: 0.5,
    interior: true,
  },
  // The hall first: the rooms are cut into the rock round it.
  [
    sala,
    foso,
    entrada,
    control,
    deposito,
    paso,
    desague,
    gas,
    corriente,
    caldera,
    norte,
    guardias,
    vistas,
    equipo,
    mareo,
    utileriaViva,
    vida,
    sensores,
    radio,
    escenas,
    tableros,
    obrero,
    camaraFotos,
    prismaticos,
    mirador,
    punto,
  ],
)

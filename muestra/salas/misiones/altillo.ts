// Two of the loft's rooms as missions: as they are, and with things in one's hands that they were never built for.
import { CUARTOS } from '../registro'
import type { Mision } from './mision'

export const silencio: Mision = {
  clave: 'silencio',
  titulo: ['QUIET FEET', 'ONE MORE TIME'],
  grupo: 'altillo',
  sala: 'vr01',
  limite: 60,
  marcas: [12, 18, 40],
  cuarto: {
    ...CUARTOS.pasos,
    dice: {
      en: ['YOU KNOW THE ROOM.', 'NOW IT KNOWS THE TIME.'],
      es: ['Ya conoces la sala.', 'Ahora ella conoce la hora.'],
    },
  },
}

export const caja: Mision = {
  clave: 'caja',
  titulo: ['THE KNOCK', 'WITH A CARDBOARD BOX'],
  grupo: 'altillo',
  tras: ['silencio'],
  sala: 'vr02',
  limite: 90,
  marcas: [10, 16, 40],
  bolsa: { items: { BOX1: 1, CIGS: 1 } },
  cuarto: {
    ...CUARTOS.golpe,
    dice: {
      en: ['NOBODY ARRESTS A BOX', 'THAT STANDS STILL.'],
      es: ['Nadie detiene a una caja', 'que se queda quieta.'],
    },
    consejo: {
      en: '{circulo} at the crates: knock · Hold {l2}: put on the box',
      es: '{circulo} en los cajones: golpear · Mantener {l2}: ponerse la caja',
    },
  },
}

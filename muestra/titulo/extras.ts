// What the title tells beyond the game: tonight's task, and what came before. The letters know no signs, so each
// line is a sentence of its own.
import type { Lienzo } from './lienzo'
import { estante } from './presentacion'

interface Pagina {
  imagen: string
  texto: { en: string[]; es: string[] }
}

const BRF: Pagina[] = [
  {
    imagen: 'rel_obra',
    texto: {
      en: [
        'THE SALT WORKS OF THE COMPANIA SALOBRE',
        'HIRED SOLDIERS WATCH THE DYKES',
        'AT DAWN THE TRUCKS COME',
      ],
      es: [
        'LAS SALINAS DE LA COMPANIA SALOBRE',
        'SOLDADOS A SUELDO CUIDAN LOS DIQUES',
        'AL ALBA LLEGAN LOS CAMIONES',
      ],
    },
  },
  {
    imagen: 'rel_jarras',
    texto: {
      en: [
        'EIGHT HUNDRED JARS STAND IN THE OLD TOWER',
        'ONE LEDGER SAYS WHICH SEED IS WHICH',
        'WITHOUT IT THEY ARE ONLY JARS',
        '',
        'BRING BACK THE LEDGER',
      ],
      es: [
        'OCHOCIENTOS FRASCOS ESPERAN EN LA TORRE VIEJA',
        'UN CUADERNO DICE QUE SEMILLA ES CADA UNA',
        'SIN EL SON SOLO FRASCOS',
        '',
        'TRAE DE VUELTA EL CUADERNO',
      ],
    },
  },
]

const PREOPE: Pagina[] = [
  {
    imagen: 'rel_jarras',
    texto: {
      en: [
        'FOR NINETY YEARS THE VALLEY KEPT ITS SEEDS',
        'THEN CAME TWO DRY SUMMERS AND A DEBT',
        'THE COMPANY TOOK WHAT WAS ON THE SHELVES',
      ],
      es: [
        'NOVENTA ANOS GUARDO EL VALLE SUS SEMILLAS',
        'DESPUES VINIERON DOS VERANOS SECOS Y UNA DEUDA',
        'LA COMPANIA SE LLEVO LO QUE HABIA EN LOS ESTANTES',
      ],
    },
  },
  {
    imagen: 'rel_obra',
    texto: {
      en: ['ORVEK MENDED THE PUMPS HERE FOR ELEVEN YEARS', 'HE KNOWS EVERY VALVE', 'THEY KNOW EVERY LAMP'],
      es: ['ORVEK ARREGLO ESTAS BOMBAS ONCE ANOS', 'EL CONOCE CADA VALVULA', 'ELLOS CONOCEN CADA LAMPARA'],
    },
  },
]

/** Keys of the pack's extras catalogue that the title's own screens read. */
export const EXTRAS = { brf: { paginas: BRF }, preope: { paginas: PREOPE } }

export const imagenesRelato = (): Record<string, Lienzo> => ({ rel_jarras: estante(320, 140) })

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
        'THE SALT WORKS OF THE SALOBRE COMPANY',
        'HIRED SOLDIERS WATCH THE DYKES',
        'AT DAWN THE TRUCKS COME',
      ],
      es: ['LAS SALINAS DE LA SALOBRE', 'SOLDADOS A SUELDO CUIDAN LOS DIQUES', 'AL ALBA VIENEN LOS CAMIONES'],
    },
  },
  {
    imagen: 'rel_jarras',
    texto: {
      en: [
        'THE OLD TOWER HOLDS EIGHT HUNDRED JARS OF SEED',
        'ONLY THE LEDGER SAYS WHICH IS WHICH',
        'WITHOUT IT THEY ARE JUST JARS',
        '',
        'BRING THE LEDGER HOME',
      ],
      es: [
        'EN LA TORRE VIEJA HAY OCHOCIENTOS FRASCOS',
        'UN LIBRO SABE EL NOMBRE DE CADA SEMILLA',
        'SIN ESE LIBRO SON SOLO FRASCOS',
        '',
        'TRAE EL LIBRO A CASA',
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
        'THE COMPANY TOOK THE JARS FOR IT',
      ],
      es: [
        'NOVENTA COSECHAS DEL VALLE EN FRASCOS',
        'LUEGO VINIERON DOS VERANOS SECOS Y UNA DEUDA',
        'LA SALOBRE SE COBRA CON LOS FRASCOS',
      ],
    },
  },
  {
    imagen: 'rel_obra',
    texto: {
      en: ['ORVEK MENDED THE PUMPS HERE FOR ELEVEN YEARS', 'HE KNOWS EVERY VALVE', 'THEY KNOW EVERY LAMP'],
      es: ['ORVEK CUIDABA LAS BOMBAS DE ESTE LUGAR', 'CONOCE CADA TORNILLO', 'ELLOS CONOCEN CADA FAROL'],
    },
  },
]

/** Keys of the pack's extras catalogue that the title's own screens read. */
export const EXTRAS = { brf: { paginas: BRF }, preope: { paginas: PREOPE } }

export const imagenesRelato = (): Record<string, Lienzo> => ({ rel_jarras: estante(320, 140) })

// How the night ends for Odrel: beaten with his own valves, or with a line of ink.
import { escena, filmar } from '../../escenas/pelicula'
import type { V3 } from '../../mundo/horno'
import type { Malla } from '../../mundo/malla'
import { ARRODILLADO } from '../../personajes/mov_odrel'
import type { Pose } from '../../personajes/postura'
import { sobre } from '../../personajes/vocabulario'
import type { NombreTextura } from '../../texturas'
import type { Aporte } from '../aporte'
import { LEE } from '../torre/libro'

/** Before the stairs to his gallery. */
const EL: V3 = [1.3, 0, -2.5]
/**
 * Due south of EL at 1.8 m (from z -2.5 to -0.7), so that one facing north and one facing south
 * look at each other. Both scenes end his walk here, and their close shots of him start here
 * again.
 */
const ORVEK: V3 = [1.3, 0, -0.7]

/** On his knees, with his face to whoever speaks. */
const ESCUCHA: Pose = sobre(ARRODILLADO, { torso: [-18, 4, -2], cuello: [-6, 0, 0], cabeza: [-16, -6, 0] })
const LEYENDO: Pose = sobre(LEE, { torso: [-4, 0, 0], cabeza: [-6, 0, 0] })

/**
 * Key of the model in objetos and the name that enManos is given: both have to use this constant,
 * or the book in his hands would have no model.
 */
const LIBRO = 'libro_abierto'

const hablado = escena(141, 'cima', p => {
  const odrel = p.actor('odrel')
  const orvek = p.actor('orvek')
  p.toma(
    9.5,
    { ojo: [-1.3, 1.5, 0.9], mira: [1.2, 1, -1.7] },
    { ojo: [-1.1, 1.3, 0.2], mira: [1.2, 1.1, -1.7] },
  )
  p.aclara(0.5)
  p.musica('torre', 0.8)
  odrel.en(EL, 'sur', ESCUCHA).mira(orvek)
  orvek.en([1.3, 0, 1.2], 'norte').camina(ORVEK).pose(LEE, 0.8)
  p.enManos(orvek, LIBRO, 2)
  p.suena('libro', 3, 0.8)
  p.dice(orvek, 'The page you marked. Number 118.', 'La página que marcaste. El 118.', 3.2)

  p.toma(
    6.5,
    { ojo: [0.8, 1.12, -2], mira: orvek, lente: 330 },
    { ojo: [0.84, 1.12, -1.9], mira: orvek, lente: 350 },
  )
  orvek.en(ORVEK, 'norte', LEYENDO).mira([1.3, 1.3, -1.8])
  p.enManos(orvek, LIBRO)
  p.dice(
    orvek,
    '"Fern. From Odrel, in wet newspaper. Thank him."',
    '"Helecho. De Odrel, en diario mojado. Agradecerle."',
    0.5,
  )

  p.toma(
    13,
    { ojo: [0.55, 0.95, -1.05], mira: odrel, lente: 330 },
    { ojo: [0.62, 0.95, -1.15], mira: odrel, lente: 350 },
  )
  p.enManos(orvek, LIBRO)
  odrel.espera(0.5).mira(null, 1).mira(orvek, 3)
  p.dice(odrel, 'She wrote that down?', '¿Eso anotó?', 1.2)
  p.dice(orvek, 'In ink.', 'Con tinta.')
  p.dice(
    odrel,
    'Then take it home. The tank is coming down the stairs.',
    'Entonces llévalo a casa. El tanque baja por la escalera.',
  )
  p.oscurece(0.6)
})

const vencido = escena(142, 'cima', p => {
  const odrel = p.actor('odrel')
  const orvek = p.actor('orvek')
  p.toma(8, { ojo: [-1.4, 0.9, 0.8], mira: [1.2, 1, -2] }, { ojo: [-1.1, 1.1, 0.2], mira: [1.2, 1.1, -2] })
  p.aclara(0.5)
  p.musica('torre', 0.8)
  odrel.en(EL, 'sur', ESCUCHA)
  orvek.en([1.3, 0, 1.4], 'norte').camina(ORVEK).mira(odrel)
  p.dice(odrel, 'You always greased them too well.', 'Siempre las engrasaste demasiado bien.', 1.8)

  p.toma(
    5.5,
    { ojo: [0.6, 1.5, -2.4], mira: orvek, lente: 360 },
    { ojo: [0.7, 1.5, -2.2], mira: orvek, lente: 390 },
  )
  orvek.en(ORVEK, 'norte').mira(odrel)
  p.dice(orvek, 'You never paid for the grease.', 'Nunca pagaste la grasa.', 0.8)

  p.toma(
    9,
    { ojo: [0.55, 0.95, -1.05], mira: odrel, lente: 330 },
    { ojo: [0.62, 0.95, -1.15], mira: odrel, lente: 350 },
  )
  odrel.mira([0, 6, 0], 1).mira(orvek, 4)
  p.suena('crujido', 0.4, 0.7)
  p.dice(odrel, 'Hear that? The tank. Run, you stubborn man.', '¿Oyes? Es el tanque. Corre, terco.', 1.6)
  p.oscurece(0.6)
})

/**
 * These numbers, 141 and 142, are what the end of the fight in odrel.ts passes to filme. A scene
 * also has to stand in FINALES: otherwise it would have a number, but archivos would not film it.
 */
export const HABLADO = hablado.numero
export const VENCIDO = vencido.numero
export const FINALES = [hablado, vencido]
export const finales: Aporte = {
  nombre: 'finales',
  objetos: { [LIBRO]: abierto },
  archivos: p => {
    for (const e of FINALES) filmar(p, e)
  },
}

/** The ledger, open before whoever reads it; his wrists are at its sides, and it leans towards him. */
function abierto(m: Malla): void {
  const GRUESO = 0.03
  // k goes across from -1 to 1 with the spine at 0, v from the edge near the reader (-1) to the
  // far one (1), y is the height within the book, and borde widens the cover. The spine lies 23 mm
  // lower than the outer edges, and the far edge 10 cm higher than the near one: en(1, 1, 0.03)
  // gives x 0.15, y 0.03 + 0.035 + 0.05 = 0.115 and z 0.19, while en(0, 1, 0.03) has y 0.092.
  const en = (k: number, v: number, y: number, borde = 0): V3 => [
    k * (0.15 + borde),
    y + (k ? 0.035 : 0.012) + v * 0.05,
    0.07 + v * (0.12 + borde),
  ]
  const cara = (tex: NombreTextura, ...p: V3[]) => {
    // Two polygons with opposite winding give the thin sheet a face on either side. toReversed
    // makes a new array, so the points given to the first call keep their order.
    m.poligono(tex, p)
    m.poligono(tex, p.toReversed())
  }
  // Mirroring by s turns the winding of the corners round, which doesn't show because cara draws
  // both ways.
  for (const s of [-1, 1]) {
    cara('acero_verde', en(0, -1, 0, 0.01), en(s, -1, 0, 0.01), en(s, 1, 0, 0.01), en(0, 1, 0, 0.01))
    cara('hoja', en(0, -1, GRUESO), en(s, -1, GRUESO), en(s, 1, GRUESO), en(0, 1, GRUESO))
    // The pages' cut, at the side and towards him.
    cara('hoja', en(s, -1, 0), en(s, 1, 0), en(s, 1, GRUESO), en(s, -1, GRUESO))
    cara('hoja', en(0, -1, 0), en(s, -1, 0), en(s, -1, GRUESO), en(0, -1, GRUESO))
  }
}

// The end of the night. Who talked with Odrel comes home with him; who beat him walks alone. At the door it matters
// whether he has the ledger. Then the credits, and the way back to the title.
import { strcode } from '../../../visor/comun/hash'
import { type Actor, POSES } from '../../escenas/actor'
import { escena, filmar, type Pelicula } from '../../escenas/pelicula'
import { VIDEO } from '../../final'
import { op } from '../../guion/libreto'
import type { V3 } from '../../mundo/horno'
import type { Aporte } from '../aporte'

/** The pack's index calls this the end of the game: a load of it leads to the title. */
export const FIN = 'final'

/** Down the road the works lie in the first light. */
const LEJOS = { ojo: [5.4, 3.4, 3.4], mira: [2.4, -0.6, -26] } as const
/**
 * The opening shot moves from `LEJOS` to here. `juntos` and `solo` share it, so the endings begin
 * with the same picture and differ in who walks into it.
 */
const CERCA = { ojo: [4.6, 2.6, 2.6], mira: [0.6, 0, -26] } as const

/** Home: up to the open door, where the jars have come before him. */
function aCasa(p: Pelicula, segundos: number): void {
  p.toma(
    segundos,
    { ojo: [5, 2.2, 1.6], mira: [3.1, 1.5, 16.6], lente: 250 },
    { ojo: [4.2, 1.9, 3.8], mira: [2.8, 1.5, 16.6], lente: 250 },
  )
}
/**
 * From here to `UMBRAL` he walks up to the house in every ending. The walk stops at z = 14.2,
 * short of the front wall at 16.6, and x = 0.95 is near the middle of the doorway, which runs from
 * 0.3 to 1.7.
 */
const PASO: V3 = [0.9, 0.02, 9.4]
const UMBRAL: V3 = [0.95, 0.02, 14.2]

const juntos = escena(150, 'valle', p => {
  const orvek = p.actor('orvek')
  const odrel = p.actor('odrel')
  p.toma(8.5, LEJOS, CERCA)
  p.aclara(1.6)
  p.sopla(0.5)
  orvek.en([0.2, 0.02, -13], 'sur').camina([0.2, 0.02, -4.6])
  // Odrel starts 0.6 behind Orvek and stays so: both cover 8.4, from -13 to -4.6 and from -13.6 to
  // -5.2.
  odrel.en([1.9, 0.02, -13.6], 'sur').camina([1.9, 0.02, -5.2])
  p.dice(odrel, "They'll ask who opened the gate.", 'Van a preguntar quién abrió el portón.', 2)
  p.dice(orvek, 'The water did.', 'El agua.')

  p.toma(
    8.5,
    { ojo: [1.2, 1.5, 0.9], mira: [1.05, 1.35, -2.5], lente: 320 },
    { ojo: [1.15, 1.5, 0.6], mira: [1.05, 1.35, -2.5], lente: 320 },
  )
  orvek.en([0.3, 0.02, -2.4], 'sur').mira([0.6, 1.2, 6])
  odrel.en([1.8, 0.02, -2.7], 'sur').mira(orvek, 1)
  p.dice(
    'mirta',
    'Orvek? I can see the road. There are two of you.',
    '¿Orvek? Veo el camino. Vienen dos.',
    0.4,
  )
  p.dice(orvek, "He's here about a fern.", 'Viene por un helecho.')

  // The one shot here that places nobody anew: both stand where the shot before left them.
  p.toma(
    8,
    { ojo: [0.5, 1.4, -0.4], mira: odrel, lente: 360 },
    { ojo: [0.6, 1.35, -0.7], mira: odrel, lente: 400 },
  )
  odrel.mira(null).mira([-6, 0.4, 3], 2.4)
  p.dice('mirta', 'Number 118. It needs water.', 'El 118. Le falta agua.', 0.5)
  p.dice(odrel, 'I brought some.', 'Traje un poco.')

  aCasa(p, 8)
  orvek.en(PASO, 'sur').camina(UMBRAL)
  odrel.en([-0.4, 0.02, 8.4], 'sur').camina([-0.5, 0.02, 12])
  p.dice('mirta', 'Wipe your boots. Both of you.', 'Límpiense las botas. Los dos.', 3.4)
  p.oscurece(1.2)
})

/** `alPie`: what is said at the door. */
const solo = (numero: number, alPie: (p: Pelicula, orvek: Actor) => void) =>
  escena(numero, 'valle', p => {
    const orvek = p.actor('orvek')
    p.toma(8.5, LEJOS, CERCA)
    p.aclara(1.6)
    p.sopla(0.5)
    orvek.en([0.9, 0.02, -13], 'sur').camina([0.9, 0.02, -4.6])
    p.dice('mirta', 'Orvek? I can see the road. Is that you?', '¿Orvek? Veo el camino. ¿Eres tú?', 2)
    p.dice(orvek, 'Most of me. Not the boots.', 'Casi entero. Las botas, no.')

    p.toma(
      8.5,
      { ojo: [1.7, 1.5, 0.5], mira: orvek, lente: 330 },
      { ojo: [1.6, 1.5, 0.2], mira: orvek, lente: 360 },
    )
    orvek.en([0.9, 0.02, -2.4], 'sur').mira([0.9, 1, -1.9]).mira([1, 1.3, 6], 2.2)
    p.dice('mirta', 'And the other trucks?', '¿Y los otros camiones?', 0.8)
    p.dice(orvek, 'They float.', 'Flotan.')

    p.toma(9, { ojo: [2.6, 1.9, 3.6], mira: [-2, 0, -20] }, { ojo: [3, 2.6, 5], mira: [-2, -0.6, -20] })
    orvek.en([0.9, 0.02, -2.4], 'sur', POSES.dePie).gira('norte', 1).mira([-9, -4, -70], 1.2)
    p.dice(
      'mirta',
      'Come home. The kettle is on, and the shelves are waiting.',
      'Ven a casa. El agua está puesta, y los estantes esperan.',
      1,
    )

    aCasa(p, 10)
    orvek.en(PASO, 'sur').camina(UMBRAL)
    // The endings of `solo` differ only here. The lines join the last shot, after the walk and
    // before the fade; a `toma` inside `alPie` would begin another shot, and the fade would fall
    // on that one.
    alPie(p, orvek)
    p.oscurece(1.2)
  })

const conLibro = solo(151, (p, orvek) => {
  p.dice(orvek, 'Where do they all go?', '¿Dónde van todos?', 2.6)
  p.dice('mirta', 'Give me the ledger. I read, you carry.', 'Dame el libro. Yo leo, tú cargas.')
})
const sinLibro = solo(153, (p, orvek) => {
  p.dice(orvek, 'The ledger stayed with the water.', 'El libro se lo quedó el agua.', 1.8)
  p.dice('mirta', 'Then we sow them all, and see what comes up.', 'Entonces sembramos todo, a ver qué sale.')
})

/** What the credits roll over: eight hundred jars have to be carried in, one by one. */
export const amanecer = escena(152, 'valle', p => {
  const orvek = p.actor('orvek')
  const adentro: V3 = [1, 0.12, 17.6]
  const camion: V3 = [8.2, 0.02, 11]
  // Heights follow the ground: 0.12 on the porch slab and the floor indoors, 0.02 on the road. The
  // slab ends at z = 15.7, so 15.9 is still on it and 15.2 is not.
  const camino: readonly V3[] = [
    [1, 0.12, 15.9],
    [1.1, 0.02, 15.2],
    [4, 0.02, 11.6],
  ]
  // `toReversed` makes a new array, so `camino` keeps its order for the second round.
  const deVuelta = camino.toReversed()
  p.toma(
    38,
    { ojo: [5.4, 2.3, -0.6], mira: [4, 1.3, 15], lente: 250 },
    { ojo: [4.4, 1.9, 2.6], mira: [3.6, 1.4, 15], lente: 250 },
  )
  p.aclara(3)
  orvek.en(adentro, 'norte').espera(1.5)
  for (let i = 0; i < 2; i++)
    orvek
      .camina([...camino, camion])
      .espera(1.6)
      .camina([...deVuelta, adentro])
      .espera(1.6)

  // Takes what the first shot leaves, so that the two together last exactly `VIDEO.segundos`. That
  // must be more than 38: a video of 60 would give this shot 22.
  p.toma(
    VIDEO.segundos - 38,
    { ojo: [6.2, 4.2, 4.6], mira: [8.2, -0.4, -26] },
    { ojo: [5.6, 5, 5], mira: [8.2, 0.6, -26] },
  )
  orvek.sale()
})

export const FINALES = [juntos, conLibro, sinLibro]

export const final: Aporte = {
  nombre: 'final',
  // All four scenes are filmed, whichever ending will play: the choice falls in `guion`, by flags
  // that are known only in the game.
  archivos: p => {
    for (const e of [...FINALES, amanecer]) filmar(p, e)
  },
  guion: l => {
    // Only prepared here. The load sits in a scene of its own, which is handed to the credits
    // below, so that the title comes after them and not at once.
    const alTitulo = l.escena(() =>
      l.orden('load', { str: FIN }, op('m', { id: strcode(FIN) }), op('p', 0, 0, 0)),
    )
    // A function, because the credits may be created only when a film is over; each of the three
    // endings gets it as what to do next.
    const creditos = () => l.crear('ENDINGROLL', VIDEO.nombre, op('w', 0), op('p', alTitulo))
    // Nobody walks about here.
    l.orden('pad', op('r', 1))
    // Having talked with Odrel outweighs the ledger: with that flag set scene 150 plays, whether
    // the book was taken or not. Without it, a taken ledger gives 151 and a lost one 153.
    l.si(
      l.bandera('cima.odrel.odrelHablado'),
      () => l.filme(juntos.numero, creditos),
      () =>
        l.si(
          l.bandera('torre.libro.tomado'),
          () => l.filme(conLibro.numero, creditos),
          () => l.filme(sinLibro.numero, creditos),
        ),
    )
  },
}

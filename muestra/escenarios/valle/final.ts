// The end of the night. Who talked with Odrel comes home with him; who beat him walks alone. Then the credits, and
// the way back to the title.
import { strcode } from '../../../visor/comun/hash'
import { POSES } from '../../escenas/actor'
import { escena, filmar } from '../../escenas/pelicula'
import { VIDEO } from '../../final'
import { op } from '../../guion/libreto'
import type { Aporte } from '../aporte'

/** The pack's index calls this the end of the game: a load of it leads to the title. */
export const FIN = 'final'

/** Down the road the works lie in the first light. */
const LEJOS = { ojo: [5.4, 3.4, 3.4], mira: [2.4, -0.6, -26] } as const
const CERCA = { ojo: [4.6, 2.6, 2.6], mira: [0.6, 0, -26] } as const

const juntos = escena(150, 'valle', p => {
  const orvek = p.actor('orvek')
  const odrel = p.actor('odrel')
  p.toma(8.5, LEJOS, CERCA)
  p.aclara(1.6)
  p.suena('viento', 0, 0.5)
  orvek.en([0.2, 0.02, -13], 'sur').camina([0.2, 0.02, -4.6])
  odrel.en([1.9, 0.02, -13.6], 'sur').camina([1.9, 0.02, -5.2])
  p.dice(odrel, 'They will ask who opened the gate.', 'Van a preguntar quién abrió el portón.', 2)
  p.dice(orvek, 'The water did.', 'El agua.')

  p.toma(
    8.5,
    { ojo: [1.3, 1.5, 0.6], mira: orvek, lente: 330 },
    { ojo: [1.2, 1.5, 0.3], mira: orvek, lente: 350 },
  )
  orvek.en([0.3, 0.02, -2.4], 'sur').mira([0.6, 1.2, 6])
  odrel.en([1.8, 0.02, -2.7], 'sur').mira(orvek, 1)
  p.dice('mirta', 'Orvek? I can see the road. There are two of you.', '¿Orvek? Veo el camino. Son dos.', 0.4)
  p.dice(orvek, 'He has come about a fern.', 'Viene por un helecho.')

  p.toma(
    8,
    { ojo: [0.5, 1.4, -0.4], mira: odrel, lente: 360 },
    { ojo: [0.6, 1.35, -0.7], mira: odrel, lente: 400 },
  )
  odrel.mira(null).mira([-6, 0.4, 3], 2.4)
  p.dice('mirta', 'Number 118. It needs water.', 'El 118. Le falta agua.', 0.5)
  p.dice(odrel, 'I brought some.', 'Traje un poco.')
  p.oscurece(1)
})

const solo = escena(151, 'valle', p => {
  const orvek = p.actor('orvek')
  p.toma(8.5, LEJOS, CERCA)
  p.aclara(1.6)
  p.suena('viento', 0, 0.5)
  orvek.en([0.9, 0.02, -13], 'sur').camina([0.9, 0.02, -4.6])
  p.dice('mirta', 'Orvek? I can see the road. Is that you?', '¿Orvek? Veo el camino. ¿Eres tú?', 2)
  p.dice(orvek, 'What is left of my boots.', 'Lo que queda de mis botas.')

  p.toma(
    8.5,
    { ojo: [1.7, 1.5, 0.5], mira: orvek, lente: 330 },
    { ojo: [1.6, 1.5, 0.2], mira: orvek, lente: 360 },
  )
  orvek.en([0.9, 0.02, -2.4], 'sur').mira([0.9, 1, -1.9]).mira([1, 1.3, 6], 2.2)
  p.dice('mirta', 'And the trucks?', '¿Y los camiones?', 0.8)
  p.dice(orvek, 'They float.', 'Flotan.')

  p.toma(9, { ojo: [2.6, 1.9, 3.6], mira: [-2, 0, -20] }, { ojo: [3, 2.6, 5], mira: [-2, -0.6, -20] })
  orvek.en([0.9, 0.02, -2.4], 'sur', POSES.dePie).gira('norte', 1).mira([-9, -4, -70], 1.2)
  p.dice(
    'mirta',
    'Come home. The kettle is on, and the shelves are waiting.',
    'Ven a casa. Hay agua puesta, y los estantes esperan.',
    1,
  )
  p.oscurece(1)
})

/** What the credits roll over: the sun comes up, and somebody walks home. */
export const amanecer = escena(152, 'valle', p => {
  const orvek = p.actor('orvek')
  p.toma(
    VIDEO.segundos,
    { ojo: [6.2, 4.2, 4.6], mira: [8.2, -0.4, -26] },
    { ojo: [5.2, 5.4, 5.2], mira: [8.2, 1.2, -26] },
  )
  p.aclara(3)
  // One last look back.
  orvek
    .en([2.4, -2.2, -30], 'norte')
    .espera(15)
    .gira('sur', 1.4)
    .camina([
      [2.6, -1.56, -26],
      [1.1, 0.04, -14],
      [0.9, 0.02, 14],
    ])
})

export const FINALES = [juntos, solo]

export const final: Aporte = {
  nombre: 'final',
  archivos: p => {
    for (const e of [...FINALES, amanecer]) filmar(p, e)
  },
  guion: l => {
    const alTitulo = l.escena(() =>
      l.orden('load', { str: FIN }, op('m', { id: strcode(FIN) }), op('p', 0, 0, 0)),
    )
    const creditos = () => l.crear('ENDINGROLL', VIDEO.nombre, op('w', 0), op('p', alTitulo))
    // Nobody walks about here.
    l.orden('pad', op('r', 1))
    l.si(
      l.bandera('cima.odrel.odrelHablado'),
      () => l.filme(juntos.numero, creditos),
      () => l.filme(solo.numero, creditos),
    )
  },
}

// Before the road, and after it.
import { escena } from '../../escenas/pelicula'

/**
 * `caravana.ts` plays it by its number on the first visit only, and starts the chase from the
 * film's callback.
 */
export const salida = escena(145, 'camino', p => {
  const orvek = p.actor('orvek')
  p.toma(6.5, { ojo: [-6.4, 2.2, -6.6], mira: [0, 0.6, 0] }, { ojo: [-5.2, 1.9, -6.8], mira: [0, 0.9, 0] })
  p.aclara(1)
  p.sopla(0.5)
  // Facing south from z 0.9, he looks at the racks, which begin at z 2.
  orvek.en([0, 0, 0.9], 'sur').mira([0, 1.2, 2])
  p.dice(
    orvek,
    'I came for one book. Now I have eight hundred jars.',
    'Vine por un libro. Me llevo ochocientos frascos.',
    1.4,
  )

  p.toma(
    5.5,
    { ojo: [0.9, 1.5, -1], mira: orvek, lente: 340 },
    { ojo: [0.8, 1.5, -0.8], mira: orvek, lente: 370 },
  )
  // He turns north because the camera now stands on that side of him, at z -1 against his 0.9; his
  // eyes go far down the road, to z -40.
  orvek.en([0, 0, 0.9], 'norte').mira([0, 2, -40], 0.4)
  p.dice(orvek, 'The road is straight. I tied the wheel.', 'El camino es recto. Até el volante.', 0.5)

  p.toma(6, { ojo: [0.5, 1.8, 1.2], mira: [0, 0.2, -3.4] }, { ojo: [0.3, 1.9, 0.6], mira: [0, 0.6, -9] })
  orvek.en([-0.5, 0, -1.1], 'norte').mira([0, 0.3, -3.1])
  p.dice(
    orvek,
    'And sacks of their salt. They can have those back.',
    'Y bolsas de su sal. Esas se las devuelvo.',
    0.6,
  )
  p.oscurece(0.4)
})

/**
 * When it ends, `caravana.ts` moves on to the valley, so nothing here returns to the chase.
 */
export const final = escena(146, 'camino', p => {
  const orvek = p.actor('orvek')
  p.toma(8, { ojo: [4.8, 1.7, -5], mira: [0, 0.7, 0] }, { ojo: [5.6, 2, -5.4], mira: [0, 0.7, 0] })
  p.aclara(1)
  p.sopla(0.5)
  orvek.en([0.2, 0, 0.8], 'sur').mira([0, 1.2, 2])
  p.dice(orvek, 'Empty. Odrel never paid for a full tank.', 'Vacío. Odrel nunca pagó un tanque lleno.', 1.4)

  p.toma(
    9.5,
    { ojo: [0.9, 1.5, -1], mira: orvek, lente: 340 },
    { ojo: [0.8, 1.5, -0.8], mira: orvek, lente: 370 },
  )
  orvek.en([0.2, 0, 0.8], 'norte').mira([1, 1.1, 2], 1)
  // She is given by name, not as an actor: only her voice is needed, and nobody has to be placed
  // on the truck.
  p.dice(
    'mirta',
    'Leave the jars there. Sabel is coming with the tractor.',
    'Deja ahí los frascos. Sabel va con el tractor.',
    0.5,
  )
  p.dice(orvek, "Then I'll walk. Nice morning for it.", 'Entonces camino. Está linda la mañana.')
  p.oscurece(1)
})

/**
 * `caravana.ts` names the two scenes itself when it films them, so another one has to be added
 * there as well.
 */
export const ESCENAS = [salida, final]

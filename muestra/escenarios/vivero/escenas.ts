// The first look at the glasshouse.

import { estreno } from '../../escenas/estreno'
import { escena } from '../../escenas/pelicula'

const llegada = escena(120, 'vivero', p => {
  // Shared by the first two shots; the other guard joins only in the second.
  const ronda = p.actor('guardia')
  p.toma(6.5, { ojo: [-2.6, 3.4, 10], mira: [3, 0.9, -3] }, { ojo: [-1.2, 2.2, 8.4], mira: [3.6, 1.1, 3] })
  p.aclara(0.8)
  p.musica('vivero')
  ronda.en([9.6, 0, 4.2], 'oeste').camina([5, 0, 4.2])

  // Two in the lane between the beds.
  const guarda = p.actor('guardia')
  // The eye slides 0.6 sideways while the aim stays put.
  p.toma(
    9.5,
    { ojo: [-0.3, 1.5, 4.1], mira: [3.6, 1.3, 4.15], lente: 380 },
    { ojo: [0.3, 1.5, 4.1], mira: [3.6, 1.3, 4.15], lente: 380 },
  )
  guarda.en([3, 0, 4.6], 3500).mira([2.6, 0.9, 6]).mira([2.6, 1.6, 3.6], 3.6).mira([2.6, 0.9, 6], 7)
  ronda.en([4, 0, 3.7], 3200).mira([2.4, 1.5, 4.6])
  p.dice(ronda, "You're to guard them, not to talk to them.", 'Tienes que vigilarlas, no hablarles.', 0.8)
  p.dice(guarda, 'They grow better.', 'Crecen mejor.')

  const orvek = p.actor('orvek')
  // The aim is the actor himself and not a point, which is why he is created before the shot.
  p.toma(
    6.5,
    { ojo: [0.7, 1.5, 14.6], mira: orvek, lente: 320 },
    { ojo: [0.5, 1.5, 14.6], mira: orvek, lente: 320 },
  )
  // This side of the door: it may be shut.
  orvek.en([0, 0, 18.6], 'norte').camina([0, 0, 16.8]).mira([-1.8, 1, 11.6], 2)
  // Answers the guard's line from the shot before.
  p.dice(orvek, 'They do.', 'Es cierto.', 2.8)
  p.oscurece(0.6)
})

/**
 * A new scene must be added to this list to reach estreno.
 */
export const ESCENAS = [llegada]
export const escenas = estreno(...ESCENAS)

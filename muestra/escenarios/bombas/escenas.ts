// The first look at the pump house.

import { estreno } from '../../escenas/estreno'
import { escena } from '../../escenas/pelicula'

const llegada = escena(110, 'bombas', p => {
  const uno = p.actor('guardia')
  const otro = p.actor('guardia')
  p.toma(
    6,
    { ojo: [5.4, 3.7, 6.3], mira: [-3.4, -1.6, -3.4] },
    { ojo: [4.6, 3.5, 5.8], mira: [0.4, 0.9, -7] },
  )
  p.aclara(0.8)
  p.musica('bombas')
  uno.en([-3.6, 0, -5.8], 'este').camina([-0.7, 0, -5.8])
  otro.en([1, 0, -5.6], 'sur').mira(uno, 2)

  // Two at the railing.
  p.toma(
    8.5,
    { ojo: [0.9, 1.5, -1.9], mira: [0.1, 1.46, -5.8], lente: 400 },
    { ojo: [0.5, 1.5, -2.3], mira: [0.1, 1.46, -5.8], lente: 400 },
  )
  uno.en([-0.7, 0, -5.8], 420).mira([1.6, 1.5, -3.8])
  otro.en([1, 0, -5.7], 3800).mira([0.6, -2, 0]).mira([-1.2, 1.6, -3.8], 2.6)
  p.dice(uno, 'Can we stop the loud one?', '¿Y si paramos la ruidosa?', 0.6)
  p.dice(otro, 'If the pumps stop, this door opens.', 'Si paran las bombas, se abre esta puerta.')
  p.dice(uno, 'Then I never asked.', 'Entonces no dije nada.')

  // The way on. He is only heard: he may have come through the gate, or through the drain.
  p.toma(
    5.5,
    { ojo: [2.6, 2.2, 3.6], mira: [0, 0.9, -7], lente: 360 },
    { ojo: [1.4, 2, 1.8], mira: [0, 1, -7], lente: 380 },
  )
  uno.en([-2.4, 0, -5.8], 'oeste').camina([-6.4, 0, -5.8])
  otro.en([2.4, 0, -5.7], 'este').camina([6.2, 0, -5.7])
  p.dice('orvek', 'I heard you.', 'Yo te oí.', 1.4)
  p.oscurece(0.6)
})

export const ESCENAS = [llegada]
export const escenas = estreno(...ESCENAS)

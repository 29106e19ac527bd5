// Odrel is heard before he is seen.

import { estreno } from '../../escenas/estreno'
import { escena } from '../../escenas/pelicula'

/**
 * The stage's opening scene. Orvek alone is made an actor here; Odrel speaks under his bare name,
 * so nothing has to place him.
 */
const llegada = escena(140, 'cima', p => {
  const orvek = p.actor('orvek')
  p.toma(7, { ojo: [0, 5.6, -6], mira: [0, 0.6, 5] }, { ojo: [0, 4.6, -5], mira: [0, 0.9, 7] })
  p.aclara(1)
  p.musica('torre')
  orvek.en([0, 0, 10.4], 'norte').camina([0, 0, 8.6])
  p.dice(
    'odrel',
    'Eleven years, and still you never knock.',
    'Once años, y sigues entrando sin golpear.',
    1.6,
  )

  p.toma(
    6,
    { ojo: [0.9, 1.35, 5.4], mira: orvek, lente: 420 },
    { ojo: [0.7, 1.4, 6.2], mira: orvek, lente: 440 },
  )
  // His walk ended at z 8.6 in the first shot, so he is put there again, or he would jump at the
  // cut. He looks 3.8 m up: 1.6 m above the gallery floor at 2.2.
  orvek.en([0, 0, 8.6], 'norte').mira([0, 3.8, -8.2])
  p.dice(orvek, 'It was my door. I hung it.', 'Era mi puerta. La puse yo.', 0.8)

  p.toma(
    7,
    { ojo: [0.6, 1.76, 10.4], mira: [0, 3, -8.2], lente: 360 },
    { ojo: [0.55, 1.76, 10.1], mira: [0, 3.2, -8.2], lente: 400 },
  )
  p.dice('odrel', 'Then you know it shuts by itself.', 'Entonces sabes que se cierra sola.', 1)
  p.oscurece(0.6)
})

export const ESCENAS = [llegada]
export const escenas = estreno(...ESCENAS)

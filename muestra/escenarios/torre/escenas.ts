// The first look at the tower.

import { estreno } from '../../escenas/estreno'
import { escena } from '../../escenas/pelicula'
import { no } from '../../guion/libreto'
import type { Aporte } from '../aporte'

const llegada = escena(130, 'torre', p => {
  const guardia = p.actor('guardia')
  p.toma(6, { ojo: [5.4, 1.5, 6.8], mira: [-2, 0.8, 3] }, { ojo: [5.2, 1.9, 6.6], mira: [-1.5, 5, -2] })
  p.aclara(0.8)
  p.musica('torre')
  guardia.en([-4.6, 0, 4.5], 'este').camina([0.4, 0, 4.5])

  p.toma(
    7,
    { ojo: [3.6, 1.5, 3.5], mira: guardia, lente: 380 },
    { ojo: [3.1, 1.5, 3.8], mira: guardia, lente: 420 },
  )
  guardia.en([0.4, 0, 4.5], 'este').mira([3.6, 4.6, 6.4], 1)
  p.dice('odrel', 'Who is on my stairs?', '¿Quién anda en mi escalera?', 0.8)
  p.dice(guardia, 'Nobody, sir.', 'Nadie, señor.')

  const orvek = p.actor('orvek')
  p.toma(
    6.5,
    { ojo: [0.7, 1.5, 9], mira: orvek, lente: 320 },
    { ojo: [0.5, 1.5, 9], mira: orvek, lente: 320 },
  )
  // This side of the door: it may be shut.
  orvek.en([0, 0, 13.2], 'norte').camina([0, 0, 11.2]).mira([0, 6, 0], 2)
  p.dice(orvek, "That's me.", 'Ese soy yo.', 2.6)
  p.oscurece(0.6)
})

export const ESCENAS = [llegada]
export const escenas: Aporte = {
  ...estreno(...ESCENAS),
  // Whoever comes down from Odrel without having come up past here doesn't arrive.
  guion: l => l.si(no(l.bandera('cima.odrel.odrelVencido')), () => l.estreno(ESCENAS.map(e => e.numero))),
}

// Two floors up, on a desk among eight hundred jars: the ledger for which he has come.
import { POSES } from '../../escenas/actor'
import { escena, filmar } from '../../escenas/pelicula'
import { no } from '../../guion/libreto'
import type { Pose } from '../../personajes/postura'
import type { Aporte } from '../aporte'
import { LUGARES, TORRE, ARCHIVO as Y } from './nombres'

/**
 * Lays the ledger on the archive's desk as an object and runs what follows when it is taken. A
 * press in the zone before the desk sets and saves a flag, then plays the reading scene; when that
 * is over the object goes and the door to the top opens. The flag outlasts the object: a script
 * that starts with it set removes the ledger at once.
 */
const LIBRO = 'TORRE_LIBRO'

/** Both hands on an open book before him, a metre above the floor. */
export const LEE: Pose = {
  ...POSES.dePie,
  alto: 0.95,
  torso: [9, 0, 0],
  cuello: [4, 0, 0],
  cabeza: [2, 0, 0],
  brazoD: { mano: [-0.17, 1.08, 0.5], en: 'suelo', codo: [-1, -0.4, -0.2], dedos: [0.25, -0.1, 1] },
  brazoI: { mano: [0.17, 1.08, 0.5], en: 'suelo', codo: [1, -0.4, -0.2], dedos: [-0.25, -0.1, 1] },
}

export const lectura = escena(131, 'torre', p => {
  const [x, alto, z] = LUGARES.libro
  const orvek = p.actor('orvek')
  p.toma(
    6,
    { ojo: [-0.4, alto + 1.3, -2.6], mira: [x, alto + 0.2, z] },
    { ojo: [-1.1, alto + 1, -3.6], mira: [x, alto + 0.3, z] },
  )
  p.musica('torre', 0.8)
  orvek
    .en([x, Y, z + 1.6], 'norte')
    .camina([x, Y, z + 0.62])
    .mira([x, alto, z], 0.4)
  p.suena('libro', 3.4, 0.8)
  // `LEE` holds the hands 1.08 above the floor. The ledger lies at 13.02 - 12 = 1.02, so they come
  // to rest just over it, and the next shot begins in the same pose.
  orvek.espera(0.4).pose(LEE, 0.9)

  // Across the desk, in the light of its lamp.
  p.toma(
    9,
    { ojo: [x + 0.62, alto + 0.2, z - 0.95], mira: orvek, lente: 300 },
    { ojo: [x + 0.5, alto + 0.22, z - 0.9], mira: orvek, lente: 320 },
  )
  orvek.en([x, Y, z + 0.62], 'norte', LEE).mira([x + 0.1, alto + 0.3, z - 0.5])
  p.dice(orvek, '412 flowers in a drought.', 'El 412 florece en plena sequía.', 1)
  p.dice(orvek, '421 kills goats.', 'El 421 mata cabras.')

  p.toma(
    7.5,
    { ojo: [-5.7, Y + 1.5, 0.8], mira: [-7.2, Y + 3, -5.6], lente: 300 },
    { ojo: [-6, Y + 1.7, 0.2], mira: [-7.2, Y + 3.2, -5.6], lente: 320 },
  )
  orvek.en([x, Y, z + 0.62], 'norte', POSES.dePie).mira([-7.3, Y + 3.6, -5.6], 1.2)
  p.dice('odrel', "Bring it up, Orvek. I've marked a page.", 'Súbelo, Orvek. Te marqué una página.', 0.6)
})

export const libro: Aporte = {
  nombre: 'libro',
  mundo: e => {
    const [x, y, z] = LUGARES.libro
    const modelo = e.movil('LIBRO', LUGARES.libro, m =>
      m.caja('acero_verde', x - 0.15, x + 0.15, y, y + 0.07, z - 0.11, z + 0.11),
    )
    e.actor('PUT_OBJECT', LIBRO, LUGARES.libro, { modelo })
  },
  archivos: p => filmar(p, lectura),
  guion: l => {
    const tomado = l.bandera('tomado')
    l.si(tomado, () => l.mensaje(LIBRO, 'KILL'))
    l.alPulsar(TORRE.zonas.libro, () =>
      l.si(no(tomado), () => {
        // Set before the film starts, so that a second press while it runs finds the flag and does
        // nothing.
        l.poner(tomado, 1)
        l.orden('varsave', tomado)
        l.si(
          l.bandera('cima.odrel.odrelVencido'),
          // With the water on the stairs he reads it at home.
          () => l.mensaje(LIBRO, 'KILL'),
          () =>
            l.filme(lectura.numero, () => {
              // Both wait for the end of the film: the book has to lie on the desk while he reads.
              l.mensaje(LIBRO, 'KILL')
              l.abrir(TORRE.puertas.cima)
            }),
        )
      }),
    )
  },
}

// How the night begins: the works behind their wire, two soldiers who talk, and somebody who used to work here.
// Then the first look at the two ways in.
import { POSES } from '../../escenas/actor'
import { estreno } from '../../escenas/estreno'
import { escena } from '../../escenas/pelicula'

/**
 * Four shots of 9, 10, 10 and 7 make 36 in all. Times given to looks count within their own shot,
 * so keep them below its length.
 */
const apertura = escena(100, 'salina', p => {
  // Over the wire.
  p.toma(9, { ojo: [-7.5, 3, 31.4], mira: [1.5, 2.4, -18] }, { ojo: [-4.5, 4.7, 29.4], mira: [3, 1.6, -18] })
  p.aclara(2.5)
  p.musica('salina')
  p.suena('viento')
  p.rotula('SALITRE', 'SALITRE', 3.2, { zoom: 3, y: 43, d: 5 })

  // Before the lit gate.
  const alto = p.actor('guardia')
  const bajo = p.actor('guardia')
  p.toma(
    10,
    { ojo: [5.6, 1.5, -12.9], mira: [6.2, 1.3, -17], lente: 440 },
    { ojo: [5.9, 1.5, -13.3], mira: [6.25, 1.3, -17], lente: 440 },
  )
  alto.en([5.6, 0, -17], 560).mira([7.5, 1.5, -15.2])
  // He looks away, at 3 towards the other soldier's side, and at 6.6 away again, both inside the
  // shot's 10.
  bajo.en([6.95, 0, -17.1], 3700).mira([8.3, 1.2, -10]).mira([5.1, 1.6, -15.2], 3).mira([7.9, 1.2, -10], 6.6)
  p.dice(
    alto,
    'Eight hundred jars of seeds. Who steals seeds?',
    'Ochocientos frascos de semillas. ¿Quién roba semillas?',
    0.8,
  )
  p.dice(bajo, 'We do.', 'Nosotros.', 0.8)

  // Far from the lamps somebody has come over the wall.
  const orvek = p.actor('orvek')
  // Both ends aim at the actor instead of a fixed point, so his walk can change without new camera
  // targets.
  p.toma(
    10,
    { ojo: [-2.8, 2.1, 19.4], mira: orvek, lente: 480 },
    { ojo: [-2.7, 2, 20.4], mira: orvek, lente: 480 },
  )
  // Height 1 is the top of the bank, and x -3.1 lies in the parapet's gap from -3.6 to -0.4, so
  // nothing stands before him to the north.
  orvek
    .en([1.4, 1, 25.1], 'oeste', POSES.agachado)
    .camina([-3.1, 1, 23.9], 'agachado')
    .gira('norte', 0.5)
    .mira([2, 1.4, -12], 2.4)
  p.dice(orvek, 'Eleven years I kept these pumps alive.', 'Once años cuidé estas bombas.', 2.6)
  p.dice(orvek, 'They changed the locks.', 'Cambiaron las cerraduras.')

  // What he sees.
  p.toma(7, { ojo: [-2.6, 2.6, 26.2], mira: [0.4, 1.9, 4] }, { ojo: [-2.7, 2.55, 25.9], mira: [0.2, 1.9, 4] })
  // Set down where the last shot's walk ended; move both together. He looks to the gate first,
  // then into the canal.
  orvek.en([-3.1, 1, 23.9], 'norte', POSES.agachado).mira([3.5, 1.5, -18]).mira([-26, 0, -10], 2.4)
  p.dice(orvek, 'Not the drains.', 'Los desagües, no.', 1.2)
  p.oscurece(0.8)
})

const llegada = escena(101, 'salina', p => {
  const ronda = p.actor('guardia')
  p.toma(6, { ojo: [-19, 4.6, 21], mira: [-26.5, 0.6, 0] }, { ojo: [-20.5, 4.2, 15], mira: [-27, 0.8, -14] })
  p.aclara(0.6)
  p.musica('salina', 0.8)
  // This stretch lies on the canal guard's real beat, x -23 from z 9.4 to -7.6.
  ronda.en([-23, 0, 8], 'norte').camina([-23, 0, -2])
  // Named by string with no actor made: he speaks but stands in neither shot.
  p.dice('orvek', 'The canal: dark and cold.', 'El canal: oscuro y frío.', 1)

  const porton = p.actor('guardia')
  p.toma(7, { ojo: [0.9, 5.9, 7.2], mira: [3.5, 1.4, -18] }, { ojo: [2.6, 4.2, -1], mira: [3.5, 1.2, -18] })
  // Same ends as the gate guard's round in guardias.ts.
  porton.en([7.4, 0, -15.4], 'oeste').camina([-0.4, 0, -15.4])
  p.dice(
    'orvek',
    'Or the gate: bright, warm, and full of soldiers.',
    'O el portón: luz, calor y soldados.',
    0.6,
  )
  p.oscurece(0.7)
})

export const ESCENAS = [apertura, llegada]
export const escenas = estreno(...ESCENAS)

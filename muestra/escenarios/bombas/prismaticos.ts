// In the doorway Sabel has him look first: he puts the binoculars on, finds the red door across the pit, and puts them
// away again. From there he is seen by nobody.
import { IT, PAD } from '../../../visor/comun/equipo'
import { strcode } from '../../../visor/comun/hash'
import { PALABRA } from '../../../visor/comun/palabras'
import { LV } from '../../../visor/partida/constantes'
import { no, op, y } from '../../guion/libreto'
import { escribirPad, type PasoPad } from '../../guion/pad'
import { ALTO_CONTROL, RUMBO } from '../../mundo/escenario'
import { palabraL } from '../../partida/recuerdos'
import { lleva } from '../../radio/charla'
import { orvek, sabel } from '../../radio/gente'
import { escribirSuelta } from '../../radio/suelta'
import type { Aporte } from '../aporte'

const NOMBRE = 'BOM_MIRA'
const VOZ = 5890
/** His feet, m: through the open door he sees the whole gallery. */
const MARCA = [0, 0, 8.5] as const
/** He stands and breathes. */
const QUIETO = 0
/** Until he is there, and what he carries has heard of a change, s. */
const MANO = 0.8

/** A press lasts half a second, so that a slow machine doesn't miss it. All the while he looks through his own eyes. */
const PASOS: readonly PasoPad[] = [
  [PAD.TRI | PAD.L1, 16],
  [PAD.TRI, 20],
  [PAD.TRI | PAD.CIR, 52],
  [PAD.TRI, 96],
  [PAD.TRI | PAD.CRU, 44],
  [PAD.TRI, 8],
  [PAD.TRI | PAD.L1, 16],
  [PAD.TRI, 4],
  [PAD.START, 1],
]

export const prismaticos: Aporte = {
  nombre: 'prismaticos',
  archivos: p => {
    escribirPad(p, 'bombas', NOMBRE, PASOS)
    escribirSuelta(p, VOZ, [
      sabel('Stop. Binoculars first, then boots.', 'Primero prismáticos, después botas.'),
      sabel("See the red door? You're going through it.", '¿Ves la puerta roja? Vas a salir por ahí.'),
      orvek("It's shut.", 'Está cerrada.'),
    ])
  },
  guion: l => {
    const acosado = l.bandera('radio.acosado')
    const enMano = palabraL(LV.Item)
    // Nobody rings while she speaks. Who had no patience has them before his eyes still.
    const fin = l.escena(() => {
      l.poner(acosado, 0)
      l.poner(enMano, IT.NINGUNO)
    })
    const [x, y0, z] = MARCA.map(v => v * 1000)
    const guiar = (que: number, ...valores: number[]) =>
      l.orden('mesg', { id: PALABRA.ORVEK }, { id: que }, ...valores)
    const zona = l.lugar('BOM_UMBRAL', -1.6, 1.6, -0.5, 2, 7.6, 9.6)
    l.alEntrar(zona, () =>
      l.si(y(lleva(IT.SCOPE), no(acosado)), () =>
        l.unaVez('visto', () => {
          l.poner(acosado, 1)
          l.orden('pad', op('r', 1))
          guiar(PALABRA.RUN_MOVE, x, y0, z)
          // The quick button brings back what he had in hand last.
          l.poner(enMano, IT.SCOPE)
          l.esperar(MANO, () => {
            l.poner(enMano, IT.NINGUNO)
            // He may have come from any side, and stops a step before the mark: only so he looks at the door.
            guiar(PALABRA.PUNTO_CONTROL, x, y0 + ALTO_CONTROL * 1000, z)
            guiar(PALABRA.MOTION, QUIETO, RUMBO.norte, 0, 0, 0)
            l.esperar(MANO, () => {
              l.orden('sound', op('v', VOZ))
              l.crear('PADDEMO', NOMBRE, op('d', { id: strcode(NOMBRE) }), op('c'), op('f', fin))
            })
          })
        }),
      ),
    )
  },
}

// The chase as the story sees it: how it begins, what the player throws, and where the road ends.
import { strcode } from '../../../visor/comun/hash'
import { MENSAJE_CARAVANA, SUCESO } from '../../../visor/jefes/caravana/mensajes'
import { filmar } from '../../escenas/pelicula'
import { igual, no, procDe } from '../../guion/libreto'
import { SONIDO_CIMA as S, SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { final, salida } from './escenas'
import { CAMINO } from './nombres'

/** Seconds; the chase itself needs no less. */
const REPONE = 1.5

export const caravana: Aporte = {
  nombre: 'caravana',
  mundo: e => {
    e.actor('CARAVANA', CAMINO.caravana, [0, 0, -10], {
      opts: {
        s: [
          SONIDO.maquina,
          SONIDO.pitido,
          SONIDO.bocina,
          SONIDO.rifle,
          SONIDO.barrido,
          SONIDO.golpeSordo,
          S.raspa,
          S.llavazo,
          S.torrente,
        ],
        e: [{ proc: procDe(CAMINO.caravana) }],
      },
    })
  },
  archivos: p => {
    for (const e of [salida, final]) filmar(p, e)
  },
  guion: l => {
    const decirle = (que: keyof typeof MENSAJE_CARAVANA, ...v: number[]) =>
      l.orden('mesg', { id: strcode(CAMINO.caravana) }, { id: MENSAJE_CARAVANA[que] }, ...v)
    CAMINO.montones.forEach((zona, i) => {
      const vacio = l.bandera(`vacio${i}`)
      l.poner(vacio, 0)
      // Until the next sack lies ready no label stands before the one that flies.
      l.alPulsar(zona, () =>
        l.si(no(vacio), () => {
          l.poner(vacio, 1)
          decirle('echa', i)
          l.esperar(REPONE, () => l.poner(vacio, 0))
        }),
      )
    })

    // Nobody is there to hear it before the stage has been built. The first time he may look about, and hear who calls.
    const arrancar = (segundos: number) => () => l.esperar(segundos, () => decirle('empieza'))
    const visto = l.bandera('visto')
    l.si(
      no(visto),
      () => {
        l.poner(visto, 1)
        l.orden('varsave', visto)
        l.filme(salida.numero, arrancar(3))
      },
      arrancar(1),
    )

    l.alLlamar(CAMINO.caravana, () => {
      l.si(igual({ arg: 1 }, SUCESO.choque), () => l.temblor(0.5))
      l.si(igual({ arg: 1 }, SUCESO.fin), () => l.filme(final.numero, () => l.ir('valle', LLEGADAS.valle)))
    })
  },
}

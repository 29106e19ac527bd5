// Things for whoever stops and looks: a place to stand, something to see from there through his own eyes, what Orvek
// says to it, and what he then finds at his feet.
import { strcode } from '../../visor/comun/hash'
import { PALABRA } from '../../visor/comun/palabras'
import type { Cosa } from '../armas/cosas'
import type { Aporte, Texto } from '../escenarios/aporte'
import { type Libreto, no, op, procDe, y } from '../guion/libreto'
import { SONIDO } from '../sonido/nombres'
import { type Bloque, mm } from './bloques'
import { cosa } from './cosas'
import { escribirDicho } from './dichos'
import type { Escenario } from './escenario'
import type { V3 } from './horno'

export interface Vista {
  /** At most 12 letters: also the zone's name. */
  nombre: string
  /** Where he has to stand. */
  desde: Bloque
  /** What there is to see, and half the size of the picture's middle in which it has to be, of 160 × 120. */
  que: V3
  ventana?: readonly [number, number]
  /** Number of the voice, and its text. */
  voz: number
  dice: Texto
  /** What he finds, and where. */
  halla: { cosa: Cosa; en: V3 }
}

/** Ticks in which the view turns there. */
const GIRO = 24
/** Seconds that he keeps looking. */
const MIRA = 3.5

export function mirador(v: Vista, dibujar: (e: Escenario) => void = () => {}): Aporte {
  const hallazgo = `${v.nombre}_H`
  return {
    nombre: 'mirador',
    mundo(e) {
      dibujar(e)
      e.trampa(v.nombre, ...v.desde)
      const [x, y, z] = v.que
      e.actor('FINDTRAP', v.nombre, v.halla.en, {
        opts: {
          p: [x, y, z].map(mm),
          s: [...(v.ventana ?? [28, 28])],
          w: [GIRO],
          e: [{ proc: procDe(v.nombre) }],
        },
      })
      cosa(e, v.halla.cosa, v.halla.en)
      // It lies there only for who has looked.
      const suya = e.actores.at(-1)
      if (suya) Object.assign(suya, { nombre: strcode(hallazgo), evento: true })
    },
    guion(l) {
      contar(l, v, hallazgo)
    },
    archivos: p => escribirDicho(p, v.voz, [{ quien: 'orvek', t: v.dice }]),
  }
}

function contar(l: Libreto, v: Vista, hallazgo: string): void {
  const visto = l.bandera('visto')
  const decirle = (que: number) => l.orden('mesg', { id: strcode(v.nombre) }, { id: que })
  l.esconder(hallazgo, visto, l.bandera('recogido'))
  const aqui = l.bandera('aqui')
  const esperarlo = () => l.mensaje(v.nombre, 'ENTRAR')
  l.poner(aqui, 0)
  l.alEntrar(v.nombre, () => {
    l.poner(aqui, 1)
    l.si(y(no(visto), no(l.bandera('radio.acosado'))), esperarlo)
  })
  l.alSalir(v.nombre, () => {
    l.poner(aqui, 0)
    l.mensaje(v.nombre, 'SALIR')
  })
  // Whoever is hunted needs his eyes himself, also when they are the story's already.
  l.alAlertar({
    alerta: () => l.si(aqui, () => decirle(PALABRA.VUELVE)),
    calma: () =>
      l.si(y(aqui, no(visto)), () => {
        l.mensaje(v.nombre, 'SALIR')
        l.esperar(0.1, () => l.si(aqui, esperarlo))
      }),
  })
  l.alLlamar(v.nombre, () => {
    l.poner(visto, 1)
    l.orden('varsave', visto)
    l.orden('sound', op('v', v.voz))
    l.esperar(MIRA, () => {
      decirle(PALABRA.VUELVE)
      l.aparece(hallazgo)
      l.sonar(SONIDO.hallazgo)
    })
  })
}

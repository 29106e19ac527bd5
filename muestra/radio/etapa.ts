// The radio of one stage: who answers there, and who calls by himself.

import type { Aporte } from '../escenarios/aporte'
import { lugarDeBandera, variableDe } from '../guion/banderas'
import { type Libreto, no, op, y } from '../guion/libreto'
import { type AREAS, numeroArea } from '../textos'
import { type Charla, escribirLlamada } from './charla'
import { FRECUENCIA } from './gente'

type Quien = keyof typeof FRECUENCIA
type Etapa = keyof typeof AREAS

/** A flag of some story, with its full name: `bombas.corriente.paradas`. */
export const bandera = (nombre: string): { var: string } => variableDe(lugarDeBandera(nombre, ['', '']))

export interface RadioDeEtapa {
  /** The call that comes by itself, once in the game. */
  llama: {
    quien: Quien
    charla: Charla
    /** Tells the story when to ring. While he is hunted the call waits, and it comes only once. */
    cuando(l: Libreto, sonar: () => void): void
    /** He doesn't wait to be answered. */
    irrumpe?: boolean
    /** Says that they have spoken. As long as they haven't, he tries once more. */
    hablaron?: { var: string }
  }
  /** Whom the player reaches at any moment. */
  contestan: Partial<Record<Quien, Charla>>
}

/** The screen opens at once, without static, and closes after the call. */
const IRRUMPE = 2
/** Seconds until somebody who waits tries again. */
const REINTENTA = 4
/** Seconds until somebody whom nobody answered tries once more. */
const INSISTE = 40
/** Call numbers: ten for each stage, the first is the call that comes by itself. */
const QUIENES = Object.keys(FRECUENCIA) as Quien[]
const codigo = (st: Etapa, quien?: Quien): number =>
  numeroArea(st) * 10 + (quien ? 1 + QUIENES.indexOf(quien) : 0)

export function radioDe(st: Etapa, { llama, contestan }: RadioDeEtapa): Aporte {
  const fijas = QUIENES.flatMap(quien => {
    const charla = contestan[quien]
    return charla ? [{ quien, charla, code: codigo(st, quien) }] : []
  })
  return {
    nombre: 'radio',
    guion: l => {
      l.orden('radio', op('b', ...fijas.flatMap(f => [FRECUENCIA[f.quien], f.code])))
      const { quien, irrumpe, hablaron } = llama
      const acosado = l.bandera('acosado')
      l.alAlertar({ alerta: () => l.poner(acosado, 1), calma: () => l.poner(acosado, 0) })
      const llamar = () => l.orden('radio', op('c', FRECUENCIA[quien], codigo(st), irrumpe ? IRRUMPE : 0))
      const probar = l.escena(yo =>
        l.si(
          acosado,
          () => l.esperar(REINTENTA, () => l.correr(yo)),
          () =>
            l.unaVez('llamada', () => {
              llamar()
              if (hablaron) l.esperar(INSISTE, () => l.si(y(no(hablaron), no(acosado)), llamar))
            }),
        ),
      )
      llama.cuando(l, () => l.correr(probar))
    },
    archivos: p => {
      escribirLlamada(p, codigo(st), llama.quien, llama.charla)
      for (const f of fijas) escribirLlamada(p, f.code, f.quien, f.charla)
    },
  }
}

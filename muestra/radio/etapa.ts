// The radio of one stage: who answers there, and who calls by himself.

import type { Aporte } from '../escenarios/aporte'
import { lugarDeBandera, variableDe } from '../guion/banderas'
import { type Libreto, no, op, y } from '../guion/libreto'
import { type AREAS, numeroArea } from '../textos'
import { anota, type Charla, cuando, escribirLlamada, segun, siNo } from './charla'
import { FRECUENCIA } from './gente'

type Quien = keyof typeof FRECUENCIA
type Etapa = keyof typeof AREAS

/** A flag of some story, with its full name: `bombas.corriente.paradas`. */
export const bandera = (nombre: string): { var: string } => variableDe(lugarDeBandera(nombre, ['', '']))

export interface RadioDeEtapa {
  /**
   * Who calls by himself, and what the player has to know there. He rings until he is heard; who calls him before
   * that hears it then, in place of the greeting.
   */
  llama: {
    quien: Quien
    charla: Charla
    /** What comes before it, by who has called. */
    abre?: { llama: Charla; contesta: Charla }
    /** Tells the story when to ring. While the player is hunted the call waits. */
    cuando(l: Libreto, sonar: () => void): void
    /** Afterwards there is nothing left to say. */
    hasta?: { var: string }
    /** He doesn't wait to be answered. */
    irrumpe?: boolean
  }
  /** Whom the player reaches at any moment. What comes before the question is the greeting. */
  contestan: Partial<Record<Quien, Charla>>
}

/** The screen opens at once, without static, and closes after the call. */
const IRRUMPE = 2
/** Seconds until somebody who waits tries again. */
const REINTENTA = 4
/** Seconds until somebody whom nobody answered rings again. */
const INSISTE = 40
/** Call numbers: ten for each stage, the first is the call that comes by itself. */
const QUIENES = Object.keys(FRECUENCIA) as Quien[]
const codigo = (st: Etapa, quien?: Quien): number =>
  numeroArea(st) * 10 + (quien ? 1 + QUIENES.indexOf(quien) : 0)

export function radioDe(st: Etapa, { llama, contestan }: RadioDeEtapa): Aporte {
  const { quien, charla, abre, hasta, irrumpe } = llama
  /** He has told what he called for. */
  const presentada = bandera(`${st}.radio.presentada`)
  const vale = hasta ? y(no(presentada), no(hasta)) : no(presentada)
  const cuenta = [...charla, anota(presentada)]

  /** As long as he hasn't told it he begins with that. */
  const contesta = (q: Quien, suya: Charla): Charla => {
    if (q !== quien) return suya
    const i = suya.findIndex(t => 'pregunta' in t)
    const saludo = suya.slice(0, i)
    return [segun(cuando(vale, ...(abre?.contesta ?? []), ...cuenta), siNo(...saludo)), ...suya.slice(i)]
  }
  const fijas = QUIENES.flatMap(q => {
    const suya = contestan[q]
    return suya ? [{ quien: q, charla: contesta(q, suya), code: codigo(st, q) }] : []
  })
  return {
    nombre: 'radio',
    guion: l => {
      l.orden('radio', op('b', ...fijas.flatMap(f => [FRECUENCIA[f.quien], f.code])))
      const acosado = l.bandera('acosado')
      // Whoever was hunted when he left the stage comes back to a calm one.
      l.poner(acosado, 0)
      l.alAlertar({ alerta: () => l.poner(acosado, 1), calma: () => l.poner(acosado, 0) })
      // Who dies and goes on has heard it.
      l.bandera('presentada')
      l.alColgar(() => l.si(presentada, () => l.orden('varsave', presentada)))
      const probar = l.escena(yo =>
        l.si(vale, () =>
          l.si(
            acosado,
            () => l.esperar(REINTENTA, () => l.correr(yo)),
            () => {
              l.orden('radio', op('c', FRECUENCIA[quien], codigo(st), irrumpe ? IRRUMPE : 0))
              l.esperar(INSISTE, () => l.correr(yo))
            },
          ),
        ),
      )
      llama.cuando(l, () => l.correr(probar))
    },
    archivos: p => {
      escribirLlamada(p, codigo(st), quien, [...(abre?.llama ?? []), ...cuenta])
      for (const f of fijas) escribirLlamada(p, f.code, f.quien, f.charla)
    },
  }
}

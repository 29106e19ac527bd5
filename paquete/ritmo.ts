// How long a copy still takes, from its pace in the last seconds.
import { decir } from './frases'

/** Milliseconds of the past that count, and how many of them it takes to say anything. */
const MEMORIA = 10_000
const MINIMO = 2000

export class Ritmo {
  private muestras: [cuando: number, hecho: number][] = []

  /** Seconds that are left; null as long as nobody can tell. */
  falta(hecho: number, total: number, ahora: number): number | null {
    const m = this.muestras
    m.push([ahora, hecho])
    while (m.length > 2 && m[1]![0] < ahora - MEMORIA) m.shift()
    const [cuando, antes] = m[0]!
    const avance = hecho - antes
    if (ahora - cuando < MINIMO || avance <= 0) return null
    return ((total - hecho) * (ahora - cuando)) / avance / 1000
  }
}

/** Rounded so that it doesn't flicker: nobody wants to read 73 seconds. */
export function textoFalta(s: number): string {
  if (s < 10) return decir({ en: 'almost done', es: 'falta muy poco' })
  const min = Math.round(s / 60)
  let cuanto = `${Math.floor(min / 60)} h ${min % 60} min`
  if (s < 55) cuanto = `${Math.ceil(s / 10) * 10} s`
  else if (min < 60) cuanto = `${Math.max(1, min)} min`
  return decir({ en: `${cuanto} left`, es: `${cuanto === '1 min' ? 'falta' : 'faltan'} ${cuanto}` })
}

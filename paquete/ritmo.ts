// When a copy reports how far it is, and how long it still takes, from its pace in the last seconds.
import { decir } from './frases'

/**
 * Answers whether a report is due: one every `cada` ms, and the first one of each part of the work, which is proving
 * what was there (`viejos`), copying, and finishing. A quick disk does the rest before another would be due.
 */
export function cadaTanto(cada: number): (hecho: number, total: number, viejos: boolean) => boolean {
  let ultimo = Number.NEGATIVE_INFINITY
  let antes = ''
  return (hecho, total, viejos) => {
    const ahora = performance.now()
    const parte = hecho === total ? 'fin' : viejos ? 'prueba' : 'copia'
    if (parte === antes && ahora - ultimo < cada) return false
    ultimo = ahora
    antes = parte
    return true
  }
}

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

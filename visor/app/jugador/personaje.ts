// Who is played: Orvek, or somebody whom the page offers in his place.
import { pasoLista } from '../../controles'
import { PERSONAJE, pagina } from '../../titulo'

const NOMBRE = 'ORVEK'

export function nombrePersonaje(): string {
  const p = pagina.personaje
  return p?.otros.find(o => o.id === p.actual)?.rotulo ?? NOMBRE
}

/** The next one, or the one before with −1. */
export function rotarPersonaje(d = 1): void {
  const p = pagina.personaje
  if (!p) return
  p.poner(pasoLista([PERSONAJE, ...p.otros.map(o => o.id)], p.actual, d, true))
}

// Who is played: Orvek, or somebody whom the page offers in his place.
import { pasoLista } from '../../controles'
import { PERSONAJE, pagina } from '../../titulo'
import { E } from '../estado'

const NOMBRE = 'ORVEK'

export function nombrePersonaje(): string {
  const otro = E.otroCuerpo
  if (otro?.activo && otro.nombre) return otro.nombre
  const p = pagina.personaje
  return p?.otros.find(o => o.id === p.actual)?.rotulo ?? NOMBRE
}

/** The next one, or the one before with −1. */
export function rotarPersonaje(d = 1): void {
  const p = pagina.personaje
  if (!p) return
  p.poner(pasoLista([PERSONAJE, ...p.otros.map(o => o.id)], p.actual, d, true))
}

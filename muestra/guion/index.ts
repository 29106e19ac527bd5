// The stories of the stages, and how they get into the pack.
import type { DocumentoGuion } from '../../visor/vocast_zsl'
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import type { Paquete } from '../paquete'
import { bombas } from './bombas'
import { type Historia, Libreto } from './libreto'
import { mudanza } from './mudanza'
import { prueba } from './prueba'
import { salina } from './salina'

/** In a fixed order: a story's place decides where the game remembers it. */
const HISTORIAS: [st: string, historia: Historia][] = [
  ['prueba', prueba],
  ['salina', salina],
  ['bombas', bombas],
  ['mudanza', mudanza],
]

/** The script of a stage. A stage without a story still names its actors and exits. */
export function guionDe(st: IdEscenario): DocumentoGuion {
  const n = HISTORIAS.findIndex(h => h[0] === st)
  const l = new Libreto(st, escenario(st), n)
  HISTORIAS[n]?.[1](l)
  return l.documento()
}

export function escribirGuiones(p: Paquete): void {
  for (const st of Object.keys(ESCENARIOS) as IdEscenario[]) p.json(`guion/st/${st}.json`, guionDe(st))
  p.json('discos.json', { disco2: false })
}

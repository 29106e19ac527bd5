// What a campaign needs of the pack, below `partida/`: how it begins, and each stage's script in short.
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import { guionDe } from '../guion'
import type { Paquete } from '../paquete'
import { numeroArea } from '../textos/areas'
import { fin } from './fin'
import { nueva, tablas } from './nueva'
import { podar } from './podar'

export const sesionDe = (st: IdEscenario) =>
  podar(st, guionDe(st), escenario(st).nivel.actores, numeroArea(st))

export function partida(p: Paquete): void {
  for (const st of Object.keys(ESCENARIOS) as IdEscenario[]) p.json(`partida/${st}.json`, sesionDe(st))
  p.json('partida/nueva.json', nueva())
  p.json('partida/tablas.json', tablas())
  fin(p)
}

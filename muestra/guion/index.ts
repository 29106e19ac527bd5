// The scripts of the stages: what each contribution tells, put together, and how that gets into the pack.
import type { DocumentoGuion } from '../../visor/vocast_zsl'
import { ESCENARIOS, escenario, type IdEscenario } from '../escenarios'
import { ENTRADAS } from '../escenarios/entradas'
import type { Paquete } from '../paquete'
import { recordar } from '../partida/recuerdos'
import { numeroArea } from '../textos/areas'
import { olvidarBanderas, revisarBanderas } from './banderas'
import { Libreto } from './libreto'

/** What all contributions of a stage tell. */
export function libretoDe(st: IdEscenario): Libreto {
  const l = new Libreto(st, escenario(st))
  for (const a of ESCENARIOS[st].etapa.aportes) if (a.guion) l.contar(a.nombre, a.guion)
  return l
}

/** The script of a stage. A stage without a story still names its actors and exits. */
export function guionDe(st: IdEscenario): DocumentoGuion {
  return recordar(libretoDe(st).documento(), escenario(st).nivel.actores, {
    fila: Object.keys(ESCENARIOS).indexOf(st),
    nivel: ENTRADAS[st]?.nivel_historia ?? 0,
    area: numeroArea(st),
  })
}

export function escribirGuiones(p: Paquete): void {
  olvidarBanderas()
  for (const st of Object.keys(ESCENARIOS) as IdEscenario[]) p.json(`guion/st/${st}.json`, guionDe(st))
  revisarBanderas()
  p.json('discos.json', { disco2: false })
}

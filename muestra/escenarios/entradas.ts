// What Orvek has on him when a stage is entered directly: about what he would have found on his way there.
import { IT, WP } from '../../visor/comun/equipo'
import type { EstadoEntrada } from '../../visor/inventario/tipos'

type Cuentas<T> = Partial<Record<keyof T, number>>

/** Everything that isn't named he lacks. */
function estado(nivel: number, armas: Cuentas<typeof WP>, items: Cuentas<typeof IT>): EstadoEntrada {
  const lista = (ids: Record<string, number>, cuentas: Record<string, number | undefined>) => {
    const l = new Array<number>(Math.max(...Object.values(ids)) + 1).fill(-1)
    for (const [k, n] of Object.entries(cuentas)) l[ids[k] ?? 0] = n ?? -1
    return l
  }
  return { nivel_historia: nivel, armas: lista(WP, armas), items: lista(IT, items) }
}

const DE_SALINA = { CIGS: 1, SCOPE: 1, BOX1: 1, RATION: 1 }
const DE_BOMBAS = { ...DE_SALINA, GASMASK: 1, CARD: 1, SUPPR: 1 }
const DE_VIVERO = { ...DE_BOMBAS, NVG: 1, THERMG: 1, MINED: 1 }

export const ENTRADAS: Record<string, EstadoEntrada | undefined> = {
  salina: estado(1, {}, {}),
  bombas: estado(2, { TERVIK: 24, CHAFF: 2 }, DE_SALINA),
  vivero: estado(3, { TERVIK: 36, CHAFF: 2, STUN: 3 }, DE_BOMBAS),
  torre: estado(4, { TERVIK: 48, BRANNOC: 75, PLAXET: 2, CHAFF: 2, STUN: 3 }, DE_VIVERO),
  cima: estado(5, { TERVIK: 60, BRANNOC: 100, PLAXET: 2, CHAFF: 2, STUN: 3 }, DE_VIVERO),
  camino: estado(5, { TERVIK: 60, BRANNOC: 100, PLAXET: 2, CHAFF: 2, STUN: 3 }, DE_VIVERO),
  prueba: estado(1, {}, {}),
}

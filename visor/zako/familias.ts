// The contract for the brains of squads. A family says how its soldiers think and who commands them; it runs after
// each soldier's own senses and before his body.
import type { Actor } from '../comun/tipos_nivel'
import type { Comandante } from './comandante'
import type { Zako } from './soldado'
import type { Zakos } from './zakos'

export interface Familia {
  /** The commander of its soldiers; without one a plain commander counts them. */
  comandante?(actor: Actor, mgr: Zakos): Comandante
  /**
   * He has come into being: takes his place with his commander (`registrar`) and begins whatever the family
   * begins with.
   */
  iniciar(z: Zako): void
  /**
   * One step of his mind, also while he is parked, never while he falls or lies dead. It reads what he sees
   * (`vista`, `ovDis`, `ovDir`, `alerta`) and what his commander knows, and writes the pad, his alert level, his
   * target, and whether he is there at all (`ocultar`, `mostrar`).
   */
  pensar(z: Zako): void
  /** His commander has called a dead one back: still parked, he decides where and how he returns. */
  revivir?(z: Zako): void
  /** The player has come to another section of the tower: 1 up, 2 down. */
  cambioSeccion?(z: Zako, cambio: 1 | 2): void

  /** Finds its way on the map of its actor, which is shown for it when need be. */
  mapaPropio?: true
  /** Knows where the player is, whatever stands between. */
  siempreVe?: true
  /** Steps sound different on stairs. */
  pasosEscalera?: true
  /** Tells the commander of wounds and deaths. */
  informa?: true
  /** The commander's flag at which the dead are cleared away. */
  quitaMuertos?: number
  /** Shots from the hip count as shots. */
  cadera?: true
}

/** By the name that the soldiers' types give. */
export const FAMILIAS = new Map<string, Familia>()

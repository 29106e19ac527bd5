// What the player program does inside the page: it drives the game's clock as fast as the machine allows, holds real
// keys, watches the rounds as a player would, and picks a way and a moment in which nobody looks. It reads the game;
// it never moves, opens or hides anything. It is packed as one script, which runs before the page's own.
import type { Cierre } from './cierres'
import { piloto } from './ordenes'

export interface Viaje {
  /** Way points, metres. Where storeys lie over one another, with the height of the floor. */
  a: readonly (readonly [x: number, z: number, y?: number])[]
  /** Straight from point to point, whoever looks. */
  derecho?: boolean
  /** Boxes that he doesn't enter: from and to along x and z, and the floor from which on they count. */
  evita?: readonly (readonly [x0: number, x1: number, z0: number, z1: number, y?: number])[]
  /** Where he will be so many seconds after his arrival, and between: nobody may see him there. */
  luego?: readonly (readonly [segundos: number, x: number, y: number, z: number])[]
  /** For `cuando`: he will set out from there, on his feet, so many seconds from now. */
  desde?: readonly [x: number, y: number, z: number, segundos: number]
  /** Guards about whom the program has thought itself, by the number of their name. */
  sin?: readonly number[]
  /** Shift held: slower, and without noise. */
  despacio?: boolean
  /** How near to the last point he has to come, m. */
  cerca?: number
  /** Gives up after so many seconds of the game. */
  limite?: number
  /** Ends as soon as this expression about `__qvr` holds. */
  hasta?: string
}

export interface Piloto {
  /** Seconds of the game since the page opened. */
  t: number
  /** Lets time pass until the expression holds; answers false when `segundos` have gone by without it. */
  hasta(condicion: string, segundos: number): Promise<boolean>
  pasar(segundos: number): Promise<null>
  pulsar(tecla: string, segundos: number): Promise<null>
  /** Walks that way, also against a wall: so he looks there. */
  empujar(dx: number, dz: number, segundos: number): Promise<null>
  ir(viaje: Viaje): Promise<string | null>
  /** Stands and watches until the way would take no more than so many seconds. */
  cuando(viaje: Viaje, segundos: number): Promise<string | null>
  /** The way would be free now, and take no more than so many seconds. */
  puede(viaje: Viaje, segundos: number): boolean
  /** What closing the page would have left behind since it opened, in order. */
  cierres: readonly Cierre[]
  informe(): string
}

declare global {
  interface Window {
    piloto: Piloto
  }
}

window.piloto = piloto

// The catalogue's own title. It knows neither rooms nor menus: it is told what there is, and says what was chosen.
import type { Registro } from '../comun/leer'
import type { ActorEscena } from '../paddemo'
import { Compositor } from './compositor'
import type { Pieza } from './piezas'

export interface SonidoTitulo {
  sgq: string
  bancos: string[]
  qtn: string | undefined
}

export interface OpcionesTituloDisco {
  /** Where the pack's files are. */
  base: string
  sonar(id: number): void
  sonido?: { cancion(n: number): void } | null | undefined
  /** Missions that were cleared. */
  cuenta(): number
  /** All of them are open; and the wish for it. */
  todo(): boolean
  ponerTodo(si: boolean): void
  /** Loads its music, which begins in silence. */
  sonidoTitulo(): void
  alSalir(): void
  alEntrenamiento(): void
  /** A photo session by its mission's key; `estado` is where the title goes on afterwards. */
  alFoto(clave: string, estado: number): void
  /** Plays a film of the catalogue; null where nothing can. */
  reproducir: ((actor: ActorEscena, op: { cortable: boolean; alTerminar(): void }) => boolean) | null
  /** Nobody touches anything: a mission plays itself. False when there is none. */
  demo(): boolean
}

export class TituloDisco extends Compositor {
  datos: { sonido: SonidoTitulo | null; crudo: Registro } | null = null
  /** The chosen row. */
  sel = 0

  constructor(readonly op: OpcionesTituloDisco) {
    super()
  }

  /** The pack has one. */
  get hay(): boolean {
    return this.datos !== null
  }

  /** At one of its states: 1 its first page, 4 the training, 5 the photo sessions. */
  abrir(_estado: number): void {}

  cerrar(): void {
    this.activo = false
  }

  cuadro(): void {}

  tecla(_codigo: string, _abajo: boolean): boolean {
    return false
  }

  clic(_x: number, _y: number): void {}

  armar(): readonly Pieza[] {
    return []
  }
}

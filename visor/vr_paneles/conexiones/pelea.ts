// An encounter's life bars, and the clock that runs out: above the gaze, where nothing of the fight is hidden.
import { lienzoNuevo } from '../lienzos'
import type { VRPaneles } from '../vr_paneles'

interface Pelea {
  readonly hud: {
    /** Rises with each picture. */
    readonly version?: number
    readonly conBarras?: boolean
    /** Gives the canvas the bars' size, and draws them. */
    pintarFranja?(cv: HTMLCanvasElement): void
  }
  /** Counts steps. */
  readonly frame: number
  /** The clock's own canvas; null while none runs. */
  readonly reloj: HTMLCanvasElement | null
}
export interface ConPelea {
  /** Of the stage; null outside one. */
  pelea?(): Pelea | null
}

export function conectarPelea(vr: VRPaneles, { pelea }: ConPelea): void {
  if (!pelea || vr.panel('jefe')) return
  const barras = lienzoNuevo(1, 1)
  vr.agregar({
    id: 'jefe',
    tipo: 'arriba',
    prio: 51,
    visible: () => pelea()?.hud.conBarras,
    lienzo: () => barras,
    firma: () => pelea()?.hud.version,
    preparar: () => pelea()?.hud.pintarFranja?.(barras),
  })
  vr.agregar({
    id: 'cuenta',
    tipo: 'arriba',
    prio: 53,
    esquina: 'abajo-izq',
    visible: () => pelea()?.reloj,
    lienzo: () => pelea()?.reloj,
    firma: () => pelea()?.frame,
  })
}

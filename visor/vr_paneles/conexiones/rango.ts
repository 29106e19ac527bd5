// What the player has reached, at the end of a campaign.
import { A_RANGO } from '../tablas'
import type { Boton } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

interface PantallaRango {
  readonly activo: boolean
  /** Its files are still on their way. */
  readonly cargando: boolean
  /** 320 × 224. */
  readonly buf: HTMLCanvasElement | null
  firma(): unknown
  boton(b: NonNullable<(typeof A_RANGO)[Boton]>): void
  tocar(x: number, y: number): void
}
export interface ConRango {
  rango?: PantallaRango | null
}

export function conectarRango(vr: VRPaneles, { rango: r }: ConRango): void {
  if (!r || vr.panel('rango')) return
  vr.agregar({
    id: 'rango',
    tipo: 'centro',
    prio: 92,
    exclusivo: true,
    solo: true,
    logico: { w: 320, h: 224 },
    // While its files load the screen counts as hidden even though it is active, so an unfinished
    // picture is not shown.
    visible: () => r.activo && !r.cargando,
    captura: () => true,
    lienzo: () => r.buf,
    firma: () => r.firma(),
    entrada: {
      // Only the press is passed on, because boton has no argument for up or down; a release let
      // through would act a second time.
      boton(n, abajo) {
        const b = A_RANGO[n]
        if (abajo && b) r.boton(b)
      },
      tocar: (x, y) => r.tocar(x, y),
    },
  })
}

// The session's menus: play, save, load.
import { A_PARTIDA } from '../tablas'
import type { Boton } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

type Accion = NonNullable<(typeof A_PARTIDA)[Boton]>

interface MenusPartida {
  readonly abierta: boolean
  modoVR: boolean
  readonly lienzoVR: HTMLCanvasElement
  firmaVR(): string
  dibujarVR(): void
  botonVR(a: Accion, abajo: boolean): void
  apuntarVR(x: number, y: number): void
  tocarVR(x: number, y: number): void
}
export interface ConPartida {
  partida?: MenusPartida | null
}

export function conectarPartida(vr: VRPaneles, { partida: ui }: ConPartida): void {
  // The panel's id marks the work as done: a second call ends here, before it could replace
  // vr.partida or add another panel.
  if (!ui || vr.panel('partida')) return
  vr.partida = ui
  vr.agregar({
    id: 'partida',
    tipo: 'centro',
    prio: 95,
    exclusivo: true,
    solo: true,
    pixel: false,
    logico: { w: 320, h: 240 },
    visible: () => ui.abierta,
    captura: () => true,
    lienzo: () => ui.lienzoVR,
    firma: () => ui.firmaVR(),
    preparar: () => ui.dibujarVR(),
    entrada: {
      // Both edges are passed on, so the menus also hear a button go up and can end what its press
      // began. A button without an entry in A_PARTIDA is dropped here.
      boton(n, abajo) {
        const a = A_PARTIDA[n]
        if (a) ui.botonVR(a, abajo)
      },
      apuntar: (x, y) => ui.apuntarVR(x, y),
      tocar: (x, y) => ui.tocarVR(x, y),
    },
  })
}

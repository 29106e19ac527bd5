// The title.
import { A_TITULO } from '../tablas'
import type { Boton } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

type BotonTitulo = NonNullable<(typeof A_TITULO)[Boton]>

interface PantallaTitulo {
  readonly visible: boolean
  readonly lienzoVR: HTMLCanvasElement | null
  readonly estado: string
  /** Ticks since the show began, and in this state. */
  readonly n: number
  readonly f: number
  /** It steps itself by the page's frames; the time of its last step. */
  readonly conReloj: boolean
  readonly _tPrev: number
  update(dt: number): void
  botonVR(b: BotonTitulo, abajo: boolean): void
  apuntarVR(x: number, y: number): void
  tocarVR(x: number, y: number): void
}
export interface ConTitulo {
  titulo?: PantallaTitulo | null
}

/** A page whose frames have stood for so long has stopped them for the headset, ms. */
const PARADO = 150

/** Some headsets stop the page's own frames. */
function llevarReloj(vr: VRPaneles, t: PantallaTitulo): void {
  let visto = Number.NaN
  let cuando = 0
  vr.piezas.push({
    empezar() {
      if (!t.visible) return
      const ahora = performance.now()
      if (t.conReloj && t._tPrev !== visto) {
        visto = t._tPrev
        cuando = ahora
      } else if (!t.conReloj || ahora - cuando > PARADO) t.update(vr.dt)
    },
  })
}

export function conectarTitulo(vr: VRPaneles, { titulo: t }: ConTitulo): void {
  if (!t || vr.panel('titulo')) return
  llevarReloj(vr, t)
  vr.agregar({
    id: 'titulo',
    tipo: 'centro',
    prio: 100,
    exclusivo: true,
    visible: () => t.visible && t.lienzoVR,
    captura: () => true,
    lienzo: () => t.lienzoVR,
    firma: () => `${t.n}|${t.estado}|${t.f}`,
    entrada: {
      boton(n, abajo) {
        const b = A_TITULO[n]
        if (b) t.botonVR(b, abajo)
      },
      apuntar: (x, y) => t.apuntarVR(x, y),
      tocar: (x, y) => t.tocarVR(x, y),
    },
  })
}

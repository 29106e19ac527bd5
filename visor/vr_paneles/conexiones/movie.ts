// Videos and credit rolls: the cinema's screen, over black.
import type { Boton } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

interface Pelicula {
  readonly activo: boolean
  /** Draws the present frame, `k` times as large, and answers the canvas: always the same one. */
  lienzoVR(k: number): HTMLCanvasElement | null
  saltarVR?(): unknown
}
export interface ConMovie {
  movie?: Pelicula | null
}

const K = 2
const CORTAN: ReadonlySet<Boton> = new Set(['circulo', 'cruz', 'start', 'triangulo', 'cuadrado'])

export function conectarMovie(vr: VRPaneles, { movie: m }: ConMovie): void {
  if (!m || vr.panel('movie')) return
  let lienzo: HTMLCanvasElement | null = null
  vr.agregar({
    id: 'movie',
    tipo: 'cine',
    prio: 88,
    exclusivo: true,
    solo: true,
    pixel: false,
    logico: { w: 320, h: 224 },
    visible: () => m.activo,
    captura: () => true,
    lienzo: () => (lienzo ??= m.lienzoVR(K)),
    // A video moves: without a signature it is taken over in every frame.
    preparar: () => void m.lienzoVR(K),
    entrada: {
      boton(n, abajo) {
        if (abajo && CORTAN.has(n)) m.saltarVR?.()
      },
    },
  })
}

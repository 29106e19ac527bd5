// GAME OVER. Its darkness lies over the whole world.
import { A_GAMEOVER } from '../tablas'
import type { Recorte } from '../tipos'
import type { VRPaneles } from '../vr_paneles'

interface PantallaFin {
  readonly activo: boolean
  /** Its canvas covers the window; the logical frame begins at `ox`, `oy` and is `s` times as large. */
  readonly cv: HTMLCanvasElement | null
  escala(): { s: number; ox: number; oy: number }
  readonly step: number
  readonly count: number
  readonly option: number
  readonly gradient: number
  readonly listo: boolean
  /** Darkness, 0..255; set by the panels, `aparte` keeps it out of the canvas. */
  readonly fondo: number
  aparte: (() => boolean) | null
  tecla(e: { key: string; code: string }): void
  toque(e: { clientX: number; clientY: number }): void
}
export interface ConGameOver {
  gameOver?: PantallaFin | null
}

const LOGICO = { w: 320, h: 240 } as const

export function conectarGameOver(vr: VRPaneles, { gameOver: g }: ConGameOver): void {
  if (!g || vr.panel('gameover')) return
  const corte: Recorte = { x: 0, y: 0, w: 0, h: 0, lw: LOGICO.w, lh: LOGICO.h, e: 2 }
  const velo = { alfa: 0 }
  // The world darkens as a whole; twice behind the panel would show as a box.
  g.aparte = () => vr.activo

  vr.agregar({
    id: 'gameover',
    tipo: 'centro',
    prio: 90,
    exclusivo: true,
    pixel: false,
    logico: LOGICO,
    visible: () => g.activo,
    captura: () => true,
    lienzo: () => g.cv,
    recorte() {
      const { s, ox, oy } = g.escala()
      return Object.assign(corte, { x: ox, y: oy, w: LOGICO.w * s, h: LOGICO.h * s })
    },
    firma: () =>
      `${g.step}|${g.count}|${g.option}|${g.gradient}|${g.listo}|${g.cv?.width ?? 0}x${g.cv?.height ?? 0}`,
    velo() {
      velo.alfa = Math.min(1, g.fondo / 255)
      return velo
    },
    entrada: {
      boton(n, abajo) {
        const code = A_GAMEOVER[n]
        if (abajo && code) g.tecla({ key: code, code })
      },
      tocar(x, y) {
        if (!g.cv) return
        const { s, ox, oy } = g.escala()
        const { left, top } = g.cv.getBoundingClientRect()
        g.toque({ clientX: left + ox + x * s, clientY: top + oy + y * s })
      },
    },
  })
}

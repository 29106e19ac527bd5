// The radio's save page gives way to the session's own screen.
import type { Partida } from '../partida'
import type { PartidaUI } from './partida_ui'

/** What is needed of the radio screen. */
export interface RadioGuardado {
  guardado: { area: string; areaIdx: number; externo: boolean; listo: boolean } | null
  pad: { estado: number; latchP: number; latchR: number }
  iniciarGuardado(): void
  pasoGuardado(pad: never): boolean
  dibujarGuardado(x: CanvasRenderingContext2D): void
}

export interface OpcionesRadio {
  ui: PartidaUI
  partida(): Partida | null
  /** Asked whenever a page opens; false leaves it to the radio, whose page shows on its panel in a headset. */
  usar(): boolean
}

const enganchadas = new WeakSet<object>()

export function engancharVocast(v: RadioGuardado, { ui, partida, usar }: OpcionesRadio): void {
  if (enganchadas.has(v)) return
  enganchadas.add(v)
  const iniciar = v.iniciarGuardado.bind(v)
  const paso = v.pasoGuardado.bind(v)
  const dibujar = v.dibujarGuardado.bind(v)

  v.iniciarGuardado = () => {
    iniciar()
    const p = partida()
    const g = v.guardado
    if (!g || !p || !usar()) return
    g.externo = true
    g.listo = false
    const terminar = () => {
      g.listo = true
      // Keys that were used on the slot screen don't reach the call.
      Object.assign(v.pad, { estado: 0, latchP: 0, latchR: 0 })
    }
    ui.guardar(p, { area: g.area, areaIdx: g.areaIdx }).then(terminar, terminar)
  }
  v.pasoGuardado = pad => (v.guardado?.externo ? v.guardado.listo : paso(pad))
  v.dibujarGuardado = x => {
    if (!v.guardado?.externo) {
      dibujar(x)
      return
    }
    x.fillStyle = '#000'
    x.fillRect(0, 0, x.canvas.width, x.canvas.height)
  }
}

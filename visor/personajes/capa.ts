// What characters draw on the screen: on the encounters' layer, after its own bars and fades.
import { mensajeDe, registrarError } from '../comun/registro'
import { disposicionHud } from '../hud'
import type { Sistema } from './sistema'

const enganchadas = new WeakSet<object>()

export function engancharCapa(sis: Sistema): void {
  const { hud } = sis.mgr
  if (enganchadas.has(hud)) return
  enganchadas.add(hud)
  const dibujar = hud.dibujar
  hud.dibujar = (...args) => {
    dibujar.apply(hud, args)
    // Asking for its context makes the layer draw anew.
    if (sis.vivo && sis.hudExtras.length && !hud.oculto && hud.x) dibujarExtras(sis, hud.x)
  }
}

function dibujarExtras(sis: Sistema, x: CanvasRenderingContext2D): void {
  const d = disposicionHud()
  const [ox, oy] = d.origenJefes
  x.imageSmoothingEnabled = false
  // One of them may take itself out of the list.
  for (const f of [...sis.hudExtras]) {
    x.setTransform(d.kcss, 0, 0, d.kcss, ox, oy)
    try {
      f(x, d)
    } catch (e) {
      registrarError('personajes', `hud: ${mensajeDe(e)}`)
    }
  }
  x.setTransform(1, 0, 0, 1, 0, 0)
}

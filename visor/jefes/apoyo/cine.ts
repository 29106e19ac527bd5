// The black bars above and below while an encounter shows a scene; the HUD makes way.
import type { Apoyo } from './apoyo'

const ALTO = '12.5vh'

function nuevaBarra(lado: 'top' | 'bottom'): HTMLElement {
  const b = document.createElement('div')
  b.className = 'cine-jefes'
  b.style.cssText = `position:fixed;left:0;width:100%;${lado}:0;height:0;background:#000;z-index:5;pointer-events:none;transition:height .3s linear`
  return b
}

const elementoHud = () => document.getElementById('hud')

const altura = (a: Apoyo, h: string): void => {
  for (const b of a.barras ?? []) b.style.height = h
}

export function cine(a: Apoyo, cuadros: number): void {
  const hud = elementoHud()
  if (!a.barras) {
    a.barras = [nuevaBarra('top'), nuevaBarra('bottom')]
    const padre = hud?.parentElement ?? document.body
    padre.append(...a.barras)
    // Without a layout at height 0 they would stand there at once.
    void a.barras[0].offsetHeight
  }
  a.tCine = cuadros
  altura(a, ALTO)
  if (!hud) return
  a.hudPrevio ??= hud.hidden !== false
  hud.hidden = true
}

export function finCine(a: Apoyo): void {
  const hud = elementoHud()
  a.tCine = 0
  altura(a, '0')
  if (hud && a.hudPrevio !== null) hud.hidden = a.hudPrevio
  a.hudPrevio = null
}

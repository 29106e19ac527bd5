// Browsers make a click only of a finger that was alone on the screen from its landing to its lifting. Who walks has
// another one on the stick: every button of the page must hear of his tap all the same.

interface Dedo {
  boton: HTMLElement | null
  solo: boolean
}

const BOTONES = 'button, summary, label'

const dedos = new Map<number, Dedo>()

function bajar(e: PointerEvent): void {
  if (e.pointerType !== 'touch') return
  // The first finger: whatever was there has gone, heard or not.
  if (e.isPrimary) dedos.clear()
  for (const d of dedos.values()) d.solo = false
  const boton = e.target instanceof Element ? e.target.closest<HTMLElement>(BOTONES) : null
  dedos.set(e.pointerId, { boton, solo: dedos.size === 0 })
}

function subir(e: PointerEvent): void {
  const d = dedos.get(e.pointerId)
  dedos.delete(e.pointerId)
  if (d && !d.solo && d.boton?.contains(document.elementFromPoint(e.clientX, e.clientY))) d.boton.click()
}

/** Once, when the page starts. */
export function oirToques(): void {
  addEventListener('pointerdown', bajar, { capture: true })
  // As a click would, after what the button does itself.
  addEventListener('pointerup', subir)
  addEventListener('pointercancel', e => dedos.delete(e.pointerId), { capture: true })
}

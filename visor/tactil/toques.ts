// Browsers make a click only of a finger that was alone on the screen from its landing to its lifting, and of none that
// lands right after a flick: it could mean to stop what that has set rolling. Who walks has another finger on the stick,
// or has just let go of it: every button of the page must hear of his tap all the same.

interface Dedo {
  boton: HTMLElement | null
  solo: boolean
  x: number
  y: number
}

const BOTONES = 'button, summary, label'
/** From here on a finger has flicked, px; and how long the browser may hold that against the next one, ms. */
const FLICK = { px: 10, ms: 1000 } as const

const dedos = new Map<number, Dedo>()
let flick = Number.NEGATIVE_INFINITY
/** Clicked here for the last finger. */
let hecho: HTMLElement | null = null

function bajar(e: PointerEvent): void {
  hecho = null
  if (e.pointerType !== 'touch') return
  // The first finger: whatever was there has gone, heard or not.
  if (e.isPrimary) dedos.clear()
  for (const d of dedos.values()) d.solo = false
  const boton = e.target instanceof Element ? e.target.closest<HTMLElement>(BOTONES) : null
  const solo = dedos.size === 0 && e.timeStamp - flick > FLICK.ms
  dedos.set(e.pointerId, { boton, solo, x: e.clientX, y: e.clientY })
}

function subir(e: PointerEvent): void {
  const d = dedos.get(e.pointerId)
  dedos.delete(e.pointerId)
  if (!d) return
  if (Math.hypot(e.clientX - d.x, e.clientY - d.y) > FLICK.px) flick = e.timeStamp
  if (d.solo || !d.boton?.contains(document.elementFromPoint(e.clientX, e.clientY))) return
  d.boton.click()
  hecho = d.boton
}

/** The browser's own click has come after all: one tap is one click. */
function repetido(e: MouseEvent): void {
  // A keyboard's click has no detail.
  if (!e.isTrusted || !e.detail || !(e.target instanceof Node) || !hecho?.contains(e.target)) return
  hecho = null
  e.preventDefault()
  e.stopImmediatePropagation()
}

/** Once, when the page starts. */
export function oirToques(): void {
  addEventListener('pointerdown', bajar, { capture: true })
  // As a click would, after what the button does itself.
  addEventListener('pointerup', subir)
  addEventListener('pointercancel', e => dedos.delete(e.pointerId), { capture: true })
  addEventListener('click', repetido, { capture: true })
}

// Where the menu triggers stand in landscape: below the HUD on their side, or beside the control below them.

export interface Caja {
  x: number
  y: number
  w: number
  h: number
}

/** What the touch controller reads of the HUD's layout record; corners in HUD units. */
export interface DisposicionHud {
  /** Changes with the layout. */
  clave: string
  /** CSS pixels of a HUD unit. */
  kcss: number
  vida: readonly number[]
  radar: readonly number[]
  item: readonly number[]
  arma: readonly number[]
}

export interface Margenes {
  t: number
  r: number
  b: number
  l: number
}

/** What the HUD covers, in CSS pixels. */
export function cajasHud(d: DisposicionHud): Caja[] {
  const k = d.kcss
  const caja = ([x = 0, y = 0]: readonly number[], dx: number, dy: number, w: number, h: number): Caja => ({
    x: (x + dx) * k,
    y: (y + dy) * k,
    w: w * k,
    h: h * k,
  })
  return [
    caja(d.vida, -1, -1, 131, 24),
    caja(d.radar, -1, -1, 71, 54),
    caja(d.item, -4, 0, 55, 29),
    caja(d.arma, 0, 0, 55, 29),
  ]
}

/** From the edge; below a HUD piece; beside a control. */
const MARGEN = 14
const BAJO_HUD = 6
const AL_LADO = 10

/** Top-left corner of a trigger of size w × h. `debajo` is the stick or the diamond on the same side. */
export function lugarGatillo(
  izquierda: boolean,
  { w, h }: { w: number; h: number },
  debajo: Caja,
  hud: readonly Caja[],
  ventana: { w: number; h: number },
  seguro: Margenes,
): { x: number; y: number } {
  const x = izquierda ? seguro.l + MARGEN : ventana.w - seguro.r - MARGEN - w
  let y = seguro.t + 10
  for (const c of hud) {
    const encima = c.x < x + w && c.x + c.w > x && c.y < ventana.h * 0.6
    if (encima) y = Math.max(y, c.y + c.h + BAJO_HUD)
  }
  if (y + h <= debajo.y - 2) return { x, y }
  return {
    x: izquierda ? debajo.x + debajo.w + AL_LADO : debajo.x - AL_LADO - w,
    y: Math.max(seguro.t + 10, debajo.y),
  }
}

// What the panels read of the page's own elements. In a test, or a worker, there is none of them.
export interface ConPagina {
  /** The page; by default the one that runs. */
  dom?: { getElementById(id: string): HTMLElement | null } | null
}

/** What lies over the game; hidden, notices and veils are hidden with it. */
export const capaDeJuego = ({ dom }: ConPagina): HTMLElement | null => dom?.getElementById('hud') ?? null

/** An inline opacity; unset it counts as `vacia`. */
export function opacidadDe(texto: string, vacia: number): number {
  const v = texto === '' ? vacia : Number.parseFloat(texto)
  return v >= 0 ? Math.min(1, v) : 0
}

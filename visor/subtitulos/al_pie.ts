/**
 * The foot of the page, where several may write at once: a loose voice stands lowest, and whoever else speaks goes above
 * it. `arriba`: upper edge of the voice's line, in CSS pixels from the top; Infinity while none shows.
 */
export const alPie = { arriba: Number.POSITIVE_INFINITY }

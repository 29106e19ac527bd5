/**
 * Types the browser search: one answers null, the other exits.
 */
export function buscarChromium(): string | null
export function exigirChromium(): string

import type { LineaVoz } from '../../audio_consola'

/** A plain text, or a line that only a font of the pack can write. */
export type SubJefe = string | LineaVoz

export const subDeLinea = (l: LineaVoz | null): SubJefe | null => (l?.[3] ? l : l?.[2] || null)

// What all screens of the album share.
import type { Color } from '../titulo'

export const SE = { mueve: 31, elige: 32, vuelve: 33 } as const
/** Tint of all pieces and texts. */
export const VERDE: Color = [86, 137, 116]
/** Of whatever is selected. */
export const CLARO: Color = [192, 192, 192]

/** Texels of repeated border around each texture in an atlas. */
export const BORDE = 2

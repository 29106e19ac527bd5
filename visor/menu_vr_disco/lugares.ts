// Where the rows of the catalogue stand.

/** Rows that show at once, the first of them, and how far each lies below the one before. */
export const FILAS = 11
export const Y0 = 50
export const PASO = 13

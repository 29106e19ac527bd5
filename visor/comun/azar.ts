// Dice for whole numbers: each value of the range is as likely as the others.

/** 0..n − 1. */
export const randU = (n: number): number => Math.floor(Math.random() * n)
/** −n..n − 1. */
export const randS = (n: number): number => randU(2 * n) - n

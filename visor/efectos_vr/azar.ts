// One row of random numbers for all effects of the challenge rooms. It begins with the page and goes on from room to
// room.
let semilla = 0x1234

/** 0..32767. */
export function rand(): number {
  semilla = (Math.imul(semilla, 1103515245) + 12345) >>> 0
  return (semilla >>> 16) & 0x7fff
}

/** 0..n − 1. */
export const randU = (n: number): number => rand() % n
/** −n..n − 1; n is a power of two. */
export const randS = (n: number): number => (rand() & (2 * n - 1)) - n

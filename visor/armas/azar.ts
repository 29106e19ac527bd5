/** A random whole number −n … n−1; `n` is a power of two. */
export const azar = (n: number): number => (Math.floor(Math.random() * 0x7fff) & (2 * n - 1)) - n

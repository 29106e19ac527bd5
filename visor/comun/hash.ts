// The 16-bit name hash by which scripts, messages, actors, zones and stages know each other, and how it is written.

const texto = new TextEncoder()

export function strcode(nombre: string): number {
  let h = 0
  for (const b of texto.encode(nombre)) h = ((((h << 5) | (h >> 11)) & 0xffff) + b) & 0xffff
  return h
}

/** Four lower-case digits, as ids stand in file names and in the keys of records. */
export const hex4 = (n: number): string => (n & 0xffff).toString(16).padStart(4, '0')

// The 16-bit name hash by which scripts, messages, actors, zones and stages know each other.

const texto = new TextEncoder()

export function strcode(nombre: string): number {
  let h = 0
  for (const b of texto.encode(nombre)) h = ((((h << 5) | (h >> 11)) & 0xffff) + b) & 0xffff
  return h
}

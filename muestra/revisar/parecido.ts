// Which word somebody may have meant who misspelt it.

/** Letters to add, take away or exchange until one word is the other. */
function distancia(a: string, b: string): number {
  let fila = Array.from({ length: b.length + 1 }, (_, j) => j)
  for (const [i, c] of [...a].entries()) {
    const nueva = [i + 1]
    for (let j = 0; j < b.length; j++)
      nueva.push(Math.min(fila[j + 1] + 1, nueva[j] + 1, fila[j] + (c === b[j] ? 0 : 1)))
    fila = nueva
  }
  return fila[b.length]
}

/** What whoever wrote `palabra` may have meant, to be put behind the complaint; nothing when no word is like it. */
export function parecido(palabra: string, todas: Iterable<string>): string {
  let mejor = ''
  let menos = Math.min(4, palabra.length / 2)
  for (const otra of todas) {
    const d = distancia(palabra, otra)
    if (d >= menos) continue
    mejor = otra
    menos = d
  }
  return mejor && `; is it ${mejor}?`
}

/** Breaks a text between words into lines of about the same length. */
export function partir(texto: string, max: number): string[] {
  const lineas: string[] = []
  let resto = texto
  while (resto.length > max) {
    const parejo = resto.indexOf(' ', Math.ceil(resto.length / Math.ceil(resto.length / max)))
    const corte = parejo >= 0 && parejo <= max ? parejo : resto.lastIndexOf(' ', max)
    if (corte <= 0) break
    lineas.push(resto.slice(0, corte))
    resto = resto.slice(corte + 1)
  }
  lineas.push(resto)
  return lineas
}

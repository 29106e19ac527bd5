// Cuts the hair's vertices into the rings that the chain moves.

export interface Anillos {
  /** Vertices of each ring. */
  listas: readonly (readonly number[])[]
  /** The ring of each vertex. */
  de: readonly number[]
  /** Centre of each ring at rest: x, y, z in whole mm. */
  centros: readonly (readonly [number, number, number])[]
}

/** `l`: how many, then for each ring its count and its vertices. Null when some vertex has no ring, or a ring none. */
export function leerAnillos(l: readonly number[], base: readonly number[]): Anillos | null {
  const vertices = base.length / 3
  const [cuantos] = l
  if (!(cuantos >= 2) || cuantos > l.length || !Number.isInteger(vertices)) return null
  const listas: number[][] = []
  const de = new Array<number>(vertices).fill(-1)
  let p = 1
  for (let a = 0; a < cuantos; a++) {
    const n = l[p]
    const lista = l.slice(p + 1, p + 1 + n)
    if (!(n >= 1) || lista.length !== n) return null
    for (const v of lista) {
      if (!(v in de)) return null
      if (de[v] < 0) de[v] = a
    }
    listas.push(lista)
    p += 1 + n
  }
  if (de.includes(-1)) return null
  const centros = listas.map(lista => {
    const medio = (eje: number) => Math.trunc(lista.reduce((s, v) => s + base[v * 3 + eje], 0) / lista.length)
    return [medio(0), medio(1), medio(2)] as const
  })
  return { listas, de, centros }
}

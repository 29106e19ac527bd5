// Numbers for the cubes of a grid without bounds, in the order in which they are first asked for.

export class Cubos {
  /** Cubes that have a number. */
  cuantos = 0
  /** Where each lies: three whole numbers. */
  readonly lugares: Int32Array
  /** Each cube's number + 1, at or soon after the spot that its place leads to; 0 where none is. */
  private readonly tabla: Int32Array

  constructor(maximo: number) {
    this.lugares = new Int32Array(maximo * 3)
    this.tabla = new Int32Array(2 ** Math.ceil(Math.log2(maximo * 2 + 1)))
  }

  numero(x: number, y: number, z: number): number {
    const { lugares, tabla } = this
    const fin = tabla.length - 1
    let i = Math.imul(x, 73856093) ^ Math.imul(y, 19349663) ^ Math.imul(z, 83492791)
    for (i = (i ^ (i >>> 15)) & fin; tabla[i]; i = (i + 1) & fin) {
      const j = (tabla[i] - 1) * 3
      if (lugares[j] === x && lugares[j + 1] === y && lugares[j + 2] === z) return tabla[i] - 1
    }
    const n = this.cuantos++
    lugares[n * 3] = x
    lugares[n * 3 + 1] = y
    lugares[n * 3 + 2] = z
    tabla[i] = n + 1
    return n
  }
}

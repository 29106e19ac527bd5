// Which members a merged mesh draws: its index, cut to them.
import { type BufferAttribute, BufferGeometry, DynamicDrawUsage } from 'three'
import type { Tramo } from './geometria'

/** The index of a merged mesh, cut to the members that it draws in this pass. */
export class Indice {
  readonly geo = new BufferGeometry()
  readonly incluidas: Uint8Array
  private readonly previas: Uint8Array
  private readonly total: BufferAttribute
  private readonly propio: BufferAttribute
  cuenta: number

  constructor(
    plantilla: BufferGeometry,
    private readonly tramos: readonly Tramo[],
  ) {
    const { geo } = this
    for (const [nombre, a] of Object.entries(plantilla.attributes)) geo.setAttribute(nombre, a)
    if (!plantilla.index) throw new Error('a template without an index')
    this.total = plantilla.index
    this.propio = this.total.clone().setUsage(DynamicDrawUsage)
    geo.setIndex(this.propio)
    geo.boundingSphere = plantilla.boundingSphere
    this.cuenta = this.total.count
    this.incluidas = new Uint8Array(tramos.length)
    this.previas = new Uint8Array(tramos.length).fill(1)
  }

  /** True when others are included than the last time: then the index is another one. */
  rehacer(): boolean {
    const { incluidas, previas, tramos } = this
    let igual = true
    for (let i = 0; i < tramos.length && igual; i++) igual = incluidas[i] === previas[i]
    if (igual) return false
    previas.set(incluidas)
    let n = 0
    for (let i = 0; i < tramos.length; i++) {
      if (!incluidas[i]) continue
      const { start, count } = tramos[i]
      this.propio.array.set(this.total.array.subarray(start, start + count), n)
      n += count
    }
    this.cuenta = n
    this.propio.clearUpdateRanges()
    this.propio.addUpdateRange(0, n)
    this.propio.needsUpdate = n > 0
    this.geo.setDrawRange(0, n)
    return true
  }
}

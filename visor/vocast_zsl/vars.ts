// The script's memory: two byte buffers, addressed by typed names such as `$w:L000a`. Scripts, radio
// calls, stored games and the inventory all agree on every byte of them.
import type { ImagenVars } from './documento'

export interface RefVar {
  tipo: string
  mem: 'g' | 'l'
  off: number
  bit: number | null
}

const NOMBRE = /^\$(\w):([GL])([0-9a-fA-F]+)(?:\.(\d+))?$/

export class VarsZSL {
  /** Global buffer. */
  readonly g = new Uint8Array(0x10000)
  /** Link buffer: what scripts, inventory and stage changes tell each other. */
  readonly l = new Uint8Array(0x200)
  private readonly refs = new Map<string, RefVar | null>()

  /** Zeroes both buffers, then writes the image; pairs that point past a buffer write nothing. */
  cargar(v?: ImagenVars | null): void {
    this.g.fill(0)
    this.l.fill(0)
    for (const [off, b] of v?.g ?? []) this.g[off] = b
    for (const [off, b] of v?.l ?? []) this.l[off] = b
  }

  exportar(): Required<ImagenVars> {
    return { g: pares(this.g), l: pares(this.l) }
  }

  parse(nombre: string): RefVar | null {
    let ref = this.refs.get(nombre)
    if (ref === undefined) {
      const m = NOMBRE.exec(nombre)
      ref = m && {
        tipo: m[1],
        mem: m[2] === 'G' ? 'g' : 'l',
        off: Number.parseInt(m[3], 16),
        bit: m[4] === undefined ? null : Number(m[4]),
      }
      this.refs.set(nombre, ref)
    }
    return ref
  }

  get(nombre: string): number {
    const r = this.parse(nombre)
    if (!r || r.off >= this[r.mem].length) return 0
    const m = this[r.mem]
    const o = r.off
    // A byte past the end reads undefined, which the bit operators take as 0.
    switch (r.tipo) {
      case 'w':
        return ((m[o] | (m[o + 1] << 8)) << 16) >> 16
      case 's':
      case 'p':
        return m[o] | (m[o + 1] << 8)
      case 'b':
      case 'c':
        return m[o]
      case 'f':
        return (r.bit ?? 0) > 7 ? 0 : (m[o] >> (r.bit ?? 0)) & 1
      case 'i':
        return m[o] | (m[o + 1] << 8) | (m[o + 2] << 16) | (m[o + 3] << 24)
      default:
        return 0
    }
  }

  set(nombre: string, valor: number): void {
    const r = this.parse(nombre)
    if (!r) return
    const m = this[r.mem]
    const o = r.off
    const v = valor | 0
    switch (r.tipo) {
      case 'w':
      case 's':
      case 'p':
        m[o] = v
        m[o + 1] = v >> 8
        break
      case 'b':
      case 'c':
        m[o] = v
        break
      case 'f': {
        const bit = r.bit ?? 0
        if (bit <= 7) m[o] = v ? m[o] | (1 << bit) : m[o] & ~(1 << bit)
        break
      }
      case 'i':
        m[o] = v
        m[o + 1] = v >> 8
        m[o + 2] = v >> 16
        m[o + 3] = v >> 24
        break
    }
  }

  /** Where `rand`, `func` and radio questions leave their answer. */
  get resultado(): number {
    return this.get('$w:L000a')
  }
  set resultado(v: number) {
    this.set('$w:L000a', v)
  }
}

function pares(m: Uint8Array): [number, number][] {
  const lista: [number, number][] = []
  for (let i = 0; i < m.length; i++) if (m[i]) lista.push([i, m[i]])
  return lista
}

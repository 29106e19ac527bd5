// Makes a font file of pixel drawings: each glyph becomes the outline of its ink, so it is sharp at every
// multiple of its own size.
import { deflateSync } from 'node:zlib'
import { en, type Mapa } from './mapa'

/** Font units of one pixel. */
const U = 128

export interface Fuente {
  nombre: string
  /** Glyphs by character; `base` rows stand on the line, the others below it. */
  glifos: Map<string, Mapa>
  base: number
  /** The font size in pixels at which one drawn pixel is one pixel. */
  em: number
  /** Rows of the em above the line. */
  sube: number
  /** Width of a blank. */
  blanco: number
}

type Punto = [x: number, y: number]

/** Outlines of the ink, its filled side to the right; y grows upwards from the line. */
function contornos(m: Mapa, base: number): Punto[][] {
  const salen = new Map<string, Punto[]>()
  const lado = (x0: number, y0: number, x1: number, y1: number) => {
    const k = `${x0},${y0}`
    salen.set(k, [...(salen.get(k) ?? []), [x1, y1]])
  }
  for (let y = 0; y < m.h; y++)
    for (let x = 0; x < m.w; x++) {
      if (!en(m, x, y)) continue
      const t = base - y
      if (!en(m, x, y - 1)) lado(x, t, x + 1, t)
      if (!en(m, x + 1, y)) lado(x + 1, t, x + 1, t - 1)
      if (!en(m, x, y + 1)) lado(x + 1, t - 1, x, t - 1)
      if (!en(m, x - 1, y)) lado(x, t - 1, x, t)
    }
  const todos: Punto[][] = []
  for (const [k, destinos] of salen)
    while (destinos.length) {
      const inicio = k.split(',').map(Number)
      const vuelta: Punto[] = []
      let p: Punto = [inicio[0] ?? 0, inicio[1] ?? 0]
      for (;;) {
        const q = salen.get(p.join())?.pop()
        if (!q) break
        vuelta.push(p)
        p = q
      }
      // Only corners: points between two sides of one direction say nothing.
      todos.push(
        vuelta.filter((c, n) => {
          const a = vuelta.at(n - 1) ?? c
          const b = vuelta[(n + 1) % vuelta.length] ?? c
          return (a[0] === c[0]) !== (c[0] === b[0])
        }),
      )
    }
  return todos
}

/** Big-endian numbers, one after the other. */
class Bytes {
  private readonly partes: number[] = []
  u8(...v: number[]): this {
    for (const n of v) this.partes.push(n & 0xff)
    return this
  }
  u16(...v: number[]): this {
    for (const n of v) this.u8(n >> 8, n)
    return this
  }
  u32(...v: number[]): this {
    for (const n of v) this.u16(n >>> 16, n & 0xffff)
    return this
  }
  texto(s: string): this {
    return this.u8(...[...s].map(c => c.charCodeAt(0)))
  }
  get largo(): number {
    return this.partes.length
  }
  fin(): Uint8Array {
    return Uint8Array.from(this.partes)
  }
}

const a4 = (n: number) => (n + 3) & ~3

function suma(datos: Uint8Array): number {
  let s = 0
  for (let n = 0; n < datos.length; n++) s = (s + (datos[n] ?? 0) * 2 ** (24 - 8 * (n & 3))) % 2 ** 32
  return s
}

function trazo(cs: Punto[][]): Uint8Array {
  const b = new Bytes()
  const puntos = cs.flat().map(([x, y]): Punto => [x * U, y * U])
  if (!puntos.length) return b.fin()
  const xs = puntos.map(p => p[0])
  const ys = puntos.map(p => p[1])
  b.u16(cs.length, Math.min(...xs), Math.min(...ys), Math.max(...xs), Math.max(...ys))
  let n = -1
  for (const c of cs) b.u16((n += c.length))
  b.u16(0)
  for (const _ of puntos) b.u8(1)
  for (const v of [xs, ys]) b.u16(...v.map((p, i) => p - (v[i - 1] ?? 0)))
  return b.fin()
}

/** Character codes to glyph numbers, one segment for each run of neighbours. */
function cmap(codigos: number[]): Uint8Array {
  const tramos: { de: number; a: number; glifo: number }[] = []
  codigos.forEach((c, n) => {
    const t = tramos.at(-1)
    if (t?.a === c - 1) t.a = c
    else tramos.push({ de: c, a: c, glifo: n + 1 })
  })
  tramos.push({ de: 0xffff, a: 0xffff, glifo: 0 })
  const s = tramos.length
  const alto = 2 ** Math.floor(Math.log2(s))
  return new Bytes()
    .u16(0, 1, 3, 1)
    .u32(12)
    .u16(4, 16 + s * 8, 0, s * 2, alto * 2, Math.log2(alto), (s - alto) * 2)
    .u16(...tramos.map(t => t.a), 0)
    .u16(...tramos.map(t => t.de))
    .u16(...tramos.map(t => t.glifo - t.de))
    .u16(...tramos.map(() => 0))
    .fin()
}

function nombres(familia: string): Uint8Array {
  const textos: [id: number, t: string][] = [
    [1, familia],
    [2, 'Regular'],
    [3, `Salitre ${familia}`],
    [4, familia],
    [5, 'Version 1.0'],
    [6, familia],
  ]
  const b = new Bytes().u16(0, textos.length, 6 + textos.length * 12)
  let donde = 0
  for (const [id, t] of textos) {
    b.u16(3, 1, 0x409, id, t.length * 2, donde)
    donde += t.length * 2
  }
  for (const [, t] of textos) b.u16(...[...t].map(c => c.charCodeAt(0)))
  return b.fin()
}

function tablas(f: Fuente): Record<string, Uint8Array> {
  const letras = [...f.glifos].map(([c, m]) => ({ codigo: c.codePointAt(0) ?? 0, m }))
  letras.sort((a, b) => a.codigo - b.codigo)
  const vacio: Mapa = { w: 0, h: 0, px: new Uint8Array(0) }
  // Glyph 0 stands for what is missing; a blank has a width and no ink.
  const todas = [{ codigo: -1, m: vacio }, { codigo: 32, m: vacio }, ...letras]
  const vueltas = todas.map(g => contornos(g.m, f.base))
  // Width and left side of each glyph; a wrong left side would shift the ink.
  const medidas = vueltas.map((cs, n) => {
    const w = todas[n]?.m.w
    return [(w ? w + 1 : f.blanco) * U, cs.length ? Math.min(...cs.flat().map(p => p[0])) * U : 0]
  })
  const trazos = vueltas.map(trazo)
  const glyf = new Bytes()
  const loca = new Bytes().u32(0)
  for (const t of trazos) {
    glyf.u8(...t, ...new Array<number>(a4(t.length) - t.length).fill(0))
    loca.u32(glyf.largo)
  }
  const baja = f.em - f.sube
  const ancho = Math.max(...medidas.map(m => m[0] ?? 0))
  const alto = Math.max(...todas.map(g => g.m.h - f.base), 0)
  const caja = [0, -alto * U, ancho, f.base * U]
  const codigos = todas.slice(1).map(g => g.codigo)
  const head = new Bytes().u32(0x10000, 0x10000, 0, 0x5f0f3cf5).u16(0x0009, f.em * U)
  head.u32(0, 0, 0, 0).u16(...caja, 0, f.em, 2, 1, 0)
  const hhea = new Bytes().u32(0x10000).u16(f.sube * U, -baja * U, 2 * U, ancho)
  hhea.u16(0, 0, ancho, 1, 0, 0, 0, 0, 0, 0, 0, todas.length)
  const maxp = new Bytes().u32(0x10000).u16(todas.length)
  maxp.u16(
    Math.max(...vueltas.map(cs => cs.flat().length)),
    Math.max(...vueltas.map(cs => cs.length)),
    0,
    0,
    2,
    0,
    0,
    0,
    0,
    0,
    0,
    0,
    0,
  )
  const os2 = new Bytes().u16(4, ancho >> 1, 400, 5, 0)
  os2.u16(4 * U, 4 * U, 0, U, 4 * U, 4 * U, 0, 4 * U, U, 3 * U, 0).u8(...new Array<number>(10).fill(0))
  os2
    .u32(1, 0, 0, 0)
    .texto('HARR')
    .u16(0x40, codigos[0] ?? 32, codigos.at(-1) ?? 32)
  os2
    .u16(f.sube * U, -baja * U, 2 * U, f.base * U, alto * U)
    .u32(1, 0)
    .u16(5 * U, 7 * U, 0, 32, 1)
  return {
    'OS/2': os2.fin(),
    cmap: cmap(codigos),
    glyf: glyf.fin(),
    head: head.fin(),
    hhea: hhea.fin(),
    hmtx: new Bytes().u16(...medidas.flat()).fin(),
    loca: loca.fin(),
    maxp: maxp.fin(),
    name: nombres(f.nombre),
    post: new Bytes().u32(0x30000, 0).u16(-U, U).u32(0, 0, 0, 0, 0).fin(),
  }
}

/** The font as a WOFF file. */
export function woff(f: Fuente): Uint8Array {
  const ts = Object.entries(tablas(f))
  const n = ts.length
  // The directory of the plain font file: its checksum covers it, too.
  const pot = 2 ** Math.floor(Math.log2(n))
  const plano = new Bytes().u32(0x10000).u16(n, pot * 16, Math.log2(pot), (n - pot) * 16)
  let donde = 12 + n * 16
  let total = 0
  for (const [tag, d] of ts) {
    plano.texto(tag).u32(suma(d), donde, d.length)
    donde += a4(d.length)
    total += suma(d)
  }
  const head = ts.find(([tag]) => tag === 'head')?.[1]
  const ajuste = (0xb1b0afba - ((total + suma(plano.fin())) % 2 ** 32) + 2 ** 32) % 2 ** 32
  const sumas = ts.map(([, d]) => suma(d))
  if (head) new DataView(head.buffer).setUint32(8, ajuste)

  const cuerpo: Uint8Array[] = []
  const indice = new Bytes()
  let lugar = 44 + n * 20
  ts.forEach(([tag, d], i) => {
    const z = deflateSync(d, { level: 9 })
    const datos = z.length < d.length ? new Uint8Array(z) : d
    indice.texto(tag).u32(lugar, datos.length, d.length, sumas[i] ?? 0)
    const relleno = new Uint8Array(a4(datos.length))
    relleno.set(datos)
    cuerpo.push(relleno)
    lugar += relleno.length
  })
  const cabeza = new Bytes().texto('wOFF').u32(0x10000, lugar).u16(n, 0).u32(donde).u16(1, 0)
  cabeza.u32(0, 0, 0, 0, 0)
  return Buffer.concat([cabeza.fin(), indice.fin(), ...cuerpo])
}

// Works out where guards can walk, and cuts it into the boxes by which they find their way.
import { alturaDe, type Piso } from '../../visor/comun/suelos'
import type { ParedZqc, PisoZqc, Punto3, ZonaZqc } from '../../visor/comun/tipos_nivel'

/** Cell side, free space round a guard, highest step, head room: mm. */
const LADO = 250
const HOLGURA = 350
const ESCALON = 450
const ALTO_CABEZA = 1750
/** Longest side of a zone in cells; zone numbers are one byte. */
const LADO_ZONA = 34
const MAX_ZONAS = 250
/** Cells of a zone that may be left out where it isn't on a way. */
const PEQUEÑA = 30
/** Zones that may lie on the way round one that is left out: nobody walks round the whole stage for a step. */
const RODEO = 5
/** Heights in one zone: stairs are cut into several. */
const BANDA = 1300

interface Nodo {
  i: number
  j: number
  y: number
  /** Clear of walls by a guard's width. */
  libre: boolean
  hoja: number
  zona: number
  vecinos: Nodo[]
}

interface Caja {
  hoja: number
  banda: number
  i0: number
  i1: number
  j0: number
  j1: number
}

export interface Suelo {
  pisos: PisoZqc[]
  paredes: ParedZqc[]
  /** Whether a point (mm) is inside something solid. */
  macizo: (x: number, y: number, z: number) => boolean
}

export class Navegacion {
  readonly zonas: ZonaZqc[] = []
  private readonly celdas = new Map<number, Nodo[]>()
  private readonly nodos: Nodo[] = []

  constructor(suelo: Suelo, semillas: readonly (readonly [number, number, number])[]) {
    for (const p of suelo.pisos) this.pisar(p, suelo)
    for (const w of suelo.paredes) if (!(w.flags & 2)) this.apartar(w)
    for (const lista of this.celdas.values()) this.nodos.push(...lista)
    for (const n of this.nodos) if (n.libre) n.vecinos = this.alLado(n)
    this.repartir(semillas)
    this.zonificar()
  }

  private clave = (i: number, j: number) => (i + 4096) * 8192 + j + 4096

  private pisar(p: PisoZqc, suelo: Suelo): void {
    const cuad = cuadDe(p)
    const xs = cuad.map(q => q.x)
    const zs = cuad.map(q => q.z)
    const [x0, x1, z0, z1] = [Math.min(...xs), Math.max(...xs), Math.min(...zs), Math.max(...zs)]
    for (let i = Math.ceil(x0 / LADO - 0.5); (i + 0.5) * LADO <= x1; i++)
      for (let j = Math.ceil(z0 / LADO - 0.5); (j + 0.5) * LADO <= z1; j++) {
        const x = (i + 0.5) * LADO
        const z = (j + 0.5) * LADO
        const y = alturaDe(cuad, x, z)
        if (Number.isNaN(y)) continue
        if (suelo.macizo(x, y + 60, z) || suelo.macizo(x, y + 900, z) || suelo.macizo(x, y + ALTO_CABEZA, z))
          continue
        const k = this.clave(i, j)
        const lista = this.celdas.get(k) ?? []
        if (lista.some(n => Math.abs(n.y - y) < 60)) continue
        lista.push({ i, j, y, libre: true, hoja: -1, zona: -1, vecinos: [] })
        this.celdas.set(k, lista)
      }
  }

  private apartar(w: ParedZqc): void {
    const r = HOLGURA
    const i0 = Math.floor((Math.min(w.a[0], w.b[0]) - r) / LADO)
    const i1 = Math.floor((Math.max(w.a[0], w.b[0]) + r) / LADO)
    const j0 = Math.floor((Math.min(w.a[2], w.b[2]) - r) / LADO)
    const j1 = Math.floor((Math.max(w.a[2], w.b[2]) + r) / LADO)
    for (let i = i0; i <= i1; i++)
      for (let j = j0; j <= j1; j++)
        for (const n of this.celdas.get(this.clave(i, j)) ?? []) {
          const cadera = n.y + 750
          if (cadera < Math.min(w.a[1], w.b[1]) || cadera > Math.max(w.a[1], w.b[1]) + w.alto) continue
          if (distancia((i + 0.5) * LADO, (j + 0.5) * LADO, w) < r) n.libre = false
        }
  }

  private alLado(n: Nodo): Nodo[] {
    const salida: Nodo[] = []
    for (const [di, dj] of LADOS)
      for (const m of this.celdas.get(this.clave(n.i + di, n.j + dj)) ?? [])
        if (m.libre && Math.abs(m.y - n.y) <= ESCALON) salida.push(m)
    return salida
  }

  /** Reaches everything from the seeds; a sheet holds each cell once, so that storeys don't mix. */
  private repartir(semillas: readonly (readonly [number, number, number])[]): void {
    const cola: Nodo[] = []
    for (const s of semillas) {
      const n = this.nodoEn(s[0], s[1], s[2])
      if (!n) throw new Error(`nobody can stand at ${s.join(', ')}`)
      cola.push(n)
    }
    let hoja = 0
    while (cola.length) {
      const usadas = new Set<number>()
      const ahora = [cola.shift()!]
      if (ahora[0]!.hoja >= 0) continue
      while (ahora.length) {
        const n = ahora.shift()!
        const k = this.clave(n.i, n.j)
        if (n.hoja >= 0) continue
        if (usadas.has(k)) {
          cola.push(n)
          continue
        }
        usadas.add(k)
        n.hoja = hoja
        for (const v of n.vecinos) if (v.hoja < 0) ahora.push(v)
      }
      hoja++
    }
  }

  /** The free place nearest to a point: within half a metre beside it and half a metre in height. */
  nodoEn(x: number, y: number, z: number): Nodo | null {
    const ci = Math.floor(x / LADO)
    const cj = Math.floor(z / LADO)
    let mejor: Nodo | null = null
    let d = 1e9
    for (let i = ci - 2; i <= ci + 2; i++)
      for (let j = cj - 2; j <= cj + 2; j++)
        for (const n of this.celdas.get(this.clave(i, j)) ?? []) {
          const e = Math.hypot((i + 0.5) * LADO - x, (j + 0.5) * LADO - z)
          if (n.libre && Math.abs(n.y - y) < 600 && e < d) {
            mejor = n
            d = e
          }
        }
    return mejor
  }

  /** Whether a guard walks straight from one point to another (mm). */
  recto(a: readonly [number, number, number], b: readonly [number, number, number]): boolean {
    const d = Math.hypot(b[0] - a[0], b[2] - a[2])
    const pasos = Math.ceil(d / 100)
    let y = a[1]
    for (let s = 0; s <= pasos; s++) {
      const t = pasos ? s / pasos : 0
      const i = Math.floor((a[0] + (b[0] - a[0]) * t) / LADO)
      const j = Math.floor((a[2] + (b[2] - a[2]) * t) / LADO)
      const aqui = (this.celdas.get(this.clave(i, j)) ?? []).filter(n => Math.abs(n.y - y) <= ESCALON + 50)
      const n = aqui.find(m => m.libre) ?? null
      if (!n) return false
      y = n.y
    }
    return Math.abs(y - b[1]) < 700
  }

  private zonificar(): void {
    const grupos = new Map<string, Nodo[]>()
    for (const n of this.nodos) {
      if (n.hoja < 0) continue
      const k = `${n.hoja},${Math.floor((n.y + 200) / BANDA)}`
      const g = grupos.get(k)
      if (g) g.push(n)
      else grupos.set(k, [n])
    }
    const cajas: Caja[] = []
    for (const [k, nodos] of grupos) {
      const [hoja, banda] = k.split(',').map(Number) as [number, number]
      cajas.push(...rectangulos(nodos).map(c => ({ ...c, hoja, banda })))
    }
    this.podar(cajas)
    cajas.sort((a, b) => area(b) - area(a))
    // A door in the corner of a large box: cut the box so that a part of it lies before the door.
    for (let vez = 0; vez < 20 && cajas.length < MAX_ZONAS; vez++) {
      const tocadas = new Set<Caja>()
      const antes = [...cajas]
      for (const c of this.unir(cajas).cortes) {
        const caja = antes[c.caja]!
        if (tocadas.has(caja) || cajas.length > MAX_ZONAS - 2) continue
        const partes = partir(caja, c.eje, c.desde, c.hasta)
        if (partes.length < 2) continue
        tocadas.add(caja)
        cajas.splice(cajas.indexOf(caja), 1, ...partes)
      }
      if (!tocadas.size) break
    }
    const vecinas = this.podar(cajas)
    if (cajas.length > MAX_ZONAS) throw new Error(`too many navigation zones: ${cajas.length}`)
    const centro = cajas.map(c => this.centro(c))
    cajas.forEach((c, i) => {
      const [x, , z] = centro[i]!
      // Grown up to the walls, so that whoever stands against one is still inside.
      this.zonas.push({
        p: centro[i]!,
        w: (c.i1 * LADO - c.i0 * LADO) / 2 + HOLGURA - 50,
        h: (c.j1 * LADO - c.j0 * LADO) / 2 + HOLGURA - 50,
        vecinas: vecinas[i]!,
        dist: vecinas[i]!.map(v => {
          const q = centro[v]!
          return Math.max(1, Math.round(Math.hypot(q[0] - x, q[1] - centro[i]![1], q[2] - z) / 50))
        }),
      })
    })
  }

  /** Takes out what no way needs: slivers whose neighbours meet without them, and corners cut off. */
  private podar(cajas: Caja[]): number[][] {
    const vecinas = this.unir(cajas, true).vecinas.map(v => new Set(v))
    const fuera = new Set<number>()
    const orden = cajas.map((_, i) => i).sort((a, b) => area(cajas[a]!) - area(cajas[b]!))
    for (const i of orden) {
      if (area(cajas[i]!) > PEQUEÑA) break
      const suyos = [...vecinas[i]!]
      const visto = new Set(suyos.slice(0, 1))
      let orilla = [...visto]
      for (let n = 0; n < RODEO && orilla.length; n++) {
        orilla = orilla.flatMap(a => [...vecinas[a]!]).filter(v => v !== i && !visto.has(v))
        for (const v of orilla) visto.add(v)
      }
      if (!suyos.every(v => visto.has(v))) continue
      fuera.add(i)
      for (const v of suyos) vecinas[v]!.delete(i)
    }
    const quedan = orden.filter(i => !fuera.has(i)).sort((a, b) => a - b)
    const nuevo = new Map(quedan.map((v, i) => [v, i]))
    const salida = quedan.map(i => [...vecinas[i]!].map(v => nuevo.get(v)!).sort((a, b) => a - b))
    cajas.splice(0, cajas.length, ...quedan.map(i => cajas[i]!))
    return salida
  }

  private centro(c: Caja): [number, number, number] {
    let y = 0
    let n = 0
    for (const q of this.dentro(c)) {
      y += q.y
      n++
    }
    return [((c.i0 + c.i1) / 2) * LADO, Math.round(y / n), ((c.j0 + c.j1) / 2) * LADO]
  }

  private *dentro(c: Caja): Generator<Nodo> {
    for (let i = c.i0; i < c.i1; i++)
      for (let j = c.j0; j < c.j1; j++)
        for (const n of this.celdas.get(this.clave(i, j)) ?? [])
          if (n.hoja === c.hoja && Math.floor((n.y + 200) / BANDA) === c.banda) yield n
  }

  /** Neighbours by a shared border with a straight way between the centres; else where to cut. */
  private unir(
    cajas: Caja[],
    ultimo = false,
  ): {
    vecinas: number[][]
    cortes: { caja: number; eje: 'i' | 'j'; desde: number; hasta: number }[]
  } {
    for (const n of this.nodos) n.zona = -1
    cajas.forEach((c, k) => {
      for (const n of this.dentro(c)) n.zona = k
    })
    const bordes = new Map<number, { a: number; b: number; i: number[]; j: number[] }>()
    for (const n of this.nodos) {
      if (n.zona < 0) continue
      for (const v of n.vecinos) {
        if (v.zona <= n.zona) continue
        const k = n.zona * 1000 + v.zona
        const b = bordes.get(k) ?? { a: n.zona, b: v.zona, i: [], j: [] }
        b.i.push(n.i, v.i)
        b.j.push(n.j, v.j)
        bordes.set(k, b)
      }
    }
    const vecinas: number[][] = cajas.map(() => [])
    const cortes: { caja: number; eje: 'i' | 'j'; desde: number; hasta: number }[] = []
    const centro = cajas.map(c => this.centro(c))
    for (const { a, b, i, j } of bordes.values()) {
      const [i0, i1] = [Math.min(...i), Math.max(...i) + 1]
      const [j0, j1] = [Math.min(...j), Math.max(...j) + 1]
      // The border runs along the axis on which its cells spread.
      const eje = i1 - i0 === 2 && j1 - j0 !== 2 ? 'j' : j1 - j0 === 2 && i1 - i0 !== 2 ? 'i' : null
      if (this.recto(centro[a]!, centro[b]!)) {
        vecinas[a]!.push(b)
        vecinas[b]!.push(a)
        continue
      }
      if (!eje) continue
      const [desde, hasta] = eje === 'i' ? [i0, i1] : [j0, j1]
      const sobra = (c: Caja) => (eje === 'i' ? c.i1 - c.i0 : c.j1 - c.j0) - (hasta - desde)
      const caja = sobra(cajas[a]!) >= sobra(cajas[b]!) ? a : b
      cortes.push({ caja, eje, desde, hasta })
    }
    if (!cortes.length || ultimo) {
      // Whoever is still cut off gets the widest border, straight or not: walls lead him on.
      const grupo = cajas.map((_, i) => i)
      const raiz = (i: number): number => (grupo[i] === i ? i : (grupo[i] = raiz(grupo[i]!)))
      vecinas.forEach((l, i) => {
        for (const v of l) grupo[raiz(i)] = raiz(v)
      })
      for (const { a, b } of [...bordes.values()].sort((x, y) => y.i.length - x.i.length)) {
        if (raiz(a) === raiz(b)) continue
        grupo[raiz(a)] = raiz(b)
        vecinas[a]!.push(b)
        vecinas[b]!.push(a)
      }
    }
    for (const v of vecinas) v.sort((x, y) => x - y)
    return { vecinas, cortes }
  }
}

const LADOS: readonly (readonly [number, number])[] = [
  [1, 0],
  [-1, 0],
  [0, 1],
  [0, -1],
]

const area = (c: Caja) => (c.i1 - c.i0) * (c.j1 - c.j0)

function partir(c: Caja, eje: 'i' | 'j', desde: number, hasta: number): Caja[] {
  const [k0, k1] = eje === 'i' ? (['i0', 'i1'] as const) : (['j0', 'j1'] as const)
  const lineas = [c[k0], desde, hasta, c[k1]].filter((v, n, l) => n === 0 || v > l[n - 1]!)
  const salida: Caja[] = []
  for (let n = 0; n + 1 < lineas.length; n++) {
    // Slivers stay with their neighbour.
    if (lineas[n + 1]! - lineas[n]! < 2 && salida.length) salida.at(-1)![k1] = lineas[n + 1]!
    else salida.push({ ...c, [k0]: lineas[n]!, [k1]: lineas[n + 1]! })
  }
  return salida
}

/** Covers cells with few rectangles, the largest first. */
function rectangulos(nodos: Nodo[]): Omit<Caja, 'hoja' | 'banda'>[] {
  const is = nodos.map(n => n.i)
  const js = nodos.map(n => n.j)
  const i0 = min(is)
  const j0 = min(js)
  const w = -min(is.map(v => -v)) - i0 + 1
  const h = -min(js.map(v => -v)) - j0 + 1
  const lleno = new Uint8Array(w * h)
  for (const n of nodos) lleno[(n.j - j0) * w + n.i - i0] = 1
  const salida: Omit<Caja, 'hoja' | 'banda'>[] = []
  const altos = new Int32Array(w + 1)
  for (;;) {
    let mejor = 0
    let caja = { i0: 0, i1: 0, j0: 0, j1: 0 }
    altos.fill(0)
    for (let j = 0; j < h; j++) {
      for (let i = 0; i < w; i++) altos[i] = lleno[j * w + i] ? Math.min(LADO_ZONA, altos[i]! + 1) : 0
      for (let i = 0; i < w; i++) {
        let alto = altos[i]!
        for (let k = i; k < w && k - i < LADO_ZONA; k++) {
          alto = Math.min(alto, altos[k]!)
          if (!alto) break
          // Long thin boxes say little about the way: prefer square ones.
          const ancho = k - i + 1
          const valor = alto * ancho * (0.6 + 0.4 * (Math.min(alto, ancho) / Math.max(alto, ancho)))
          if (valor > mejor) {
            mejor = valor
            caja = { i0: i, i1: k + 1, j0: j - alto + 1, j1: j + 1 }
          }
        }
      }
    }
    if ((caja.i1 - caja.i0) * (caja.j1 - caja.j0) < 2) return salida
    for (let j = caja.j0; j < caja.j1; j++) lleno.fill(0, j * w + caja.i0, j * w + caja.i1)
    salida.push({ i0: caja.i0 + i0, i1: caja.i1 + i0, j0: caja.j0 + j0, j1: caja.j1 + j0 })
  }
}

const min = (l: number[]) => l.reduce((a, b) => Math.min(a, b), Number.POSITIVE_INFINITY)

function distancia(x: number, z: number, w: ParedZqc): number {
  const dx = w.b[0] - w.a[0]
  const dz = w.b[2] - w.a[2]
  const l = dx * dx + dz * dz
  const t = l ? Math.min(1, Math.max(0, ((x - w.a[0]) * dx + (z - w.a[2]) * dz) / l)) : 0
  return Math.hypot(w.a[0] + dx * t - x, w.a[2] + dz * t - z)
}

const punto = ([x, y, z]: Punto3) => ({ x, y, z })

/** A floor of the collision record, as heights are asked for; both in mm. */
export const cuadDe = ({ puntos: [a, b, c, d] }: PisoZqc): Piso => [punto(a), punto(b), punto(c), punto(d)]

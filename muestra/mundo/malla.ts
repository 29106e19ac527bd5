// The visible shapes of a stage on their way to models: polygons with texture, normals and light.
import type { PrimitivaGlb } from '../glb'
import { type NombreTextura, type Textura, textura } from '../texturas'
import { type Bloques, type CaraVisible, mm, OTROS } from './bloques'
import { cruz, type Horno, normal, type V3 } from './horno'

export interface Poligono {
  textura: NombreTextura
  /** Counter-clockwise as it is seen, convex. */
  puntos: V3[]
  uv: (readonly [number, number])[]
  normales: V3[]
  luz: V3[]
  /** Vertex in the middle that joins all others: for outlines with points on straight edges. */
  centro?: boolean
}

export interface OpcionesPoligono {
  uv?: (readonly [number, number])[]
  normales?: V3[]
  /** Light that it shows instead of the baked one. */
  luz?: V3
}

const UV_ENTERO: readonly (readonly [number, number])[] = [
  [0, 1],
  [1, 1],
  [1, 0],
  [0, 0],
]

/** Loose shapes: what isn't made of boxes. */
export class Malla {
  readonly poligonos: (Omit<Poligono, 'luz'> & { luz?: V3 })[] = []

  /** Points counter-clockwise as seen; a quad without `uv` shows the whole texture, first point lower left. */
  poligono(tex: NombreTextura, puntos: V3[], op: OpcionesPoligono = {}): void {
    const n = normal(cruz(resta(puntos[1]!, puntos[0]!), resta(puntos[2]!, puntos[0]!)))
    this.poligonos.push({
      textura: tex,
      puntos,
      uv: op.uv ?? UV_ENTERO.slice(0, puntos.length),
      normales: op.normales ?? puntos.map(() => n),
      ...(op.luz ? { luz: op.luz } : {}),
    })
  }

  /**
   * A flat four-sided face from `o` along `u` (right) and `v` (up), tiled by the texture's own size. `normal`:
   * where its light comes from, for leaves that are lit from above.
   */
  plano(
    tex: NombreTextura,
    o: V3,
    u: V3,
    v: V3,
    op: { luz?: V3; normal?: V3; paso?: number; entera?: boolean } = {},
  ): void {
    const { normal: n } = op
    const lu = largo(u)
    const lv = largo(v)
    const t = textura(tex)
    const anchoTex = op.entera ? lu : t.metros
    const altoTex = op.entera ? lv : (t.metros * t.alto) / t.ancho
    const paso = op.paso ?? 1
    const cu = cortar(lu, anchoTex, paso)
    const cv = cortar(lv, altoTex, paso)
    for (let j = 0; j + 1 < cv.length; j++)
      for (let i = 0; i + 1 < cu.length; i++) {
        const [a, b] = [cu[i]!, cu[i + 1]!]
        const [c, d] = [cv[j]!, cv[j + 1]!]
        const bu = Math.floor((a + b) / 2 / anchoTex)
        const bv = Math.floor((c + d) / 2 / altoTex)
        const en = (s: number, r: number): V3 => [
          o[0] + (u[0] * s) / lu + (v[0] * r) / lv,
          o[1] + (u[1] * s) / lu + (v[1] * r) / lv,
          o[2] + (u[2] * s) / lu + (v[2] * r) / lv,
        ]
        // A last strip of some millimetres stays with its neighbour.
        const uv = (s: number, r: number) =>
          [Math.min(1, s / anchoTex - bu), Math.max(0, 1 - (r / altoTex - bv))] as const
        this.poligono(tex, [en(a, c), en(b, c), en(b, d), en(a, d)], {
          uv: [uv(a, c), uv(b, c), uv(b, d), uv(a, d)],
          ...(n ? { normales: [n, n, n, n] } : {}),
          ...(op.luz ? { luz: op.luz } : {}),
        })
      }
  }

  /** A loose box. `caras`: which sides are seen (all): letters of `xXyYzZ`, capitals for the far ends. */
  caja(
    tex: NombreTextura,
    x0: number,
    x1: number,
    y0: number,
    y1: number,
    z0: number,
    z1: number,
    op: { caras?: string; luz?: V3; entera?: boolean; paso?: number } = {},
  ): void {
    const [w, h, d] = [x1 - x0, y1 - y0, z1 - z0]
    const lados: Record<string, [V3, V3, V3]> = {
      Z: [
        [x0, y0, z1],
        [w, 0, 0],
        [0, h, 0],
      ],
      z: [
        [x1, y0, z0],
        [-w, 0, 0],
        [0, h, 0],
      ],
      X: [
        [x1, y0, z1],
        [0, 0, -d],
        [0, h, 0],
      ],
      x: [
        [x0, y0, z0],
        [0, 0, d],
        [0, h, 0],
      ],
      Y: [
        [x0, y1, z1],
        [w, 0, 0],
        [0, 0, -d],
      ],
      y: [
        [x0, y0, z0],
        [w, 0, 0],
        [0, 0, d],
      ],
    }
    for (const c of op.caras ?? 'xXyYzZ') {
      const l = lados[c]
      if (l) this.plano(tex, ...l, op)
    }
  }

  /** A round body from `a` to `b`; different radii make a cone. Ends are open unless `tapas`; `una`: only `b` is. */
  tubo(
    tex: NombreTextura,
    a: V3,
    b: V3,
    ra: number,
    op: { rb?: number; lados?: number; tapas?: NombreTextura; una?: boolean; paso?: number; luz?: V3 } = {},
  ): void {
    const { rb = ra, lados = 8 } = op
    const eje = resta(b, a)
    const l = largo(eje)
    const d = normal(eje)
    const u = normal(cruz(Math.abs(d[1]) > 0.9 ? [1, 0, 0] : [0, 1, 0], d))
    const v = cruz(d, u)
    const t = textura(tex)
    const vueltas = Math.max(1, Math.min(lados, Math.round((Math.PI * (ra + rb)) / t.metros)))
    const porVuelta = Math.ceil(lados / vueltas)
    const n = porVuelta * vueltas
    const alto = (t.metros * t.alto) / t.ancho
    const cortes = cortar(l, alto, op.paso ?? 1.5)
    const lado = (i: number): V3 => {
      const g = (i / n) * Math.PI * 2
      const [c, s] = [Math.cos(g), Math.sin(g)]
      return [u[0] * c + v[0] * s, u[1] * c + v[1] * s, u[2] * c + v[2] * s]
    }
    const en = (q: V3, s: number): V3 => {
      const r = ra + (rb - ra) * (s / l)
      return [a[0] + d[0] * s + q[0] * r, a[1] + d[1] * s + q[1] * r, a[2] + d[2] * s + q[2] * r]
    }
    const inclina = (ra - rb) / l
    const hacia = (q: V3): V3 => normal([q[0] + d[0] * inclina, q[1] + d[1] * inclina, q[2] + d[2] * inclina])
    for (let i = 0; i < n; i++) {
      const [q, r] = [lado(i), lado(i + 1)]
      const k = i % porVuelta
      const [u0, u1] = [k / porVuelta, (k + 1) / porVuelta]
      for (let j = 0; j + 1 < cortes.length; j++) {
        const [s0, s1] = [cortes[j]!, cortes[j + 1]!]
        const base = Math.floor((s0 + s1) / 2 / alto)
        const [v0, v1] = [1 - (s0 / alto - base), Math.max(0, 1 - (s1 / alto - base))]
        const normales = [hacia(q), hacia(r), hacia(r), hacia(q)]
        const punta = rb < 0.001 && j + 2 === cortes.length
        const puntos = [en(q, s0), en(r, s0), en(r, s1), en(q, s1)]
        const uv = [
          [u0, v0],
          [u1, v0],
          [u1, v1],
          [u0, v1],
        ] as const
        this.poligono(tex, punta ? puntos.slice(0, 3) : puntos, {
          uv: punta ? uv.slice(0, 3) : [...uv],
          normales: punta ? normales.slice(0, 3) : normales,
          ...(op.luz ? { luz: op.luz } : {}),
        })
      }
    }
    if (op.tapas)
      for (const [s, signo] of [
        [0, -1],
        [l, 1],
      ] as const) {
        const r = s ? rb : ra
        if (r < 0.01 || (s && op.una)) continue
        const puntos = Array.from({ length: n }, (_, i) => en(lado(signo > 0 ? i : n - i), s))
        const uv = puntos.map((_, i) => {
          const g = ((signo > 0 ? i : n - i) / n) * Math.PI * 2
          return [0.5 + 0.5 * Math.cos(g), 0.5 - 0.5 * Math.sin(g)] as const
        })
        this.poligono(op.tapas, puntos, { uv, ...(op.luz ? { luz: op.luz } : {}) })
      }
  }

  /** All polygons with their light; `origen` is taken off the points, for models that are placed there. */
  hornear(horno: Horno, origen: V3 = [0, 0, 0]): Poligono[] {
    return this.poligonos.map(p => {
      const brillo = textura(p.textura).brillo
      const luz = p.puntos.map((q, i): V3 => {
        if (p.luz) return p.luz
        const n = p.normales[i]!
        // Drawn towards the middle, off the neighbours that the edge may touch.
        const m = medio(p.puntos)
        const d = largo(resta(m, q)) || 1
        const k = Math.min(0.5, 0.05 / d)
        const l = horno.en(
          [
            q[0] + (m[0] - q[0]) * k + n[0] * 0.04,
            q[1] + (m[1] - q[1]) * k + n[1] * 0.04,
            q[2] + (m[2] - q[2]) * k + n[2] * 0.04,
          ],
          n,
        )
        return [l[0] + brillo, l[1] + brillo, l[2] + brillo]
      })
      return { ...p, puntos: p.puntos.map(q => resta(q, origen)), luz }
    })
  }
}

/** Cuts the faces of the solid world into texture repetitions and light steps, without a gap between them. */
export function caraAPoligonos(bloques: Bloques, horno: Horno, pasoLuz: number): Poligono[] {
  const caras = bloques.visibles()
  const costuras = new Costuras()
  const trozos: { c: CaraVisible; a: number[]; b: number[] }[] = []
  for (const c of caras) {
    const t = mm(textura(c.textura).metros)
    const [ea, eb] = OTROS[c.eje]
    const a = cortesMundo(c.a, [t, c.origen[ea]], [mm(pasoLuz), 0])
    const b = cortesMundo(c.b, [t, c.origen[eb]], [mm(pasoLuz), 0])
    trozos.push({ c, a, b })
    for (const i of a) for (const j of b) costuras.agregar(punto(c, i, j))
  }
  const salida: Poligono[] = []
  const memoria = new Map<string, V3>()
  for (const { c, a, b } of trozos) {
    const n: V3 = [0, 1, 2].map(k => (k === c.eje ? c.signo : 0)) as unknown as V3
    const brillo = textura(c.textura).brillo
    const t = mm(textura(c.textura).metros)
    const luzEn = (i: number, j: number): V3 => {
      const clave = `${c.eje}${c.signo}${c.plano},${i},${j}`
      let l = memoria.get(clave)
      if (!l) {
        l = horno.en(despegar(bloques, c, i, j), n)
        memoria.set(clave, l)
      }
      return brillo ? [l[0] + brillo, l[1] + brillo, l[2] + brillo] : l
    }
    for (let j = 0; j + 1 < b.length; j++)
      for (let i = 0; i + 1 < a.length; i++) {
        const [a0, a1, b0, b1] = [a[i]!, a[i + 1]!, b[j]!, b[j + 1]!]
        // Round the cell as it is seen: both turns, by the face's axis and side.
        const derecho = (c.eje === 1 ? -1 : 1) * c.signo > 0
        const esquinas: [number, number][] = [
          [a0, b0],
          [a1, b0],
          [a1, b1],
          [a0, b1],
        ]
        if (!derecho) esquinas.reverse()
        const borde: [number, number][] = []
        esquinas.forEach((e, k) => {
          const f = esquinas[(k + 1) % 4]!
          borde.push(e, ...costuras.entre(c, e, f))
        })
        const centro = borde.length > 4
        if (centro) borde.push([(a0 + a1) / 2, (b0 + b1) / 2])
        const base = uvMundo(c, (a0 + a1) / 2, (b0 + b1) / 2, t).map(Math.floor)
        const puntos = borde.map(([x, y]): V3 => {
          const p = punto(c, x, y)
          return [p[0] / 1000, p[1] / 1000, p[2] / 1000]
        })
        const luz = borde.map(([x, y]) => luzEn(x, y))
        // The diagonal that joins the more alike corners shows no crease in a pool of light.
        const girar = !centro && Math.abs(luz[0]![0] - luz[2]![0]) > Math.abs(luz[1]![0] - luz[3]![0])
        const pol: Poligono = {
          textura: c.textura,
          puntos,
          uv: borde.map(([x, y]) => {
            const [u, v] = uvMundo(c, x, y, t)
            return [u! - base[0]!, v! - base[1]!] as const
          }),
          normales: borde.map(() => n),
          luz,
          ...(centro ? { centro } : {}),
        }
        if (girar)
          for (const lista of [pol.puntos, pol.uv, pol.luz] as unknown[][]) lista.push(lista.shift()!)
        salida.push(pol)
      }
  }
  return salida
}

const punto = (c: CaraVisible, a: number, b: number): [number, number, number] =>
  c.eje === 0 ? [c.plano, a, b] : c.eje === 1 ? [a, c.plano, b] : [a, b, c.plano]

/** Texture position in repetitions: rightwards and downwards as the face is seen. */
function uvMundo(c: CaraVisible, a0: number, b0: number, t: number): [number, number] {
  const [ea, eb] = OTROS[c.eje]
  const a = a0 - c.origen[ea]
  const b = b0 - c.origen[eb]
  if (c.eje === 1) return [a / t, (b * c.signo) / t]
  return c.eje === 0 ? [(-b * c.signo) / t, -a / t] : [(a * c.signo) / t, -b / t]
}

function cortesMundo(
  [desde, hasta]: readonly [number, number],
  ...pasos: (readonly [paso: number, origen: number])[]
): number[] {
  const s = new Set([desde, hasta])
  for (const [p, o] of pasos) for (let v = Math.ceil((desde - o) / p) * p + o; v < hasta; v += p) s.add(v)
  return [...s].sort((x, y) => x - y)
}

function cortar(largo: number, ...pasos: number[]): number[] {
  const s = [0, largo]
  for (const p of pasos) for (let v = p; v < largo - 0.01; v += p) s.push(v)
  s.sort((x, y) => x - y)
  return s.filter((v, i) => i === 0 || v - s[i - 1]! > 0.005)
}

/** Where the light of a corner is measured: in front of the face, clear of the walls beside it. */
function despegar(bloques: Bloques, c: CaraVisible, a: number, b: number): V3 {
  const lejos = 50
  let sa = 0
  let sb = 0
  for (const i of [-1, 1])
    for (const j of [-1, 1]) {
      const frente = punto({ ...c, plano: c.plano + c.signo * 30 }, a + i * lejos, b + j * lejos)
      const detras = punto({ ...c, plano: c.plano - c.signo * 5 }, a + i * lejos, b + j * lejos)
      if (bloques.macizo(...frente) || !bloques.macizo(...detras)) continue
      sa += i
      sb += j
    }
  const p = punto(
    { ...c, plano: c.plano + c.signo * 30 },
    a + Math.sign(sa) * lejos,
    b + Math.sign(sb) * lejos,
  )
  return [p[0] / 1000, p[1] / 1000, p[2] / 1000]
}

/** All corners, by the straight lines on which they lie: an edge takes in the corners of its neighbours. */
class Costuras {
  private readonly lineas: [Map<number, Set<number>>, Map<number, Set<number>>, Map<number, Set<number>>] = [
    new Map(),
    new Map(),
    new Map(),
  ]

  private clave(eje: 0 | 1 | 2, p: readonly [number, number, number]): number {
    const [a, b] = OTROS[eje]
    return (p[a] + 1048576) * 2097152 + p[b] + 1048576
  }

  agregar(p: readonly [number, number, number]): void {
    for (const eje of [0, 1, 2] as const) {
      const k = this.clave(eje, p)
      const s = this.lineas[eje].get(k)
      if (s) s.add(p[eje])
      else this.lineas[eje].set(k, new Set([p[eje]]))
    }
  }

  entre(c: CaraVisible, e: [number, number], f: [number, number]): [number, number][] {
    const k = e[0] === f[0] ? 1 : 0
    const eje = OTROS[c.eje][k]!
    const s = this.lineas[eje].get(this.clave(eje, punto(c, e[0], e[1])))
    if (!s) return []
    const [min, max] = e[k]! < f[k]! ? [e[k]!, f[k]!] : [f[k]!, e[k]!]
    const dentro = [...s].filter(v => v > min && v < max).sort((x, y) => (f[k]! > e[k]! ? x - y : y - x))
    return dentro.map(v => (k ? [e[0], v] : [v, e[1]]))
  }
}

/** Polygons of one model, gathered by texture. */
export function aPrimitivas(poligonos: Iterable<Poligono>): PrimitivaGlb[] {
  const por = new Map<NombreTextura, PrimitivaGlb>()
  for (const p of poligonos) {
    let q = por.get(p.textura)
    if (!q) {
      const t: Textura = textura(p.textura)
      q = { textura: t, posiciones: [], normales: [], uv: [], luz: [], indices: [] }
      por.set(p.textura, q)
    }
    const base = q.posiciones.length / 3
    for (let i = 0; i < p.puntos.length; i++) {
      q.posiciones.push(...p.puntos[i]!)
      q.normales.push(...p.normales[i]!)
      q.uv.push(...p.uv[i]!)
      q.luz?.push(...p.luz[i]!)
    }
    const n = p.puntos.length
    if (p.centro)
      for (let i = 0; i < n - 1; i++) q.indices.push(base + n - 1, base + i, base + ((i + 1) % (n - 1)))
    else for (let i = 1; i + 1 < n; i++) q.indices.push(base, base + i, base + i + 1)
  }
  // Opaque first, so that runs of them can be merged; always in the same order.
  const orden = (t: PrimitivaGlb) =>
    t.textura.transparencia ? (t.textura.transparencia === 'recorte' ? 1 : 2) : 0
  return [...por.values()].sort(
    (a, b) => orden(a) - orden(b) || (a.textura.nombre < b.textura.nombre ? -1 : 1),
  )
}

export const resta = (a: V3, b: V3): V3 => [a[0] - b[0], a[1] - b[1], a[2] - b[2]]
export const largo = (a: V3): number => Math.hypot(a[0], a[1], a[2])
const medio = (ps: V3[]): V3 => {
  const s = ps.reduce<[number, number, number]>((m, p) => [m[0] + p[0], m[1] + p[1], m[2] + p[2]], [0, 0, 0])
  return [s[0] / ps.length, s[1] / ps.length, s[2] / ps.length]
}

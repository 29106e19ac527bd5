// The furniture of the salt works: lamps, pipes, tanks, heaps, signs. Each call adds what is seen, what
// stops a body, what casts a shadow and, for lamps, the light.
import type { NombreTextura } from '../texturas'
import type { Bloque } from './bloques'
import type { Escenario, Lado } from './escenario'
import type { V3 } from './horno'
import { MATERIALES, type NombreMaterial } from './materiales'

/** The three lights that tell everything. */
export const SODIO: V3 = [1, 0.52, 0.16]
export const FRIO: V3 = [0.66, 0.82, 1]
export const VERDE: V3 = [0.25, 1, 0.45]
export const ROJO: V3 = [1, 0.16, 0.1]

/** Where a thing on a wall looks, and what is to its right as one faces it. */
const LADOS: Record<Lado, { n: V3; derecha: V3 }> = {
  sur: { n: [0, 0, 1], derecha: [1, 0, 0] },
  norte: { n: [0, 0, -1], derecha: [-1, 0, 0] },
  este: { n: [1, 0, 0], derecha: [0, 0, -1] },
  oeste: { n: [-1, 0, 0], derecha: [0, 0, 1] },
}

const mas = (p: V3, n: V3, k: number): V3 => [p[0] + n[0] * k, p[1] + n[1] * k, p[2] + n[2] * k]

/** Nearer to its wall than this, a thing needs no rim; m. */
const RAS = 0.02

/** Light on what only the view from above sees: no lamp of the room shines there. */
const CORTE: V3 = [0.3, 0.3, 0.32]

/** The view from above looks in through a room's southern wall: of what hangs there it would see the back alone. */
const delSur = (e: Escenario, hacia: Lado): boolean => e.op.interior === true && hacia === 'norte'

/** Something flat on a wall: signs, windows, panels. `p`: middle of its lower edge, on the wall. */
export function enPared(
  e: Escenario,
  tex: NombreTextura,
  p: V3,
  hacia: Lado,
  ancho: number,
  alto: number,
  op: { grueso?: number; marco?: NombreTextura } = {},
): void {
  const { n, derecha } = LADOS[hacia]
  const g = delSur(e, hacia) ? RAS : (op.grueso ?? 0.03)
  const o = mas(mas(p, derecha, -ancho / 2), n, g)
  const u: V3 = [derecha[0] * ancho, 0, derecha[2] * ancho]
  e.malla.plano(tex, o, u, [0, alto, 0], { entera: true })
  if (g > RAS) {
    const m = op.marco ?? 'oxido'
    const atras: V3 = [-n[0] * g, 0, -n[2] * g]
    e.malla.plano(m, mas(o, [0, 1, 0], alto), u, atras)
    e.malla.plano(m, mas(o, n, -g), u, [n[0] * g, 0, n[2] * g])
    e.malla.plano(m, mas(o, derecha, ancho), atras, [0, alto, 0])
    e.malla.plano(m, mas(o, n, -g), [n[0] * g, 0, n[2] * g], [0, alto, 0])
  }
}

const FOCOS = {
  sodio: { tex: 'foco_sodio', color: SODIO },
  frio: { tex: 'foco_frio', color: FRIO },
  verde: { tex: 'foco_verde', color: VERDE },
  rojo: { tex: 'foco_rojo', color: ROJO },
} as const
export type Tono = keyof typeof FOCOS

/** A round lamp on a wall. `ras`: it lies flat, as a view from above looks down behind its wall. */
export function foco(
  e: Escenario,
  p: V3,
  hacia: Lado,
  tono: Tono,
  op: { fuerza?: number; alcance?: number; tam?: number; ras?: boolean } = {},
): void {
  const { n } = LADOS[hacia]
  const f = FOCOS[tono]
  const r = (op.tam ?? 0.3) / 2
  if (op.ras || delSur(e, hacia)) {
    // So flat that none of its faces is seen from behind, however steeply one looks down.
    const [borde, frente] = [mas(p, n, RAS / 2), mas(p, n, RAS)]
    e.malla.tubo('oxido', p, borde, r * 1.4, { lados: 8, rb: r * 1.05 })
    e.malla.tubo(f.tex, frente, borde, r * 0.7, { lados: 8, rb: r * 1.05, tapas: f.tex, una: true })
  } else {
    e.malla.tubo('oxido', p, mas(p, n, 0.1), r * 1.25, { lados: 8, rb: r * 1.1 })
    e.malla.tubo(f.tex, mas(p, n, 0.1), mas(p, n, 0.16), r * 1.1, { lados: 8, rb: r * 0.8, tapas: f.tex })
  }
  e.lampara({ p: mas(p, n, 0.35), color: f.color, fuerza: op.fuerza ?? 1.5, alcance: op.alcance ?? 7 })
}

/** A link of a chain: its radius, its height, and how far it is to the next one; m. */
const ESLABON = { r: 0.03, alto: 0.008, cada: 0.06 } as const

/** From a ceiling at `p` down to height `y`: tips that point down. */
function cadena(e: Escenario, [x, techo, z]: V3, y: number): void {
  const { r, alto, cada } = ESLABON
  const [s, c] = [r * Math.sin(Math.PI / 3), r / 2]
  for (let y0 = y; y0 + alto < techo; y0 += cada) {
    const y1 = y0 + alto
    const borde: V3[] = [
      [x, y1, z + r],
      [x + s, y1, z - c],
      [x - s, y1, z - c],
    ]
    borde.forEach((a, i) => {
      e.malla.poligono('oxido', [[x, y0, z], borde[(i + 1) % 3]!, a])
    })
  }
}

/** A shade as long as a tube, open at the top. `[mx, mz]`: half the sides of its foot; upwards each grows by `abre`. */
function pantalla(
  e: Escenario,
  tex: NombreTextura,
  [x, y, z]: V3,
  [mx, mz]: readonly [number, number],
  alto: number,
  abre: number,
): void {
  const en = (sx: number, sz: number, k: 0 | 1): V3 => [
    x + sx * (mx + k * abre),
    y + k * alto,
    z + sz * (mz + k * abre),
  ]
  const vuelta = [
    [-1, 1],
    [1, 1],
    [1, -1],
    [-1, -1],
  ] as const
  vuelta.forEach(([ax, az], i) => {
    const [bx, bz] = vuelta[(i + 1) % 4]!
    e.malla.poligono(tex, [en(ax, az, 0), en(bx, bz, 0), en(bx, bz, 1), en(ax, az, 1)])
  })
}

/**
 * A lamp that hangs from a ceiling; `p` is where its chain begins. The view from above has no ceiling, and what hangs
 * from it goes with it: each of its faces leans so far down that only who stands below sees it.
 */
export function colgante(
  e: Escenario,
  p: V3,
  cable: number,
  tono: Tono,
  op: { fuerza?: number; alcance?: number; tubo?: 'x' | 'z' } = {},
): void {
  const f = FOCOS[tono]
  const q: V3 = [p[0], p[1] - cable, p[2]]
  if (op.tubo) {
    const m = (w: number): [number, number] => (op.tubo === 'x' ? [0.6 + w, w] : [w, 0.6 + w])
    const [w, d] = m(0.03)
    e.malla.caja(f.tex, q[0] - w, q[0] + w, q[1] - 0.03, q[1], q[2] - d, q[2] + d, {
      caras: 'y',
      entera: true,
    })
    pantalla(e, f.tex, [q[0], q[1] - 0.03, q[2]], m(0.03), 0.02, 0.05)
    pantalla(e, 'acero_crema', [q[0], q[1] - 0.01, q[2]], m(0.08), 0.025, 0.07)
  } else {
    e.malla.tubo('oxido', q, [q[0], q[1] + 0.035, q[2]], 0.22, { rb: 0.31 })
    e.malla.tubo(f.tex, [q[0], q[1] - 0.03, q[2]], q, 0.14, { rb: 0.22, tapas: f.tex, una: true })
  }
  if (cable > 0.3) cadena(e, p, q[1])
  e.lampara({
    p: [q[0], q[1] - 0.12, q[2]],
    color: f.color,
    fuerza: op.fuerza ?? 1.9,
    alcance: op.alcance ?? 7,
    hacia: [0, -1, 0],
    cono: 0.1,
  })
}

/** A post up to a ceiling or a floor above. From above one sees it without that, so it is closed there. */
export function poste(e: Escenario, b: Bloque, material: NombreMaterial): void {
  const [x0, x1, , y1, z0, z1] = b
  e.solido(...b, material)
  e.malla.plano(MATERIALES[material].arriba, [x0, y1, z1], [x1 - x0, 0, 0], [0, 0, z0 - z1], { luz: CORTE })
}

/** A street lamp on a post whose arm points where it lights; the cone of light in the haze belongs to it. */
export function farol(
  e: Escenario,
  x: number,
  z: number,
  hacia: Lado,
  op: { alto?: number; y?: number; tono?: Tono; fuerza?: number; alcance?: number; haz?: boolean } = {},
): void {
  const { alto = 4.6, y = 0, tono = 'sodio' } = op
  const { n } = LADOS[hacia]
  const f = FOCOS[tono]
  const punta = mas([x, y + alto, z], n, 1.1)
  e.malla.tubo('hormigon', [x, y, z], [x, y + 0.5, z], 0.16, { lados: 6, tapas: 'hormigon' })
  e.malla.tubo('cano_verde', [x, y + 0.5, z], [x, y + alto + 0.1, z], 0.06, { lados: 6 })
  e.malla.tubo('cano_verde', [x, y + alto, z], mas(punta, [0, 1, 0], 0.08), 0.04, { lados: 5 })
  e.malla.tubo('oxido', punta, mas(punta, [0, 1, 0], 0.2), 0.3, { rb: 0.1, lados: 8, tapas: 'oxido' })
  e.malla.tubo(f.tex, mas(punta, [0, 1, 0], -0.05), punta, 0.18, { rb: 0.26, lados: 8, tapas: f.tex })
  if (op.haz !== false && (tono === 'sodio' || tono === 'frio'))
    haz(e, mas(punta, [0, 1, 0], -0.08), alto - 0.4, 0.25, 1.7, tono === 'sodio' ? 'haz' : 'haz_frio')
  e.lampara({
    p: mas(punta, [0, 1, 0], -0.2),
    color: f.color,
    fuerza: op.fuerza ?? 7,
    alcance: op.alcance ?? 12,
    hacia: [0, -1, 0],
    cono: 0.25,
  })
  obstaculo(e, [x, y, z], 0.16, 2)
}

/** Light made visible by the salt in the air: crossed sheets that fade downwards. */
export function haz(
  e: Escenario,
  p: V3,
  alto: number,
  r0: number,
  r1: number,
  tex: 'haz' | 'haz_frio',
): void {
  for (let i = 0; i < 3; i++) {
    const a = (i / 3) * Math.PI
    const [c, s] = [Math.cos(a), Math.sin(a)]
    e.malla.poligono(
      tex,
      [
        [p[0] - c * r1, p[1] - alto, p[2] - s * r1],
        [p[0] + c * r1, p[1] - alto, p[2] + s * r1],
        [p[0] + c * r0, p[1], p[2] + s * r0],
        [p[0] - c * r0, p[1], p[2] - s * r0],
      ],
      { luz: [1, 1, 1] },
    )
  }
}

/** Four walls round something that isn't a box, or that the engine places. `flags`: who passes. */
export function obstaculo(e: Escenario, [x, y, z]: V3, r: number, alto: number, flags = 0): void {
  const q: V3[] = [
    [x - r, y, z - r],
    [x + r, y, z - r],
    [x + r, y, z + r],
    [x - r, y, z + r],
  ]
  q.forEach((a, i) => {
    e.pared(a, q[(i + 1) % 4]!, alto, flags)
  })
}

/** A pipe through the given points with a flange at each bend. */
export function cano(
  e: Escenario,
  op: { r: number; tex?: 'cano' | 'cano_verde' | 'oxido'; solido?: boolean; lados?: number },
  ...puntos: V3[]
): void {
  const { r, tex = 'cano', lados = r > 0.2 ? 10 : 6 } = op
  for (let i = 0; i + 1 < puntos.length; i++) {
    const [a, b] = [puntos[i]!, puntos[i + 1]!]
    e.malla.tubo(tex, a, b, r, { lados })
    const x = [Math.min(a[0], b[0]) - r, Math.max(a[0], b[0]) + r] as const
    const y = [Math.min(a[1], b[1]) - r, Math.max(a[1], b[1]) + r] as const
    const z = [Math.min(a[2], b[2]) - r, Math.max(a[2], b[2]) + r] as const
    if (r > 0.15) {
      const k = 0.75
      const m = (t: readonly [number, number]) => [t[0] + r * (1 - k), t[1] - r * (1 - k)] as const
      e.bloques.sombrear(...m(x), ...m(y), ...m(z))
    }
    if (op.solido && y[0] < 1.6) {
      const alto = y[1] - y[0]
      e.pared([x[0], y[0], z[0]], [x[1], y[0], z[0]], alto)
      e.pared([x[0], y[0], z[1]], [x[1], y[0], z[1]], alto)
      e.pared([x[0], y[0], z[0]], [x[0], y[0], z[1]], alto)
      e.pared([x[1], y[0], z[0]], [x[1], y[0], z[1]], alto)
    }
  }
  // Flanges hide the mitred corners.
  puntos.forEach((p, i) => {
    const otro = puntos[i === 0 ? 1 : i - 1]!
    const d: V3 = [Math.sign(otro[0] - p[0]), Math.sign(otro[1] - p[1]), Math.sign(otro[2] - p[2])]
    e.malla.tubo('oxido', mas(p, d, -r * 1.05), mas(p, d, r * 1.05), r * 1.22, { lados, tapas: 'oxido' })
  })
}

/** An iron ladder before a wall that looks south; `p` is the middle of its foot, on the wall. */
export function escaleraDeMano(e: Escenario, p: V3, alto: number): void {
  const z = p[2] + 0.14
  for (const s of [-1, 1]) {
    const x = p[0] + s * 0.23
    e.malla.tubo('cano_verde', [x, p[1], z], [x, p[1] + alto, z], 0.03, { lados: 5 })
    for (const y of [0.3, alto - 1.1])
      e.malla.tubo('oxido', [x, p[1] + y, p[2]], [x, p[1] + y, z], 0.02, { lados: 4 })
  }
  for (let y = 0.3; y < alto - 0.7; y += 0.3)
    e.malla.tubo('cano_verde', [p[0] - 0.23, p[1] + y, z], [p[0] + 0.23, p[1] + y, z], 0.022, { lados: 5 })
}

/** A wheel to open a valve, on its stem. */
export function valvula(e: Escenario, p: V3, tono: 'foco_rojo' | 'oxido' = 'oxido'): void {
  e.malla.tubo('oxido', p, mas(p, [0, 1, 0], 0.3), 0.04, { lados: 5 })
  e.malla.tubo(
    tono === 'oxido' ? 'puerta_roja' : tono,
    mas(p, [0, 1, 0], 0.28),
    mas(p, [0, 1, 0], 0.33),
    0.2,
    {
      lados: 10,
      tapas: 'oxido',
    },
  )
}

/** An upright tank with a domed roof. */
export function tanque(
  e: Escenario,
  x: number,
  z: number,
  r: number,
  alto: number,
  op: { y?: number; tex?: NombreTextura } = {},
): void {
  const { y = 0, tex = 'acero_verde' } = op
  e.malla.tubo('hormigon', [x, y, z], [x, y + 0.2, z], r + 0.12, { lados: 16, tapas: 'hormigon' })
  e.malla.tubo(tex, [x, y + 0.2, z], [x, y + alto, z], r, { lados: 16 })
  e.malla.tubo('oxido', [x, y + alto, z], [x, y + alto + r * 0.35, z], r * 1.02, {
    lados: 16,
    rb: r * 0.2,
    tapas: 'oxido',
  })
  const k = r * 0.8
  e.bloques.sombrear(x - k, x + k, y, y + alto, z - k, z + k)
  // Eight walls: round enough to slide along.
  const q = Array.from({ length: 8 }, (_, i): [number, number] => {
    const a = ((i + 0.5) / 8) * Math.PI * 2
    return [x + Math.cos(a) * (r + 0.1), z + Math.sin(a) * (r + 0.1)]
  })
  q.forEach(([a, b], i) => {
    const [c, d] = q[(i + 1) % 8]!
    e.pared([a, y, b], [c, y, d], alto)
  })
}

/** A heap of salt: a cone that the moon makes shine. */
export function pila(e: Escenario, x: number, z: number, r: number, alto: number, y = 0): void {
  const n = 11
  e.malla.tubo('sal_gris', [x, y - 0.05, z], [x, y + alto * 0.16, z], r * 1.08, {
    rb: r * 0.86,
    lados: n,
    paso: 0.8,
  })
  e.malla.tubo('sal_suelta', [x, y + alto * 0.16, z], [x, y + alto, z], r * 0.86, {
    rb: 0,
    lados: n,
    paso: 0.8,
  })
  for (const [k, h0, h1] of [
    [0.45, 0, 0.35],
    [0.25, 0.35, 0.65],
    [0.07, 0.65, 0.85],
  ] as const) {
    const w = r * k
    e.bloques.sombrear(x - w, x + w, y + alto * h0, y + alto * h1, z - w, z + w)
  }
  const q = Array.from({ length: 8 }, (_, i): [number, number] => {
    const a = ((i + 0.5) / 8) * Math.PI * 2
    return [x + Math.cos(a) * r * 0.8, z + Math.sin(a) * r * 0.8]
  })
  q.forEach(([a, b], i) => {
    const [c, d] = q[(i + 1) % 8]!
    e.pared([a, y, b], [c, y, d], Math.min(alto, 2.2))
  })
}

/** Drums side by side. */
export function barriles(e: Escenario, y: number, ...lugares: (readonly [x: number, z: number])[]): void {
  for (const [x, z] of lugares) {
    e.malla.tubo('barril', [x, y, z], [x, y + 0.92, z], 0.3, { lados: 10, tapas: 'oxido' })
    e.bloques.sombrear(x - 0.22, x + 0.22, y, y + 0.9, z - 0.22, z + 0.22)
    obstaculo(e, [x, y, z], 0.28, 0.92)
  }
}

/** Sacks of salt in layers, on a board. */
export function bolsas(e: Escenario, x: number, z: number, y = 0, capas = 3): void {
  for (let c = 0; c < capas; c++)
    for (let i = 0; i < 2; i++) {
      const d = c % 2 ? [0, i * 0.5 - 0.25] : [i * 0.5 - 0.25, 0]
      const w = c % 2 ? [0.48, 0.24] : [0.24, 0.48]
      const h = 0.14 + c * 0.2
      e.malla.caja(
        'bolsa',
        x + d[0]! - w[0]!,
        x + d[0]! + w[0]!,
        y + h,
        y + h + 0.2,
        z + d[1]! - w[1]!,
        z + d[1]! + w[1]!,
        { entera: true, caras: 'xXYzZ' },
      )
    }
  e.solido(x - 0.5, x + 0.5, y, y + 0.14, z - 0.5, z + 0.5, 'madera')
  e.bloques.sombrear(x - 0.45, x + 0.45, y + 0.14, y + 0.1 + capas * 0.2, z - 0.45, z + 0.45)
  // A wall lower than a hip stops nobody.
  obstaculo(e, [x, y, z], 0.5, Math.max(0.9, 0.14 + capas * 0.2))
}

/** A row of lockers against a wall; `p` is the middle of the row's foot at the wall. */
export function armarios(e: Escenario, p: V3, hacia: Lado, cuantos: number): void {
  const { n, derecha } = LADOS[hacia]
  const ancho = cuantos * 0.5
  const fondo = 0.45
  const a = mas(p, derecha, -ancho / 2)
  const b = mas(mas(p, derecha, ancho / 2), n, fondo)
  const t = (i: 0 | 2) => [Math.min(a[i], b[i]), Math.max(a[i], b[i])] as const
  e.solido(...t(0), p[1], p[1] + 1.9, ...t(2), 'armario')
  for (let i = 0; i < cuantos; i++)
    enPared(e, 'armario', mas(mas(a, derecha, 0.5 * i + 0.25), n, fondo), hacia, 0.48, 1.88, { grueso: 0.02 })
}

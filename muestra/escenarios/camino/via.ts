// What moves on the truck road: pieces of its dam, the trucks that come after, sacks, and the pictures of smoke, fire
// and sparks that a chase needs.
import { HOJA, type TEXTURA } from '../../../visor/jefes/persecucion/recursos'
import { chispa, fogonazo } from '../../armas/destellos'
import type { V3 } from '../../mundo/horno'
import type { Malla } from '../../mundo/malla'
import type { Paquete } from '../../paquete'
import { png } from '../../png'
import type { NombreTextura } from '../../texturas'
import { azar } from '../../texturas/pintar'
import type { Aporte } from '../aporte'
import { saco } from './camion'

/** A piece's length, and how low the brine lies beside it; metres, from the road's surface. */
const LARGO = 24
const AGUA = -0.9
/** Morning light from the north-east. */
const ALBA: V3 = [1.3, 1.06, 0.94]
const SAL: V3 = [1.12, 0.9, 0.94]
const SOMBRA: V3 = [0.72, 0.62, 0.72]

export const via: Aporte = {
  nombre: 'via',
  objetos: {
    cam_tramo: tramo,
    cam_camion: camion,
    cam_saco: m => saco(m, 0, -0.1, 0, [2, 1.8, 1.7]),
  },
  archivos: pinturas,
}

function tramo(m: Malla): void {
  const llano = (tex: NombreTextura, x0: number, x1: number, y: number, luz = ALBA, z0 = 0, z1 = LARGO) =>
    m.plano(tex, [x0, y, z1], [x1 - x0, 0, 0], [0, 0, z0 - z1], { luz, paso: 12 })
  llano('ripio', -3.9, 3.9, 0, [1.7, 1.36, 1.2])
  for (const s of [-1, 1]) {
    const lado = (a: number, b: number): [number, number] => (s > 0 ? [a, b] : [-b, -a])
    llano('tierra', ...lado(3.9, 5), 0)
    // The dam's slope.
    const [u, y0, y1] = s > 0 ? [5, 0, AGUA] : [-6, AGUA, 0]
    m.plano('tierra', [u, y0, LARGO], [1, y1 - y0, 0], [0, 0, -LARGO], {
      luz: s > 0 ? ALBA : SOMBRA,
      paso: 12,
    })
    // Pans between low dykes: brine beside the road, further out the salt lies dry already.
    llano('sal', ...lado(6, 34), AGUA, SAL)
    llano('agua', ...lado(6, 15.2), AGUA + 0.12, [1.5, 1.2, 1.3], 4, LARGO)
    llano('tierra', ...lado(6, 34), AGUA + 0.06, ALBA, 3, 4)
    llano('tierra', ...lado(15.2, 16), AGUA + 0.05, ALBA)
    llano('tierra', ...lado(25, 25.8), AGUA + 0.05, ALBA)
    // Marker posts.
    for (const z of [2, 14]) {
      const x = s * 4.5
      m.tubo('franja', [x, 0, z], [x, 0.9, z], 0.06, { lados: 5, luz: ALBA })
    }
    // Heaps on the pans.
    for (const [x, z, r] of [
      [18, 8, 1.1],
      [21, 13, 1.5],
      [27, 5, 1.2],
    ] as const)
      m.tubo(
        'sal_suelta',
        [s * x, AGUA, s > 0 ? z : LARGO - z],
        [s * x, AGUA + r * 0.8, s > 0 ? z : LARGO - z],
        r,
        {
          rb: 0.02,
          lados: 7,
          luz: ALBA,
        },
      )
  }
  // Power line on the eastern side.
  m.tubo('corteza', [5.4, -0.6, 9], [5.4, 6.2, 9], 0.13, { lados: 6, luz: SOMBRA })
  m.tubo('corteza', [4.5, 5.7, 9], [6.3, 5.7, 9], 0.07, { lados: 4, luz: SOMBRA })
  for (const x of [4.6, 6.2]) {
    m.tubo('oxido', [x, 5.8, 9], [x, 5.3, 21], 0.02, { lados: 3, luz: SOMBRA, paso: 30 })
    m.tubo('oxido', [x, 5.3, 21], [x, 5.8, LARGO + 9], 0.02, { lados: 3, luz: SOMBRA, paso: 30 })
  }
}

/** About the middle of its bumper on the road, looking south. */
function camion(m: Malla): void {
  const caja = (tex: NombreTextura, x: number, y: [number, number], z: [number, number], op: object = {}) =>
    m.caja(tex, -x, x, ...y, ...z, op)
  // Bonnet, cabin, bed.
  caja('acero_azul', 1, [0.55, 1.45], [-1.3, -0.05])
  caja('acero_azul', 1.12, [0.55, 2.2], [-2.5, -1.3])
  m.plano('ventana', [-0.9, 1.5, -1.28], [1.8, 0, 0], [0, 0.55, 0], { entera: true })
  caja('oxido', 1.15, [0.4, 0.7], [-0.05, 0.08])
  m.plano('rejilla', [-0.5, 0.7, -0.03], [1, 0, 0], [0, 0.6, 0], { entera: true })
  caja('tablones', 1.15, [0.95, 1.15], [-6.4, -2.5])
  // The gunner's stand.
  caja('cajon', 0.7, [1.15, 1.65], [-3.6, -2.55])
  for (const s of [-1, 1]) m.caja('cajon', s > 0 ? 1.05 : -1.15, s > 0 ? 1.15 : -1.05, 1.15, 1.8, -6.4, -2.5)
  for (const s of [-1, 1]) {
    m.tubo('foco_sodio', [s * 0.78, 0.95, -0.06], [s * 0.78, 0.95, 0.04], 0.15, {
      lados: 8,
      tapas: 'foco_sodio',
      luz: [1.8, 1.8, 1.8],
    })
    for (const z of [-0.9, -4.4, -5.6])
      m.tubo('oxido', [s * 0.8, 0.48, z], [s * 1.18, 0.48, z], 0.48, { lados: 10, tapas: 'tambor_tapa' })
  }
}

// ---------------------------------------------------------------- pictures

type Punto = readonly [r: number, g: number, b: number, a: number]

/** `color` by the place in a cell, −1..1 from its middle, and the cell's number. */
function hoja(
  lado: number,
  [cols, filas]: readonly [number, number],
  color: (x: number, y: number, n: number) => Punto,
): Uint8Array {
  const [w, h] = [lado * cols, lado * filas]
  const px = new Uint8Array(w * h * 4)
  for (let y = 0; y < h; y++)
    for (let x = 0; x < w; x++) {
      const en = (v: number) => ((v % lado) + 0.5) / (lado / 2) - 1
      const n = Math.floor(x / lado) + Math.floor(y / lado) * cols
      px.set(
        color(en(x), en(y), n).map(v => Math.round(Math.min(1, Math.max(0, v)) * 255)),
        (y * w + x) * 4,
      )
    }
  return png(w, h, px)
}

/** Lumps that turn and swell from cell to cell. */
const bulto = (x: number, y: number, n: number, de: number): number => {
  const a = Math.atan2(y, x)
  const k = (n / de) * Math.PI * 2
  const borde = 0.72 + 0.12 * Math.sin(3 * a + k) + 0.08 * Math.sin(5 * a - 2 * k + 1)
  return Math.max(0, 1 - Math.hypot(x, y) / borde)
}

function pinturas(p: Paquete): void {
  const una = [1, 1] as const
  const redonda = (x: number, y: number) => Math.max(0, 1 - Math.hypot(x, y))
  const dibujos: Record<keyof typeof TEXTURA, Uint8Array> = {
    gota: hoja(16, una, (x, y) => [1, 1, 1, Math.hypot(x, y * 0.8) < 0.7 ? 1 : 0]),
    halo: hoja(32, una, (x, y) => [1, 1, 1, redonda(x, y) ** 1.8]),
    vidrio: hoja(16, una, (x, y) => [0.85, 0.95, 1, x + y > -0.6 && x - y < 0.5 && y < 0.7 ? 0.8 : 0]),
    fogonazo: fogonazo(),
    chispa: chispa(),
    humo: hoja(32, HOJA.humo, (x, y, n) => {
      const k = bulto(x, y, n, 30)
      const v = 0.5 + 0.3 * azar(Math.round(x * 8), Math.round(y * 8), n)
      return [v, v, v, Math.min(1, k * 1.3)]
    }),
    fuego: hoja(32, HOJA.fuego, (x, y, n) => {
      const k = bulto(x, y * 0.9 + 0.1, n, 16) ** 0.8
      return [Math.min(1, k * 2.4), k * 1.4, k * k, Math.min(1, k * 2)]
    }),
  }
  for (const [que, datos] of Object.entries(dibujos)) p.escribir(`jefes/jeep/${que}.png`, datos)
}

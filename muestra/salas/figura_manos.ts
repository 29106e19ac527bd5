// The harvest figure's hands: turned fingers of wood, each of two joints, that open, close and point.
import { LADOS } from '../personajes/cuerpo'
import { REPOSO, type V3 } from '../personajes/esqueleto'
import { Pieza } from '../personajes/piel'
import { madera } from './figura_cuerpo'

export interface Mano {
  /** How far each finger is bent, from the one beside the thumb on; 0 to 1. */
  dedos: readonly [number, number, number, number]
  pulgar: number
  /** How far the fingers are spread. */
  abre: number
}

/** A finger's rod through points, four-sided; `a` and `b` span it. */
function varilla(p: Pieza, puntos: readonly { c: V3; a: V3; b: V3; r: number }[], hueso: number): void {
  const esquina = (i: number, k: number): V3 => {
    const { c, a, b, r } = puntos[i]
    const [x, y] = [
      Math.cos((k + 0.5) * (Math.PI / 2)) * r * 1.3,
      Math.sin((k + 0.5) * (Math.PI / 2)) * r * 1.3,
    ]
    return [c[0] + a[0] * x + b[0] * y, c[1] + a[1] * x + b[1] * y, c[2] + a[2] * x + b[2] * y]
  }
  for (let i = 1; i < puntos.length; i++)
    for (let k = 0; k < 4; k++) {
      const v = [esquina(i, k), esquina(i, k + 1), esquina(i - 1, k + 1), esquina(i - 1, k)].map((q, j) =>
        p.vertice(
          q,
          (k + (j === 1 || j === 2 ? 1 : 0)) / 4,
          (j < 2 ? i : i - 1) / (puntos.length - 1),
          hueso,
        ),
      )
      p.cuadro(v[0], v[1], v[2], v[3])
    }
}

/** `lado`: 0 for the right hand, 1 for the left. Hangs from its wrist, the palm towards the thigh. */
export function mano(lado: 0 | 1, { dedos, pulgar, abre }: Mano): Pieza {
  const { s, brazo } = LADOS[lado]
  const [x0, y0, z0] = REPOSO[brazo + 2]
  const hueso = brazo + 2
  const p = new Pieza(madera)
  // `dentro`: towards the palm's side.
  const en = (dentro: number, y: number, z: number): V3 => [x0 - s * dentro, y0 + y, z0 + z]
  const eje = (dentro: number, y: number, z: number): V3 => [-s * dentro, y, z]
  const nudo = (c: V3, alfa: number, r: number, rz = r) => ({
    c,
    a: eje((Math.cos(alfa) * r) / rz, (Math.sin(alfa) * r) / rz, 0),
    b: [0, 0, s] as V3,
    r: rz,
  })
  varilla(
    p,
    [
      nudo(en(0, 0.012, 0), 0, 0.003),
      nudo(en(0, 0.004, 0), 0, 0.014, 0.02),
      nudo(en(0.002, -0.035, 0), 0, 0.013, 0.031),
      nudo(en(0.004, -0.074, 0), 0, 0.011, 0.034),
      nudo(en(0.004, -0.078, 0), 0, 0.003),
    ],
    hueso,
  )
  dedos.forEach((dobla, i) => {
    const z = 0.03 - i * 0.02
    const largo = [0.92, 1, 0.95, 0.78][i]
    const ladea = (1.5 - i) * 0.16 * abre
    let c = en(0.004, -0.072, z)
    let alfa = 0.12 + dobla * 1.35
    const puntos = [nudo(c, 0, 0.0085)]
    for (const [tramo, r] of [
      [0.036, 0.0092],
      [0.03, 0.0082],
      [0.02, 0.0055],
      [0.004, 0.0005],
    ] as const) {
      const l = tramo * largo
      c = [c[0] - s * Math.sin(alfa) * l, c[1] - Math.cos(alfa) * l, c[2] + ladea * l]
      puntos.push(nudo(c, alfa, r))
      alfa += dobla * 1.25
    }
    varilla(p, puntos, hueso)
  })
  // The thumb grows forwards and folds over the palm.
  const t = 0.55 - pulgar * 0.5
  const hacia = (l: number, dobla: number, c: V3): V3 => [
    c[0] - s * Math.sin(dobla) * l,
    c[1] - Math.cos(t) * l,
    c[2] + Math.sin(t) * l,
  ]
  const raiz = en(0.006, -0.022, 0.022)
  const medio = hacia(0.034, 0.35 + pulgar * 0.4, raiz)
  const punta = hacia(0.028, 0.35 + pulgar * 0.9, medio)
  varilla(
    p,
    [
      nudo(raiz, 0, 0.0105),
      nudo(medio, 0.2, 0.01),
      nudo(punta, 0.4, 0.007),
      nudo(hacia(0.004, 0.6, punta), 0.4, 0.0005),
    ],
    hueso,
  )
  return p
}

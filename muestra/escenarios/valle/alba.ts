// The sky of that morning and the hills under it, as the road and the valley see them.
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { NombreTextura } from '../../texturas'

/** Direction in which the sun rises, in radians from the south over the east. */
export const SOL = (150 / 180) * Math.PI
/** Panels of the sky, and how far away they stand. */
const LADOS = 12
const RADIO = 120
/** Pieces of a ridge all the way round. */
const CUMBRES = 48

export const hacia = (a: number, r: number, y: number): V3 => [Math.sin(a) * r, y, Math.cos(a) * r]

/** `pie`: height of its lower edge. */
export function cielo(e: Escenario, pie: number): void {
  const paso = (Math.PI * 2) / LADOS
  const lado = 2 * RADIO * Math.tan(paso / 2)
  for (let i = 0; i < LADOS; i++) {
    const d = hacia(i * paso, 1, 0)
    // As one looks outwards, right is clockwise from above.
    const der: V3 = [-d[2], 0, d[0]]
    const baja: NombreTextura = i === Math.round(SOL / paso) ? 'alba_sol' : 'alba'
    for (const [f, tex] of ([baja, 'alba_alta'] as const).entries())
      e.lejos.plano(
        tex,
        [d[0] * RADIO - (der[0] * lado) / 2, pie + f * lado, d[2] * RADIO - (der[2] * lado) / 2],
        [der[0] * lado, 0, der[2] * lado],
        [0, lado, 0],
        { entera: true, paso: 200, luz: [1, 1, 1] },
      )
  }
}

/** `ondas`: how many hills it has. */
export interface Cresta {
  r: number
  alto: number
  ondas: number
  luz: V3
}

/** Ridges over the ground at `suelo`; mist lies at their feet. */
export function lomas(e: Escenario, suelo: number, crestas: readonly Cresta[]): void {
  for (const { r, alto, ondas, luz } of crestas) {
    const cima = (i: number) => {
      const a = (i / CUMBRES) * Math.PI * 2
      const n = 0.55 + 0.28 * Math.sin(a * ondas + r) + 0.17 * Math.sin(a * (2 * ondas + 3) + r * 2)
      return suelo + alto * n
    }
    const bruma: V3 = [luz[0] + 0.16, luz[1] + 0.12, luz[2] + 0.14]
    for (let i = 0; i < CUMBRES; i++) {
      const [a, b] = [i, i + 1].map(k => (k / CUMBRES) * Math.PI * 2) as [number, number]
      const [ya, yb] = [cima(i), cima((i + 1) % CUMBRES)]
      const pie = (y: number) => suelo + (y - suelo) * 0.4
      const franja = (bajo: [V3, V3], alto: [V3, V3], tono: V3) =>
        e.lejos.poligono('loma', [...bajo, ...alto], { luz: tono })
      franja([hacia(b, r, pie(yb)), hacia(a, r, pie(ya))], [hacia(a, r, ya), hacia(b, r, yb)], luz)
      franja(
        [hacia(b, r, suelo - 2), hacia(a, r, suelo - 2)],
        [hacia(a, r, pie(ya)), hacia(b, r, pie(yb))],
        bruma,
      )
    }
  }
}

// The night round an open stage: hills, stars, the moon where its light comes from, and the water tower
// on the horizon.
import type { Escenario } from './escenario'
import type { V3 } from './horno'

const RADIO = 120
const LADOS = 12

/** `torre`: direction (4096ths) in which the water tower stands. */
export function noche(e: Escenario, centro: readonly [x: number, z: number], torre: number): void {
  const luna = e.op.cielo.luna
  const aLuna = Math.atan2(-luna[0], -luna[2])
  const aTorre = (torre / 4096) * Math.PI * 2
  const paso = (Math.PI * 2) / LADOS
  const cual = (a: number) => ((Math.round(a / paso) % LADOS) + LADOS) % LADOS
  const lado = 2 * RADIO * Math.tan(paso / 2)
  for (let i = 0; i < LADOS; i++) {
    const a = i * paso
    const d: V3 = [Math.sin(a), 0, Math.cos(a)]
    // As one looks outwards, right is clockwise from above.
    const der: V3 = [-d[2], 0, d[0]]
    for (let f = 0; f < 2; f++) {
      const tex =
        f === 0
          ? i === cual(aTorre)
            ? 'cielo_torre'
            : 'cielo'
          : f === 1 && i === cual(aLuna)
            ? 'cielo_luna'
            : 'cielo_alto'
      const o: V3 = [
        centro[0] + d[0] * RADIO - (der[0] * lado) / 2,
        -8 + f * lado,
        centro[1] + d[2] * RADIO - (der[2] * lado) / 2,
      ]
      e.lejos.plano(tex, o, [der[0] * lado, 0, der[2] * lado], [0, lado, 0], {
        entera: true,
        paso: 200,
        luz: [1, 1, 1],
      })
    }
  }
}

/** The tank on top of the water tower, round and under its own roof; `y` is where the masonry ends. */
export function tanqueDeAgua(e: Escenario, [x, y, z]: V3, luz: V3): void {
  const en = (h: number): V3 => [x, y + h, z]
  e.lejos.tubo('oxido', en(0), en(0.8), 10.4, { lados: 16, rb: 11, tapas: 'oxido', luz, paso: 9 })
  e.lejos.tubo('hormigon', en(0.8), en(8.8), 11, { lados: 16, luz, paso: 9 })
  e.lejos.tubo('oxido', en(8.8), en(12), 11.4, { lados: 16, rb: 0.6, luz, paso: 20 })
}

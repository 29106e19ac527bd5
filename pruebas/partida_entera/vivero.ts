// Into the duct behind the beds, out of it between the racks of the cold store, and along the corridor to the tower.
import type { Page } from 'playwright-core'

export const vivero = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(async () => {
    const { piloto } = window
    const puerta = [[0, -11.8]] as const
    return (
      (await piloto.ir({ a: [[-10.5, 11]] })) ??
      (await piloto.pulsar('KeyC', 0.1)) ??
      (await piloto.ir({
        a: [
          [-13.5, 11],
          [-13.5, 3],
        ],
        derecho: true,
        limite: 40,
      })) ??
      // Whoever lies in the duct has time.
      (await piloto.cuando({ a: puerta, cerca: 0.7, desde: [-13.5, 0, 1.2, 4] }, 40)) ??
      (await piloto.ir({ a: [[-13.5, 1.2]], derecho: true, limite: 10 })) ??
      (await piloto.pulsar('KeyC', 0.1)) ??
      (await piloto.pasar(0.5)) ??
      (await piloto.ir({ a: puerta, cerca: 0.7 })) ??
      (await piloto.ir({ a: [[0, -18]], derecho: true, limite: 20 }))
    )
  })

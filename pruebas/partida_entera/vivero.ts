// Into the duct behind the beds, out of it between the racks of the cold store, and along the corridor to the tower.
import type { Page } from 'playwright-core'

export const vivero = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(async () => {
    const { piloto } = window
    const alNorte = {
      a: [[0, -11.8]],
      // Before the middle of the door: beside it he would only lean on the wall.
      cerca: 0.36,
      // Then he runs through the door.
      luego: [
        [0, 0, 0, -11.8],
        [2.6, 0, 0, -17.2],
      ],
      evita: [
        // The guard post, and the door that asks for a card.
        [-11, -3.5, -9.9, -4],
        [-12, -10.8, -3.8, -1.8],
        // The far aisle of the cold store ends nowhere.
        [-18.6, -16.1, -8, 2],
      ],
    } as const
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
      (await piloto.cuando({ ...alNorte, desde: [-13.5, 0, 1.4, 3] }, 15)) ??
      (await piloto.ir({ a: [[-13.5, 1.2]], derecho: true, limite: 10 })) ??
      (await piloto.pulsar('KeyC', 0.1)) ??
      (await piloto.pasar(0.5)) ??
      (await piloto.ir(alNorte)) ??
      (await piloto.ir({ a: [[0, -18]], derecho: true, limite: 20 }))
    )
  })

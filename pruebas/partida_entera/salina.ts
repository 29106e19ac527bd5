// From the bank into the canal, whose wall hides whoever wades, and out through the old drain.
import type { Page } from 'playwright-core'

export const salina = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(async () => {
    const { piloto, __qvr } = window
    return (
      // Whoever has been before the drain goes on from there.
      (__qvr.rig.position.z > -17 ? await piloto.ir({ a: [[-26.5, 20.3]] }) : null) ??
      (await piloto.ir({
        a: [
          [-26.5, -17],
          [-26.5, -20.4],
        ],
        derecho: true,
        limite: 60,
      })) ??
      (await piloto.pulsar('KeyC', 0.1)) ??
      (await piloto.ir({ a: [[-26.5, -25]], derecho: true, limite: 20 }))
    )
  })

// Down through the tower while its tank empties into it: two flights of stairs, and out by the trucks' gate.
import type { Page } from 'playwright-core'
import { saltarEscenas } from './cima'

export async function crecida(pagina: Page): Promise<string | null> {
  await pagina.evaluate(saltarEscenas)
  return pagina.evaluate(() =>
    window.piloto.ir({
      a: [
        [-7.3, 0.4],
        // Down the eastern flight, then down the western one.
        [7.2, 3.8],
        [7.2, -6.8],
        [-7.2, 3.8],
        [-7.2, -6.8],
        [4.6, 7],
        [4.6, 10],
      ],
      hasta: "nivel.id !== 'torre'",
      limite: 120,
    }),
  )
}

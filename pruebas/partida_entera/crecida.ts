// Down through the tower while its tank empties into it: two flights of stairs, and out by the trucks' gate.
import type { Page } from 'playwright-core'

export const crecida = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(async () => {
    const { piloto, __qvr: q } = window
    if (!(await piloto.hasta('jefes.lista.some(j => j.tiempo > 0)', 10))) return 'no clock runs'
    if (q.juego?.ctx.guardias.some(g => g.o.visible)) return 'the soldiers have run, and yet they stand there'
    return piloto.ir({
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
      // Who runs close round the corner of the quarters presses himself to their wall.
      evita: [[4, 5.7, -8, -2.7]],
      hasta: "nivel?.id !== 'torre'",
      limite: 120,
    })
  })

// Out by the low hatch and up along the pipes, past the soldiers' storeys; then, in the archive, to the ledger, and
// up to the foreman's door.
import type { Page } from 'playwright-core'
import { saltarEscenas } from './cima'

export async function torre(pagina: Page): Promise<string | null> {
  const mal = await pagina.evaluate(subir)
  if (mal) return mal
  await pagina.evaluate(saltarEscenas)
  return pagina.evaluate(() =>
    window.piloto.ir({
      a: [
        [-5.6, -3.2],
        [-5.7, 0.3],
        [-7.3, 0.3],
        [-7.3, -8],
      ],
      derecho: true,
      hasta: "nivel.id === 'cima'",
      limite: 20,
    }),
  )
}

/** Runs in the page. */
async function subir(): Promise<string | null> {
  const { piloto } = window
  /** Having read it he runs round the shelf and up the steps: nobody may look there then, either. */
  const alLibro = {
    a: [[-3.4, -5.4]],
    luego: [
      [0, -3.4, 12, -5.4],
      [0.5, -3.4, 12, -5.4],
      [1.7, -5.6, 12, -3.2],
      [2.8, -5.7, 12, 0.3],
      [3.4, -7.3, 12, 0.3],
      [5, -7.3, 14.4, -4.7],
    ],
  } as const
  return (
    (await piloto.ir({ a: [[-7.2, 7.2]] })) ??
    (await piloto.pulsar('KeyC', 0.1)) ??
    (await piloto.ir({ a: [[-9.4, 7.2]], derecho: true, limite: 20 })) ??
    (await piloto.pulsar('KeyC', 0.1)) ??
    (await piloto.pasar(0.6)) ??
    (await piloto.ir({
      a: [
        [-9.5, 5.6],
        [-9.5, -9.5],
        [7.4, -9.5],
      ],
      derecho: true,
      limite: 60,
    })) ??
    (await piloto.pulsar('KeyC', 0.1)) ??
    (await piloto.ir({ a: [[7.45, -8.2]], derecho: true, limite: 20 })) ??
    (await piloto.cuando({ ...alLibro, desde: [7.45, 12, -7.1, 2.6] }, 12)) ??
    (await piloto.ir({ a: [[7.45, -6.95]], derecho: true, limite: 10, cerca: 0.2 })) ??
    (await piloto.pulsar('KeyC', 0.1)) ??
    (await piloto.pasar(0.5)) ??
    (await piloto.ir(alLibro)) ??
    (await piloto.pulsar('KeyG', 0.1))
  )
}

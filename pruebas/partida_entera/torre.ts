// Out by the low hatch and up along the pipes, past the soldiers' storeys; then, in the archive, to the ledger, and
// up to the foreman's door.
import type { Page } from 'playwright-core'
import { saltarEscenas } from './cima'

export async function torre(pagina: Page): Promise<string | null> {
  const mal = await pagina.evaluate(subir)
  if (mal) return mal
  await pagina.evaluate(saltarEscenas)
  return pagina.evaluate(async () => {
    const { piloto } = window
    return (
      (await piloto.ir({ a: [[-7.3, -4.6]], cerca: 0.5 })) ??
      (await piloto.ir({ a: [[-7.3, -8]], derecho: true, hasta: "nivel.id === 'cima'", limite: 20 }))
    )
  })
}

/** Runs in the page. */
async function subir(): Promise<string | null> {
  const { piloto } = window
  const libro = [[-3.4, -5.4]] as const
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
    (await piloto.cuando({ a: libro, desde: [7.45, 12, -7.4, 2] }, 60)) ??
    (await piloto.ir({ a: [[7.45, -7.4]], derecho: true, limite: 10, cerca: 0.2 })) ??
    (await piloto.pulsar('KeyC', 0.1)) ??
    (await piloto.pasar(0.5)) ??
    (await piloto.ir({ a: libro })) ??
    (await piloto.pulsar('KeyG', 0.1))
  )
}

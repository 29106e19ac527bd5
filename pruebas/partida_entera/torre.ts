// Out by the low hatch and up along the pipes, past the soldiers' storeys; then, in the archive, to the ledger, and
// up to the foreman's door.
import { cortarEscena } from './cima'
import type { Etapa } from './partida'

export const torre: Etapa['jugar'] = async (pagina, hizo) =>
  (await pagina.evaluate(subir)) ??
  // He reads it once.
  (hizo.includes('torre.libro.tomado') ? null : await cortarEscena(pagina)) ??
  pagina.evaluate(salir)

/** Runs in the page: with the ledger up to the foreman's door. */
async function salir(): Promise<string | null> {
  const { piloto } = window
  return (
    // Not along the wall of the steps: it has corners.
    (await piloto.ir({ a: [[-7.3, 0.4, 12]], evita: [[-8, -5.9, -8, -0.6, 12]] })) ??
    (await piloto.ir({ a: [[-7.3, -8]], derecho: true, hasta: "nivel?.id === 'cima'", limite: 20 }))
  )
}

/** Runs in the page. */
async function subir(): Promise<string | null> {
  const { piloto, __qvr } = window
  /** Having read it he runs round the shelf and up the steps: nobody may look there then, either. */
  const alLibro = {
    a: [[-3.4, -5.4]],
    luego: [
      [0, -3.4, 12, -5.4],
      [1.2, -3.4, 12, -5.4],
      [2.4, -5.6, 12, -3.2],
      [3.5, -5.7, 12, 0.3],
      [4.1, -7.3, 12, 0.3],
      [5.7, -7.3, 14.4, -4.7],
    ],
  } as const
  /** Out by the low hatch, and up. Whoever has been in the archive before goes on from up there. */
  const trepar = async () =>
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
    }))
  return (
    (__qvr.rig.position.y < 11 ? await trepar() : null) ??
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

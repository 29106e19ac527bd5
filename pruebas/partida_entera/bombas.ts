// From the drain up into the store, and behind the lockers to the switch. The man from the store goes to see why it is
// dark; meanwhile the way across the floor is free. Behind it the pumps are stopped, and the red door opens.
import type { Page } from 'playwright-core'
import { BOMBAS, PASO } from '../../muestra/escenarios/bombas/nombres'
import { strcode } from '../../visor/comun/hash'

const { guardias } = BOMBAS

export const bombas = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(jugar, {
    control: strcode(guardias.control),
    deposito: strcode(guardias.deposito),
    x: PASO.x,
  })

/** Runs in the page. */
async function jugar(q: { control: number; deposito: number; x: number }): Promise<string | null> {
  const { piloto } = window
  const sin = [q.deposito]
  /** Seconds from the first grate until the man from the store has left it. */
  const SALE = 23
  /** The man from the store walks in the east of the gallery by then. */
  const alNorte = { a: [[0, -6, 0]], sin, evita: [[1.5, 12, -8, 8, 0]] } as const
  const alPiso = [[11.5, 0]] as const
  /** Beside the grate in the store: nobody looks in there. */
  const esconderse = () => piloto.ir({ a: [[q.x - 0.35, 0.9]], derecho: true, cerca: 0.2, limite: 5 })
  /** Through the duct between the two grates. */
  const reptar = async (alNorte: boolean) => {
    await piloto.pulsar('KeyG', 0.1)
    const alli = alNorte ? 'rig.position.z < -1.5' : 'rig.position.z > 1'
    if (!(await piloto.hasta(`${alli} && !trabas.sinPad`, 10)))
      return `no way through the grate: ${piloto.informe()}`
    await piloto.pulsar('KeyC', 0.1)
    return null
  }
  /** The man at the gauges leans on the railing: now, or a little later. */
  const momento = async () => {
    for (let i = 0; i < 20; i++) {
      await piloto.hasta(`guardia(${q.control}).x > 10`, 60)
      await piloto.hasta(`guardia(${q.control}).x < 8.7 && guardia(${q.control}).z < -3.2`, 60)
      for (let d = 0; d < 9; d++)
        if (piloto.puede({ a: alPiso, sin, desde: [q.x, 0, 1.4, d + SALE] }, 24)) {
          await piloto.pasar(d)
          return null
        }
    }
    return 'never a moment for the switch'
  }
  return (
    (await piloto.ir({
      a: [[q.x - 0.2, 1.2, 0]],
      luego: [
        [0, q.x, 0, 1.4],
        [1, q.x - 0.35, 0, 0.9],
      ],
    })) ??
    (await esconderse()) ??
    (await momento()) ??
    (await reptar(true)) ??
    (await piloto.ir({ a: [[14, -6.4]], derecho: true, limite: 8 })) ??
    (await piloto.pulsar('KeyG', 0.1)) ??
    (await piloto.ir({
      a: [
        [q.x, -2],
        [q.x, -1.5],
      ],
      derecho: true,
      cerca: 0.25,
      limite: 8,
    })) ??
    (await reptar(false)) ??
    (await esconderse()) ??
    ((await piloto.hasta(`guardia(${q.deposito}).z < -0.5`, 30)) ? null : 'he stays in the store') ??
    (await piloto.ir({ a: alPiso, sin, limite: 40 })) ??
    (await piloto.ir({ a: [[22.9, 0]], derecho: true, limite: 10 })) ??
    // In here he has all the time in the world; once the pumps are silent he has none.
    (await piloto.cuando({ ...alNorte, desde: [17, -3.6, 0, 3] }, 32)) ??
    (await piloto.empujar(1, 0, 0.2)) ??
    (await piloto.pulsar('KeyG', 0.2)) ??
    (await piloto.ir({ a: [[17, 0]], derecho: true, limite: 10 })) ??
    (await piloto.ir({ ...alNorte, limite: 60 })) ??
    (await piloto.ir({ a: [[0, -13]], derecho: true, limite: 20 }))
  )
}

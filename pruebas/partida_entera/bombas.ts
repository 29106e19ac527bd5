// From the drain up into the store, and behind the lockers to the switch. The man from the store goes to see why it is
// dark; behind him the lift is free, and the floor below. Behind that the pumps are stopped, and the red door opens.
import type { Page } from 'playwright-core'
import { BOMBAS, PASO } from '../../muestra/escenarios/bombas/nombres'
import { strcode } from '../../visor/comun/hash'

const { guardias } = BOMBAS

export const bombas = (pagina: Page): Promise<string | null> =>
  pagina.evaluate(jugar, {
    control: strcode(guardias.control),
    deposito: strcode(guardias.deposito),
    foso: strcode(guardias.foso),
    galeria: strcode(guardias.galeria),
    x: PASO.x,
  })

/** Runs in the page. */
async function jugar(q: Record<'control' | 'deposito' | 'foso' | 'galeria' | 'x', number>) {
  const { piloto, __qvr } = window
  /** Beside the grate in the store: nobody looks in there. */
  const esconderse = () => piloto.ir({ a: [[q.x - 0.35, 0.9]], derecho: true, cerca: 0.2, limite: 5 })
  const derecho = (x: number, z: number, cerca = 0.4) =>
    piloto.ir({ a: [[x, z]], derecho: true, cerca, limite: 12 })
  const espera = async (que: string, segundos: number) =>
    (await piloto.hasta(que, segundos)) ? null : `never: ${que}; ${piloto.informe()}`
  /** Through the duct between the two grates. */
  const reptar = async (alNorte: boolean) => {
    await piloto.empujar(0, alNorte ? -1 : 1, 0.2)
    await piloto.pulsar('KeyG', 0.1)
    const alli = alNorte ? 'rig.position.z < -1.5' : 'rig.position.z > 1'
    const mal = await espera(`${alli} && !trabas.sinPad`, 10)
    if (!mal) await piloto.pulsar('KeyC', 0.1)
    return mal
  }
  const quien = (n: number) => `juego.ctx.guardias.find(g => g.nombre === ${n})`
  /** Stands, and will for so many ticks. */
  const para = (n: number, ticks: number) => `${quien(n)}.think.t3 === 2 && ${quien(n)}.pad.time > ${ticks}`
  const va = (n: number, desde: number, hasta: number) =>
    `(${quien(n)}.facedir > ${desde} && ${quien(n)}.facedir < ${hasta})`
  const [NORTE, OESTE] = [[1700, 2400] as const, [2700, 3400] as const]
  /** Nobody will look at the lift for the next ten seconds. */
  const libre = [
    // He stands at his gauges or leans on the railing, and will for a while.
    para(q.control, 300),
    // Away from the lift, below and above.
    `guardia(${q.foso}).x < 7 && (${va(q.foso, ...OESTE)} || ${va(q.foso, ...NORTE)})`,
    `(guardia(${q.galeria}).x < -4 || guardia(${q.galeria}).z < 0 || ${va(q.galeria, ...OESTE)})`,
    // On his way to the switch or before it, or back among his boxes.
    `(guardia(${q.deposito}).z < -1 && ${va(q.deposito, 900, 2400)} && (${quien(q.deposito)}.think.t3 !== 2 || ${para(q.deposito, 200)}) || guardia(${q.deposito}).x > 14.5 && guardia(${q.deposito}).z > 4)`,
  ].join(' && ')
  /** To the switch and back. */
  const apagar = async () =>
    (await esconderse()) ??
    // He leans on the railing, and has only just begun.
    (await espera(`guardia(${q.control}).x < 9 && ${para(q.control, 600)}`, 60)) ??
    (await reptar(true)) ??
    (await derecho(14, -6.4)) ??
    (await piloto.pulsar('KeyG', 0.1)) ??
    // Nobody may be found out for hearing Sabel to her end.
    (await piloto.pasar(6)) ??
    // The fuse of the camera over the red door.
    (await derecho(16.2, -6.4)) ??
    (await piloto.empujar(0, -1, 0.2)) ??
    (await piloto.pulsar('KeyG', 0.1)) ??
    (await derecho(q.x, -2)) ??
    (await derecho(q.x, -1.5, 0.25)) ??
    (await reptar(false)) ??
    (await esconderse()) ??
    (await espera(`guardia(${q.deposito}).z < -1`, 20))
  const cruzar = async () => {
    for (let i = 0; i < 5; i++) {
      const mal = await apagar()
      if (mal) return mal
      // It takes him a quarter of a minute, and the current comes back.
      if (await piloto.hasta(libre, 28)) return null
    }
    return `never a moment for the lift; ${piloto.informe()}`
  }
  const alPiso = async () =>
    (await piloto.ir({
      a: [[q.x - 0.2, 1.2, 0]],
      luego: [
        [0, q.x, 0, 1.4],
        [1, q.x - 0.35, 0, 0.9],
      ],
    })) ??
    (await cruzar()) ??
    (await derecho(15.6, 2.8)) ??
    (await derecho(11, 4)) ??
    (await derecho(8.8, 3.6)) ??
    (await derecho(8.4, 0)) ??
    (await derecho(6.3, 0)) ??
    (await espera('rig.position.y < -3.5', 12))
  return (
    // Whoever has been behind the floor before goes on from there.
    (__qvr.rig.position.x < 18 ? await alPiso() : null) ??
    (await derecho(22.9, 0)) ??
    (await piloto.empujar(1, 0, 0.2)) ??
    (await piloto.pulsar('KeyG', 0.2)) ??
    // Everybody goes to look at the silent pumps. Back up, and round behind them.
    (await derecho(17, 0)) ??
    // Whoever goes on from behind the floor hasn't brought the lift down: it comes to him, but not on his head.
    (await derecho(8.6, 0)) ??
    (await espera('din.elevadores[0].o.position.y < -3.5', 20)) ??
    (await derecho(6.3, 0)) ??
    (await espera('rig.position.y > -0.1', 12)) ??
    (await derecho(9.2, 0)) ??
    (await derecho(9.2, -5.8)) ??
    (await derecho(0, -5.8, 0.25)) ??
    (await derecho(0, -13))
  )
}

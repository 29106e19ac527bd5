// The truck road: sacks under the wheels of whoever drives up, and a step aside when the gunner has made up his mind.
import type { Page } from 'playwright-core'
import type { Participante } from '../../visor/jefes'
import type { Caza } from '../../visor/jefes/caravana/caza'
import { cortarEscena } from './cima'

export async function camino(pagina: Page): Promise<string | null> {
  return (await pagina.evaluate(defenderse)) ?? cortarEscena(pagina)
}

/** Runs in the page. */
async function defenderse(): Promise<string | null> {
  const { piloto, __qvr: q } = window
  const persigue = (j: Participante): j is Participante & { caza: Caza } => 'caza' in j
  const caza = q.jefes?.lista.find(persigue)?.caza
  if (!caza) return 'nobody hunts him'
  /** Heaps lie so far apart; where he stands to throw, and where no truck sweeps him over. */
  const [LADO, MONTON, SALVO] = [1.2, -2.6, 0.3]
  /** Any shorter time than a frame is one. */
  const CUADRO = 0.001
  const FIN = piloto.t + 150
  let elige = 1
  /** One frame towards a place. */
  const andar = async (x: number, z: number): Promise<boolean> => {
    const p = q.rig.position
    const llego = Math.hypot(p.x - x, p.z - z) < 0.2
    await (llego ? piloto.pasar(CUADRO) : piloto.empujar(x - p.x, z - p.z, CUADRO))
    return llego
  }
  while (!caza.acabada) {
    if (piloto.t > FIN) return 'the road has no end'
    if (q.trabas.muerte) return `dead: ${piloto.informe()}`
    const c = caza.camion
    if (c?.acto === 'apunta' && c.fija) {
      // Aside, and back at the next shot.
      elige = elige === 1 ? 2 : 1
      while (c.fija) await andar((elige - 1) * LADO, MONTON)
      continue
    }
    const aqui = await andar((elige - 1) * LADO, c?.acto === 'pita' || c?.acto === 'embiste' ? SALVO : MONTON)
    const viene = c && c.carril === elige && ['guiña', 'cambia', 'apunta', 'pita'].includes(c.acto)
    if (aqui && viene && caza.falta[elige] === 0 && !caza.hay(elige)) await piloto.pulsar('KeyG', 0.05)
  }
  return null
}

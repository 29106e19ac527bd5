// Odrel's hall: whoever watches the lamps turns his own valves against him, and isn't touched.
import type { Page } from 'playwright-core'
import type { Participante } from '../../visor/jefes'
import type { Pelea } from '../../visor/jefes/odrel/pelea'
import type { Etapa } from './partida'

/** From the hall's door to the stairs of the tower: he is beaten, or spoken to while he is on his knees. */
export const cima: Etapa['jugar'] = (pagina, hizo) => acabar(pagina, hizo, false)
export const cimaHablada: Etapa['jugar'] = (pagina, hizo) => acabar(pagina, hizo, true)

async function acabar(
  pagina: Page,
  hizo: Parameters<Etapa['jugar']>[1],
  hablando: boolean,
): Promise<string | null> {
  const ir = (z: number, hasta: string) =>
    pagina.evaluate(([a, si]) => window.piloto.ir({ a: [[0, a]], derecho: true, hasta: si, limite: 20 }), [
      z,
      hasta,
    ] as const)
  const salir = async () => (await ir(7, 'false')) ?? ir(13, "nivel?.id === 'torre'")
  if (hizo.includes('cima.odrel.odrelVencido')) return salir()
  const mal =
    (await ir(5.5, "jefes.lista.some(j => j.actor.tipo === 'ODREL' && j.fase > 0)")) ??
    (await pagina.evaluate(vencer, hablando))
  if (mal) return mal
  return (await cortarEscena(pagina)) ?? salir()
}

/** Something is over, and a scene about to begin: cuts it. */
export async function cortarEscena(pagina: Page): Promise<string | null> {
  if (!(await pagina.evaluate(() => window.piloto.hasta('demo.ocupada', 15)))) return 'no scene follows'
  return pagina.evaluate(saltarEscenas, 0.4)
}

/**
 * Scenes are cut with the player's own key, as they come. Others may follow within `calma` seconds. What the next stage
 * opens with stays.
 */
export async function saltarEscenas(calma: number): Promise<null> {
  const q = () => window.__qvr
  const aqui = q().nivel
  for (let quieto = 0; quieto < calma * 10 && q().nivel === aqui; quieto++) {
    if (q().demo?.ocupada || q().trabas.sinPad || q().trabas.jefe || q().trabas.cambiando) quieto = 0
    if (q().demo?.ocupada) await window.piloto.pulsar('Enter', 0.1)
    await window.piloto.pasar(0.1)
  }
  return null
}

/** Runs in the page. */
async function vencer(hablando: boolean): Promise<string | null> {
  const { piloto, __qvr: q } = window
  const pelea = (j: Participante): j is Participante & { lucha: Pelea } => 'lucha' in j
  const lucha = q.jefes?.lista.find(pelea)?.lucha
  if (!lucha) return 'no Odrel'
  const { planta, rejas, canales } = lucha
  /** Any shorter time than a frame is one. */
  const CUADRO = 0.001
  /** How long he needs to see something, s. */
  const REFLEJO = 0.3
  const VAPOR = 2
  const AGUA = 1.5
  const LLAVE = 2.8
  const [VIDA, FIN] = [q.juego?.vida ?? 0, piloto.t + 300]
  const DIAGONAL = Math.SQRT1_2
  const RUMBOS = [
    [0, 1],
    [DIAGONAL, DIAGONAL],
    [1, 0],
    [DIAGONAL, -DIAGONAL],
    [0, -1],
    [-DIAGONAL, -DIAGONAL],
    [-1, 0],
    [-DIAGONAL, DIAGONAL],
  ] as const

  const visto = new Map<object, number>()
  const sabe = (que: object, activo: boolean): boolean => {
    if (!activo) visto.delete(que)
    else if (!visto.has(que)) visto.set(que, piloto.t)
    return activo && piloto.t - (visto.get(que) ?? piloto.t) >= REFLEJO
  }
  const lejos = (a: { x: number; z: number }, x: number, z: number) =>
    Math.hypot(a.x / 1000 - x, a.z / 1000 - z)
  const peligro = (x: number, z: number): boolean =>
    rejas.some(
      (b, i) => sabe(b, b.estado !== 'quieta' && !b.ajena) && lejos(planta.rejas[i]!, x, z) < VAPOR,
    ) ||
    canales.some((b, i) => {
      const c = planta.canales[i]!
      return sabe(b, b.estado !== 'quieta') && Math.abs(c.x / 1000 - x) < AGUA && z < c.hasta / 1000 + 0.3
    }) ||
    (sabe(lucha.p, lucha.hace === 'alza' || lucha.hace === 'pega') &&
      lucha.fase === 3 &&
      lejos(lucha.p, x, z) < LLAVE)

  /** One frame on the way there, round what is dangerous; away from it first of all. */
  const andar = async (a: { x: number; z: number }): Promise<void> => {
    const { x, z } = q.rig.position
    const paso = Math.min(0.6, Math.hypot(a.x / 1000 - x, a.z / 1000 - z))
    const cuesta = (dx: number, dz: number) => {
      const [u, v] = [x + dx * paso, z + dz * paso]
      const choca = dx || dz ? q.juego?.muros.rayo(x, 0.5, z, dx, 0, dz, 0.6, 1) !== Infinity : false
      const luego = [0.3, 0.9, 1.7].filter(d => peligro(x + dx * d, z + dz * d)).length
      return Math.hypot(a.x / 1000 - u, a.z / 1000 - v) + (choca ? 200 : 0) + luego * 20
    }
    let mejor: readonly [number, number] = [0, 0]
    let menos = cuesta(0, 0)
    for (const r of RUMBOS) {
      const c = cuesta(r[0], r[1])
      if (c < menos) [mejor, menos] = [r, c]
    }
    const [dx, dz] = mejor
    await (dx || dz ? piloto.empujar(dx, dz, CUADRO) : piloto.pasar(CUADRO))
  }

  while (lucha.sigue) {
    if (piloto.t > FIN) return `Odrel is still there: ${lucha.fase} ${lucha.vida}`
    if ((q.juego?.vida ?? 0) < VIDA) return `hurt in phase ${lucha.fase}, ${piloto.informe()}`
    const oscuro = lucha.fase === 3
    const i = oscuro ? 1 : lucha.viva
    const rueda = planta.ruedas[i]
    const { x, z } = q.rig.position
    // In the dark he has come down from his gallery.
    if (hablando && oscuro && lucha.caido) await andar(lucha.p)
    else if (!rueda) await andar({ x: 2300, z: 2600 })
    else if (lejos(rueda, x, z) > 0.3 || peligro(x, z)) await andar(rueda)
    // On his knees he is out of the fight for a while.
    else if (lucha.caido) await piloto.pasar(CUADRO)
    else if (oscuro && lejos(lucha.p, planta.rejas[i]!.x / 1000, planta.rejas[i]!.z / 1000) > 1.9)
      await piloto.pasar(CUADRO)
    else {
      // Face to the wall.
      await piloto.empujar(x, z, 0.08)
      await piloto.pulsar('KeyG', 0.05)
    }
  }
  return null
}

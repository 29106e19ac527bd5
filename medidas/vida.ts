// What a busy stage costs: 24 birds, 48 footprints, 8 glows and 16 pools, in ticks and in draw calls.
import { Object3D, Vector3 } from 'three'
import { abrirCongelada, fotografiar, type Punto } from '../pruebas/congelada'
import { actorPrueba, Maqueta } from '../visor/actores_extra/maqueta'
import type { Actor, Punto3, Zqc } from '../visor/comun/tipos_nivel'
import { conSitio } from './comun/paginas'
import { media } from './comun/reglas'

const TICS = 3000

/**
 * Flat list of x, y, z triples in rows of four, 2000 apart. For i = 5 the place is x = 1 × 2000 −
 * 3000 = −1000 and z = −1000.
 */
const en = (n: number, y: number): number[] =>
  Array.from({ length: n }, (_, i) => [(i % 4) * 2000 - 3000, y, Math.floor(i / 4) * 2000 - 3000]).flat()

const BANDADA = actorPrueba('ELEVCROW', {
  n: [24],
  p: [-6000, 2000, -6000, 6000, 5000, 6000],
  q: [-2000, 3000, 0, 2000, 3000, 0],
})
const QUIETOS: Actor[] = [
  actorPrueba('EMITTER', { p: en(8, 2500) }),
  actorPrueba('BLOOD_POOL', { p: en(16, 0), s: Array(16).fill(500), c: [90, 90, 90], u: [2] }),
]
const HUELLAS = actorPrueba('ASIATOKUN')

/** Soft ground everywhere. */
const caja: [Punto3, Punto3] = [
  [-90_000, -2000, -90_000],
  [90_000, 2000, 90_000],
]
/**
 * One trap box covers the whole ground, so a walker anywhere within 90000 of the middle treads on
 * it.
 */
const BLANDO: Zqc = {
  grupos: [{ paredes: [], pisos: [], triggers: [{ tipo: 'trap', nombre: 'asiato', caja }] }],
  zonas: [],
  rutas: [],
}

const tic = (m: Maqueta): number => media(TICS, () => m.ticks())

async function ticks(): Promise<Record<string, number>> {
  const m = new Maqueta()
  const hueso = () => {
    const h = new Object3D()
    h.name = 'hueso_0'
    return new Object3D().add(h)
  }
  // The 36 numbers are 12 frames of three for the single bone that the answer below declares; more
  // bones would need a longer list.
  const clip = { n: 0, cuadros: 12, rot: Array(36).fill(0), altura: Array(12).fill(0), ciclo: true }
  const clips = Object.fromEntries([0, 4, 5, 6, 7, 9, 10].map(n => [`anim ${n}`, clip]))
  const pedir = globalThis.fetch
  globalThis.fetch = async url =>
    String(url).includes('crow') ? Response.json({ huesos: 1, clips }) : new Response(null, { status: 404 })
  // A new tree for each load, since an Object3D can have just one parent.
  m.E.ctx.cargar = async () => hueso()
  m.E.ctx.zqc = () => BLANDO
  for (const a of QUIETOS) await m.E.crear(a)
  // The three figures are running totals: nothing is removed between them, so the cost of the
  // footprints is the second minus the first.
  const quietos = tic(m)
  await m.E.crear(HUELLAS)
  // He walks for ever, and all places for prints are taken.
  let x = 0
  // The bound original must be taken before ticks is replaced, or the replacement would call
  // itself without end.
  const andar = m.ticks.bind(m)
  m.ticks = n => {
    // He moves 0.13 a tick and jumps back at 40, about every 308 ticks. He goes on walking while
    // the birds are timed.
    m.orvek = new Vector3((x += 0.13) % 40, 0, 0)
    andar(n)
  }
  const huellas = tic(m)
  await m.E.crear(BANDADA)
  const todo = tic(m)
  m.E.destruir()
  globalThis.fetch = pedir
  return {
    'tick of 8 glows and 16 pools (ms)': quietos,
    'with 48 footprints (ms)': huellas,
    'with 24 birds (ms)': todo,
  }
}

async function dibujos(): Promise<Record<string, number>> {
  return conSitio(async (navegador, url) => {
    const { pagina } = await abrirCongelada(navegador, `${url}visor/?esc=prueba`)
    const [ojo, mira]: [Punto, Punto] = [
      [0, 30, 18],
      [0, 0, 0],
    ]
    const llamadas = async () => (await fotografiar(pagina, ojo, mira)).llamadas
    const crear = (...todos: Actor[]) =>
      pagina.evaluate(
        `Promise.all(${JSON.stringify(todos)}.map(a => __qvr.din.extras.crear(a))).then(() => 0)`,
      )
    const nada = await llamadas()
    await crear(...QUIETOS)
    const quietos = await llamadas()
    await crear(HUELLAS)
    // Takes the last actor made, so HUELLAS must have been created just before. The 48 prints lie
    // a quarter apart in x, from −6 to 5.75.
    await pagina.evaluate(`{
      const h = __qvr.din.extras.actores.at(-1)
      for (let i = 0; i < 48; i++) h.pisar(__qvr.rig.position.clone().setX(i / 4 - 6).setZ(0), 0, 0)
    }`)
    const huellas = await llamadas()
    await crear(BANDADA)
    // Again the last actor, now the flock: its birds are all set to height 3 before the picture is
    // counted.
    await pagina.evaluate('{ for (const p of __qvr.din.extras.actores.at(-1).pajaros) p.o.position.y = 3 }')
    // Unlike the tick figures these are differences, each count less the one before it.
    return {
      'draw calls of 8 glows and 16 pools': quietos - nada,
      'of 48 footprints': huellas - quietos,
      'of 24 birds': (await llamadas()) - huellas,
    }
  })
}

export const medir = async (): Promise<Record<string, number>> => ({
  ...(await ticks()),
  ...(await dibujos()),
})

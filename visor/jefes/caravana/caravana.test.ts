/*
 * Plays the chase without a stage and checks what it owes the player: care keeps him unhurt, blows
 * are announced, and the road ends by itself. `correr` steps a bare `Caza`, lets a callback place
 * the player before each step, and logs acts, wounds and rammings by the chase's own count `t`, so
 * that the time between them can be measured. One test puts the whole `Caravana` into a mock-up
 * instead, to see how the end is told and how another participant is stepped.
 */
import { Group } from 'three'
import { describe, expect, it, vi } from 'vitest'
import { actorPrueba, montarJefes } from '../maqueta'
import { Recursos, type V, V3 } from '../persecucion/jeep_base'
import type { Acto } from './camion'
import { Caravana } from './caravana'
import { Caza, type OyenteCaza } from './caza'
import { CARRILES, mm, PLATAFORMA } from './medidas'
import { SUCESO } from './mensajes'

const SEGUNDO = 30

interface Juego {
  caza: Caza
  pies: V
  postura: number
  /** Acts of the trucks with the step in which they began. */
  actos: [Acto, number][]
  /** Steps in which the player was hit by shots, and by a truck. */
  tiros: number[]
  golpes: number[]
}

/** Plays on until the end; `jugar` moves him before each step. */
function correr(jugar: (j: Juego) => void, dificultad = 1, max = 120 * SEGUNDO): Juego {
  vi.useFakeTimers()
  const fin = vi.fn()
  const oyente: OyenteCaza = {
    actua: a => j.actos.push([a, j.caza.t]),
    dispara() {},
    herido: () => j.tiros.push(j.caza.t),
    choca: cerca => cerca && j.golpes.push(j.caza.t),
    golpeado() {},
    moja() {},
    revienta() {},
    fin,
  }
  const caza = new Caza(dificultad, oyente, { rec: new Recursos({}), raiz: new Group() })
  const j: Juego = { caza, pies: V3(), postura: 0, actos: [], tiros: [], golpes: [] }
  caza.empezar()
  for (let t = 0; t < max && !caza.acabada; t++) {
    jugar(j)
    caza.paso(j.pies, j.postura)
  }
  // `fin` comes exactly once, with the number of floating trucks, if the chase has ended, and not
  // at all if `max` cut it short.
  expect(fin.mock.calls).toEqual(caza.acabada ? [[caza.flotan]] : [])
  caza.soltar()
  vi.useRealTimers()
  return j
}

const ADELANTE = mm(0.5)
/**
 * At -2.8 m he stands in the part that a ramming truck sweeps, which ends at -1.3 m; `ADELANTE`
 * lies beyond it. At 3.2 m a second he is out after about 14 steps.
 */
const COLA = mm(PLATAFORMA.cola + 0.6)
const ANDA = mm(3.2 / SEGUNDO)
/**
 * `Math.min` lets the last pace land exactly on the goal, because the careful player compares
 * places with `===`.
 */
const hacia = (p: V, x: number, z: number) => {
  p.x += Math.sign(x - p.x) * Math.min(ANDA, Math.abs(x - p.x))
  p.z += Math.sign(z - p.z) * Math.min(ANDA, Math.abs(z - p.z))
}

describe('the truck road', () => {
  it.each([-1, 1, 3])(
    'a careful player gets off unhurt, and both trucks float; difficulty %i',
    dificultad => {
      // Throws when a truck is busy with him, then ducks, or runs to the front when it hoots.
      const j = correr(yo => {
        const { caza, pies } = yo
        const c = caza.camion
        const embiste = c?.acto === 'pita' || c?.acto === 'embiste'
        const tira = c?.acto === 'apunta' || c?.acto === 'tira'
        // Half the lane's offset is where a sack is in its first step: 0.45 + 0.55 / 11 = 0.5.
        const lado = c ? mm(CARRILES[c.carril] * 0.5) : 0
        if (c && pies.x === lado && pies.z === COLA && c.t === 6 && (embiste || tira)) caza.echar(c.carril)
        yo.postura = (tira && c.t > 12) || caza.sis.balas.length ? 1 : 0
        hacia(pies, lado, embiste && c.t > 6 ? ADELANTE : COLA)
      }, dificultad)
      expect(j.caza.flotan).toBe(2)
      expect([j.tiros, j.golpes]).toEqual([[], []])
      // The road alone lasts 95 s, so an end before 90 means that the trucks were beaten, not that
      // time ran out.
      expect(j.caza.t / SEGUNDO).toBeGreaterThan(25)
      expect(j.caza.t / SEGUNDO).toBeLessThan(90)
    },
  )

  it('who stands still at the tailgate is shot and run over, but never without a warning', () => {
    const j = correr(({ pies }) => {
      pies.z = COLA
    }, 3)
    expect(j.tiros.length).toBeGreaterThan(3)
    expect(j.golpes.length).toBeGreaterThan(1)
    const antes = (t: number, ...de: Acto[]) =>
      t - Math.max(...j.actos.filter(([a, s]) => de.includes(a) && s <= t).map(([, s]) => s))
    for (const t of j.tiros) expect(antes(t, 'apunta')).toBeGreaterThanOrEqual(27)
    for (const t of j.golpes) expect(antes(t, 'pita')).toBeGreaterThanOrEqual(27)
  })

  it('shots pass over whoever ducks; behind the cabin the road ends without a fight', () => {
    const j = correr(j => {
      j.pies.z = ADELANTE
      j.postura = 1
    })
    expect([j.tiros, j.golpes, j.caza.flotan]).toEqual([[], [], 0])
    // The truck is told to give up at 95 s, and the chase ends once it has gone; this leaves it 15
    // s.
    expect(j.caza.t / SEGUNDO).toBeLessThan(110)
  })

  it.each([
    [false, [[5, [SUCESO.fin, 0]]]],
    [true, []],
  ])('is over for whoever lives to see its end; dead: %s', async (muere, dicho) => {
    const procGuion = vi.fn()
    const { juego, mgr, poner } = montarJefes({ ctx: { procGuion } })
    const j = mgr.agregar(new Caravana(actorPrueba('CARAVANA', { opts: { e: [{ proc: 5 }] } }), mgr))
    j.listo = true
    // Somebody else takes part: he moves by what the world moves in this step.
    const visto: unknown[] = []
    const act = () => visto.push([mgr.__jeepSis?.frame, mgr.__jeepSis?.pos.z])
    Object.assign(await poner(), { esJeep: true, act })
    j.fin()
    juego.muerto = muere
    // `fin` starts a countdown of 60 steps, so 70 are enough; it stands still while the player is
    // dead.
    for (let i = 0; i < 70; i++) mgr.cuadro()
    expect(procGuion.mock.calls).toEqual(dicho)
    // Each step takes over the speed that the one before has set, and the world gains 2 a step:
    // step 1 still has 0, step 2 has -2.
    expect(visto.slice(1, 4)).toEqual([
      [2, -2],
      [3, -4],
      [4, -6],
    ])
  })

  it('leaves nothing', () => {
    const { caza } = correr(
      ({ caza, pies }) => {
        pies.z = COLA
        caza.echar(1)
      },
      1,
      20 * SEGUNDO,
    )
    const { sis } = caza
    expect([sis.actores, sis.balas, sis.fx]).toEqual([[], [], []])
    expect(sis.blancos).toHaveLength(1)
  })
})

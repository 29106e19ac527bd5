// Odrel's fight in his real hall, without a picture: it is fair, and it can be won and lost.
import { beforeAll, describe, expect, it } from 'vitest'
import { FASE, type Mal, type Oyente, Pelea, type Pies, VIDA } from '../../../visor/jefes/odrel/pelea'
import { leerPlanta } from '../../../visor/jefes/odrel/planta'
import { escenario } from '..'
import { CIMA, LUGARES, RADIO } from './nombres'

/** How far he runs in a step, mm; and how long he needs to see something, in steps. */
const CORRE = 3250 / 30
/**
 * Nine steps at 30 a second are 0.3 s.
 */
const REFLEJO = 9
const MINUTO = 30 * 60

beforeAll(() => void escenario('cima'))

/**
 * Plays the fight one step at a time, 30 to the second, in millimetres. conCabeza picks a goal and
 * may turn a wheel, ir moves pies, and paso lets the fight advance and records blows; a test that
 * wants him to stand still calls paso alone.
 */
class Partida {
  readonly pies: Pies = { x: 0, y: 0, z: LUGARES.valvulas[0].p[2] * 1000 }
  readonly pelea: Pelea
  readonly golpes: Mal[] = []
  /** Steps from each warning to its blow. */
  readonly avisos: number[] = []
  readonly fases: number[] = []
  private readonly avisado = new Map<string, number>()
  /** Dangers as he knows them: by where, and since when. */
  private readonly visto = new Map<object, number>()
  private invencible = 0
  t = 0

  constructor() {
    const oye: Oyente = {
      avisa: (que, i) => void this.avisado.set(`${que}${i}`, this.t),
      // An opening without a warning counts as 0 steps of notice, so it would fail the test on
      // fairness instead of being passed over. Kind and number make the key together, so that a
      // grate and a sluice with the same number don't share one.
      abre: (que, i) => void this.avisos.push(this.t - (this.avisado.get(`${que}${i}`) ?? this.t)),
      cierra() {},
      presion() {},
      alcanzado() {},
      alPasar: f => void this.fases.push(f),
    }
    const odrel = escenario('cima').nivel.actores.find(a => a.tipo === 'ODREL')
    this.pelea = new Pelea(leerPlanta(odrel?.opts ?? {}), oye)
    this.pelea.empezar()
  }

  /** Would it hurt to stand there, as far as he has seen by now? */
  private peligro(x: number, z: number): boolean {
    const { planta, rejas, canales, p, hace, fase } = this.pelea
    // Keeps the step in which he first noticed b, and says yes from 9 steps later on: what he
    // notices at step 100 he avoids from 109. Once b is over it is forgotten, so the next time
    // costs him the same delay. It has to stand before the distance check, so that a danger is
    // noticed from afar as well.
    const sabe = (b: object, activo: boolean) => {
      if (!activo) this.visto.delete(b)
      else if (!this.visto.has(b)) this.visto.set(b, this.t)
      return activo && this.t - (this.visto.get(b) ?? this.t) >= REFLEJO
    }
    const vapor = rejas.some((b, i) => {
      const r = planta.rejas[i]
      return sabe(b, b.estado !== 'quieta' && !b.ajena) && Math.hypot(r.x - x, r.z - z) < 1900
    })
    const agua = canales.some((b, i) => {
      const c = planta.canales[i]
      return sabe(b, b.estado !== 'quieta') && Math.abs(c.x - x) < 1450 && z < c.hasta + 200
    })
    const golpea = sabe(p, hace === 'alza' || hace === 'pega') && Math.hypot(p.x - x, p.z - z) < 2700
    return vapor || agua || (golpea && fase === FASE.llave)
  }

  /** Towards a place, round what is dangerous; away from it first of all. */
  ir(a: { x: number; z: number }): void {
    const { pies } = this
    // Costs are the mm of way left plus fines. Within the hall, the way and three bad outlooks
    // stay below 1e5 (about 2e4 + 6e4), so a harmless step beats waiting. A step into danger costs
    // over 5e5: worse than standing where it is quiet (1e5), better than staying in danger (1e6).
    let mejor = { x: pies.x, z: pies.z, cuesta: this.peligro(pies.x, pies.z) ? 1e6 : 1e5 }
    for (let k = 0; k < 24; k++) {
      const g = (k / 24) * Math.PI * 2
      const [dx, dz] = [Math.sin(g), Math.cos(g)]
      const [x, z] = [pies.x + dx * CORRE, pies.z + dz * CORRE]
      if (Math.hypot(x, z) > (RADIO - 0.5) * 1000) continue
      const lejos = [300, 900, 1700].filter(d => this.peligro(pies.x + dx * d, pies.z + dz * d)).length
      const cuesta = Math.hypot(a.x - x, a.z - z) + (this.peligro(x, z) ? 5e5 : 0) + lejos * 2e4
      if (cuesta < mejor.cuesta) mejor = { x, z, cuesta }
    }
    if (Math.hypot(a.x - pies.x, a.z - pies.z) < CORRE && mejor.cuesta >= 1e4) return
    pies.x = mejor.x
    pies.z = mejor.z
  }

  paso(): void {
    this.t++
    this.pelea.paso(this.pies)
    // For 100 steps after a blow the fight isn't asked, or one jet could count as many blows.
    const mal = this.invencible > 0 ? null : this.pelea.alcanza(this.pies)
    if (this.invencible > 0) this.invencible--
    if (!mal) return
    this.golpes.push(mal)
    this.invencible = 100
  }

  /** Does what the lamps say: runs to the wheel that shakes, and in the dark waits at one until Odrel comes. */
  conCabeza(): void {
    const { pelea, pies } = this
    const { planta, viva, fase, p } = pelea
    // In the dark he uses wheel 1 whatever viva says. Before that, viva is below 0 while no wheel
    // has pressure, which gives no rueda, and he waits at a spot beyond the reach that peligro
    // gives to water and steam.
    const i = fase === FASE.llave ? 1 : viva
    const rueda = planta.ruedas[i]
    if (rueda) {
      this.ir(rueda)
      const llego = Math.hypot(rueda.x - pies.x, rueda.z - pies.z) < 700
      const reja = planta.rejas[i]
      // He holds back until Odrel is within 1900 mm of the grate before that wheel, the reach that
      // peligro counts for steam.
      const espera = fase === FASE.llave && Math.hypot(reja.x - p.x, reja.z - p.z) > 1900
      if (llego && !espera) pelea.girar(i)
    } else this.ir({ x: 2300, z: 2600 })
    this.paso()
  }
}

describe('Odrel', () => {
  it('is beaten unarmed by whoever watches the lamps, without a scratch', () => {
    const j = new Partida()
    while (j.pelea.sigue && j.t < 5 * MINUTO) j.conCabeza()
    expect(j.pelea.fase).toBe(FASE.vencido)
    expect(j.fases).toEqual([FASE.vapor, FASE.agua, FASE.llave, FASE.vencido])
    expect(j.golpes).toEqual([])
    expect(j.t).toBeGreaterThan(0.7 * MINUTO)
  })

  it('warns at least 0.8 s before each blow, and reaches whoever stands still with each of his three ways', () => {
    const j = new Partida()
    for (const [fase, p] of [
      [FASE.vapor, LUGARES.vapor[1]],
      [FASE.agua, [LUGARES.canales.todos[0].x, 0, 0]],
      [FASE.llave, [0, 0, 4]],
    ] as const) {
      j.pies.x = p[0] * 1000
      j.pies.z = p[2] * 1000
      // All three rounds share one fight, so the count before each tells a new blow from the
      // earlier ones.
      const antes = j.golpes.length
      while (j.golpes.length === antes && j.t < 5 * MINUTO) j.paso()
      expect(j.pelea.fase).toBe(fase)
      // Loss of life moves him on to the next phase; the last one is left alone, as the fight
      // would end.
      while (j.pelea.fase === fase && fase !== FASE.llave) j.pelea.herir(VIDA / 6)
    }
    expect(j.golpes).toEqual(['vapor', 'agua', 'llave'])
    expect(Math.min(...j.avisos)).toBeGreaterThanOrEqual(24)
  })

  it('listens on his knees to who has the ledger and comes near; nobody else gets a word', () => {
    for (const trae of [true, false]) {
      const j = new Partida()
      j.pelea.escucharia = trae
      while (!j.pelea.caido && j.t < MINUTO) j.conCabeza()
      const { p } = j.pelea
      Object.assign(j.pies, { x: p.x + 900, y: LUGARES.odrel[1] * 1000, z: p.z + 300 })
      for (let t = 0; t < 70; t++) j.paso()
      expect(j.pelea.fase).toBe(trae ? FASE.hablado : FASE.vapor)
    }
  })

  it('meets whoever comes up to his gallery, and goes back to his levers', () => {
    const j = new Partida()
    const [x, y, z] = LUGARES.odrel.map(v => v * 1000)
    Object.assign(j.pies, { x: x - 4500, y, z })
    while (!j.golpes.length && j.t < MINUTO) j.paso()
    expect(j.golpes).toEqual(['llave'])
    j.pies.y = 0
    while (j.pelea.viva < 0 && j.t < 2 * MINUTO) j.paso()
    expect(Math.hypot(j.pelea.p.x - x, j.pelea.p.z - z)).toBeLessThan(100)
  })

  it('can be shot, but each of his three ways to fight comes', () => {
    const j = new Partida()
    for (let n = 0; j.pelea.sigue && n < 200; n++) {
      j.pelea.herir(VIDA)
      j.paso()
    }
    expect(j.fases).toEqual([FASE.vapor, FASE.agua, FASE.llave, FASE.vencido])
  })

  it('a wheel without pressure does nothing', () => {
    const j = new Partida()
    while (j.pelea.viva < 0) j.paso()
    const { viva } = j.pelea
    // The dead wheels are tried before the live one, so that the 5/6 below also shows that they
    // took no life.
    expect(CIMA.zonas.valvulas.map((_, i) => i !== viva && j.pelea.girar(i))).not.toContain(true)
    expect(j.pelea.girar(viva)).toBe(true)
    expect(j.pelea.vida).toBe((VIDA * 5) / 6)
  })
})

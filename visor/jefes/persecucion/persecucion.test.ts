/*
 * Checks the chase kit by running its parts step by step without a renderer and comparing
 * whole-number results. Each case builds its own system, whose lists of boxes, effects and bullets
 * the kit's functions read and change. Time passes just when a case calls `cuadroEfectos` or
 * `cuadroBalas`, so lives and ranges can be counted exactly in steps. Pictures and models come
 * from empty or faked loaders, and the few cases that replace timers or spy on shared objects put
 * them back for those that follow.
 */
import { BoxGeometry, Group, Mesh, type Object3D, Sprite, Texture, TextureLoader } from 'three'
import { afterEach, describe, expect, it, vi } from 'vitest'
import { esqueleto, movimientos } from '../maqueta'
import {
  BalaJeep,
  Blanco,
  Cuerpo,
  chispa,
  conflicto,
  cuadroBalas,
  cuadroEfectos,
  dir2,
  dirAng,
  efecto,
  enLineaBlancos,
  explosion,
  fase,
  fogonazo,
  fuego,
  humo,
  LADO,
  nearExp,
  nearTime,
  nuevoSistema,
  P,
  powerTarget,
  pushTarget,
  Recursos,
  randRango,
  rotar,
  type Sistema,
  soltarSistema,
  T,
  type V,
  V3,
} from './jeep_base'

const TODO = T.POWER | T.PUSH | T.SEEK
/**
 * `tam` is half an edge: a box of 100 at z 500 reaches from 400 to 600. The sizes go in with the
 * constructor, the place only with `mover`.
 */
const caja = (sis: Sistema, lado: number, p: V, tam = 100, clase = TODO): Blanco => {
  const b = new Blanco(sis, clase, lado, V3(tam, tam, tam))
  b.mover(p)
  return b
}
/**
 * `f` sees the state after the effects of step `t` have run; `t` counts from 1, as an effect's own
 * `t` does.
 */
const pasos = (sis: Sistema, n: number, f: (t: number) => void = () => {}) => {
  for (let t = 1; t <= n; t++) {
    cuadroEfectos(sis)
    f(t)
  }
}
/** Steps for which something is there. */
const dura = (sis: Sistema, hay: () => boolean, max = 400): number => {
  // `max` ends the loop for an effect that would never go; the answer is then `max` itself, which
  // the comparison shows as a wrong length.
  let n = 0
  while (hay() && n < max) {
    cuadroEfectos(sis)
    n++
  }
  return n
}

describe('numbers', () => {
  it('approaches, headings and turns', () => {
    // For one step on the way, `nearTime` divides 4096 by 2 and covers 100 · 2048 / 4096 = 50;
    // with 0 it is there at once.
    expect([nearExp(0, 5, 8), nearExp(0, 100, 8), nearTime(0, 100, 1), nearTime(0, 100, 0)]).toEqual([
      5, 12, 50, 100,
    ])
    // 4000 and −96 are the same heading, a full 4096 apart, but −96 lies 196 from 100 and 4000
    // lies 3900 from it. `dir2` wraps instead to 0..4095, so −x gives 3072 and not −1024.
    expect([fase(4000, 100), dir2(V3(1)), dir2(V3(0, 0, -1)), dir2(V3(-1)), randRango(1)]).toEqual([
      -96, 1024, 2048, 3072, 0,
    ])
  })
  it('a direction from two angles is (0, 0, 1) turned by them', () => {
    // The roll has to be 0, as `dirAng` knows only pitch and yaw. Both ways multiply different
    // sines and cosines, so they agree just to rounding.
    const [a, b] = [dirAng(300, 700, 2), rotar(V3(300, 700, 0), V3(0, 0, 2))]
    for (const e of ['x', 'y', 'z'] as const) expect(a[e]).toBeCloseTo(b[e])
    expect(dirAng(300, 0).y).toBeLessThan(0)
  })
})

describe('boxes', () => {
  it('meet when they touch and share no side', () => {
    const sis = nuevoSistema()
    const en = (lado: number, x = 0) => caja(sis, lado, V3(x, x, x))
    // Two halves of 100 reach 200, and touching counts as meeting; one millimetre more is a gap.
    expect(conflicto(en(1), en(2, 200))).toBe(true)
    expect(conflicto(en(1), en(2, 201))).toBe(false)
    // Sides are bits: 1 and 2 have none in common and meet, 3 shares one with both and meets just
    // side 0, which shares none even with itself.
    const de = (l: number) => [0, 1, 2, 3].filter(o => conflicto(en(l), en(o)))
    expect([de(0), de(1), de(3)]).toEqual([[0, 1, 2, 3], [0, 2], [0]])
  })

  // Columns: the attacker's mode and strength, the mode of the others, their strength before and
  // after, what the attacker spends and what it has left. Worn down: 50 against 30 leaves −20 and
  // 20, then 20 against 30 leaves 10 and −10. The third stays at 30, and 60 is what the attacker
  // lost, not what it dealt.
  it.each([
    ['constant', P.CONST, 64, P.DECREASE, [100, 100], [36, 36], 0, 64],
    ['worn down', P.DECREASE, 50, P.DECREASE, [30, 30, 30], [-20, 10, 30], 60, -10],
    ['weaker than a threshold', P.CONST, 64, P.THRESHOLD, [100], [100], 0, 64],
    ['as strong as it', P.CONST, 100, P.THRESHOLD, [100], [0], 0, 100],
    ['only once', P.ONCE, 20, P.DECREASE, [100, 100], [80, 100], 20, 0],
  ])('an attacker that is %s', (_, modo, fuerza, otro, antes, despues, gasta, queda) => {
    const sis = nuevoSistema()
    const t = caja(sis, LADO.ORVEK, V3()).power(modo, 1, fuerza, 0)
    // All stand in the same place, so the order in which they are made decides who is hit while
    // there is still power.
    const v = antes.map(n => caja(sis, LADO.ENEMIGO, V3()).power(otro, 0, n, 0))
    // Spent power doesn't hurt any more.
    const dado = powerTarget(sis, t)
    expect([dado, t.vital]).toEqual([gasta, queda])
    expect(v.map(b => b.vital)).toEqual(despues)
    expect(v.map(b => b.damage)).toEqual(antes.map((n, i) => n - despues[i]))
  })

  it('a blast throws off from its middle, and tells the owner, who may take himself out', () => {
    const sis = nuevoSistema()
    const dados: Blanco[] = []
    const dueño = {
      // Taking a box out during the call changes the list that is being gone through; the second
      // one must still get its turn.
      alGolpe(v: Blanco) {
        dados.push(v)
        v.liberar()
      },
    }
    const v = [V3(0, 0, 50), V3(50)].map(p => {
      const b = new Blanco(sis, T.POWER, LADO.ENEMIGO, V3(90, 90, 90), dueño)
      b.mover(p)
      return b
    })
    const t = caja(sis, LADO.ORVEK, V3()).power(P.CONST | P.EXPLODE, 2, 10, 0, V3(100, 7, 7))
    powerTarget(sis, t)
    // The push has the length of the vector's x, 100, and points from the blast's middle to each
    // box; the 7s leave no trace. It can still be read after the box has left the list.
    expect(v.map(b => b.force)).toEqual([V3(0, 0, 100), V3(100, 0, 0)])
    expect([dados, sis.blancos]).toEqual([v, [t]])
  })

  it('are pushed apart by half their depth, never by those who have a side', () => {
    const sis = nuevoSistema()
    const muro = new Blanco(sis, T.PUSH, LADO.NINGUNO, V3(365, 200, 900))
    const t = new Blanco(sis, T.PUSH, LADO.ORVEK, V3(365, 200, 900))
    t.mover(V3(-500))
    expect(pushTarget(sis, t)).toBe(1)
    // Half widths of 365 + 365 less the distance of 500 leave a depth of 230, so each gives way by
    // 115, in opposite directions.
    expect([t.offset, muro.offset]).toEqual([V3(-115), V3(115)])
    muro.set(T.PUSH, LADO.ENEMIGO, V3(365, 200, 900))
    t.damaged = 0
    expect(pushTarget(sis, t)).toBe(0)
  })

  it('on a way: the nearest counts, whatever its place in the list', () => {
    const sis = nuevoSistema()
    // The farther box is made first, so taking the first hit in the list would give the wrong one.
    caja(sis, LADO.ENEMIGO, V3(0, 0, 900))
    const cerca = caja(sis, LADO.ENEMIGO, V3(30, 20, 500))
    caja(sis, LADO.ORVEK, V3(0, 0, 300))
    // Nearer than `cerca`, but without `T.SEEK`; the box before it is of the seeker's own side.
    // Neither may stop the line.
    caja(sis, LADO.ENEMIGO, V3(0, 0, 300), 100, T.POWER)
    const ver = (de: V, a: V) => enLineaBlancos(sis, de, a, LADO.ORVEK)
    // The near face of `cerca` is at 500 − 100 = 400. A line that starts inside it, at 450,
    // answers with its own start; one that ends at 390 falls short, and one at x 400 passes the
    // edge at 130.
    expect(ver(V3(), V3(0, 0, 2000))).toEqual({ p: V3(0, 0, 400), blanco: cerca })
    expect(ver(V3(0, 0, 450), V3(0, 0, 2000))).toEqual({ p: V3(0, 0, 450), blanco: cerca })
    expect(ver(V3(), V3(0, 0, 390))).toBeNull()
    expect(ver(V3(400), V3(400, 0, 2000))).toBeNull()
  })
})

describe('effects', () => {
  const montar = () => ({ sis: nuevoSistema(), rec: new Recursos({}), raiz: new Group() })

  it('run their steps and drift with the world when they belong to it', () => {
    const { sis, raiz } = montar()
    sis.pos = V3(0, 0, 500)
    const dichos: number[] = []
    const fin = vi.fn()
    const [de, nuestro] = [new Group(), new Group()]
    efecto(sis, raiz, de, 2, t => dichos.push(t), { p: V3(), mundo: true, fin })
    efecto(sis, raiz, nuestro, 3, null, { p: V3(100) })
    pasos(sis, 2)
    expect([dichos, fin.mock.calls.length, raiz.children]).toEqual([[1, 2], 1, [nuestro]])
    // Two steps of 500 are 1000 chase millimetres, or 2 m of the scene. The other doesn't belong
    // to the world and keeps its 0.2 m.
    expect([de.position.z, nuestro.position.z, nuestro.position.x]).toEqual([2, 0, 0.2])
  })

  it('last as long as they should', () => {
    const largo = (f: typeof chispa): number => {
      const { sis, rec, raiz } = montar()
      f(sis, rec, raiz, V3())
      const n = dura(sis, () => sis.fx.length > 0)
      expect(raiz.children).toEqual([])
      return n
    }
    // Smoke takes 150 + 80 + 1 steps and fire 30 + 40 + 1: the emitting, the longest life, and one
    // more.
    expect(
      [
        fogonazo,
        chispa,
        explosion,
        (...[s, r, g, p]: Parameters<typeof humo>) => humo(s, r, g, p),
        (...[s, r, g, p]: Parameters<typeof fuego>) => fuego(s, r, g, p),
      ].map(largo),
    ).toEqual([2, 4, 28, 231, 71])
  })

  it('smoke comes in puffs that live longer, then shorter', () => {
    const { sis, rec, raiz } = montar()
    humo(sis, rec, raiz, V3())
    const humos = raiz.children[0]?.children ?? []
    const visible = (o: Object3D) => o instanceof Sprite && o.visible
    // A picture that wasn't there a step ago is a new puff.
    const vidas: [desde: number, dura: number][] = []
    // The pair is the same array as in `vidas`, so counting it up here lengthens the entry there.
    // It goes once the picture is hidden, because pictures are used again: the 17th puff is the
    // first picture's second.
    const en = new Map<Object3D, [number, number]>()
    pasos(sis, 231, t => {
      for (const o of humos) {
        const v = en.get(o)
        if (visible(o)) {
          if (v) v[1]++
          else {
            const otro: [number, number] = [t, 1]
            vidas.push(otro)
            en.set(o, otro)
          }
        } else en.delete(o)
      }
    })
    // A puff comes every 14 steps, and a life grows by one a step: 20 at step 1, 34 at step 15,
    // until the limit of 80 holds at step 71.
    expect(vidas.slice(0, 6)).toEqual([
      [1, 20],
      [15, 34],
      [29, 48],
      [43, 62],
      [57, 76],
      [71, 80],
    ])
    // The limit drops by one a step from step 151 on, so a puff of step 197 gets 231 − 197 = 34.
    expect(vidas.slice(-3)).toEqual([
      [197, 34],
      [211, 20],
      [225, 6],
    ])
    expect(vidas).toHaveLength(17)
  })
})

describe('tracer bullets', () => {
  afterEach(() => vi.useRealTimers())
  const AL_FONDO = V3(0, 0, 1)
  const tirar = (op: ConstructorParameters<typeof BalaJeep>[6], lado: number = LADO.ORVEK) => {
    const sis = nuevoSistema()
    const raiz = new Group()
    const b = new BalaJeep(sis, new Recursos({}), raiz, V3(0, 0, 200), AL_FONDO, lado, op)
    return { sis, raiz, b }
  }

  it('ends at its wall with a spark, and leaves nothing', () => {
    vi.useFakeTimers()
    const alChocar = vi.fn()
    const pared = vi.fn(() => ({ dist: 1000, punto: V3(0, 0, 1000) }))
    // Its near face is at 1001, just past the wall at 1000. The third step would reach 1125, so
    // the wall has to cut it short.
    const { sis, raiz, b } = tirar({ conPared: true, pared, alChocar })
    // Somebody behind the wall.
    const detras = caja(sis, LADO.ENEMIGO, V3(0, 0, 1101)).power(P.DECREASE, 0, 100, 0)
    const z = [1, 2].map(() => {
      cuadroBalas(sis)
      return b.pos.z
    })
    expect([z, b.vivo]).toEqual([[375, 750], true])
    cuadroBalas(sis)
    expect([b.vivo, detras.vital, sis.fx.length, pared.mock.calls.length]).toEqual([false, 100, 1, 1])
    expect(alChocar).toHaveBeenCalledWith(V3(0, 0, 1000))
    soltarSistema(sis)
    vi.advanceTimersByTime(31)
    // The bullet's own box is gone, while a box that somebody else made outlasts `soltarSistema`.
    expect([raiz.children, sis.blancos, sis.balas]).toEqual([[], [detras], []])
  })

  it('without a wall flies its range, and never back', () => {
    const { sis, b } = tirar({})
    let n = 0
    for (; b.vivo; n++) {
      cuadroBalas(sis)
      // It has gone by long ago.
      if (n === 38) caja(sis, LADO.ENEMIGO, V3(0, 0, 9000)).power(P.DECREASE, 0, 100, 0)
    }
    // Forty steps of 375 make 15000, and the 41st ends it. The box at 9000 appears when the bullet
    // is at 14625 and stays whole.
    expect([n, b.pos.z, sis.blancos[0].vital, sis.fx.length]).toEqual([41, 15000, 100, 0])
  })

  it.each([
    ['the player', LADO.ORVEK, LADO.ENEMIGO, 36],
    ['an enemy', LADO.ENEMIGO, LADO.ORVEK, 58],
  ])('of %s hits all about the point', (_, lado, otro, queda) => {
    const { sis, b } = tirar({}, lado)
    // The bullet flies along x 0 and meets the first box. The second begins at x 50, off its line,
    // yet loses as much; the third is too far away.
    const v = [V3(0, 0, 600), V3(150, 0, 600), V3(400, 0, 600)].map(p =>
      caja(sis, otro, p).power(P.DECREASE, 0, 100, 0),
    )
    while (b.vivo) cuadroBalas(sis)
    expect(v.map(x => x.vital)).toEqual([queda, queda, 100])
  })
})

it('a picture that could not be had is asked for again', async () => {
  const dicho = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const leer = vi.spyOn(TextureLoader.prototype, 'loadAsync')
  const rec = new Recursos({})
  leer.mockRejectedValueOnce(new Error('gone'))
  expect((await rec.texturaLista('otra')).image).toBeNull()
  const image = { width: 1 }
  leer.mockResolvedValueOnce(Object.assign(new Texture<HTMLImageElement>(), { image }))
  expect((await rec.texturaLista('otra')).image).toBe(image)
  // The spy sits on the prototype that all loaders share, so it has to go before other cases load.
  leer.mockRestore()
  dicho.mockRestore()
})

describe('models', () => {
  it('come from the chase folder or their own, once, and a missing one is told', async () => {
    const dicho = vi.spyOn(console, 'warn').mockImplementation(() => {})
    const cargar = vi.fn(async (url: string): Promise<Object3D> => {
      if (url.includes('falta')) throw new Error('gone')
      return new Group().add(new Mesh(new BoxGeometry()), esqueleto(3))
    })
    const rec = new Recursos({ cargar })
    // The second round must ask for nothing: a failed model is kept as null, and its name counts
    // as present.
    for (let i = 0; i < 2; i++) await rec.cargar(['camion', 'armas/fusil', 'falta'], ['nadie'])
    expect(cargar.mock.calls.map(([u]) => u)).toEqual([
      'jefes/jeep/camion.glb',
      'armas/fusil.glb',
      'jefes/jeep/falta.glb',
    ])
    const lineas = dicho.mock.calls.flat()
    expect(lineas).toContain('[jeep] no cargó jefes/jeep/falta.glb: gone')
    // Only the start is compared, since the reason for the failure depends on where this runs.
    expect(lineas.filter(l => l.startsWith('[jeep] no cargó anim/nadie.json: '))).toHaveLength(1)
    dicho.mockRestore()

    rec.anims.set('anda', movimientos(3, 2))
    const [c, nadie] = ['camion', 'falta'].map(m => new Cuerpo(rec, m, 'anda', null))
    expect([c.huesos.length, c.padres, nadie.o, nadie.isEnd]).toEqual([3, [-1, 0, 1], null, 1])
    c.config(0, 0)
    c.tick()
    c.pose()
    // Moved after the pose on purpose: `punto` brings the matrices up to date itself. 2 m are 1000
    // chase millimetres.
    c.raiz.position.set(2, 0, 0)
    // The hip stands at 900 mm, which are 450 of the chase.
    expect([c.isEnd, c.puntoMundo(0)]).toEqual([1, V3(1000, 450, 0)])
    // Without a model there are no bones, and the place falls back to the root, which stands at
    // the origin.
    expect(nadie.puntoMundo(0)).toEqual(V3())
  })
})

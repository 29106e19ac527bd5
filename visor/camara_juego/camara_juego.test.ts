/*
 * Drives the game camera tick by tick with small hand-made level data and compares its state with
 * numbers worked out beforehand. A helper loads the data and hands back the camera with a function
 * that runs it a number of ticks; messages pushed between ticks switch cameras without a zone.
 * Several cases turn on the exact tick, so the counts of the calls add up within a test. Players
 * are placed in units a thousand times larger than those of boxes and shots. The last group loads
 * data through a stubbed fetch.
 */
import { afterEach, describe, expect, test, vi } from 'vitest'
import type { Caja } from '../comun/tipos_nivel'
import { CamaraJuego, type DatosCamara, ENTRAR, type EntradaOrvek, type OpcionesCamara, SALIR } from '.'

/**
 * Lowest corner, then highest. The annex below begins on this room's face x = 5000, so a place on
 * that face tests which box owns it.
 */
const CUARTO: Caja = [
  [0, 0, 0],
  [5000, 3000, 5000],
]
const ANEXO: Caja = [
  [5000, 0, 0],
  [9000, 3000, 5000],
]
const pos = (x: number, z: number, y = 0) => ({ x, y, z })
const AFUERA = { pos: pos(-5, -5) }
const ADENTRO = { pos: pos(2, 2) }

const fija = (id: number, mas = {}) => ({
  camera: { p: 1, s: { id, p1: 1, interp: 3, tipo: 0, pos: [0, 4000, 0], trg: [2000, 0, 2000], ...mas } },
})
const evento = (cam: number, ev: 'entra' | 'sale') => ({ evento: { cam, ev } })

function camara(datos: DatosCamara, op: OpcionesCamara = {}) {
  const c = new CamaraJuego(op)
  c.usarDatos(datos)
  const tic = (s: EntradaOrvek, n = 1) => {
    for (let i = 0; i < n; i++) c.cuadro(s)
    return c
  }
  return { c, tic }
}
/** Records which of a zone's lists ran. */
const espia = () => {
  // The letter travels as the message number and is turned back on arrival, so the string shows
  // which lists ran and in what order. Reading empties the array but keeps it, as later messages
  // go on filling it.
  const oido: string[] = []
  const decir = (que: string, t?: number) => [{ t, mesg: { a: que.charCodeAt(0), v: [1] } }]
  return {
    oido,
    decir,
    op: { alMensaje: (a: number) => void oido.push(String.fromCharCode(a)) },
    leer: () => oido.splice(0).join(''),
  }
}

describe('zones', () => {
  test('enter and leave once; the largest face is outside; two left at once go in the order of the data', () => {
    const { op, decir, leer } = espia()
    const { tic } = camara(
      {
        trampas: [
          { zona: 1, cajas: [CUARTO], entra: decir('a'), sale: decir('b') },
          { zona: 2, cajas: [CUARTO, ANEXO], entra: decir('c'), sale: decir('d') },
          { zona: 1, cajas: [CUARTO], r: true, entra: decir('r') },
          { entra: decir('x') },
        ],
      },
      op,
    )
    tic(AFUERA, 2)
    expect(leer()).toBe('')
    tic({ pos: pos(0, 0) })
    // The lists run zone by zone, not entry by entry: a, r and x for zone 1, then c and x for zone
    // 2. The entry without a zone goes along with each zone entered.
    expect(leer()).toBe('arxcx')
    tic(ADENTRO)
    expect(leer()).toBe('r')
    // x = 5 is the room's largest face and the annex's smallest: zone 1 is left, while zone 2 goes
    // on in its second box and stays silent.
    tic({ pos: pos(5, 2) })
    expect(leer()).toBe('b')
    tic({ pos: pos(2, 2) })
    leer()
    tic(AFUERA)
    expect(leer()).toBe('bd')
  })

  // Heading: with 4096 steps to a turn, 4000 lies 196 from 100 and 3900 lies 296, on either side
  // of the 200 allowed. In every row, a condition that fails inside the room must run the leaving
  // list just as walking out does.
  test.each([
    ['heading', { d: [100, 200] }, { dir: 4000 }, { dir: 3900 }],
    ['posture', { s: 1 }, { postura: 1 }, { postura: 0 }],
    ['free', { s: 0 }, { estado: 0x10 }, { estado: 0x11 }],
    ['button', { b: 2 }, { botones: 0x40 }, { botones: 0x80 }],
  ])('a condition is a zone of its own: %s', (_, parte, si, no) => {
    const { op, decir, leer } = espia()
    const { tic } = camara(
      {
        trampas: [{ zona: 1, cajas: [CUARTO], cmd: 'ntrap', ...parte, entra: decir('e'), sale: decir('s') }],
      },
      op,
    )
    tic({ ...ADENTRO, ...no }, 2)
    expect(leer()).toBe('')
    tic({ ...ADENTRO, ...si }, 3)
    expect(leer()).toBe('e')
    tic({ ...ADENTRO, ...no }, 2)
    expect(leer()).toBe('s')
    tic({ ...ADENTRO, ...si })
    tic(AFUERA, 2)
    expect(leer()).toBe('es')
  })

  test('delays of a zone and of its actions add up', () => {
    const { op, decir, oido } = espia()
    const { tic } = camara({ trampas: [{ zona: 1, cajas: [CUARTO], t: 15, entra: decir('e', 10) }] }, op)
    // 15 and 10 make 25 silent ticks; the action comes in the 26th.
    tic(ADENTRO, 25)
    expect(oido).toEqual([])
    tic(ADENTRO)
    expect(oido).toEqual(['e'])
  })
})

describe('choice of the camera', () => {
  const dos = { inicial: [fija(2), fija(5, { interp: 4 })] }

  test('an event at the entry counts in the first tick, one from a zone a tick later', () => {
    const { c, tic } = camara({ inicial: [fija(2), evento(2, 'entra')] })
    expect(tic(AFUERA).camActual).toBe(2)
    c.usarDatos({
      inicial: [fija(2)],
      trampas: [{ zona: 1, cajas: [CUARTO], entra: [evento(2, 'entra')], sale: [evento(2, 'sale')] }],
    })
    tic(AFUERA, 5)
    expect(tic(ADENTRO).camActual).toBe(-1)
    expect(tic(ADENTRO).camActual).toBe(2)
  })

  test('the highest one that is on shows; the one that went off gives the transition', () => {
    const { c, tic } = camara(dos)
    tic(AFUERA, 5)
    c.mensajes.push([2, ENTRAR], [5, ENTRAR], [6, ENTRAR], [99, ENTRAR])
    tic(AFUERA, 3)
    expect(c.camActual).toBe(5)
    // Bits 2 and 5 only: 6 and 99 have no shot in the data and leave no mark.
    expect(c.evFlag).toBe(0b100100)
    tic(AFUERA, 40)
    c.mensajes.push([5, SALIR])
    tic(AFUERA, 2)
    expect(c.camActual).toBe(2)
    // Camera 5 has interp 4 and camera 2 has 3. The next test shows that 3 would stand at 29 after
    // two ticks, so 19 comes from the one that went off.
    expect(c.G.interp).toBe(19)
  })

  test('off and on at once runs the switch again', () => {
    const { c, tic } = camara(dos)
    c.mensajes.push([2, ENTRAR])
    tic(AFUERA, 40)
    expect(c.G.interpMode).toBe(0)
    // Both messages fall into one tick. Although SALIR is the last, camera 2 goes on showing, and
    // the restart is seen in interpMode, which was 0.
    c.mensajes.push([2, ENTRAR], [2, SALIR])
    tic(AFUERA, 2)
    expect([c.camActual, c.G.interpMode, c.G.interp]).toEqual([2, 3, 29])
  })

  test('what it is told while nobody looks counts in its order; shots do not wait', () => {
    const { c, tic } = camara(dos)
    c.corte([0, 0, 0], [1, 0, 0])
    for (const m of [ENTRAR, SALIR, ENTRAR, SALIR]) {
      c.mensajes.push([2, m])
      // Each message is taken in alone here, unlike a pair left for one tick, so the last SALIR
      // holds.
      c.descansar()
    }
    tic(AFUERA)
    expect([c.camActual, c.resultado().corte]).toEqual([-1, false])
  })

  test('switches cut while the stage appears', () => {
    const { c, tic } = camara(dos)
    c.mensajes.push([2, ENTRAR])
    // No ticks run before this switch, so the stage is still appearing and the shot stands at its
    // place at once.
    tic(AFUERA, 2)
    expect([c.camActual, c.G.interpMode]).toEqual([2, 0])
    expect(c.W.pos).toEqual({ x: 0, y: 4000, z: 0 })
  })

  test('an alert turns some off, and its end brings them back', () => {
    let alerta = 0
    const { c, tic } = camara(
      { inicial: [fija(1), fija(4), fija(5, { mask: 2 }), { camera: { a: 3 } }] },
      { alerta: () => alerta },
    )
    const cual = (...on: number[]) => {
      c.mensajes.push(...[1, 4, 5].map((n): [number, number] => [n, on.includes(n) ? ENTRAR : SALIR]))
      alerta = 0
      const calma = tic(AFUERA, 3).camActual
      alerta = 1
      return [calma, tic(AFUERA).camActual]
    }
    expect(cual(1)).toEqual([1, -1])
    expect(cual(1, 4)).toEqual([4, 4])
    expect(cual(4, 5)).toEqual([5, 4])
    alerta = 2
    // No message is sent: 5 was held back, not turned off, and shows again once the alert level is
    // 2.
    expect(tic(AFUERA).camActual).toBe(5)
  })

  test('behind the player after ten ticks at a wall; the stick keeps its meaning', () => {
    const detras = { caja: CUARTO, pos: [1000, 1500, 1000], trg: [2000, 1000, 2000] } as const
    const { c, tic } = camara({ detras: [{ ...detras, pos: [...detras.pos], trg: [...detras.trg] }] })
    tic(AFUERA, 5)
    expect(tic({ ...ADENTRO, pared: true }, 9).camActual).toBe(-1)
    expect(tic({ ...ADENTRO, pared: true }).camActual).toBe(3)
    expect(c.resultado(1).rumboPad).toBe(0)
    expect(tic(ADENTRO).camActual).toBe(-1)
  })

  test('an angle given while a camera has its own counts when that goes off', () => {
    // With p1 at 0, trg carries angles and a distance instead of a point: 200 and 4000 show up in
    // rot.x and track.
    const { c, tic } = camara({ inicial: [fija(0, { p1: 0, trg: [200, 2048, 4000] }), evento(0, 'entra')] })
    tic(AFUERA)
    expect([c.S.rot.x, c.S.track]).toEqual([200, 4000])
    c.camera({ r: [500, 2048, 0], t: 7000 })
    expect([c.S.rot.x, c.S.track]).toEqual([200, 4000])
    c.mensajes.push([0, SALIR])
    tic(AFUERA, 2)
    expect([c.S.rot.x, c.S.track]).toEqual([500, 7000])
  })
})

describe('motion', () => {
  test('a long frame runs four ticks and drops the rest', () => {
    const { c } = camara({})
    for (let i = 0; i < 60; i++) c.update(1 / 60, AFUERA)
    expect(c.cuadros).toBe(30)
    // 0.2 s would be six ticks of 1/30 s. Four run and two are lost: 0.03 s, just short of a tick,
    // then adds none.
    c.update(0.2, AFUERA)
    c.update(0.03, AFUERA)
    expect(c.cuadros).toBe(34)
  })

  test('follows from the stage’s angle and rests while the player stays near', () => {
    const { c, tic } = camara({ inicial: [{ camera: { r: [640, 2048, 0], t: 10000 } }] })
    tic({ pos: pos(0, 0) }, 5)
    // 640 of 4096 is 56.25°: over a distance of 10000 its sine gives 8315 of height and its cosine
    // 5556 of depth.
    expect(c.W.pos).toEqual({ x: 0, y: 1499 + 8315, z: 5556 })
    // The target trails by 500: a step of 400 leaves it at 0, one of 2000 brings it to 1500.
    tic({ pos: pos(0.4, 0) }, 20)
    expect(c.W.trg.x).toBe(0)
    tic({ pos: pos(2, 0) }, 25)
    expect(c.W.trg.x).toBe(1500)
  })

  test('bounds hold the camera, limits its target', () => {
    const { c, tic } = camara({
      inicial: [{ camera: { b: [-1000, 0, -1000, 1000, 5000, 1000], l: [-500, 0, -500, 500, 2000, 500] } }],
    })
    // The player's 9000 is cut to 500 for the target, which already keeps the camera's x inside
    // its bounds; only the height of 5000 shows them at work.
    tic({ pos: pos(9, 0) }, 6)
    expect([c.W.pos.x, c.W.pos.y, c.W.trg.x]).toEqual([500, 5000, 500])
  })

  test('into the player’s eyes in 13 ticks, out again in 13; his body goes and comes at the sixth', () => {
    const { c, tic } = camara({})
    const quieto = { pos: pos(0, 0), rumbo: 0 }
    const mira = { ...quieto, primeraPersona: true, mirar: -320 }
    tic(quieto, 10)
    const lejos = { ...c.W.pos }
    tic(mira, 5)
    expect(c.cuerpoOculto).toBe(false)
    expect(tic(mira).cuerpoOculto).toBe(true)
    tic(mira, 6)
    expect(c.W.pos).not.toEqual(c.S.pos)
    expect(tic(mira).W.pos).toEqual(c.S.pos)
    expect(tic(mira).W.rot).toEqual({ x: -320, y: 2048, z: 0 })
    expect(tic(quieto, 5).cuerpoOculto).toBe(true)
    expect(tic(quieto).cuerpoOculto).toBe(false)
    tic(quieto, 8)
    expect(c.W.pos).toEqual(lejos)
  })

  test('in a duct the eye lies low, and no wall is leant on', () => {
    const { c, tic } = camara({
      ductos: [CUARTO],
      detras: [{ caja: CUARTO, pos: [0, 0, 0], trg: [1, 1, 1] }],
    })
    // Twenty ticks are twice what the wall camera needs, so −1 means that the duct rules it out.
    tic({ ...ADENTRO, postura: 2, pared: true, cabezaY: 0.3 }, 20)
    expect([c.primeraPersona, c.enDucto, c.camActual, c.S.pos.y]).toEqual([true, true, -1, 250])
    expect(c.orvek.estado).toBe(0x42)
  })

  test('a stage entered inside a duct begins near the player', () => {
    const { c, tic } = camara({
      ductos: [
        [
          [20000, 0, 20000],
          [25000, 1000, 25000],
        ],
      ],
    })
    tic({ pos: pos(22, 22), postura: 2 })
    expect(Math.hypot(c.W.pos.x - 22000, c.W.pos.z - 22000)).toBeLessThan(10000)
  })

  test('shakes fade with time and distance; explosions tremble', () => {
    vi.spyOn(Math, 'random').mockReturnValue(0.999)
    let ruido = { p: 0, len: 0 }
    const { c, tic } = camara({}, { ruido: () => ruido })
    tic(ADENTRO, 5)
    const opts = { p: [2000, 1100, 2000], r: [3000], s: [100], l: [30] }
    c.sacudir({ opts })
    const alturas = Array.from({ length: 30 }, () => tic(ADENTRO).temblor)
    expect(alturas[0]).toBeGreaterThan(90)
    expect(alturas[20]).toBeLessThan(alturas[5])
    expect(alturas[29]).toBe(0)
    c.sacudir({ opts: { ...opts, p: [6000, 1100, 2000] } })
    expect(tic(ADENTRO).temblor).toBe(0)
    ruido = { p: 255, len: 32 }
    expect(tic(ADENTRO).temblor).toBe(510)
    vi.restoreAllMocks()
  })

  test('a fixed shot covers the camera for its ticks and one more, without trembling', () => {
    const { c, tic } = camara({}, { ruido: () => ({ p: 255, len: 32 }) })
    tic(ADENTRO, 5)
    c.corte([0, 9000, 0], [0, 0, 100], 320, 3)
    const visto = Array.from({ length: 6 }, () => {
      tic(ADENTRO)
      const { corte, pos } = c.resultado(1)
      return corte ? pos.y : 0
    })
    // Three ticks and one more give four pictures, each at exactly 9000 / 1000 although the noise
    // goes on.
    expect(visto).toEqual([9, 9, 9, 9, 0, 0])
    c.corte([0, 9000, 0], [0, 0, 100])
    tic(ADENTRO, 2)
    c.corteActivo = null
    // Clearing the shot shows only after the next tick: the first answer is read before that tick
    // runs.
    expect([c.resultado().corte, tic(ADENTRO).resultado().corte]).toEqual([true, false])
  })

  // Measured upright, 42.2° would leave a tall screen 0.22 to each side; 83.3° gives 0.50, close
  // to the 0.51 that 42.2° has at 4:3.
  test.each([
    [16 / 9, 42.2],
    [4 / 3, 42.2],
    [9 / 16, 83.3],
  ])('field of view on a screen of %f', (aspecto, grados) => {
    expect(new CamaraJuego().resultado(aspecto).fov).toBeCloseTo(grados, 1)
  })

  test('what others replace on the instance is used, with the eye already in place', () => {
    const { c, tic } = camara({})
    const llamadas: string[] = []
    for (const k of ['helper3', 'seguirObjetivo', 'logica'] as const) {
      // Bound before it is replaced; otherwise the wrapper would call itself. The eye's x is read
      // during the call, so 2000 proves it was moved beforehand.
      const suyo = c[k].bind(c) as (x: unknown) => number
      Object.assign(c, {
        [k]: (x: unknown) => {
          llamadas.push(`${k} ${c.S.pos.x}`)
          return suyo(x)
        },
      })
    }
    tic(ADENTRO)
    expect(llamadas).toEqual(['helper3 2000', 'logica 2000', 'seguirObjetivo 2000'])
  })
})

describe('loading', () => {
  afterEach(() => vi.unstubAllGlobals())
  const servir = (r: Response) => {
    const pedir = vi.fn(async () => r)
    vi.stubGlobal('fetch', pedir)
    return pedir
  }

  test('a room is not asked for', async () => {
    const pedir = servir(new Response('{}'))
    await expect(new CamaraJuego().cargar('vr_01')).rejects.toThrow('sin camaras.json para vr_01')
    expect(pedir).not.toHaveBeenCalled()
  })

  // null and [] are sound JSON and pass the parser, so the shape of the record has to be tested
  // too.
  test.each([
    ['missing', new Response('', { status: 404 })],
    ['broken', new Response('{')],
    ['no record', new Response('null')],
    ['a list', new Response('[]')],
  ])('%s', async (_, r) => {
    servir(r)
    await expect(new CamaraJuego().cargar('salina')).rejects.toThrow('sin camaras.json para salina')
  })

  test('broken entries count as missing ones', async () => {
    servir(
      Response.json({
        inicial: [null, { camera: { b: [1] } }, { corte: {} }, { camera: { s: { id: 12, p1: 1 } } }],
        trampas: [7, { cajas: [[[1]], CUARTO], entra: [{ evento: 3 }] }],
        detras: [{}],
        ductos: 'x',
      }),
    )
    const c = await new CamaraJuego().cargar('salina')
    // Twelve ticks at the wall in posture 2 make the camera work with the broken entries, not just
    // load them.
    for (let i = 0; i < 12; i++) c.cuadro({ ...ADENTRO, pared: true, postura: 2 })
    expect(c.camActual).toBe(-1)
  })

  test.each([
    ['a bound', { b: [1, 2, 3, 4, 5, 6e7] }],
    ['a distance', { t: 6e7 }],
    ['a place', { s: { id: 1, p1: 1, pos: [0, 6e7, 0], trg: [0, 0, 0] } }],
  ])('%s without end is left out, and a player who is nowhere for a moment leaves no mark', (_, camera) => {
    // Written as a finite number because JSON turns Infinity into null; the text is changed
    // afterwards.
    const datos = { inicial: [{ camera }, evento(1, 'entra')] }
    const c = new CamaraJuego()
    // JSON reads the number as Infinity.
    c.usarDatos(JSON.parse(JSON.stringify(datos).replaceAll('60000000', '1e999')))
    // One tick without a place between two good ones: a NaN that got into the kept state would
    // still be in the last answer.
    for (const x of [2, Number.NaN, 2]) c.cuadro({ pos: pos(x, 2), cabezaY: x })
    const { pos: ojo, objetivo, fov } = c.resultado(1.5)
    expect([...ojo, ...objetivo, fov].every(Number.isFinite)).toBe(true)
    expect(ojo.length()).toBeLessThan(50)
  })
})

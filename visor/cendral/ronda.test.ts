/*
 * Plays rooms tick by tick on a mounted harness and compares the round's state, sounds and events
 * with exact tick counts. A test mounts a room, loads it or plays on until the player has control,
 * then moves time with `pasar` or `hasta`, putting key presses, script messages and direct changes
 * of state in between. The waits within a test add up, so 29 ticks and then 1 pin an event to the
 * 30th. A changed duration, threshold or sound number in the round or the briefing box therefore
 * has to be changed here too.
 */
import { Group } from 'three'
import { describe, expect, test, vi } from 'vitest'
import type { Armas } from '../armas'
import type { Registro } from '../comun/leer'
import { guardiaPrueba } from '../juego/maqueta'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * The same room is served under modes 0 and 4, so a test may load either. `mas` is spread last: an
 * `archivos` in it would replace both rooms, not add to them.
 */
const con = (vr: Registro, actores?: Registro[], mas = {}) =>
  montar({ archivos: { 'vr/a_0.json': sala(vr, actores), 'vr/a_4.json': sala(vr, actores) }, ...mas })

describe('the briefing', () => {
  // Empty lines add no letters, so there are 2 + 98 = 100 of them: 50 ticks of typing at two a
  // tick.
  const ventana = { lineas: ['AB', '', '', `${'x'.repeat(98)}`], cuadro_consola: { ancho: 201, alto: 99 } }
  const abierta = async () => {
    const m = con({ ventana })
    await m.c.cargarSala('a', 0)
    return m
  }

  test('opens, types two letters a tick and waits; the entry begins while it closes', async () => {
    const { c, pasar, sonidos } = await abierta()
    expect([c.estado, c.congelado, c.win?.x, c.win?.y]).toEqual(['ventana', true, 59, 62])
    // Five ticks as a line and five growing bring the box to state 3 with nothing typed yet.
    pasar(10)
    expect([c.win?.st, c.win?.n]).toEqual([3, 0])
    pasar(49)
    expect([c.win?.st, c.win?.n]).toEqual([3, 98])
    pasar(1)
    expect(c.win?.st).toBe(0)
    // One sound a tick, not one a letter; a tick whose last letter is a space would be silent, but
    // this text has none.
    expect(sonidos.filter(s => s === 179)).toHaveLength(50)
    // The waiting state has no duration of its own, so only a button ends it.
    pasar(100)
    expect(c.estado).toBe('ventana')
    c.entrada('KeyQ')
    // The first closing tick already starts the entry, which is why `fi` runs along with the box
    // from here.
    pasar(1)
    expect([c.estado, c.fi, c.win?.st]).toEqual(['intro', 1, 4])
    // Twelve ticks since the button: five shrinking, five as a line, two of the three for which
    // the empty state is kept. The thirteenth removes the box.
    pasar(11)
    expect(c.win?.st).toBe(6)
    pasar(1)
    expect([c.win, c.fi]).toEqual([null, 13])
  })

  // Ticks before the button; then state and step of the closing box.
  test.each([
    [3, 5, 1],
    [5, 4, 4],
    [20, 4, 0],
  ])('a button after %i ticks closes it from where it stands', async (ticks, st, step) => {
    const { c, pasar } = await abierta()
    pasar(ticks)
    c.entrada('Enter')
    // An opening box is mirrored: a line at step 3 becomes a closing line at step 4 - 3 = 1, and a
    // box that has just begun to grow shrinks from step 4, where its height is 0 as well. A typing
    // box is at full size and starts at step 0.
    expect([c.win?.st, c.win?.step]).toEqual([st, step])
    // A second one changes nothing.
    c.entrada('Enter')
    expect([c.win?.st, c.win?.step]).toEqual([st, step])
  })

  test('a second one during play stops it, and its procedure runs when it closes', async () => {
    const { c, jugar, pasar } = con({ ventana_trampa: { ...ventana, proc: '1f' } })
    // Refused here, because a second box needs a round in play.
    c.abrirVentanaTrampa()
    expect(c.win).toBeNull()
    await jugar()
    const correr = vi.fn()
    Object.assign(c, { guion: { correr, cuadro() {} } })
    c.abrirVentanaTrampa()
    const { tiempo } = c
    pasar(30)
    expect([c.estado, c.tiempo]).toEqual(['ventana', tiempo])
    c.clic(1, 1)
    // One tick is enough: play resumes and the procedure, read as hexadecimal, runs as soon as the
    // box starts to shrink, not when it has gone.
    pasar(1)
    expect([c.estado, c.ventanaTr, correr.mock.calls]).toEqual(['juego', null, [[0x1f]]])
  })
})

test('with nothing left that breaks its targets a round is lost, but not while a charge still lies there', async () => {
  // The round is handed this same object each time, so changing its lists below changes what it
  // finds.
  const armas = {
    ...{ plaxet: [{}], minas: [], granadas: [], misilHarpool: [], trazadoras: [] },
    ...{ granadaMano: null, misil: null, detonando: 0 },
  }
  const disco = { clave: 'x', inventario: { armas: [0], items: [] } }
  const { c, hasta, pasar } = montar({
    archivos: { 'vr/disco/x.json': sala({ blancos: { n: 1 }, disco }) },
    ctx: { armas: () => armas as unknown as Armas },
  })
  await c.cargarMision('x')
  hasta('juego')
  Object.assign(c, { blancos: { cuadro() {}, soltar() {} } })
  armas.plaxet = [{}]
  // Far longer than the 75 ticks of grace, which start only once the charge has gone; otherwise
  // the round would end here.
  pasar(200)
  expect(c.estado).toBe('juego')
  armas.plaxet = []
  pasar(74)
  expect(c.estado).toBe('juego')
  pasar(1)
  expect([c.estado, c.causa]).toEqual(['derrota', 'tiempo'])
})

describe('the entry', () => {
  test('without a timeline: light, arrival, control', async () => {
    const { c, pasar, sonidos, canciones, sucesos, sonido } = con({
      secuencia: { control: 90, mensajes: [[95, 1, 2]] },
    })
    await c.cargarSala('a', 0)
    pasar(29)
    expect([sonidos, c.materia]).toEqual([[], null])
    pasar(1)
    expect([sonidos, c.materia === null, c.warp?.normal]).toEqual([[190], false, false])
    pasar(59)
    expect([c.estado, c.relojCorre, c.J?.activo, c.entrada('Escape')]).toEqual(['intro', false, false, true])
    pasar(1)
    expect([c.estado, c.relojCorre, c.J?.activo, c.entrada('KeyC')]).toEqual(['juego', true, true, false])
    expect([sonidos, canciones, sonido.canciones]).toEqual([[190, 188], [1], [1, 1]])
    expect(sucesos.at(-1)).toEqual(['inicio', { st: 'a', modo: 0 }])
    // Late messages count from here.
    const mesg = vi.spyOn(c, 'mesgGuion')
    pasar(4)
    expect(mesg).not.toHaveBeenCalled()
    pasar(1)
    expect(mesg.mock.calls).toEqual([[1, 2]])
  })

  test('with one: what it says, at its ticks', async () => {
    // Out of order on purpose: `t` is a tick of the entry, not a gap after the entry before it.
    // The sound comes at 3, the clock starts at 5 and the pad is given at 12.
    const inicial_ev = [
      { t: 12, pad: { s: 1 } },
      { t: 3, sound: { e: [0, 0, 44] } },
      { t: 5, mesg: [0xed86, 0xb247] },
      { t: 7, mesg: [0x672e, 0x0dd2] },
      { t: 4, chara: 'VR_ORVEK' },
      { t: 2, light: 1 },
    ]
    const { c, pasar, sonidos } = montar({
      archivos: {
        'vr/a_0.json': sala({ reloj_guion: true }),
        'vr/a/camaras_0.json': { inicial: [], inicial_ev },
      },
    })
    await c.cargarSala('a', 0)
    pasar(4)
    expect([sonidos, c.relojCorre, c.materia === null]).toEqual([[44], false, false])
    pasar(1)
    expect(c.relojCorre).toBe(true)
    pasar(6)
    expect(c.estado).toBe('intro')
    pasar(1)
    expect(c.estado).toBe('juego')
  })

  test('guards with a way of their own take it up', async () => {
    const g = guardiaPrueba([{ p: [5, 5] }])
    const ruta_inicio = {
      puntos: [
        { p: [1000, 0, 2000], cmd: 3 },
        { p: [4000, 0, 2000], cmd: 5 },
      ],
    }
    const { c, hasta } = con({}, [{ tipo: 'WATCHER', nombre: 1, opts: {}, ruta_inicio }], { guardias: [g] })
    await c.cargarSala('a', 0)
    // A leftover value, so that the 0 below proves a reset.
    g.think.t2 = 4
    hasta('juego')
    expect([g.nodos.map(n => n.cmd), g.think.t2, g.think.t3]).toEqual([[3, 5], 0, 1])
    // Route points are in millimetres, the target in metres.
    expect(g.think.objetivo.toArray()).toEqual([1, 0, 2])
  })
})

describe('the clock', () => {
  test('beeps in each of the last ten seconds, then the room is lost', async () => {
    const { c, jugar, sonidos, pasar } = con({ limite: 400, voz: 'v9' })
    await jugar()
    const pitidos: number[] = []
    while (c.estado === 'juego') {
      // Emptied before each tick, so a beep belongs to that tick alone and the last list holds
      // just the end signal.
      sonidos.length = 0
      pasar(1)
      if (sonidos.includes(185)) pitidos.push(400 - c.tiempo)
    }
    // A beep needs less than 300 ticks left and a remainder of 29 when divided by 30, hence 299
    // first and 29 last, with none at 0.
    expect(pitidos).toEqual([299, 269, 239, 209, 179, 149, 119, 89, 59, 29])
    expect([c.estado, c.causa, c.tiempo, c.vozOver, sonidos]).toEqual(['derrota', 'tiempo', 400, 'v9', [186]])
  })

  test('stands while the room’s script says so', async () => {
    const { c, jugar, pasar } = con({ limite: 400 })
    await jugar()
    c.mesgGuion(0xed86, 0x3041)
    // Longer than the limit of 400: a running clock would have lost the room.
    pasar(500)
    expect([c.estado, c.tiempo]).toEqual(['juego', 0])
    c.mesgGuion(0xed86, 0x2f6b)
    pasar(5)
    expect(c.tiempo).toBe(5)
  })

  test('of a room that counts points ends in a clear or a failure', async () => {
    for (const [puntos, fin] of [
      [2, 'derrota'],
      [3, 'clear'],
    ] as const) {
      const { c, jugar, hasta, escrito } = con({ vr2: { limite: 1800, minimo: 3 } })
      await jugar()
      c.cuenta = puntos
      // Such a room runs its full 1800 ticks even with enough points; the minimum of 3 only
      // decides how it ends.
      expect([hasta(fin), c.tiempo, c.vr2?.puntos, c.limite, c.hud]).toEqual([1800, 1800, puntos, null, null])
      c.dibujar()
      expect(escrito).toEqual(['SCORE', `00${puntos}`, 'TIME', '00:00:00'])
    }
  })
})

describe('the goal', () => {
  test.each([
    [9.5, 0, true],
    [9.51, 0, false],
    [9, -1, true],
    [9, -1.01, false],
    [9, 1, true],
    [9, 1.01, false],
  ])('holds a player at x %f and height %f: %s', async (x, y, dentro) => {
    const { c, jugar, pasar, jugador } = con({})
    await jugar()
    jugador.position.set(x, y, 0)
    // The edges belong to the box. At height -1 the point looked at, 1 m above the feet, is at 0,
    // exactly 1 m below the box's middle; at x 9.5 the distance is exactly 0.5.
    pasar(1)
    expect(c.estado).toBe(dentro ? 'clear' : 'juego')
  })

  test('by shooting: when nobody stands any more, or when the script’s procedure says so', async () => {
    const g = guardiaPrueba([{ p: [15, 15] }])
    const { c, jugar, pasar, sonidos, sucesos } = con({ tiro: { proc: '2a' } }, [], { guardias: [g] })
    await jugar()
    pasar(1)
    expect(c.metaLista).toBe(false)
    // This room has no script loaded, so its `proc` is passed over and the way opens directly,
    // with sound.
    g.accion = 'muerto'
    pasar(1)
    expect([c.metaLista, sonidos, sucesos]).toEqual([true, [184], [['meta', {}]]])

    for (const [proc, abre] of [
      ['2a', true],
      [undefined, false],
    ] as const) {
      // No guards at all counts as nobody standing. With a script present, a missing `proc` leaves
      // the opening to that script; three ticks also show that a given one runs once.
      const otra = con({ tiro: { proc } })
      await otra.jugar()
      const correr = vi.fn()
      Object.assign(otra.c, { guion: { correr, cuadro() {} } })
      otra.pasar(3)
      expect([otra.c.metaLista, correr.mock.calls]).toEqual([abre, abre ? [[0x2a]] : []])
    }
  })

  test('by counted guards: a second after the last of them', async () => {
    const { c, jugar, pasar, sonidos, escrito } = con({ blancos: { n: 2 } }, [
      { tipo: 'WATCHER', nombre: 7, cuenta: true },
    ])
    await jugar()
    c.mesgGuion(0xed86, 0xbf4c)
    // Longer than the wait of 30, which doesn't start while the count is 1 of 2.
    pasar(40)
    c.dibujar()
    expect([c.metaLista, sonidos, escrito.includes('1/2')]).toEqual([false, [180], true])
    c.mesgGuion(0xed86, 0xbf4c)
    // One too many: the next tick cuts the count back to 2, and the wait runs from there.
    c.mesgGuion(0xed86, 0xbf4c)
    pasar(29)
    expect([c.metaLista, c.cuenta]).toEqual([false, 2])
    pasar(1)
    expect(c.metaLista).toBe(true)
  })

  test('by targets, and by mines', async () => {
    const { c, jugar } = con({ blancos: { n: 2 } })
    await jugar()
    // The argument is the total broken so far, not one more; the goal is checked in the call
    // itself, without a tick.
    c.alRomper(1)
    expect(c.metaLista).toBe(false)
    c.alRomper(2)
    expect(c.metaLista).toBe(true)

    const disco = { inventario: { armas: [-1, -1, -1, -1, -1, 1], items: [] } }
    const minas = montar({ archivos: { 'vr/disco/x.json': sala({ fennicks: { n: 2 }, disco }) } })
    await minas.c.cargarMision('x')
    minas.hasta('juego')
    minas.pasar(1)
    expect(minas.c.metaLista).toBe(false)
    // Mines are counted by what the player holds in this slot, looked at once a tick.
    minas.inventario.armas[5] = 2
    minas.pasar(1)
    expect(minas.c.metaLista).toBe(true)
  })
})

test('bullets that lie about fill the pistol, no further than its room allows', async () => {
  const { c, jugar, pasar, jugador } = con({ municion: { balas: 45, max: 50 } })
  await jugar('a', 4)
  const deja = (x: number) => {
    const o = new Group()
    o.position.set(x, 0, 0)
    c.drops.push({ o, n: 12, t: 450 })
    return o
  }
  deja(0.7)
  const lejos = deja(0.9)
  // The near bullets lie within 0.8 m: 45 + 12 = 57 is cut to 50. The far ones stay and have used
  // 1 of their 450 ticks.
  pasar(1)
  expect([c.balasTotales, lejos.visible]).toEqual([50, true])
  pasar(449)
  expect(lejos.visible).toBe(false)
  jugador.position.x = 0.9
  pasar(1)
  expect(c.balasTotales).toBe(50)
  // An empty magazine comes first.
  Object.assign(c.J?.arma ?? {}, { balas: 0, reserva: 3 })
  deja(0.9)
  pasar(1)
  // 3 + 12 = 15 in all: 12 fill the magazine and 3 remain in reserve.
  expect([c.J?.arma.balas, c.J?.arma.reserva]).toEqual([12, 3])
})

test('a script that never gives the pad back loses it after a minute', async () => {
  const { c, jugar, pasar } = con({})
  await jugar()
  if (c.J) c.J.padVR = 1
  // Exactly the longest hold allowed; the pad is freed on the tick that exceeds it.
  pasar(1800)
  expect(c.J?.padVR).toBe(1)
  pasar(1)
  expect(c.J?.padVR).toBe(0)
})

test('a slow frame runs some ticks and loses the rest; a stopped game runs none', async () => {
  const { c, jugar } = con({})
  await jugar()
  const { f } = c
  c.actualizar(0.5)
  expect(c.f - f).toBe(7)
  // No time passes, so a tick run here would have to come from the slow frame's remainder.
  c.actualizar(0)
  c.pausaDepuracion = true
  c.actualizar(1)
  expect(c.f - f).toBe(7)
})

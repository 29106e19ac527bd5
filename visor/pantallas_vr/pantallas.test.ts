/*
 * Drives the screens of the challenge rooms tick by tick, without a real canvas or sound, and
 * checks what they write, play and answer. The helpers build fresh objects on every call, so no
 * state passes from one test to the next. Text lands in a list, sounds and callbacks in mocks, and
 * the tests read both between ticks. Most expectations sit on the exact tick where something
 * changes, so a new step or limit in a screen moves these numbers too.
 */
import { expect, test, vi } from 'vitest'
import { CLEAR, ClearVR, type Fuente, HUD, HudVR, type OpcionesClear, OverVR, PausaVR } from '.'

/** Letters that keep what they are told to write. */
function cuaderno() {
  const escrito: { texto: string; rojo: boolean; letras: number }[] = []
  const fuente = {
    // A text counts as red when its green channel is 0. The cast hides the signature from the
    // compiler, so a new order of arguments in `Fuente.texto` would show up here as wrong records.
    texto: (
      _c: unknown,
      texto: string,
      _x: number,
      _y: number,
      color: number[],
      _a: number,
      letras: number,
    ) => void escrito.push({ texto, rojo: color[1] === 0, letras }),
  } as unknown as Fuente
  const c = { fillRect() {}, drawImage() {} } as unknown as CanvasRenderingContext2D
  return { escrito, fuente, c }
}

test('the clock turns red by turns in the last ten seconds, and never once the room is cleared', () => {
  const { escrito, fuente, c } = cuaderno()
  const hud = new HudVR({ fuente })
  const rojo = (quedan: number) => {
    escrito.length = 0
    hud.dibujar(c, { limite: 900, tiempo: 900 - quedan })
    return escrito.at(-1)?.rojo
  }
  // The second's first half is red: 299 and 285 leave 29 and 15 when divided by 30, while 284 and
  // 270 leave 14 and 0.
  expect([300, 299, 285, 284, 270, 14, 0, -20].map(rojo)).toEqual([
    false,
    true,
    true,
    false,
    false,
    false,
    false,
    false,
  ])
  hud.estadoHud = HUD.llego
  expect(rojo(299)).toBe(false)
  // 950 ticks are 31 s and 20 ticks, hence 66 hundredths. The last digit follows `final`: 900 adds
  // 0, where 950 would add 3 and end in 69.
  hud.dibujar(c, { limite: 1200, tiempo: 950, final: 900 })
  expect(escrito.at(-1)?.texto).toBe('00:31:66')

  hud.borrar()
  // Drawing comes before the tick, so the first reading is still the full 10; the last 0 may also
  // mean that nothing was written.
  const quedan = Array.from({ length: 6 }, () => {
    escrito.length = 0
    hud.dibujar(c, { limite: 900, tiempo: 0 })
    hud.cuadro()
    return escrito[0]?.letras ?? 0
  })
  expect(quedan).toEqual([10, 8, 6, 4, 2, 0])
})

test('the pause answers when its picture is dark, and not to keys meanwhile', () => {
  const sonar = vi.fn()
  const codigo = vi.fn()
  const p = new PausaVR({ tex: new Map(), marco: null, fuente: cuaderno().fuente, sonar, sonido: { codigo } })
  // Gives the answer with the tick it came on. The limit of 49 ticks lies beyond the longer fade,
  // which takes 30.
  const hasta = (...teclas: string[]) => {
    p.abrir()
    for (const t of teclas) p.tecla(t)
    for (let n = 1; n < 50; n++) {
      const r = p.cuadro()
      if (r) return [r, n]
    }
    return null
  }
  expect(hasta('arriba', 'abajo', 'ok', 'start')).toEqual(['reintentar', 15])
  expect(hasta('abajo', 'abajo', 'abajo', 'ok')).toEqual(['salir', 30])
  // Moves beyond either end of the list are silent, and so is the choice to begin again; 33
  // belongs to leaving.
  expect(sonar.mock.calls.flat()).toEqual([31, 31, 31, 33])
  expect(codigo.mock.calls.flat()).toEqual([0x01ffff0a, 0x01ffff0b])
  p.abrir()
  expect([p.tecla('cruz'), p.tecla('start'), p.abierta]).toEqual([null, 'continuar', false])
})

// ---------------------------------------------------------------- results

function resultados(d: Partial<OpcionesClear> = {}) {
  const sonar = vi.fn()
  const clear = new ClearVR({
    conRecords: true,
    tiroModo: false,
    balas: 0,
    bonif: 0,
    final: 900,
    puesto: 3,
    records: [-5400, 600, 0],
    supervivencia: false,
    siguiente: true,
    opSurvival: false,
    fuente: cuaderno().fuente,
    img: new Map(),
    sonar,
    ...d,
  })
  // Runs all `n` ticks even after an answer. The test against null matters, because 0 is an answer
  // too.
  const pasar = (n: number) => Array.from({ length: n }, () => clear.cuadro()).find(r => r !== null) ?? null
  pasar(20)
  clear.mensaje()
  const filas = () => clear.txt.filter(l => l.texto).map(l => l.texto)
  return { clear, pasar, filas, sonar }
}

test('the ranking is typed out; times that nobody played are darker, and the new one blinks', () => {
  const { clear, pasar, filas, sonar } = resultados({ puesto: 1 })
  const letras = Array.from({ length: 10 }, () => {
    pasar(1)
    return clear.txt[1]?.letras
  })
  expect(letras).toEqual([0, 1, 2, 3, 4, 5, 6, 7, 8, 8])
  // `puesto` counts from 0, so 1 is the second row, caught here in the dark half of its blink. The
  // negative record, -5400, is written as a plain 03:00:00 and differs by its darker colour.
  expect(filas()).toEqual(['1st', '03:00:00', '3rd', '00:00:00', 'record', '00:30:00'])
  pasar(6)
  expect(filas().slice(2, 4)).toEqual(['2nd', '00:20:00'])
  const [primera, segunda] = [clear.txt[1], clear.txt[3]].map(l => l?.color[0])
  expect([primera, segunda]).toEqual([104, 208])
  expect(sonar.mock.calls.filter(([id]) => id === 192)).toHaveLength(1)
})

test.each([
  ['with a number', { '98b0': 30, '7e37': 13, a6f9: 52 }, [5, 5]],
  ['without one', { '98b0': 30, a6f9: 52 }, [5]],
])('the heading reads as one line: %s', (_, anchos, huecos) => {
  const img = new Map(Object.entries(anchos).map(([n, width]) => [n, { width, height: 8 }]))
  const { clear } = resultados({ img: img as unknown as OpcionesClear['img'] })
  const linea = clear.it.filter(e => e.tex && e.tex in anchos && e.w > 0).sort((a, b) => a.x - b.x)
  // `i` counts from the sliced list, so `linea[i]` is the left neighbour of `e`, and the result is
  // the empty space between them.
  expect(linea.slice(1).map((e, i) => e.x - (linea[i]?.x ?? 0) - (linea[i]?.w ?? 0))).toEqual(huecos)
})

test('bullets run the time down; a key only ends the count', () => {
  const { clear, pasar, filas, sonar } = resultados({ tiroModo: true, balas: 3, bonif: 10 })
  pasar(1)
  // The count starts from 900 + 3 × 10 = 930 ticks, which is 31 s.
  expect(filas()).toEqual(['bullet   X', '3', 'record', '00:31:00'])
  pasar(32)
  expect(filas()[1]).toBe('2')
  clear.tecla('ok')
  pasar(1)
  // The key drops the bullets left to 0 on the next tick, and the ranking still comes 32 ticks
  // later.
  expect([filas()[1], filas()[3], clear.estado]).toEqual(['0', '00:30:00', CLEAR.menu])
  pasar(31)
  expect(filas()[0]).toBe('bullet   X')
  pasar(1)
  expect(filas()[0]).toBe('1st')
  expect(sonar.mock.calls.filter(([id]) => id === 187)).toHaveLength(2)

  const sinBalas = resultados({ tiroModo: true })
  sinBalas.pasar(62)
  expect(sinBalas.filas()[0]).toBe('bullet   X')
  sinBalas.pasar(1)
  expect(sinBalas.filas()[0]).toBe('1st')
})

test.each([
  ['on to the next room', {}, ['ok'], 1],
  ['again', {}, ['abajo', 'ok'], 0],
  ['out', {}, ['abajo', 'abajo', 'abajo', 'ok'], 2],
  [
    'no next room: up from the exit is again, and no further',
    { siguiente: false },
    ['arriba', 'arriba', 'ok'],
    0,
  ],
  ['no next room: the exit comes first', { siguiente: false }, ['ok'], 2],
  ['survival begins with again', { supervivencia: true }, ['ok'], 0],
])('%s', (_, d, teclas, respuesta) => {
  const { clear, pasar } = resultados(d)
  pasar(12)
  for (const t of teclas) {
    clear.tecla(t)
    // No tick follows `ok`, so that the count below starts right at the choice.
    if (t !== 'ok') pasar(1)
  }
  // The answer comes on the tenth tick and just once.
  expect([pasar(9), pasar(1), pasar(20)]).toEqual([null, respuesta, null])
})

// ---------------------------------------------------------------- failed

function derrota(lineas: number, sinContinue = false) {
  const [sonar, voz, alSeguir, alSalir] = [vi.fn(), vi.fn(), vi.fn(), vi.fn()]
  const o = new OverVR({
    lineas: Array.from({ length: lineas * 4 }, (_, i) => i % 200),
    goC: null,
    goE: null,
    sinContinue,
    quien: 'camara',
    voz,
    sonar,
    alSeguir,
    alSalir,
  })
  // One call is one tick as long as `tic` matches the screen's pace: 1/20 s while it comes, 1/30 s
  // from the choice on.
  const tics = (n: number, tic = 1 / 20) => {
    for (let i = 0; i < n; i++) o.actualizar(tic)
  }
  return { o, tics, sonar, voz, alSeguir, alSalir }
}

test('a failed room says who saw the player, then waits for the choice and its own fade', () => {
  const { o, tics, sonar, voz, alSeguir, alSalir } = derrota(40)
  tics(10)
  expect(sonar.mock.calls).toEqual([[15]])
  tics(1)
  expect(sonar.mock.calls).toEqual([[15], [130]])
  tics(29)
  expect(voz).not.toHaveBeenCalled()
  // 85 ticks of 3 make 255, one short of the choice, so this `ok` is lost.
  tics(45)
  o.tecla('ok')
  expect([voz.mock.calls.length, o.eligiendo]).toEqual([1, false])
  tics(1)
  expect(o.eligiendo).toBe(true)
  // The first point lies above the band and does nothing; the second just highlights the exit,
  // since a tap takes only what is already chosen.
  o.clic(200, 100)
  o.clic(200, 130)
  o.tecla('izq')
  o.tecla('der')
  o.tecla('ok')
  o.tecla('izq')
  // Leaving starts at 257 and grows by 4: 541 after 71 ticks, and 545 on the next, past the end at
  // 542.
  tics(71, 1 / 30)
  expect(alSalir).not.toHaveBeenCalled()
  tics(10, 1 / 30)
  expect([alSalir.mock.calls.length, alSeguir.mock.calls.length, o.activo]).toEqual([1, 0, false])
})

test('a long sign holds the choice back, a long frame counts for a quarter of a second', () => {
  const { o, tics, alSalir } = derrota(300, true)
  o.actualizar(1)
  // The second is cut to 0.25 s, which holds five ticks of 1/20 s, each adding 3.
  expect(o.count).toBe(15)
  tics(101)
  expect(o.count).toBe(255)
  tics(1)
  expect(o.eligiendo).toBe(true)
  o.tecla('izq')
  // With no way to go on, the left half means the exit too, and as that is already chosen, this
  // tap takes it.
  o.clic(10, 120)
  tics(72, 1 / 30)
  expect(alSalir).toHaveBeenCalledOnce()
})

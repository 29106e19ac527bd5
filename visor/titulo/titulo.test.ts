// The title's states with their times, driven by hand; pictures and sound are stand-ins.
import { beforeEach, expect, test, vi } from 'vitest'
import { agregarFoto } from '../fotos'
import { PANTALLAS } from './extras'
import type { SonidoTitulo } from './tipos'
import { type OpcionesTitulo, Titulo } from './titulo'

/**
 * vi.mock factories run before the imports of this module, so what they return must be hoisted
 * with them. The extras sit in a holder because a test replaces `valor` as a whole.
 */
const { recursos, extras } = vi.hoisted(() => ({
  recursos: {
    tex: new Map(),
    info: new Map(),
    f8: null,
    f5: null,
    arte: { fondo: '', x: 0, y: 0, agua: 0, tarda: 1, yAviso: 180, capas: [] },
  },
  extras: { valor: {} as Record<string, unknown> },
}))
vi.mock('./recursos', () => ({
  // The same object goes to every title in these tests, without pictures or fonts; the states and
  // their times need neither.
  recursosTitulo: async () => recursos,
  leerExtras: async () => extras.valor,
}))

interface Prueba extends SonidoTitulo {
  ctx: { state: string }
  dicho: string[]
}
/**
 * A running context counts as a gesture already made, so a show skips 'tocar'; with 'suspended' it
 * begins there. Songs and codes land in one list, which keeps their order; codes are written in
 * hex.
 */
function sonido(state = 'running'): Prueba {
  const dicho: string[] = []
  return {
    dicho,
    ctx: { state },
    se() {},
    cancion: n => dicho.push(`song ${n}`),
    codigo: c => dicho.push(c.toString(16)),
  }
}

/**
 * With `reloj: false` time passes only through `avanzar`. The promise of `mostrar` settles when
 * the show ends, so it is not awaited here, and it goes back inside an object because an async
 * function would otherwise wait for it.
 */
async function abrir(op: Parameters<Titulo['mostrar']>[0] = {}, con: OpcionesTitulo = {}) {
  const t = new Titulo({ reloj: false, inicio: false, sonido: sonido(), ...con })
  const fin = t.mostrar(op)
  // `avanzar` runs no ticks in 'carga', so a test that went on sooner would count wrong.
  await vi.waitFor(() => expect(t.estado).not.toBe('carga'))
  return { t, fin }
}

beforeEach(() => {
  extras.valor = {}
})

test('before the first gesture it asks for one; the camera question comes once in a page', async () => {
  const { t } = await abrir({}, { inicio: true, sonido: sonido('suspended') })
  const vistos: string[] = [t.estado]
  // The pointer rests over another row of the question that is still to come.
  t.apuntarVR(160, 150)
  for (let i = 0; i < 3; i++) {
    t.boton('o')
    t.avanzar(9)
    vistos.push(t.estado)
  }
  expect(vistos).toEqual(['tocar', 'modo', 'logo1', 'logo1'])
  expect(t.opc.vista).toBe('arriba')
  // The list of start-up screens belongs to the module and the first show took the question off
  // it, so even a new title goes straight to 'logo1'. The other tests leave `inicio` off or start
  // at the menu, and so use up nothing.
  const otra = await abrir({}, { inicio: true })
  expect(otra.t.estado).toBe('logo1')
})

test('splash screens: left alone both run and the picture comes in; a press fades out to the prompt', async () => {
  const { t } = await abrir()
  // 'entrada' begins at tick 221 and these 628 ticks bring it to its 407th; the next one, 629,
  // enters 'start'.
  t.avanzar(103 + 103 + 15 + 407)
  // Whoever is asked to press leads on with that press: nothing comes in any more.
  expect([t.estado, t.arte?.conAviso]).toEqual(['entrada', false])
  t.avanzar()
  expect(t.arte?.conAviso).toBe(true)
  expect(t.registro.map(r => [r.estado, r.cuadro])).toEqual([
    ['logo1', 0],
    ['logo2', 103],
    ['negro', 206],
    ['entrada', 221],
    ['start', 629],
  ])
  const { t: u } = await abrir()
  u.avanzar(9)
  u.boton('izq')
  // The press moves the state's counter on to 82, so that 21 ticks remain of the 103. Then comes
  // 'start' instead of 'logo2', with the picture at 408 as if it had played through.
  expect(u.avanzar()).toMatchObject({ estado: 'logo1', f: 82 })
  expect(u.avanzar(21)).toMatchObject({ estado: 'start', g: 408 })
})

test('nobody there: the screen goes dark and the show begins again, unless somebody confirms', async () => {
  const s = sonido()
  const { t } = await abrir({ desde: 'start' }, { sonido: s })
  expect(t.avanzar(1000).estado).toBe('fundido')
  expect(s.dicho).toEqual(['song 1', '1ffff0c'])
  // A direction does not stop the fade; 'start' does, further down, and finds the picture
  // complete.
  t.boton('abajo')
  expect(t.avanzar(95).estado).toBe('fundido')
  expect(t.avanzar().estado).toBe('logo1')
  t.ir('fundido')
  t.boton('start')
  expect(t.avanzar()).toMatchObject({ estado: 'start', g: 408 })
})

test('the demonstration: a press ends it, its own end leads on, a fault is passed over', async () => {
  const cortar = vi.fn()
  let terminar: (cortada: boolean) => void = () => {}
  const { t } = await abrir(
    {},
    {
      alDemo(fin) {
        terminar = fin
        return cortar
      },
    },
  )
  t.avanzar(206)
  // With a demonstration to play, the black screen gives way after one tick instead of 15.
  expect(t.avanzar().estado).toBe('demo')
  t.boton('der')
  expect(t.avanzar().estado).toBe('start')
  expect(cortar).toHaveBeenCalledOnce()
  // The end is reported late, after the press has already cut the demonstration: it must not move
  // the state again.
  terminar(false)
  expect(t.estado).toBe('start')
  t.ir('demo')
  t.avanzar()
  terminar(false)
  expect(t.estado).toBe('entrada')
  t.alDemo = () => {
    throw new Error('no stage')
  }
  t.ir('demo')
  expect(t.avanzar().estado).toBe('entrada')
})

test('a choice: the music stops, the picture goes dark, and the record tells what was chosen', async () => {
  const s = sonido()
  const { t, fin } = await abrir({ desde: 'menu', cursor: 'nowhere' }, { sonido: s })
  // An id that no row has selects the first.
  expect(t.rueda.sel).toBe(0)
  t.toque(160, 180)
  // The tick that takes the tap counts, so the title closes on the 21st.
  t.avanzar(20)
  expect(t.visible).toBe(true)
  t.avanzar()
  expect(t.visible).toBe(false)
  const e = await fin
  // The level is missing beside the entry because this row leaves the question to whoever takes
  // over; the options still carry it.
  expect([e?.entrada, e && 'dificultad' in e, e?.opciones.dificultad]).toEqual(['jugar', false, 2])
  expect(s.dicho.at(-1)).toBe('1ffffff')

  const otra = t.mostrar({ desde: 'menu', cursor: 'museo' })
  await vi.waitFor(() => expect(t.estado).toBe('menu'))
  t.boton('o')
  t.avanzar(21)
  expect(await otra).toMatchObject({ entrada: 'museo', dificultad: 2 })
})

test('closed while it loads, or shown anew: whoever waited gets nothing', async () => {
  const t = new Titulo({ reloj: false })
  const cerrada = t.mostrar()
  // `mostrar` runs up to its first await at once, so there is already a show to close.
  t.cerrar()
  expect([await cerrada, t.visible]).toEqual([null, false])
  const primera = t.mostrar()
  const segunda = t.mostrar({ desde: 'menu' })
  expect(await primera).toBeNull()
  await vi.waitFor(() => expect(t.estado).toBe('menu'))
  t.cerrar()
  expect(await segunda).toBeNull()
})

test('a theme that is stopped while it loads stays silent', async () => {
  let cargado = () => {}
  const s: Prueba = Object.assign(sonido(), {
    escenario: null as string | null,
    cargarEscenario: (st: string) => {
      s.escenario = st
      return new Promise<void>(si => {
        cargado = si
      })
    },
  })
  const { t } = await abrir({ desde: 'menu' }, { sonido: s })
  t.cerrar()
  // What closing itself sent is thrown away: the code expected below can only come after this
  // point, and no song with it.
  s.dicho.length = 0
  cargado()
  await vi.waitFor(() => expect(s.dicho).toEqual(['1ffffff']))
})

test('optional screens: offered with what the pack has, and a broken one leads back', async () => {
  const ids = (t: Titulo) => t.especial.items.map(i => i.id)
  extras.valor = { preope: { paginas: [] }, camera: { cam_album: 1 }, brf: {} }
  const { t } = await abrir({ desde: 'menu', cursor: 'special' })
  expect(t.rueda.sel).toBe(6)
  t.boton('o')
  expect(t.avanzar(49).estado).toBe('especial')
  // `brf` is empty and adds no row, and the album stays out until there is a photo, although the
  // pack has its pictures.
  expect(ids(t)).toEqual(['preope', 'salir'])
  t.fotosAlbum = () => [agregarFoto([], { img: '' })]
  PANTALLAS.album = () => Promise.reject(new Error('no module'))
  // The rows are made anew on entering the state, so the album appears now.
  t.ir('especial')
  t.toque(160, 112)
  t.avanzar()
  expect([ids(t), t.estado]).toEqual([['preope', 'album', 'salir'], 'extra_carga'])
  await vi.waitFor(() => expect(t.estado).toBe('especial'))
  PANTALLAS.album = async () => ({
    Pantalla: class {
      fin = false
      async cargar() {}
      cuadro() {
        this.fin = true
      }
      dibujar() {}
    },
  })
  // The cursor still stands on the album after the failure, so a plain confirm opens it again.
  t.boton('o')
  t.avanzar()
  await vi.waitFor(() => expect(t.estado).toBe('extra'))
  expect(t.avanzar().estado).toBe('especial')
  t.boton('x')
  expect(t.avanzar(18).estado).toBe('menu')
})

test('who presses faster than the wheel turns gets the entry that he has turned to', async () => {
  const { t, fin } = await abrir({ desde: 'menu' })
  for (const b of ['abajo', 'abajo', 'o'] as const) {
    t.boton(b)
    t.avanzar()
  }
  // The confirm falls on tick 3, long before the wheel has made two turns of 11. Leaving takes 21
  // ticks with that one, so tick 23 ends the show: the choice did not wait for the wheel.
  t.avanzar(20)
  expect((await fin)?.entrada).toBe('museo')
})

test('the wheel turns one entry in 11 ticks while a direction is held, and comes round', async () => {
  const { t } = await abrir({ desde: 'menu' })
  t.botonVR('arriba')
  const pasos: [number, number][] = []
  for (let i = 0, antes = 0; i < 40; i++) {
    const { sel } = t.avanzar()
    if (sel !== antes) pasos.push([i, (antes = sel)])
  }
  t.botonVR('arriba', false)
  // The selection changes on the sixth tick of a turn, index 5, and then every 11. Going up from
  // row 0 leads to 9, the last of ten.
  expect(pasos).toEqual([
    [5, 9],
    [16, 8],
    [27, 7],
    [38, 6],
  ])
})

test.each([
  [0, 174, 'up'],
  [0, 195, 'down'],
  [26, 174, 'chosen'],
  [26, 195, 'chosen'],
  [26, 203, 'down'],
])('a thumb of %i rows on row %i of the wheel: %s', async (alto, y, que) => {
  const { t } = await abrir({ desde: 'menu' })
  // The getter gives null without a touch screen, so the thumb's height is put in its place.
  vi.spyOn(t, 'dedos', 'get').mockReturnValue(alto ? { alto, fondo: 224 } : null)
  t.toque(160, y)
  // Eight ticks are enough for the selection to change, and too few for a choice, which needs 21,
  // to close the title.
  t.avanzar(8)
  expect(t.estado === 'saliendo' ? 'chosen' : t.rueda.sel === 1 ? 'down' : 'up').toBe(que)
})

import { beforeEach, expect, test, vi } from 'vitest'
import { mandoDemo } from '../controles'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

let bits: () => number | null
let apretados: number[] = []
vi.mock('../controles', async traer => ({
  ...(await traer<typeof import('../controles')>()),
  mandoDemo: vi.fn(),
  mandosCrudos: () => [
    { buttons: Array.from({ length: 16 }, (_, i) => ({ pressed: apretados.includes(i) })) },
  ],
}))
beforeEach(() => {
  apretados = []
  vi.mocked(mandoDemo).mockImplementation(f => {
    bits = f ?? (() => null)
  })
})

const PASOS = [
  [0x1000, 3],
  [0x0820, 2],
]

/** The tour's first room, in play. */
async function vuelta(mas: Record<string, unknown> = {}) {
  const m = montar({
    archivos: {
      'vr/a_5.json': sala(),
      'vr/b_5.json': sala(),
      'guion/paddemo/a_0000.json': { pasos: PASOS },
      ...mas,
    },
  })
  await m.c.listo
  m.c.empezarDemo(0)
  await m.llegar()
  return m
}

test('a recording plays as soon as the room is drawn, and the tour goes on after it', async () => {
  const { c, pasar, llegar } = await vuelta()
  const palabras = Array.from({ length: 7 }, () => {
    pasar(1)
    return bits()
  })
  // The end mark never reaches the game.
  expect(palabras).toEqual([0x1000, 0x1000, 0x1000, 0x20, 0x20, 0, 0])
  expect([c.demoActiva, c.modo]).toEqual([true, 5])
  pasar(148)
  expect(c.demoTec?.st).toBe('a')
  pasar(1)
  await llegar()
  expect([c.st, c.demoTec?.t]).toEqual(['b', 0])
  // No recording: he stands still, until the room ends. Then come the next room, and the menu past the last one.
  pasar(400)
  expect([c.st, bits()]).toEqual(['b', 0])
  c.perder('tiempo')
  pasar(16)
  await llegar()
  expect([c.estado, c.demoTec, bits()]).toEqual(['menu', null, null])
})

test('keys and new buttons cut it, but not in its first ticks, and not what was held before', async () => {
  const tecla = (code: string, repeat = false) => Object.assign(new Event('keydown'), { code, repeat })
  vi.stubGlobal('KeyboardEvent', Event)
  apretados = [3]
  const { c, pasar, pagina, llegar } = await vuelta()
  vi.stubGlobal('KeyboardEvent', Event)
  pasar(5)
  pagina('keydown', tecla('KeyX'))
  pasar(10)
  pagina('keydown', tecla('ShiftLeft'))
  pagina('keydown', tecla('Enter', true))
  pasar(1)
  apretados = [3]
  pasar(1)
  expect(c.demoActiva).toBe(true)
  // In play, too, the game hears nothing of them.
  while (c.estado !== 'juego') pasar(1)
  expect([c.entrada('ShiftLeft'), c.entrada('Escape'), c.estado]).toEqual([true, true, 'juego'])
  apretados = [3, 5]
  pasar(1)
  await llegar()
  expect([c.estado, c.demoActiva, bits()]).toEqual(['menu', false, null])
})

test('a button of the headset’s controllers cuts it, too', async () => {
  const { c, pasar, llegar } = await vuelta()
  const boton = { pressed: true }
  const sesion = { inputSources: [{ gamepad: null }, { gamepad: { buttons: [boton] } }] }
  Object.assign(c.ctx, { renderer: { xr: { isPresenting: true, getSession: () => sesion } } })
  pasar(15)
  expect(c.demoActiva).toBe(true)
  boton.pressed = false
  pasar(1)
  boton.pressed = true
  pasar(1)
  await llegar()
  expect([c.estado, c.demoActiva]).toEqual(['menu', false])
})

test('one of the bonus title’s closes its briefing by itself, and ends after its goal', async () => {
  const ventana = { lineas: ['A'], cuadro_consola: { ancho: 100, alto: 50 } }
  const m = montar({ archivos: { 'vr/disco/x.json': sala({ sala: 'a', ventana, disco: {} }) } })
  const { c, pasar, hasta, llegar } = m
  await c.listo
  expect(c.empezarDemoTitulo()).toBe(false)
  c.demosTitulo = [{ clave: 'x', st: 'a', pasos: [] }]
  expect(c.empezarDemoTitulo()).toBe(true)
  await llegar()
  pasar(45)
  expect(c.win?.st).toBe(0)
  pasar(1)
  expect(c.win?.st).toBe(4)
  hasta('juego')
  c.ganar()
  const t = c.demoTec?.t ?? 0
  pasar(90)
  expect(c.demoTec?.t).toBe(t + 90)
  pasar(1)
  expect(c.demoTec).toBeNull()
  await llegar()
  expect(c.estado).toBe('menu')
})

test('whoever leaves the mode has his pad back at once', async () => {
  const { c } = await vuelta()
  c.cuadro()
  expect(bits()).toBe(0x1000)
  c.cerrar()
  expect([bits(), c.estado, c.demoTec]).toEqual([null, 'off', null])
  c.cerrar()
  expect(c.estado).toBe('off')
})

/*
 * Drives the mode through its calls, with made-up room files, and checks what a player would
 * notice: states, sounds, events, what he carries and where the camera is. The tests mount their
 * own instances, feed them keys, touches or loads, let a number of ticks pass and often compare
 * several values in one array. Loads are asynchronous, so a test that does something in the middle
 * of one has to wait for the right state first.
 */
import { Object3D, PerspectiveCamera, Vector3, type WebGLRenderer } from 'three'
import { expect, test, vi } from 'vitest'
import type { Armas } from '../armas'
import type { Registro } from '../comun/leer'
import { RUIDO } from '../comun/ruidos'
import { WP } from '../inventario'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * `mas` is spread last, so an `archivos` in it replaces the default room instead of adding to it.
 */
const con = (vr: Registro = {}, mas: Parameters<typeof montar>[0] = {}) =>
  montar({ archivos: { 'vr/a_0.json': sala(vr) }, ...mas })

test('a choice of the menu waits for its fade; leaving drops it, and another one takes its place', async () => {
  const { c, pasar, llegar, sucesos } = con()
  expect([c.entrada('Enter'), c.activo]).toEqual([false, false])
  await c.abrirMenu()
  expect([c.estado, c.congelado, c.bloqueaControl, c.entrada('F5'), sucesos]).toEqual([
    ...['menu', true, true, true],
    [['menu', undefined]],
  ])
  c.elegirMenu(99)
  c.elegirMenu(1)
  pasar(14)
  // The choice of entry 1 is still fading here; if closing kept it, the 40 ticks after the menu
  // reopens would carry it out.
  c.cerrar()
  await c.abrirMenu()
  pasar(40)
  expect(c.estado).toBe('menu')
  c.elegirMenu(0)
  c.elegirMenu(1)
  pasar(15)
  await llegar()
  expect([c.st, c.estado]).toEqual(['a', 'intro'])
  await c.abrirMenu()
  c.elegirMenu(0)
  pasar(30)
  expect([c.estado, sucesos.at(-1)]).toEqual(['off', ['salir', undefined]])
})

test('a direction that is let go while a room loads, or in another window, moves no menu later', async () => {
  const { c, pasar, pagina } = con()
  await c.abrirMenu()
  // The third number leads down from row 3 to row 4, so a key still believed held would move the
  // cursor within the 30 ticks.
  const camino = [-1, -1, 4, -1] as const
  for (const suelta of [() => c.soltar('ArrowDown'), () => pagina('blur', {})]) {
    c.entrada('ArrowDown')
    const carga = c.cargarSala('a', 0)
    // Yields one microtask at a time until the load has really begun, so that the release falls
    // inside it.
    while (c.estado !== 'cargando') await null
    suelta()
    await carga
    await c.abrirMenu()
    Object.assign(c.menuVR?.it[3] ?? {}, { vec: camino })
    pasar(30)
    expect(c.menuVR?.cur).toBe(3)
  }
})

test('without its menu the mode stays shut, and may be tried again', async () => {
  const archivos: Record<string, unknown> = { 'vr/menu.json': undefined }
  const { c } = montar({ archivos })
  await expect(c.abrirMenu()).rejects.toThrow('vr/menu.json')
  expect(c.estado).toBe('off')
  vi.stubGlobal(
    'fetch',
    vi.fn(async () => Response.json({})),
  )
  // The second failure names `items` instead of the file: the first one isn't kept, and the menu
  // is read again, now through fetch.
  await expect(c.listo).rejects.toThrow('items')
  expect(fetch).toHaveBeenCalled()
})

test('the pause: rows answer to a finger, the cross does nothing, START goes on', async () => {
  const { c, jugar, pasar, llegar, sonidos } = con()
  await jugar()
  expect([c.entrada('KeyP'), c.estado, c.congelado]).toEqual([true, 'pausa', true])
  c.entrada('KeyQ')
  c.entrada('F1')
  const { sx, sy, ox, oy } = c.marco()
  const toca = (y: number) => {
    c.clic(ox + 160 * sx, oy + y * sy)
    return c.pausa?.sel
  }
  // A row is hit when y is less than 9 away from its top plus 4: 151 covers 147 to 163 and 169
  // covers 165 to 181. So 164, 182 and 183 fall between rows and change nothing, while 184 reaches
  // the third. Two moves make two sounds.
  expect([164, 165, 182, 183, 184].map(toca)).toEqual([0, 1, 1, 1, 2])
  expect(sonidos).toEqual([31, 31])
  const { tiempo } = c
  pasar(50)
  c.entrada('Escape')
  expect([c.estado, c.tiempo]).toEqual(['juego', tiempo])
  c.entrada('Escape')
  c.entrada('ArrowDown')
  c.entrada('Enter')
  // 190 lies on the third row, but the choice is already fading and the touch is dropped.
  expect(toca(190)).toBe(1)
  pasar(15)
  await llegar()
  expect([c.estado, c.tiempo, c.pausa]).toEqual(['intro', 0, null])
})

test('the headset’s panel shows the frame a little below its top', () => {
  const xr = { isPresenting: true }
  const { c } = con({}, { ctx: { renderer: { xr } as unknown as WebGLRenderer } })
  vi.stubGlobal('innerWidth', 1920)
  vi.stubGlobal('innerHeight', 1080)
  expect(c.escala()).toMatchObject({ s: 4.5, ox: 53 })
  // 4.5 is 1080 / 240: the frame's 224 rows leave 16, which is 8 above and 8 below, and 8 × 4.5 =
  // 36. Sideways, 53 × 4.5 = 238.5.
  expect(c.marco()).toMatchObject({ sx: 4.5, ox: 238.5, oy: 36, margenX: 53, margenY: 8 })
  xr.isPresenting = false
  expect(c.marco().oy).toBe(0)
})

test('a listener that fails keeps nobody from hearing', async () => {
  const { c, sucesos, jugar } = con()
  const antes = vi.fn(() => {
    throw new Error('mine')
  })
  // Put at the head of the list, so its error comes before the other listeners have had their
  // turn.
  c.ev.sala?.unshift(antes)
  await c.cargarSala('a', 0)
  expect([antes.mock.calls.length, sucesos.map(s => s[0])]).toEqual([1, ['sala']])
  await jugar()
  expect(c.estado).toBe('juego')
})

// ---------------------------------------------------------------- the player's things

test('missions hand their own things to the player; whatever he does with them, he gets his own back', async () => {
  const armas = { actual: 3, plaxet: [1], minas: [1], granadas: [1] }
  const disco = (inventario?: Registro) => sala({ sala: 'a', disco: inventario ? { inventario } : {} })
  const m = montar({
    archivos: {
      'vr/disco/x.json': disco({ armas: [6, -1], armas_max: [20, 0], items: [1], arma: 0, item: 0 }),
      'vr/disco/y.json': disco({ armas: [0, 3], items: [], arma: 1 }),
      'vr/disco/z.json': disco(),
      'vr/a_0.json': sala({ municion: { balas: 5 } }),
    },
    ctx: { armas: () => armas as unknown as Armas },
  })
  const { c, inventario: inv } = m
  inv.armas[WP.FENNICK] = 8
  inv.armasMax = Array(10).fill(30)
  inv.racionTemp = -5
  const suyo = inv.equipaje()
  await c.cargarMision('x')
  // A weapon that the mission doesn't give becomes -1, as FENNICK does despite its 8, and the
  // maximum of 0 leaves the player's 30 in place.
  expect([inv.armas.slice(0, 2), inv.armasMax.slice(0, 2), inv.items[0], inv.armas[WP.FENNICK]]).toEqual([
    ...[
      [6, -1],
      [20, 30],
    ],
    ...[1, -1],
  ])
  expect([armas, c.balasTotales, c.conInventario]).toEqual([
    { actual: -2, plaxet: [], minas: [], granadas: [] },
    ...[6, true],
  ])
  await c.cargarMision('y')
  inv.racionTemp = 99
  expect(c.balasTotales).toBe(3)
  // These know no inventory: the rules' own pistol serves.
  await c.cargarMision('z')
  expect([c.conInventario, c.daInventario, c.balasTotales]).toEqual([false, false, 0])
  await c.cargarSala('a', 0)
  expect([c.conInventario, c.balasTotales]).toEqual([false, 5])
  c.cerrar()
  // Compared with the baggage taken before the first mission, so nothing that the missions handed
  // out may remain in it.
  expect(inv.equipaje()).toEqual(suyo)
})

test('a silenced shot is heard by those nearby only', async () => {
  const aqui = new Vector3()
  const adelante = new Vector3(0, 0, 1)
  for (const [silenciador, ruido] of [
    [true, RUIDO.LEVE],
    [false, RUIDO.DISPARO],
  ]) {
    const { c, jugar } = con({ municion: { balas: 9, silenciador } })
    await jugar()
    c.J?.disparar(aqui, adelante)
    expect([silenciador, c.J?.ruido.p, c.balasTotales]).toEqual([silenciador, ruido, 8])
  }
})

test('another body is put on for its rooms alone, and strikes in its own way', async () => {
  const puesto = new Object3D()
  const vessik = {
    actual: null as Object3D | null,
    // Finishes a moment after it is called, which lets the last part of the test close the room
    // before the body arrives.
    async activar() {
      await null
      this.actual = puesto
    },
    desactivar() {
      this.actual = null
    },
    golpear: vi.fn(() => true),
  }
  const { c, jugar, respirar } = montar({
    archivos: { 'vr/a_0.json': sala({ vessik: { modelo: 'm' } }), 'vr/b_0.json': sala() },
    ctx: { vessik },
  })
  await jugar()
  const { J } = c
  const [p, d] = [new Vector3(), new Vector3(0, 0, 1)]
  J?.golpear(p, d)
  expect([vessik.actual, vessik.golpear.mock.calls.length, J?.rumboOrvekVR?.()]).toEqual([puesto, 1, Math.PI])
  await jugar('b')
  c.J?.golpear(p, d)
  expect([vessik.actual, vessik.golpear.mock.calls.length]).toEqual([null, 1])
  // It comes when the player has left already.
  const carga = c.cargarSala('a', 0)
  while (!c.J) await null
  c.cerrar()
  await carga
  await respirar()
  expect(vessik.actual).toBeNull()
})

// ---------------------------------------------------------------- its camera

test('without a camera file a room shows its fixed shots', async () => {
  const toma = (n: number) => [0, 0, 0, n * 1000, 0, 0, 0, 0, 0]
  const { c, pasar } = con({ camaras: { 0: toma(1), 1: toma(2), 4: toma(3) } })
  await c.cargarSala('a', 0)
  const ve = () => c.camaraEspecial()?.pos.x ?? null
  const intro = Array.from({ length: 41 }, () => {
    pasar(1)
    return ve()
  })
  // Index i holds the view after i + 1 ticks: the first shot is still there at the ninth tick, the
  // second stands from the tenth to the thirty-ninth, and the fortieth gives the camera back.
  expect([intro[8], intro[9], intro[38], intro[39]]).toEqual([1, 2, 2, null])
  pasar(60)
  c.ganar()
  pasar(89)
  expect(ve()).toBe(3)
  pasar(1)
  expect(ve()).toBeNull()
})

test('after a scene the view slides back to the player’s in a second', async () => {
  const { c, jugar } = con()
  await jugar()
  const rig = new Object3D()
  const cam = new PerspectiveCamera(60)
  rig.add(cam)
  const cuadro = (x: number, fov: number, dt = 0.25) => {
    cam.position.set(x, 0, 0)
    cam.fov = fov
    rig.updateMatrixWorld(true)
    c.mezclarSalida(cam, false, dt)
    return [cam.position.x, cam.fov]
  }
  const { J, vr } = c
  if (!J || !vr) throw new Error('no room')
  Object.assign(vr, { disco: {} })
  J.padVR = 1
  c.camEscena.add(4)
  cuadro(10, 30)
  J.padVR = 0
  // Position and field of view move linearly, a quarter of the way per step: 10 × 0.75 = 7.5 and
  // 30 + 30 × 0.25 = 37.5. After the fourth step nothing of the scene is left.
  expect([cuadro(0, 60), cuadro(0, 60), cuadro(0, 60), cuadro(0, 60)]).toEqual([
    [7.5, 37.5],
    [5, 45],
    [2.5, 52.5],
    [0, 60],
  ])
  // Under the game's camera there is nothing to lead back to.
  J.padVR = 1
  cuadro(10, 30)
  J.padVR = 0
  cam.position.set(0, 0, 0)
  c.mezclarSalida(cam, true, 0.1)
  expect(cam.position.x).toBe(0)
})

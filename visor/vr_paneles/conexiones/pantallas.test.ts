/*
 * Runs the panels' connections against a fake headset, fake canvases and a fake painter, and
 * checks which panels show, what is drawn or uploaded, and which calls come back to the screens.
 * Each test hands the panels a hand-made screen object, changes its fields, steps frames with
 * cuadro and then reads the result. Headset, panels and the two drawing logs are made anew before
 * each test, while the painter R is shared. Input is set on the headset and needs a frame after it
 * before its effect can be expected.
 */
import { Group, Mesh, PerspectiveCamera } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { CascoFalso, def, lienzosFalsos, pintorFalso } from '../maqueta'
import { VRPaneles } from '../vr_paneles'
import type { Pantallas } from '.'

let casco: CascoFalso
let vr: VRPaneles
let llamadas: ReturnType<typeof lienzosFalsos>['llamadas']
let trazos: ReturnType<typeof lienzosFalsos>['trazos']

const { R } = pintorFalso()
/**
 * Uses the stubbed document, so it can only be called once beforeEach has run, not while the
 * module loads.
 */
const lienzo = (w: number, h: number) =>
  Object.assign(document.createElement('canvas'), { width: w, height: h })
const cuadro = (n = 1) => {
  for (; n > 0; n--) {
    vr.update(1 / 60)
    vr.dibujar(R, vr.cam)
  }
}
const vistos = () => vr.mostrados.map(p => p.id).join(' ')
/**
 * Down and up get a frame each, so the panels see both edges of the press.
 */
const apretar = (lado: 'left' | 'right', i: number) => {
  for (const si of [true, false]) {
    casco.boton(lado, i, si)
    cuadro()
  }
}
/**
 * The point is in the panel's logical pixels. Aiming gets a frame of its own, so the pointer
 * already rests there when button 0 goes down.
 */
const tocar = (panel: string, x: number, y: number) => {
  casco.apuntar('right', vr.puntoDe(panel, x, y))
  cuadro()
  apretar('right', 0)
}
/**
 * A point that went through the world and back may carry small fractions; whatever is not a number
 * passes unchanged.
 */
const redondo = (l: unknown[]) => l.map(v => (typeof v === 'number' ? Math.round(v) : v))

// The document is stubbed before the panels are built, because connections make canvases from it.
// The function returned is vitest's clean-up after each test.
beforeEach(() => {
  const f = lienzosFalsos()
  llamadas = f.llamadas
  trazos = f.trazos
  vi.stubGlobal('document', f.document)
  casco = new CascoFalso()
  vr = new VRPaneles({ xr: casco, renderer: R, camara: new PerspectiveCamera() })
  return () => vi.unstubAllGlobals()
})

test('the loading screen follows the page’s own, and leaves the buttons to others', () => {
  const partes: Record<string, { textContent: string }> = {
    '.pc-t': { textContent: '' },
    '.pc-p': { textContent: '37 %' },
  }
  const carga = { style: { display: 'flex', opacity: '' }, querySelector: (c: string) => partes[c] }
  vr.conectar({ dom: lienzosFalsos({ 'pantalla-carga': carga }).document as unknown as Pantallas['dom'] })
  cuadro()
  const barra = () => llamadas.findLast(([que]) => que === 'fillRect')
  expect([vistos(), vr.captura]).toEqual(['carga', null])
  expect(barra()).toEqual(['fillRect', 44, 34, 232 * 0.37, 6])
  expect(llamadas.find(([que]) => que === 'fillText')?.[1]).toBe('LOADING')
  // A text without a number gives a bar of width 0. Of the three frames only the first finds a
  // change, so the uploads go from 1 to 2.
  Object.assign(partes['.pc-p'] ?? {}, { textContent: 'soon' })
  cuadro(3)
  expect([barra()?.[3], vr.panel('carga')?.subidas]).toEqual([0, 2])
  // At 0.05 the panel is already gone, although the element is still displayed.
  carga.style.opacity = '0.05'
  cuadro()
  expect(vistos()).toBe('')
})

test('game over darkens the world, and is worked where it stands on the page', () => {
  const cv = Object.assign(lienzo(1280, 720), { getBoundingClientRect: () => ({ left: 7, top: 9 }) })
  const g = {
    ...{
      activo: true,
      step: 0,
      count: 256,
      option: 0,
      gradient: 0,
      listo: true,
      fondo: 102,
      cv,
      aparte: null,
    },
    escala: () => ({ s: 3, ox: 160, oy: 0 }),
    tecla: vi.fn(),
    toque: vi.fn(),
  }
  vr.conectar({ gameOver: g })
  cuadro()
  // The cut starts at ox 160 and is 320 × 3 = 960 wide and 240 × 3 = 720 high. A fondo of 102 out
  // of 255 makes the black 0.4 opaque.
  expect([trazos[0]?.partes, vr.esferas.negro.material.opacity]).toEqual([
    [160, 0, 960, 720, 0, 0, 640, 480],
    0.4,
  ])
  tocar('gameover', 160, 130)
  const [{ clientX, clientY }] = g.toque.mock.calls[0] ?? [{}]
  // Page place, canvas offset and scale add up: 7 + 160 + 160 × 3 = 647, and 9 + 0 + 130 × 3 =
  // 399.
  expect(redondo([clientX, clientY])).toEqual([647, 399])
  for (const i of [4, 5]) apretar('right', i)
  apretar('left', 3)
  // Three buttons were pressed, yet only two keys may arrive.
  expect(g.tecla.mock.calls.map(([e]) => e.code)).toEqual(['Enter', 'Enter'])
})

test('of a lift’s menu only the plate shows, larger; its points are the plate’s own', () => {
  const m = {
    ...{ visible: true, lienzo: lienzo(640, 480), firma: () => 1 },
    caja: () => ({ x: 100, y: 60, w: 120, h: 150 }),
    boton: vi.fn(),
    apuntar: vi.fn(),
    tocar: vi.fn(),
  }
  // Until this is true nivel throws; the connection catches it and answers null, so the frame goes
  // on without the panel.
  let hay = false
  vr.conectar({
    nivel() {
      if (!hay) throw new Error('no stage')
      return { ascensorUI: m }
    },
  })
  cuadro()
  expect(vistos()).toBe('')
  hay = true
  cuadro()
  // The plate of 120 × 150 is shown 1.6 times as large: 192 × 240.
  expect([vr.panel('ascensor')?.lw, vr.panel('ascensor')?.lh]).toEqual([192, 240])
  // The canvas is 640 wide for 320 logical pixels, so the plate's box is doubled for the cut.
  expect(trazos[0]?.partes.slice(0, 4)).toEqual([200, 120, 240, 300])
  tocar('ascensor', 96, 120)
  // The enlargement is taken back and the plate's corner added: 100 + 96 / 1.6 = 160, and 60 + 120
  // / 1.6 = 135.
  expect(redondo(m.tocar.mock.lastCall ?? [])).toEqual([160, 135])
})

test('the sign of a call is taken over again when it names another button', () => {
  const cvAviso = Object.assign(lienzo(320, 224), { hidden: false })
  // Neither malla nor panelVR gives a mesh, so the radio's own screen gets no panel and the sign
  // stands alone.
  const vocast = { abierto: false, malla: null, panelVR: () => null, cvAviso, avisado: 'Y' }
  vr.conectar({ vocast })
  cuadro(2)
  vocast.avisado = 'B'
  cuadro(2)
  expect([vistos(), vr.panel('vocast_llamada')?.subidas]).toEqual(['vocast_llamada', 2])
})

// ---------------------------------------------------------------- challenge rooms

function salas() {
  const fondo = new Mesh()
  // Left unset here: connecting fills in fondoAparte, as it does gpuAparte below, and the tests
  // call them to read the answer.
  const menuD: { activo: boolean; fondoAparte?: () => boolean } = { activo: true }
  const c = {
    ...{ estado: 'menu', f: 0, todo: false, aviso: null, img: new Set<string>(), barrasCine: 0.5, menuD },
    menu: { nivel: 1, i: 2, j: 'x' },
    cv: lienzo(1280, 720),
    escala: () => ({ s: 3, ox: 53 }),
    entrada: vi.fn(),
    soltar: vi.fn(),
    clic: vi.fn(),
    fondoMenu: { mallaPanel: vi.fn<() => Mesh | null>(() => fondo) },
    tituloD: {
      ...{ activo: false, pant: 'menu', gpuAparte: undefined as (() => boolean) | undefined },
      grupo: new Group(),
      mallaPanel() {
        return this.grupo
      },
      pintarGPU: vi.fn(),
    },
  }
  return { c, fondo }
}

test('the menus of the challenge rooms are taken over when they change, while their backdrop moves by itself', () => {
  const { c, fondo } = salas()
  // The mesh is missing for one frame. Until it hangs on the panel fondoAparte must answer false;
  // the next frame asks again and attaches it.
  c.fondoMenu.mallaPanel.mockReturnValueOnce(null)
  vr.conectar({ cendral: c })
  cuadro()
  expect([fondo.parent, c.menuD.fondoAparte?.()]).toEqual([null, false])
  cuadro()
  expect([fondo.parent, fondo.visible, c.menuD.fondoAparte?.()]).toEqual([vr.panel('vr')?.mesh, true, true])
  // The step count alone must not cause an upload, whereas a newly arrived image must.
  c.f = 99
  cuadro()
  expect(vr.panel('vr')?.subidas).toBe(1)
  c.img.add('tex')
  cuadro()
  expect(vr.panel('vr')?.subidas).toBe(2)
  // The bonus title takes the place of both menus.
  c.tituloD.activo = true
  cuadro()
  expect([fondo.visible, c.tituloD.gpuAparte?.(), c.tituloD.pintarGPU.mock.calls]).toEqual([
    false,
    true,
    [[79]],
  ])
  // With the headset off the title is no longer told that it is drawn apart, but the cinema bars
  // are still reported.
  casco.puesto = false
  cuadro()
  expect([c.tituloD.gpuAparte?.(), vr.barrasCine?.()]).toEqual([false, 0.5])
})

test('in a room the clock alone shows, and START pauses; then the pause has all buttons, and hears them go up', () => {
  const { c } = salas()
  c.estado = 'juego'
  vr.conectar({ cendral: c })
  casco.boton('left', 3, true)
  cuadro()
  expect([vistos(), vr.captura, c.entrada.mock.calls]).toEqual(['vr_reloj', null, [['KeyP']]])
  c.estado = 'pausa'
  // Letting START go reaches soltar neither here nor later: the only release expected is that of
  // the stick.
  casco.boton('left', 3, false)
  cuadro()
  casco.palanca('left', 0, 1)
  cuadro()
  casco.palanca('left', 0, 0)
  cuadro()
  expect([vistos(), c.entrada.mock.lastCall, c.soltar.mock.calls]).toEqual([
    'vr',
    ['ArrowDown'],
    [['ArrowDown']],
  ])
  tocar('vr', 100, 50)
  // Here ox counts logical pixels, so it is scaled too: (100 + 53) × 3 = 459, and 50 × 3 = 150.
  expect(redondo(c.clic.mock.lastCall ?? [])).toEqual([459, 150])
})

// ---------------------------------------------------------------- videos

test('a video is drawn for each picture, over black, and cut by the buttons alone', () => {
  const cv = lienzo(640, 448)
  const movie = { activo: true, lienzoVR: vi.fn(() => cv), saltarVR: vi.fn() }
  // Connecting twice must leave one panel; with the hud below that makes two.
  vr.conectarFinal({ movie }).conectarFinal({ movie })
  vr.agregar(def('hud', { tipo: 'hud' }))
  cuadro(3)
  const p = vr.panel('movie')
  // Three frames give three uploads, as there is no signature. The height follows the picture's
  // shape: 3.4 × 224 / 320 = 2.38.
  expect([vistos(), vr.paneles.length, p?.subidas, p?.mesh.scale.toArray()]).toEqual([
    'movie',
    2,
    3,
    [3.4, 2.38, 1],
  ])
  apretar('left', 1)
  expect(movie.saltarVR).not.toHaveBeenCalled()
  // Pressed and let go, but cut once, since only the way down counts.
  apretar('right', 4)
  expect(movie.saltarVR).toHaveBeenCalledTimes(1)
})

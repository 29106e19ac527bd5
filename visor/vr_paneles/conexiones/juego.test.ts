/*
 * Runs the panels for inventory, fights, notices, veils and labels against a faked page and
 * headset. Every test connects its screens, changes the faked state, lets frames of 10 ms pass,
 * and then reads which panels, spheres or labels show. The page's elements and the panels are made
 * anew before each test, and the faked document hands out the same elements that a test changes
 * afterwards.
 */
import { type Mesh, type MeshBasicMaterial, PerspectiveCamera, Vector3 } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { subir } from '../lienzos'
import { CascoFalso, lienzosFalsos } from '../maqueta'
import { VRPaneles } from '../vr_paneles'
import type { CartelMundo } from './rotulos'

let casco: CascoFalso
let vr: VRPaneles

/**
 * Holds just what the connections read from an element: its text, its hidden flag and its inline
 * style.
 */
const elemento = () => ({
  hidden: false,
  textContent: '',
  style: { opacity: '', transition: '', transitionProperty: '', background: '', backgroundColor: '' },
})
let pagina: Record<'hud' | 'aviso' | 'fundido' | 'daño', ReturnType<typeof elemento>>
/** What the page's stylesheet says. */
const ESTILO = {
  transitionProperty: 'color, opacity',
  transitionDuration: '1s, 400ms',
  backgroundColor: 'red',
}

/**
 * Rounding gives a whole number of frames, whatever the product's floating-point error.
 */
const pasar = (segundos: number) => {
  for (let n = Math.round(segundos * 100); n > 0; n--) vr.update(0.01)
}
const vistos = () => vr.mostrados.map(p => p.id).join(' ')
const lienzo = () => Object.assign(document.createElement('canvas'), { width: 320, height: 240 })

beforeEach(() => {
  pagina = { hud: elemento(), aviso: elemento(), fundido: elemento(), daño: elemento() }
  vi.stubGlobal('document', lienzosFalsos(pagina).document)
  vi.stubGlobal('getComputedStyle', () => ESTILO)
  casco = new CascoFalso()
  vr = new VRPaneles({ xr: casco, camara: new PerspectiveCamera() })
  return () => vi.unstubAllGlobals()
})

function inventario() {
  const carteles: CartelMundo[] = []
  return {
    ...{
      listo: true,
      visible: true,
      cv: lienzo(),
      k: 1,
      abreAbajo: false,
      menu: -1,
      version: 1,
      aparte: null,
    },
    base: [
      [16, 184],
      [256, 184],
    ] as const,
    // A getter, so that it follows the menu when a test changes it later.
    get abierto(): boolean {
      return this.menu >= 0
    },
    carteles,
    conLetras: true,
    verTextos: (ver: (c: CartelMundo) => void) => carteles.forEach(ver),
    letra: vi.fn(),
    // Cells exist only in the lower right of the layout, so a ray can hit the open menu's panel
    // and still miss them.
    casillaEn: (x: number, y: number) => (x > 250 && y > 180 ? 0 : -1),
    tocarVR: vi.fn(),
    botonVR: vi.fn(),
  }
}

test('an open menu takes the place of strip and notice; its ray hits the cells alone, and beside them one fires', () => {
  const inv = inventario()
  vr.conectar({ inventario: inv, hud: { franja: lienzo(), versionFranja: 1 } })
  pagina.aviso.textContent = 'Quiet'
  pagina.aviso.style.opacity = '1'
  pasar(0.1)
  expect([vistos(), vr.captura]).toEqual(['items armas hud aviso', null])
  casco.boton('right', 1, true)
  pasar(0.01)
  // With no menu open nothing captures the buttons, yet the inventory hears this one, as bit 2.
  expect(inv.botonVR.mock.calls).toEqual([[2, true]])
  inv.menu = 1
  pasar(0.01)
  expect([vistos(), vr.captura?.id, vr.panel('armas')?.lw]).toEqual(['items armas', 'armas', 300])

  const apuntar = (x: number, y: number) => {
    casco.apuntar('right', vr.puntoDe('armas', x, y))
    pasar(0.01)
    return vr.manos.right.panel?.id
  }
  // The weapon menu begins at 256 + 60 − 300 = 16 across and 184 + 36 − 206 = 14 down. The first
  // point is thus 116, 204 in the layout, left of the cells, and the second is 276, 204, on one.
  expect([apuntar(100, 190), apuntar(260, 190)]).toEqual([undefined, 'armas'])
  casco.boton('right', 0, true)
  pasar(0.01)
  // Rounded, because the point comes back from a ray through the scene and isn't exact.
  expect(inv.tocarVR.mock.lastCall?.map(Math.round)).toEqual([276, 204])
})

// ---------------------------------------------------------------- what lies over the page

test('a notice comes and goes within its time, and is gone with the game’s layer', () => {
  vr.conectar({})
  const { aviso, hud } = pagina
  const alfa = () => Number(vr.panel('aviso')?.alfa.toFixed(2))
  aviso.textContent = 'Quiet'
  aviso.style.opacity = '1'
  // Half of the 0.4 s that a full change takes.
  pasar(0.2)
  expect([alfa(), vistos()]).toEqual([0.5, 'aviso'])
  pasar(0.2)
  expect(alfa()).toBe(1)
  // The notice keeps its own opacity of 1; hiding the layer alone sends it to 0.
  hud.hidden = true
  pasar(0.4)
  expect([alfa(), vistos()]).toEqual([0, ''])
})

/**
 * An invisible sphere counts as 0, whatever opacity its material still has.
 */
const negro = () => (vr.esferas.negro.visible ? Number(vr.esferas.negro.material.opacity.toFixed(2)) : 0)

test('the curtain closes and opens by the headset’s own clock', () => {
  vr.conectar({})
  const { style } = pagina.fundido
  const visto: number[] = []
  // The faked stylesheet gives opacity 400 ms, so 0.2 s is halfway and 41 frames outlast the
  // change. With "none" the curtain is closed at the first look already.
  for (const [opacidad, transicion] of [
    ['1', ''],
    ['0', ''],
    ['1', 'none'],
    ['0', ''],
  ] as const) {
    style.opacity = opacidad
    style.transition = transicion
    pasar(0.2)
    visto.push(negro())
    pasar(0.21)
    visto.push(negro())
  }
  expect(visto).toEqual([0.5, 1, 0.5, 0, 1, 1, 0.5, 0])
  style.opacity = '1'
  pasar(0.2)
  pagina.hud.hidden = true
  // One frame is enough: a hidden layer drops the curtain without a fade.
  pasar(0.01)
  expect(negro()).toBe(0)
})

// In the last case the inline style is empty and the computed colour is the word red, which has no
// numbers, so the fixed red is used.
test.each([
  ['#c00', 'cc0000'],
  ['rgb(255, 255, 255)', 'ffffff'],
  ['', 'cc0000'],
])('the flash of a hit has the colour of the page’s: %s', (fondo, debe) => {
  vr.conectar({})
  Object.assign(pagina.daño.style, { background: fondo, opacity: '0.18', transition: 'none' })
  // One frame shows the full 0.18, since the transition is "none".
  pasar(0.01)
  const { tinte } = vr.esferas
  expect([tinte.visible, tinte.material.opacity, tinte.material.color.getHexString()]).toEqual([
    true,
    0.18,
    debe,
  ])
})

// ---------------------------------------------------------------- names of things

const cartel = (msg: string, z: number, mas: Partial<CartelMundo> = {}): CartelMundo => ({
  ...{ pos: new Vector3(0, 1.3, z), h: 0.3, msg, color: 'blanco', sube: 0, cartel: false },
  ...mas,
})
const rotulos = () => {
  vr.escena.updateMatrixWorld()
  // Labels are known by the draw order 40 of their first child; other visible objects of the scene
  // are left out.
  return vr.escena.children
    .filter(o => o.visible && o.children[0]?.renderOrder === 40)
    .map(o => o.children[0] as Mesh<never, MeshBasicMaterial>)
}

test('a name has the same size to the eye wherever the thing is, and rises no further than it should', () => {
  const inv = inventario()
  vr.conectar({ inventario: inv })
  // The same name near, ten times as far, and far with a rise of 40.
  inv.carteles.push(cartel('RATION', -0.5), cartel('RATION', -5), cartel('RATION', -5, { sube: 40 }))
  pasar(0.01)
  const [cerca, lejos, alto] = rotulos()
  if (!cerca || !lejos || !alto) throw new Error('no labels')
  expect(lejos.scale.x / cerca.scale.x).toBeCloseTo(10)
  // Equal names share one texture.
  expect(lejos.material.map).toBe(cerca.material.map)
  const y = (m: Mesh) => m.getWorldPosition(new Vector3()).y
  // An eighth of a label's height serves as the unit: the rise of 40 is held at 16 of them.
  expect((y(alto) - y(lejos)) / (lejos.scale.y / 8)).toBeCloseTo(16)
  // An open menu has the eye to itself.
  inv.menu = 0
  pasar(0.01)
  expect(rotulos()).toEqual([])
})

test('so many different names are kept, and the oldest goes first', () => {
  const inv = inventario()
  vr.conectar({ inventario: inv })
  const idas: string[] = []
  for (let i = 0; i < 43; i++) {
    // The sign is replaced, so one name shows at a time and each frame brings a new one.
    inv.carteles[0] = cartel(`ITEM ${i}`, -2)
    pasar(0.01)
    // The listener is added right after the name's first frame, before later names can push its
    // texture out.
    rotulos()[0]?.material.map?.addEventListener('dispose', () => idas.push(`ITEM ${i}`))
  }
  // Of 43 names the first two have gone, so 41 are still kept.
  expect(idas).toEqual(['ITEM 0', 'ITEM 1'])
})

test('a fight shows its bars while it has some, drawn anew only when they change; a stage that went takes them along', () => {
  const hud = { version: 1, conBarras: true, pintarFranja: vi.fn() }
  let pelea: { hud: typeof hud; frame: number; reloj: HTMLCanvasElement | null } | null = null
  // The fight is passed as a function and asked again later, so the panels can be registered
  // before there is one.
  vr.conectar({ pelea: () => pelea })
  pasar(0.02)
  expect(vistos()).toBe('')
  pelea = { hud, frame: 0, reloj: null }
  for (let i = 0; i < 3; i++) {
    // The version runs 1, 1, 2 over three frames, which makes two drawings.
    hud.version = i < 2 ? 1 : 2
    pasar(0.01)
    // Nothing is rendered in this test, so the shown panels are handed to subir directly.
    vr.mostrados.forEach(subir)
  }
  expect([vistos(), hud.pintarFranja.mock.calls.length]).toEqual(['jefe', 2])
  hud.conBarras = false
  // Without bars but with a clock canvas, the countdown shows in place of the bars.
  pelea.reloj = lienzo()
  pasar(0.01)
  expect(vistos()).toBe('cuenta')
  pelea = null
  pasar(0.01)
  expect(vistos()).toBe('')
})

// The cinema, the game on a big screen, and the black bars.
import { Group, Mesh, PerspectiveCamera, Scene } from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import { Demo } from '../demo'
import { CascoFalso, lienzosFalsos, pintorFalso } from './maqueta'
import { VRPaneles } from './vr_paneles'

let casco: CascoFalso
let vr: VRPaneles
let dibujadas: ReturnType<typeof pintorFalso>['dibujadas']
let R: ReturnType<typeof pintorFalso>['R']
let rig: Group
let cam: PerspectiveCamera
let juego: Scene

beforeEach(() => {
  vi.stubGlobal('document', lienzosFalsos().document)
  casco = new CascoFalso()
  ;({ R, dibujadas } = pintorFalso())
  rig = new Group()
  cam = new PerspectiveCamera()
  rig.add(cam)
  juego = new Scene()
  juego.name = 'juego'
  vr = new VRPaneles({ xr: casco, renderer: R, camara: cam })
  return () => vi.unstubAllGlobals()
})

/** Frames of a game that is shown on the big screen. */
const jugar = (n = 1) => {
  for (let i = 0; i < n; i++) {
    vr.update(1 / 60)
    // Between `update` and `dibujar`: the game's picture has to be on the screen before the room
    // with the panels is drawn.
    vr.dibujarPantalla(R, cam, juego)
    vr.dibujar()
  }
}
/**
 * Empties the record as it reads it, so each call names what was drawn since the last one.
 */
const nombres = () => dibujadas.splice(0).map(([que]) => que)

function escena(): Demo {
  const demo = new Demo()
  demo.activa = true
  demo.escena = new Scene()
  demo.escena.name = 'escena'
  demo.grupo = new Group()
  return demo
}

test('a scene is drawn once, over black; without it the screen goes, and comes back before the eyes', () => {
  const demo = escena()
  const { pivote } = vr.cine
  vr.update()
  expect(vr.dibujarCine(R, cam, demo)).toBe(true)
  // The scene goes first, as a picture for the screen; then the black room, and the panels over it
  // without clearing.
  expect(nombres()).toEqual(['escena', 'vr_fondo', 'vr_paneles'])
  expect([pivote.visible, R.xr.enabled, R.getRenderTarget()]).toEqual([true, true, null])
  expect(demo.camara.view).toBeNull()

  // While the next one loads it stays black.
  demo.activa = false
  vr.update()
  vr.dibujarCine(R, cam, demo)
  expect(nombres()).toEqual(['vr_fondo', 'vr_paneles'])

  casco.mirar(40)
  // Three seconds without a scene, in steps of one.
  for (let i = 0; i < 3; i++) vr.update(1)
  expect(pivote.visible).toBe(false)
  vr.dibujarCine(R, cam, demo)
  // Heading 0 is along −Z and left is positive, as in `mirar`, so a screen before the eyes has the
  // head's 40°.
  expect(Math.atan2(-pivote.position.x, -pivote.position.z)).toBeCloseTo((40 * Math.PI) / 180, 5)
  casco.puesto = false
  expect(vr.dibujarCine(R, cam, demo)).toBe(false)
})

test('a scene that fails leaves the renderer as it was', () => {
  const demo = escena()
  demo._dibujarEscena = () => {
    throw new Error('context lost')
  }
  vr.update()
  expect(() => vr.dibujarCine(R, cam, demo)).toThrow('context lost')
  // The error goes on to the caller, but only after the headset's output, the clearing and the
  // render target are back.
  expect([R.xr.enabled, R.autoClear, R.getRenderTarget()]).toEqual([true, true, null])
})

test('the game is drawn once, without what hangs on the player, and by nobody while a scene plays', () => {
  let visto: boolean | null = null
  const { render } = R
  R.render = (s, c) => {
    // Read in the middle of drawing, because the rig is visible again by the time `jugar` returns.
    if (s === juego) visto = rig.visible
    render(s, c)
  }
  jugar()
  expect(nombres()).toEqual(['juego', 'vr_fondo', 'vr_paneles'])
  expect([visto, rig.visible, vr.pantallaActiva]).toEqual([false, true, true])
  vr.marcarCine({ saltear() {} })
  expect(vr.dibujarPantalla(R, cam, juego)).toBe(false)
  vr.update()
  // The first update hides the screen but still counts it as active; the second ends that too.
  expect([vr.pantalla.pivote.visible, vr.pantallaActiva]).toEqual([false, true])
  vr.update()
  expect([vr.pantallaActiva, nombres()]).toEqual([false, []])
})

test('the screen stands still while the character walks, and comes after a turn by more than 50°', () => {
  // The live vector of the screen, not a copy: places to compare with later have to be cloned.
  const { position } = vr.pantalla.pivote
  const rumbo = () => {
    const d = position.clone().sub(vr.cab.pos)
    return (Math.atan2(-d.x, -d.z) * 180) / Math.PI
  }
  jugar()
  const antes = position.clone()
  expect(antes.distanceTo(vr.cab.pos)).toBeCloseTo(3, 5)
  // The false headset's eyes don't hang on the rig, so walking in the game means moving both by
  // the same amount. Below, the eyes move alone.
  for (const o of [rig, casco.ojos]) o.position.x += 1.5
  jugar()
  expect(position.x).toBeCloseTo(antes.x + 1.5, 5)
  casco.mirar(45)
  jugar(100)
  // A turn of 45° is under the limit, so even after 100 frames the screen keeps its heading of 0.
  expect(rumbo()).toBeCloseTo(0, 3)
  casco.mirar(55)
  jugar(200)
  // At 55° it follows; 200 frames are a little over three seconds, enough to come within 2° of the
  // head.
  expect(Math.abs(rumbo() - 55)).toBeLessThan(2)
  // He walks about his room: it drags behind him.
  const aqui = position.clone()
  casco.ojos.position.z += 1
  jugar()
  // One frame after a step of 1 m it has moved, but by less than a tenth of that.
  expect(position.z - aqui.z).toBeGreaterThan(0)
  expect(position.z - aqui.z).toBeLessThan(0.1)
})

test('bars are on the screen where the game is on it, else at the edges of the view, and never over a menu', () => {
  vr.barrasCine = () => 0.5
  const { telon, pivote } = vr.pantalla
  // Render order 6 tells the bars from the screen's other children.
  const puestas = () => pivote.children.filter(o => o.visible && o.renderOrder === 6)
  jugar()
  expect(vr.estado().barras).toEqual({ k: 0.5, donde: 'pantalla' })
  /** Upper and lower edge, as parts of the screen's height. */
  const bordes = puestas().map(o => {
    if (!(o instanceof Mesh)) return null
    const { geometry: g, position } = o
    g.computeBoundingBox()
    // Turns heights around the screen's middle into parts from the top down: half the height up
    // gives 0, half the height down gives 1.
    return [g.boundingBox.max.y, g.boundingBox.min.y].map(y => 0.5 - (y + position.y) / telon.alto)
  })
  // At k 0.5 the upper bar covers 24 of 240 lines and the lower one 40, from 200 to the end.
  expect(bordes).toEqual([
    [expect.closeTo(0, 6), expect.closeTo(24 / 240, 6)],
    [expect.closeTo(200 / 240, 6), expect.closeTo(1, 6)],
  ])
  // A frame without `dibujarPantalla`: the bars leave the screen for the edges of the view.
  vr.update()
  vr.dibujar()
  expect([vr.estado().barras, puestas().length]).toEqual([{ k: 0.5, donde: 'vista' }, 0])
  vr.dibujarSolo()
  expect(vr.estado().barras).toBeNull()
})

/*
 * Checks four things that the headset's options change: whether a transparent material may be
 * drawn in one pass, when bone matrices are sent, the stored quality level, and the frame rate
 * asked of a session. Materials, geometries and skeletons are real three.js objects, while the
 * renderer and its session are small fakes that record what they are told. Storage is a map shared
 * by all tests, and the switches in `CASCO` are global, so both carry over unless they are put
 * back.
 */
import {
  AdditiveBlending,
  Bone,
  BoxGeometry,
  type BufferGeometry,
  type Camera,
  DoubleSide,
  Group,
  type Material,
  Mesh,
  MeshBasicMaterial,
  type MeshBasicMaterialParameters,
  NormalBlending,
  PlaneGeometry,
  Scene,
  Skeleton,
  SkinnedMesh,
  type WebGLRenderer,
} from 'three'
import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { CASCO, calidadCasco, frecuenciaCasco, instalarCasco } from '.'
import { PUBLICOS } from './interruptores'
import { unaPasadaDaIgual } from './pasadas'
import { esPlana } from './plana'

const guardado = new Map<string, string>()
beforeEach(() => vi.stubGlobal('localStorage', almacenFalso(guardado)))
// Some tests turn these switches off; left so, they would change the outcome of the tests that
// follow.
afterEach(() => {
  vi.unstubAllGlobals()
  CASCO.transparentes = CASCO.huesos = true
})

const cristal = (op: MeshBasicMaterialParameters = {}) =>
  new MeshBasicMaterial({ transparent: true, side: DoubleSide, ...op })

// ---------------------------------------------------------------- one pass or two

const pliegue = () => {
  // Coordinates reach 1, so the tolerance is 0.00001 and a corner raised by 0.01 is well out of
  // the plane.
  const g = new PlaneGeometry(2, 2, 2, 1)
  g.attributes.position.setZ(0, 0.01)
  return g
}
/** Two sheets in one plane that face away from each other. */
const espalda = () => {
  const g = new PlaneGeometry()
  // The second triangle is 2, 1, 3 instead of 2, 3, 1: same plane, opposite winding, so its normal
  // points the other way.
  g.setIndex([0, 2, 1, 2, 1, 3])
  return g
}
const sinArea = () => {
  const g = new PlaneGeometry()
  // The empty triangle comes first on purpose: it must not become the plane that the others are
  // compared with.
  g.setIndex([0, 0, 1, 0, 2, 1, 2, 3, 1])
  return g
}
/**
 * Light that is added gives the same sum in whatever order the faces come, provided that none of
 * them writes depth and hides another.
 */
const suma = { blending: AdditiveBlending, depthWrite: false }
const piel = (g: BufferGeometry, m: Material) => new SkinnedMesh(g, m)

// Columns: name, geometry, material options, whether one pass is enough, and how to make the
// object if not as a plain mesh.
test.each<[string, BufferGeometry, MeshBasicMaterialParameters, boolean, typeof piel?]>([
  ['a pane', new PlaneGeometry(), {}, true],
  ['a pane with a triangle of no area', sinArea(), {}, true],
  ['a pane that is bent', pliegue(), {}, false],
  ['a pane whose halves face apart', espalda(), {}, false],
  ['a box', new BoxGeometry(), {}, false],
  ['a box of light', new BoxGeometry(), suma, true],
  ['a box of light that hides what is behind it', new BoxGeometry(), { ...suma, depthWrite: true }, false],
  ['somebody made of light', new BoxGeometry(), suma, true, piel],
  ['a flat somebody: his bones may bend him', new PlaneGeometry(), {}, false, piel],
  ['a pane drawn as wires', new PlaneGeometry(), { wireframe: true }, false],
])('one pass shows the same: %s', (_, g, op, una, hacer) => {
  const m = cristal(op)
  expect(unaPasadaDaIgual(m, g, hacer?.(g, m) ?? new Mesh(g, m))).toBe(una)
})

test('a geometry that changes is measured anew', () => {
  const g = new PlaneGeometry()
  expect(esPlana(g)).toBe(true)
  // The array has changed but its version hasn't, so the earlier answer still stands until
  // `needsUpdate` raises the version.
  g.attributes.position.setZ(3, 1)
  expect(esPlana(g)).toBe(true)
  g.attributes.position.needsUpdate = true
  expect(esPlana(g)).toBe(false)
})

test('a shared material is decided for each object, and whoever forced it keeps his word', () => {
  const [hoja, caja] = [new Mesh(new PlaneGeometry()), new Mesh(new BoxGeometry())]
  // Calls the hook by hand, with the arguments that three.js passes just before it draws an
  // object.
  const dibujar = (m: Material, o: Mesh) =>
    m.onBeforeRender({} as WebGLRenderer, new Scene(), {} as Camera, o.geometry, o, new Group())
  const m = cristal({ blending: NormalBlending })
  // The same material goes from pane to box and back, so an answer kept per material would fail at
  // the second or third draw.
  const pases = [hoja, caja, hoja].map(o => {
    dibujar(m, o)
    return m.forceSinglePass
  })
  expect(pases).toEqual([true, false, true])
  // A box with this material would otherwise get two passes; the value set by its owner has to
  // survive.
  const forzado = cristal({ forceSinglePass: true })
  dibujar(forzado, caja)
  expect(forzado.forceSinglePass).toBe(true)
  // The last draw was of the pane too, so the flag stays true and the version must not rise, which
  // would make three.js look at the program again.
  const { version } = m
  dibujar(m, hoja)
  // Nothing new, nothing to compile.
  expect(m.version).toBe(version)
  CASCO.transparentes = false
  dibujar(m, hoja)
  expect(m.forceSinglePass).toBe(false)
})

// ---------------------------------------------------------------- bones

test('bones are sent when they have moved, and when somebody else has touched what was sent', () => {
  const hueso = new Bone()
  const e = new Skeleton([hueso])
  e.computeBoneTexture()
  // Counts the uploads of one frame: the counter starts afresh, `antes` makes its change, and
  // three updates stand for three passes over the same skeleton.
  const subidas = (antes = () => {}) => {
    PUBLICOS.__rendCasco(true)
    antes()
    hueso.updateMatrixWorld()
    for (let pase = 0; pase < 3; pase++) e.update()
    return PUBLICOS.__rendCasco().huesosSubidos
  }
  expect(subidas()).toBe(1)
  expect(subidas()).toBe(0)
  expect(subidas(() => hueso.position.setX(2))).toBe(1)
  // Element 12 of a column-major matrix is the shift in x. The bone was bound at the origin, so
  // moving it to 2 shows up as 2.
  expect(e.boneMatrices?.[12]).toBe(2)
  // The bone hasn't moved here; the raised texture version alone must cause one more upload.
  expect(subidas(() => e.boneTexture && (e.boneTexture.needsUpdate = true))).toBe(1)
  // With the switch off nothing is counted, yet each plain update raises the texture's version by
  // one.
  PUBLICOS.__rendCascoSet('huesos', false)
  expect(subidas()).toBe(0)
  const version = e.boneTexture?.version ?? 0
  e.update()
  expect(e.boneTexture?.version).toBe(version + 1)
})

// ---------------------------------------------------------------- quality and rate

/** A renderer that tells what it was asked. */
function casco(sesion: object | null = null) {
  // Keeps the listeners by event name, so that a test can fire `sessionend` itself.
  const oyentes = new Map<string, () => void>()
  const xr = {
    isPresenting: false,
    escala: 0,
    setFramebufferScaleFactor: (v: number) => void (xr.escala = v),
    getSession: () => sesion,
    addEventListener: (e: string, f: () => void) => void oyentes.set(e, f),
  }
  return { R: { xr, compile: vi.fn() } as unknown as WebGLRenderer, xr, oyentes }
}

test.each([
  ['1', 1, 'BALANCED'],
  ['7', 0, 'HIGH'],
  ['1.5', 0, 'HIGH'],
  ['', 0, 'HIGH'],
])('stored quality "%s" is level %i', async (valor, nivel, nombre) => {
  guardado.set('hw_vrcalidad', valor)
  // The level is read from storage when the module loads, so it has to be loaded anew after the
  // value is written.
  vi.resetModules()
  const { calidadCasco } = await import('./calidad')
  expect([calidadCasco.nivel, calidadCasco.nombre()]).toEqual([nivel, nombre])
})

test('the wrist is drawn every other frame for both, and starts afresh with another quality', () => {
  calidadCasco.poner(0)
  const cuadros = () => [1, 2, 3, 4].map(dt => calidadCasco.dtHud(dt))
  expect(cuadros()).toEqual([1, 2, 3, 4])
  calidadCasco.poner(1)
  // A skipped frame gives null and its time is added to the next: 1 + 2 = 3, then 3 + 4 = 7.
  expect(cuadros()).toEqual([null, 3, null, 7])
  // Leaves 5 waiting in a half-finished pair. If the change of quality didn't drop it, the next
  // pair would not begin with null.
  calidadCasco.dtHud(5)
  calidadCasco.rotar()
  expect(cuadros()).toEqual([null, 3, null, 7])
  // From level 2 one step on wraps to 0, and one step back wraps to 2, which is also what gets
  // stored.
  expect([calidadCasco.rotar(), calidadCasco.rotar(-1), guardado.get('hw_vrcalidad')]).toEqual([0, 2, '2'])
})

test('a resolution that is chosen in the headset waits for the next time', () => {
  vi.useFakeTimers()
  calidadCasco.poner(0)
  const { R, xr, oyentes } = casco()
  instalarCasco(R)
  expect(xr.escala).toBe(1)
  xr.isPresenting = true
  calidadCasco.poner(2)
  // The event arrives while `isPresenting` is still true, so the scale can't change yet; it does
  // once the flag is down and the timers have run.
  oyentes.get('sessionend')?.()
  expect(xr.escala).toBe(1)
  xr.isPresenting = false
  vi.runAllTimers()
  expect(xr.escala).toBe(0.8)
  vi.useRealTimers()
})

// Columns: name, rates on offer, rate wanted, rate to ask for, label. In the third row 90 and 54
// are both 18 away from 72, so the earlier one wins.
test.each<[string, number[] | undefined, number, number | undefined, string]>([
  ['one that it has', [72, 60], 60, 60, '60 HZ (NOW 90)'],
  ['the nearest one', [72, 90], 60, 72, '60 HZ (NOW 90)'],
  ['the first of two as near', [90, 54], 72, 90, '72 HZ (NOW 90)'],
  ['none', undefined, 60, undefined, '60 HZ (NOW 90)'],
])('a session is asked for %s', (_, tiene, hz, pide, nombre) => {
  // Refuses each request; a rejection that nobody handles would make the test run fail.
  const updateTargetFrameRate = vi.fn(() => Promise.reject(new Error('busy')))
  const supportedFrameRates = tiene && Float32Array.from(tiene)
  instalarCasco(casco({ frameRate: 90, supportedFrameRates, updateTargetFrameRate }).R)
  frecuenciaCasco.poner(hz)
  expect([frecuenciaCasco.pedida, frecuenciaCasco.nombre()]).toEqual([pide, nombre])
  // A headset that has it already isn't asked.
  expect(updateTargetFrameRate.mock.calls).toEqual(pide && pide !== 90 ? [[pide]] : [])
})

/*
 * Runs the VR effects tick by tick without a renderer and compares their numbers, geometry and
 * matrices with values worked out from the tables and formulas. The random numbers and the sparks
 * are reached through `kit`, imported afresh for each test, while the materialisation and the warp
 * are imported once and keep their module state from test to test. Effects advance by `cuadro`,
 * and the materialisation needs `actualizarMallas` after it before its geometry can be read. The
 * warp acts when a mesh is drawn, so its test calls the draw handlers by hand.
 */
import {
  AdditiveBlending,
  BoxGeometry,
  DataTexture,
  Group,
  Mesh,
  MeshBasicMaterial,
  Object3D,
  PerspectiveCamera,
  Scene,
  Vector3,
  type WebGLRenderer,
} from 'three'
import { beforeEach, expect, test, vi } from 'vitest'
import type { Chispas as ClaseChispas } from './chispas'
import { materialConsola } from './material'
import { Materializacion } from './materializacion'
import { Warp } from './warp'

const camara = new PerspectiveCamera(60, 4 / 3, 0.1, 100)
camara.position.set(0, 1, 6)
// Nothing renders here, so the world matrix has to be brought up to date by hand; quads and flares
// take the camera's axes from it.
camara.updateMatrixWorld()
camara.updateProjectionMatrix()

// ---------------------------------------------------------------- one row of random numbers, and the sparks

let kit: typeof import('./index')
beforeEach(async () => {
  // Without the reset the import would answer with the same module, and the row would go on where
  // the last test left it.
  vi.resetModules()
  kit = await import('./index')
})

test('the row of random numbers begins with the page, and all effects draw from it', () => {
  expect([1, 2, 3, 4, 5].map(() => kit.rand())).toEqual([19915, 19390, 6099, 9382, 16769])
  const c = new kit.Chispas({ datos: null, textura: null, camara })
  c.cuadro()
  expect(kit.rand()).not.toBe(18704)
})

/** A square of 2 m before the camera, and one corner that hangs on it alone. */
const PIEZA = {
  v: [
    [-1000, 0, 0],
    [1000, 0, 0],
    [1000, 2000, 0],
    [-1000, 2000, 0],
  ],
  ady: [[1], [0, 2], [1, 3], [2]],
}
/**
 * Twelve numbers are the four corners of one ribbon, and a slot with nothing but zeros counts as
 * unused. The slices are copies.
 */
const tramos = (c: ClaseChispas) => {
  const { array } = c.obj.geometry.getAttribute('position')
  const vivos: number[][] = []
  for (let i = 0; i < array.length; i += 12) {
    const q = [...array.slice(i, i + 12)]
    if (q.some(v => v !== 0)) vivos.push(q)
  }
  return vivos
}

test('sparks run along edges, on ribbons of 80 mm, and never more than eight at a time', () => {
  const c = new kit.Chispas({ datos: { piezas: [{ v: [], ady: [] }, PIEZA] }, textura: null, camara })
  let mayor = 0
  for (let f = 0; f < 1000; f++) {
    c.cuadro()
    const vivos = tramos(c)
    mayor = Math.max(mayor, vivos.length)
    // Both sides of the ribbon lie as far from the edge, whose ends are corners.
    const fuera = vivos.find(q => {
      // The middle between corners 0 and 1, without its sign because the piece is symmetrical in
      // x. Corners at x 960 and 1040 give a middle of 1000 and a width of 80, which lies on the
      // side edge.
      const [x, y, z] = [0, 1, 2].map(k => Math.abs((q[k] + q[k + 3]) / 2))
      const ancho = Math.hypot(q[0] - q[3], q[1] - q[4], q[2] - q[5])
      return ancho < 76 || ancho > 80.1 || z > 1 || Math.min(Math.abs(x - 1000), y, Math.abs(y - 2000)) > 1
    })
    if (fuera || c.obj.visible !== vivos.length > 0) throw new Error(`tick ${f}: ${fuera}`)
  }
  expect(mayor).toBeGreaterThan(8)
  expect(mayor).toBeLessThanOrEqual(48)
})

test('out of view sparks die at the next corner; without neighbours they end, without data none is born', () => {
  const lejos = camara.clone()
  // Half a turn puts the piece behind the camera.
  lejos.rotation.y = Math.PI
  lejos.updateMatrixWorld()
  const solo = { v: [[0, 0, 0]], ady: [[]] }
  // Each row has its own ceiling of ribbons. The last three give no edge to run along: a corner
  // without neighbours, pieces that are no list, and neighbours that name no corner.
  for (const [datos, cam, mayor] of [
    [{ piezas: [PIEZA] }, lejos, 4 * 8],
    [{ piezas: [solo] }, camara, 0],
    [{ piezas: 'x' }, camara, 0],
    [{ piezas: [{ v: [[0, 0, 0]], ady: [[7, -1, 'x']] }] }, camara, 0],
  ] as const) {
    const c = new kit.Chispas({ datos, textura: null, camara: cam })
    for (let f = 0; f < 300; f++) {
      c.cuadro()
      expect(tramos(c).length).toBeLessThanOrEqual(mayor)
    }
  }
})

// ---------------------------------------------------------------- materialisation

const nueva = (t = 45) => new Materializacion({ centro: new Vector3(3, 1, 2), t, tex: {}, camara })

test('the white rises to a quarter, breaks off, flashes and ends on tick 62', () => {
  const m = nueva()
  // The leading 0 makes the index equal to the tick.
  const blanco: number[] = [0]
  while (!m.fin && blanco.length < 100) {
    m.cuadro()
    m.actualizarMallas()
    blanco.push(m.blanco)
  }
  expect(blanco.length - 1).toBe(62)
  // The wash grows by 255/180 a tick, so tick 46 gives 65. Tick 47 puts the flash in its place,
  // still at 0; tick 48 shows 255 − 17 = 238, and the fifteenth tick of the flash reaches 0.
  expect([blanco[46], blanco[47], blanco[48], blanco[61], blanco[62]]).toEqual([65, 0, 238, 17, 0])
  expect(m.grupo.visible).toBe(false)
})

test('light gathers at the centre: nothing is darker than none, and the ring opens on ticks 1 to 11', () => {
  const m = nueva()
  const mallas = m.grupo.children.filter(o => o instanceof Mesh)
  const aros: number[] = []
  let activas = 0
  for (let f = 1; f <= 46; f++) {
    m.cuadro()
    m.actualizarMallas()
    m.grupo.updateMatrixWorld(true)
    const vistas = mallas.filter(x => x.visible)
    for (const { geometry: g } of vistas) {
      expect(Math.min(...g.getAttribute('col').array)).toBeGreaterThanOrEqual(0)
      // A glint starts 5100 mm out, and its half side of 80 along two camera axes adds at most
      // about 113.
      expect(Math.max(...g.getAttribute('position').array.map(Math.abs))).toBeLessThan(5300)
    }
    if (vistas.some(x => x.geometry.getAttribute('position').count === 4)) aros.push(f)
    const n = vistas.filter(x => x.geometry.getAttribute('position').count > 4).length
    // The countdown stands at 46 − f, and the trails begin at 45, 30 and 22: ticks 1, 16 and 24.
    // Only the ring has as few as four vertices.
    if (n > activas) expect([1, 16, 24]).toContain(f)
    activas = n
  }
  expect(aros).toEqual([1, 2, 3, 4, 5, 6, 7, 8, 9, 10, 11])
  expect(activas).toBe(4)
  expect(new Vector3().setFromMatrixPosition(mallas[0].matrixWorld).toArray()).toEqual([3, 1, 2])
})

test('flares lie on one line, and there are none behind the camera or after their life', () => {
  const m = nueva()
  m.cuadro()
  const plano = (p: Vector3) => ({ x: p.x / 10, y: p.y / 10 })
  const [uno, , , , , mayor, detras] = m.lente(plano)
  // The brightness is 30 on odd ticks and 25 on even ones; this is tick 1.
  expect([uno.lado, uno.k, mayor.lado]).toEqual([8, 30, 70])
  // The cross product is zero when the three points share a line. The last one has a negative
  // place, so it lies beyond the first.
  const cruz = (mayor.x - uno.x) * (detras.y - uno.y) - (mayor.y - uno.y) * (detras.x - uno.x)
  expect(Math.abs(cruz)).toBeLessThan(1e-6)
  expect(m.lente(() => null)).toEqual([])
  // That makes 46 ticks, past the flares' 45 but before the flash, so it is their own life that
  // ends them.
  for (let f = 0; f < 45; f++) m.cuadro()
  expect(m.lente(plano)).toEqual([])
})

// ---------------------------------------------------------------- warp

const indices = (w: Warp, n: number) => {
  const vistos: string[] = []
  for (let i = 0; i < n; i++) {
    w.cuadro()
    // Joined into a string at once, since `escala` hands out the same array every time.
    vistos.push(w.escala.map(v => Math.round(v * 4096)).join(' '))
  }
  return vistos
}

test('in: absent, a point, a thin tall line, then he widens; out is the same backwards, and both ends stay', () => {
  const w = new Warp()
  const nada = '0 0'
  expect(indices(w, 2)).toEqual([nada, nada])
  w.entrar()
  const entra = indices(w, 16)
  // Entering starts at place 15 and steps down before the first reading, so places 14, 13 and 12
  // are empty and 11 is the first with any size.
  expect(entra.slice(0, 4)).toEqual([nada, nada, nada, '2 1'])
  expect(entra.slice(11)).toEqual(['64 16000', '256 12000', '1024 8000', '4096 4096', '4096 4096'])
  w.salir()
  const sale = indices(w, 16)
  expect(sale.slice(0, 14)).toEqual(entra.slice(0, 14).toReversed())
  expect(sale.slice(14)).toEqual([nada, nada])
  expect(new Warp({ oculto: false }).normal).toBe(true)
})

function cuerpo() {
  const obj = new Group()
  const hueso = new Object3D()
  hueso.name = 'hueso_0'
  hueso.position.y = 1
  const malla = new Mesh(new BoxGeometry(), new MeshBasicMaterial())
  malla.position.y = 1.5
  obj.add(hueso, malla)
  obj.position.x = 4
  obj.rotation.y = 0.7
  obj.updateMatrixWorld(true)
  return { obj, malla }
}

test('only what is drawn changes: about the hip, never twice, and every handler comes back', () => {
  const { obj, malla } = cuerpo()
  const suyo = vi.fn()
  const otra = new Mesh()
  otra.onBeforeRender = suyo
  obj.add(otra)
  const antes = malla.matrixWorld.clone()
  const w = new Warp({ oculto: false })
  w.enganchar(obj)
  expect(malla.onBeforeRender).toBe(Object3D.prototype.onBeforeRender)

  w.salir()
  // Three ticks out lead to place 3: 64 across and 16000 in height.
  indices(w, 3)
  w.enganchar(obj)
  const R = {} as WebGLRenderer
  const dibujar = (m: Mesh) =>
    m.onBeforeRender(R, new Scene(), camara, m.geometry, new MeshBasicMaterial(), new Group())
  // Drawn three times, because each drawing must start from the mesh's real place; otherwise the
  // stretch would multiply.
  for (let i = 0; i < 3; i++) dibujar(malla)
  dibujar(otra)
  expect(suyo).toHaveBeenCalledOnce()
  // 0.5 m above the hip, at nearly four times the height.
  const punto = (x: number) => new Vector3(x, 0, 0).applyMatrix4(malla.matrixWorld)
  expect(punto(0).distanceTo(new Vector3(4, 1 + (0.5 * 16000) / 4096, 0))).toBeLessThan(1e-6)
  expect(punto(1).distanceTo(punto(0))).toBeCloseTo(64 / 4096)
  expect([obj.scale.x, malla.scale.x]).toEqual([1, 1])

  w.soltar()
  expect(malla.onBeforeRender).toBe(Object3D.prototype.onBeforeRender)
  expect(otra.onBeforeRender).toBe(suyo)
  // Letting go returns the handlers but leaves the stretched world matrix until this update.
  obj.updateMatrixWorld()
  expect(malla.matrixWorld.elements).toEqual(antes.elements)
})

test('console light is added, all or a quarter of it', () => {
  const t = new DataTexture()
  const fuerza = [undefined, 1, 3, 2].map(abr => {
    const m = materialConsola(t, { abr })
    expect([m.blending, m.uniforms.uTex.value]).toEqual([AdditiveBlending, t])
    return m.uniforms.uFuerza.value
  })
  expect(fuerza).toEqual([1, 1, 0.25, 1])
})

/*
 * Checks which shadow maps reach a floor mesh, how they are gathered into zones, and which
 * triangles and pixels each zone takes. The tests share module state: mapasEn opens a new frame
 * and writes the maps, mirar then groups them once for that frame and leaves its result in
 * sombreado until its next call.
 */
import { Matrix4, Mesh, PerspectiveCamera, PlaneGeometry, Scene, Vector4, WebGLRenderer } from 'three'
import { expect, it } from 'vitest'
import { alcances, imagen, Sombras, sombraU } from './sombras'
import { mirar, sombreado } from './zonas'

// A copy, as one whose corners have moved is drawn whole.
const suelo = new Mesh(new PlaneGeometry(60, 60, 60, 60).rotateX(-Math.PI / 2).clone())

function camaraEn(x: number, y: number, z: number, grados: number): PerspectiveCamera {
  const c = new PerspectiveCamera(grados, 1, 0.1, 100)
  c.position.set(x, y, z)
  c.lookAt(0, 0, 0)
  c.updateMatrixWorld()
  return c
}
/** Shows 20 m by 20 m of the floor. */
const arriba = camaraEn(0, 10, 0, 90)
const detras = camaraEn(0, 1.6, 12, 60)

/**
 * Object.create gives an object with the renderer's prototype without running its constructor, so
 * no WebGL context is needed.
 */
const sombras = new Sombras(Object.create(WebGLRenderer.prototype), new Scene(), 8)

/** One map for each place: a character stands there who darkens a metre round his feet. */
function mapasEn(lugares: readonly (readonly [x: number, z: number])[]): void {
  // A new frame.
  sombras.render([])
  sombraU.uSombraN.value = lugares.length
  lugares.forEach(([x, z], k) => {
    // Each lamp stands elsewhere.
    const giro = new Matrix4().makeRotationY(k)
    // From world to box: the feet move to the origin first, then turn by k radians. Lengths are
    // kept, so a box from -1 to 1 reaches one metre each way.
    sombraU.uSombraCaja.value[k].copy(giro.multiply(new Matrix4().makeTranslation(-x, 0, -z)))
    alcances[k].n = 1
    alcances[k].cajas.set([0, 0, 0, 1, 1, 1])
  })
}

// The masks hold bit k for map k. In the row, maps 0 and 1 start as separate groups 3.6 m apart;
// map 2 crosses both, so 4 | 1 | 2 = 7. Places at 25 and -28 are on the floor, which ends at 30,
// but outside the picture.
it.each([
  [
    'apart',
    arriba,
    [
      [-6, 0],
      [6, 0],
    ],
    [1, 2],
  ],
  [
    'side by side',
    arriba,
    [
      [0, 0],
      [1.5, 0],
    ],
    [3],
  ],
  [
    'in a row, the middle one last',
    arriba,
    [
      [-1.8, 0],
      [1.8, 0],
      [0, 0],
    ],
    [7],
  ],
  [
    'one behind the other',
    detras,
    [
      [0, 6],
      [0.2, 0],
      [0.5, -6],
    ],
    [1, 2, 4],
  ],
  [
    'partly out of the picture',
    arriba,
    [
      [-6, 0],
      [25, 0],
      [6, 6],
      [0, -28],
    ],
    [1, 4],
  ],
] as const)(
  'characters %s are drawn with the maps that can darken the same places',
  (_, camara, lugares, juntos) => {
    mapasEn(lugares)
    expect(mirar(suelo, suelo.geometry, false, camara)).toBe(true)
    const { recorte, zonas } = sombreado
    recorte?.partir(zonas)
    expect(zonas.map(z => z.mapas)).toEqual(juntos)
    const p = suelo.geometry.getAttribute('position')
    for (const [i, { mapas }] of zonas.entries()) {
      recorte?.mostrar(i)
      const { start, count } = recorte?.geo.drawRange ?? { start: 0, count: 0 }
      const vertices = new Set(recorte?.geo.index?.array.slice(start, start + count))
      for (const [k, [x, z]] of lugares.entries()) {
        // Every corner round a character's feet is drawn with his map, and with no other that doesn't reach it.
        const suyos = Array.from({ length: p.count }, (_, v) => v).filter(
          v => Math.abs(p.getX(v) - x) < 0.9 && Math.abs(p.getZ(v) - z) < 0.9,
        )
        // Without this, a place with no corners near it would pass the loop below unchecked.
        expect(suyos.length).toBeGreaterThan(0)
        for (const v of suyos) expect(vertices.has(v)).toBe((mapas & (1 << k)) !== 0)
      }
    }
  },
)

it('only the pixels round the characters are drawn again', () => {
  mapasEn([
    [-6, 0],
    [6, 0],
    [0, 6],
  ])
  mirar(suelo, suelo.geometry, false, arriba)
  expect(sombreado.zonas).toHaveLength(3)
  const en = new Vector4()
  for (const { recuadro } of sombreado.zonas) {
    recuadro.enPixeles(new Vector4(0, 0, 400, 400), en)
    // Three metres of twenty.
    expect(Math.max(en.z, en.w)).toBeLessThan(80)
  }
})

it('what one camera lacks another may show', () => {
  mapasEn([[-6, 0]])
  // Bit 0 of fuera drops map 0, but just for the camera stored beside it; for arriba mirar takes 0
  // instead.
  Object.assign(imagen, { camara: detras, fuera: 1 })
  expect(mirar(suelo, suelo.geometry, false, detras)).toBe(false)
  expect(mirar(suelo, suelo.geometry, false, arriba)).toBe(true)
})

it('nobody near darkens nothing', () => {
  // The floor ends at 30 and the box begins at 49: in alcanza the centre lies 50 away, more than 1
  // + 30.
  mapasEn([[50, 0]])
  expect(mirar(suelo, suelo.geometry, false, arriba)).toBe(false)
})

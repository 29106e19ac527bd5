// What a director can't see while he writes: walls before a face, people who hang in the air or stand in a wall.
import { Object3D, PerspectiveCamera } from 'three'
import { expect, test, vi } from 'vitest'
import { cineVR, PARPADEO, seguirToma } from '../../visor/app/casco/cine_plano'
import { PARED, type Punto3, type Zqc } from '../../visor/comun/tipos_nivel'
import { leerInfo } from '../../visor/demo/cabecera'
import { bajarCuadros } from '../../visor/demo/cuadros'
import { BLOQUE, CAMARA } from '../../visor/demo/datos'
import { escenario, type IdEscenario } from '../escenarios'
import { ESCENAS as bombas } from '../escenarios/bombas/escenas'
import { ESCENAS as cima } from '../escenarios/cima/escenas'
import { FINALES } from '../escenarios/cima/finales'
import { ESCENAS as salina } from '../escenarios/salina/escenas'
import { ESCENAS as torre } from '../escenarios/torre/escenas'
import { lectura } from '../escenarios/torre/libro'
import { FINALES as valle } from '../escenarios/valle/final'
import { ESCENAS as vivero } from '../escenarios/vivero/escenas'
import type { V3 } from '../mundo/horno'
import { Paquete } from '../paquete'
import { Actor } from './actor'
import { cuadros, escena, filmar } from './pelicula'

const TODAS = [...salina, ...bombas, ...vivero, ...torre, lectura, ...cima, ...FINALES, ...valle]
const HZ = 30
const MM = 1000

/** A wall through which nobody sees stands between two places in mm. */
function tapado({ grupos }: Zqc, [x0, y0, z0]: Punto3, [x1, y1, z1]: Punto3): boolean {
  // Seen from above, the line of sight and the wall are two segments, and they cross where both
  // shares lie between 0 and 1: t along the sight, u along the wall. Eye (0, 1500, 0), face (0,
  // 1500, 4000) and a wall from (-1000, 0, 1000) to (1000, 0, 1000), 3000 high: d is -8000000, t
  // 0.25, u 0.5, and the sight passes at 1500, so the face is hidden.
  return grupos.some(g =>
    g.paredes.some(({ a, b, alto, flags }) => {
      if (flags & PARED.vista) return false
      const [rx, rz, sx, sz] = [x1 - x0, z1 - z0, b[0] - a[0], b[2] - a[2]]
      // Zero when sight and wall run parallel, or one has no length in plan; dividing by it would
      // give no crossing.
      const d = rx * sz - rz * sx
      if (!d) return false
      const t = ((a[0] - x0) * sz - (a[2] - z0) * sx) / d
      const u = ((a[0] - x0) * rz - (a[2] - z0) * rx) / d
      const y = y0 + (y1 - y0) * t
      return t > 0 && t < 1 && u > 0 && u < 1 && y > a[1] && y < a[1] + alto
    }),
  )
}

/**
 * Height in metres of the highest floor under a place. A floor counts by the box round its
 * corners, with 1 mm to spare, and by the height of its first corner. Without any floor the answer
 * is minus infinity, which the caller reports as a fall without end.
 */
function piso({ grupos }: Zqc, [x, y, z]: V3): number {
  let mejor = Number.NEGATIVE_INFINITY
  for (const { puntos } of grupos.flatMap(g => g.pisos)) {
    const entre = (i: 0 | 2, v: number) =>
      v >= Math.min(...puntos.map(p => p[i])) - 1 && v <= Math.max(...puntos.map(p => p[i])) + 1
    const alto = puntos[0][1]
    // Somebody sunk up to 25 cm is still measured against the floor he sank into, while a storey
    // overhead is left out: at y 0, a floor at 3000 mm doesn't count.
    if (entre(0, x * MM) && entre(2, z * MM) && alto <= y * MM + 250) mejor = Math.max(mejor, alto)
  }
  return mejor / MM
}

test.each(TODAS.map(e => [`${e.st} ${e.numero}`, e] as const))(
  '%s: people stand on the floor, and faces are seen',
  (_, e) => {
    const { zqc } = escenario(e.st as IdEscenario)
    const { planos, actores } = e.pelicula
    const marcos = cuadros(e)
    const faltas = new Set<string>()
    marcos.forEach((c, f) => {
      // The middle of the frame, so that rounding can't put a shot's first frame into the shot
      // before: for one that begins at 1 s, frame 29 gives 0.983 and frame 30 gives 1.017.
      const t = (f + 0.5) / HZ
      const plano = planos.findLast(p => p.t0 <= t)
      const ojo: Punto3 = [c[0], c[1], c[2]]
      for (const [i, a] of actores.entries()) {
        if (!a.visto(f)) continue
        const { p } = a.lugarEn(f)
        const cae = p[1] - piso(zqc, p)
        if (Math.abs(cae) > 0.03) faltas.add(`${a.quien} ${i} is ${cae.toFixed(2)} m over the floor at ${p}`)
        const cara = a.ojos(f).map(v => v * MM)
        // Only whoever the shot looks at from its start must be seen; others may stand behind
        // walls.
        if (plano?.de.mira === a && tapado(zqc, ojo, [cara[0], cara[1], cara[2]]))
          faltas.add(`shot at ${plano.t0} s: a wall before ${a.quien} ${i}`)
      }
    })
    expect([...faltas]).toEqual([])
  },
)

/** m/s; who is carried faster than this while he sits still feels it in his stomach. */
const MAREA = 2.5

test.each(TODAS.map(e => [`${e.st} ${e.numero}`, e] as const))(
  '%s: from inside, nobody is turned within a shot, or flies',
  (_, e) => {
    const rig = new Object3D()
    const cabeza = new Object3D()
    cabeza.position.y = 1.6
    rig.add(cabeza)
    const camara = new PerspectiveCamera()
    const antes = camara.position.clone()
    const faltas: string[] = []
    cuadros(e).forEach(([x, y, z, mx, my, mz], f) => {
      // The place comes before `lookAt`, which works out the turn from where the camera stands.
      camara.position.set(x, y, z).divideScalar(MM)
      camara.lookAt(mx / MM, my / MM, mz / MM)
      // Nothing is rendered here, so the head's world matrix has to be brought up to date by hand.
      rig.updateMatrixWorld()
      // Cleared for each frame, so that what is read after the call belongs to this frame alone.
      cineVR.corte = 0
      seguirToma(rig, rig, cabeza.matrixWorld, camara.position, camara.quaternion, f === 0)
      const v = camara.position.distanceTo(antes) * HZ
      if (cineVR.corte === PARPADEO.deriva) faltas.push(`turned at ${f / HZ} s`)
      // The limit is about 8 cm a frame. Frames with a cut aren't measured, since a jump to
      // another place isn't a flight.
      if (!cineVR.corte && v > MAREA) faltas.push(`${v.toFixed(1)} m/s at ${f / HZ} s`)
      antes.copy(camara.position)
    })
    expect(faltas).toEqual([])
  },
)

test('the engine reads back what was filmed', async () => {
  // Eyes at 31 m become 31000 mm, close to the 32767 that an Int16 can hold.
  const e = escena(7, 'salina', p => {
    const a = p.actor('orvek')
    p.toma(1, { ojo: [31, 1.5, -31], mira: a }, { ojo: [-31, 1.5, 31], mira: a })
    a.en([0, 0, 0], 'este').camina([1, 0, 0])
    p.toma(0.5, { ojo: [0, 1, 2], mira: [0, 1, 0] })
    p.rotula('Salt', 'Sal', 0)
  })
  const p = new Paquete()
  filmar(p, e)
  const info = leerInfo(JSON.parse(new TextDecoder().decode(p.leer('demos/7/demo.json'))), 7)
  vi.stubGlobal('fetch', async () => new Response(new Uint8Array(p.leer('demos/7/cuadros.bin') ?? [])))
  const datos = await bajarCuadros('x', info.n_cuadros, info.cuadros.stride)
  vi.unstubAllGlobals()
  expect(datos).toEqual(Int16Array.from(cuadros(e).flat()))
  // Shots of 1 s and 0.5 s make 45 frames, each with the camera's values and one person's block.
  expect(datos.length).toBe(45 * (CAMARA.valores + BLOQUE.huesos + 48))
  expect(info.modelos).toMatchObject([{ glb: 'personajes/orvek.glb', visible_cuadros: 45 }])
  expect([...info.texturas.values()].map(t => p.leer(t.png) !== undefined)).toEqual([true])
})

/** Lowest and highest point of a model, m. */
function alturas(glb: Uint8Array): [number, number] {
  // A GLB has 12 bytes of header, then the length of its JSON chunk; the JSON itself starts at
  // byte 20. `byteOffset` matters because the array may be a view into a larger buffer.
  const largo = new DataView(glb.buffer, glb.byteOffset).getUint32(12, true)
  const { accessors }: { accessors: { min?: number[]; max?: number[] }[] } = JSON.parse(
    new TextDecoder().decode(glb.subarray(20, 20 + largo)),
  )
  // The bounds stand in the accessors, so no vertex need be read. Each accessor that has them must
  // have a second component, or the result becomes NaN.
  const y = accessors.flatMap(({ min, max }) => (min && max ? [min[1]!, max[1]!] : []))
  return [Math.min(...y), Math.max(...y)]
}

test.each([
  ['the canal and the ponds are full', 'salina', -0.15, -0.07],
  ['upper storeys stand at their height', 'torre', -0.3, 17.6],
] as const)('away from its stage a scene brings along what the stage lacks: %s', (_, st, abajo, arriba) => {
  const p = new Paquete()
  for (const m of escenario(st).modelos) p.escribir(m.ruta, m.datos)
  filmar(
    p,
    escena(9, st, d => d.toma(0.1, { ojo: [0, 1, 2], mira: [0, 1, 0] })),
  )
  const { mapas } = leerInfo(JSON.parse(new TextDecoder().decode(p.leer('demos/9/demo.json'))), 9)
  const [y0, y1] = alturas(p.leer(mapas[0]!.glb)!)
  expect([y0, y1]).toEqual([expect.closeTo(abajo, 1), expect.closeTo(arriba, 1)])
})

test('a line that outlasts its scene stops the build', () => {
  expect(() =>
    escena(8, 'salina', p => {
      p.toma(1, { ojo: [0, 1, 2], mira: [0, 1, 0] })
      p.dice('orvek', 'A long word about pumps.', 'Bombas.')
    }),
  ).toThrow('too long')
})

test('he walks at the speed of his feet and stops where he was sent', () => {
  const a = new Actor('orvek', () => 0)
  a.en([0, 0, 0], 'sur').camina([
    [3, 0, 0],
    [3, 0, 3],
  ])
  // Six metres at 1.256 m/s (1340 mm in 32 frames) take 4.78 s, and 0.45 s more for starting and
  // stopping; after 8 s he has long been standing. Places can be asked for only once this has run.
  a.actuar(30 * 8)
  const pasos = Array.from({ length: 239 }, (_, f) => {
    const [p, q] = [a.lugarEn(f).p, a.lugarEn(f + 1).p]
    return Math.hypot(q[0] - p[0], q[2] - p[2]) * HZ
  })
  expect(Math.max(...pasos)).toBeLessThan(1.4)
  expect(a.lugarEn(239).p.map(v => Math.round(v * 100) / 100)).toEqual([3, 0, 3])
  // Looking along the last stretch.
  expect(a.rumbo(239)).toBeCloseTo(0, 1)
})

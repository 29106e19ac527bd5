/*
 * Checks which way the faces of lamps, signs and posts point. Each case puts props on a bare
 * stage, then measures the normals in `malla.poligonos` against the direction of somebody looking;
 * a positive product means that the face is seen.
 */
import { expect, test } from 'vitest'
import { Escenario } from './escenario'
import { normal, type V3 } from './horno'
import { colgante, enPared, foco, poste } from './utileria'

/**
 * `interior` matters: together with 'norte' it makes `enPared` and `foco` build their flat forms.
 */
const sala = () =>
  new Escenario('x', {
    cielo: { luna: [0, -1, 0], colorLuna: [1, 1, 1], abierto: [1, 1, 1], cerrado: [1, 1, 1] },
    fondo: [0, 0, 0],
    ambiente: [0, 0, 0],
    interior: true,
  })

/**
 * The order of the corners decides the sign, so a face wound the other way counts as turned round.
 */
const normalDe = (p: readonly V3[]): V3 => {
  const [a, b, c] = p as [V3, V3, V3]
  const [u, v] = [b, c].map(q => q.map((k, i) => k - a[i]!)) as [number[], number[]]
  return normal([u[1]! * v[2]! - u[2]! * v[1]!, u[2]! * v[0]! - u[0]! * v[2]!, u[0]! * v[1]! - u[1]! * v[0]!])
}

/** How much of a face somebody sees who looks from so high above the horizon, from its best side. */
const cara = (p: readonly V3[], grados: number) => {
  const [x, y, z] = normalDe(p)
  const alto = (grados * Math.PI) / 180
  return Math.hypot(x, z) * Math.cos(alto) + y * Math.sin(alto)
}

test.each([
  ['a lamp on a long chain', 1.7, {}],
  ['a tube', 0.3, { tubo: 'x' as const }],
])('%s is seen by whoever stands below, and not from above', (_, cable, op) => {
  const e = sala()
  colgante(e, [0, 5, 0], cable, 'sodio', op)
  const caras = e.malla.poligonos.map(p => p.puntos)
  // An empty list would pass both filters below.
  expect(caras.length).toBeGreaterThan(4)
  // A chain link falls 0.008 over 0.015: 0.008 · cos 35° − 0.015 · sin 35° is about −0.002, so
  // unseen.
  expect(caras.filter(p => cara(p, 35) > 0)).toEqual([])
  expect(caras.filter(p => cara(p, -10) <= 0)).toEqual([])
})

test('of a room without its ceiling and its southern wall nothing floats, and its posts are closed', () => {
  const e = sala()
  enPared(e, 'persiana', [0, 0, 4], 'norte', 3, 2.8, { grueso: 0.06 })
  expect(e.malla.poligonos.filter(p => p.normales[0]![2] > -0.9)).toEqual([])
  // The stage is reused, so earlier faces must go first.
  e.malla.poligonos.length = 0
  foco(e, [0, 2, 4], 'norte', 'verde', { tam: 0.16 })
  expect(e.malla.poligonos.length).toBeGreaterThan(8)
  for (const grados of [20, 45, 67]) {
    const alto = (grados * Math.PI) / 180
    // South is +z.
    const desdeElSur = ([, y, z]: V3) => y * Math.sin(alto) + z * Math.cos(alto)
    expect(e.malla.poligonos.filter(p => desdeElSur(normalDe(p.puntos)) > 0)).toEqual([])
  }
  e.malla.poligonos.length = 0
  poste(e, [1, 1.3, 0, 5, 2, 2.3], 'acero')
  expect(e.malla.poligonos.map(p => [p.normales[0]![1], p.puntos.every(q => q[1] === 5)])).toEqual([
    [1, true],
  ])
})

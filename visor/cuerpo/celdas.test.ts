/*
 * Compares the triangles that Recorte picks for drawing with shadows against expected ones, given
 * the boxes that shadow maps cover. The helper alcanzados runs the whole sequence: add the maps,
 * split the mesh into parts, show the first part, read its slice of the index. enCubo finds the
 * expected triangles by brute force, and ternas brings index lists into the same text form.
 * Several tests share one floor, whose own index is the reference, so it has to stay unaltered.
 */
import { BoxGeometry, BufferGeometry, Float32BufferAttribute, Matrix4, PlaneGeometry } from 'three'
import { describe, expect, it } from 'vitest'
import { Celdas } from './celdas'
import { Recorte } from './recorte'
import type { Alcance } from './sombras'

/** A map whose box is a cube round a point, with one character in all of it. */
const caja = (x: number, y: number, z: number, medio: number) =>
  new Matrix4().makeScale(1 / medio, 1 / medio, 1 / medio).multiply(new Matrix4().makeTranslation(-x, -y, -z))
/**
 * Six numbers per character, centre then half extents, in the map's own −1..1 space; this one
 * fills the map.
 */
const entera: Alcance = { n: 1, cajas: Float32Array.of(0, 0, 0, 1, 1, 1) }

function alcanzados(g: BufferGeometry, mapas: readonly (readonly [Matrix4, Alcance])[]) {
  const r = new Recorte(g, new Celdas(g))
  const toca = mapas.map(([m, a], k) => r.sumar(k, m, a))
  // One bit for each map number, so 15 takes in maps 0 to 3; a fifth map would be left out.
  r.partir([{ mapas: 15 }])
  r.mostrar(0)
  // The index can hold several parts one after another; only this range belongs to the part being
  // shown.
  const { start, count } = r.geo.drawRange
  const indice = Array.from(r.geo.index?.array ?? []).slice(start, start + count)
  return { toca, indice }
}

/** Every triangle that lies partly in the cube, found the slow way. */
function enCubo(g: BufferGeometry, [x, y, z]: readonly number[], medio: number): Set<string> {
  const p = g.getAttribute('position')
  const i = Array.from(g.index?.array ?? [])
  const dentro = new Set<string>()
  for (let t = 0; t < i.length; t += 3) {
    const v = i.slice(t, t + 3)
    const cerca = (c: number, eje: number) => {
      // Compares the triangle's extent on one axis, borders included, so a triangle that merely
      // passes close to a corner of the cube may count too.
      const xs = v.map(k => p.getComponent(k, eje))
      return Math.min(...xs) <= c + medio && Math.max(...xs) >= c - medio
    }
    if (cerca(x, 0) && cerca(y, 1) && cerca(z, 2)) dentro.add(v.join())
  }
  return dentro
}

/**
 * 20 by 20 squares of one unit at height 0: 800 triangles, 2400 indices.
 */
const suelo = new PlaneGeometry(20, 20, 20, 20).rotateX(-Math.PI / 2)
const ternas = (i: readonly number[]) =>
  Array.from({ length: i.length / 3 }, (_, t) => i.slice(t * 3, t * 3 + 3).join())

describe('the part of a mesh that is drawn with shadows', () => {
  it.each([
    [[0, 0, 0], 1],
    [[7.3, 0.4, -8.8], 1.4],
    [[-10.5, 0, 10.5], 1],
  ] as const)('holds all triangles near a caster at %j, and few others', (lugar, medio) => {
    const { indice } = alcanzados(suelo, [[caja(lugar[0], lugar[1], lugar[2], medio), entera]])
    const suyas = ternas(indice)
    for (const t of enCubo(suelo, lugar, medio)) expect(suyas).toContain(t)
    // Under 240 indices, or 80 triangles. The cube at the origin touches 4 by 4 squares, which
    // makes 32.
    expect(indice.length).toBeLessThan(0.1 * (suelo.index?.count ?? 0))
    // Of two faces in one plane the later one is seen.
    const orden = ternas(Array.from(suelo.index?.array ?? []))
    // Equality with the filtered original also rules out duplicates.
    expect(suyas).toEqual(orden.filter(t => suyas.includes(t)))
  })

  it('is nothing of a sky, whose box holds everybody', () => {
    const cielo = new BoxGeometry(240, 120, 240, 8, 8, 8)
    expect(alcanzados(cielo, [[caja(3, 1, 2, 2), entera]])).toMatchObject({ toca: [false], indice: [] })
  })

  it('tells maps apart, also where both reach the same floor', () => {
    const lejos = [caja(0, 30, 0, 2), entera] as const
    const cerca = [caja(0, 0, 0, 2), entera] as const
    expect(alcanzados(suelo, [cerca, lejos, cerca]).toca).toEqual([true, false, true])
  })

  it('and the rest are the whole mesh, each triangle once', () => {
    const r = new Recorte(suelo, new Celdas(suelo))
    // The second map reaches another corner, and isn't asked for.
    r.sumar(0, caja(0, 0, 0, 2), entera)
    r.sumar(1, caja(8, 0, 8, 2), entera)
    // Map 1 has bit 2, which neither part carries, so its corner of the floor must land in the
    // second part.
    r.partir([{ mapas: 1 }, { mapas: 0 }])
    const partes = [0, 1].map(i => {
      expect(r.mostrar(i)).toBe(true)
      const { start, count } = r.geo.drawRange
      return ternas(Array.from(r.geo.index?.array ?? []).slice(start, start + count))
    })
    expect(partes[0].length).toBeLessThan(partes[1].length)
    expect(partes.flat().sort()).toEqual(ternas(Array.from(suelo.index?.array ?? [])).sort())
  })

  it('leaves out the floor between two characters who share a map', () => {
    // With a half size of 9, the two boxes span x from −9 to −5.4 and from 5.4 to 9.
    const dos: Alcance = { n: 2, cajas: Float32Array.of(-0.8, 0, 0, 0.2, 1, 0.2, 0.8, 0, 0, 0.2, 1, 0.2) }
    const { indice } = alcanzados(suelo, [[caja(0, 0, 0, 9), dos]])
    const xs = indice.map(i => suelo.getAttribute('position').getX(i))
    expect(xs.some(x => x < -7) && xs.some(x => x > 7)).toBe(true)
    expect(xs.filter(x => Math.abs(x) < 3)).toEqual([])
  })

  it('keeps up with who walks, and is not sent anew for who only sways', () => {
    const r = new Recorte(suelo, new Celdas(suelo))
    const mostrado = (x: number, medio: number) => {
      r.vaciar()
      r.sumar(0, caja(x, 0, 0, medio), entera)
      r.partir([{ mapas: 1 }])
      r.mostrar(0)
      const { start, count } = r.geo.drawRange
      return ternas(Array.from(r.geo.index?.array ?? []).slice(start, start + count))
    }
    for (let x = -8; x < 8; x += 0.3) {
      const suyas = mostrado(x, 1)
      for (const t of enCubo(suelo, [x, 0, 0], 1)) expect(suyas).toContain(t)
      expect(suyas.length).toBeLessThan(100)
    }
    mostrado(0.1, 0.95)
    const indice = r.geo.index
    const version = indice?.version
    // At 0.1 the cube ends at x = 1.05, beyond the grid line at 1; at 0.02 it ends at 0.97. The
    // exact set of triangles changes, yet the index must not.
    for (const x of [0.02, 0.1, 0, 0.08]) mostrado(x, 0.95)
    expect(r.geo.index).toBe(indice)
    // three.js uploads a buffer again when its version changes, so the same object with the same
    // version means no upload.
    expect(indice?.version).toBe(version)
  })

  it('reads meshes without an index', () => {
    const g = new BufferGeometry().setAttribute(
      'position',
      new Float32BufferAttribute([50, 0, 0, 51, 0, 0, 50, 0, 1, 0, 0, 0, 1, 0, 0, 0, 0, 1], 3),
    )
    expect(alcanzados(g, [[caja(0, 0, 0, 1), entera]]).indice).toEqual([3, 4, 5])
  })
})

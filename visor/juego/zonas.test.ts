/*
 * Checks how `Navegador` names positions and finds ways on small grids of square zones built by
 * `cuadriculaZonas`. The 3 × 3 grid `plano` is shared, and each address case passes in the address
 * that it remembers. Cases that need a row, cut neighbours or a test for visibility build a
 * navigator of their own through `nav`.
 */
import { Vector3 } from 'three'
import { describe, expect, it } from 'vitest'
import { ponerRegistrador } from '../comun/registro'
import { cuadriculaZonas } from './maqueta'
import { INALCANZABLE, Navegador } from './zonas'

const nav = (zonas: Parameters<Navegador['ponerZonas']>[0], enPantalla = (_: Vector3) => false) => {
  const n = new Navegador({ enPantalla })
  n.ponerZonas(zonas)
  return n
}
const en = (x: number, z: number, y = 0) => new Vector3(x, y, z)

// 3 × 3 zones of 4 m.
const plano = nav(cuadriculaZonas(3, 3, 4))

describe('addresses', () => {
  // High and low byte each hold a zone number, 0xff standing for none. Walking from zone 0 to zone
  // 1 gives 0x0000, 0x0100, then 0x0101: the new zone enters the high byte first.
  it.each([
    ['inside a zone that it remembers', en(2, 2), 0x0000, 0x0000],
    ['nothing remembered: the nearest only', en(2, 2), 0xffff, 0xff00],
    ['one step on: between the two', en(5, 2), 0x0000, 0x0100],
    ['then inside the other', en(5, 2), 0x0100, 0x0101],
    ['far away: the nearest again', en(11, 11), 0x0000, 0xff08],
    ['memory of a zone that is gone', en(2, 2), 0x5050, 0xff00],
  ])('%s', (_, p, antes, dir) => expect(plano.direccion(p, antes)).toBe(dir))

  it('has none without zones', () => {
    const n = nav([])
    expect([n.direccion(en(0, 0)), n.zonaCercana(en(0, 0)), n.distZona(-1, -1)]).toEqual([
      0xffff,
      -1,
      INALCANZABLE,
    ])
  })

  it.each([
    [0x0000, 0x0000, 0],
    [0x0000, 0x0101, 2],
    [0x0000, 0x0202, 3],
    [0x0000, 0x0100, 1],
    [0x0100, 0x0101, 1],
    [0x0100, 0x0201, 2],
    [0xff00, 0x0000, 0],
  ])('reach from %i to %i is %i', (a, b, n) => expect(plano.alcance(a, b)).toBe(n))
})

describe('ways', () => {
  it('takes the first of equally short ways, or the last', () => {
    // Both ways take four hops; the first step is to zone 1 or, with the flag, to zone 3.
    expect([plano.navegar(0, 8), plano.navegar(0, 8, true)]).toEqual([1, 3])
  })

  // Four hops of 4 m, each 80 steps of 50 mm, make 320.
  it('adds up the way', () => expect([plano.distZona(0, 8), plano.distZona(4, 4)]).toEqual([320, 0]))

  it('knows one-way neighbours', () => {
    const [a, b] = cuadriculaZonas(2, 1, 4)
    const n = nav([a, { ...b, vecinas: [], dist: [] }])
    // Zone 1 has lost its neighbours, so the way back fails: `ruta` gives 255, `reachTo` 3 and
    // `navegar` −1.
    expect([n.ruta(0, 1), n.ruta(1, 0), n.reachTo(0, 1), n.reachTo(1, 0)]).toEqual([1, 255, 1, 3])
    expect([n.navegar(1, 0), n.distZona(1, 0)]).toEqual([-1, INALCANZABLE])
  })

  it('breaks a tie between two zones by where one stands', () => {
    // Between zones 0 and 2 of a row, the goal in the middle.
    const fila = nav(cuadriculaZonas(3, 1, 4))
    expect([fila.navegarDir(0x0200, 0x0101, en(1, 2)), fila.navegarDir(0x0200, 0x0101, en(11, 2))]).toEqual([
      0, 2,
    ])
  })

  it('finds the first zone out of the picture', () => {
    const fila = nav(cuadriculaZonas(6, 1, 4), p => p.x < 16)
    // Hops of 80: beyond 100 begins at zone 2, out of sight at zone 4.
    expect([fila.boundOutZone(0, 5, 100), fila.boundOutZone(0, 3, 100)]).toEqual([4, -1])
  })
})

it('drops broken neighbours with their distance, and zones that no address can name', () => {
  const avisos: string[] = []
  ponerRegistrador((_, texto) => avisos.push(texto))
  const [a, b, c] = cuadriculaZonas(3, 1, 4)
  const n = nav([a, { ...b, vecinas: [9, 2], dist: [7, 33] }, c])
  expect([n.zonas[1].v, n.zonas[1].d]).toEqual([[2], [33]])
  expect(avisos).toHaveLength(0)
  // Number 255 is 0xff, the mark for no zone, so only 0 to 254 can be named.
  expect(nav(cuadriculaZonas(300, 1, 4)).zonas).toHaveLength(255)
  expect(avisos).toHaveLength(1)
  ponerRegistrador(null)
})

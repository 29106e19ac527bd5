import { Object3D, Vector3 } from 'three'
import { expect, test } from 'vitest'
import { CamaraJuego } from '../camara_juego'
import { strcode } from '../comun/hash'
import { alturaEn } from '../comun/suelos'
import type { Zonas } from '../vocast_zsl'
import { leerTorre } from './datos'
import { actor, datosTorre, MAPAS, pisoDePrueba, torrePrueba } from './maqueta'

test('the player changes sections at half their height, measured at his control point', () => {
  const { t } = torrePrueba()
  const casos: [piso: number, seccion: number][] = [
    [-9000, 0],
    [899, 0],
    [900, 1],
    [4899, 1],
    [4900, 2],
    [99000, 2],
  ]
  for (const [piso, seccion] of casos) expect(t.seccionDe(piso), `${piso}`).toBe(seccion)
  expect([0.8, 0.9, 6, 2].map(y => t.actualizar(new Vector3(0, y, 0)))).toEqual([0, 1, 1, 2])
  expect(t.seccion).toBe(1)
  // Listed pieces move the border.
  const piezas = (n: number) =>
    torrePrueba({ o: Array.from({ length: n }, () => 1) }, datosTorre({ umbral_menos: 500 })).t
  expect([0, 1, 11].map(n => piezas(n).seccionDe(400))).toEqual([1, 0, 1])
})

test('sections stand above and below the map from which the stage begins', () => {
  const { t } = torrePrueba({ m: [{ id: MAPAS[1], n: null }] })
  expect([0, 1, 2].map(s => t.dy(s))).toEqual([-4000, 0, 4000])
  expect([-4, 0, 4].map(y => alturaEn(t.suelo, 2, 2, y))).toEqual([-4, 0, 4])
  expect(t.nav(2).zonaDe(new Vector3(6, 4, 2))).toBe(1)
  expect(t.nav(2).ctx.enPantalla(new Vector3())).toBe(false)
  // Each storey's wall stops whom it stands before, and no other.
  const p = new Vector3(2, 4, 3.9)
  t.muros.empujar(p, 0.3, 1)
  expect(p.z).toBeCloseTo(3.7)
  expect(torrePrueba({ m: [99] }).t.s0).toBe(0)
})

test('waiting rooms far below upper maps are no floors', () => {
  const suelos = MAPAS.map(pisoDePrueba)
  for (const z of suelos) {
    const [q] = z.grupos[0].pisos
    z.grupos[0].pisos.push({ ...q, puntos: [...q.puntos].map(p => [p[0], -31500, p[2]]) as typeof q.puntos })
  }
  const { t } = torrePrueba({}, datosTorre(), suelos)
  expect([-31.5, -27.5, -23.5].map(y => alturaEn(t.suelo, 1, 1, y))).toEqual([-31.5, -31.5, -31.5])
})

test('actors of other maps are raised once, also those that a script makes from them', () => {
  const { t } = torrePrueba()
  const puerta = actor('DOOR', { b: [0, 0, 0, 1, 2000, 1] }, { mapa: MAPAS[2], p: [1, 0, 2] })
  const guardia = actor('WATCHER', {}, { mapa: MAPAS[1], puntos: [{ p: [0, 10, 0], cmd: 3 }] })
  const muro = actor('DYNWALL', { p: [0, 0, 0, 1, 32000, 1] }, { mapa: MAPAS[1] })
  const abajo = actor('DOOR', {}, { mapa: MAPAS[0] })
  const todos = [puerta, guardia, muro, abajo, actor('ORVEK', {}, { mapa: MAPAS[1] })]
  for (let i = 0; i < 2; i++) t.subirActores(todos)
  expect(puerta).toMatchObject({ p: [1, 8000, 2], opts: { b: [0, 8000, 0, 1, 10000, 1] } })
  expect(guardia.puntos).toEqual([{ p: [0, 4010, 0], cmd: 3 }])
  // So large a number means "no limit".
  expect(muro.opts.p).toEqual([0, 4000, 0, 1, 32000, 1])
  expect(todos.slice(3).map(a => a.p[1])).toEqual([0, 0])

  const copia = { ...puerta, opts: { b: [0, 0, 0, 1, 2000, 1] } }
  const movida = { ...puerta, p: [5, 0, 5] as [number, number, number], opts: {} }
  for (const a of [copia, movida]) t.ajustarActor(a)
  expect([copia.p[1], copia.opts.b[1], movida.p[1]]).toEqual([8000, 8000, 8000])
})

test('trap boxes of one name count on every storey, with the names that the files cut short', () => {
  const { t } = torrePrueba({}, datosTorre({ trampas_largas: { '2:0:0': 'puertadelarchivo' } }))
  const guion: { zonas: Zonas } = { zonas: { 5: [] } }
  expect(t.ajustarTrampas(guion, null)).toBe(2)
  expect(guion.zonas[strcode('puerta')].map(c => c[0][1])).toEqual([0, 4000])
  expect(guion.zonas[strcode('puertadelarchivo')]).toEqual([
    [
      [0, 8000, 0],
      [1000, 10000, 1000],
    ],
  ])
  expect(guion.zonas[5]).toEqual([])
})

test('a storey whose model fails is left out; nothing stays behind', async () => {
  const { t, ctx } = torrePrueba()
  const cargar = async (ruta: string) => {
    if (ruta === 'b.glb') throw new Error('no model')
    return new Object3D()
  }
  expect((await t.dibujar(cargar)).map(o => o.position.y)).toEqual([0, 8])
  t.colisionOrvek()
  // The first map's own the loader has built; walls that let the player pass are none.
  expect([ctx.pisos, ctx.paredes].map(l => l.map(m => m.name))).toEqual([['2'], ['2']])
  const cam = new CamaraJuego()
  t.instalarCamara(cam)
  t.destruir()
  expect([ctx.mundo.children, ctx.pisos, ctx.paredes]).toEqual([[], [], []])
  expect(cam.G.flag).toBe(0)
})

test.each([null, {}, { mapas: MAPAS }, { mapas: [1, 2], tabla: Array(48).fill(0), seccion: 1 }])(
  'a file that lacks something builds no tower: %j',
  d => expect(leerTorre(d)).toBeNull(),
)

// ---------------------------------------------------------------- camera

const MODO = 0x4548
const PUNTO = 0x72d2

function conCamara() {
  const { t } = torrePrueba()
  const cam = new CamaraJuego()
  t.instalarCamara(cam)
  const pos = { x: 2, y: 4, z: 2 }
  const correr = (n = 40) => {
    for (let i = 0; i < n; i++) {
      t.actualizar(new Vector3(pos.x, pos.y, pos.z))
      cam.cuadro({ pos })
    }
    return { pos: { ...cam.W.pos }, pad: cam.padOrg }
  }
  return { t, cam, pos, correr }
}

test('the tower looks from above, below the ceiling; round its stairs; from a point', () => {
  const { t, correr } = conCamara()
  // Floor at 4 m, the next at 8; eyes at 5.5.
  expect(correr()).toEqual({ pos: { x: 2000, y: 7700, z: 2400 }, pad: 0 })
  expect(t.mensaje([MODO, 1])).toBe(true)
  const { pos } = correr()
  expect(Math.hypot(pos.x - 500, pos.z + 500)).toBeCloseTo(3000, -1)
  expect([pos.x < 500, pos.z < -500, pos.y]).toEqual([true, true, 7499])
  t.mensaje([PUNTO, 0xfc18, 500, 3000])
  t.mensaje([MODO, 2])
  expect(correr().pos).toEqual({ x: -1000, y: 4500, z: 3000 })
  expect(t.mensaje([0x1234])).toBe(false)
})

test('it gives way to the stage, and moves its settings to the storey', () => {
  const { t, cam, correr } = conCamara()
  correr()
  t.mensaje([MODO, 0xffff])
  t.cuadro()
  // The stage's own camera stands behind him.
  expect(correr().pos.z).toBeGreaterThan(6000)
  cam.camera({ b: [-9000, 0, -9000, 9000, 3000, 9000], l: [-32767, -32767, -32767, 32767, 32767, 32767] })
  expect(correr().pos.y).toBe(7000)
  cam.camera({ s: { id: 1, p1: 1, pos: [0, 2000, 0], trg: [0, 0, 500] } })
  expect([cam.lista[1].pos.y, cam.lista[1].trg.y]).toEqual([6000, 4000])
  // An angle is no height.
  cam.camera({ s: { id: 2, p1: 0, pos: [0, 0, 0], trg: [430, 2048, 5000] } })
  expect(cam.lista[2].trg.y).toBe(2048)
  t.mensaje([MODO, 0])
  expect(correr().pos.z).toBe(2400)
})

/*
 * Plays photo sessions from loading to the menu on a stage built by montar, with the doll's module
 * replaced by a stub that counts its frames and its releases. One test follows the states intro,
 * juego, pausa, fin and menu by ticks, one makes the start fail in three ways, and one checks
 * which category's settings win. The stub's counters are shared by these tests, so they are
 * compared as differences, not as totals.
 */
import type { Object3D } from 'three'
import { expect, test, vi } from 'vitest'
import { conCategoria } from './foto'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * vi.mock is lifted above ordinary constants, so the counters that its factory reads must be
 * hoisted as well.
 */
const muneca = vi.hoisted(() => ({ sueltas: 0, cuadros: 0 }))
vi.mock('../foto_vr/muneca', () => ({
  Muneca: class {
    async cargar() {}
    empezar() {}
    cuadro() {
      muneca.cuadros++
    }
    mirar() {}
    soltar() {
      muneca.sueltas++
    }
  },
}))

const items = Array.from({ length: 24 }, (_, i) => (i === 12 ? 1 : -1))
const FOTO = { tiempo: 2, muneca: { movs: 'a.json', cuerpo: 'a.glb' } }
const sesion = (foto: object = FOTO) =>
  sala({ sala: 'set', disco: { clave: 'foto', inventario: { items, item: 12 } }, foto })

const con = (foto?: object, ctx: Parameters<typeof montar>[0] = {}) =>
  montar({ archivos: { 'vr/disco/foto.json': sesion(foto) }, ...ctx })

test('a session from its way in to the menu', async () => {
  const { c, inventario, sucesos, pasar, hasta, llegar } = con()
  const { camara } = c.ctx
  camara.fov = 61
  await c.cargarMision('foto')
  expect([c.estado, c.conCamara, c.warp, c.fondo, c.camaraFoto()]).toEqual(['intro', false, null, null, null])
  // Puts the intro's view on the camera; the 61 checked below then shows that the old one was
  // restored.
  camara.fov = c.camaraEspecial()?.fov ?? 0
  expect(hasta('juego')).toBe(120)
  expect([camara.fov, c.conCamara, inventario.item, c.camaraEspecial()]).toEqual([61, true, 12, null])
  expect(c.camaraFoto()?.fov).toBe(42.2)

  // The pause stops her, and the clock.
  pasar(20)
  c.entrada('Escape')
  const { cuadros } = muneca
  pasar(50)
  expect([c.estado, muneca.cuadros - cuadros, c.camaraFoto()]).toEqual(['pausa', 0, expect.anything()])
  c.entrada('Escape')
  hasta('juego')
  // 20 ticks before the pause and 40 after it; the 50 in between took nothing off the clock.
  expect(hasta('fin')).toBe(40)
  expect([c.causaFoto, c.J?.activo, c.bloqueaControl]).toEqual(['tiempo', false, true])
  expect(sucesos.at(-1)).toEqual(['derrota', { st: 'set', modo: 0, causa: 'tiempo' }])

  const { sueltas } = muneca
  // After 44 ticks the session still stands; the 45th opens the menu, which frees the doll once.
  pasar(44)
  expect([c.estado, muneca.sueltas]).toEqual(['fin', sueltas])
  pasar(1)
  await llegar()
  expect([c.estado, c.foto, muneca.sueltas]).toEqual(['menu', null, sueltas + 1])
})

test.each([
  ['a model is missing', { ...FOTO, escenario: { anillos: [{ modelo: 'falta.glb' }] } }],
  ['the record names no doll', { tiempo: 9 }],
  ['a path leads out of the pack', { muneca: { movs: '../a.json', cuerpo: 'a.glb' } }],
])('the menu comes back with a notice when %s', async (_que, foto) => {
  const cargarGlb = (): Promise<Object3D> => Promise.reject(new Error('missing'))
  const { c, llegar } = con(foto, { ctx: { cargarGlb } })
  await c.cargarMision('foto')
  await llegar()
  expect([c.estado, c.foto, c.aviso?.texto]).toEqual(['menu', null, expect.stringMatching(/OPEN/)])
})

test.each([
  [0, 1],
  [1, 1],
  [2, 2],
  [9, 3],
])('with %i cleared missions she knows what belongs to category %i', (superadas, intro) => {
  // With 1 cleared no category is reached and the block's own intro 1 stays; 9 reaches both, and
  // the later one gives 3.
  const categorias = [
    { desde: 2, foto: { intro: 2 } },
    { desde: 5, foto: { intro: 3 } },
  ]
  expect(conCategoria({ intro: 1, tiempo: 7, categorias }, superadas)).toMatchObject({ intro, tiempo: 7 })
})

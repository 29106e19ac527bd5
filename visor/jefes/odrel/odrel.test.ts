/*
 * Runs Odrel on a mock stage and checks what a player or the level's story would notice. `montar`
 * sets up the page, the canned motions and the boss, and hands back spies. The tests steer the
 * fight through `j.lucha`, then advance the stage with `pasos`, since effects and the end of the
 * fight come out of his step.
 */
import { Group, type Object3D, type Vector3 } from 'three'
import { afterEach, expect, it, vi } from 'vitest'
import { ponerPagina } from '../../comun/pagina_falsa'
import type { Opciones } from '../../comun/tipos_nivel'
import { actorPrueba, esqueleto, montarJefes, movimientos } from '../maqueta'
import { SUCESO } from './mensajes'
import { Odrel } from './odrel'
import { VIDA } from './pelea'

const PROC = 5
const FINAL = 50

/** He stands in a plant with one wheel. `teñidos`: models that have the light of the place now. */
async function montar(planta: Opciones = {}) {
  const proc = vi.fn(() => true)
  const se = vi.fn<(id: number, p: Vector3 | null) => void>()
  const teñidos = new Set<Object3D>()
  const { juego, mgr, mundo } = montarJefes({
    ctx: {
      procGuion: proc,
      se,
      cargar: async url => (url.includes('rueda') ? new Group() : esqueleto(16)),
      teñir: o => void teñidos.add(o),
      soltar: o => void teñidos.delete(o),
    },
  })
  // Counted before he joins, so that whatever he adds can be told apart.
  const habia = mundo.children.length
  const opts = {
    v: [0, 8000],
    r: [0, 6000],
    b: [0, -7000, 2000, -3000],
    c: [-8000, 3000, 8000],
    w: ['actores/rueda.glb'],
    e: [{ proc: PROC }],
    ...planta,
  }
  ponerPagina()
  // Must be in place before `iniciar`, which loads the motions; eleven values, one for each entry
  // of `MOVIMIENTO`.
  vi.stubGlobal('fetch', async () => Response.json(movimientos(16, ...new Array<number>(11).fill(2))))
  const j = mgr.agregar(new Odrel(actorPrueba('ODREL', { opts }), mgr))
  await j.iniciar()
  j.listo = true
  const pasos = (n: number) => {
    for (let i = 0; i < n; i++) mgr.cuadro()
  }
  return { juego, mgr, mundo, habia, teñidos, proc, se, j, pasos }
}

afterEach(() => vi.unstubAllGlobals())

it.each([
  [false, 1],
  [true, 0],
])('is beaten by whoever lives to see it; dead: %s', async (muere, veces) => {
  const { juego, proc, j, pasos } = await montar()
  j.lucha.empezar()
  // One blow can't pass the end of a phase, so life goes 960, 640, 320, 0. Blows during `apaga` do
  // nothing, and the loop steps through it.
  while (j.lucha.sigue) {
    j.lucha.herir(VIDA)
    pasos(1)
  }
  juego.muerto = muere
  // His countdown of 45 steps is already running; 50 outlast it.
  pasos(FINAL)
  const fines = proc.mock.calls.filter(
    ([, args]: unknown[]) => Array.isArray(args) && args[0] === SUCESO.vencido,
  )
  expect(fines).toHaveLength(veces)
})

it('leaves nothing when his script restarts in the middle of the fight', async () => {
  const { mundo, habia, teñidos, j, pasos } = await montar()
  j.lucha.empezar()
  pasos(60)
  expect([teñidos.size, mundo.children.length]).toEqual([2, habia + 2])
  // The second call must find nothing left to release and not fail.
  for (let i = 0; i < 2; i++) j.destruir()
  expect([teñidos.size, mundo.children.length]).toEqual([0, habia])
})

it.each([
  ['comes in time', 90, true],
  ['comes too late', 5, false],
  ['is not waited for', 0, false],
])('a wheel that was turned early, and its pressure %s', async (_, aguanta, cae) => {
  const { j, pasos } = await montar()
  const { lucha } = j
  lucha.empezar()
  expect(lucha.girar(0, aguanta)).toBe(aguanta > 0)
  while (lucha.viva < 0) pasos(1)
  // Pressure comes on step 50, after that step's check of the early turn. The next step sees it:
  // of 90 steps 40 are left, while 5 ran out long before.
  pasos(1)
  expect(lucha.caido).toBe(cae)
})

it('loses sight of whoever changes hands under his raised key', async () => {
  const { juego, mgr, j, pasos } = await montar()
  const { lucha } = j
  lucha.empezar()
  const { x, z } = lucha.p
  // Height 2 m puts the player on the gallery with him, and 1 m away is within the 1.9 m at which
  // he raises the key.
  juego.ctx.rig.position.set(x / 1000, 2, z / 1000 + 1)
  while (lucha.hace !== 'alza') pasos(1)
  mgr.cambioDeMano()
  expect(lucha.hace).toBe('saca')
})

it('two grates that open at once are heard as one, from the nearer place', async () => {
  const [SILBA, VAPOR] = [218, 219]
  const { juego, se, j, pasos } = await montar({
    v: [0, 8000, 8000, 0],
    r: [0, 6000, 6000, 0],
    s: [SILBA, VAPOR],
  })
  // Half a metre from the first grate and about 8 m from the second.
  juego.ctx.rig.position.set(0, 0, 6.5)
  j.lucha.empezar()
  for (const [estado, id] of [
    ['avisa', SILBA],
    ['abierta', VAPOR],
  ] as const) {
    se.mockClear()
    while (!j.lucha.rejas.every(b => b.estado === estado)) pasos(1)
    const suyas = se.mock.calls.filter(([n]) => n === id)
    expect(suyas.map(([, p]) => p?.toArray())).toEqual([[0, 0, 6]])
  }
})

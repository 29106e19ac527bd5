/*
 * Drives the entry into a stage, and the forced start of a fight, with made-up encounter types
 * that are registered once for all the tests. The manager from `montarJefes` holds what was made,
 * so the checks read its list, the children of the world and the array of walls. Loading is
 * asynchronous, and some tests destroy the stage or restart the script around it to see what stays
 * behind.
 */
import { Group, type Mesh, Object3D, Vector3 } from 'three'
import { afterEach, beforeAll, expect, it, vi } from 'vitest'
import { WP } from '../comun/equipo'
import { servirArchivos } from '../comun/paquete_falso'
import type { Actor } from '../comun/tipos_nivel'
import { chara, entrar, nivel } from '../guion_vivo/pruebas_guion'
import { suelo, zqc } from '../juego/maqueta'
import { crearJefesEntrada } from './entrada'
import { forzarJefes } from './forzar'
import { actorPrueba, JefePrueba, montarJefes } from './maqueta'
import { paredDinamica } from './paredes'
import { crearJefe, esJefe, registrarModulo } from './registro'
import { VoiceSys } from './voces'

/**
 * Fails only after the base class has had its turn, so whatever that put into the world has to go
 * again.
 */
class SinCuerpo extends JefePrueba {
  override async iniciar(): Promise<void> {
    await super.iniciar()
    throw new Error('no model')
  }
}

beforeAll(() => {
  registrarModulo({
    tipos: { UNO: JefePrueba, DOS: JefePrueba, ROTO: SinCuerpo },
    delGuion: { TRES: JefePrueba },
    recetas: {
      salina: {
        // Counts for `forzarJefes`, which leaves DOS out; `crearJefesEntrada` doesn't consult it.
        filtro: a => a.tipo !== 'DOS',
        grupoHzd: 1,
        orvek: { p: [1000, 0, 2000], rot: 1024 },
        cancion: 9,
        armas: { [WP.TERVIK]: 8, [WP.BRANNOC]: 8 },
      },
    },
  })
})
afterEach(() => vi.restoreAllMocks())

const grupo = zqc({ pisos: [suelo(-9, -9, 9, 9)] }).grupos[0]
/**
 * The same group twice, because the recipe wants index 1 and `ponerGrupo` ignores an index without
 * a group.
 */
const hz = { ...zqc({}), grupos: [grupo, grupo] }
const DYNWALL: Partial<Actor> = { opts: { p: [0, 0, 0, 1000, 0, 0] } }
const tipos = (lista: readonly { actor: { tipo: string }; vivo: boolean }[]) =>
  lista.filter(j => j.vivo).map(j => j.actor.tipo)

it('goes on without an encounter that fails, and takes away what it had built', async () => {
  const aviso = vi.spyOn(console, 'warn').mockImplementation(() => {})
  const { mgr, mundo } = montarJefes()
  const antes = mundo.children.length
  const j = crearJefe(actorPrueba('ROTO'), mgr.ctx)
  // A failed load gives null instead of rejecting. The encounter keeps its place in the list, but
  // is no longer alive.
  expect(await j?.cargando).toBeNull()
  expect([mgr.lista[0].vivo, mundo.children.length]).toEqual([false, antes])
  expect(aviso.mock.calls.flat().join()).toMatch(/\[jefes\].*ROTO.*no model/)
  expect([esJefe(actorPrueba('NADIE')), crearJefe(actorPrueba('NADIE'), mgr.ctx)]).toEqual([false, null])

  // Its stage has gone before it came.
  aviso.mockClear()
  const tarde = crearJefe(actorPrueba('UNO'), mgr.ctx)
  // Destroyed before the load is awaited. That is no failure, so neither a body nor a warning may
  // come of it.
  mgr.destruir()
  expect(await tarde?.cargando).toBeNull()
  expect([mundo.children.filter(o => o.name === 'jefe_UNO').length, aviso.mock.calls.length]).toEqual([0, 0])
})

it('has one list of voices: a second one replaces it', () => {
  const { mgr } = montarJefes({ ctx: { vocesSimuladas: true } })
  vi.stubGlobal('fetch', servirArchivos())
  const voces = actorPrueba('VOICESYS', { opts: { v: [5, 'x', 6] } })
  const una = crearJefe(voces, mgr.ctx)
  const { flujo } = mgr
  const parar = flujo && vi.spyOn(flujo, 'parar')
  const otra = crearJefe(voces, mgr.ctx)
  vi.unstubAllGlobals()
  // The 'x' takes up no index, so code 1 is the 6.
  expect(una instanceof VoiceSys && una.code(1)).toBe(6)
  expect(mgr.voicesys).toBe(otra)
  expect(mgr.flujo).not.toBe(flujo)
  expect(parar).toHaveBeenCalled()
  // Voices are kept in `voicesys`, not among the encounters.
  expect(mgr.lista).toEqual([])
})

it('makes what the entry script asked for and nobody made, and clears that away at a restart', async () => {
  const paredes: Mesh[] = []
  const cargar = vi.fn(async () => new Object3D())
  const { mgr, mundo } = montarJefes({ hz, ctx: { paredes, cargar } })
  const nv = nivel([
    actorPrueba('UNO'),
    actorPrueba('DOS'),
    actorPrueba('TRES', { evento: true }),
    actorPrueba('DYNWALL', { evento: true, ...DYNWALL }),
    actorPrueba('WALL', { evento: true, opts: { m: [0x4a2], p: [1000, 0, 3000] } }),
    actorPrueba('TRES', { evento: true }),
  ])
  // The main part reaches statements 1, 3, 4 and 5. DOS and the second TRES stand only in a
  // procedure, so it doesn't ask for them.
  const pide = (...ks: [number, string][]) => ks.map(([k, tipo]) => chara(k, tipo, 7))
  const doc = {
    main: pide([1, 'UNO'], [3, 'TRES'], [4, 'DYNWALL'], [5, 'WALL']),
    procs: { '0001': pide([2, 'DOS'], [6, 'TRES']) },
    nivel: [1, 2, 3, 4, 5, 6],
  }
  const g = await entrar(doc, { crearActor: () => true }, { nivel: nv })
  const hechos = await crearJefesEntrada(nv, mgr.ctx, g)
  // Only encounters are returned; the two walls are found in `extrasEntrada`.
  expect(tipos(hechos)).toEqual(['UNO', 'TRES'])
  expect(hechos.every(j => j.listo)).toBe(true)
  // The group is set only when actors that the script asked for were left to make, as TRES and the
  // walls were here.
  expect(mgr.grupoHzd).toBe(1)
  expect(cargar.mock.calls).toEqual([['niveles/salina/04a2.glb']])
  expect(mundo.children.at(-1)?.position.toArray()).toEqual([1, 0, 3])
  expect([paredes.length, mgr.extrasEntrada.length]).toEqual([1, 2])

  // Once more: all of them are there.
  expect(await crearJefesEntrada(nv, mgr.ctx, g)).toEqual([])
  // A restart takes TRES and both walls, which carry the mark `__sinCrear`. UNO has no `evento`,
  // so it was never marked and stays.
  g.hacerReinicio()
  expect(tipos(mgr.lista)).toEqual(['UNO'])
  expect([paredes.length, mgr.extrasEntrada.length]).toEqual([0, 0])
  expect(mundo.children.filter(o => o.userData.actor).length).toBe(0)
})

it('leaves out the invisible wall that has no two points', () => {
  const paredes: Mesh[] = []
  const mundo = new Group()
  expect(
    paredDinamica(actorPrueba('DYNWALL', { opts: { p: [0, 0, 0, 1000, 0] } }), { paredes, mundo }),
  ).toBeNull()
  // Without a list of walls in the context there is no wall.
  expect(paredDinamica(actorPrueba('DYNWALL', DYNWALL), { mundo })).toBeNull()
  const u = paredDinamica(actorPrueba('DYNWALL', DYNWALL), { paredes, mundo })
  // The box is null until it is computed. Points 1000 mm apart give 1 m of width, and the wall
  // rises 2 m.
  paredes[0].geometry.computeBoundingBox()
  expect(paredes[0].geometry.boundingBox?.max).toEqual(new Vector3(1, 2, 0))
  u?.destruir()
  expect([paredes.length, mundo.children.length]).toEqual([0, 0])
})

it('begins a fight without its story', async () => {
  const musica = vi.fn()
  const nv = nivel([actorPrueba('UNO'), actorPrueba('DOS'), actorPrueba('TRES')])
  const { mgr, rig, inv } = montarJefes({ armas: { [WP.TERVIK]: 10, [WP.BRANNOC]: 3 }, hz, ctx: { musica } })
  expect(await forzarJefes(nv, mgr.ctx)).toEqual(mgr.lista)
  expect(tipos(mgr.lista)).toEqual(['UNO', 'TRES'])
  // The recipe's place, [1000, 0, 2000] in mm, turned into metres.
  expect(rig.position.toArray()).toEqual([1, 0, 2])
  expect(musica.mock.calls).toEqual([[0x01000009]])
  // The recipe's 8 is a minimum: 10 stays as it is, 3 is raised.
  expect([inv.armas[WP.TERVIK], inv.armas[WP.BRANNOC]]).toEqual([10, 8])
  rig.position.x = 7
  await forzarJefes(nv, mgr.ctx, { ubicar: false, musica: false })
  expect([rig.position.x, musica.mock.calls.length]).toEqual([7, 1])
  expect(await forzarJefes({ ...nv, id: 'otra' }, mgr.ctx)).toEqual([])
})

it('begins no fight in a stage that has gone meanwhile', async () => {
  const musica = vi.fn()
  const { mgr, mundo, rig } = montarJefes({ ctx: { musica, cargar: async () => new Object3D() } })
  const nv = nivel([actorPrueba('WALL', { modelo: 'x.glb' }), actorPrueba('UNO')])
  const pelea = forzarJefes(nv, mgr.ctx)
  // The call is still pending here. Whatever goes on after the stage has gone must make no UNO,
  // leave the player at x 0 and start no music.
  mgr.destruir()
  expect(await pelea).toEqual([])
  expect(mundo.getObjectByName('jefe_UNO')).toBeUndefined()
  expect([rig.position.x, musica.mock.calls.length]).toEqual([0, 0])
})

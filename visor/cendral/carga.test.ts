/*
 * Runs whole room loads against a mock-up whose files, stage loader and models the tests supply,
 * and looks at the state that is left behind. The cases cover the order of loads, failing and
 * abandoned ones, what a run carries from room to room, records, and the hooks through which other
 * content joins in. Loads are held at a chosen point by promises that the test opens itself, so no
 * case depends on timing.
 */
import { Group, type Object3D } from 'three'
import { expect, test, vi } from 'vitest'
import type { Registro } from '../comun/leer'
import { montar, sala } from './maqueta'

vi.spyOn(console, 'warn').mockImplementation(() => {})

/**
 * Nine files, `a_0` to `c_4`: three rooms in each of the modes 0, 2 and 4, all with the same
 * rules.
 */
const abc = (vr: Registro = {}) =>
  Object.fromEntries(['a', 'b', 'c'].flatMap(s => [0, 2, 4].map(m => [`vr/${s}_${m}.json`, sala(vr)])))

/** A promise that is kept from outside, once somebody has waited for it. */
function puerta<T>() {
  // The executor runs at once inside the constructor, so `abrir` is set before anybody can call
  // it; the `!` only tells the type checker so.
  let abrir!: (v: T) => void
  const p = new Promise<T>(si => {
    abrir = si
  })
  let llamar!: () => void
  const llamada = new Promise<void>(si => {
    llamar = si
  })
  return {
    abrir,
    llamada,
    // Reading `p` is what counts as waiting: it settles `llamada`, by which a test knows that the
    // load has got this far.
    get p() {
      llamar()
      return p
    },
  }
}

test('rooms that are asked for together come one after the other', async () => {
  const { c, sucesos, niveles } = montar({ archivos: abc() })
  const primera = c.cargarSala('a', 0)
  // The second room is asked for while the first is still loading; both have to be announced, in
  // the order of the calls.
  await Promise.all([primera, c.cargarSala('b', 0)])
  expect(sucesos.map(([que, e]) => [que, e])).toEqual([
    ['sala', { st: 'a', modo: 0 }],
    ['sala', { st: 'b', modo: 0 }],
  ])
  expect(niveles).toHaveLength(2)
  expect(c.estado).toBe('intro')
})

test('a room that can’t be loaded leads to the menu, and the next one comes all the same', async () => {
  const { c, hasta } = montar({ archivos: { 'vr/b_0.json': sala() } })
  // The file of `a` isn't in the pack, yet the call resolves: the failure shows in the state and
  // the notice, not as a rejection.
  await c.cargarSala('a', 0)
  expect([c.estado, c.aviso?.t, c.grupo]).toEqual(['menu', 90, null])
  await c.cargarSala('b', 0)
  // What was said on the last screen doesn't stand over it.
  expect([c.aviso, hasta('juego')]).toEqual([null, 85])
  // Asked for while the lost one was still on its way.
  await Promise.all([c.cargarSala('a', 0), c.cargarSala('b', 0)])
  expect([c.estado, c.st]).toEqual(['intro', 'b'])
})

// Each is what the load waits for when the player turns away.
test.each(['file', 'stage', 'model', 'script'] as const)(
  'a load that is left while its %s is on the way touches nothing any more',
  async que => {
    const archivo = puerta<unknown>()
    const nivel = puerta<void>()
    const modelo = puerta<Object3D>()
    const guion = puerta<unknown>()
    const goal = { modelo: 'm.glb', p: [0, 0, 0] }
    // The goal and the script are only put in for the case that waits for them, so that each load
    // stops at its own door.
    const lista = sala(
      {
        sala: 'a',
        modo: 0,
        meta: { p: [0, 0, 0], ...(que === 'model' && { goal }) },
        disco: { inventario: { armas: [5], items: [] }, ...(que === 'script' && { guion: 'g.json' }) },
      },
      [
        { tipo: 'CAMERA', opts: {}, modelo: 'c.glb' },
        { tipo: 'VRBOX', opts: {}, modelo: 'b.glb' },
      ],
    )
    const m = montar({
      archivos: {
        'vr/disco/x.json': que === 'file' ? () => archivo.p : lista,
        'g.json': () => guion.p,
      },
      ctx: {
        ...(que === 'stage' && { cargarNivel: () => nivel.p }),
        cargarGlb: () => (que === 'model' ? modelo.p : Promise.resolve(new Group())),
      },
    })
    const { c, inventario, sucesos, paredes } = m
    const antes = inventario.equipaje()
    const carga = c.cargarMision('x')
    // Closing has to wait until the load really hangs at the chosen door; closed earlier, it might
    // never get that far and the case would prove nothing.
    await { file: archivo, stage: nivel, model: modelo, script: guion }[que].llamada
    expect(c.estado).toBe('cargando')
    c.cerrar()
    // All four are opened, whichever was held, so that the load can run to its end and show
    // whether it still touches anything after the closing.
    archivo.abrir(lista)
    nivel.abrir()
    modelo.abrir(new Group())
    guion.abrir({ procs: {} })
    await carga
    expect([c.estado, c.grupo, c.meta, c.guion, c.blancos, c.J, c.invDisco]).toEqual([
      'off',
      ...Array(6).fill(null),
    ])
    expect([c.camarasV, sucesos, paredes]).toEqual([[], [], []])
    expect(c.ctx.escena.children).toEqual([])
    // A mission brings its own inventory, so the player's luggage has to be the same again as
    // before the load.
    expect(inventario.equipaje()).toEqual(antes)
  },
)

test('a room opens its goal at once unless something has to be done first', async () => {
  const casos: [Registro, boolean][] = [
    [{}, true],
    [{ tiro: {} }, false],
    [{ blancos: { n: 2 } }, false],
    [{ fennicks: { n: 1 } }, false],
  ]
  // A limit of 0 stands for none and is read back as null.
  for (const [vr, abierta] of casos) {
    const { c } = montar({ archivos: abc({ ...vr, limite: 0 }) })
    await c.cargarSala('a', 0)
    expect([vr, c.metaLista, c.limite]).toEqual([vr, abierta, null])
  }
})

test('a run goes on from room to room, and begins anew with its first one', async () => {
  const { c } = montar({ archivos: abc({ municion: { balas: 0, max: 0 } }) })
  await c.cargarSala('a', 2)
  expect([c.limite, c.carrera]).toEqual([9000, { modo: 2, restante: 9000, total: 9000 }])
  // Stands in for time played: of 9000 only 500 are left, and the next room of the same mode must
  // start from those.
  Object.assign(c.carrera ?? {}, { restante: 500 })
  await c.cargarSala('b', 2, { continuar: true })
  expect([c.limite, c.tiempo]).toEqual([500, 0])
  // The record belongs to another kind of run.
  await c.cargarSala('b', 4, { continuar: true })
  // 12 in the weapon and 13 in reserve make the 25 rounds of a fresh run, which the last part of
  // this test finds again in `balasTotales`.
  expect([c.limite, c.tiempo, c.J?.arma.balas, c.J?.arma.reserva]).toEqual([12_600, 0, 12, 13])
  // In mode 4 the run carries the time used and the rounds left: 700 and 4 turn up in room `c`,
  // and without `continuar` they are back at 0 and 25.
  Object.assign(c.carrera ?? {}, { acumulado: 700, municion: 4 })
  await c.cargarSala('c', 4, { continuar: true })
  expect([c.tiempo, c.balasTotales]).toEqual([700, 4])
  await c.cargarSala('a', 4)
  expect([c.tiempo, c.balasTotales]).toEqual([0, 25])
  await c.cargarSala('a', 0)
  expect(c.carrera).toBeNull()
})

test('what the rules say is found where the pack’s own records are missing', async () => {
  // Records are matched to `vars` by position: the broken second entry leaves `y` without one and
  // doesn't move the 3 up from `z`. For `x` the stored 7 wins over the initial 1.
  const ranking = { vars: ['x', 'y', 'z'], inicial: [{ t: 1, def: true }, 'broken', { t: 3, def: true }] }
  const guardado = new Map([['qvr_vr_records', '{"x":{"t":7,"def":false,"fecha":9},"w":{"t":-1}}']])
  const { c } = montar({ archivos: abc({ ranking }), guardado })
  await c.cargarSala('a', 0)
  expect(['x', 'y', 'z', 'w'].map(k => c.records.get(k)?.t)).toEqual([7, undefined, 3, undefined])
})

test('other content takes part in a load, each piece in its place', async () => {
  const orden: string[] = []
  const { c, niveles, hasta } = montar({
    archivos: {
      'vr/disco/x.json': { ...sala({ sala: 'a' }), actores: [{ tipo: 'SUSPECT' }, { tipo: 'ORVEK' }] },
    },
  })
  Object.assign(c.contenido, {
    tipos: new Set(['SUSPECT']),
    // Gets the file's data before they are read: the limit of 77 set here is the one that the room
    // ends up with.
    variante(_c: unknown, datos: Registro, cual: string) {
      orden.push(`variante ${cual}`)
      return { ...datos, vr: { ...(datos.vr as Registro), limite: 77, disco: {} } }
    },
    // The number of stages loaded so far is noted with each call: 0 here and 1 in `armar`, so
    // movements come before the stage and the actors after it.
    async movimientos() {
      orden.push(`movimientos ${niveles.length}`)
    },
    armar(_c: unknown, actores: unknown[]) {
      orden.push(`armar ${actores.length} ${niveles.length}`)
    },
    meta: () => true,
    soltar: () => orden.push('soltar'),
  })
  await c.cargarMision('x', { variante: 'B' })
  expect(c.limite).toBe(77)
  // A type that the content claims is kept from the stage loader; the suspect goes to `armar`
  // instead, as its count of 1 shows.
  expect(niveles[0]?.actores).toEqual([{ tipo: 'ORVEK' }])
  hasta('juego')
  c.ctx.jugador.position.set(9, 0, 0)
  c.cuadro()
  // Standing at the goal decides nothing by itself.
  expect(c.estado).toBe('juego')
  c.cerrar()
  expect(orden).toEqual(['variante B', 'movimientos 0', 'armar 1 1', 'soltar'])
})

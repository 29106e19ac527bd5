// The squads on the tower's real floors: it stays passable unseen, and whoever is found has a chance.
import { Mesh } from 'three'
import { expect, test } from 'vitest'
import { strcode } from '../../../visor/comun/hash'
import { alturaEn } from '../../../visor/comun/suelos'
import type { Actor, Punto3 } from '../../../visor/comun/tipos_nivel'
import type { Juego } from '../../../visor/juego'
import { guardiaPrueba, juegoPrueba } from '../../../visor/juego/maqueta'
import { leerTorre, Torvane } from '../../../visor/torres'
import { crearZako, Zako, zakosDe } from '../../../visor/zako'
import { type Bloque, mm } from '../../mundo/bloques'
import { escenario } from '../index'
import { LLEGADAS } from '../llegadas'
import { Recorrido } from '../recorrido'
import { ESCUADRAS, type Soldado } from './escuadra'
import { GALERIA, TORRE } from './nombres'

const soldados = ESCUADRAS.flatMap(([, , s]) => s)
/**
 * Rounds are written in metres and the game's points are in mm; a node without a stop, as in the
 * middle of TORRE_B3's round, gets command 0.
 */
const nodos = (s: Soldado) =>
  s.ronda.map(([x, y, z, cmd = 0]) => ({ p: [mm(x), mm(y), mm(z)] as Punto3, cmd }))
const actor = (tipo: string, nombre: string, mas: Partial<Actor>): Actor => ({
  tipo,
  nombre: strcode(nombre),
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts: {},
  ...mas,
})

/**
 * The first flight, along the western wall. Blocking this box leaves only the pipes.
 */
const ESCALERA: Bloque = [-8, -6.5, 0.5, 6, -6, 3]
const CAÑOS: Bloque = [-13.2, -8.9, -1, 13, -10.4, 9]

// Each case closes the other way, so either route has to suffice by itself.
test.each([
  ['up the stairs', CAÑOS],
  ['along the pipes outside', ESCALERA],
] as const)('one gets to the ledger unseen %s', (_, cerrada) => {
  const c = escenario('torre')
  // The level holds only the commanders and the routes, as the script creates the soldiers later.
  // Without these added watchers nobody would be looking.
  const rondas = soldados.map(s => actor('WATCHER', s.nombre, { puntos: nodos(s) }))
  const todos = { ...c, nivel: { ...c.nivel, actores: [...c.nivel.actores, ...rondas] } }
  const libro = c.zqc.grupos.flatMap(g => g.triggers).find(t => t.nombre === TORRE.zonas.libro)!.caja
  expect(new Recorrido(todos, LLEGADAS.torreSur.p, [cerrada]).sinSerVisto(libro, 300)).not.toBeNull()
})

async function conEscuadras() {
  const { nivel, suelos, datos, rutas } = escenario('torre')
  const pisos = ['suelo', 'suelo_1', 'suelo_2'].map(k => suelos![k]!)
  const J = juegoPrueba(pisos[0]!, [])
  const malla = () => new Mesh()
  const ctx = {
    nivel,
    mundo: J.ctx.mundo,
    pisos: [],
    paredes: [],
    recalcular: () => {},
    mallaDePisos: malla,
    mallaDeParedes: malla,
    cargar: async () => guardiaPrueba([{ p: [0, 0] }]).o,
    zqc: async () => pisos[0]!,
    // Read only when called: `torre` is declared below, and its constructor already receives this
    // object.
    torre: () => torre,
  }
  const torre = new Torvane(leerTorre(datos!.torvane)!, pisos, ctx, actor('TORVANE', TORRE.torre, {}))
  // Asks for `torre.suelo` at each call, so the height follows whatever floor the tower has at
  // that moment.
  J.ctx.pisoExtra = (x, z, y) => alturaEn(torre.suelo, x, z, y)
  J.ctx.rig.position.set(0, 0, 10)
  for (const [cabo, tipo, lista] of ESCUADRAS) {
    // The commander comes before his soldiers, with one entry in `n` for each: two for CABO_A,
    // three for CABO_B.
    crearZako(actor(cabo, cabo, { opts: { n: lista.map(() => ({ proc: 1 })) } }), J, ctx)
    for (const { nombre, escalera } of lista) {
      // The route goes in as its index in the stage's list; 80 is the code of "P", the same post
      // order that the script gives.
      const opts = { r: [rutas.indexOf(nombre)], ...(escalera ? { a: [80] } : {}) }
      const z = crearZako(actor(tipo, nombre, { opts }), J, ctx)
      if (z instanceof Zako) await z.cargando
    }
  }
  // The old method is kept before it is replaced, and called with `J` as its `this`. The tower
  // goes first, so that the soldiers move on the floor of this frame.
  const { cuadro } = J
  J.cuadro = () => {
    torre.actualizar(J.ctx.rig.position)
    cuadro.call(J)
  }
  return { J, zs: zakosDe(J)!.soldados }
}

test('everybody walks his whole round', async () => {
  const { J, zs } = await conEscuadras()
  // Points are struck off by identity, not by coordinates. At 30 frames a second everybody has a
  // minute to pass within 0.6 m of each.
  const faltan = new Set(zs.flatMap(z => z.g!.nodos.map(n => n.p)))
  for (let n = 0; n < 30 * 60; n++) {
    J.cuadro()
    for (const z of zs)
      for (const { p } of z.g!.nodos) if (p.distanceTo(z.g!.o.position) < 0.6) faltan.delete(p)
  }
  expect([...faltan]).toEqual([])
})

test.each([
  [0.5, 6, 3.4],
  [6.2, 12, 3.4],
  [-2, 0, -6],
])('found at %d, %d, %d he has time to act, and nobody stands about', async (...p) => {
  const { J, zs } = await conEscuadras()
  J.ctx.rig.position.set(...p)
  const quieto = new Map<Zako, number>()
  // Frame at which a soldier's mark first shows; 0 means not yet.
  let marca = 0
  let n = 0
  for (; n < 30 * 60 && !J.muerto; n++) {
    J.cuadro()
    if (!marca && zs.some(z => z.g!.marca!.visible)) marca = n
    for (const z of zs) {
      const pelea = z.comandante!.flag === 2 && z.g!.accion === 'quieto'
      // Counts frames in a row and falls back to 0 as soon as he does something else; 75 would be
      // two and a half seconds.
      quieto.set(z, pelea ? (quieto.get(z) ?? 0) + 1 : 0)
      expect(quieto.get(z)).toBeLessThan(75)
    }
  }
  expect(marca).toBeGreaterThan(0)
  // With the mark at frame 40, he must still be alive at frame 250: 210 / 30 is exactly 7, which
  // isn't enough.
  expect((n - marca) / 30).toBeGreaterThan(7)
  // But it doesn't go on for ever.
  expect(J.muerto).toBe(true)
})

/** Runs on, a tenth of a metre a step. */
function correr(J: Juego, ...a: (readonly [x: number, z: number])[]): void {
  const { position: p } = J.ctx.rig
  for (const [x, z] of a)
    while (Math.hypot(x - p.x, z - p.z) > 0.1) {
      // Steps still to go: 3 m away gives 30, so he moves 0.1 m. The loop's condition keeps this
      // above 1, so he can't overshoot or divide by zero.
      const d = Math.hypot(x - p.x, z - p.z) / 0.1
      p.x += (x - p.x) / d
      p.z += (z - p.z) / d
      J.cuadro()
    }
}

async function perseguido(x: number, y: number, z: number) {
  const { J, zs } = await conEscuadras()
  // Set before the first frame, so that he outlives the chase and the tests can watch what the
  // soldiers do.
  J.dañoOrvek = () => false
  J.ctx.rig.position.set(x, y, z)
  while (J.com.modo !== 1) J.cuadro()
  for (let n = 0; n < 15; n++) J.cuadro()
  return { J, zs }
}

test('a grenade goes to where he has taken cover: he hears it in time, and none of theirs is near', async () => {
  const { J, zs } = await perseguido(0.5, GALERIA, 3.4)
  correr(J, [-5.2, 3.6], [-5.6, -2.4])
  const { registro } = zakosDe(J)!
  const cuando = (t: string) => registro.find(s => s.t === t)
  for (let n = 0; !cuando('explosion') && n < 400; n++) J.cuadro()
  const [sale, estalla] = [cuando('granada')!, cuando('explosion')!]
  // More than two and a half seconds between throw and blast.
  expect(estalla.f - sale.f).toBeGreaterThan(75)
  const [x, , z] = estalla.p as Punto3
  for (const s of zs) {
    const { position: q } = s.g!.o
    // The record is in mm and the soldiers stand in metres. Height is left out, so those on other
    // storeys count too.
    expect(Math.hypot(q.x - x / 1000, q.z - z / 1000)).toBeGreaterThan(2.3)
  }
  expect(J.com.modo).toBe(1)
})

test('whoever holds the stairs sweeps the way to them', async () => {
  const { J, zs } = await perseguido(0, 0, -6.4)
  const barre = () => zs.find(z => z.accion === 'barrido')
  for (let n = 0; !barre() && n < 300; n++) J.cuadro()
  const z = barre()!
  // Copies the number, as `z` goes on counting: three more shots in 12 frames, one every four on
  // average.
  const { tiros } = z
  for (let n = 0; n < 12; n++) J.cuadro()
  expect(z.tiros - tiros).toBe(3)
})

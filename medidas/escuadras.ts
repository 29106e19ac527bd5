// Cost of one step with 8 and 24 soldiers in squads, on their rounds and in a fight, and how little a stage without
// them notices.
import { Mesh } from 'three'
import type { Actor, Nivel, Opciones, Punto3 } from '../visor/comun/tipos_nivel'
import { cuadriculaZonas, guardiaPrueba, juegoPrueba, pared, suelo, zqc } from '../visor/juego/maqueta'
import { type ContextoZako, crearZako, Zako, zakosAlEntrar, zakosDe } from '../visor/zako'
import { media } from './comun/reglas'

/**
 * With LADO the grid spans 12 × 5 = 60 m by 10 × 5 = 50 m. Walls, floors, zones and rounds are all
 * laid out from these three, so they must change together.
 */
const COLUMNAS = 12
const FILAS = 10
const LADO = 5
const PASOS = 3000
/**
 * One pair for each squad: the first type is created once, the second for its eight soldiers.
 * Three pairs cover 24 soldiers; a 25th would find no pair and the destructuring in medirPaso
 * would throw.
 */
const TIPOS = [
  ['CABO_A', 'RELEVO_A'],
  ['CABO_B', 'RELEVO_B'],
  ['CABO_C', 'RELEVO_C'],
] as const
const POR_CABO = 8

/**
 * Metres to thousandths, the unit of the rounds' points: en(3, 13) is [3000, 0, 13000].
 */
const en = (x: number, z: number): Punto3 => [x * 1000, 0, z * 1000]

/** Rooms of short walls; a round for each soldier. */
const suelos = {
  ...zqc({
    paredes: Array.from({ length: 240 }, (_, i) => {
      // The row wraps after 120, so each corner gets two walls. i = 5 and i = 125 both give (25,
      // 0): the first wall runs along x, the second along z.
      const [x, z] = [(i % COLUMNAS) * LADO, (Math.floor(i / COLUMNAS) % FILAS) * LADO]
      return i < 120 ? pared(x, z, x + 1.5, z) : pared(x, z, x, z + 1.5)
    }),
    pisos: Array.from({ length: COLUMNAS * FILAS }, (_, i) => {
      const [x, z] = [(i % COLUMNAS) * LADO, Math.floor(i / COLUMNAS) * LADO]
      return suelo(x, z, x + LADO, z + LADO)
    }),
    zonas: cuadriculaZonas(COLUMNAS, FILAS, LADO),
  }),
  rutas: Array.from({ length: 24 }, (_, i) => {
    // The first twelve rounds go from z = 13 to 23, the other twelve from 33 to 43, so all stay
    // inside the 50 m. Round 13 starts at (8, 33).
    const [x, z] = [(i % COLUMNAS) * LADO + 3, (Math.floor(i / COLUMNAS) * 4 + 2) * LADO + 3]
    return {
      puntos: [
        { p: en(x, z), cmd: 0x20 },
        { p: en(x, z + 10), cmd: 0x20 },
      ],
    }
  }),
}

const actor = (tipo: string, nombre: number, opts: Opciones): Actor => ({
  tipo,
  nombre,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts,
})
const nivel: Nivel = {
  id: 'x',
  principal: 1,
  visibles: [],
  mapas: [{ id: 1, piezas: [], modelos: [], zqc_json: ['suelo.json'] }],
  actores: [],
  juego: { fondo: [0, 0, 0] },
  salidas: [],
  demos: [],
}

async function medirPaso(cuantos: number, pelea: boolean): Promise<number> {
  // Every call builds its own game, so no soldier or alert of an earlier run weighs on this one.
  const juego = juegoPrueba(suelos, [])
  juego.ctx.rig.position.set(32, 0, 27)
  // Damage to the player is replaced by a plain "no", so hits can't change his state in the middle
  // of a measurement.
  juego.dañoOrvek = () => false
  const ctx: ContextoZako = {
    nivel,
    mundo: juego.ctx.mundo,
    // A new object for each call, because soldiers must not share one body.
    cargar: async () => guardiaPrueba([{ p: [0, 0] }]).o,
    zqc: async () => suelos,
    pisos: [],
    paredes: [],
    recalcular: () => {},
    mallaDePisos: () => new Mesh(),
    mallaDeParedes: () => new Mesh(),
  }
  // Without soldiers the page asks once, and leaves the rules alone.
  await zakosAlEntrar(juego, ctx)
  for (let i = 0; i < cuantos; i++) {
    const [cabo, tipo] = TIPOS[Math.floor(i / POR_CABO)]!
    // The squad's own actor comes before its eight soldiers, at i = 0, 8 and 16. Soldiers are
    // named from 100 on, which keeps the two sets of names apart.
    if (i % POR_CABO === 0) crearZako(actor(cabo, i, { n: Array(POR_CABO).fill({ proc: 1 }) }), juego, ctx)
    const z = crearZako(actor(tipo, 100 + i, { r: [i] }), juego, ctx)
    // Loading has to end here, or the first timed steps would run with soldiers still on their
    // way.
    if (z instanceof Zako) await z.cargando
  }
  const mgr = zakosDe(juego)
  // Motions belong to drawing.
  if (mgr) mgr.animar = () => {}
  return media(PASOS, () => {
    // Raised again before every step, so the mean covers a fight from beginning to end and not one
    // that dies down.
    if (pelea) juego.alertaExterna(255)
    juego.cuadro()
  })
}

export async function medir(): Promise<Record<string, number | string>> {
  const r: Record<string, number | string> = {}
  // Once for the compiler.
  await medirPaso(8, true)
  // The base for the other values: the loop that creates soldiers doesn't run, and only the
  // question put by zakosAlEntrar remains.
  r['sin escuadras (ms)'] = Number((await medirPaso(0, false)).toFixed(4))
  for (const n of [8, 24]) {
    r[`ronda, ${n} soldados (ms)`] = Number((await medirPaso(n, false)).toFixed(4))
    r[`pelea, ${n} soldados (ms)`] = Number((await medirPaso(n, true)).toFixed(4))
  }
  return r
}

// A live interpreter on a small document, for tests.
import type { Actor, Nivel } from '../comun/tipos_nivel'
import { GuionVivo } from './guion_vivo'
import type { EntradaEscenario, Jugador, OpcionesVivo } from './tipos'

/**
 * The name comes without its `$`: `v('i:G0100')` stands for `$i:G0100`.
 */
export const v = (n: string) => ({ var: `$${n}` })
export const id = (n: number) => ({ id: n })
export const proc = (n: number) => ({ proc: n })
export const opt = (letra: string, ...valores: unknown[]) => ({ opt: letra, v: valores })
export const bloque = (...s: unknown[]) => ({ bloque: s })
export const cmd = (nombre: string, ...args: unknown[]) => ({ cmd: nombre, args })
/**
 * `eventoActor` finds a statement again by `k`, so two actors in one document need different
 * numbers.
 */
export const chara = (k: number, tipo: string, nombre: number, ...args: unknown[]) => ({
  cmd: 'chara',
  k,
  tipo,
  args: [id(1), id(nombre), ...args],
})
/** Appends a digit to `$i:G0100`: what ran, in its order. */
export const nota = (n: unknown) => ({
  eval: [v('i:G0100'), v('i:G0100'), 10, { op: 6 }, n, { op: 4 }, { op: 20 }],
})
export const notas = (g: GuionVivo) => g.vars.get('$i:G0100')

/**
 * `mas` comes last and replaces whole fields: `opts` given there isn't merged with the empty one.
 */
export const actor = (tipo: string, nombre: number, mas: Partial<Actor> = {}): Actor => ({
  tipo,
  nombre,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts: {},
  ...mas,
})

export const nivel = (actores: Actor[], mas: Partial<Nivel> = {}): Nivel => ({
  id: 'salina',
  principal: 1,
  visibles: [],
  mapas: [],
  actores,
  juego: { fondo: [0, 0, 0] },
  salidas: [],
  demos: [],
  ...mas,
})

/**
 * `x` is in metres while zone boxes are in mm, so 1.5 becomes 1500 and lies in both zones of
 * `ZONAS`. State 0 counts as standing free.
 */
export const jugador = (x = 0, mas: Partial<Jugador> = {}): Jugador => ({
  pos: { x, y: 0, z: 0 },
  dir: 0,
  estado: 0,
  botones: 0,
  primeraPersona: false,
  ...mas,
})

/** Zone 5 holds x 1..2, zone 6 x 1..3; both reach from the floor to 2 m. */
export const ZONAS = {
  '5': [
    [
      [1000, 0, -1000],
      [2000, 2000, 1000],
    ],
  ],
  '6': [
    [
      [3000, 2000, 1000],
      [1000, 0, -1000],
    ],
  ],
}

export async function entrar(
  doc: unknown,
  op: OpcionesVivo = {},
  entrada: EntradaEscenario = {},
): Promise<GuionVivo> {
  // Any address yields `doc`, so nothing is fetched; `op` comes later and may bring its own
  // reader.
  const g = new GuionVivo({ cargarJSON: async () => doc, ...op })
  // Awaited so that the bindings made by `main` are in place before the caller's first
  // `actualizar`.
  await g.cargarEscenario('salina', entrada)
  return g
}

/**
 * One `actualizar` with this step brings one trap check; four quarter steps share one.
 */
export const TIC = 1 / 30

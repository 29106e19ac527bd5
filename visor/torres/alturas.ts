// Raises what belongs to another section: its records count from their own floor, the player walks through one
// continuous space.
import type { Actor, Caja, NodoRuta, Punto3, Zqc } from '../comun/tipos_nivel'

/** Numbers from here on mean "no limit": they stay. */
export const SIN_LIMITE = 30000

export const subirY = (y: number, dy: number): number => (Math.abs(y) < SIN_LIMITE ? y + dy : y)
const subirPunto = (p: Punto3, dy: number): Punto3 => [p[0], subirY(p[1], dy), p[2]]

/** A collision record at the height of its section. */
export function subirZqc(z: Zqc, dy: number): Zqc {
  // Nothing in these files means "no limit".
  const en = (p: Punto3): Punto3 => [p[0], p[1] + dy, p[2]]
  const caja = ([a, b]: Caja): Caja => [en(a), en(b)]
  return {
    grupos: z.grupos.map(g => ({
      paredes: g.paredes.map(w => ({ ...w, a: en(w.a), b: en(w.b) })),
      pisos: g.pisos.map(q => ({
        ...q,
        puntos: [en(q.puntos[0]), en(q.puntos[1]), en(q.puntos[2]), en(q.puntos[3])],
      })),
      triggers: g.triggers.map(t => ({ ...t, caja: caja(t.caja) })),
    })),
    zonas: z.zonas.map(q => ({ ...q, p: en(q.p) })),
    rutas: z.rutas,
  }
}

/** Heights among an actor's options: letter, and places in it. All others have one in `p`. */
const EN_OPCIONES: Record<string, Record<string, readonly number[]>> = {
  DYNWALL: { p: [1, 4] },
  DOOR: { b: [1, 4] },
  ELEVATOR: { s: [1], e: [1] },
}
const DE_TODOS = { p: [1] }

/**
 * Places that stand at their true height. A script's actor takes over what its template has: by this it is known
 * what still has to be raised.
 */
const subidos = new WeakSet<object>()

function unaVez<T extends object>(v: T, subir: (v: T) => T): T {
  if (subidos.has(v)) return v
  const alto = subir(v)
  subidos.add(alto)
  return alto
}

/** Raises every place that the record names. */
export function subirActor(a: Actor, dy: number): void {
  const punto = (p: Punto3) => unaVez(p, q => subirPunto(q, dy))
  a.p = punto(a.p)
  for (const [letra, lugares] of Object.entries(EN_OPCIONES[a.tipo] ?? DE_TODOS)) {
    const v = a.opts[letra]
    if (v)
      a.opts[letra] = unaVez(v, antes =>
        antes.map((x, i) => (typeof x === 'number' && lugares.includes(i) ? subirY(x, dy) : x)),
      )
  }
  if (a.pared) a.pared = { ...a.pared, a: punto(a.pared.a), b: punto(a.pared.b) }
  if (a.elevador) a.elevador = { ...a.elevador, s: punto(a.elevador.s), e: punto(a.elevador.e) }
  if (a.instancias) a.instancias = a.instancias.map(i => ({ ...i, p: punto(i.p) }))
  if (a.puntos) a.puntos = unaVez(a.puntos, r => r.map((n): NodoRuta => ({ ...n, p: subirPunto(n.p, dy) })))
}

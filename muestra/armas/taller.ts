// How a weapon's model is put together. As in every weapon model the barrel points along −Y, the top along +Z,
// and the origin is the wrist of the hand that holds it. What is laid down or thrown looks along +Z instead,
// with its top along +Y: carried, it lies flat in the hand.
import { glb } from '../glb'
import type { V3 } from '../personajes/esqueleto'
import { type Anillo, caja, tubo } from '../personajes/formas'
import { Pieza } from '../personajes/piel'
import type { Textura } from '../texturas/pintar'

export { Pieza }
export type Tramo = [number, number]

/** Opposite corners of a block, x given as half its width. */
export const bloque = (p: Pieza, ancho: number, [y0, y1]: Tramo, [z0, z1]: Tramo, x = 0): Pieza => {
  caja(p, [x, (y0 + y1) / 2, (z0 + z1) / 2], [ancho, Math.abs(y1 - y0) / 2, Math.abs(z1 - z0) / 2], 0)
  return p
}

/** A barrel that ends in a dark muzzle. */
export const canon = (p: Pieza, r: number, z: number, y0: number, y1: number): void => {
  const a = (y: number, k: number): Anillo => ({ c: [0, y, z], r: [r * k, r * k], hueso: 0 })
  tubo(p, [a(y0, 1), a(y1, 1), a(y1, 0.45), a(y1 + 0.012, 0.1)], { lados: 8 })
}

/** A round body along the barrel: its stations as place and radius, closed at both ends. */
export function cuerpo(
  p: Pieza,
  filas: Tramo[],
  en: readonly [x: number, z: number] = [0, 0],
  lados = 8,
): Pieza {
  const a = ([y, r]: Tramo): Anillo => ({ c: [en[0], y, en[1]], r: [r, r], hueso: 0 })
  // Skins close outwards from the higher end to the lower.
  const orden = [...filas].sort(([y], [z]) => z - y)
  tubo(p, [a([orden[0][0], 0.0005]), ...orden.map(a), a([orden[orden.length - 1][0], 0.0005])], { lados })
  return p
}

/** The same along Z: what stands upright in a weapon, or points out of what is laid down. */
export function poste(
  p: Pieza,
  filas: Tramo[],
  en: readonly [x: number, y: number] = [0, 0],
  lados = 8,
): Pieza {
  const previo = p.posiciones.length
  cuerpo(
    p,
    filas.map(([z, r]): Tramo => [-z, r]),
    [en[0], en[1]],
    lados,
  )
  for (let i = previo; i < p.posiciones.length; i += 3) {
    const [y, z] = [p.posiciones[i + 1], p.posiciones[i + 2]]
    p.posiciones[i + 1] = z
    p.posiciones[i + 2] = -y
  }
  return p
}

/** A grip that runs down along −Z: height, place along the barrel, half its depth. */
export function mango(p: Pieza, filas: [z: number, y: number, r: number][]): Pieza {
  const previo = p.posiciones.length
  const anillos = filas.map(([z, y, r]): Anillo => ({ c: [0, z, -y], r: [0.016, r], hueso: 0, forma: 3 }))
  tubo(p, anillos, { lados: 8 })
  for (let i = previo; i < p.posiciones.length; i += 3) {
    const [y, z] = [p.posiciones[i + 1], p.posiciones[i + 2]]
    p.posiciones[i + 1] = -z
    p.posiciones[i + 2] = y
  }
  return p
}

export const pieza = (t: Textura, dibujar: (p: Pieza) => void): Pieza => {
  const p = new Pieza(t)
  dibujar(p)
  return p
}

/** Moves finished pieces. `f` must turn them, not mirror them. */
export function mover(piezas: Pieza[], f: (p: V3) => V3): Pieza[] {
  for (const { posiciones: q } of piezas)
    for (let i = 0; i < q.length; i += 3) {
      const p = f([q[i], q[i + 1], q[i + 2]])
      for (let e = 0; e < 3; e++) q[i + e] = p[e]
    }
  return piezas
}

/** Held things are lit from above, for good: `arriba` is the axis that points there. */
export const modelo = (nombre: string, piezas: Pieza[], arriba: 1 | 2 = 2, luz = 0.88): Uint8Array =>
  glb(
    nombre,
    piezas.map(p => {
      const { textura, posiciones, uv, indices } = p
      const normales = [...p.normales()]
      const propia = 'brillo' in textura && typeof textura.brillo === 'number' ? textura.brillo : 0
      const luces = normales.flatMap((_, i) => {
        if (i % 3) return []
        const k = luz + 0.3 * normales[i + arriba] + 0.08 * normales[i] + propia
        return [k, k, k]
      })
      return { textura, posiciones, normales, uv, luz: luces, indices }
    }),
  )

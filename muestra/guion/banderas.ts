// Where the game remembers each flag: a place worked out from its name, so that saved games keep theirs when
// features come and go. Two names that fall on one place stop the build.

import { hex4 } from '../../visor/comun/hash'

/** The part of the scripts' memory that a saved game holds and that belongs to stories: from and to, in bytes. */
const MEMORIA = [0x200, 0x800] as const
const BITS = (MEMORIA[1] - MEMORIA[0]) * 8

const duenos = new Map<number, string>()
/** Flags that their own contribution asked for, and those that others asked about. */
const propias = new Set<string>()
const ajenas = new Set<string>()

/** Before all stories are told once more. */
export function olvidarBanderas(): void {
  for (const todas of [duenos, propias, ajenas]) todas.clear()
}

/** The flag's bit, counted from the start of the memory. `de`: stage and contribution that ask. */
export function lugarDeBandera(nombre: string, de: readonly [st: string, aporte: string]): number {
  const partes = nombre.split('.')
  const entero = [...de.slice(0, Math.max(0, 3 - partes.length)), ...partes].join('.')
  ;(entero === `${de[0]}.${de[1]}.${partes.at(-1)}` ? propias : ajenas).add(entero)
  let h = 0x811c9dc5
  for (let i = 0; i < entero.length; i++) h = Math.imul(h ^ entero.charCodeAt(i), 0x01000193) >>> 0
  const bit = MEMORIA[0] * 8 + (h % BITS)
  const otro = duenos.get(bit)
  if (otro !== undefined && otro !== entero)
    throw new Error(`flags "${otro}" and "${entero}" share a place: give the newer one another name`)
  duenos.set(bit, entero)
  return bit
}

/** What scripts call a bit, counted from the start of the memory. */
export const variableDe = (bit: number): { var: string } => ({ var: `$f:G${hex4(bit >> 3)}.${bit & 7}` })

/** Once all stories are told: a flag that nobody owns is a slip of the pen. */
export function revisarBanderas(): void {
  const solas = [...ajenas].filter(b => !propias.has(b))
  if (solas.length) throw new Error(`flags that no contribution has: ${solas.join(', ')}`)
}

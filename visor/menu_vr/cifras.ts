// The three best times of the item under the cursor: digits that flip when it moves on.
import { tiempoTexto } from '../pantallas_vr'
import { ITEM, type Item, pasar, poner } from './items'
import type { MenuVR } from './menu_vr'
import { baseRecord, CIFRAS, TIRA } from './plano'

const CLARA = 128
const OSCURA = 64
/** Ticks of closing. */
const CIERRE = 5

/** A time as numbers of the digit strip's pictures. */
export const glifosRecord = (ticks: number): number[] =>
  Array.from(tiempoTexto(ticks), c => (c === ':' ? TIRA.dosPuntos : Number(c)))

/** Where the times of an item begin; −1 when it has none. */
export function baseDe(m: MenuVR, n: number): number {
  return (m.it[n]?.rec ?? -1) >= 0 ? baseRecord(m.pag, n) : -1
}

export const conRecords = (m: MenuVR, n: number): boolean => (m.it[n]?.rec ?? -1) >= 0

const primera = (m: MenuVR): Item | undefined => m.it[CIFRAS.desde]

function escribir(m: MenuVR, base: number): void {
  for (let fila = 0; fila < CIFRAS.filas; fila++) {
    const v = m.rec[base + fila] ?? 0
    const col = v > 0 ? CLARA : OSCURA
    for (const [k, glifo] of glifosRecord(Math.abs(v)).entries()) {
      const it = m.it[CIFRAS.desde + fila * CIFRAS.fila + k]
      if (it) Object.assign(it, { glifo, col })
    }
  }
}

/** The digits of the item under the cursor grow out of nothing. */
export function preparar(m: MenuVR): void {
  const base = baseDe(m, m.cur)
  if (base >= 0) escribir(m, base)
  for (const it of m.cifras) poner(it, base >= 0 ? ITEM.abreAlto : ITEM.oculto)
}

/** They are closing, and still seen. */
export function cerrando(m: MenuVR): boolean {
  const c = primera(m)
  return c?.estado === ITEM.cierraAlto && c.t < CIERRE - 1
}

/** One tick while the player chooses. */
export function pasarCifras(m: MenuVR): void {
  const base = baseDe(m, m.cur)
  const c = primera(m)
  if (base >= 0 && c?.estado === ITEM.oculto) preparar(m)
  const cambian = c?.estado === ITEM.cierraAlto && c.t + 1 >= CIERRE
  if (cambian && base >= 0) escribir(m, base)
  for (const it of m.cifras) {
    if (it.estado !== ITEM.cierraAlto) {
      if (base < 0) poner(it, ITEM.oculto)
      pasar(it)
      continue
    }
    it.eDib = it.estado
    it.tDib = it.t++
    if (cambian) poner(it, base >= 0 ? ITEM.abreAlto : ITEM.oculto)
  }
}

/** They close; those that had only begun to open aren't thrown open for it. */
export function voltear(m: MenuVR): void {
  const c = primera(m)
  if (!c || c.estado === ITEM.cierraAlto) return
  const t = c.estado === ITEM.abreAlto ? Math.min(2, Math.max(1, 3 - c.t)) : 0
  for (const it of m.cifras) poner(it, ITEM.cierraAlto, t)
}

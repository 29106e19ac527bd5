// What hits props: one bullet, a blast, a box; and how far a shot gets before a prop's wall stops it.
import { Vector3 } from 'three'
import type { ActoresExtra } from './actores_extra'
import { GOLPE } from './constantes'
import { randS } from './opciones'
import type { Blanco } from './tipos'

/** A bullet hits what lies this little behind the point where it stopped; without one it flies so far, m. */
const HOLGURA = 0.05
const ALCANCE = 60
/** Half the side of the cube in which a blast hits props, m. */
const ONDA = 2
export const DAÑO = { bala: 64, ostrid: 256, caja: 256 } as const
const SE_EXPLOSION = 0xb5

export interface GolpeExtra {
  punto: Vector3
  /** m */
  dist: number
}

const ejes = ['x', 'y', 'z'] as const

/** Where a ray enters a box, or leaves it when it began inside; Infinity when it misses. */
function cruceCaja(o: Vector3, d: Vector3, centro: Vector3, medio: Vector3): number {
  let entra = -Infinity
  let sale = Infinity
  for (const e of ejes) {
    const c = centro[e] - o[e]
    if (d[e] === 0) {
      if (Math.abs(c) > medio[e]) return Infinity
      continue
    }
    const t = c / d[e]
    const ancho = Math.abs(medio[e] / d[e])
    entra = Math.max(entra, t - ancho)
    sale = Math.min(sale, t + ancho)
  }
  if (sale < 0 || entra > sale) return Infinity
  return entra >= 0 ? entra : sale
}

/** One bullet: the nearest prop on its way takes it. `hasta`: where something else stopped it. */
export function golpeBala(
  E: ActoresExtra,
  o: Vector3,
  dir: Vector3,
  hasta?: Vector3 | null,
  daño?: number,
): GolpeExtra | null {
  let dist = hasta ? o.distanceTo(hasta) + HOLGURA : ALCANCE
  let cual: Blanco | null = null
  for (const b of E.blancos) {
    const t = cruceCaja(o, dir, b.centro, b.medio)
    if (t >= dist) continue
    dist = t
    cual = b
  }
  if (!cual) return null
  const punto = o.clone().addScaledVector(dir, dist)
  cual.alGolpe(GOLPE.bala, dir.clone(), punto.clone(), daño ?? E.dañoBala())
  return { punto, dist }
}

const toca = (b: Blanco, centro: Vector3, medio: Vector3): boolean =>
  ejes.every(e => Math.abs(b.centro[e] - centro[e]) <= b.medio[e] + medio[e])

/** Hits every prop in a box. */
export function golpeCaja(
  E: ActoresExtra,
  centro: Vector3,
  medio: Vector3,
  modo: number,
  daño?: number,
): boolean {
  let alguno = false
  for (const b of [...E.blancos]) {
    // Taken away by what an earlier one did.
    if (!E.blancos.includes(b) || !toca(b, centro, medio)) continue
    alguno = true
    b.alGolpe(modo, b.centro.clone().sub(centro).normalize(), b.centro.clone(), daño)
  }
  return alguno
}

const cubo = new Vector3(ONDA, ONDA, ONDA)
export const explosion = (E: ActoresExtra, p: Vector3): boolean => golpeCaja(E, p, cubo, GOLPE.explosion)

/** Blows a prop up. Without weapons in the stage the props see to the fire themselves. */
export function explotar(E: ActoresExtra, p: Vector3): void {
  if (E.intentar('explosión', () => E.ctx.explotar?.(p)) === true) return
  E.explosion(p)
  E.sonido(SE_EXPLOSION, p)
  E.chispas(p, 1.5)
  for (let i = 0; i < 4; i++) E.humo(p, [randS(20), 15 + 5 * i, randS(20)])
}

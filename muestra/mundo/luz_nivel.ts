// A stage's light as characters and the modern light see it: its lamps, the moon, and what is everywhere.
import type { Luz, LuzNivel, Punto3 } from '../../visor/comun/tipos_nivel'
import type { Cielo, Lampara } from './horno'

const byte = (v: number) => Math.max(0, Math.min(255, Math.round(v)))
const mm = (v: number) => Math.round(v * 1000)
const cada = (f: (k: 0 | 1 | 2) => number): Punto3 => [f(0), f(1), f(2)]

/** Part of a baked lamp's reach within which it lights a person strongly. */
const RADIO = 0.3

function luz({ p, color, fuerza, alcance }: Lampara): Luz {
  const c = cada(k => byte(255 * color[k] * Math.min(1, fuerza * 0.5)))
  return [...cada(k => mm(p[k])), mm(alcance * RADIO), mm(alcance), ...c]
}

/** Light from everywhere makes bodies flat: this part of it stays, the main light brings the rest. */
const PAREJA = 1 / 3

/** `ambiente`: what a person gets away from lamps, 0..255, beside the moon's own share. */
export function luzNivel(lamparas: readonly Lampara[], cielo: Cielo, ambiente: Punto3): LuzNivel {
  const amb = cada(k => byte(ambiente[k] * PAREJA))
  /** Both together tint a body as before; the engine weakens them by how much is everywhere. */
  const main = cada(k => {
    const todo = (256 - ambiente[k]) * (ambiente[k] + 0.6 * byte(255 * cielo.colorLuna[k]))
    return byte((todo / (256 - amb[k]) - amb[k]) / 0.6)
  })
  return { luces: lamparas.map(luz), amb, main: [cada(k => Math.round(cielo.luna[k] * 4096)), main] }
}

// Brightness, contrast and colour of the picture: the player's steps, what each step means, and how all three
// travel to the shaders in a single number.
import { GUARDADA, PASOS } from '../comun/guardadas'
import { limitar } from '../comun/unidades'

export type Ajuste = 'brillo' | 'contraste' | 'color'
export const AJUSTES: readonly Ajuste[] = ['brillo', 'contraste', 'color']
export const esAjuste = (k: string): k is Ajuste => AJUSTES.some(a => a === k)

export { PASOS }

const NEUTRO = GUARDADA.brillo.deFabrica

export const NOMBRES_AJUSTE: Record<Ajuste, readonly string[]> = {
  brillo: ['-2', '-1', 'NORMAL', '+1', '+2', '+3', '+4'],
  contraste: ['-2', '-1', 'NORMAL', '+1', '+2'],
  color: ['-2', '-1', 'NORMAL', '+1', '+2'],
}

/** Exponent, then factors, of a step. */
export const gammaDe = (i: number) => 0.85 ** (i - NEUTRO)
export const contrasteDe = (i: number) => 1 + (i - NEUTRO) * 0.15
export const colorDe = (i: number) => 1 + (i - NEUTRO) * 0.25

/** Contrast turns about this value; luminance of the three channels. */
export const EJE = 0.25
export const LUMA = [0.2126, 0.7152, 0.0722] as const

/** Steps packed for the shaders; below 3 the number means something else there. */
const empaquetar = (b: number, c: number, s: number) => 3 + b + 9 * c + 81 * s
/** All neutral. */
export const EXPOSICION_NEUTRA = empaquetar(NEUTRO, NEUTRO, NEUTRO)

const pasos: Record<Ajuste, number> = {
  brillo: GUARDADA.brillo.leer(),
  contraste: GUARDADA.contraste.leer(),
  color: GUARDADA.color.leer(),
}

export const ajustes = {
  get neutro(): boolean {
    return AJUSTES.every(k => pasos[k] === NEUTRO)
  },

  get exposicion(): number {
    return empaquetar(pasos.brillo, pasos.contraste, pasos.color)
  },

  paso: (k: Ajuste): number => pasos[k],

  nombre: (k: Ajuste): string => NOMBRES_AJUSTE[k][pasos[k]],

  /** One step up or down. With `vuelta` it goes on at the other end, for settings with a single button. */
  mover(k: Ajuste, dir: number, vuelta = false): void {
    const n = PASOS[k]
    this.poner(k, vuelta ? (((pasos[k] + dir) % n) + n) % n : pasos[k] + dir)
  },

  /** Steps beyond the ends stop there; what is no number changes nothing. */
  poner(k: Ajuste, v: number): void {
    if (Number.isNaN(v)) return
    pasos[k] = limitar(Math.round(v), 0, PASOS[k] - 1)
    GUARDADA[k].guardar(pasos[k])
  },

  /** Applies the settings to a photo, whose pixels the shaders' last step never saw. */
  aplicarBytes(bytes: Uint8Array | Uint8ClampedArray): void {
    if (this.neutro) return
    const gamma = gammaDe(pasos.brillo)
    const contraste = contrasteDe(pasos.contraste)
    const color = colorDe(pasos.color)
    const tono = Float32Array.from({ length: 256 }, (_, v) => ((v / 255) ** gamma - EJE) * contraste + EJE)
    for (let i = 0; i < bytes.length; i += 4) {
      const r = tono[bytes[i]]
      const g = tono[bytes[i + 1]]
      const b = tono[bytes[i + 2]]
      const l = LUMA[0] * r + LUMA[1] * g + LUMA[2] * b
      bytes[i] = aByte(l + (r - l) * color)
      bytes[i + 1] = aByte(l + (g - l) * color)
      bytes[i + 2] = aByte(l + (b - l) * color)
    }
  },
}

const aByte = (v: number) => Math.round(limitar(v, 0, 1) * 255)

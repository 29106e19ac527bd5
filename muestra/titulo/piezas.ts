// What all of the title's panels are made of: the glowing cursor, the plan of the works behind them, their labels.
import { type Textura, texVacia } from '../../visor/titulo/cuadro'
import { rotuloCaja, rotuloPlano } from '../../visor/titulo/letras'
import { hojaGrande } from '../radio/letras'
import { azar } from '../texturas/pintar'
import { Lienzo, por, type RGB, ruido, suave } from './lienzo'

/** The display's large letters as the engine reads them. */
function letras(): Textura {
  const hoja = hojaGrande()
  const t = texVacia(hoja.w, hoja.h)
  hoja.px.forEach((v, i) => {
    t.d[i * 4 + 3] = v ? 255 : 0
  })
  return t
}

const enLienzo = (t: Textura, w = t.w, h = t.h): Lienzo => {
  const [x0, y0] = [Math.floor((w - t.w) / 2), Math.floor((h - t.h) / 2)]
  return new Lienzo(w, h).pintar((x, y) => {
    const [tx, ty] = [x - x0, y - y0]
    const i = (ty * t.w + tx) * 4
    return tx >= 0 && ty >= 0 && tx < t.w && ty < t.h && t.d[i + 3] ? [127, 127, 127] : null
  })
}

/** Light across the cursor's edge, from outside to inside. */
const FILO = [4, 10, 26, 96, 34, 18, 12, 10] as const
const DENTRO = 9
const TONO: RGB = [0.62, 1, 0.8]

/** Nine pieces of a frame: corners of 8 × 8, edges that are stretched, and the middle. */
export function cursor(): Record<string, Lienzo> {
  const luz = (d: number) => por(TONO, FILO[Math.min(7, Math.floor(d))] ?? DENTRO)
  const esquina = (dx: boolean, dy: boolean) =>
    new Lienzo(8, 8).pintar((x, y) => {
      const [a, b] = [dx ? 7 - x : x, dy ? 7 - y : y]
      return luz(a < 5 && b < 5 ? Math.max(0, 5 - Math.hypot(5 - a, 5 - b) + 0.4) : Math.min(a, b))
    })
  const lado = (dentro: (x: number, y: number) => number) =>
    new Lienzo(8, 8).pintar((x, y) => luz(dentro(x, y)))
  return {
    cur_lu: esquina(false, false),
    cur_ru: esquina(true, false),
    cur_ld: esquina(false, true),
    cur_rd: esquina(true, true),
    cur_u: lado((_, y) => y),
    cur_d: lado((_, y) => 7 - y),
    cur_l: lado(x => x),
    cur_r: lado(x => 7 - x),
    cur_c: new Lienzo(4, 4).pintar(() => por(TONO, DENTRO)),
  }
}

/** The works from above as the engineers drew them: faint, so that letters stand out. */
export function plano(): Lienzo {
  const l = new Lienzo(320, 224)
  const borde = (x: number, y: number) => {
    // Ponds of uneven width between slanting dykes.
    const u = x + y * 0.22
    const fila = Math.floor((y + 14) / 38)
    const w = 46 + 16 * azar(fila, 3, 9)
    const [a, b] = [(((u + fila * 19) % w) + w) % w, (y + 14) % 38]
    return Math.min(a, w - a, b, 38 - b)
  }
  return l.pintar((x, y) => {
    const lejos = suave(0, 150, Math.hypot((x - 160) * 0.72, y - 112))
    const base =
      (1 - 0.62 * lejos) * suave(0, 60, Math.min(x, 319 - x)) * suave(-30, 30, Math.min(y, 223 - y))
    const d = borde(x, y)
    const linea = d < 1 ? 1 : d < 4 && d >= 3 ? 0.34 : 0
    const reja = x % 16 === 0 || y % 16 === 0 ? 0.12 : 0
    const k = linea * 0.8 + reja + 0.1 * ruido(x / 30, y / 30, 12)
    return [(5 + 13 * k) * base, (11 + 30 * k) * base, (14 + 28 * k) * base]
  })
}

/** Half of a picture: the title draws screens from two pieces. */
export function mitades(l: Lienzo): [izquierda: Lienzo, derecha: Lienzo] {
  const parte = (x0: number) =>
    new Lienzo(160, l.h).pintar((x, y) => (l.hay(x + x0, y) ? l.leer(x + x0, y) : null))
  return [parte(0), parte(160)]
}

/** What Spanish has instead of the labels below. */
export function rotulosEs(): Record<string, Lienzo> {
  const f = letras()
  return {
    sp_pre: enLienzo(rotuloPlano(f, 'ANTES DE HOY'), 160, 8),
    sp_exit: enLienzo(rotuloCaja(f, 'SALIR', 8), 56, 12),
  }
}

export function rotulos(): Record<string, Lienzo> {
  const f = letras()
  return {
    sp_special: enLienzo(rotuloCaja(f, 'SPECIAL', 20)),
    sp_pre: enLienzo(rotuloPlano(f, 'BEFORE TONIGHT'), 160, 8),
    sp_album: enLienzo(rotuloPlano(f, 'ALBUM'), 48, 8),
    sp_exit: enLienzo(rotuloCaja(f, 'EXIT', 11), 56, 12),
  }
}

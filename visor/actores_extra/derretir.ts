// Smoke over molten metal that has taken something: wide puffs at first, then narrow ones.
import type { ActoresExtra } from './actores_extra'
import { ANIME_GRUA_B } from './animes'
import { randS, randU } from './opciones'
import type { Efecto } from './tipos'

/** `p` in mm, `n` ticks of wide puffs; the narrow ones go on for a quarter of that. */
export function derretir(E: ActoresExtra, p: readonly number[], n: number): Efecto {
  let a = n
  let b = Math.trunc(n / 4)
  const soplo = (radio: number) =>
    E.anime(ANIME_GRUA_B, {
      pos: [p[0] + randS(radio), p[1], p[2] + randS(radio)],
      speed: [0, 64 + randU(128), 0],
      scr: 1,
    })
  return {
    cuadro() {
      a--
      if (a > 0) {
        if (a % 6 === 0) soplo(512)
        return true
      }
      b--
      if (b <= 0) return false
      if (a % 4 === 0) soplo(256)
      return true
    },
  }
}

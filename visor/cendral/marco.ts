// Where the mode's 320×224 frame lies in the window, and on the headset's panel.
import { marcoConsola } from '../pantallas_vr'
import type { Cendral } from './cendral'
import { W } from './constantes'
import type { Marco } from './tipos'

/** The panel has 240 lines: the frame lies below so many of them. */
const BAJO = 8

export interface Escala {
  /** Canvas pixels for one of the panel's, and the panel's pixels left of the frame. */
  s: number
  ox: number
  iw: number
  ih: number
}

export function escala(): Escala {
  const { innerWidth: iw, innerHeight: ih } = window
  const s = Math.max(1, Math.min(iw / W, ih / 240))
  return { s, ox: Math.round((iw / s - W) / 2), iw, ih }
}

function medir(enCasco: boolean): Marco {
  if (!enCasco) return marcoConsola(window.innerWidth, window.innerHeight)
  const { s, ox } = escala()
  return { sx: s, sy: s, ox: ox * s, oy: BAJO * s, margenX: ox, margenY: BAJO }
}

/** The last answer: it is asked for in every frame, and changes with the window. */
const ultimo = { iw: 0, ih: 0, enCasco: false, marco: null as Marco | null }

export function marco({ enCasco }: Cendral): Marco {
  const { innerWidth: iw, innerHeight: ih } = window
  const u = ultimo
  if (!u.marco || u.iw !== iw || u.ih !== ih || u.enCasco !== enCasco)
    Object.assign(u, { iw, ih, enCasco, marco: medir(enCasco) })
  return u.marco ?? medir(enCasco)
}

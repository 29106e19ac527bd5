// The kinds of props. A new one is a file with its class and a row here.
import { Lampara } from './lampara'
import { Monitor } from './monitor'
import { Papel } from './papel'
import { PonerHzd } from './puthzd'
import { Rompible } from './rompible'
import { Silla } from './silla'
import { SinDibujo } from './sin_dibujo'
import { Tambor, Tambor2 } from './tambor'
import type { ClaseExtra } from './tipos'
import { Vidrio } from './vidrio'

const FILAS: Record<string, ClaseExtra> = {
  GLASS: Vidrio,
  CHAIR: Silla,
  MONITOR1: Monitor,
  PAPER: Papel,
  BREAK_OBJECT: Rompible,
  DRUMCAN: Tambor,
  DRUMCAN2: Tambor2,
  TEXTURE: Lampara,
  PUTHZD: PonerHzd,
  MOSAIC: SinDibujo,
  '9FFD_2ND': SinDibujo,
  '2D0A_2ND': SinDibujo,
  TOBCNT: SinDibujo,
}

export const CLASES = new Map<string, ClaseExtra>(Object.entries(FILAS))

const tipos = new Set(CLASES.keys())
/** The types that the manager takes. */
export const TIPOS_EXTRA: ReadonlySet<string> = tipos

/** Kinds of other components join when those load; they replace a kind of the same name. */
export function sumarClases(filas: Record<string, ClaseExtra>): void {
  for (const [tipo, clase] of Object.entries(filas)) {
    CLASES.set(tipo, clase)
    tipos.add(tipo)
  }
}

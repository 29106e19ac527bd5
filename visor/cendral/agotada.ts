// A round with targets that nobody can win any more: whatever breaks them is used up.
import { WP } from '../comun/equipo'
import { decir } from '../idioma'
import type { Cendral } from './cendral'
import { SE } from './constantes'

const ROMPEN = [
  WP.TERVIK,
  WP.BRANNOC,
  WP.OSTRID,
  WP.GRENADE,
  WP.PLAXET,
  WP.FENNICK,
  WP.WENDREL,
  WP.HARPOOL,
] as const

/** Ticks for which nothing more may happen: one blast sets off the next. */
const ESPERA = 75

/** Something may still break a target: in his hands, on its way, or waiting where he has put it. */
function queda({ invDisco, guardias, J, ctx }: Cendral): boolean {
  if (!invDisco || ROMPEN.some(w => (invDisco.armas[w] ?? 0) > 0)) return true
  // Guards leave things, and some lie about.
  if (guardias.some(g => !g.inactivo && g.vital > 0) || J?.ctx.items?.length) return true
  const a = ctx.armas()
  if (!a) return true
  const puestas = [a.plaxet, a.minas, a.granadas, a.misilHarpool, a.trazadoras]
  return puestas.some(l => l.length > 0) || a.granadaMano !== null || a.misil !== null || a.detonando > 0
}

/** One tick of play. True when the round has ended by it. */
export function agotada(c: Cendral): boolean {
  const { vr } = c
  // A script may have more to offer, and another body brings its own blade.
  const rompe = vr?.blancos && c.blancos && !c.guion && !vr.vessik && c.nombresCuenta.size === 0
  if (!rompe || c.metaLista || queda(c)) {
    c.tSinNada = 0
    return false
  }
  if (++c.tSinNada < ESPERA) return false
  c.sonar(SE.FIN_TIEMPO)
  c.avisar(decir({ en: 'NOTHING LEFT TO BREAK THEM WITH', es: 'YA NO QUEDA CON QUÉ ROMPERLOS' }))
  c.perder('tiempo')
  return true
}

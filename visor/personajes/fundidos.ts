// Fades of the whole picture to black and back. The darkest one is what shows.
import type { ValoresMensaje } from '../comun/tipos_nivel'
import { H } from '../guion_vivo'
import type { Sistema } from './sistema'
import type { Fundido } from './tipos'

/** Bit of `modo`: the picture comes back from black. */
const DE_NEGRO = 1
const NEGRO = 255

export function fundido(sis: Sistema, modo: number, cuadros: number): Fundido {
  const f = { modo, shade: Math.max(1, cuadros), t: 1, valor: modo & DE_NEGRO ? NEGRO : 0 }
  sis.fundidos.push(f)
  sis.log('fundido', { modo, cuadros })
  return f
}

export function mensajeFundidos(sis: Sistema, [h]: ValoresMensaje): void {
  if (h === H.KILL) sis.fundidos.length = 0
  if (h !== H.FUNDIDO_ENTRA) return
  for (const f of sis.fundidos) {
    f.t = 0
    f.modo |= DE_NEGRO
  }
}

/** One tick of every fade. One to black stays until somebody ends it. */
export function cuadroFundidos(sis: Sistema): void {
  const { fundidos } = sis
  let oscuro = 0
  let quedan = 0
  for (const f of fundidos) {
    f.t = Math.min(f.t, f.shade)
    const s = Math.trunc((f.t * NEGRO) / f.shade)
    f.valor = f.modo & DE_NEGRO ? NEGRO - s : s
    f.t++
    oscuro = Math.max(oscuro, f.valor / NEGRO)
    if (!(f.modo & DE_NEGRO) || f.t < f.shade) fundidos[quedan++] = f
  }
  fundidos.length = quedan
  if (oscuro > 0 || sis.oscurecido) oscurecer(sis, oscuro)
}

function oscurecer(sis: Sistema, cuanto: number): void {
  sis.mgr.hud.negro = cuanto
  sis.oscurecido = cuanto > 0
}

/** Light again, if it was the characters who took it. */
export function aclarar(sis: Sistema): void {
  sis.fundidos.length = 0
  if (sis.oscurecido) oscurecer(sis, 0)
}

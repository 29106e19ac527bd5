// Plays effects as `grabar.ts` plays songs. Apart from that file, which scenes need for their music: so a scene isn't made
// anew for every touch to an effect.
import { type Efecto, qtn, tablaResidente } from './efectos'
import { chipListo, copia, grabar } from './grabar'

/** `id` from 128 on: an effect of the bank `efectos`. `vol` up to 63: the further away, the less. */
export function grabarEfecto(id: number, seg: number, efectos?: Record<number, Efecto>, vol = 63) {
  const chip = chipListo()
  chip.mensaje({ tipo: 'residente', datos: tablaResidente() })
  if (efectos) chip.mensaje({ tipo: 'qtn', buf: copia(qtn(efectos)) })
  return grabar(chip, [{ tipo: 'se', codigo: id | (vol << 8) }], seg)
}

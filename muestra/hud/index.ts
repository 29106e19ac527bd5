// Display art and fonts of the sample game, below `hud/`.
import type { Paquete } from '../paquete'
import { numeros, paneles, pistola, pngIndices, pngMascara } from './dibujos'
import { equipo } from './equipo'
import { iconos } from './iconos'
import { miras } from './miras'
import { qvr, qvr8 } from './textos'

export function hud(p: Paquete): void {
  // Drawn once and encoded twice, so num_idx.png and num.png come from the same picture.
  const num = numeros()
  p.escribir('hud/num_idx.png', pngIndices(num))
  p.escribir('hud/num.png', pngMascara(num))
  p.escribir('hud/radar_idx.png', pngIndices(paneles()))
  p.escribir('hud/icono_tervik.png', pistola())
  p.escribir('hud/qvr.woff', qvr())
  p.escribir('hud/qvr8.woff', qvr8())
  iconos(p)
  equipo(p)
  // Gets the package itself instead of returning bytes, and writes one JSON file per sight below
  // `hud/vistel/`.
  miras(p)
}

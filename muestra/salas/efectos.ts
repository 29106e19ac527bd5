// What the practice rooms show beside their stage: the backdrop, lights, targets and the goal's mark.
import type { Paquete } from '../paquete'
import { escribirBlancos } from './blancos'
import { fondoDer, fondoIzq } from './fondo'
import { LUCES } from './luces'

export function efectosSalas(p: Paquete): void {
  p.escribir('vr/comun/fondo_l.png', fondoIzq())
  p.escribir('vr/comun/fondo_r.png', fondoDer())
  // All rooms read the right picture as it lies.
  p.json('vr/comun/fondo.json', { salas: {} })
  for (const [nombre, pintar] of Object.entries(LUCES)) p.escribir(`vr/comun/${nombre}.png`, pintar())
  escribirBlancos(p)
}

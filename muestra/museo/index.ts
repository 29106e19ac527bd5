// The museum's own models: its hall, and the things that only it shows by themselves.
import type { Paquete } from '../paquete'
import { piezas } from './piezas'
import { sala } from './sala'

export const SALA = 'modelos/sala.glb'

export function museo(p: Paquete): void {
  p.escribir(SALA, sala())
  for (const [ruta, datos] of piezas()) p.escribir(ruta, datos)
}

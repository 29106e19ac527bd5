// Devices that stand in more than one stage. What belongs to one feature is drawn there.
import type { Malla } from './mundo/malla'
import { escribirObjeto } from './mundo/objeto'
import type { Paquete } from './paquete'

const OBJETOS: Record<string, (m: Malla) => void> = {
  /** Rotating warning lamp on its foot. */
  baliza: m => {
    m.tubo('oxido', [0, 0, 0], [0, 0.06, 0], 0.11, { lados: 8, tapas: 'oxido' })
    m.tubo('foco_sodio', [0, 0.06, 0], [0, 0.2, 0], 0.085, {
      rb: 0.07,
      lados: 8,
      tapas: 'foco_sodio',
      luz: [1.8, 1.8, 1.8],
    })
  },
}

export function escribirObjetos(paquete: Paquete): void {
  for (const [nombre, dibujar] of Object.entries(OBJETOS)) escribirObjeto(paquete, nombre, dibujar)
}

// Models that aren't part of a stage: devices and props, which the engine places by itself. Their light
// comes from above and a little from the left; the stage tints them.
import { glb } from './glb'
import type { V3 } from './mundo/horno'
import { aPrimitivas, Malla } from './mundo/malla'
import type { Paquete } from './paquete'

function modelo(nombre: string, dibujar: (m: Malla) => void): Uint8Array {
  const m = new Malla()
  dibujar(m)
  const luz = (n: V3): V3 => {
    const l = 0.62 + 0.3 * n[1] - 0.12 * n[0] + 0.1 * n[2]
    return [l, l, l]
  }
  return glb(nombre, aPrimitivas(m.poligonos.map(p => ({ ...p, luz: p.normales.map(n => p.luz ?? luz(n)) }))))
}

const OBJETOS: Record<string, (m: Malla) => void> = {
  /** Glow over the electrified floor of the pump house, in the stage's own coordinates. */
  piso_electrico: m => {
    m.plano('rayos', [11, -3.56, 1.4], [6.6, 0, 0], [0, 0, -2.8], { paso: 4, luz: [1, 1, 1] })
  },
  /** Surveillance camera: it turns about its origin and looks along +z. */
  camara_cuerpo: m => {
    m.caja(
      'acero_crema',
      [
        [-0.09, 0.09],
        [0.02, 0.24],
        [-0.2, 0.3],
      ],
      { entera: true },
    )
    m.caja('oxido', [
      [-0.11, 0.11],
      [0.24, 0.27],
      [-0.22, 0.38],
    ])
    m.tubo('barril', [0, 0.13, 0.3], [0, 0.13, 0.42], 0.07, { rb: 0.085, lados: 8, tapas: 'ventana' })
    m.tubo('oxido', [0, -0.05, 0], [0, 0.02, 0], 0.05, { lados: 6 })
  },
  camara_brazo: m => {
    m.caja('oxido', [
      [-0.1, 0.1],
      [-0.12, 0.12],
      [0, 0.04],
    ])
    m.tubo('cano_verde', [0, 0, 0.04], [0, 0, 0.46], 0.035, { lados: 6 })
  },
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
  for (const [nombre, dibujar] of Object.entries(OBJETOS))
    paquete.escribir(`actores/${nombre}.glb`, modelo(nombre, dibujar))
}

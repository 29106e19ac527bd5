// Models that aren't part of a stage: devices and props, which the engine places by itself. Their light
// comes from above and a little from the left; the stage tints them.
import { glb } from '../glb'
import type { Paquete } from '../paquete'
import type { V3 } from './horno'
import { aPrimitivas, Malla } from './malla'

function modelo(nombre: string, dibujar: (m: Malla) => void): Uint8Array {
  const m = new Malla()
  dibujar(m)
  const luz = (n: V3): V3 => {
    const l = 0.62 + 0.3 * n[1] - 0.12 * n[0] + 0.1 * n[2]
    return [l, l, l]
  }
  return glb(nombre, aPrimitivas(m.poligonos.map(p => ({ ...p, luz: p.normales.map(n => p.luz ?? luz(n)) }))))
}

/** `dibujar` works in metres about the model's origin. */
export function escribirObjeto(paquete: Paquete, nombre: string, dibujar: (m: Malla) => void): void {
  paquete.escribir(`actores/${nombre}.glb`, modelo(nombre, dibujar))
}

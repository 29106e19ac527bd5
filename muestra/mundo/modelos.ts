// Writes the models of a place, and which of their faces are seen from both sides.
import type { Paquete } from '../paquete'
import type { Construido } from './escenario'

export function escribirModelos(p: Paquete, carpeta: string, { modelos }: Construido): void {
  const caras: Record<string, { primitivas: number; dobles: number[] }> = {}
  for (const { ruta, datos, primitivas, dobles } of modelos) {
    p.escribir(ruta, datos)
    caras[ruta.slice(ruta.lastIndexOf('/') + 1, -4)] = { primitivas, dobles }
  }
  p.json(`${carpeta}/caras.json`, caras)
}

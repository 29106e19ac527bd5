// All that the sample pack is made of: one line for each contribution, built in this order.
import { escribirEscenarios } from './escenarios'
import type { Paquete, Parte } from './paquete'

const ficha = (p: Paquete) => p.json('paquete.json', { formato: 'hw-paquete', version: 1 })

export const PARTES: Record<string, Parte> = {
  ficha,
  escenarios: escribirEscenarios,
}

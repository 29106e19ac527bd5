// The whole sample pack, made and checked: every part in its turn. Called again in the same process it makes only those
// anew whose program has changed.
import { Paquete } from './paquete'
import { PARTES } from './partes'
import { revisar } from './revisar'

export function armar(): Paquete {
  const paquete = new Paquete()
  for (const [nombre, parte] of Object.entries(PARTES)) {
    const t = performance.now()
    paquete.incluir(parte)
    if (process.env.HW_TIEMPOS) console.log(`  ${nombre}: ${Math.round(performance.now() - t)} ms`)
  }
  revisar(paquete)
  return paquete
}

// One list of listeners for every setting of the controls: keys, buttons, touch, headset, vibration.
import { mensajeDe, registrarError } from '../comun/registro'

const oyentes = new Set<() => void>()

/** Calls `fn` after every change of any controls setting; answers the function that ends it. */
export function alCambiar(fn: () => void): () => void {
  const oyente = () => fn()
  oyentes.add(oyente)
  return () => {
    oyentes.delete(oyente)
  }
}

export function avisarCambio(): void {
  for (const oyente of [...oyentes]) {
    try {
      oyente()
    } catch (e) {
      registrarError('controles', mensajeDe(e))
    }
  }
}

// What saves a headset's processor without changing its picture: each can be left out by the page's address, and
// what they have done is counted.
import { interruptores } from '../comun/preferencias'
import { REND } from '../rendimiento'

const si = (k: string): boolean => REND.activo && interruptores.get(k) !== '0'

export const CASCO = {
  /** Two-sided transparent surfaces are drawn once where that shows the same. */
  transparentes: si('rendt'),
  /** Bones that haven't moved aren't sent again. */
  huesos: si('rendh'),
  /** Others leave out work whose result nobody sees. */
  atajos: si('rendc'),
}

export const CUENTA = { unaPasada: 0, dosPasadas: 0, huesosSubidos: 0, huesosIguales: 0 }

type Interruptor = keyof typeof CASCO
const esInterruptor = (k: string): k is Interruptor => Object.hasOwn(CASCO, k)

/** For the browser's console. */
export const PUBLICOS = {
  __rendCasco(reiniciar?: boolean) {
    const copia = { ...CASCO, ...CUENTA }
    if (reiniciar) CUENTA.unaPasada = CUENTA.dosPasadas = CUENTA.huesosSubidos = CUENTA.huesosIguales = 0
    return copia
  },
  __rendCascoSet: (k: string, v: unknown) => (esInterruptor(k) ? (CASCO[k] = !!v) : undefined),
}

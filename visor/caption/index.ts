// The stored options for hearing: captions and mono.
import { guardar, leerSi } from '../comun/preferencias'

const CLAVE_CAPTION = 'hw_caption'
const CLAVE_MONO = 'hw_mono'

const deSi = (si: boolean) => (si ? '1' : '0')

class Caption {
  private si = leerSi(CLAVE_CAPTION, true)

  /** Captions of scenes, videos and loose voices are drawn; the radio always shows its text. */
  get on(): boolean {
    return this.si
  }

  /** Without a value: the other state. */
  poner(si = !this.si): boolean {
    this.si = si
    guardar(CLAVE_CAPTION, deSi(si))
    return si
  }
}

export const caption = new Caption()

export const monoGuardado = (): boolean => leerSi(CLAVE_MONO, false)

export function guardarMono(si: boolean): void {
  guardar(CLAVE_MONO, deSi(si))
}

// Records as files: how a campaign moves from one device to another.
import { bajar } from '../comun/bajar'
import { diaDe } from '../comun/cifras'
import { type Guardada, resumenDe, validar } from './registro'

const TIPO = 'application/json'

export const exportarTexto = (datos: unknown): string => JSON.stringify(validar(datos), null, 1)
export const importarTexto = (t: string): Guardada => validar(JSON.parse(t))
export const leerArchivo = async (f: Blob): Promise<Guardada> => importarTexto(await f.text())

export function nombreArchivo(d: Guardada): string {
  const { st, siglas, tiempo, fecha } = resumenDe(d)
  return `qvr_${st}_${siglas}_${tiempo.replace(':', 'h')}_${diaDe(fecha ?? new Date())}.json`
}

const deApple = () =>
  /iPhone|iPad|iPod/.test(navigator.userAgent) ||
  (navigator.platform === 'MacIntel' && navigator.maxTouchPoints > 1)

/** Gives the file's name at once; a share sheet may still be open then. */
export function descargar(datos: unknown, nombre?: string): string {
  const texto = exportarTexto(datos)
  const n = nombre ?? nombreArchivo(validar(datos))
  try {
    if (deApple()) {
      const files = [new File([texto], n, { type: TIPO })]
      if (navigator.canShare?.({ files })) {
        navigator.share({ files, title: n }).catch((e: unknown) => {
          if (!(e instanceof DOMException && e.name === 'AbortError'))
            void bajar(n, new Blob([texto], { type: TIPO }))
        })
        return n
      }
    }
  } catch {
    // Then it goes the way of all others.
  }
  void bajar(n, new Blob([texto], { type: TIPO }))
  return n
}

// Records as files: how a campaign moves from one device to another.
import { type Guardada, resumenDe, validar } from './registro'

const TIPO = 'application/json'
/** The browser reads the address only a moment after the click. */
const SOLTAR = 2000 // ms
/** Arguments that one call may take. */
const BLOQUE = 32_768

export const exportarTexto = (datos: unknown): string => JSON.stringify(validar(datos), null, 1)
export const importarTexto = (t: string): Guardada => validar(JSON.parse(t))
export const leerArchivo = async (f: Blob): Promise<Guardada> => importarTexto(await f.text())

export function nombreArchivo(d: Guardada): string {
  const { st, siglas, tiempo, fecha } = resumenDe(d)
  const f = fecha ?? new Date()
  const dia = f.getFullYear() * 10_000 + (f.getMonth() + 1) * 100 + f.getDate()
  return `qvr_${st}_${siglas}_${tiempo.replace(':', 'h')}_${String(dia).padStart(8, '0')}.json`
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
          if (!(e instanceof DOMException && e.name === 'AbortError')) bajar(n, texto)
        })
        return n
      }
    }
  } catch {
    // Then it goes the way of all others.
  }
  bajar(n, texto)
  return n
}

function bajar(nombre: string, texto: string): void {
  // The phone's shell asks the player where the file goes.
  if (window.QVRApp?.guardarArchivo) {
    const bytes = new TextEncoder().encode(texto)
    let s = ''
    for (let i = 0; i < bytes.length; i += BLOQUE) s += String.fromCharCode(...bytes.subarray(i, i + BLOQUE))
    window.QVRApp.guardarArchivo(nombre, TIPO, btoa(s))
    return
  }
  const a = document.createElement('a')
  a.href = URL.createObjectURL(new Blob([texto], { type: TIPO }))
  a.download = nombre
  a.hidden = true
  document.body.append(a)
  a.click()
  setTimeout(() => {
    URL.revokeObjectURL(a.href)
    a.remove()
  }, SOLTAR)
}

// How often a second the headset shows a new picture.
import { guardar, leer } from '../comun/preferencias'
import { mensajeDe, registrar } from '../comun/registro'
import { decir } from '../idioma'
import { renderer } from './renderer'

const CLAVE = 'hw_vrhz'
export const FRECUENCIAS: readonly [number, ...number[]] = [72, 60]
const valida = (hz: number): number => (FRECUENCIAS.includes(hz) ? hz : FRECUENCIAS[0])

/** What is asked of a session. */
export type SesionFrecuencia = Partial<
  Pick<XRSession, 'frameRate' | 'supportedFrameRates' | 'updateTargetFrameRate'>
>

const sesionActual = (): SesionFrecuencia | null => renderer()?.xr.getSession() ?? null

/** The listed rate nearest to `hz`, the first of two that are as near. */
const cercana = (lista: readonly number[], hz: number): number | undefined =>
  lista.reduce<number | undefined>(
    (mejor, f) => (mejor === undefined || Math.abs(f - hz) < Math.abs(mejor - hz) ? f : mejor),
    undefined,
  )

export const frecuenciaCasco = {
  hz: valida(Number(leer(CLAVE, ''))),
  /** Asked of the session last. */
  pedida: undefined as number | undefined,

  /** With the headset's own rate, when it shows another one. */
  nombre(): string {
    const r = Math.round(sesionActual()?.frameRate ?? 0)
    const ahora = r && r !== this.hz ? decir({ en: ` (NOW ${r})`, es: ` (AHORA ${r})` }) : ''
    return `${this.hz} HZ${ahora}`
  },

  poner(hz: number): number {
    this.hz = valida(hz)
    guardar(CLAVE, String(this.hz))
    this.aplicar()
    return this.hz
  },
  rotar(d = 1): number {
    const n = FRECUENCIAS.length
    const i = Math.max(0, FRECUENCIAS.indexOf(this.hz))
    return this.poner(FRECUENCIAS[(i + d + n) % n] ?? FRECUENCIAS[0])
  },

  /** Asks the session for it, or for the nearest rate that it has. */
  aplicar(sesion: SesionFrecuencia | null = sesionActual()): number | undefined {
    this.pedida = undefined
    try {
      if (!sesion?.updateTargetFrameRate) return
      const objetivo = cercana([...(sesion.supportedFrameRates ?? [])], this.hz)
      if (objetivo === undefined) return
      if (sesion.frameRate !== objetivo)
        sesion.updateTargetFrameRate(objetivo).catch((e: unknown) => {
          registrar('casco', `casco: no tomó ${objetivo} Hz (${mensajeDe(e)})`)
        })
      this.pedida = objetivo
    } catch {
      // a headset that can't be asked keeps its own
    }
    return this.pedida
  },
}

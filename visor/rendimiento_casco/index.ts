// A headset's frame is short of processor time, not of pixels: less work for the same picture, and two options that
// give some of the picture away.
import type { WebGLRenderer } from 'three'
import { calidadCasco } from './calidad'
import { frecuenciaCasco } from './frecuencia'
import { engancharEsqueletos } from './huesos'
import { CASCO, PUBLICOS } from './interruptores'
import { decidirAlCompilar, engancharMateriales } from './pasadas'
import { ponerRenderer } from './renderer'

export { calidadCasco } from './calidad'
export { frecuenciaCasco } from './frecuencia'
export { CASCO } from './interruptores'

if (CASCO.transparentes) engancharMateriales()
if (CASCO.huesos) engancharEsqueletos()
if (typeof window !== 'undefined')
  Object.assign(window, {
    ...PUBLICOS,
    __calidadCasco: calidadCasco,
    __frecuenciaCasco: frecuenciaCasco,
  })

const instalados = new WeakSet<WebGLRenderer>()

/** Once for each renderer, after it was told the headset's full resolution. */
export function instalarCasco(R: WebGLRenderer): void {
  if (instalados.has(R)) return
  instalados.add(R)
  ponerRenderer(R)
  calidadCasco.aplicarEscala()
  // Within the event the session still counts as open.
  R.xr.addEventListener('sessionend', () => setTimeout(() => calidadCasco.aplicarEscala()))
  R.xr.addEventListener('sessionstart', () => void frecuenciaCasco.aplicar())
  if (CASCO.transparentes) decidirAlCompilar(R)
}

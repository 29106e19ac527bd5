// Records scenes and videos while the player wants it. The option is never stored: such files are large.

import { bajar } from '../../comun/bajar'
import { selloDeAhora } from '../../comun/cifras'
import { Grabador } from '../../grabador'
import { conSiNo, decir } from '../../idioma'
import { sonido } from '../../sonido'
import { aviso } from '../avisos'
import { enVR, R, TACTIL } from '../escena_base'
import { E } from '../estado'
import { OPCIONES, rotularMenu } from '../menu_lateral'
import { PASOS } from '../orden'
import { movie } from './paddemo'

const grabador = new Grabador({
  lienzo: R.domElement,
  sonido,
  movie,
  demo: {
    get _audio() {
      return E.demo?._audio ?? null
    },
    get _ui() {
      return E.demo?._ui ?? null
    },
  },
})
/** Phones have neither the room nor the power. */
export const puedeGrabar = (): boolean => !TACTIL && grabador.soportado

const GRABAR = { en: 'Record scenes', es: 'Grabar cinemáticas' }
const SE_GRABAN = {
  en: 'Scenes are recorded as video (each is downloaded when it ends)',
  es: 'Las cinemáticas se graban en video (se bajan al terminar cada una)',
}

let grabarCine = false
export const grabaCine = (): boolean => grabarCine

/** Without a value: the other state. Answers the new one. */
export function ponerGrabarCine(si = !grabarCine): boolean {
  grabarCine = si && grabador.soportado
  rotularMenu()
  aviso(grabarCine ? decir(SE_GRABAN) : conSiNo(GRABAR, false))
  return grabarCine
}

/** True when a recording started. */
export const empezarGrabacion = (): boolean => grabarCine && !enVR() && grabador.empezar()

/** Ends the recording and hands the file over. */
export async function guardarGrabacion(nombre: string): Promise<void> {
  const archivo = await grabador.terminar()
  if (!archivo) return
  const n = `qvr_cinematica_${nombre}_${selloDeAhora()}.${grabador.extension}`
  await bajar(n, archivo)
  aviso(
    `${decir({ en: 'Video saved', es: 'Video guardado' })}: ${n} (${(archivo.size / 1e6).toFixed(1)} MB)`,
    5000,
  )
}

export function conectarGrabador(): void {
  PASOS.grabador = () => grabador.cuadro()
  if (puedeGrabar())
    OPCIONES.push({
      id: 'opt-grabar',
      rotulo: () => conSiNo(GRABAR, grabarCine),
      alPulsar: () => void ponerGrabarCine(),
    })
}

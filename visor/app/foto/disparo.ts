// Photo mode's shots: a large picture of where the camera is, as a file.

import { Vector3 } from 'three'
import { zonaEn } from '../../agua'
import { descargar, sacarFoto, type TipoFoto } from '../../camara_libre'
import { selloDeAhora } from '../../comun/cifras'
import { mensajeDe, registrarError } from '../../comun/registro'
import { decir } from '../../idioma'
import { vistaAgua, zonaAguaDeDemo, zonasAgua } from '../enlaces/agua'
import { R, scene, TACTIL } from '../escena_base'
import { E } from '../estado'
import { enCine, libre } from './modo'
import { anunciar, ayuda, fotoOp } from './opciones'

const ANCHO_8K = { '360': 8192, plana: 7680 } as const
/** Phones can't hold a larger cube. */
const CARA_MAX = 2048
/** How long the last line stays. */
const ESPERA = 4000 // ms

const HACIENDO = {
  '360': [
    { en: 'Taking the 360 photo (4096×2048)…', es: 'Sacando la foto 360 (4096×2048)…' },
    { en: 'Taking the 360 photo in 8K (8192×4096)…', es: 'Sacando la foto 360 en 8K (8192×4096)…' },
  ],
  plana: [
    { en: 'Taking the photo (3840×2160)…', es: 'Sacando la foto (3840×2160)…' },
    { en: 'Taking the 8K photo (7680×4320)…', es: 'Sacando la foto 8K (7680×4320)…' },
  ],
} as const

let enCurso = false
/** Puts the help back; a newer shot's last line has its whole time. */
let vuelve = 0

function nombreDe(tipo: TipoFoto, k8: boolean, cine: boolean): string {
  const que = cine ? 'cinematica' : E.nivel?.id || 'qvr'
  return `qvr_${tipo === '360' ? '360_' : ''}${k8 ? '8k_' : ''}${que}_${selloDeAhora()}.jpg`
}

const cuadro = () => new Promise(si => requestAnimationFrame(si))

const p = new Vector3()

function retratar(tipo: TipoFoto, k8: boolean, cine: boolean): Promise<Blob> {
  const { demo } = E
  const { camara } = libre
  const escena = cine ? demo?.escena : scene
  if (!escena) throw new Error('no hay escena')
  camara.getWorldPosition(p)
  return sacarFoto(R, {
    ...{ escena, camara, tipo, vistaAgua },
    ancho: k8 ? ANCHO_8K[tipo] : 0,
    agua: cine && demo ? zonaAguaDeDemo(demo, p) : zonaEn(p, zonasAgua()),
    filtro: R.domElement.style.filter,
    suave: fotoOp.suave,
    caraMax: TACTIL ? CARA_MAX : 0,
    // Scenes open walls that stand before their camera.
    ...(cine && demo && { dibujar: c => demo._dibujarEscena(R, c) }),
  })
}

export async function fotoModoCamara(tipo: TipoFoto, grande = false): Promise<void> {
  if (!libre.activa || enCurso) return
  enCurso = true
  const k8 = grande && !TACTIL
  const cine = enCine()
  try {
    anunciar(decir(HACIENDO[tipo][k8 ? 1 : 0]))
    // The line is to be read before the page stands still.
    await cuadro()
    await cuadro()
    const foto = await retratar(tipo, k8, cine)
    const nombre = nombreDe(tipo, k8, cine)
    await descargar(foto, nombre)
    anunciar(`${decir({ en: 'Saved', es: 'Guardada' })}: ${nombre} (${(foto.size / 1e6).toFixed(1)} MB)`)
  } catch (e) {
    anunciar(`${decir({ en: 'The photo failed', es: 'No se pudo sacar la foto' })}: ${mensajeDe(e)}`)
    registrarError('foto', `foto modo cámara: ${e instanceof Error ? (e.stack ?? e.message) : mensajeDe(e)}`)
  } finally {
    enCurso = false
  }
  clearTimeout(vuelve)
  vuelve = window.setTimeout(() => {
    if (libre.activa && !enCurso) ayuda()
  }, ESPERA)
}

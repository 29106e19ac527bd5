// The player's real head and hands on top of the character that the game knows.

import { Vector3 } from 'three'
import { decir } from '../../idioma'
import { aviso } from '../avisos'
import { cam, enVR, rig, soporteVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ARRIBA } from '../jugador/control'
import { sePostura } from '../jugador/posturas'
import { vrModo } from '../jugador/vistas'
import { golpe } from '../nivel/rayos'
import { PASOS, ponerComponente } from '../orden'
import type { Casco } from '../piezas'
import { vr } from './ajustes'
import { seguirCabezaVR } from './cabeza'
import { medirManos } from './mando_dibujo'
import { mandoDe, manoArma, manoMov } from './mandos'
import { terminarCamaraVR, vrCamara } from './modo_camara'
import { bajaVR, terceraVR } from './soporte'
import { asentarTerceraVR, seguirTerceraVR } from './tercera'

const antes = new Vector3()
const ahora = new Vector3()
const frente = new Vector3()
const desde = new Vector3()

function girarA(yaw: number): void {
  E.yaw = yaw
  rig.rotation.set(0, yaw, 0)
}

/** Turns the body, positive to the left: through his own eyes about the real head, which stays where it is. */
export function girarRig(a: number): void {
  const modo = vrModo()
  if (modo === 'pantalla') return
  if (modo === 'tercera') {
    girarA(E.yaw + a)
    terceraVR.saltar = true
    return
  }
  cam.getWorldPosition(antes)
  girarA(E.yaw + a)
  cam.getWorldPosition(ahora)
  rig.position.x += antes.x - ahora.x
  rig.position.z += antes.z - ahora.z
}

/** Room needed above 0.5 m over the feet, by posture; m. */
const LUGAR = { agachado: 0.6, reptando: 1.2 }

/** Stands the character up at once; false where there is no room. */
export function pararseVR(): boolean {
  desde.copy(rig.position).y += 0.5
  const alto = E.reptando ? LUGAR.reptando : LUGAR.agachado
  if (golpe(desde, ARRIBA, alto, E.colParedes) || golpe(desde, ARRIBA, alto, E.colisiones)) return false
  E.agachado = false
  E.reptando = false
  sePostura()
  aviso(decir({ en: 'Standing', es: 'De pie' }))
  return true
}

/** The move stick turns in place of stepping aside: only where one looks through the character's eyes. */
export const tanqueVR = (): boolean =>
  vr.tanque && vrModo() === 'primera' && !E.vuelo && !vrCamara && enJuegoReal()

const casco: Casco = {
  get modoCamara() {
    return vrCamara !== null
  },
  ocupaMandos: () => E.paneles?.ocupaMandos ?? false,
  girarRig,
  tanque: tanqueVR,
  manoMov,
  manoArma,
  mirada: new Vector3(0, 0, -1),
  frenteMando: () => mandoDe(manoMov())?.getWorldDirection(frente).negate() ?? null,
  pararse: pararseVR,
  saltar: () => {
    terceraVR.saltar = true
  },
  asentar: asentarTerceraVR,
  compensarOjos(dy) {
    bajaVR.y -= dy
    soporteVR.position.y -= dy
  },
}

export function conectarRig(): void {
  E.casco = casco
  PASOS.siempre.casco = () => {
    if (!enVR()) return
    cam.getWorldDirection(casco.mirada)
    medirManos()
  }
  PASOS.siempre.terceraVR = (_, dtReal) => seguirTerceraVR(dtReal)
  PASOS.cabezaVR = seguirCabezaVR
  ponerComponente('casco', { soltar: terminarCamaraVR })
}

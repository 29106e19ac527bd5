// The player's real head and hands on top of the character that the game knows.

import { Vector3 } from 'three'
import { quest } from '../../controles'
import { decir } from '../../idioma'
import { aviso } from '../avisos'
import { cam, enVR, R, rig } from '../escena_base'
import { E } from '../estado'
import { ARRIBA } from '../jugador/control'
import { sePostura } from '../jugador/posturas'
import { vrModo } from '../jugador/vistas'
import { golpe } from '../nivel/rayos'
import { PASOS } from '../orden'
import type { Casco } from '../piezas'
import { vr } from './ajustes'

const antes = new Vector3()
const ahora = new Vector3()
const frente = new Vector3()
const desde = new Vector3()

const manoMov = () => (quest.zurdo ? 'right' : 'left')
const manoArma = () => (quest.zurdo ? 'left' : 'right')

/** Turns the body about the player's real head, which stays where it is. */
function girarRig(a: number): void {
  const modo = vrModo()
  if (modo === 'pantalla') return
  cam.getWorldPosition(antes)
  E.yaw += a
  rig.rotation.set(0, E.yaw, 0)
  if (modo === 'tercera') return
  rig.updateMatrixWorld(true)
  cam.getWorldPosition(ahora)
  rig.position.x += antes.x - ahora.x
  rig.position.z += antes.z - ahora.z
}

/** Controllers remember their hand from the moment they connect. */
const mandos = [R.xr.getController(0), R.xr.getController(1)]
for (const m of mandos)
  m.addEventListener('connected', e => {
    m.userData.lado = e.data.handedness
  })

/** Room needed above 0.5 m over the feet, by posture; m. */
const LUGAR = { agachado: 0.6, reptando: 1.2 }

function pararse(): boolean {
  desde.copy(rig.position).y += 0.5
  const alto = E.reptando ? LUGAR.reptando : LUGAR.agachado
  if (golpe(desde, ARRIBA, alto, E.colParedes) || golpe(desde, ARRIBA, alto, E.colisiones)) return false
  E.agachado = false
  E.reptando = false
  sePostura()
  aviso(decir({ en: 'Standing', es: 'De pie' }))
  return true
}

const casco: Casco = {
  modoCamara: false,
  ocupaMandos: () => E.paneles?.ocupaMandos ?? false,
  girarRig,
  tanque: () => vr.tanque,
  manoMov,
  manoArma,
  mirada: new Vector3(0, 0, -1),
  frenteMando: () =>
    mandos
      .find(m => m.userData.lado === manoMov())
      ?.getWorldDirection(frente)
      .negate() ?? null,
  pararse,
  saltar: () => {},
}

export function conectarRig(): void {
  E.casco = casco
  PASOS.siempre.casco = () => {
    if (enVR()) cam.getWorldDirection(casco.mirada)
  }
}

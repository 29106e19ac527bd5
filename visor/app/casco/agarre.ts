// Long weapons are held with both hands; and the arms that lead to them.
import { Group, Quaternion, Vector3 } from 'three'
import { BrazosVR, DosManos } from '../../brazos_vr'
import { WP } from '../../comun/equipo'
import { vibrar } from '../../controles'
import { monturaVR } from '../arma/vista'
import { cam, enVR, scene } from '../escena_base'
import { E } from '../estado'
import { vrModo } from '../jugador/vistas'
import { enEscena, puede } from '../modos'
import { vr } from './ajustes'
import { rumboHombros } from './cuerpo'
import { mandoDe, manoArma, manoMov } from './mandos'
import { armaEnMontura, enderezarArma, manos } from './manos'

const PARA_DOS: ReadonlySet<number> = new Set([WP.BRANNOC, WP.OSTRID, WP.HARPOOL])

export const agarre = new DosManos()
agarre.alCambiar = si => {
  if (si) vibrar('leve')
  // It points along the hand that still holds it.
  else enderezarArma()
}

/** In the world, not on the rig: the elbow is where shoulder and hand put it. */
export const lugarBrazos = new Group()
lugarBrazos.name = 'brazos_vr'
scene.add(lugarBrazos)
const brazos = new BrazosVR(lugarBrazos)

/** At the start of every frame: in one that ends before they are placed, they would float where they were. */
export function apartarBrazos(): void {
  lugarBrazos.visible = false
}

const sostiene = (): boolean =>
  enVR() &&
  armaEnMontura() &&
  monturaVR.alineada &&
  E.armaVista?.grupo.visible === true &&
  PARA_DOS.has(E.inventario?.arma ?? WP.NINGUNA) &&
  puede('cuerpo')

const q = new Quaternion()
const ojos = new Vector3()
const agarra: Parameters<DosManos['actualizar']>[0] = { principal: null, apoyo: null, puede: false }
const estira: Parameters<BrazosVR['actualizar']>[0] = {
  brazos: null,
  ojos,
  yaw: 0,
  manos: null,
  visible: false,
}

/** Once in every frame, after the weapon was turned along its hand's ray. */
export function actualizarDosManosVR(dt: number): void {
  agarra.principal = mandoDe(manoArma())
  agarra.apoyo = mandoDe(manoMov())
  agarra.puede = sostiene()
  agarra.dt = dt
  if (agarre.actualizar(agarra))
    monturaVR.parent?.getWorldQuaternion(monturaVR.quaternion).invert().multiply(q.copy(agarre.q))

  lugarBrazos.visible = true
  estira.brazos = manos.mallas?.brazos ?? null
  cam.getWorldPosition(ojos)
  estira.yaw = rumboHombros()
  estira.manos = manos.mallas
  estira.visible =
    vr.manos && vrModo() === 'primera' && !E.casco?.modoCamara && !E.camLibre?.activa && !enEscena()
  brazos.actualizar(estira)
}

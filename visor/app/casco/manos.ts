// The player's own hands in the headset, in place of the controllers; and the weapon that one of them holds.
import type { Object3D } from 'three'
import { BASE, ManosOrvek } from '../../manos_orvek'
import { equipada, monturaVR } from '../arma/vista'
import { modeloOrvek } from '../enlaces/cuerpo'
import { enVR } from '../escena_base'
import { E } from '../estado'
import { cargar, LlegaTarde } from '../nivel/modelos'
import { vr } from './ajustes'
import { mandos, manoArma } from './mandos'

/** Whoever changes the stage meanwhile still gets his hands. */
async function cuerpo(): Promise<Object3D> {
  for (;;) {
    try {
      return await cargar(modeloOrvek())
    } catch (e) {
      if (!(e instanceof LlegaTarde)) throw e
    }
  }
}

const propias = new ManosOrvek(cuerpo)
/** Those of the body that he has now. */
export let manos = propias

/** Another body's hands in place of Orvek's; null brings these back. */
export function ponerManos(otras: ManosOrvek | null): void {
  const { mallas } = manos
  if (mallas) for (const m of [mallas.left, mallas.right]) m.removeFromParent()
  manos = otras ?? propias
}

/** The weapon before the player's eyes is in the hand that the headset sees. */
export const armaEnMontura = (): boolean =>
  E.armaVista !== null && E.armaVista.grupo.parent === monturaVR && monturaVR.parent !== null

/** After the weapon has moved. */
export function actualizarManosVR(): void {
  const si = enVR() && vr.manos
  const { mallas } = manos
  if (!mallas) {
    if (si) void manos.preparar()
    return
  }
  if (!enVR()) {
    mallas.left.visible = mallas.right.visible = false
    return
  }
  const arma = armaEnMontura()
  for (const { puño } of mandos) {
    const { lado } = puño.userData
    if (lado !== 'left' && lado !== 'right') continue
    const mano = lado === 'left' ? mallas.left : mallas.right
    const empuña = arma && lado === manoArma()
    const padre = empuña ? monturaVR : puño
    if (mano.parent !== padre) padre.add(mano)
    if (empuña && E.armaVista) {
      // Kicks and reloads move the fist, too, or the weapon would slip out of it.
      const { position, quaternion } = E.armaVista.grupo
      mano.position.copy(position)
      mano.quaternion.multiplyQuaternions(quaternion, BASE)
    } else {
      mano.position.set(0, 0, 0)
      mano.quaternion.copy(BASE)
    }
    mano.visible = si && puño.visible
  }
}

/** A hand that is seen, or a weapon, takes the place of the controller's own model. */
export function mostrarMandos(): void {
  // Until there are hands, and where there are none, he sees what he holds.
  const conManos = vr.manos && manos.mallas !== null
  const llena = equipada() || E.otroCuerpo?.activo === true
  const armada = armaEnMontura() && E.armaVista?.grupo.visible === true && llena
  for (const { puño } of mandos) {
    const { modelo } = puño.userData
    if (modelo) modelo.visible = !conManos && !(armada && monturaVR.parent === puño)
  }
}

/**
 * From the grip, which lies along the handle, to the ray, along which shots leave. Of a hand that the headset has lost
 * neither is known: `alinearArmaVR` does it as soon as it is back.
 */
export function enderezarArma(): void {
  const de = mandos.find(p => p.puño === monturaVR.parent)
  monturaVR.alineada = false
  if (!de?.rayo.visible || !de.puño.visible) return
  monturaVR.quaternion.copy(de.puño.quaternion).invert().multiply(de.rayo.quaternion)
  monturaVR.alineada = true
}

/** Once for each time that the weapon was put into the hand: as soon as the headset knows both places. */
export function alinearArmaVR(): void {
  if (!monturaVR.alineada && armaEnMontura()) enderezarArma()
}

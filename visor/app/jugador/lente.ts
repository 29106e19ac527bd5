// Whoever stands right before the lens would be all that the player sees, from inside: he isn't drawn meanwhile.
import { type Object3D, Vector3 } from 'three'
import { cam, enVR, mundo } from '../escena_base'
import { E } from '../estado'
import { PASOS } from '../orden'
import { terceraPersona } from './vistas'

/** How near, m: a camera behind the player flies through people; his own eyes only meet them. */
const CERCA = { tercera: 0.95, propia: 0.45 } as const
/** A person reaches from his feet to so far above them, m. */
const ALTO = 2

const ojo = new Vector3()
const apartados: Object3D[] = []

const esPersona = (o: Object3D): boolean => Boolean(o.userData.guardia || o.userData.muñeco)

/** Last before the picture. */
function apartar(): void {
  mostrar()
  if (enVR()) return
  cam.getWorldPosition(ojo)
  const cerca = terceraPersona() ? CERCA.tercera : CERCA.propia
  for (const o of mundo.children) {
    if (!o.visible || !esPersona(o)) continue
    const p = o.position
    if (Math.hypot(ojo.x - p.x, ojo.z - p.z) > cerca || ojo.y < p.y - 0.2 || ojo.y > p.y + ALTO) continue
    // Whom he holds stands in his arms.
    if (o === E.juego?.agarrado?.o && !terceraPersona()) continue
    o.visible = false
    apartados.push(o)
  }
}

/** Right after the picture: the rules read who is to be seen. */
function mostrar(): void {
  for (const o of apartados) o.visible = true
  apartados.length = 0
}

export function conectarLente(): void {
  PASOS.pantalla.lente = apartar
  PASOS.despues.lente = mostrar
}

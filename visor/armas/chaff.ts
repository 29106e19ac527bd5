// The chaff grenade: a cloud of foil that blinds whatever works by radio.
import { BufferAttribute, BufferGeometry, Points, PointsMaterial, type Vector3 } from 'three'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import type { Armas } from './armas'
import { SE_ARMA } from './constantes'
import { propio } from './modelos'

/**
 * Steps the cloud lasts. With a hiss at every 24th step it hisses 12 times, the last at step 288.
 */
const DURA = 300
/** Steps from one hiss to the next. */
const SISEO = 24
const HOJAS = 64

const papel = new PointsMaterial({
  color: 0xd8d8e8,
  size: 3,
  sizeAttenuation: false,
  // Drawn after what it doesn't hide.
  transparent: true,
  depthWrite: false,
})

/**
 * Made once and kept in `armas.nube`; later grenades use the same points again.
 */
function nuevaNube(): Points {
  const forma = new BufferGeometry().setAttribute(
    'position',
    new BufferAttribute(new Float32Array(HOJAS * 3), 3),
  )
  const nube = propio(new Points(forma, papel))
  // three.js would cull by a bounding sphere worked out once, which goes stale as the foils move.
  nube.frustumCulled = false
  nube.raycast = () => {}
  return nube
}

/**
 * Thrown while another cloud still hangs, it starts the count anew and calls the same foils back
 * to `p`.
 */
export function tirarChaff(armas: Armas, p: Vector3): void {
  armas.se(SE_ARMA.CHAFF_EXPL, p)
  armas.ruido(RUIDO.LLAMA, DURA_EXPLOSION, p)
  armas.chaff = DURA
  armas.chaffSon = 0
  armas.inv.chaff = true
  const nube = (armas.nube ??= nuevaNube())
  if (armas.nubeVel.length === 0) armas.nubeVel = new Float32Array(HOJAS * 3)
  const { position: pos } = nube.geometry.attributes
  for (let i = 0; i < HOJAS; i++) {
    const a = Math.random() * 2 * Math.PI
    // With the drag of 0.9 a step, a foil drifts sideways ten times this at most.
    const v = ((100 + 1024 * Math.random()) * MM) / 8
    pos.setXYZ(i, p.x, p.y, p.z)
    armas.nubeVel.set([Math.sin(a) * v, 0.02 + 0.03 * Math.random(), Math.cos(a) * v], i * 3)
  }
  pos.needsUpdate = true
  armas.escena.add(nube)
}

export function cuadroChaff(armas: Armas): void {
  const { nube, nubeVel: vel } = armas
  if (armas.chaff <= 0) return
  if (--armas.chaff === 0) {
    armas.inv.chaff = false
    nube?.removeFromParent()
    return
  }
  if (++armas.chaffSon >= SISEO) {
    armas.chaffSon = 0
    armas.se(SE_ARMA.CHAFF)
  }
  if (!nube) return
  const { position: pos } = nube.geometry.attributes
  for (let i = 0; i < HOJAS; i++) {
    const k = i * 3
    pos.setXYZ(i, pos.getX(i) + vel[k], pos.getY(i) + vel[k + 1], pos.getZ(i) + vel[k + 2])
    vel[k] *= 0.9
    // A foil that starts at 0.05 climbs for 25 steps and from the 30th on sinks at a steady 0.01.
    vel[k + 1] = Math.max(-0.01, vel[k + 1] - 0.002)
    vel[k + 2] *= 0.9
  }
  pos.needsUpdate = true
}

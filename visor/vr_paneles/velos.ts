// What lies over the whole view: a black sphere round the head and a coloured one. They darken the world, never a
// panel.
import { BackSide, Color, Mesh, MeshBasicMaterial, SphereGeometry } from 'three'
import { nombrarFallo } from './fallos'
import { ORDEN, SIN_FONDO } from './lienzos'
import type { Velo } from './tipos'
import type { VRPaneles } from './vr_paneles'

/** Fainter ones aren't seen. */
const MINIMO = 0.002

const bola = new SphereGeometry(0.3, 16, 12)

export type Esfera = Mesh<SphereGeometry, MeshBasicMaterial>

export function esferaNueva(): Esfera {
  const e = new Mesh(bola, new MeshBasicMaterial({ color: 0, side: BackSide, ...SIN_FONDO }))
  e.renderOrder = ORDEN.velo
  e.frustumCulled = false
  e.visible = false
  return e
}

const color = new Color()

function poner(e: Esfera, alfa: number): void {
  e.visible = alfa > 0
  e.material.opacity = Math.min(1, alfa)
}

export function centrarVelos({ esferas, cab }: VRPaneles): void {
  esferas.negro.position.copy(cab.pos)
  esferas.tinte.position.copy(cab.pos)
}

export function ponerVelos(vr: VRPaneles): void {
  const { negro, tinte } = vr.esferas
  // The big screen is the world then.
  negro.renderOrder = tinte.renderOrder = vr.pantallaActiva ? ORDEN.veloPantalla : ORDEN.velo
  let oscuro = 0
  let fuerte = 0
  for (const fuente of vr.velos) {
    let v: Velo | null | undefined
    try {
      v = fuente()
    } catch (e) {
      nombrarFallo('veil', e)
      continue
    }
    if (!v || !(v.alfa > MINIMO)) continue
    if (!v.color || color.set(v.color).getHex() === 0) oscuro = Math.max(oscuro, v.alfa)
    else if (v.alfa > fuerte) {
      fuerte = v.alfa
      tinte.material.color.copy(color)
    }
  }
  poner(negro, oscuro)
  poner(tinte, fuerte)
  centrarVelos(vr)
}

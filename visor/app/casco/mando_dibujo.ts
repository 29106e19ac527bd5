// What the player sees of his own two hands: a controller made by program, or the joints of a bare hand, and the short
// ray that tells where it points. Nothing of it takes part in the stage.
import {
  BoxGeometry,
  BufferAttribute,
  BufferGeometry,
  Color,
  CylinderGeometry,
  Group,
  IcosahedronGeometry,
  Line,
  LineBasicMaterial,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  TorusGeometry,
  Vector3,
  type XRHandSpace,
  type XRJointSpace,
} from 'three'
import { mergeGeometries } from 'three/addons/utils/BufferGeometryUtils.js'
import { R, soporteVR } from '../escena_base'
import { mandos } from './mandos'

/** m */
const RAYO = { desde: 0.03, largo: 0.22 } as const
const COLOR = { cuerpo: 0x39434d, luz: 0x9fb4c4, boton: 0xf2a541, guante: 0x6b5a48 } as const
/** The light that the shapes are painted with: stages light their own things only. */
const LUZ = new Vector3(0.3, 0.9, 0.35).normalize()

/** Takes no shadow, stops no ray, belongs to nobody's stage. */
function apartar<T extends Object3D>(o: T): T {
  o.userData.sinColision = o.userData.propio = true
  o.raycast = () => {}
  return o
}

const tinta = new Color()

/** Paints a shape, brighter where it looks up. */
function pintar(g: BufferGeometry, color: number): BufferGeometry {
  const n = g.getAttribute('normal')
  const c = new Float32Array(n.count * 3)
  for (let i = 0; i < n.count; i++) {
    const k = 0.62 + 0.38 * (n.getX(i) * LUZ.x + n.getY(i) * LUZ.y + n.getZ(i) * LUZ.z)
    tinta
      .set(color)
      .multiplyScalar(k)
      .toArray(c, i * 3)
  }
  g.setAttribute('color', new BufferAttribute(c, 3))
  return g
}

/** Its handle runs along −z, as the grip's space does; its face looks up. */
function formaMando(): BufferGeometry {
  return mergeGeometries([
    pintar(
      new CylinderGeometry(0.016, 0.019, 0.1, 12).rotateX(-Math.PI / 2).translate(0, 0, 0.02),
      COLOR.cuerpo,
    ),
    pintar(new CylinderGeometry(0.028, 0.024, 0.022, 16).translate(0, 0.006, -0.045), COLOR.cuerpo),
    pintar(
      new TorusGeometry(0.026, 0.0025, 6, 20).rotateX(Math.PI / 2).translate(0, 0.017, -0.045),
      COLOR.luz,
    ),
    pintar(new CylinderGeometry(0.006, 0.007, 0.012, 10).translate(0, 0.023, -0.052), COLOR.luz),
    pintar(new CylinderGeometry(0.004, 0.004, 0.005, 8).translate(0.009, 0.018, -0.034), COLOR.boton),
    pintar(new CylinderGeometry(0.004, 0.004, 0.005, 8).translate(-0.006, 0.018, -0.03), COLOR.boton),
    pintar(new BoxGeometry(0.014, 0.02, 0.012).rotateX(0.4).translate(0, -0.014, -0.052), COLOR.luz),
  ])
}

const material = new MeshBasicMaterial({ vertexColors: true })
const hilo = new BufferGeometry().setFromPoints([
  new Vector3(0, 0, -RAYO.desde),
  new Vector3(0, 0, -RAYO.largo),
])
const deHilo = new LineBasicMaterial({ color: COLOR.luz, transparent: true, opacity: 0.5, depthWrite: false })

/** A bare hand, and its joints in the order of the fingers. */
interface Desnuda {
  mano: XRHandSpace
  nudos: XRJointSpace[]
}
/** A joint that tells no size, m. */
const NUDO = 0.008

/** Made for the first hand that comes: most players have none here. */
let formas: { bola: BufferGeometry; hueso: BufferGeometry } | null = null
const formasMano = () => {
  formas ??= {
    bola: pintar(new IcosahedronGeometry(1, 2), COLOR.guante),
    hueso: pintar(
      new CylinderGeometry(0.8, 0.95, 1, 8, 1, true).rotateX(-Math.PI / 2).translate(0, 0, -0.5),
      COLOR.guante,
    ),
  }
  return formas
}

/** A ball for each joint that the headset tells of, and a bone along its −z: none from the wrist and from the tips. */
function vestirMano({ mano, nudos }: Desnuda): void {
  mano.addEventListener('connected', () => {
    const { bola, hueso } = formasMano()
    for (const [nombre, nudo] of Object.entries(mano.joints)) {
      if (!nudo || nudo.children.length) continue
      nudos.push(nudo)
      nudo.add(apartar(new Mesh(bola, material)))
      if (!/wrist|tip/.test(nombre)) nudo.add(apartar(new Mesh(hueso, material)))
    }
  })
}

/** How large they are is known only while they are seen. */
function medirMano({ mano, nudos }: Desnuda): void {
  if (!mano.visible) return
  let hueso: Object3D | undefined
  for (const nudo of nudos) {
    const r = nudo.jointRadius ?? NUDO
    if (hueso?.parent) hueso.scale.z = hueso.parent.position.distanceTo(nudo.position)
    nudo.children[0]?.scale.setScalar(r)
    hueso = nudo.children[1]
    hueso?.scale.set(r, r, 1)
  }
}

const manos: readonly Desnuda[] = [0, 1].map(i => ({ mano: R.xr.getHand(i), nudos: [] }))

/** Once. The shape of a controller is found as its grip's `userData.modelo`, its ray as `userData.rayito`. */
export function dibujarMandos(): void {
  const forma = formaMando()
  for (const { rayo, puño } of mandos) {
    const rayito = apartar(new Line(hilo, deHilo))
    rayo.userData.rayito = rayito
    rayo.add(rayito)
    const modelo = apartar(new Group())
    modelo.add(apartar(new Mesh(forma, material)))
    puño.userData.modelo = modelo
    puño.add(modelo)
    soporteVR.add(rayo, puño)
  }
  for (const m of manos) {
    vestirMano(m)
    soporteVR.add(m.mano)
  }
}

/** In every frame of the headset. */
export function medirManos(): void {
  for (const m of manos) medirMano(m)
}

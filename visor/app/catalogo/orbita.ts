// The catalogue's camera: it goes round the turntable, near or far, as mouse and fingers want. For the screen alone; the
// headset looks with the player's own eyes.
import { PerspectiveCamera, Vector3 } from 'three'
import { OrbitControls } from 'three/addons/controls/OrbitControls.js'
import { DIBUJAN } from '../dibujo'
import { enVR, R, scene } from '../escena_base'
import { E } from '../estado'
import type { Medidas } from './plato'

const FOV = 34
/** From where a thing is first seen, radians: a little from the side, and from above. */
const DESDE = { lado: 0.6, alto: 0.2 } as const
/** Room round a thing in the picture. */
const AIRE = 1.45
/** Parts of the first distance. */
const CERCA = 0.25
const LEJOS = 2
/** The table begins to turn again this long after the last touch, s. */
const DESCANSO = 6

const camara = new PerspectiveCamera(FOV, 1, 0.02, 60)
const control = new OrbitControls(camara)
control.enableDamping = true
control.dampingFactor = 0.12
control.rotateSpeed = 0.8
// Never from below the floor.
control.maxPolarAngle = Math.PI / 2 - 0.03

let toca = false
let quieto = DESCANSO
control.addEventListener('start', () => {
  toca = true
})
control.addEventListener('end', () => {
  toca = false
  quieto = 0
})

const dir = new Vector3()

/** The picture's middle lies this much higher: the thing stands above its card. */
const CARTEL = { px: 58, parte: 0.08 } as const

function ajustar(): void {
  const w = innerWidth
  const h = Math.max(1, innerHeight)
  if (camara.view?.fullWidth === w && camara.view.fullHeight === h) return
  camara.setViewOffset(w, h, 0, Math.min(CARTEL.px, h * CARTEL.parte), w, h)
}

/** Looks at a thing so that all of it is in the picture. */
export function encuadrar({ base, alto, radio }: Medidas): void {
  ajustar()
  const bola = Math.hypot(radio, alto / 2)
  const abre = Math.tan((FOV / 2) * (Math.PI / 180))
  const lejos = (AIRE * bola) / Math.min(abre, abre * camara.aspect)
  control.target.set(0, base + alto / 2, 0)
  control.cursor.copy(control.target)
  control.maxTargetRadius = bola
  control.minDistance = lejos * CERCA
  control.maxDistance = lejos * LEJOS
  dir.set(
    Math.sin(DESDE.lado) * Math.cos(DESDE.alto),
    Math.sin(DESDE.alto),
    Math.cos(DESDE.lado) * Math.cos(DESDE.alto),
  )
  camara.position.copy(control.target).addScaledVector(dir, lejos)
  control.update()
  quieto = DESCANSO
}

let escucha = false

/** Listens to mouse and fingers, or leaves them to others. */
export function orbitar(si: boolean): void {
  if (si === escucha) return
  escucha = si
  if (si) control.connect(R.domElement)
  else control.disconnect()
}

/** Once a frame. Answers whether the table may turn by itself. */
export function cuadroOrbita(dt: number): boolean {
  ajustar()
  control.update(dt)
  quieto += dt
  return !toca && quieto >= DESCANSO
}

DIBUJAN.catalogo = () => {
  if (E.modo !== 'catalogo' || enVR()) return false
  R.render(scene, camara)
  return true
}

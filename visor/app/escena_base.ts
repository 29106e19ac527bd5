// The renderer, the scene and the player's rig, made once for the page.
import {
  Color,
  DirectionalLight,
  Group,
  HemisphereLight,
  PerspectiveCamera,
  Scene,
  WebGLRenderer,
} from 'three'
import { leerColumnasAparte, ubicarLoVisible } from '../comun/matrices'
import { igualarAtributos } from './atributos'
import { preguntarMenos } from './programas'

export { TACTIL } from '../controles'

/** Standing eye height and vertical field of view. */
export const ALTURA_OJOS = 1.6
export const FOV_NORMAL = 70

export const R = new WebGLRenderer({ antialias: true, powerPreference: 'high-performance' })
R.xr.enabled = true
preguntarMenos(R)
igualarAtributos(R)
R.domElement.id = 'lienzo'
R.domElement.tabIndex = 0

leerColumnasAparte()

export const scene = new Scene()
scene.background = new Color(0)
ubicarLoVisible(scene)

/** All that belongs to the running stage. */
export const mundo = new Group()
mundo.name = 'mundo'
scene.add(mundo)

/** Lights for lit materials while the stage brings none of its own. */
export const luzAmbiente = new HemisphereLight(0xffffff, 0xffffff, 1.6)
export const luzDireccion = new DirectionalLight(0xffffff, 1.4)
luzDireccion.position.set(2, 6, 3)
scene.add(luzAmbiente, luzDireccion)

/** The player: feet and heading. It carries the headset's mount, which carries the camera. */
export const rig = new Group()
export const soporteVR = new Group()
export const cam = new PerspectiveCamera(FOV_NORMAL, 1, 0.03, 3000)
cam.position.set(0, ALTURA_OJOS, 0)
rig.add(soporteVR)
soporteVR.add(cam)
scene.add(rig)

export const enVR = () => R.xr.isPresenting

/** The browser runs in the headset itself: whoever wears it doesn't see the page. */
export const NAVEGADOR_CASCO = /OculusBrowser|Quest|Pico|Wolvic|VR/.test(navigator.userAgent)

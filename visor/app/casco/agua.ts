// Under water the screen's picture waves, which would make a stomach turn in the headset: there the view takes the
// water's colour, and fog.
import {
  BackSide,
  type Color,
  type Fog,
  FogExp2,
  Mesh,
  MeshBasicMaterial,
  MultiplyBlending,
  SphereGeometry,
} from 'three'
import type { ZonaAgua } from '../../agua'
import { porForma } from '../../cuerpo'
import { aguaVR, zonasAgua } from '../enlaces/agua'
import { cam, enVR, R, scene } from '../escena_base'
import { ponerComponente } from '../orden'

/** Heat, not water. */
const HORNO = 'FURNACE'
const DENSIDAD = 0.09
/** The fog's part of the water's colour. */
const HONDO = 0.25
/** After all else. */
const ULTIMO = 9999

export const aguaCasco = {
  /** Where the eyes are. */
  z: null as ZonaAgua | null,
  /** The stage's own fog, meanwhile. */
  niebla: null as Fog | FogExp2 | null,
  /** Round the eyes; made with the first dive. */
  malla: null as Mesh<SphereGeometry, MeshBasicMaterial> | null,
}

/** What lies behind it is multiplied by its colour. */
function esferaTinte(orden: number): NonNullable<typeof aguaCasco.malla> {
  const malla = new Mesh(
    new SphereGeometry(0.3, 16, 8),
    new MeshBasicMaterial({
      side: BackSide,
      blending: MultiplyBlending,
      premultipliedAlpha: true,
      transparent: true,
      depthTest: false,
      depthWrite: false,
      fog: false,
      toneMapped: false,
    }),
  )
  malla.renderOrder = orden
  malla.frustumCulled = false
  malla.userData.propio = malla.userData.sinColision = true
  return malla
}

const tope = (v: number) => Math.min(1, v)
/** The screen multiplies light by the zone's colour, not what is shown: so does this. */
const tinteDe = ({ color: [r, g, b] }: ZonaAgua, c: Color): Color => c.setRGB(tope(r), tope(g), tope(b))

const niebla = new FogExp2(0, DENSIDAD)

/** In every frame: the zone round the eyes, or none. */
export function aguaEnVR(z: ZonaAgua | null): void {
  const a = aguaCasco
  if (z === a.z) return
  if (!a.malla) {
    a.malla = esferaTinte(ULTIMO)
    cam.add(a.malla)
  }
  if (z && !a.z) a.niebla = scene.fog
  a.malla.visible = z !== null
  if (z) {
    tinteDe(z, a.malla.material.color)
    niebla.color.copy(a.malla.material.color).multiplyScalar(HONDO)
  }
  scene.fog = z && z.tipo !== HORNO ? niebla : a.niebla
  if (!z) a.niebla = null
  a.z = z
}

/** Fog takes shaders of its own: made in good time, or the first dive would freeze the view for half a second. */
function prepararNiebla(): void {
  if (!enVR() || !zonasAgua().length || aguaCasco.z) return
  const { fog } = scene
  scene.fog = niebla
  porForma(() => void R.compile(scene, cam))
  scene.fog = fog
}

export function conectarAguaVR(): void {
  aguaVR.poner = aguaEnVR
  ponerComponente('aguaVR', { entrar: prepararNiebla })
  R.xr.addEventListener('sessionstart', prepararNiebla)
  // Whoever takes the headset off under water sees it as the screen does.
  R.xr.addEventListener('sessionend', () => aguaEnVR(null))
}

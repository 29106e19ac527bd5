// The three shapes that show the backdrop: the whole screen, a sphere round the headset, and a plane on a panel.
import { type BufferGeometry, Mesh, PlaneGeometry, type ShaderMaterial, SphereGeometry } from 'three'
import { muestra } from '../comun/muestras'
import { ALTO } from './lienzo'
import { MEDIO, nuevoMaterial, nuevosValores, type Valores, VISTA } from './material'

export type Malla = Mesh<BufferGeometry, ShaderMaterial>

/** Width to height of the frame as it is seen. */
const FORMA = 0.5 / (112 / 290)
/** Before everything else. */
const PRIMERO = -1_000_000
const RADIO = 50

function malla(forma: BufferGeometry, valores: Valores, vista: number): Malla {
  const m = new Mesh(forma, nuevoMaterial(valores, vista))
  m.frustumCulled = false
  m.raycast = () => {}
  m.userData.sinColision = true
  return m
}

function detras(m: Malla): Malla {
  m.renderOrder = PRIMERO
  m.userData.fondoVR = true
  return m
}

export function pantalla(valores: Valores): Malla {
  const m = detras(malla(new PlaneGeometry(2, 2), valores, VISTA.pantalla))
  m.onBeforeRender = R => {
    if (R.xr.isPresenting) return
    const { width, height } = R.getRenderTarget() ?? R.domElement
    medir(valores, width / height)
  }
  return m
}

/** A wider or taller screen sees more of the backdrop, never less than the frame. */
export function medir({ uMedio }: Valores, aspecto: number): void {
  if (!(aspecto > 0 && aspecto < Number.POSITIVE_INFINITY)) return
  uMedio.value.set(MEDIO.x * Math.max(1, aspecto / FORMA), MEDIO.y * Math.max(1, FORMA / aspecto))
}

export function esfera(valores: Valores): Malla {
  const m = detras(malla(new SphereGeometry(RADIO, 48, 24), valores, VISTA.esfera))
  m.onBeforeRender = (_R, _escena, { matrixWorld: { elements: e } }) => {
    m.matrixWorld.makeTranslation(e[12], e[13], e[14])
  }
  return m
}

/** As large as the frame on a panel of 240 lines. */
export function panel(valores: Valores): Malla {
  const m = malla(new PlaneGeometry(1, ALTO / 240), valores, VISTA.panel)
  m.name = 'fondo_menu_vr'
  m.material.transparent = true
  return m
}

// One program serves all three.
muestra(() => pantalla(nuevosValores()))

// Runs in a blank page: the least that draws a scene from a file.
import {
  AnimationMixer,
  Color,
  Mesh,
  PerspectiveCamera,
  Raycaster,
  Scene,
  SkinnedMesh,
  Timer,
  Vector2,
  WebGLRenderer,
} from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'

export async function mostrar(base64: string, fondo: number): Promise<void> {
  const bytes = Uint8Array.from(atob(base64), c => c.charCodeAt(0))
  const { scene, cameras, animations } = await new GLTFLoader().parseAsync(bytes.buffer, '')
  const R = new WebGLRenderer({ antialias: true, powerPreference: 'high-performance' })
  R.setSize(innerWidth, innerHeight)
  document.body.style.margin = '0'
  document.body.append(R.domElement)
  const escena = new Scene()
  escena.background = new Color(fondo)
  escena.add(scene)
  scene.traverse(o => {
    // Its pose may leave the sphere of its rest.
    if (o instanceof SkinnedMesh) o.frustumCulled = false
    if (o instanceof Mesh) Object.assign(o.material, o.material.userData)
  })
  const [camara] = cameras
  if (!(camara instanceof PerspectiveCamera)) throw new Error('no camera')
  const mezclador = new AnimationMixer(scene)
  for (const c of animations) mezclador.clipAction(c).play()
  const reloj = new Timer()
  Object.assign(window, { R, E2: escena, C2: camara, THREE2: { Raycaster, Vector2 } })
  R.setAnimationLoop(t => {
    reloj.update(t)
    mezclador.update(reloj.getDelta())
    R.render(escena, camara)
  })
}

// Runs in a blank page: the least that draws a scene from a file.
import {
  AnimationMixer,
  Color,
  Mesh,
  PerspectiveCamera,
  Scene,
  SkinnedMesh,
  Timer,
  WebGLRenderer,
} from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'

/**
 * Made by the first call of `mostrar` and kept, so later scenes share one canvas and one context.
 */
let R: WebGLRenderer | null = null
let quitar = () => {}

function empezar(): WebGLRenderer {
  const r = new WebGLRenderer({ antialias: true, powerPreference: 'high-performance' })
  r.setSize(innerWidth, innerHeight)
  document.body.style.margin = '0'
  document.body.append(r.domElement)
  return r
}

/** Draws this scene from now on. */
export async function mostrar(base64: string, fondo: number): Promise<void> {
  const bytes = Uint8Array.from(atob(base64), c => c.charCodeAt(0))
  const { scene, cameras, animations } = await new GLTFLoader().parseAsync(bytes.buffer, '')
  const [camara] = cameras
  // Thrown before anything of the previous scene is touched, so that one goes on being drawn.
  if (!(camara instanceof PerspectiveCamera)) throw new Error('no camera')
  const escena = new Scene()
  escena.background = new Color(fondo)
  escena.add(scene)
  const cosas = new Set<{ dispose(): void }>()
  scene.traverse(o => {
    // Its pose may leave the sphere of its rest.
    if (o instanceof SkinnedMesh) o.frustumCulled = false
    if (!(o instanceof Mesh)) return
    // `exportar` stores blending, depth writing and side in `userData`, which travels through the
    // file as extras; here they become properties of the material again.
    Object.assign(o.material, o.material.userData)
    // A set, because meshes may share these and each should be released once.
    for (const c of [o.geometry, o.material, o.material.map]) if (c) cosas.add(c)
    if (o instanceof SkinnedMesh) cosas.add(o.skeleton)
  })
  const mezclador = new AnimationMixer(scene)
  for (const c of animations) mezclador.clipAction(c).play()
  const reloj = new Timer()
  // The old scene is released only when the new one is ready. No frame can fall between this and
  // the new loop, which replaces the old one.
  quitar()
  quitar = () => {
    for (const c of cosas) c.dispose()
  }
  const r = (R ??= empezar())
  r.setAnimationLoop(t => {
    reloj.update(t)
    mezclador.update(reloj.getDelta())
    r.render(escena, camara)
  })
}

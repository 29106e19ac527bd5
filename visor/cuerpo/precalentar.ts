// Makes a fresh stage ready to be drawn while the loading screen is up: its shaders compiled, its textures on
// the graphics card.
import {
  type Camera,
  type Material,
  Mesh,
  Object3D,
  PointLight,
  type Scene,
  SkinnedMesh,
  Sprite,
  Texture,
  type WebGLRenderer,
} from 'three'
import { muestras } from '../comun/muestras'
import { porForma } from './receptor'

const LIMITE = 10_000 // ms
const CADA = 10 // ms

const MAPAS = ['map', 'alphaMap', 'emissiveMap', 'lightMap'] as const

function texturasDe(escena: Object3D): Set<Texture> {
  const texturas = new Set<Texture>()
  const anotar = (m: Material) => {
    for (const clave of MAPAS) {
      const t: unknown = Reflect.get(m, clave)
      if (t instanceof Texture && t.image) texturas.add(t)
    }
  }
  escena.traverse(o => {
    if (!(o instanceof Mesh || o instanceof Sprite)) return
    const { material } = o
    if (Array.isArray(material)) material.forEach(anotar)
    else anotar(material)
  })
  return texturas
}

/** Tells shaders of characters' parts apart. */
const claveDe = ({ geometry, receiveShadow }: SkinnedMesh, m: Material): string =>
  [
    m.type,
    m.customProgramCacheKey(),
    m.side,
    m.alphaTest > 0,
    m.vertexColors,
    m.blending,
    m.premultipliedAlpha,
    m.toneMapped,
    'map' in m && m.map instanceof Texture && m.map.colorSpace,
    receiveShadow,
    Object.keys(geometry.attributes).join(),
  ].join('|')

/** Stands for the scene while it is compiled. A crowd has hundreds of parts but few shaders: one part of each will do. */
class UnoDeCada extends Object3D {
  constructor(private readonly escena: Object3D) {
    super()
  }

  override traverse(fn: (o: Object3D) => void): void {
    const vistas = new Set<string>()
    this.escena.traverse(o => {
      if (o instanceof SkinnedMesh && !Array.isArray(o.material) && !o.material.transparent) {
        const clave = claveDe(o, o.material)
        if (vistas.has(clave)) return
        vistas.add(clave)
      }
      fn(o)
    })
  }

  /** Its lamps are the scene's, and counted there. */
  override traverseVisible(): void {}
}

const compilado = (p: object): boolean => !('isReady' in p && typeof p.isReady === 'function') || p.isReady()

/**
 * Begins with the shaders of what stands already: the graphics card works on them while the rest is still loaded. They
 * are made for a number of lights, so those that are still to come are told.
 */
export function templar(renderer: WebGLRenderer, escena: Scene, cam: Camera, luces: number): void {
  const faltan = Array.from({ length: luces }, () => new PointLight(0, 0))
  escena.add(...faltan)
  try {
    porForma(() => void renderer.compile(new UnoDeCada(escena), cam, escena))
  } catch {
    // It shows when everything stands.
  } finally {
    escena.remove(...faltan)
  }
}

export interface Calentado {
  ms: number
  texturas: number
  programas: number
}

/** Ends after ten seconds at the latest; what isn't ready then gets ready in play. */
export async function precalentar(renderer: WebGLRenderer, escena: Scene, cam: Camera): Promise<Calentado> {
  const inicio = performance.now()
  const texturas = texturasDe(escena)
  for (const t of texturas) {
    try {
      renderer.initTexture(t)
    } catch {
      // It is tried again when it is first drawn.
    }
  }
  try {
    porForma(() => void renderer.compile(new UnoDeCada(escena), cam, escena))
    for (const m of muestras()) renderer.compile(m, cam, escena)
    const faltan = new Set(renderer.info.programs)
    while (faltan.size && performance.now() - inicio < LIMITE) {
      for (const p of faltan) {
        // Without its program it went with its last material.
        if (p.program && !compilado(p)) continue
        // Asked in play, the card would first finish its picture.
        if (p.program) p.getUniforms()
        faltan.delete(p)
      }
      if (faltan.size) await new Promise(si => setTimeout(si, CADA))
    }
  } catch {
    // A material that doesn't compile shows its fault when it is drawn.
  }
  return {
    ms: Math.round(performance.now() - inicio),
    texturas: texturas.size,
    programas: renderer.info.programs?.length ?? 0,
  }
}

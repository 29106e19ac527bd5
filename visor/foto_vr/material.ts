// Light as the console throws it on the doll: worked out for each vertex, from one main light and what comes from
// everywhere.
import {
  Color,
  DoubleSide,
  type Material,
  Mesh,
  MeshBasicMaterial,
  SkinnedMesh,
  Texture,
  Vector3,
} from 'three'
import { aspectoDe } from '../comun/mallas'
import { muestra } from '../comun/muestras'
import type { LuzFoto } from './tipos'

type Parche = Pick<Material, 'onBeforeCompile' | 'customProgramCacheKey'>

const VERTICE = /* glsl */ `
#include <project_vertex>
#ifdef USE_SKINNING
  vec3 normalLuz = objectNormal;
#else
  vec3 normalLuz = normal;
#endif
normalLuz = mat3(modelMatrix) * normalLuz;
// A face without a surface, as a closed mouth has them, has no normal either.
float deFrente = max(0.0, -dot(normalLuz, luzDireccion) / max(length(normalLuz), 0.0001));
vLuz = min(vec3(255.0), floor((256.0 - luzAmbiente) * 0.5) * (luzAmbiente + luzColor * deFrente) / 256.0) / 128.0;
`

/** The vertex keeps its place on the screen; only its depth changes. */
const ADELANTE = /* glsl */ `
mvPosition.xyz -= normalize(mvPosition.xyz) * ADELANTE;
gl_Position = projectionMatrix * mvPosition;
`

/** The light of one session. Changing its values changes all that it falls on. */
export class Luz {
  readonly direccion = new Vector3()
  readonly color = new Vector3()
  readonly ambiente = new Vector3()
  /** One for each distance: materials that differ in it can't be drawn together. */
  private readonly parches = new Map<number, Parche>()

  constructor({ direccion, color, ambiente }: LuzFoto) {
    this.direccion.fromArray(direccion).normalize()
    this.color.fromArray(color)
    this.ambiente.fromArray(ambiente)
  }

  parche(adelante: number): Parche {
    let p = this.parches.get(adelante)
    if (p) return p
    const clave = `luz-foto|${adelante}`
    p = {
      onBeforeCompile: s => {
        s.uniforms.luzDireccion = { value: this.direccion }
        s.uniforms.luzColor = { value: this.color }
        s.uniforms.luzAmbiente = { value: this.ambiente }
        const empuje = adelante > 0 ? ADELANTE.replace('ADELANTE', adelante.toFixed(5)) : ''
        s.vertexShader = `uniform vec3 luzDireccion, luzColor, luzAmbiente;\nvarying vec3 vLuz;\n${s.vertexShader.replace(
          '#include <project_vertex>',
          VERTICE + empuje,
        )}`
        s.fragmentShader = `varying vec3 vLuz;\n${s.fragmentShader.replace(
          '#include <color_fragment>',
          '#include <color_fragment>\ndiffuseColor.rgb *= vLuz;',
        )}`
      },
      customProgramCacheKey: () => clave,
    }
    this.parches.set(adelante, p)
    return p
  }
}

/** `adelante`: metres by which the surface wins against others in front of it. */
export function materialConLuz(de: Material, luz: Luz, adelante = 0): MeshBasicMaterial {
  const m = new MeshBasicMaterial(aspectoDe(de))
  if ('map' in de && de.map instanceof Texture) m.map = de.map
  if ('color' in de && de.color instanceof Color) m.color.copy(de.color)
  return Object.assign(m, luz.parche(adelante))
}

muestra(() => {
  const luz = new Luz({ direccion: [0, -1, 0], color: [0, 0, 0], ambiente: [128, 128, 128] })
  const como = new MeshBasicMaterial({ map: new Texture(), side: DoubleSide })
  const m = new Mesh(undefined, materialConLuz(como, luz))
  m.add(new SkinnedMesh(undefined, m.material))
  return m
})

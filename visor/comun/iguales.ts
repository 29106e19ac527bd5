// Lights and the like that differ only in place and strength: all of them are one object and one drawing.
import {
  type BufferGeometry,
  DynamicDrawUsage,
  InstancedMesh,
  type Matrix4,
  type MeshBasicMaterial,
  Sphere,
} from 'three'

/** Numbers of a matrix. The last one, which is 1 in every place, gives the opacity. */
const MARCO = 16

/** Where a vertex stands before the eye. */
const LUGAR = {
  girado: 'vec4 mvPosition = modelViewMatrix * vec4((instanceMatrix * vec4(transformed, 1.0)).xyz, 1.0);',
  deFrente: /* glsl */ `
vec4 mvPosition = modelViewMatrix * vec4(instanceMatrix[3].xyz, 1.0);
mvPosition.xy += transformed.xy * vec2(instanceMatrix[0].x, instanceMatrix[1].y);`,
} as const

const VARIABLE = 'varying float vOpacidad;\n'

function parchar(m: MeshBasicMaterial, como: keyof typeof LUGAR): void {
  m.onBeforeCompile = s => {
    s.vertexShader = `${VARIABLE}${s.vertexShader}`.replace(
      '#include <project_vertex>',
      `${LUGAR[como]}\ngl_Position = projectionMatrix * mvPosition;\nvOpacidad = instanceMatrix[3].w;`,
    )
    s.fragmentShader = `${VARIABLE}${s.fragmentShader}`.replace(
      '#include <color_fragment>',
      '#include <color_fragment>\ndiffuseColor.a *= vOpacidad;',
    )
  }
  m.customProgramCacheKey = () => `iguales-${como}`
}

const esfera = new Sphere()

/** Drawn in the order in which they were added. No ray and no wall test finds them. */
export class Iguales extends InstancedMesh<BufferGeometry, MeshBasicMaterial> {
  override boundingSphere = new Sphere().makeEmpty()

  /** Room for so many. `deFrente`: they always face the eye. */
  constructor(forma: BufferGeometry, material: MeshBasicMaterial, cupo: number, { deFrente = false } = {}) {
    super(forma, material, cupo)
    this.instanceMatrix.setUsage(DynamicDrawUsage)
    parchar(material, deFrente ? 'deFrente' : 'girado')
    this.userData = { propio: true, sinColision: true }
    this.vaciar()
  }

  override raycast(): void {}

  vaciar(): void {
    this.count = 0
    this.visible = false
    this.boundingSphere.makeEmpty()
  }

  /** One more. */
  sumar(marco: Matrix4, opacidad = 1): void {
    const en = this.count++ * MARCO
    const { array } = this.instanceMatrix
    marco.toArray(array, en)
    array[en + MARCO - 1] = opacidad
    this.instanceMatrix.needsUpdate = true
    this.visible = true
    if (!this.geometry.boundingSphere) this.geometry.computeBoundingSphere()
    if (this.geometry.boundingSphere)
      this.boundingSphere.union(esfera.copy(this.geometry.boundingSphere).applyMatrix4(marco))
  }

  /** Takes them out of the scene and frees what was made for them. Their texture may be somebody else's. */
  soltar(): void {
    this.removeFromParent()
    this.geometry.dispose()
    this.material.dispose()
    this.dispose()
  }
}

// A frame draws a character several times: in the shadow maps, then in the picture. His bones are worked out and sent
// to the graphics card only when they have moved since the last time, and then without the renderer's long way for
// new textures.
import {
  DataTexture,
  FloatType,
  Matrix4,
  type Object3D,
  RGBAFormat,
  type Skeleton,
  type WebGLRenderer,
} from 'three'

interface EnTarjeta {
  __webglTexture: WebGLTexture
  __version: number
}
const enTarjeta = (p: unknown): p is EnTarjeta =>
  typeof p === 'object' && p !== null && '__webglTexture' in p && '__version' in p

/** A skeleton's row in a texture: sixteen numbers for each bone, then a colour. */
export const largoFila = (huesos: number): number => huesos * 16 + 4

export function texturaHuesos(datos: Float32Array, filas: number): DataTexture {
  const t = new DataTexture(datos, datos.length / 4 / filas, filas, RGBAFormat, FloatType)
  t.needsUpdate = true
  return t
}

/** Sends the first rows of a texture that is on the graphics card already; false when it isn't. */
export function enviar(R: WebGLRenderer, t: DataTexture, filas: number): boolean {
  const p = R.properties.get(t)
  if (!enTarjeta(p) || p.__version !== t.version) return false
  const gl = R.getContext()
  const { state } = R
  state.activeTexture(gl.TEXTURE0)
  state.bindTexture(gl.TEXTURE_2D, p.__webglTexture, gl.TEXTURE0)
  state.pixelStorei(gl.UNPACK_FLIP_Y_WEBGL, false)
  state.pixelStorei(gl.UNPACK_PREMULTIPLY_ALPHA_WEBGL, false)
  state.pixelStorei(gl.UNPACK_ALIGNMENT, 4)
  const { width, data } = t.image
  gl.texSubImage2D(gl.TEXTURE_2D, 0, 0, 0, width, filas, gl.RGBA, gl.FLOAT, data)
  return true
}

const m = new Matrix4()

/** A bone as its skeleton places it: `lugar` follows from `base`, where the one stands that it hangs on. */
interface Eslabon extends Pick<Object3D, 'position' | 'quaternion' | 'scale'> {
  base: Matrix4
  lugar: Matrix4
}

/** One for each bone, for whoever is worked out now. */
const lugares: Matrix4[] = []

/** The way from the character's node through all of his bones; null when one comes before the one that it hangs on. */
export function cadenaDe({ bones }: Skeleton, padre: Object3D): readonly Eslabon[] | null {
  const bases = new Map<Object3D | null, Matrix4>([[padre, padre.matrixWorld]])
  const cadena = bones.flatMap((h, i) => {
    const base = bases.get(h.parent)
    if (!base) return []
    const lugar = (lugares[i] ??= new Matrix4())
    bases.set(h, lugar)
    return { base, lugar, position: h.position, quaternion: h.quaternion, scale: h.scale }
  })
  return cadena.length === bones.length ? cadena : null
}

/** Works out the bones' matrices; false when all are as they were. */
function mover({ bones, boneInverses }: Skeleton, { cadena }: Postura, matrices: Float32Array): boolean {
  let movido = false
  for (let i = 0; i < bones.length; i++) {
    let mundo: Matrix4
    if (cadena) {
      const { base, lugar, position, quaternion, scale } = cadena[i]
      mundo = lugar.multiplyMatrices(base, m.compose(position, quaternion, scale))
    } else mundo = bones[i].matrixWorld
    const { elements } = m.multiplyMatrices(mundo, boneInverses[i])
    for (let j = 0, k = i * 16; j < 16; j++, k++) {
      const antes = matrices[k]
      matrices[k] = elements[j]
      if (matrices[k] !== antes) movido = true
    }
  }
  return movido
}

export interface Postura {
  /** Counts the poses. */
  version: number
  enviada: number
  /** Nobody has placed the character anew since his bones were worked out. */
  alDia: boolean
  /** For bones that the scene didn't place with him. */
  cadena: readonly Eslabon[] | null
}
const posturas = new WeakMap<Skeleton, Postura>()

/** A number that changes with the pose; 0 for skeletons that nobody follows. */
export function posturaDe(e: Skeleton): number {
  const p = posturas.get(e)
  if (!p || !e.boneMatrices) return 0
  if (!p.alDia && mover(e, p, e.boneMatrices)) p.version++
  p.alDia = true
  return p.version
}

export function soloSiSeMueve(e: Skeleton, R: WebGLRenderer): Postura {
  const p: Postura = {
    version: 1,
    enviada: 0,
    alDia: false,
    cadena: null,
  }
  posturas.set(e, p)
  // White, for what has its colour elsewhere.
  const fila = new Float32Array(largoFila(e.bones.length)).fill(1)
  e.dispose()
  e.boneMatrices = fila
  e.computeBoneTexture = () => {
    e.boneTexture = texturaHuesos(fila, 1)
    return e
  }
  e.update = () => {
    const { boneTexture } = e
    if (posturaDe(e) === p.enviada) return
    p.enviada = p.version
    if (boneTexture && !enviar(R, boneTexture, 1)) boneTexture.needsUpdate = true
  }
  return p
}

// What an encounter's body is made of: its model, its motions, the pose on its bones, and the pictures that
// sparks and head marks share.
import {
  Euler,
  LinearFilter,
  Mesh,
  NearestFilter,
  type Object3D,
  Quaternion,
  SRGBColorSpace,
  type Texture,
} from 'three'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import { type ConjuntoAnim, revisarConjunto } from '../anim'
import { type Cargador, cargadorCompartido, leerModelo, texturaCompartida } from '../compartidos'
import { traerArchivo } from '../comun/archivo'
import { nombreSeguro } from '../comun/leer'
import { pintar } from '../juego'
import { ANG, type Giro } from './numeros'

// ---------------------------------------------------------------- the pose

const angulos = new Euler()
const local = new Quaternion()
/** Rotation of each bone within the model; poses are written one after the other. */
const giros: Quaternion[] = []

/**
 * Writes a pose. `adjust` turns single bones within the model after their motion, and all that hangs on them:
 * that is how a torso aims. `raizY`: hip height in metres. Parents come before their children.
 */
export function aplicarPose(
  huesos: readonly (Object3D | null)[],
  padres: readonly number[],
  rots: readonly Giro[],
  adjust?: readonly Giro[] | null,
  raizY?: number,
): void {
  for (let j = 0; j < huesos.length; j++) {
    const q = (giros[j] ??= new Quaternion())
    const hueso = huesos[j]
    const r = rots[j]
    if (!hueso || !r) {
      q.identity()
      continue
    }
    const padre = padres[j] >= 0 ? giros[padres[j]] : null
    local.setFromEuler(angulos.set(r[0] * ANG, r[1] * ANG, r[2] * ANG, 'ZYX'))
    if (padre) q.multiplyQuaternions(padre, local)
    else q.copy(local)
    const a = adjust?.[j]
    if (a && (a[0] !== 0 || a[1] !== 0 || a[2] !== 0)) {
      q.premultiply(local.setFromEuler(angulos.set(a[0] * ANG, a[1] * ANG, a[2] * ANG, 'YXZ')))
      if (padre) local.copy(padre).invert().multiply(q)
      else local.copy(q)
    }
    hueso.quaternion.copy(local)
  }
  if (raizY !== undefined && huesos[0]) huesos[0].position.y = raizY
}

// ---------------------------------------------------------------- files

const conjuntos = new Map<string, Promise<ConjuntoAnim>>()

async function bajar(nombre: string): Promise<ConjuntoAnim> {
  if (!nombreSeguro(nombre)) throw new Error(`"${nombre}" is no animation set`)
  return revisarConjunto(await traerArchivo(`anim/${nombre}.json`), nombre)
}

/** The set `assets/anim/<nombre>.json`, asked for once a page. */
export function cargarAnim(nombre: string): Promise<ConjuntoAnim> {
  let p = conjuntos.get(nombre)
  if (!p) conjuntos.set(nombre, (p = bajar(nombre)))
  return p
}

const porSuCuenta: Cargador = async url => clone(await leerModelo(`assets/${url}`))

/** A copy of the model at `url`, relative to `assets/`. It stops nobody, and is drawn wherever it is. */
export async function cargarModelo(ctx: { cargar?: Cargador }, url: string): Promise<Object3D> {
  const o = await (ctx.cargar ?? cargadorCompartido() ?? porSuCuenta)(url)
  o.traverse(m => {
    if (!(m instanceof Mesh)) return
    m.userData.sinColision = true
    m.frustumCulled = false
  })
  return o
}

// ---------------------------------------------------------------- pictures

const LADO = 32
/** Colours of a spark from its middle to the rim: place 0..1, then red, green, blue, opacity. */
const BRILLO = [
  [0, 255, 255, 220, 1],
  [0.4, 255, 200, 80, 0.8],
  [1, 255, 120, 0, 0],
] as const

let chispa: Texture | null = null

export function texturaChispa(): Texture {
  if (chispa) return chispa
  chispa = pintar(LADO, (x, y) => {
    const r = Math.min(1, Math.hypot(x, y) / (LADO / 2))
    const [de, hasta] = r < BRILLO[1][0] ? BRILLO : [BRILLO[1], BRILLO[2]]
    const k = (r - de[0]) / (hasta[0] - de[0])
    const en = (n: 1 | 2 | 3 | 4) => de[n] + (hasta[n] - de[n]) * k
    return [en(1), en(2), en(3), en(4) * 255]
  })
  chispa.magFilter = chispa.minFilter = LinearFilter
  return chispa
}

/** The picture of a head mark; null where there is no page. */
export const texturaMarca = (texto: string): Texture | null =>
  typeof document === 'undefined'
    ? null
    : texturaCompartida(`assets/hud/${texto === '!' ? 'b_mark' : 'q_mark'}.png`, {
        colorSpace: SRGBColorSpace,
        mag: NearestFilter,
      })

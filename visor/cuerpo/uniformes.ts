// What the stage's shaders read of the maps of shadows: one record for all materials, written anew for each drawing.
import { Matrix3, Matrix4, type Texture, Vector3 } from 'three'
import { escribir } from '../comun/matrices'
import { LADOS, MAX_SOMBRAS, pasada, sombraU } from './sombras'

export const MAPAS = ['uSombraMap0', 'uSombraMap1', 'uSombraMap2', 'uSombraMap3'] as const

/** Numbers of a map: the way from the world to its box, then a column each for middle, half size, light and metres. */
const DATOS = 32
const CENTRO = 16
const MEDIO = 20
const LUZ = 24
const METROS = 28

/** All maps of a frame. Each is sent as it lies here: every single value would be one more call. */
const todos = new Float32Array(MAX_SOMBRAS * DATOS)
const cada = Array.from({ length: MAX_SOMBRAS }, (_, k) => todos.subarray(k * DATOS, (k + 1) * DATOS))
/** Several that are drawn together. */
const varios = new Float32Array(MAX_SOMBRAS * DATOS)

export const uniformes = {
  uSombra: { value: varios },
  uSombraDebug: sombraU.uSombraDebug,
  uSombraEncima: { value: 0 },
  uSombraMap0: { value: null as Texture | null },
  uSombraMap1: { value: null as Texture | null },
  uSombraMap2: { value: null as Texture | null },
  uSombraMap3: { value: null as Texture | null },
}

const giro = new Matrix3()
const luz = new Vector3()

/** Leaves in `luz` the light of map b, as the lamp of map a sees it. */
function luzDesde(a: number, b: number): void {
  const { elements: d } = sombraU.uSombraMatriz.value[b]
  luz
    .set(d[2], d[6], d[10])
    .applyMatrix3(giro.setFromMatrix4(sombraU.uSombraMatriz.value[a]))
    .multiply(LADOS)
    .multiplyScalar(LADOS.z)
}

let aplanada = -1

/** Once for the maps of a frame. */
function aplanar(): void {
  if (aplanada === pasada) return
  aplanada = pasada
  const { uSombraN, uSombraCaja, uSombraFuerza, uSombraCentro, uSombraMedio, uSombraTam, uSombraRango } =
    sombraU
  for (let k = 0; k < uSombraN.value; k++) {
    const datos = cada[k]
    datos.set(uSombraCaja.value[k].elements)
    const centro = uSombraCentro.value[k]
    const medio = uSombraMedio.value[k]
    escribir(datos, CENTRO, centro.x, centro.y, centro.z)
    escribir(datos, MEDIO, medio.x, medio.y, medio.z)
    luzDesde(k, k)
    escribir(datos, LUZ, luz.x, luz.y, luz.z)
    escribir(datos, METROS, medio.x * LADOS.x, medio.y * LADOS.y, medio.z * LADOS.z)
    // The columns' ends.
    datos[CENTRO + 3] = uSombraFuerza.value[k]
    datos[MEDIO + 3] = 1 / uSombraTam.value.x
    datos[LUZ + 3] = uSombraRango.value
  }
}

/** Everything is outside. */
const FUERA = new Matrix4().set(0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 2, 0, 0, 0, 1)

/** Shows these maps, bit k for map k, in the shaders' first places; answers how many they are. */
export function mostrarMapas(mapas: number): number {
  aplanar()
  let n = 0
  let primero = 0
  for (let k = 0; k < MAX_SOMBRAS; k++) {
    if (!(mapas & (1 << k))) continue
    if (!n) primero = k
    uniformes[MAPAS[n]].value = sombraU[MAPAS[k]].value
    n++
  }
  uniformes.uSombra.value = cada[primero]
  if (n > 1) juntar(mapas, primero)
  return n
}

/** Writes several maps one after the other, each with its light as the first one's lamp sees it. */
function juntar(mapas: number, primero: number): void {
  let n = 0
  for (let k = primero; k < MAX_SOMBRAS; k++) {
    if (!(mapas & (1 << k))) continue
    varios.set(cada[k], n * DATOS)
    luzDesde(primero, k)
    escribir(varios, n * DATOS + LUZ, luz.x, luz.y, luz.z)
    n++
  }
  for (; n < MAX_SOMBRAS; n++) {
    varios.set(FUERA.elements, n * DATOS)
    uniformes[MAPAS[n]].value = uniformes.uSombraMap0.value
  }
  uniformes.uSombra.value = varios
}

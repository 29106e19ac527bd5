// What the stage's shaders read of the maps of shadows: one record for all materials, written anew for each drawing.
import { Matrix3, Matrix4, type Texture, Vector3 } from 'three'
import { LADOS, MAX_SOMBRAS, pasada, sombraU } from './sombras'

const MAPA = ['uSombraMap0', 'uSombraMap1', 'uSombraMap2', 'uSombraMap3'] as const

/** Sent as it lies here; vectors would be copied for each drawing. */
const lista = (cuantos: number) => ({ value: new Float32Array(MAX_SOMBRAS * cuantos) })

const listas = () => ({
  uSombraCaja: lista(16),
  uSombraFuerza: lista(1),
  uSombraCentro: lista(3),
  uSombraMedio: lista(3),
})

export const uniformes = {
  ...sombraU,
  ...listas(),
  uSombraLuz: lista(3),
  uSombraMetros: { value: new Vector3() },
  uSombraEncima: { value: 0 },
  uSombraMap0: { value: null as Texture | null },
  uSombraMap1: { value: null as Texture | null },
  uSombraMap2: { value: null as Texture | null },
  uSombraMap3: { value: null as Texture | null },
}

/** All maps of a frame; each light as the lamp of each map sees it. */
const todos = { ...listas(), luces: lista(3 * MAX_SOMBRAS) }
let aplanada = -1

const giro = new Matrix3()
const luz = new Vector3()

/** The light of map b, as the lamp of map a sees it. */
function luzDesde(a: number, b: number): Vector3 {
  const { elements: d } = sombraU.uSombraMatriz.value[b]
  return luz
    .set(d[2], d[6], d[10])
    .applyMatrix3(giro.setFromMatrix4(sombraU.uSombraMatriz.value[a]))
    .multiply(LADOS)
    .multiplyScalar(LADOS.z)
}

/** Once for the maps of a frame. */
function aplanar(): void {
  if (aplanada === pasada) return
  aplanada = pasada
  const { uSombraN, uSombraCaja, uSombraFuerza, uSombraCentro, uSombraMedio } = sombraU
  for (let k = 0; k < uSombraN.value; k++) {
    uSombraCaja.value[k].toArray(todos.uSombraCaja.value, k * 16)
    todos.uSombraFuerza.value[k] = uSombraFuerza.value[k]
    uSombraCentro.value[k].toArray(todos.uSombraCentro.value, k * 3)
    uSombraMedio.value[k].toArray(todos.uSombraMedio.value, k * 3)
    for (let a = 0; a < uSombraN.value; a++)
      luzDesde(a, k).toArray(todos.luces.value, (a * MAX_SOMBRAS + k) * 3)
  }
}

type Lista = ReturnType<typeof lista>

/** Record k of `de`, of so many numbers, to place i. */
function copiar({ value: de }: Lista, k: number, { value: a }: Lista, i: number, cuantos: number): void {
  for (let j = 0; j < cuantos; j++) a[i * cuantos + j] = de[k * cuantos + j]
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
    if (!n) {
      primero = k
      uniformes.uSombraMetros.value.copy(sombraU.uSombraMedio.value[k]).multiply(LADOS)
    }
    copiar(todos.luces, primero * MAX_SOMBRAS + k, uniformes.uSombraLuz, n, 3)
    copiar(todos.uSombraCaja, k, uniformes.uSombraCaja, n, 16)
    copiar(todos.uSombraFuerza, k, uniformes.uSombraFuerza, n, 1)
    copiar(todos.uSombraCentro, k, uniformes.uSombraCentro, n, 3)
    copiar(todos.uSombraMedio, k, uniformes.uSombraMedio, n, 3)
    uniformes[MAPA[n]].value = sombraU[MAPA[k]].value
    n++
  }
  for (let i = n; i < MAX_SOMBRAS; i++) {
    FUERA.toArray(uniformes.uSombraCaja.value, i * 16)
    uniformes[MAPA[i]].value = uniformes.uSombraMap0.value
  }
  return n
}

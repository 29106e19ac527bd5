// Characters drawn with few calls: gives each copy of a model its merged meshes and its bounding spheres.
import { AttachedBindMode, type Object3D, SkinnedMesh, type WebGLRenderer } from 'three'
import { mensajeDe } from '../comun/registro'
import { datosHuesos, EsferaHuesos } from './esfera_huesos'
import { clonadas, Grupo, UnidaPersonaje } from './grupo'
import { engancharDibujo } from './pases'
import { type Plantilla, plantillasDe, prepararPlantillas } from './plantilla'
import { CUENTA, REND } from './rend'

let renderer: WebGLRenderer | null = null

/** Once for each downloaded model, after its materials were prepared. */
export async function prepararPersonajes(raiz: Object3D, R: WebGLRenderer): Promise<void> {
  renderer = R
  await prepararPlantillas(raiz, R)
}

const esPiel = (o: Object3D | undefined): o is SkinnedMesh => o instanceof SkinnedMesh

/** Draws these parts together from now on. False when they aren't what the template was made from. */
function instanciar(plantilla: Plantilla, partes: readonly (Object3D | undefined)[]): Grupo | null {
  const propias = partes.filter(esPiel)
  const padre = propias[0]?.parent
  if (!renderer || !padre || propias.length !== plantilla.partes.length) return null
  const { skeleton } = propias[0]
  for (const [i, p] of propias.entries()) {
    if (p instanceof UnidaPersonaje || p.parent !== padre || p.geometry !== plantilla.partes[i].geometry)
      return null
    const { bones } = p.skeleton
    if (bones.length !== skeleton.bones.length || bones.some((h, k) => h !== skeleton.bones[k])) return null
  }
  for (const p of propias) {
    if (p.skeleton !== skeleton) CUENTA.esqueletosAhorrados++
    p.skeleton = skeleton
  }
  CUENTA.personajesUnidos++
  return new Grupo(plantilla, propias, padre, renderer)
}

function nodos(raiz: Object3D): Object3D[] {
  const lista: Object3D[] = []
  raiz.traverse(o => void lista.push(o))
  return lista
}

function instanciarPersonajes(copia: Object3D, original: Object3D): void {
  const plantillas = plantillasDe(original)
  if (!plantillas.length || !renderer) return
  const suyos = nodos(original)
  const propios = nodos(copia)
  if (suyos.length !== propios.length) return
  engancharDibujo(renderer, atenderCopias)
  const lugar = new Map(suyos.map((o, i) => [o, i]))
  for (const p of plantillas)
    instanciar(
      p,
      p.partes.map(m => propios[lugar.get(m) ?? -1]),
    )
}

function recortar(o: Object3D): void {
  if (!esPiel(o) || o.boundingSphere instanceof EsferaHuesos) return
  const unida = o instanceof UnidaPersonaje
  if (!datosHuesos(o)) {
    if (!unida) CUENTA.personajesSinRecorte++
    return
  }
  // A character's merged meshes share one.
  const suya = unida ? o.grupo?.sombra.boundingSphere : null
  o.boundingSphere = suya instanceof EsferaHuesos ? suya : new EsferaHuesos(o)
  // Whether the camera sees a character is asked once for all that is merged.
  o.frustumCulled = !unida || o.bindMode !== AttachedBindMode
  if (!unida) CUENTA.personajesRecortables++
}

/** For every copy of a model, with the model that it was copied from. */
export function cullingPersonajes(copia: Object3D, original?: Object3D): void {
  if (!REND.activo) return
  if (original && REND.unirPersonajes)
    try {
      instanciarPersonajes(copia, original)
    } catch (e) {
      console.warn('rendimiento: personaje sin unir', mensajeDe(e))
    }
  if (REND.recortarPersonajes) copia.traverse(recortar)
}

/** A copied merged mesh is no use: the copy's own parts get new ones. */
function atenderCopia(vieja: UnidaPersonaje, hechos: Set<Object3D>): void {
  const { parent: padre, grupo } = vieja
  if (!padre || !grupo) return
  if (!hechos.has(padre)) {
    hechos.add(padre)
    const hermanas = grupo.padre.children
    const nuevo = instanciar(
      grupo.plantilla,
      grupo.partes.map(p => padre.children[hermanas.indexOf(p)]),
    )
    if (nuevo && REND.recortarPersonajes)
      for (const m of [nuevo.sombra, ...nuevo.cuerpos.map(c => c.malla)]) recortar(m)
  }
}

function atenderCopias(): void {
  if (!clonadas.length) return
  const lista = clonadas.splice(0)
  try {
    const hechos = new Set<Object3D>()
    for (const u of lista) atenderCopia(u, hechos)
    for (const u of lista) u.removeFromParent()
  } catch (e) {
    console.warn('rendimiento: copia de personaje sin unir', mensajeDe(e))
  }
}

/** For the console: what each merged mesh draws now, and why it leaves parts out. */
function porque(escena: Object3D): object[] {
  const filas: object[] = []
  escena.traverse(o => {
    if (!(o instanceof UnidaPersonaje) || !o.grupo) return
    const { grupo } = o
    const motivos: Record<string, number> = {}
    grupo.partes.forEach((p, i) => {
      const m = grupo.motivo(i, o) ?? (o === grupo.sombra && !p.layers.isEnabled(2) ? 'sin capa 2' : null)
      if (m) motivos[m] = (motivos[m] ?? 0) + 1
    })
    filas.push({ unida: o.name, partes: grupo.partes.length, dibuja: grupo.cuentaDe(o), motivos })
  })
  return filas
}
if (typeof window !== 'undefined') Object.assign(window, { __rendPorque: porque })

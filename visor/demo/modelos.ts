// Loads the models of a scene and finds the bones that its frames pose.
import { Group, type Object3D } from 'three'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import { type Cargador, cargadorCompartido, leerModelo } from '../compartidos'
import { mensajeDe } from '../comun/registro'
import type { ModeloDemo } from './datos'
import type { Demo } from './demo'
import { prepararMateriales } from './materiales'
import type { ModeloVivo } from './tipos'

/** A second head piece hangs on this bone, and turns as the head does. */
const CARA = { pieza: 16, de: 5, cabeza: 6 } as const

const cache = new Map<string, Promise<Object3D>>()

/** For a player without a page: the shared loader where there is one, else a simple one. */
export const cargadorPropio =
  (base: string): Cargador =>
  async ruta => {
    const compartido = cargadorCompartido()
    if (compartido) return compartido(ruta)
    const url = base + ruta
    let original = cache.get(url)
    if (!original) {
      original = leerModelo(url).then(raiz => {
        prepararMateriales(raiz)
        return raiz
      })
      cache.set(url, original)
      // A later scene may ask again.
      original.catch(() => cache.delete(url))
    }
    return clone(await original)
  }

const hueso = (raiz: Object3D, n: number) => raiz.getObjectByName(`hueso_${n}`) ?? null

export const seCarga = (m: ModeloDemo) => m.glb !== null && m.visible_cuadros > 0

/** The entry of a model, hidden until a frame shows it. */
export function crearModelo(info: ModeloDemo): ModeloVivo {
  const raiz = new Group()
  raiz.name = `demo_${info.nombre}_${info.tipo}`
  raiz.rotation.order = 'YXZ'
  raiz.visible = false
  return { info, raiz, huesos: [], offset: info.offset, n: info.huesos, obj: null, cara: null }
}

/** Hangs the loaded model under its root and finds its bones. */
export function vestir(m: ModeloVivo, obj: Object3D): void {
  const { info, raiz } = m
  if (info.huesos > 0 && !hueso(obj, 0)) {
    // One rigid piece: its vertices stand where they rest, so it turns about that place.
    const eje = new Group()
    eje.name = 'hueso_0'
    eje.position.set(...info.t0)
    obj.position.sub(eje.position)
    eje.add(obj)
    raiz.add(eje)
  } else raiz.add(obj)
  m.huesos = Array.from({ length: info.huesos }, (_, i) => hueso(raiz, i))
  for (const h of m.huesos) h?.rotation.reorder('ZYX')
  const pieza = info.huesos <= CARA.pieza ? hueso(raiz, CARA.pieza) : null
  if (pieza?.parent?.name === `hueso_${CARA.de}` && m.huesos[CARA.cabeza]) {
    pieza.rotation.reorder('ZYX')
    m.cara = pieza
  }
  m.obj = obj
}

/** Fetches a model for its entry; the scene plays without one that can't be had. */
export async function cargarModelo(demo: Demo, m: ModeloVivo, cargar: Cargador): Promise<void> {
  const otra = demo.reemplazoModelo?.(m.info)
  for (const ruta of [otra, m.info.glb]) {
    if (!ruta) continue
    try {
      vestir(m, await cargar(ruta))
      break
    } catch (e) {
      console.warn(`demo ${demo.sector}: no cargó ${ruta}`, mensajeDe(e))
    }
  }
  if (!m.obj) return
  const faltan = m.huesos.filter(h => !h).length
  if (demo.verbose && faltan)
    console.warn(`demo ${demo.sector}: ${m.info.nombre} sin ${faltan} de ${m.n} huesos en el glb`)
  demo.o.alCrearModelo?.(m.obj, m.info)
}

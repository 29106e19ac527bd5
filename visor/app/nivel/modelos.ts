// Loads models: one download for each path, a bounded queue, retries, and a fresh copy for every call.
import { Mesh, type Object3D } from 'three'
import { GLTFLoader } from 'three/addons/loaders/GLTFLoader.js'
import { clone } from 'three/addons/utils/SkeletonUtils.js'
import { abrirModelo, leyendoModelo, registrarCargador } from '../../compartidos'
import { malaRespuesta, NoLlega } from '../../comun/archivo'
import { traerModelo } from '../../rendimiento'
import { TACTIL } from '../escena_base'
import { armarModelo } from './armar_modelo'
import { aplicarLuz, preparar, soltarMateriales, soltarTexturasSueltas } from './materiales'
import { olvidarTexturas, sinRepetir, texturasDe } from './texturas_glb'

/** Seconds of wait before each further attempt. */
const ESPERAS = [1, 2, 3]
const DESCARGAS = TACTIL ? 4 : 6

type Paso = (raiz: Object3D, url: string) => void | Promise<void>

/**
 * What happens to a model when it is first downloaded, in this order. Each step relies on the ones
 * before it: merged meshes inherit the faces, materials know whether their mesh is merged.
 */
export const PREPARACION: {
  caras: Paso | null
  unir: Paso | null
  suavizar: Paso | null
  personajes: Paso | null
} = { caras: null, unir: null, suavizar: null, personajes: null }

/** Tells that these models come together. Answers with the arrival of each: `puestos` end later, and however it ends. */
export const juntos = {
  avisar: null as
    | ((urls: readonly string[], puestos: readonly Promise<unknown>[]) => Promise<unknown>[])
    | null,
}

/** What happens to every copy that is handed out, given the model it was copied from. */
export const COPIA: ((copia: Object3D, original: Object3D) => void)[] = []

/** Told of every model whose geometry is about to be freed. */
export const alLiberar: ((raiz: Object3D) => void)[] = []

const gltf = new GLTFLoader().register(sinRepetir)
const cache = new Map<string, Promise<Object3D>>()

let enCurso = 0
const cola: (() => void)[] = []

async function conTurno<T>(tarea: () => Promise<T>): Promise<T> {
  if (enCurso >= DESCARGAS) await new Promise<void>(si => cola.push(si))
  enCurso++
  try {
    return await tarea()
  } finally {
    enCurso--
    cola.shift()?.()
  }
}

const dormir = (s: number) => new Promise(si => setTimeout(si, s * 1000))

/** The worker sends a picture only with the first model that shows it: textures are made as the answers come. */
async function pedir(url: string) {
  const r = await traerModelo(url)
  return { ...r, texturas: r.modelo && texturasDe(r.modelo, r.imagenes ?? []) }
}

/** On their way already, by their addresses. */
const adelantados = new Map<string, ReturnType<typeof pedir>>()

/** Begins to fetch models that will be asked for in a moment. */
export function adelantarModelos(urls: readonly string[]): void {
  for (const url of urls) if (!cache.has(url)) adelantados.set(`assets/${url}`, pedir(`assets/${url}`))
}

async function leer(url: string): Promise<Object3D> {
  const pedido = adelantados.get(url) ?? pedir(url)
  adelantados.delete(url)
  const { falta, bytes, modelo, numeros, texturas } = await pedido
  if (falta !== undefined) throw malaRespuesta(falta)
  if (modelo && numeros && texturas) return armarModelo(modelo, numeros, texturas)
  return abrirModelo(url, gltf, bytes)
}

async function descargar(url: string): Promise<Object3D> {
  for (let intento = 0; ; intento++) {
    try {
      return await conTurno(() => leer(`assets/${url}`))
    } catch (e) {
      // What came damaged, or isn't in the pack, would be the same once more.
      if (!(e instanceof NoLlega) || intento >= ESPERAS.length) throw e
      await dormir(ESPERAS[intento])
    }
  }
}

async function traer(url: string): Promise<Object3D> {
  const raiz = await descargar(url)
  await PREPARACION.caras?.(raiz, url)
  await PREPARACION.unir?.(raiz, url)
  preparar(raiz)
  await PREPARACION.suavizar?.(raiz, url)
  await PREPARACION.personajes?.(raiz, url)
  raiz.updateMatrixWorld(true)
  return raiz
}

/** The stage that asked for a model has gone before it came. */
export class LlegaTarde extends Error {}

/** Weapon models stay from stage to stage: the player carries them along. */
const seQueda = (url: string) => url.startsWith('armas/')

/** One more with every change of stage. */
let epoca = 0
/** Why a part of this stage is missing that the pack has. */
let perdido: NoLlega | null = null

/** A part of the stage couldn't be built. */
export function anotarPerdida(e: unknown): void {
  if (e instanceof NoLlega) perdido = e
}

export const olvidarPerdidas = (): void => {
  perdido = null
}

/**
 * A stage does without what the pack doesn't have. Without what only the network has kept back it would be a trap: throws
 * if there is any.
 */
export function exigirModelos(): void {
  if (perdido) throw perdido
}

/** A fresh copy of the model at `url`, relative to `assets/`. Rejects when its stage has gone meanwhile. */
export async function cargar(url: string): Promise<Object3D> {
  const pedida = epoca
  let original = cache.get(url)
  if (!original) {
    original = leyendoModelo(url, () => traer(url))
    cache.set(url, original)
    original.catch(() => {
      if (cache.get(url) === original) cache.delete(url)
    })
  }
  const raiz = await original.catch((e: unknown) => {
    if (pedida === epoca) anotarPerdida(e)
    throw e
  })
  if (pedida !== epoca && !seQueda(url)) throw new LlegaTarde(url)
  const copia = clone(raiz)
  aplicarLuz(copia)
  for (const paso of COPIA) paso(copia, raiz)
  return copia
}
registrarCargador(cargar)

function soltar(url: string, original: Promise<Object3D>): void {
  cache.delete(url)
  original.then(
    raiz => {
      for (const fn of alLiberar) fn(raiz)
      raiz.traverse(o => {
        if (o instanceof Mesh) o.geometry.dispose()
      })
      soltarMateriales(raiz)
    },
    () => {},
  )
}

/** Frees one model of which no copy is shown any more. */
export function liberarModelo(url: string): void {
  const original = cache.get(url)
  if (original && !seQueda(url)) soltar(url, original)
}

/** Frees what the last stage loaded. */
export function liberarCache(): void {
  epoca++
  olvidarPerdidas()
  adelantados.clear()
  olvidarTexturas()
  soltarTexturasSueltas()
  for (const [url, original] of cache) {
    if (!seQueda(url)) soltar(url, original)
  }
}

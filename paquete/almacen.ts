// Where packs lie on the device. A pack is up to three files in the origin's private folder: `<id>.zip`, its
// unpacked media `<id>.medios`, and `<id>.indice`, which is written last: without a sound one the pack is a part
// that can be gone on with, and `<id>.nombre` says which file it came from. Which pack is played is one small record
// in a cache. A browser that is ended while it writes the record may lose it: then it is found again from the packs.
import { Indice } from './indice'

const CARPETA = 'paquetes'
const ESTADO = 'hw-estado'

/** Held by the one import that may run. */
export const CERROJO_IMPORTAR = 'hw-importar'
/** Shared by the pages that play from a pack; a pack is deleted only under the exclusive one. */
export const cerrojoDe = (id: string) => `hw-paquete-${id}`

export interface Activo {
  id: string
  /** The address that it was downloaded from. */
  url?: string
}

/** The record's key; it is never fetched. */
const claveEstado = () => `${location.origin}/hw-estado/paquete`

export async function leerActivo(): Promise<Activo | null> {
  if (typeof caches === 'undefined') return null
  try {
    const r = await caches.match(claveEstado(), { cacheName: ESTADO })
    const d: unknown = r ? await r.json() : null
    if (!d || typeof d !== 'object' || !('id' in d) || typeof d.id !== 'string') return null
    return 'url' in d && typeof d.url === 'string' ? { id: d.id, url: d.url } : { id: d.id }
  } catch {
    return null
  }
}

export async function ponerActivo(activo: Activo | null): Promise<void> {
  const cache = await caches.open(ESTADO)
  if (activo) await cache.put(claveEstado(), new Response(JSON.stringify(activo)))
  else await cache.delete(claveEstado())
}

export async function carpeta(): Promise<FileSystemDirectoryHandle> {
  return (await navigator.storage.getDirectory()).getDirectoryHandle(CARPETA, { create: true })
}

/** One file of a pack, to be read; throws when it is gone. */
export const leerArchivo = async (dir: FileSystemDirectoryHandle, nombre: string): Promise<File> =>
  (await dir.getFileHandle(nombre)).getFile()

/** A pack's name begins with its size. */
const bytesDe = (id: string) => Number.parseInt(id, 10)

/** All of it is here, and an index that can be read. */
export async function estaEntero(id: string): Promise<boolean> {
  try {
    const dir = await carpeta()
    new Indice(await (await leerArchivo(dir, `${id}.indice`)).arrayBuffer())
    return (await leerArchivo(dir, `${id}.zip`)).size === bytesDe(id)
  } catch {
    return false
  }
}

/** Finds the whole pack that came last, and writes the lost record anew. */
async function recuperarActivo(): Promise<Activo | null> {
  const dir = await carpeta()
  let mejor: Activo | null = null
  let cuando = 0
  for (const id of (await guardados(dir)).keys()) {
    if (!(await estaEntero(id))) continue
    const { lastModified } = await leerArchivo(dir, `${id}.indice`)
    if (mejor && lastModified <= cuando) continue
    mejor = { id }
    cuando = lastModified
  }
  if (mejor) await ponerActivo(mejor)
  return mejor
}

/** The pack to play from. Called under `CERROJO_IMPORTAR`. */
export async function activoEntero(): Promise<Activo | null> {
  const activo = await leerActivo()
  return activo && (await estaEntero(activo.id)) ? activo : recuperarActivo()
}

/** The pack to play from. While another one is being brought, only the record counts. */
export async function buscarActivo(): Promise<Activo | null> {
  const activo = await leerActivo()
  if (activo && (await estaEntero(activo.id))) return activo
  try {
    return await navigator.locks.request(CERROJO_IMPORTAR, { ifAvailable: true }, libre =>
      libre ? activoEntero() : null,
    )
  } catch {
    // Nothing can be kept here.
    return null
  }
}

/** Every pack on the device, whole or in part, with its files. */
async function guardados(dir: FileSystemDirectoryHandle): Promise<Map<string, string[]>> {
  const r = new Map<string, string[]>()
  for await (const nombre of dir.keys()) {
    const id = nombre.replace(/\.\w+$/, '')
    r.set(id, [...(r.get(id) ?? []), nombre])
  }
  return r
}

/**
 * Deletes the packs that nobody plays from, but for those named. Called under `CERROJO_IMPORTAR`.
 * `partes` says whether interrupted copies go too.
 */
export async function borrarOtros(menos: readonly (string | undefined)[], partes: boolean): Promise<void> {
  const dir = await carpeta()
  for (const id of (await guardados(dir)).keys()) {
    if (menos.includes(id) || (!partes && !(await estaEntero(id)))) continue
    await navigator.locks.request(cerrojoDe(id), { ifAvailable: true }, async libre => {
      if (libre) await borrarArchivos(id)
    })
  }
}

export async function borrarArchivos(id: string): Promise<void> {
  const dir = await carpeta()
  for (const fin of ['indice', 'medios', 'zip', 'nombre'])
    await dir.removeEntry(`${id}.${fin}`).catch(() => {})
}

/** Bytes of a pack on the device. */
export async function pesoDe(id: string): Promise<number> {
  const dir = await carpeta()
  const archivos = (await guardados(dir)).get(id) ?? []
  const pesos = await Promise.all(archivos.map(a => leerArchivo(dir, a).then(f => f.size)))
  return pesos.reduce((a, b) => a + b, 0)
}

/** Tidies up at start: an old pack stays while another page plays from it. */
export async function ordenar(): Promise<void> {
  await navigator.locks.request(CERROJO_IMPORTAR, { ifAvailable: true }, async libre => {
    const activo = libre && (await activoEntero())
    if (activo) await borrarOtros([activo.id], false)
  })
}

/** A copy that was cut off and waits to be gone on with. */
export interface Parte {
  /** The file that it came from; empty when that isn't known. */
  nombre: string
  hecho: number
  total: number
}

export async function buscarParte(): Promise<Parte | null> {
  try {
    const dir = await carpeta()
    for (const [id, archivos] of await guardados(dir)) {
      if (!archivos.includes(`${id}.zip`) || (await estaEntero(id))) continue
      const hecho = (await leerArchivo(dir, `${id}.zip`)).size
      const nombre = await leerArchivo(dir, `${id}.nombre`).then(
        f => f.text(),
        () => '',
      )
      if (hecho) return { nombre, hecho, total: bytesDe(id) }
    }
  } catch {
    // Nothing can be kept here, nor has been.
  }
  return null
}

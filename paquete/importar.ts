// Brings a pack onto the device. The order of the steps keeps the old pack playable until the new one is
// whole, and lets an interrupted copy go on where it stopped.
import {
  type Activo,
  borrarArchivos,
  borrarOtros,
  CERROJO_IMPORTAR,
  carpeta,
  cerrojoDe,
  leerActivo,
  leerArchivo,
  pesoDe,
  ponerActivo,
} from './almacen'
import { FalloPaquete } from './fallo'
import type { Fuente } from './fuente'
import { escribirIndice, type Ficha, LUGAR } from './indice'
import { esMedio } from './nombres'
import { CABECERA, type Entrada, inicioDatos, leerTabla, type Tabla } from './tabla'

const BLOQUE = 8 << 20
/** Bytes that are read at once while the copy is checked. */
const VENTANA = 64 << 10
/** Milliseconds in which the pages that play from the old pack must have closed it. */
const ESPERA_CIERRE = 10_000

/** Synchronous access to a file; only dedicated workers have it. */
interface Mango {
  read(a: Uint8Array, op: { at: number }): number
  write(a: Uint8Array, op: { at: number }): number
  truncate(n: number): void
  getSize(): number
  flush(): void
  close(): void
}
declare global {
  interface FileSystemFileHandle {
    createSyncAccessHandle?(): Promise<Mango>
  }
}

export interface ContextoImportar {
  /** Address that the pack is downloaded from. */
  url?: string
  /** The player agreed to lose the old pack first. */
  borrarViejo: boolean
  /** Aborted when the player cancels. */
  señal: AbortSignal
  progreso(hecho: number, total: number): void
  /** Another tab copies a pack; this one waits for its turn. */
  enEspera(): void
  /** The old pack is off: who plays from it must let it go. */
  soltarViejo(): void
}

/** Answers the pack's name, and whether it is another one than before. */
export async function importar(
  fuente: Fuente,
  ctx: ContextoImportar,
): Promise<{ id: string; cambio: boolean }> {
  if (!navigator.storage?.getDirectory || !navigator.locks) throw new FalloPaquete('lugar')
  const tabla = await leerTabla(fuente)
  const turno = () => guardar(fuente, tabla, ctx)
  const hecho = await navigator.locks.request(CERROJO_IMPORTAR, { ifAvailable: true }, libre =>
    libre ? turno() : null,
  )
  if (hecho) return hecho
  ctx.enEspera()
  return navigator.locks.request(CERROJO_IMPORTAR, { signal: ctx.señal }, turno)
}

async function guardar(fuente: Fuente, tabla: Tabla, ctx: ContextoImportar) {
  const { id } = tabla
  const nuevo: Activo = ctx.url ? { id, url: ctx.url } : { id }
  let viejo = await leerActivo()
  if (viejo?.id === id && (await estaEntero(fuente, id))) {
    if (viejo.url !== nuevo.url) await ponerActivo(nuevo)
    return { id, cambio: false }
  }
  // A copy that was begun with another file isn't gone on with.
  await borrarOtros([id, viejo?.id], true)
  const medios = tabla.entradas.filter(e => e.comprimido && esMedio(e.nombre))
  const total = fuente.bytes + medios.reduce((n, e) => n + e.bytes, 0)
  if (viejo && viejo.id !== id && ctx.borrarViejo) {
    await quitar(viejo, ctx)
    viejo = null
  }
  /** `faltan` more bytes are needed: would the old pack's room do? */
  const sinLugar = async (faltan: number) =>
    new FalloPaquete('espacio', {
      faltan,
      cabeSinViejo: !!viejo && viejo.id !== id && (await pesoDe(viejo.id)) >= faltan,
    })
  const { quota = 0, usage = 0 } = await navigator.storage.estimate()
  const faltan = total - (await pesoDe(id)) - (quota - usage)
  if (quota && faltan > 0) throw await sinLugar(faltan)
  const dir = await carpeta()
  await dir.removeEntry(`${id}.indice`).catch(() => {})
  try {
    const fichas = await copiar(dir, fuente, tabla, medios, total, ctx)
    await escribir(dir, `${id}.indice`, m => escribirTodo(m, new Uint8Array(escribirIndice(fichas)), 0))
    await ponerActivo(nuevo)
  } catch (e) {
    if (e instanceof FalloPaquete && (e.codigo === 'cancelado' || e.codigo === 'abrir')) throw e
    // Browsers don't tell of a full disk before they write.
    const lleno = e instanceof DOMException && e.name === 'QuotaExceededError'
    const fallo = lleno ? await sinLugar(total - (await pesoDe(id))) : e
    await borrarArchivos(id)
    throw fallo instanceof FalloPaquete ? fallo : new FalloPaquete('mover')
  }
  await borrarOtros([id], true)
  return { id, cambio: true }
}

async function estaEntero(fuente: Fuente, id: string): Promise<boolean> {
  try {
    const dir = await carpeta()
    await leerArchivo(dir, `${id}.indice`)
    return (await leerArchivo(dir, `${id}.zip`)).size === fuente.bytes
  } catch {
    return false
  }
}

async function quitar(viejo: Activo, ctx: ContextoImportar): Promise<void> {
  await ponerActivo(null)
  ctx.soltarViejo()
  const señal = AbortSignal.timeout(ESPERA_CIERRE)
  try {
    await navigator.locks.request(cerrojoDe(viejo.id), { signal: señal }, () => borrarArchivos(viejo.id))
  } catch {
    await ponerActivo(viejo)
    throw new FalloPaquete('espacio', {
      texto: 'Otra pestaña usa el paquete anterior. Cerrala y elegí el nuevo otra vez.',
    })
  }
}

async function escribir<T>(
  dir: FileSystemDirectoryHandle,
  nombre: string,
  hacer: (m: Mango) => T | Promise<T>,
): Promise<T> {
  const archivo = await dir.getFileHandle(nombre, { create: true })
  if (!archivo.createSyncAccessHandle) throw new FalloPaquete('lugar')
  let mango: Mango | null = null
  // The file of a page that was just closed stays locked for a moment.
  for (let vez = 0; !mango; vez++)
    try {
      mango = await archivo.createSyncAccessHandle()
    } catch (e) {
      if (vez === 20) throw e
      await new Promise(f => setTimeout(f, 100))
    }
  try {
    const r = await hacer(mango)
    mango.flush()
    return r
  } finally {
    mango.close()
  }
}

function escribirTodo(m: Mango, datos: Uint8Array, en: number): void {
  if (m.write(datos, { at: en }) !== datos.length) throw new FalloPaquete('mover')
}

/** Copies the pack, checks the copy, unpacks its media, and answers where every file lies. */
async function copiar(
  dir: FileSystemDirectoryHandle,
  fuente: Fuente,
  { id, entradas }: Tabla,
  medios: readonly Entrada[],
  total: number,
  ctx: ContextoImportar,
): Promise<Ficha[]> {
  const seguir = (hecho: number) => {
    if (ctx.señal.aborted) throw new FalloPaquete('cancelado')
    ctx.progreso(hecho, total)
  }
  return escribir(dir, `${id}.zip`, async zip => {
    await copiarBloques(zip, fuente, seguir)
    const fichas = await ubicar(zip, fuente, entradas)
    if (!medios.length) return fichas
    const sueltos = new Set(medios.map(e => e.nombre))
    await escribir(dir, `${id}.medios`, async m => {
      m.truncate(0)
      let fin = 0
      for (const f of fichas) {
        if (!sueltos.has(f.nombre)) continue
        const desde = fin
        fin = await soltarMedio(zip, f, m, fin, n => seguir(fuente.bytes + n))
        Object.assign(f, { lugar: LUGAR.medios, desde, largo: f.bytes })
      }
    })
    return fichas
  })
}

async function copiarBloques(zip: Mango, fuente: Fuente, seguir: (hecho: number) => void): Promise<void> {
  const total = fuente.bytes
  if (zip.getSize() > total) zip.truncate(0)
  let hecho = Math.floor(zip.getSize() / BLOQUE) * BLOQUE
  // The end of a part may not have reached the disk when the device went off.
  while (hecho > 0 && !(await mismoBloque(zip, fuente, hecho - BLOQUE))) hecho -= BLOQUE
  const leer = (desde: number) => {
    const r = fuente.leer(desde, Math.min(BLOQUE, total - desde))
    // Whoever waits for it sees the failure; without anybody it means nothing.
    r.catch(() => {})
    return r
  }
  let proximo = hecho < total ? leer(hecho) : null
  while (proximo) {
    seguir(hecho)
    const bloque = await proximo
    const fin = hecho + bloque.length
    // The next block is read while this one is written.
    proximo = fin < total ? leer(fin) : null
    escribirTodo(zip, bloque, hecho)
    hecho = fin
  }
  seguir(total)
  zip.flush()
  if (zip.getSize() !== total) throw new FalloPaquete('mover')
}

async function mismoBloque(zip: Mango, fuente: Fuente, desde: number): Promise<boolean> {
  const origen = await fuente.leer(desde, BLOQUE)
  const copia = new Uint8Array(origen.length)
  zip.read(copia, { at: desde })
  const [a, b] = [origen, copia].map(x => new BigUint64Array(x.buffer, 0, x.length >> 3))
  return a!.every((v, i) => v === b![i])
}

/** Reads every file's own header from the copy: it says where the data begins, and proves the copy. */
async function ubicar(zip: Mango, fuente: Fuente, entradas: readonly Entrada[]): Promise<Ficha[]> {
  // Small files lie close together, so that one read serves many of them.
  const ventana = new Uint8Array(VENTANA)
  let inicio = 0
  let leidos = 0
  const fichas: Ficha[] = []
  for (const e of entradas) {
    if (e.cabecera < inicio || e.cabecera + CABECERA > inicio + leidos) {
      inicio = e.cabecera
      leidos = zip.read(ventana, { at: inicio })
    }
    const cabecera = ventana.subarray(e.cabecera - inicio, Math.min(leidos, e.cabecera - inicio + CABECERA))
    const desde = inicioDatos(cabecera, e.cabecera)
    if (desde === null || desde + e.largo > fuente.bytes) {
      const origen = await fuente.leer(e.cabecera, CABECERA)
      throw new FalloPaquete(origen.every((b, i) => b === cabecera[i]) ? 'formato' : 'mover')
    }
    const lugar = e.comprimido ? LUGAR.comprimido : LUGAR.tal
    fichas.push({ nombre: e.nombre, lugar, desde, largo: e.largo, bytes: e.bytes })
  }
  return fichas
}

/** Unpacks one file of audio or video behind the others; answers where it ends. */
async function soltarMedio(
  zip: Mango,
  f: Ficha,
  salida: Mango,
  en: number,
  seguir: (hecho: number) => void,
): Promise<number> {
  let leido = 0
  const crudo = new ReadableStream<Uint8Array<ArrayBuffer>>({
    pull(control) {
      if (leido === f.largo) return control.close()
      const trozo = new Uint8Array(Math.min(1 << 20, f.largo - leido))
      zip.read(trozo, { at: f.desde + leido })
      leido += trozo.length
      control.enqueue(trozo)
    },
  })
  const lector = crudo.pipeThrough(new DecompressionStream('deflate-raw')).getReader()
  let fin = en
  for (;;) {
    const trozo = await lector.read().catch(() => {
      throw new FalloPaquete('formato')
    })
    if (trozo.done) break
    if (fin + trozo.value.length > en + f.bytes) throw new FalloPaquete('formato')
    seguir(fin)
    escribirTodo(salida, trozo.value, fin)
    fin += trozo.value.length
  }
  if (fin !== en + f.bytes) throw new FalloPaquete('formato')
  return fin
}

// Brings a pack onto the device. The order of the steps keeps the old pack playable until the new one is whole and
// proved, and lets an interrupted copy go on where it stopped.
import {
  type Activo,
  activoEntero,
  borrarArchivos,
  borrarOtros,
  CERROJO_IMPORTAR,
  carpeta,
  cerrojoDe,
  estaEntero,
  pesoDe,
  ponerActivo,
} from './almacen'
import { conVentana, copiarZip, escribir, reemplazar, soltarMedios } from './disco'
import { FalloPaquete } from './fallo'
import type { Fuente } from './fuente'
import { escribirIndice, type Ficha, LUGAR } from './indice'
import { esMedio } from './nombres'
import { revisarEntrada } from './revisar'
import { type Entrada, leerTabla, type Tabla } from './tabla'

/** Milliseconds in which the pages that play from the old pack must have closed it. */
const ESPERA_CIERRE = 10_000
/** Browsers take room in steps of this size, so that much must be free beyond a pack's own. */
const MARGEN = 128 << 20

export interface ContextoImportar {
  /** Address that the pack is downloaded from. */
  url?: string
  /** Name of the file, for the player who comes back to a copy that was cut off. */
  nombre: string
  /** The player agreed to lose the old pack first. */
  borrarViejo: boolean
  /** Aborted when the player cancels. */
  señal: AbortSignal
  /** `viejos`: bytes that were there before, or of a pack that is being proved. */
  progreso(hecho: number, total: number, viejos: boolean): void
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
  const { id, entradas } = tabla
  const nuevo: Activo = ctx.url ? { id, url: ctx.url } : { id }
  let viejo = await activoEntero()
  const cambio = viejo?.id !== id
  const medios = entradas.filter(e => e.comprimido && esMedio(e.nombre))
  const total = fuente.bytes + medios.reduce((n, e) => n + e.bytes, 0)
  const seguir = (hecho: number, viejos = false) => {
    if (ctx.señal.aborted) throw new FalloPaquete('cancelado')
    ctx.progreso(hecho, total, viejos)
  }
  // A copy that was begun with another file isn't gone on with.
  await borrarOtros([id, viejo?.id], true)

  /** `faltan` more bytes are needed: would the old pack's room do? */
  const sinLugar = async (faltan: number) =>
    new FalloPaquete('espacio', {
      faltan,
      cabeSinViejo: !!viejo && cambio && (await pesoDe(viejo.id)) >= faltan + MARGEN,
    })
  // Some browsers can't say: then a full device is noticed while writing.
  const { quota = 0, usage = 0 } = (await navigator.storage.estimate?.()) ?? {}
  const faltan = quota ? total - (await pesoDe(id)) - (quota - usage) : 0
  if (viejo && cambio && ctx.borrarViejo) {
    const fallo = await sinLugar(faltan)
    if (!fallo.detalle.cabeSinViejo) throw fallo
    // Nothing is given up for a pack that turns out to be damaged. A download can't be proved before it is here.
    if (!ctx.url) await probar(fuente, entradas, seguir)
    await quitar(viejo, ctx)
    viejo = null
  } else if (faltan > 0) throw await sinLugar(faltan)

  const dir = await carpeta()
  const entero = await estaEntero(id)
  if (!entero) await dir.removeEntry(`${id}.indice`).catch(() => {})
  try {
    if (!entero) await reemplazar(dir, `${id}.nombre`, new TextEncoder().encode(ctx.nombre))
    const fichas = await copiar(dir, fuente, tabla, medios, seguir)
    // From here on it is a whole pack, whatever happens.
    await reemplazar(dir, `${id}.indice`, new Uint8Array(escribirIndice(fichas)))
    if (cambio || viejo?.url !== nuevo.url) await ponerActivo(nuevo)
  } catch (e) {
    if (e instanceof FalloPaquete && QUEDA.has(e.codigo)) throw e
    // Browsers don't tell of a full disk before they write.
    const lleno = e instanceof DOMException && e.name === 'QuotaExceededError'
    const fallo = lleno ? await sinLugar(Math.max(0, total - (await pesoDe(id)))) : e
    // What can be played stays, even if it couldn't be mended.
    if (cambio) await borrarArchivos(id)
    throw fallo instanceof FalloPaquete ? fallo : new FalloPaquete('mover')
  }
  await dir.removeEntry(`${id}.nombre`).catch(() => {})
  await borrarOtros([id], true)
  return { id, cambio }
}

/** After these the part stays: the same pack goes on with it. */
const QUEDA: ReadonlySet<FalloPaquete['codigo']> = new Set(['cancelado', 'abrir', 'dañado'])

/** Copies the pack, proves the copy, unpacks its media, and answers where every file lies. */
const copiar = (
  dir: FileSystemDirectoryHandle,
  fuente: Fuente,
  { id, entradas }: Tabla,
  medios: readonly Entrada[],
  seguir: (hecho: number, viejos?: boolean) => void,
): Promise<Ficha[]> =>
  escribir(dir, `${id}.zip`, async zip => {
    const inicios = await copiarZip(zip, fuente, entradas, seguir)
    const fichas = new Map<Entrada, Ficha>()
    for (const e of entradas) {
      const { nombre, largo, bytes } = e
      const lugar = e.comprimido ? LUGAR.comprimido : LUGAR.tal
      fichas.set(e, { nombre, lugar, desde: inicios.get(e)!, largo, bytes })
    }
    const sueltas = new Map(medios.map(e => [e, fichas.get(e)!]))
    if (sueltas.size)
      await escribir(dir, `${id}.medios`, m => soltarMedios(zip, m, sueltas, n => seguir(fuente.bytes + n)))
    return [...fichas.values()]
  })

/** Proves the pack where it lies, before anything is written. */
async function probar(
  fuente: Fuente,
  entradas: readonly Entrada[],
  seguir: (hecho: number, viejos: boolean) => void,
): Promise<void> {
  const leer = conVentana((desde, largo) => fuente.leer(desde, Math.min(largo, fuente.bytes - desde)))
  for (const e of [...entradas].sort((a, b) => a.cabecera - b.cabecera)) {
    seguir(e.cabecera, true)
    if ((await revisarEntrada(leer, e)) === null) throw new FalloPaquete('dañado', { archivo: e.nombre })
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
      texto: {
        en: 'Another tab uses the old pack. Close it and choose the new one again.',
        es: 'Otra pestaña usa el paquete anterior. Ciérrala y elige el nuevo otra vez.',
      },
    })
  }
}

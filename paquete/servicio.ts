// The pages' side of the service worker: registers it, talks to it, and finds out who answers `assets/`.
import { buscarActivo } from './almacen'
import type { AvisoServicio, EstadoServicio, PedidoServicio } from './mensajes'

/** Milliseconds until a silent worker counts as absent. */
const PACIENCIA = 10_000

export type Casa = 'navegador' | 'telefono' | 'casco'

/** Who hosts the pages: a browser, the phone shell or the headset shell. */
export const casa = (): Casa =>
  'QVRCasco' in window ? 'casco' : window.QVRApp?.elegirArchivo ? 'telefono' : 'navegador'

/** Sources that are served while somebody works on them have no worker: nothing old is ever answered. */
const serviciosAqui = () => 'serviceWorker' in navigator && isSecureContext && !import.meta.env.DEV

/** Only a worker sees whether files can be written. Where none answers, the import will say what is wrong. */
function preguntarHilo(): Promise<boolean> {
  const hilo = new Worker(new URL('./puede_hilo.ts', import.meta.url), { type: 'module' })
  return new Promise<boolean>(si => {
    hilo.onmessage = (e: MessageEvent<boolean>) => si(e.data)
    hilo.onerror = () => si(true)
    setTimeout(si, PACIENCIA, true)
  }).finally(() => hilo.terminate())
}
let escribe: Promise<boolean> | null = null

/** Whether a pack can be kept here. Private windows may refuse, and addresses without https. */
export async function puedeGuardar(): Promise<boolean> {
  if (casa() !== 'navegador' || !serviciosAqui() || !navigator.locks) return false
  try {
    await navigator.storage.getDirectory()
    escribe ??= preguntarHilo()
    return await escribe
  } catch {
    return false
  }
}

const conPlazo = <T>(p: Promise<T>): Promise<T | null> =>
  Promise.race([p, new Promise<null>(f => setTimeout(f, PACIENCIA, null))])

/** Registers the worker of the site at `raiz` and answers it once it runs; null where there is none. */
export async function iniciarServicio(raiz: URL): Promise<ServiceWorker | null> {
  if (import.meta.env.DEV) await olvidarServicio(raiz)
  if (!serviciosAqui() || casa() === 'casco') return null
  try {
    const sw = new URL(casa() === 'telefono' ? 'sw.js?sin-paquete' : 'sw.js', raiz)
    const registro = await navigator.serviceWorker.register(sw)
    return await conPlazo(activo(registro))
  } catch {
    return null
  }
}

/** The built site was served from this address before. */
async function olvidarServicio(raiz: URL): Promise<void> {
  const registro = await navigator.serviceWorker?.getRegistration(raiz)
  if (!registro?.scope.startsWith(raiz.href)) return
  await registro.unregister()
  if (navigator.serviceWorker.controller) location.reload()
}

function activo(registro: ServiceWorkerRegistration): Promise<ServiceWorker | null> {
  const sw = registro.active ?? registro.waiting ?? registro.installing
  if (!sw || sw.state === 'activated') return Promise.resolve(sw)
  return new Promise(f => {
    sw.addEventListener('statechange', () => {
      if (sw.state === 'activated') f(sw)
      else if (sw.state === 'redundant') f(null)
    })
  })
}

const decir = (sw: ServiceWorker, m: PedidoServicio, puertos: Transferable[] = []) =>
  sw.postMessage(m, puertos)

/** Makes the worker answer this page's requests. After a forced reload it doesn't by itself. */
export async function tomarControl(sw: ServiceWorker): Promise<void> {
  if (navigator.serviceWorker.controller) return
  const tomado = new Promise(f =>
    navigator.serviceWorker.addEventListener('controllerchange', f, { once: true }),
  )
  decir(sw, { tipo: 'reclamar' })
  await conPlazo(tomado)
}

export function preguntarEstado(sw: ServiceWorker): Promise<EstadoServicio | null> {
  const { port1, port2 } = new MessageChannel()
  const respuesta = new Promise<EstadoServicio>(f => {
    port1.onmessage = (e: MessageEvent<EstadoServicio>) => f(e.data)
  })
  decir(sw, { tipo: 'estado' }, [port2])
  return conPlazo(respuesta)
}

/** Another pack is active: the worker reads it and tells every page. */
export const avisarCambio = (sw: ServiceWorker): void => decir(sw, { tipo: 'paquete' })

export function alAvisar(fn: (m: AvisoServicio) => void): void {
  navigator.serviceWorker.addEventListener('message', (e: MessageEvent<AvisoServicio>) => fn(e.data))
  navigator.serviceWorker.startMessages()
}

/** Whether `assets/` answers. Some hosts answer a missing file with a page, so the content counts. */
export async function respondePaquete(raiz: URL): Promise<boolean> {
  try {
    const r = await fetch(new URL('visor/assets/paquete.json', raiz), { cache: 'no-store' })
    const d: unknown = r.ok ? await r.json() : null
    return !!d && typeof d === 'object' && 'formato' in d && d.formato === 'hw-paquete'
  } catch {
    return false
  }
}

/** Whether there is something to play, on the device or from the host. */
export const hayPaquete = async (raiz: URL): Promise<boolean> =>
  (casa() === 'navegador' && (await buscarActivo()) !== null) || respondePaquete(raiz)

/** The pack that the site itself offers, from its offline manifest. */
export async function ofertaDelSitio(raiz: URL): Promise<{ url: URL; bytes: number } | null> {
  try {
    const d: unknown = await (await fetch(new URL('sin_senal.json', raiz), { cache: 'no-store' })).json()
    const p: unknown = d && typeof d === 'object' && 'paquete' in d ? d.paquete : null
    if (!p || typeof p !== 'object' || !('url' in p) || !('bytes' in p)) return null
    return { url: new URL(String(p.url), raiz), bytes: Number(p.bytes) }
  } catch {
    return null
  }
}

// The service worker. It answers the pack's files below `assets/` from the pack on the device, and the
// engine's own code from a cache that belongs to one version. The browser may end it at any time, so nothing
// that matters lives in its variables.
import { PaqueteAbierto } from './abierto'
import { leerActivo } from './almacen'
import type { AvisoServicio, EstadoServicio, PedidoServicio } from './mensajes'
import { archivoPedido } from './nombres'

interface EventoVivo extends Event {
  waitUntil(p: Promise<unknown>): void
}
interface EventoPedido extends EventoVivo {
  readonly request: Request
  respondWith(r: Promise<Response>): void
}
interface EventoMensaje extends EventoVivo {
  readonly data: PedidoServicio
  readonly ports: readonly MessagePort[]
}
interface Servicio {
  readonly registration: ServiceWorkerRegistration
  readonly clients: {
    claim(): Promise<void>
    matchAll(op: { includeUncontrolled: boolean }): Promise<{ postMessage(m: AvisoServicio): void }[]>
  }
  skipWaiting(): Promise<void>
  addEventListener(tipo: 'install' | 'activate', fn: (e: EventoVivo) => void): void
  addEventListener(tipo: 'fetch', fn: (e: EventoPedido) => void): void
  addEventListener(tipo: 'message', fn: (e: EventoMensaje) => void): void
}
declare const self: Servicio
/** Written in by the build: the site's files, as paths from its root, and a hash of them all. */
declare const SITIO: { version: string; archivos: string[] }

const CODIGO = 'hw-codigo-'
const CACHE = CODIGO + SITIO.version
const RAIZ = new URL('./', location.href)
const ARCHIVOS = new Set(SITIO.archivos)
/** In a native shell the shell itself answers `assets/`. */
const SIRVE_PAQUETE = !new URLSearchParams(location.search).has('sin-paquete')
/**
 * A server on the same machine is somebody's workshop: what it answers is always newer than any copy here,
 * which only serves while that server is off.
 */
const TALLER = /^(localhost|127\.\d+\.\d+\.\d+|\[::1\])$/.test(location.hostname)

async function avisar(m: AvisoServicio): Promise<void> {
  for (const c of await self.clients.matchAll({ includeUncontrolled: true })) c.postMessage(m)
}

// ---- The engine's code ----

async function guardarCodigo(): Promise<void> {
  const cache = await caches.open(CACHE)
  await Promise.all(
    SITIO.archivos.map(async ruta => {
      const r = await fetch(new URL(ruta, RAIZ), { cache: 'no-cache' })
      if (!r.ok) throw new Error(`${ruta}: ${r.status}`)
      // A page that came by a redirect isn't accepted as an answer later.
      await cache.put(new URL(ruta, RAIZ), r.redirected ? new Response(await r.blob(), r) : r)
    }),
  )
  // A site that was being published meanwhile gave files of two versions: the next visit tries again.
  const ahora: unknown = await (await fetch(new URL('sin_senal.json', RAIZ), { cache: 'no-store' })).json()
  const version = ahora && typeof ahora === 'object' && 'version' in ahora ? ahora.version : null
  if (version !== SITIO.version) {
    await caches.delete(CACHE)
    throw new Error('the site changed while it was being kept')
  }
  if (TALLER) await self.skipWaiting()
  else if (self.registration.active) await avisar({ tipo: 'version', version: SITIO.version })
}

self.addEventListener('install', e => e.waitUntil(guardarCodigo()))

self.addEventListener('activate', e => {
  const viejos = async () => {
    for (const c of await caches.keys()) if (c.startsWith(CODIGO) && c !== CACHE) await caches.delete(c)
  }
  e.waitUntil(viejos())
})

const guardado = async (ruta: string) => (await caches.open(CACHE)).match(new URL(ruta, RAIZ))

async function codigo(ruta: string, pedido: Request): Promise<Response> {
  if (!TALLER) return (await guardado(ruta)) ?? fetch(pedido)
  return fetch(pedido).catch(async e => {
    const r = await guardado(ruta)
    if (r) return r
    throw e
  })
}

// ---- The pack ----

let abierto: Promise<PaqueteAbierto | null> | null = null

/** The promise is kept, so that requests that come together share it; a failed or empty one isn't. */
function paquete(): Promise<PaqueteAbierto | null> {
  if (abierto) return abierto
  const este = abrir()
  abierto = este
  este.then(
    p => {
      if (!p && abierto === este) abierto = null
    },
    () => {
      if (abierto === este) abierto = null
    },
  )
  return este
}

async function abrir(): Promise<PaqueteAbierto | null> {
  const activo = await leerActivo()
  if (!activo) return null
  const p = await PaqueteAbierto.abrir(activo)
  void avisar({ tipo: 'paquete', sirve: quienSirve(p) })
  return p
}

/** A pack that was downloaded from the workshop's own server is only a copy of what that server answers. */
const esCopia = (p: PaqueteAbierto) => TALLER && p.activo.url !== undefined

/** The pack that answers `assets/`, null when the host does. */
const quienSirve = (p: PaqueteAbierto | null) => (p && !esCopia(p) ? p.activo.id : null)

async function delPaquete(nombre: string, pedido: Request): Promise<Response> {
  const p = await paquete().catch(() => null)
  if (!p) return fetch(pedido)
  if (esCopia(p)) {
    const r = await fetch(pedido).catch(() => null)
    if (r) return r
  }
  return p.responder(nombre, pedido)
}

// ---- Requests and messages ----

self.addEventListener('fetch', e => {
  const { request: pedido } = e
  const url = new URL(pedido.url)
  if (!url.href.startsWith(RAIZ.href) || !/^(GET|HEAD)$/.test(pedido.method)) return
  const nombre = archivoPedido(url.pathname)
  if (nombre !== null) {
    // A pack's file never becomes a page of this site.
    if (SIRVE_PAQUETE && pedido.mode !== 'navigate') e.respondWith(delPaquete(nombre, pedido))
    return
  }
  const ruta = decodeURI(url.pathname.slice(RAIZ.pathname.length)).replace(/(^|\/)$/, '$1index.html')
  if (ARCHIVOS.has(ruta)) e.respondWith(codigo(ruta, pedido))
})

async function estado(): Promise<EstadoServicio> {
  // A page that changed the pack may have gone before it could say so.
  const activo = await leerActivo()
  const antes = await abierto?.catch(() => null)
  if (antes && antes.activo.id !== activo?.id) abierto = null
  const p = SIRVE_PAQUETE ? await paquete().catch(() => null) : null
  return {
    version: SITIO.version,
    paquete: p && { id: p.activo.id, bytes: p.bytes, archivos: p.archivos },
    sirve: quienSirve(p),
  }
}

self.addEventListener('message', e => {
  const { tipo } = e.data
  if (tipo === 'reclamar') e.waitUntil(self.clients.claim())
  else if (tipo === 'estado') e.waitUntil(estado().then(r => e.ports[0]?.postMessage(r)))
  else if (tipo === 'paquete') {
    abierto = null
    const cambiar = async () => {
      if (!(await paquete().catch(() => null))) await avisar({ tipo: 'paquete', sirve: null })
    }
    e.waitUntil(cambiar())
  }
})

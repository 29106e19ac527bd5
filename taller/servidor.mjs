// The local web server: the built site, and the sample pack's files below `visor/assets/`.
// It answers byte ranges, as media elements need them.
import { createReadStream } from 'node:fs'
import { stat } from 'node:fs/promises'
import { createServer } from 'node:http'
import { extname, join, normalize, sep } from 'node:path'

const TIPOS = {
  '.html': 'text/html; charset=utf-8',
  '.js': 'text/javascript; charset=utf-8',
  '.css': 'text/css; charset=utf-8',
  '.json': 'application/json; charset=utf-8',
  '.webmanifest': 'application/manifest+json',
  '.png': 'image/png',
  '.jpg': 'image/jpeg',
  '.svg': 'image/svg+xml',
  '.woff': 'font/woff',
  '.woff2': 'font/woff2',
  '.glb': 'model/gltf-binary',
  '.wav': 'audio/wav',
  '.m4a': 'audio/mp4',
  '.mp4': 'video/mp4',
  '.wasm': 'application/wasm',
}

/** Byte range of a request header as [first, last], null without one, false when it can't be satisfied. */
export function rango(cabecera, largo) {
  const m = /^bytes=(\d*)-(\d*)$/.exec(cabecera ?? '')
  if (!m || (m[1] === '' && m[2] === '')) return null
  const desde = m[1] === '' ? Math.max(0, largo - Number(m[2])) : Number(m[1])
  const hasta = m[1] === '' || m[2] === '' ? largo - 1 : Math.min(Number(m[2]), largo - 1)
  return desde > hasta ? false : [desde, hasta]
}

/** Sends one file below `carpeta`; answers false when there is none. */
export async function enviarArchivo(carpeta, ruta, req, res, cabeceras = {}) {
  const archivo = normalize(join(carpeta, ruta))
  if (!archivo.startsWith(carpeta + sep)) return false
  const datos = await stat(archivo).catch(() => null)
  if (!datos?.isFile()) return false
  const r = rango(req.headers.range, datos.size)
  res.setHeader('Content-Type', TIPOS[extname(archivo).toLowerCase()] ?? 'application/octet-stream')
  res.setHeader('Accept-Ranges', 'bytes')
  res.setHeader('Cache-Control', 'no-cache')
  for (const [k, v] of Object.entries(cabeceras)) res.setHeader(k, v)
  if (r === false) {
    res.writeHead(416, { 'Content-Range': `bytes */${datos.size}` }).end()
    return true
  }
  const [desde, hasta] = r ?? [0, datos.size - 1]
  res.setHeader('Content-Length', Math.max(0, hasta - desde + 1))
  if (r) res.setHeader('Content-Range', `bytes ${desde}-${hasta}/${datos.size}`)
  res.writeHead(r ? 206 : 200)
  if (req.method === 'HEAD' || datos.size === 0) res.end()
  else
    createReadStream(archivo, { start: desde, end: hasta })
      .on('error', () => res.destroy())
      .pipe(res)
  return true
}

/** Path of a request, decoded; null when it is malformed. */
export function rutaPedida(req) {
  try {
    return decodeURIComponent(new URL(req.url ?? '/', 'http://local').pathname)
  } catch {
    return null
  }
}

/** A request for a pack file: what follows the first `/assets/`. */
export const rutaPaquete = ruta => {
  const i = ruta.indexOf('/assets/')
  return i < 0 ? null : ruta.slice(i + 8)
}

/**
 * Serves the built site. `paquete` null leaves `assets/` unanswered, as a plain web host would.
 * @param {{sitio: string, paquete: string | null, puerto?: number, anfitrion?: string}} op
 * @returns {Promise<{url: string, cerrar: () => Promise<void>}>}
 */
export async function servir({ sitio, paquete, puerto = 0, anfitrion = '127.0.0.1' }) {
  const servidor = createServer(async (req, res) => {
    const ruta = rutaPedida(req)
    if (ruta === null) return void res.writeHead(400).end()
    const delPaquete = rutaPaquete(ruta)
    const hecho =
      delPaquete !== null
        ? paquete !== null && (await enviarArchivo(paquete, delPaquete, req, res))
        : await enviarArchivo(sitio, ruta.endsWith('/') ? `${ruta}index.html` : ruta, req, res)
    if (!hecho) res.writeHead(404, { 'Content-Type': 'text/plain' }).end('not found')
  })
  await new Promise((si, no) => servidor.once('error', no).listen(puerto, anfitrion, () => si()))
  const { port } = servidor.address()
  return {
    url: `http://${anfitrion.includes(':') ? `[${anfitrion}]` : anfitrion}:${port}/`,
    cerrar: () =>
      new Promise(si => {
        servidor.close(() => si())
        servidor.closeAllConnections()
      }),
  }
}

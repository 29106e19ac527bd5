// The local web server: the built site, and the sample pack's files below `visor/assets/`.
// It answers byte ranges, as media elements need them.
import { createReadStream } from 'node:fs'
import { readFile, stat } from 'node:fs/promises'
import { createServer } from 'node:http'
import { extname, join, normalize, sep } from 'node:path'
import { pipeline } from 'node:stream'
import { promisify } from 'node:util'
import { gzip } from 'node:zlib'
import { rango } from '../paquete/rango.mjs'
import { armarZip, huellaCarpeta, leerZip, pesoZip } from './zip.mjs'

export { rango }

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
  '.webm': 'video/webm',
  '.wasm': 'application/wasm',
}

/** Smaller by nature; trying again only takes time. */
const YA_CHICOS = new Set(['.png', '.jpg', '.woff', '.woff2', '.m4a', '.mp4', '.zip'])
const VALE_LA_PENA = 1024 // bytes
const comprimir = promisify(gzip)

/** Packed files by path; a changed file is packed anew. */
const comprimidos = new Map()

/** The whole file, packed, or null where that brings nothing. */
function comprimido(archivo, { size, mtimeMs }) {
  const marca = `${size} ${mtimeMs}`
  let c = comprimidos.get(archivo)
  if (c?.marca !== marca) {
    const datos = readFile(archivo).then(comprimir)
    c = { marca, datos: datos.then(d => (d.length < size * 0.9 ? d : null)) }
    comprimidos.set(archivo, c)
    c.datos.catch(() => comprimidos.delete(archivo))
  }
  return c.datos
}

/** Sends one file below `carpeta`; answers false when there is none. */
export async function enviarArchivo(carpeta, ruta, req, res, cabeceras = {}) {
  const archivo = normalize(join(carpeta, ruta))
  if (!archivo.startsWith(carpeta + sep)) return false
  const datos = await stat(archivo).catch(() => null)
  if (!datos?.isFile()) return false
  const clase = extname(archivo).toLowerCase()
  res.setHeader('Content-Type', TIPOS[clase] ?? 'application/octet-stream')
  for (const [k, v] of Object.entries(cabeceras)) res.setHeader(k, v)
  if (datos.size >= VALE_LA_PENA && !YA_CHICOS.has(clase)) {
    res.setHeader('Vary', 'Accept-Encoding')
    // A range counts the bytes of the file itself.
    const acepta = !req.headers.range && /\bgzip\b/.test(req.headers['accept-encoding'] ?? '')
    const chico = acepta ? await comprimido(archivo, datos) : null
    if (chico) {
      res.setHeader('Cache-Control', 'no-cache')
      res.writeHead(200, { 'Content-Encoding': 'gzip', 'Content-Length': chico.length })
      res.end(req.method === 'HEAD' ? undefined : chico)
      return true
    }
  }
  enviarTramo(datos.size, req, res, (start, end) => createReadStream(archivo, { start, end }))
  return true
}

/** Answers with the asked part of `largo` bytes. `leer` gives a stream of them, both ends included. */
function enviarTramo(largo, req, res, leer) {
  const r = rango(req.headers.range, largo)
  res.setHeader('Accept-Ranges', 'bytes')
  res.setHeader('Cache-Control', 'no-cache')
  if (r === false) return void res.writeHead(416, { 'Content-Range': `bytes */${largo}` }).end()
  const [desde, hasta] = r ?? [0, largo - 1]
  res.setHeader('Content-Length', Math.max(0, hasta - desde + 1))
  if (r) res.setHeader('Content-Range', `bytes ${desde}-${hasta}/${largo}`)
  res.writeHead(r ? 206 : 200)
  if (req.method === 'HEAD' || largo === 0) res.end()
  else pipeline(leer(desde, hasta), res, () => {})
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

/** Offers the sample pack as one download, so that the offline dialog has something to take. */
function ofertaPaquete(sitio, paquete) {
  let zip = null
  return {
    async manifiesto(res) {
      const texto = await readFile(join(sitio, 'sin_senal.json'), 'utf8').catch(() => null)
      if (texto === null) return false
      const { archivos } = await huellaCarpeta(paquete)
      const datos = { ...JSON.parse(texto), paquete: { url: 'paquete.zip', bytes: pesoZip(archivos) } }
      res.writeHead(200, { 'Content-Type': TIPOS['.json'], 'Cache-Control': 'no-cache' })
      res.end(JSON.stringify(datos))
      return true
    },
    async zip(req, res) {
      const { archivos, huella } = await huellaCarpeta(paquete)
      if (zip?.huella !== huella) zip = { huella, armado: armarZip(archivos) }
      const armado = await zip.armado
      res.setHeader('Content-Type', 'application/zip')
      res.setHeader('ETag', `"${huella}"`)
      enviarTramo(armado.bytes, req, res, (desde, hasta) => leerZip(armado, desde, hasta))
      return true
    },
  }
}

/**
 * Serves the built site. `paquete` null leaves `assets/` unanswered, as a plain web host would.
 * @param {{sitio: string, paquete: string | null, puerto?: number, anfitrion?: string}} op
 * @returns {Promise<{url: string, cerrar: () => Promise<void>}>}
 */
export async function servir({ sitio, paquete, puerto = 0, anfitrion = '127.0.0.1' }) {
  const oferta = paquete === null ? null : ofertaPaquete(sitio, paquete)
  const responder = (ruta, req, res) => {
    const delPaquete = rutaPaquete(ruta)
    if (delPaquete !== null) return paquete !== null && enviarArchivo(paquete, delPaquete, req, res)
    // Nobody collects telemetry here; a plain answer keeps the page's probe quiet.
    if (ruta === '/__tele') return res.writeHead(204).end()
    if (oferta && ruta === '/sin_senal.json') return oferta.manifiesto(res)
    if (oferta && ruta === '/paquete.zip') return oferta.zip(req, res)
    return enviarArchivo(sitio, ruta.endsWith('/') ? `${ruta}index.html` : ruta, req, res)
  }
  const servidor = createServer(async (req, res) => {
    const ruta = rutaPedida(req)
    if (ruta === null) return void res.writeHead(400).end()
    let hecho = false
    try {
      hecho = await responder(ruta, req, res)
    } catch (e) {
      // Files come and go while the sample pack or the site is built anew.
      console.error(`${ruta}: ${e.message}`)
    }
    if (!hecho && !res.headersSent) res.writeHead(404, { 'Content-Type': 'text/plain' }).end('not found')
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

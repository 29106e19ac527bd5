// A pack that is being served: answers requests for its files.
import { type Activo, carpeta, leerArchivo } from './almacen'
import { Indice, LUGAR } from './indice'
import { inflar } from './inflar'
import { tipoDe } from './nombres'
import { rango } from './rango.mjs'

export class PaqueteAbierto {
  private constructor(
    readonly activo: Activo,
    private readonly zip: File,
    private readonly medios: File | null,
    private readonly indice: Indice,
  ) {}

  /** Throws when the pack is gone or damaged. */
  static async abrir(activo: Activo): Promise<PaqueteAbierto> {
    const { id } = activo
    const dir = await carpeta()
    const [zip, indice, medios] = await Promise.all([
      leerArchivo(dir, `${id}.zip`),
      leerArchivo(dir, `${id}.indice`).then(f => f.arrayBuffer()),
      leerArchivo(dir, `${id}.medios`).catch(() => null),
    ])
    return new PaqueteAbierto(activo, zip, medios, new Indice(indice))
  }

  get bytes(): number {
    return this.zip.size
  }
  get archivos(): number {
    return this.indice.cuantos
  }

  /**
   * Bodies are always handed over whole, as a piece of the file or of memory: a stream would break when the
   * browser ends the worker in the middle of it.
   */
  async responder(nombre: string, pedido: Request): Promise<Response> {
    const f = this.indice.buscar(nombre)
    if (!f) return new Response(null, { status: 404 })
    const cabeceras = new Headers({
      'Content-Type': tipoDe(nombre),
      'X-Content-Type-Options': 'nosniff',
      'Accept-Ranges': 'bytes',
      'Cache-Control': 'no-store',
    })
    const r = rango(pedido.headers.get('Range'), f.bytes)
    if (r === false) {
      cabeceras.set('Content-Range', `bytes */${f.bytes}`)
      return new Response(null, { status: 416, headers: cabeceras })
    }
    const [desde, hasta] = r ?? [0, f.bytes - 1]
    if (r) cabeceras.set('Content-Range', `bytes ${desde}-${hasta}/${f.bytes}`)
    cabeceras.set('Content-Length', String(hasta - desde + 1))
    const entero =
      f.lugar === LUGAR.comprimido
        ? new Blob([await inflar(this.zip.slice(f.desde, f.desde + f.largo), f.bytes)])
        : (f.lugar === LUGAR.medios ? this.medios : this.zip)?.slice(f.desde, f.desde + f.largo)
    if (!entero) return new Response(null, { status: 404 })
    const cuerpo = r ? entero.slice(desde, hasta + 1) : entero
    return new Response(pedido.method === 'HEAD' ? null : cuerpo, {
      status: r ? 206 : 200,
      headers: cabeceras,
    })
  }
}

// The sample pack on its way to disk: a folder whose files the pages see below `assets/`.
import { mkdir, readFile, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'
import { archivosDe, exigirPropia, marcarPropia } from '../taller/carpeta.mjs'

/** One contribution to the pack. */
export type Parte = (paquete: Paquete) => void

/**
 * What each contribution wrote. Whoever builds again and again in one process loads only those modules anew that have
 * changed, so a part that is still the same function would write the same once more.
 */
const hechas = new WeakMap<Parte, Parte[]>()

export class Paquete {
  private readonly archivos = new Map<string, Uint8Array>()
  private readonly tablas = new Map<string, Record<string, unknown>>()
  /** Contributions at work, the innermost last: what they have written, and whether they looked at others. */
  private readonly enObra: { escribe: Parte[]; lee: boolean }[] = []

  /** Lets a contribution write, or writes what it did before; who reads what others write is always asked anew. */
  incluir(parte: Parte): void {
    const antes = hechas.get(parte)
    if (antes) {
      for (const escribir of antes) escribir(this)
      return
    }
    const obra = { escribe: [], lee: false }
    this.enObra.push(obra)
    parte(this)
    this.enObra.pop()
    if (!obra.lee) hechas.set(parte, obra.escribe)
  }

  private escrito(otraVez: Parte): void {
    for (const o of this.enObra) o.escribe.push(otraVez)
  }

  private leido(): void {
    for (const o of this.enObra) o.lee = true
  }

  /** `ruta` is relative to `assets/`. Writing a path twice is a mistake in the pack's program. */
  escribir(ruta: string, datos: Uint8Array | string): void {
    if (this.archivos.has(ruta)) throw new Error(`written twice: ${ruta}`)
    if (!/^[^/\\][^\\]*$/.test(ruta) || ruta.split('/').some(p => p === '' || p === '.' || p === '..'))
      throw new Error(`not a pack path: ${ruta}`)
    const bytes = typeof datos === 'string' ? new TextEncoder().encode(datos) : datos
    this.archivos.set(ruta, bytes)
    this.escrito(p => p.escribir(ruta, bytes))
  }

  json(ruta: string, valor: unknown): void {
    this.escribir(ruta, JSON.stringify(valor))
  }

  /** A line of a table to which several contribute; who comes after them writes it down. */
  anotar(tabla: string, clave: string, valor: unknown): void {
    this.tablas.set(tabla, { ...this.tablas.get(tabla), [clave]: valor })
    this.escrito(p => p.anotar(tabla, clave, valor))
  }

  tabla(nombre: string): Record<string, unknown> {
    this.leido()
    return this.tablas.get(nombre) ?? {}
  }

  /** Bytes of a file written before. */
  leer(ruta: string): Uint8Array | undefined {
    this.leido()
    return this.archivos.get(ruta)
  }

  get bytes(): number {
    return [...this.archivos.values()].reduce((n, datos) => n + datos.length, 0)
  }

  get rutas(): string[] {
    this.leido()
    return [...this.archivos.keys()].sort()
  }

  /**
   * Puts the pack into `carpeta`: unchanged files stay, files of an older pack go. Answers which ones came or went. Throws
   * when somebody else's files lie there.
   */
  async guardar(carpeta: string): Promise<string[]> {
    await exigirPropia(carpeta)
    await marcarPropia(carpeta)
    const cambios: string[] = []
    for (const ruta of await archivosDe(carpeta)) {
      if (this.archivos.has(ruta)) continue
      await rm(join(carpeta, ruta))
      cambios.push(ruta)
    }
    for (const [ruta, datos] of this.archivos) {
      const destino = join(carpeta, ruta)
      const antes = await readFile(destino).catch(() => null)
      if (antes?.equals(datos)) continue
      await mkdir(dirname(destino), { recursive: true })
      await writeFile(destino, datos)
      cambios.push(ruta)
    }
    return cambios
  }
}

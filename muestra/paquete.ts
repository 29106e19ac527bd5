// The sample pack on its way to disk: a folder whose files the pages see below `assets/`.
import { mkdir, readdir, readFile, rm, writeFile } from 'node:fs/promises'
import { dirname, join } from 'node:path'

export class Paquete {
  private readonly archivos = new Map<string, Uint8Array>()

  /** `ruta` is relative to `assets/`. Writing a path twice is a mistake in the pack's program. */
  escribir(ruta: string, datos: Uint8Array | string): void {
    if (this.archivos.has(ruta)) throw new Error(`written twice: ${ruta}`)
    if (!/^[^/\\][^\\]*$/.test(ruta) || ruta.split('/').some(p => p === '' || p === '.' || p === '..'))
      throw new Error(`not a pack path: ${ruta}`)
    this.archivos.set(ruta, typeof datos === 'string' ? new TextEncoder().encode(datos) : datos)
  }

  json(ruta: string, valor: unknown): void {
    this.escribir(ruta, JSON.stringify(valor))
  }

  /** Bytes of a file written before. */
  leer(ruta: string): Uint8Array | undefined {
    return this.archivos.get(ruta)
  }

  get rutas(): string[] {
    return [...this.archivos.keys()].sort()
  }

  /** Puts the pack into `carpeta`: unchanged files stay, files of an older pack go. Answers the size in bytes. */
  async guardar(carpeta: string): Promise<number> {
    await mkdir(carpeta, { recursive: true })
    const viejos = await readdir(carpeta, { recursive: true, withFileTypes: true })
    for (const v of viejos) {
      const ruta = join(v.parentPath, v.name)
        .slice(carpeta.length + 1)
        .replaceAll('\\', '/')
      if (v.isFile() && !this.archivos.has(ruta)) await rm(join(carpeta, ruta))
    }
    let total = 0
    for (const [ruta, datos] of this.archivos) {
      total += datos.length
      const destino = join(carpeta, ruta)
      const antes = await readFile(destino).catch(() => null)
      if (antes?.equals(datos)) continue
      await mkdir(dirname(destino), { recursive: true })
      await writeFile(destino, datos)
    }
    return total
  }
}

/** One contribution to the pack. */
export type Parte = (paquete: Paquete) => void | Promise<void>

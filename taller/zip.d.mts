/**
 * Describes a folder read as one ZIP: the list of its files becomes pieces laid end to end, from
 * which byte ranges are streamed, both ends included.
 */
export interface ArchivoCarpeta {
  archivo: string
  nombre: string
  size: number
  mtimeMs: number
}
export interface Zip {
  piezas: { desde: number; largo: number; datos?: Buffer; archivo?: string }[]
  bytes: number
}
export function huellaCarpeta(carpeta: string): Promise<{ archivos: ArchivoCarpeta[]; huella: string }>
export function pesoZip(archivos: readonly ArchivoCarpeta[]): number
export function armarZip(archivos: readonly ArchivoCarpeta[]): Promise<Zip>
export function leerZip(zip: Zip, desde: number, hasta: number): AsyncGenerator<Buffer>

/*
 * Types the local web server: servir starts it and hands back its address and a way to close it,
 * while the other functions each do one step of answering a request.
 */
import type { IncomingMessage, ServerResponse } from 'node:http'

export { rango } from '../paquete/rango.mjs'
export function enviarArchivo(
  carpeta: string,
  ruta: string,
  req: IncomingMessage,
  res: ServerResponse,
  cabeceras?: Record<string, string>,
): Promise<boolean>
export function rutaPedida(req: IncomingMessage): string | null
export function rutaPaquete(ruta: string): string | null
export function servir(op: {
  sitio: string
  paquete: string | null
  puerto?: number
  anfitrion?: string
}): Promise<{ url: string; cerrar: () => Promise<void> }>

// Pictures from the pack that a screen can do without.
import { registrarError } from './registro'

/** Null when it can't be had, which the log then says. */
export async function cargarImg(url: string): Promise<HTMLImageElement | null> {
  const img = new Image()
  img.src = url
  try {
    await img.decode()
    return img
  } catch {
    registrarError('carga', `no picture ${url.slice(0, 100)}`)
    return null
  }
}

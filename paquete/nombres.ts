// Names of pack files, and what each kind of file is answered as.

/** Never a page, a style or a script: a pack only brings data. */
const TIPOS: Record<string, string> = {
  json: 'application/json',
  txt: 'text/plain; charset=utf-8',
  vtt: 'text/vtt; charset=utf-8',
  glb: 'model/gltf-binary',
  gltf: 'model/gltf+json',
  png: 'image/png',
  jpg: 'image/jpeg',
  jpeg: 'image/jpeg',
  webp: 'image/webp',
  avif: 'image/avif',
  gif: 'image/gif',
  woff: 'font/woff',
  woff2: 'font/woff2',
  ttf: 'font/ttf',
  otf: 'font/otf',
  wav: 'audio/wav',
  mp3: 'audio/mpeg',
  m4a: 'audio/mp4',
  aac: 'audio/aac',
  ogg: 'audio/ogg',
  opus: 'audio/ogg',
  flac: 'audio/flac',
  mp4: 'video/mp4',
  m4v: 'video/mp4',
  webm: 'video/webm',
}

export const tipoDe = (nombre: string): string =>
  TIPOS[/\.([^./]+)$/.exec(nombre)?.[1]?.toLowerCase() ?? ''] ?? 'application/octet-stream'

/** Audio and video are read by byte ranges, so they can't stay compressed. */
export const esMedio = (nombre: string): boolean => /^(audio|video)\//.test(tipoDe(nombre))

/** The name as it is compared, or null when it could mean a place outside the pack. */
export function nombreSeguro(nombre: string): string | null {
  if (nombre.includes('\\') || nombre.includes('\0') || /^[a-z]:/i.test(nombre)) return null
  if (nombre.split('/').some(parte => parte === '' || parte === '.' || parte === '..')) return null
  return nombre.normalize('NFC')
}

/** Pack file that an address asks for: what follows the first `/assets/`. Null for any other address. */
export function archivoPedido(ruta: string): string | null {
  const i = ruta.indexOf('/assets/')
  if (i < 0) return null
  try {
    return decodeURIComponent(ruta.slice(i + 8)).normalize('NFC')
  } catch {
    return ''
  }
}

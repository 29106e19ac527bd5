/**
 * Types the absolute paths shared by the build and the server.
 */
export const RAIZ: string
export const CONSTRUIDO: string
export const PAQUETE: string
export const DE_FABRICA: Readonly<Record<'sitio' | 'paquete', string>>

export const RAIZ: string
export const CONSTRUIDO: string
export const PAQUETE: string

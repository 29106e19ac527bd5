// Serves the built site and the sample pack while the browser tests run.
import type { TestProject } from 'vitest/node'
import { CONSTRUIDO, PAQUETE } from '../taller/rutas.mjs'
import { servir } from '../taller/servidor.mjs'

declare module 'vitest' {
  export interface ProvidedContext {
    sitio: string
  }
}

export default async function preparar(proyecto: TestProject) {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  proyecto.provide('sitio', servidor.url)
  return () => servidor.cerrar()
}

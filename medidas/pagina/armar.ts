// Packs one module as a plain script, for benchmarks that run it in a page of their own.
import { build } from 'vite'

/** The script publishes the module's exports as the global `nombre`. */
export async function comoScript(entry: string, nombre: string): Promise<string> {
  const r = await build({
    configFile: false,
    logLevel: 'silent',
    build: { write: false, target: 'es2022', lib: { entry, formats: ['iife'], name: nombre } },
  })
  const salida = Array.isArray(r) ? r[0] : r
  const parte = salida && 'output' in salida ? salida.output[0] : null
  if (parte?.type !== 'chunk') throw new Error(`${entry} was not built`)
  return parte.code
}

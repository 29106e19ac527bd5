// Builds the sample game's data pack into its folder.
import { PAQUETE } from '../taller/rutas.mjs'
import { armar } from './armar'
import { explicar } from './revisar/lugar'

const inicio = performance.now()
try {
  const paquete = armar()
  await paquete.guardar(PAQUETE)
  const s = (performance.now() - inicio) / 1000
  // Decimal megabytes: a `bytes` of 2,500,000 prints as 2.5 MB.
  const mb = paquete.bytes / 1e6
  console.log(`Sample pack: ${paquete.rutas.length} files, ${mb.toFixed(1)} MB, ${s.toFixed(1)} s`)
} catch (e) {
  console.error(`The sample pack can't be built:\n${explicar(e)}`)
  // Setting the code rather than calling `process.exit` lets pending output drain, and the caller
  // still sees a failed build.
  process.exitCode = 1
}

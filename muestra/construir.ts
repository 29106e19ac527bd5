// Builds the sample game's data pack into its folder.
import { PAQUETE } from '../taller/rutas.mjs'
import { Paquete } from './paquete'
import { PARTES } from './partes'

const inicio = performance.now()
const paquete = new Paquete()
for (const [nombre, construir] of Object.entries(PARTES)) {
  const t = performance.now()
  await construir(paquete)
  if (process.env.HW_TIEMPOS) console.log(`  ${nombre}: ${Math.round(performance.now() - t)} ms`)
}
const bytes = await paquete.guardar(PAQUETE)
const s = (performance.now() - inicio) / 1000
console.log(`Sample pack: ${paquete.rutas.length} files, ${(bytes / 1e6).toFixed(1)} MB, ${s.toFixed(1)} s`)

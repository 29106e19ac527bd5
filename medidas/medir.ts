// `npm run medir [name …]`: runs the benchmarks of this folder, one after the other, and prints what they found.
// Each file exports `medir()`, which answers values by name. Machines are noisy: compare ratios of one run.
import { readdir } from 'node:fs/promises'
import { register } from 'node:module'
import { fileURLToPath } from 'node:url'

interface Medida {
  medir(): Promise<Record<string, number | string>>
}

// Components bring their style sheets, which Node doesn't know.
const SIN_ESTILO = `export const load = (url, contexto, sigue) =>
  url.endsWith('.css') ? { format: 'module', source: '', shortCircuit: true } : sigue(url, contexto)`
register(`data:text/javascript,${encodeURIComponent(SIN_ESTILO)}`)

const carpeta = fileURLToPath(new URL('.', import.meta.url))
const pedidas = process.argv.slice(2)
const archivos = (await readdir(carpeta))
  .filter(a => a.endsWith('.ts') && a !== 'medir.ts')
  .map(a => a.slice(0, -3))
  .filter(a => !pedidas.length || pedidas.includes(a))

for (const nombre of archivos) {
  const { medir } = (await import(`./${nombre}.ts`)) as Medida
  console.log(`\n${nombre}`)
  for (const [k, v] of Object.entries(await medir()))
    console.log(`  ${k.padEnd(56)} ${typeof v === 'number' ? Number(v.toPrecision(3)) : v}`)
}

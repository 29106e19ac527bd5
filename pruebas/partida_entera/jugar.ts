// `npm run jugar`: plays the whole game in one go, from NEW GAME to the end, and each stage once more from wherever
// closing the page would have left the player. A run from the beginning writes anew the records from which the tests of
// the single stages start.
import { execFileSync } from 'node:child_process'
import { readFile, writeFile } from 'node:fs/promises'
import { fileURLToPath } from 'node:url'
import { CONSTRUIDO, PAQUETE } from '../../taller/rutas.mjs'
import { servir } from '../../taller/servidor.mjs'
import { abrirNavegador } from '../navegador'
import { abrirTitulo, cierresDe, ETAPAS, empezar, informe, jugarEtapa, llega, probarCierres } from './partida'

const archivo = (nombre: string) => new URL(`guardadas/${nombre}.json`, import.meta.url)

/** `npm run jugar -- torre` goes on from that stage's record. */
const desde = Math.max(
  0,
  ETAPAS.findIndex(e => e.nombre === process.argv[2]),
)
const hasta = process.argv[3] ? ETAPAS.findIndex(e => e.nombre === process.argv[3]) : ETAPAS.length - 1

const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
const navegador = await abrirNavegador()
let mal: string | null = null
try {
  const guardada = desde ? await readFile(archivo(ETAPAS[desde]!.nombre), 'utf8') : undefined
  const { pagina, errores } = await abrirTitulo(navegador, servidor.url, guardada)
  await empezar(pagina, desde > 0)
  let probados = 0
  for (const [i, etapa] of ETAPAS.entries()) {
    if (i < desde || i > hasta) continue
    const antes = Date.now()
    mal = await jugarEtapa(pagina, etapa)
    console.log(
      `${etapa.nombre}: ${mal ?? 'ok'}, ${((Date.now() - antes) / 1000).toFixed(0)} s, ${await informe(pagina)}`,
    )
    if (mal) break
    const cierres = await cierresDe(pagina, etapa, probados)
    probados += cierres.length
    mal = await probarCierres(navegador, servidor.url, etapa, cierres)
    console.log(`${etapa.nombre}, from ${cierres.length} records: ${mal ?? 'ok'}`)
    if (mal) break
    const sigue = ETAPAS[i + 1]
    if (!sigue) break
    if (!desde) await writeFile(archivo(sigue.nombre), await llega(pagina, sigue))
  }
  for (const e of errores) console.log(e)
} finally {
  await navegador.close()
  await servidor.cerrar()
}
// They are part of the sources, and in their style.
const biome = fileURLToPath(new URL('../../node_modules/@biomejs/biome/bin/biome', import.meta.url))
execFileSync(process.execPath, [
  biome,
  'format',
  '--write',
  fileURLToPath(new URL('guardadas', import.meta.url)),
])
process.exit(mal ? 1 : 0)

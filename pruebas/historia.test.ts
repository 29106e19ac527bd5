// The whole story, played by a program with real keys: each stage from the record that the way before it has left
// behind, side by side, without a picture and as fast as the machine allows; then once more from where closing the page
// would have left him. `npm run jugar` plays it in one go and writes the records anew.
import { readFile } from 'node:fs/promises'
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { abrirNavegador } from './navegador'
import {
  abrirTitulo,
  cierresDe,
  ETAPAS,
  type Etapa,
  empezar,
  HABLANDO,
  habiendoHablado,
  jugarEtapa,
  llega,
  loQueImporta,
  probarCierres,
} from './partida_entera/partida'

let navegador: Browser

beforeAll(async () => {
  navegador = await abrirNavegador()
})
afterAll(() => navegador.close())

const guardada = (nombre: string) =>
  readFile(new URL(`partida_entera/guardadas/${nombre}.json`, import.meta.url), 'utf8')

const LIMITE = { timeout: 800_000 }

/** Plays a stage from that record, and answers with the one that he hands on. */
async function jugar(etapa: Etapa, desde: string | undefined, sigue?: Etapa) {
  const { pagina, errores, cerrar } = await abrirTitulo(navegador, inject('sitio'), desde)
  try {
    await empezar(pagina, desde !== undefined)
    expect(await jugarEtapa(pagina, etapa)).toBeNull()
    const suya = sigue && loQueImporta(await llega(pagina, sigue))
    const cierres = await cierresDe(pagina, etapa)
    expect(errores).toEqual([])
    return { suya, cierres }
  } finally {
    await cerrar()
  }
}

test.concurrent.each(ETAPAS.map((etapa, i) => [etapa.nombre, i] as const))(
  '%s',
  LIMITE,
  async (nombre, i) => {
    const sigue = ETAPAS[i + 1]
    const { suya, cierres } = await jugar(ETAPAS[i]!, i ? await guardada(nombre) : undefined, sigue)
    // What he hands on is what the next test begins with.
    if (sigue) expect(suya).toEqual(loQueImporta(await guardada(sigue.nombre)))
    // He has begun with none of the flags that belong to a save point: now with all of them.
    const ultimos = cierres.filter((c, k) => cierres[k + 1]?.punto !== c.punto)
    expect(await probarCierres(navegador, inject('sitio'), ETAPAS[i]!, ultimos)).toBeNull()
  },
)

test.concurrent('Odrel can be talked down, and comes along', LIMITE, async () => {
  const crecida = ETAPAS.find(e => e.nombre === 'crecida')
  const tras = habiendoHablado(await guardada('crecida'))
  const { suya } = await jugar(HABLANDO.cima, await guardada('cima'), crecida)
  expect(suya).toEqual(loQueImporta(tras))
  await jugar(HABLANDO.valle, habiendoHablado(await guardada('valle')))
})

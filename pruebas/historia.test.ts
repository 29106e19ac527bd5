// The whole story, played by a program with real keys: each stage from the record that the way before it has left
// behind, side by side, without a picture and as fast as the machine allows. `npm run jugar` plays it in one go and
// writes the records anew.
import { readFile } from 'node:fs/promises'
import type { Browser } from 'playwright-core'
import { afterAll, beforeAll, expect, inject, test } from 'vitest'
import { abrirNavegador } from './navegador'
import { abrirTitulo, ETAPAS, empezar, jugarEtapa, llega, loQueImporta } from './partida_entera/partida'

let navegador: Browser

beforeAll(async () => {
  navegador = await abrirNavegador()
})
afterAll(() => navegador.close())

const guardada = (nombre: string) =>
  readFile(new URL(`partida_entera/guardadas/${nombre}.json`, import.meta.url), 'utf8')

test.concurrent.each(ETAPAS.map((etapa, i) => [etapa.nombre, i] as const))(
  '%s',
  { timeout: 400_000 },
  async (nombre, i) => {
    const etapa = ETAPAS[i]!
    const sigue = ETAPAS[i + 1]
    const { pagina, errores, cerrar } = await abrirTitulo(
      navegador,
      inject('sitio'),
      i ? await guardada(nombre) : undefined,
    )
    await empezar(pagina, i > 0)
    expect(await jugarEtapa(pagina, etapa)).toBeNull()
    if (sigue) {
      // What he hands on is what the next test begins with.
      const suya = loQueImporta(await guardada(sigue.nombre))
      expect(loQueImporta(await llega(pagina, sigue))).toEqual(suya)
    }
    expect(errores).toEqual([])
    await cerrar()
  },
)

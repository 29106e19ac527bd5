// What the player's step and camera cost in a frame, measured on the real page served from its sources.
import { createServer } from 'vite'
import { abrirNavegador, abrirPagina } from '../pruebas/navegador'
import { RAIZ } from '../taller/rutas.mjs'

export async function medir(): Promise<Record<string, number | string>> {
  const vite = await createServer({
    root: RAIZ,
    configFile: `${RAIZ}/vite.config.ts`,
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
  })
  await vite.listen()
  const navegador = await abrirNavegador()
  try {
    const { pagina } = await abrirPagina(navegador, `${vite.resolvedUrls?.local[0]}visor/?esc=prueba`)
    await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
    return await pagina.evaluate("import('/medidas/pagina/jugador.ts').then(m => m.medir())")
  } finally {
    await navegador.close()
    await vite.close()
  }
}

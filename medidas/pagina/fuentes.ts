// Benchmarks that need the page's own modules: serves the sources, opens the test stage and runs one in there.
import { createServer } from 'vite'
import { abrirNavegador, abrirPagina } from '../../pruebas/navegador'
import { RAIZ } from '../../taller/rutas.mjs'

/** Runs `medir()` of the file `medidas/pagina/<modulo>.ts` inside the page. */
export async function medirEnPagina(modulo: string): Promise<Record<string, number | string>> {
  const vite = await createServer({
    root: RAIZ,
    configFile: `${RAIZ}/vite.config.ts`,
    logLevel: 'error',
    server: { port: 0, hmr: false, watch: null },
  })
  await vite.listen()
  const navegador = await abrirNavegador()
  try {
    const { pagina } = await abrirPagina(navegador, `${vite.resolvedUrls?.local[0]}visor/?esc=prueba`, {
      viewport: { width: 480, height: 270 },
    })
    await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden, null, {
      timeout: 60_000,
    })
    return await pagina.evaluate(`import('/medidas/pagina/${modulo}.ts').then(m => m.medir())`)
  } finally {
    await navegador.close()
    await vite.close()
  }
}

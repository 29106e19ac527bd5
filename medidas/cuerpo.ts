// What the player's body and the characters' shadows cost in a frame, measured on the real page served from its
// sources: by shadow map, and with few and many guards in the stage.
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
    const { pagina } = await abrirPagina(navegador, `${vite.resolvedUrls?.local[0]}visor/?esc=prueba`, {
      viewport: { width: 480, height: 270 },
    })
    await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden, null, {
      timeout: 60_000,
    })
    return await pagina.evaluate("import('/medidas/pagina/cuerpo.ts').then(m => m.medir())")
  } finally {
    await navegador.close()
    await vite.close()
  }
}

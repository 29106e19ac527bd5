// What benchmarks in a browser share: the built site, or a page with nothing in it but parts of the player.
import { join } from 'node:path'
import type { Browser, BrowserContextOptions, Page } from 'playwright-core'
import { abrirNavegador, TELEFONO } from '../../pruebas/navegador'
import { CONSTRUIDO, PAQUETE, RAIZ } from '../../taller/rutas.mjs'
import { servir } from '../../taller/servidor.mjs'
import { comoScript } from '../pagina/armar'

/** Serves the built site with the sample pack while `fn` runs. */
export async function conSitio<R>(fn: (navegador: Browser, url: string) => Promise<R>): Promise<R> {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    return await fn(navegador, servidor.url)
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

const DIRECCION = 'http://localhost/'
const PAGINA = '<meta name="viewport" content="width=device-width"><body>'

/** A phone at its own resolution: three pixels to each point. */
const NITIDO = { ...TELEFONO, deviceScaleFactor: 3 }

interface Aparte {
  /** Modules by the global name under which the page finds their exports. */
  modulos: Record<string, string>
  /** A file of the pack. */
  leer(ruta: string): Uint8Array | null | undefined | Promise<Uint8Array | null>
  opciones?: BrowserContextOptions
}

/** A page of its own for some modules while `fn` runs. */
export async function conModulos<R>(
  { modulos, leer, opciones = NITIDO }: Aparte,
  fn: (pagina: Page) => Promise<R>,
): Promise<R> {
  const navegador = await abrirNavegador()
  try {
    const pagina = await navegador.newPage(opciones)
    await pagina.route(`${DIRECCION}**`, async ruta => {
      const { pathname } = new URL(ruta.request().url())
      if (pathname === '/') return ruta.fulfill({ contentType: 'text/html', body: PAGINA })
      const archivo = await leer(pathname.replace(/^.*\/assets\//, ''))
      return ruta.fulfill(archivo ? { body: Buffer.from(archivo) } : { status: 404 })
    })
    await pagina.goto(DIRECCION)
    // The loader that runs benchmarks names functions through a helper that the page lacks.
    await pagina.evaluate('globalThis.__name = f => f')
    for (const [nombre, ruta] of Object.entries(modulos))
      await pagina.addScriptTag({ content: await comoScript(join(RAIZ, ruta), nombre) })
    return await fn(pagina)
  } finally {
    await navegador.close()
  }
}

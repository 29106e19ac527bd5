// What the title costs on a phone at device resolution: a tick with its picture in the menu, in the options and
// while they open, and how long it takes from the request to the first picture.
import { hud } from '../muestra/hud'
import { Paquete } from '../muestra/paquete'
import { letrasGrandes } from '../muestra/radio/letras'
import { titulo } from '../muestra/titulo'
import { abrirNavegador, TELEFONO } from '../pruebas/navegador'
import type * as Modulo from '../visor/titulo'
import { comoScript } from './pagina/armar'

declare const ModuloTitulo: typeof Modulo

const CUADROS = 240
const DIRECCION = 'http://localhost/'
const PAGINA = '<meta name="viewport" content="width=device-width"><body>'

/** Runs in the page: mean and worst milliseconds of a tick in each state, and the text textures made meanwhile. */
async function medirEnPagina(cuadros: number): Promise<Record<string, number>> {
  const t = new ModuloTitulo.Titulo({ reloj: false, inicio: false })
  const inicio = performance.now()
  void t.mostrar({ desde: 'menu', cursor: 'opciones' })
  while (t.estado === 'carga') await new Promise(si => setTimeout(si, 1))
  const r: Record<string, number> = { 'request to first picture (ms)': performance.now() - inicio }

  // One call for each picture of the screen, as on the page: only then does the canvas keep up.
  const medir = async (nombre: string, n: number) => {
    let suma = 0
    let peor = 0
    for (let i = -5; i < n; i++) {
      await new Promise(requestAnimationFrame)
      const antes = performance.now()
      t.avanzar()
      if (i < 0) continue
      suma += performance.now() - antes
      peor = Math.max(peor, performance.now() - antes)
    }
    r[`${nombre}: tick and picture (ms)`] = suma / n
    r[`${nombre}: the worst`] = peor
  }
  await medir('menu', cuadros)
  t.boton('start')
  await medir('options opening', 40)
  t.avanzar(10)
  await medir(t.estado, cuadros)
  t.cerrar()
  return r
}

export async function medir(): Promise<Record<string, number | string>> {
  const paquete = new Paquete()
  hud(paquete)
  titulo(paquete)
  paquete.escribir('hud/fuente.png', letrasGrandes())
  const codigo = await comoScript(
    new URL('../visor/titulo/index.ts', import.meta.url).pathname,
    'ModuloTitulo',
  )
  const navegador = await abrirNavegador()
  try {
    const pagina = await navegador.newPage({ ...TELEFONO, deviceScaleFactor: 3 })
    await pagina.route(`${DIRECCION}**`, ruta => {
      const archivo = paquete.leer(new URL(ruta.request().url()).pathname.replace('/assets/', ''))
      return archivo
        ? ruta.fulfill({ body: Buffer.from(archivo) })
        : ruta.fulfill({ contentType: 'text/html', body: PAGINA })
    })
    await pagina.goto(DIRECCION)
    // The loader that runs this file names functions through a helper that the page lacks.
    await pagina.evaluate('globalThis.__name = f => f')
    await pagina.addScriptTag({ content: codigo })
    return await pagina.evaluate(medirEnPagina, CUADROS)
  } finally {
    await navegador.close()
  }
}

// What the title costs on a phone at device resolution: a tick with its picture in the menu, in the options and
// while they open, and how long it takes from the request to the first picture.
import { hud } from '../muestra/hud'
import { Paquete } from '../muestra/paquete'
import { letrasGrandes } from '../muestra/radio/letras'
import { titulo } from '../muestra/titulo'
import type * as Modulo from '../visor/titulo'
import { conModulos } from './comun/paginas'

declare const ModuloTitulo: typeof Modulo

const CUADROS = 240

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
  return conModulos(
    { modulos: { ModuloTitulo: 'visor/titulo/index.ts' }, leer: ruta => paquete.leer(ruta) },
    pagina => pagina.evaluate(medirEnPagina, CUADROS),
  )
}

// What the picture's looks cost: a frame of the salt works with each screen filter, on a phone's canvas and on a
// desktop's, and with the modern light. The graphics card's work is waited for, so a frame counts whole.
import type { Browser, Page } from 'playwright-core'
import { abrirPagina, ESCRITORIO, TELEFONO } from '../pruebas/navegador'
import type { FiltroPantalla } from '../visor/filtro_pantalla'
import { conSitio } from './comun/paginas'

declare const __qvr: Window['__qvr'] & { imagen: { filtro: FiltroPantalla } }

const LIENZOS = { phone: TELEFONO, desktop: ESCRITORIO }
const FILTROS = ['ninguno', 'consola', 'crt', 'tv']
const CUADROS = 12

async function enSalina(navegador: Browser, sitio: string, lienzo: keyof typeof LIENZOS) {
  const { pagina, cerrar } = await abrirPagina(navegador, 'about:blank', {
    ...LIENZOS[lienzo],
    serviceWorkers: 'block',
  })
  await pagina.route('**/__tele', ruta => ruta.fulfill({ status: 204 }))
  await pagina.goto(`${sitio}visor/?esc=salina`)
  await pagina.waitForFunction('globalThis.__qvr?.juego && !__qvr.trabas.carga', null, { timeout: 90_000 })
  return { pagina, cerrar }
}

/**
 * The quickest frame in ms, by what was chosen: the bare drawing, a filter, or one of the two lights. They take
 * turns, so that all meet the same load.
 */
const tiempos = (pagina: Page) =>
  pagina.evaluate(
    ([filtros, n]) => {
      const { R, cam, escena, imagen } = __qvr
      const { filtro } = imagen
      R.setAnimationLoop(null)
      // A slow machine has given up pixels by now.
      R.setPixelRatio(1)
      const gl = R.getContext()
      const pixel = new Uint8Array(4)
      const mejor: Record<string, number> = {}
      const medir = (nombre: string, dibujar: () => void) => {
        // The first one makes targets and shaders.
        for (let i = 0; i < 2; i++) {
          const t = performance.now()
          dibujar()
          gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel)
          if (i) mejor[nombre] = Math.min(mejor[nombre] ?? Number.POSITIVE_INFINITY, performance.now() - t)
        }
      }
      const pelado = () => R.render(escena, cam)
      for (let i = 0; i < n; i++) {
        medir('pelado', pelado)
        for (const f of filtros) {
          filtro.poner(f)
          medir(f, () => {
            filtro.empezar()
            pelado()
            filtro.terminar()
          })
        }
        filtro.poner('ninguno')
        document.getElementById('opt-luz')?.click()
        medir('moderna', pelado)
        document.getElementById('opt-luz')?.click()
      }
      return mejor
    },
    [FILTROS, CUADROS] as const,
  )

export async function medir(): Promise<Record<string, number | string>> {
  const salida: Record<string, number | string> = {}
  return conSitio(async (navegador, url) => {
    for (const lienzo of ['phone', 'desktop'] as const) {
      const { pagina, cerrar } = await enSalina(navegador, url, lienzo)
      const t = await tiempos(pagina)
      salida[`${lienzo}: a bare frame (ms)`] = t.pelado
      for (const f of FILTROS) salida[`${lienzo}: filter "${f}" against it`] = t[f] / t.pelado
      salida[`${lienzo}: modern light against it`] = t.moderna / t.pelado
      await cerrar()
    }
    return salida
  })
}

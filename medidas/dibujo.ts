// What the layer that saves draw calls brings: the salt works with 12 characters, seen from above, with and
// without it; what merging costs at load, by the number of primitives; what the atlases hold.
import type { Browser, Page } from 'playwright-core'
import { abrirCongelada, fotografiar, llamadasDeSombras } from '../pruebas/congelada'
import { abrirNavegador, abrirPagina } from '../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../taller/rutas.mjs'
import { servir } from '../taller/servidor.mjs'
import { comoScript } from './pagina/armar'
import type * as Modulo from './pagina/dibujo'
import { mediana } from './pagina/turnos'

declare const ModuloDibujo: typeof Modulo
declare const __rendInfo: () => { ms: number; msPersonajes: number; atlas: { w: number; h: number }[] }

const CUADROS = 20
const RONDAS = 6

/** Median processor time of one drawing, ms; the graphics card's work is waited for outside the clock. */
const tiempoDeDibujo = (pagina: Page) =>
  pagina.evaluate(n => {
    const { R, cam, escena } = window.__qvr
    const c = cam.clone()
    c.position.set(8, 55, 60)
    c.lookAt(0, 0, 0)
    const gl = R.getContext()
    const pixel = new Uint8Array(4)
    const tiempos: number[] = []
    for (let i = 0; i < n; i++) {
      const t = performance.now()
      R.render(escena, c)
      tiempos.push(performance.now() - t)
      gl.readPixels(0, 0, 1, 1, gl.RGBA, gl.UNSIGNED_BYTE, pixel)
    }
    return tiempos.sort((a, b) => a - b)[n >> 1]
  }, CUADROS)

async function enSalina(navegador: Browser, sitio: string, rend: 0 | 1) {
  const url = `${sitio}visor/?esc=salina&rend=${rend}`
  const quieta = await abrirCongelada(navegador, url, { gente: 12 })
  const sombras = await llamadasDeSombras(quieta.pagina)
  const { llamadas } = await fotografiar(quieta.pagina, [8, 55, 60], [0, 0, 0])
  await quieta.cerrar()
  const { pagina, cerrar } = await abrirCongelada(navegador, url, { gente: 12, congelar: false })
  await pagina.evaluate(() => window.__qvr.R.setAnimationLoop(null))
  const { ms: union, msPersonajes, atlas } = await pagina.evaluate(() => __rendInfo())
  return { llamadas, sombras, union, msPersonajes, atlas, pagina, cerrar }
}

/** Both draw in turns, so that they meet the same machine; the first round only warms them up. */
async function alternar(paginas: readonly Page[]): Promise<number[]> {
  const tiempos = paginas.map((): number[] => [])
  for (let r = 0; r <= RONDAS; r++)
    for (const [i, pagina] of paginas.entries()) {
      const ms = await tiempoDeDibujo(pagina)
      if (r) tiempos[i].push(ms)
    }
  return tiempos.map(mediana)
}

/** The component alone, as one script. */
const guion = () => comoScript(new URL('./pagina/dibujo.ts', import.meta.url).pathname, 'ModuloDibujo')

export async function medir(): Promise<Record<string, number | string>> {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    const sin = await enSalina(navegador, servidor.url, 0)
    const con = await enSalina(navegador, servidor.url, 1)
    const [msSin, msCon] = await alternar([sin.pagina, con.pagina])
    await sin.cerrar()
    await con.cerrar()
    const { pagina } = await abrirPagina(navegador, 'about:blank')
    await pagina.addScriptTag({ content: await guion() })
    const union: Record<string, number> = {}
    for (const n of [50, 100, 200, 400])
      union[`merging a model of ${n} primitives (ms)`] = await pagina.evaluate(
        k => ModuloDibujo.medirUnion(k),
        n,
      )
    return {
      'draw calls without': `${sin.llamadas} + ${sin.sombras} for shadows`,
      'draw calls with (at most 100)': `${con.llamadas} + ${con.sombras} for shadows`,
      'processor time of a drawing without (ms)': msSin,
      'processor time of a drawing with (ms)': msCon,
      'merging all of the stage (ms)': con.union,
      'preparing its characters (ms)': con.msPersonajes,
      'atlases of the last twelve models (MB)': con.atlas.reduce((s, a) => s + a.w * a.h * 4, 0) / 1e6,
      ...union,
    }
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

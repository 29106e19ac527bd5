// How long a phone player waits: from the tap on "Play" until he can move, in the salt works, with the processor at a
// quarter of its speed. The page opens as it does on every visit but the first.
import type { Page } from 'playwright-core'
import { abrirNavegador, abrirPagina, TELEFONO } from '../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../taller/rutas.mjs'
import { servir } from '../taller/servidor.mjs'
import { mediana } from './pagina/turnos'

const VISITAS = 5
const LENTO = 4

/** Goes into every page: notes when the player's own steps begin to count. */
const RELOJ = `{
  const mirar = () => {
    const { juego, trabas } = globalThis.__qvr ?? {}
    if (juego && !trabas.carga && document.getElementById('pantalla-carga')?.hidden) globalThis.listo = Date.now()
    else setTimeout(mirar, 10)
  }
  mirar()
}`

/** One visit; answers seconds. */
async function visitar(pagina: Page, sitio: string): Promise<number> {
  await pagina.goto(sitio)
  const jugar = pagina.locator('a.jugar')
  await jugar.waitFor()
  // Its title would wait for the player.
  await jugar.evaluate(a => a.setAttribute('href', 'visor/index.html?esc=salina'))
  const antes = Date.now()
  await jugar.tap({ noWaitAfter: true })
  await pagina.waitForURL('**/visor/**', { waitUntil: 'commit' })
  await pagina.waitForFunction('globalThis.listo > 0')
  return ((await pagina.evaluate<number>('listo')) - antes) / 1000
}

export async function medir(): Promise<Record<string, number | string>> {
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    const { pagina, errores } = await abrirPagina(navegador, 'about:blank', TELEFONO, RELOJ)
    const cdp = await pagina.context().newCDPSession(pagina)
    await cdp.send('Emulation.setCPUThrottlingRate', { rate: LENTO })
    const tiempos: number[] = []
    for (let i = 0; i < VISITAS; i++) tiempos.push(await visitar(pagina, servidor.url))
    if (errores.length) throw new Error(errores[0])
    return { 'from "Play" until one can move, in salina (s, at most 3)': mediana(tiempos.slice(1)) }
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

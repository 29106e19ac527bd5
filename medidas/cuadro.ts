// The whole frame against a bare one: the salt works with 12 moving characters, as the game draws it and as a blank
// page draws the same scene from a file. Both pages take turns on the same machine.
import type { Browser } from 'playwright-core'
import { type Abierta, abrirCongelada } from '../pruebas/congelada'
import { abrirNavegador } from '../pruebas/navegador'
import { CONSTRUIDO, PAQUETE } from '../taller/rutas.mjs'
import { servir } from '../taller/servidor.mjs'
import { comoScript } from './pagina/armar'
import type * as Desnuda from './pagina/desnuda'
import type * as Exportar from './pagina/exportar'
import { type Lado, mediana, PULSO, porTurnos, type Turno } from './pagina/turnos'

declare const ModuloDesnudo: typeof Desnuda
declare const ModuloExportar: typeof Exportar

const RONDAS = 6
const TURNO = 4000 // ms
/** Until its script runs as fast as it ever will. */
const NUEVA = 8000 // ms
const VENTANA = { viewport: { width: 1280, height: 720 }, serviceWorkers: 'block' } as const

const guion = (archivo: string, nombre: string) =>
  comoScript(new URL(`./pagina/${archivo}.ts`, import.meta.url).pathname, nombre)

async function abrirJuego(navegador: Browser, sitio: string): Promise<Abierta> {
  const abierta = await abrirCongelada(navegador, `${sitio}visor/?esc=salina`, {
    gente: 12,
    congelar: false,
    opciones: VENTANA,
    antes: PULSO,
  })
  const { pagina } = abierta
  // Whoever stands here for minutes is found, and a dead man's view shows another picture.
  await pagina.evaluate('__qvr.juego.sigilo = () => true')
  // Long enough for the last picture of the loading screen and the stage's name.
  await pagina.waitForTimeout(6000)
  // On a slow machine the game would draw fewer pixels than the bare page.
  await pagina.evaluate(() => {
    const { R } = window.__qvr
    R.setPixelRatio(1)
    R.setPixelRatio = () => {}
  })
  return abierta
}

async function abrirDesnuda(navegador: Browser): Promise<Lado['pagina']> {
  const contexto = await navegador.newContext(VENTANA)
  await contexto.addInitScript(PULSO)
  const pagina = await contexto.newPage()
  await pagina.goto('about:blank')
  await pagina.addScriptTag({ content: await guion('desnuda', 'ModuloDesnudo') })
  return pagina
}

/** Shows in the blank page what the game shows now: a guard near the camera costs as much as half the stage. */
async function igualar(juego: Lado['pagina'], desnuda: Lado['pagina']): Promise<void> {
  await juego.evaluate('pulso.seguir()')
  const escena = await juego.evaluate(() => ModuloExportar.exportar())
  await juego.evaluate('pulso.parar()')
  const fondo = await juego.evaluate(() => {
    const { background } = window.__qvr.escena
    return background && 'getHex' in background ? background.getHex() : 0
  })
  await desnuda.evaluate(([e, f]) => ModuloDesnudo.mostrar(e, f), [escena, fondo] as const)
  await desnuda.evaluate('pulso.seguir()')
  await desnuda.waitForTimeout(NUEVA)
  await desnuda.evaluate('pulso.parar()')
}

export async function medir(): Promise<Record<string, number | string>> {
  // Pages of trials draw small; this one must not.
  process.env.HW_FINO = '1'
  const servidor = await servir({ sitio: CONSTRUIDO, paquete: PAQUETE })
  const navegador = await abrirNavegador()
  try {
    const { pagina: juego, errores } = await abrirJuego(navegador, servidor.url)
    await juego.addScriptTag({ content: await guion('exportar', 'ModuloExportar') })
    const desnuda = await abrirDesnuda(navegador)
    const sombras = (si: boolean) => () => juego.evaluate(`__qvr.sombras.uSombraOn.value = ${si ? 1 : 0}`)
    const turnos = await porTurnos(
      navegador,
      [
        { pagina: desnuda },
        { pagina: juego, antes: sombras(false) },
        { pagina: juego, antes: sombras(true) },
      ],
      RONDAS,
      TURNO,
      () => igualar(juego, desnuda),
    )
    // A game that fails in every frame is the fastest of all.
    if (errores.length) throw new Error(errores[0])
    const [d, sin, con] = turnos.map(
      lado =>
        (k: keyof Turno): number =>
          mediana(lado.slice(1).map(t => t[k])),
    )
    return {
      'bare page: frames a second': d('fps'),
      'bare page: script time of a frame (ms)': d('guion'),
      'shadows off: frames a second / bare (at least 0.9)': sin('fps') / d('fps'),
      'shadows on: frames a second / bare (at least 0.75)': con('fps') / d('fps'),
      'shadows off: drawing time / bare': sin('dibujo') / d('dibujo'),
      'shadows on: drawing time / bare': con('dibujo') / d('dibujo'),
      'shadows off: script time / bare (at most 2)': sin('guion') / d('guion'),
      'shadows on: script time / bare (at most 2)': con('guion') / d('guion'),
    }
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

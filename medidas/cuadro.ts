// The whole frame against a bare one: the salt works with 12 moving characters, as the game draws it in each of its
// views, and as a blank page draws the same scene from a file. Both pages take turns on the same machine.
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

/** The first warms up; the middle one of the others counts. */
const RONDAS = 6
/** The player's shadow and those of others. */
const MAPAS = 4
/** As the game calls them, and the page's visitors. */
const VISTAS = { primera: 'first person', hombro: 'over the shoulder', arriba: 'from above' } as const
const TURNO = 4000 // ms
/** Until a page's script runs as fast as it ever will. */
const NUEVA = 8000 // ms
/** The game's is many times as long, with a part for each view. Pictures of this size make the frames pass quickly. */
const NUEVA_VISTA = 10_000 // ms
const CHICA = { width: 160, height: 90 }
const VENTANA = { viewport: { width: 1280, height: 720 }, serviceWorkers: 'block' } as const

const guion = (archivo: string, nombre: string) =>
  comoScript(new URL(`./pagina/${archivo}.ts`, import.meta.url).pathname, nombre)

const verDesde = (juego: Lado['pagina'], vista: string) =>
  juego.evaluate(
    v => dispatchEvent(new CustomEvent('qvr:opcion', { detail: { clave: 'vista', valor: v } })),
    vista,
  )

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
  // On a slow machine the game would draw fewer pixels than the bare page, and fewer shadows.
  await pagina.evaluate(otros => {
    const { R, resolucion } = window.__qvr
    R.setPixelRatio(1)
    R.setPixelRatio = () => {}
    Object.defineProperty(resolucion, 'otrosSombra', { get: () => otros, set: () => {} })
  }, MAPAS - 1)
  await pagina.setViewportSize(CHICA)
  for (const vista in VISTAS) {
    await verDesde(pagina, vista)
    await pagina.waitForTimeout(NUEVA_VISTA)
  }
  await pagina.setViewportSize(VENTANA.viewport)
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
  // Writing its scene down has slowed the game for some seconds.
  for (const pagina of [desnuda, juego]) {
    await pagina.evaluate('pulso.seguir()')
    await pagina.waitForTimeout(NUEVA)
    await pagina.evaluate('pulso.parar()')
  }
}

const razon = (a: readonly Turno[], b: readonly Turno[], k: keyof Turno): number =>
  mediana(a.slice(1).map(t => t[k])) / mediana(b.slice(1).map(t => t[k]))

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
    const r: Record<string, number | string> = {}
    for (const [vista, nombre] of Object.entries(VISTAS)) {
      const mapas = new Set<number>()
      await verDesde(juego, vista)
      const [d, sin, con] = await porTurnos(
        navegador,
        [
          { pagina: desnuda },
          { pagina: juego, antes: sombras(false) },
          {
            pagina: juego,
            antes: sombras(true),
            despues: async () => mapas.add(await juego.evaluate<number>('__qvr.sombras.uSombraN.value')),
          },
        ],
        RONDAS,
        TURNO,
        () => igualar(juego, desnuda),
      )
      // A game that fails in every frame is the fastest of all.
      if (errores.length) throw new Error(errores[0])
      Object.assign(r, {
        [`${nombre}: shadow maps (${MAPAS})`]: [...mapas].sort().join(' to '),
        [`${nombre}: bare page, frames a second`]: mediana(d.map(t => t.fps)),
        [`${nombre}: bare page, script time of a frame (ms)`]: mediana(d.map(t => t.guion)),
        [`${nombre}: frames a second / bare, no shadows (at least 0.95)`]: razon(sin, d, 'fps'),
        [`${nombre}: the same with shadows (at least 0.8)`]: razon(con, d, 'fps'),
        [`${nombre}: drawing time / bare, no shadows`]: razon(sin, d, 'dibujo'),
        [`${nombre}: the same with shadows`]: razon(con, d, 'dibujo'),
        [`${nombre}: script time / bare, no shadows (at most 1.5)`]: razon(sin, d, 'guion'),
        [`${nombre}: the same with shadows (at most 1.5)`]: razon(con, d, 'guion'),
      })
    }
    return r
  } finally {
    await navegador.close()
    await servidor.cerrar()
  }
}

// A stage whose time stands still, so that two loads of it can be compared picture by picture.
import type { Browser, BrowserContextOptions, Page } from 'playwright-core'
import { abrirPagina, enEscenario } from './navegador'

/** Few pixels, as the renderer works in software; nothing answers in the server's place. */
const CHICA = { viewport: { width: 320, height: 180 }, serviceWorkers: 'block' } as const

/**
 * Time passes only in the frames that `avanzar` asks for, and chance always decides alike. Its numbers differ by
 * next to nothing, as the renderer makes its unique names from them.
 */
const CONGELAR = `{
  let t = 0
  globalThis.cuadros = 0
  performance.now = () => t
  let azar = 0.5
  Math.random = () => (azar += 1e-9)
  let cuadro = 0
  const pedir = requestAnimationFrame.bind(globalThis)
  globalThis.requestAnimationFrame = f => pedir(este => {
    if (este !== cuadro && cuadros > 0) {
      cuadros--
      t += 33
    }
    cuadro = este
    f(t)
  })
}`

interface ActorPrueba {
  tipo: string
  nombre: number
  p: number[]
  puntos?: { p: number[]; cmd: number }[]
}

/** Adds soldiers beside those that the stage has, until there are `n` characters with the player. */
async function conGente(pagina: Page, n: number): Promise<void> {
  await pagina.route('**/nivel.json', async ruta => {
    const respuesta = await ruta.fetch()
    const nivel: { actores: ActorPrueba[] } = await respuesta.json()
    const guardias = nivel.actores.filter(a => a.tipo === 'WATCHER')
    // The page reads ahead, also of stages without soldiers.
    for (let i = 0; guardias.length && guardias.length + i + 1 < n; i++) {
      const g = guardias[i % guardias.length]
      const alLado = ([x, y, z]: number[]) => [x + 900, y, z + 700]
      nivel.actores.push({
        ...g,
        nombre: 60_000 + i,
        p: alLado(g.p),
        puntos: g.puntos?.map(q => ({ ...q, p: alLado(q.p) })),
      })
    }
    await ruta.fulfill({ response: respuesta, json: nivel })
  })
}

export interface Abierta {
  pagina: Page
  errores: string[]
  cerrar: () => Promise<void>
}

interface Apertura {
  /** So many characters with the player. */
  gente?: number
  /** Time stands still until `avanzar`. */
  congelar?: boolean
  opciones?: BrowserContextOptions
  /** A script that runs before the page's own. */
  antes?: string
}

/** Opens the player page at `url` and waits until its stage stands. */
export async function abrirCongelada(
  navegador: Browser,
  url: string,
  { gente = 0, congelar = true, opciones = CHICA, antes }: Apertura = {},
): Promise<Abierta> {
  const abierta = await abrirPagina(navegador, 'about:blank', opciones)
  const { pagina } = abierta
  // No telemetry server here.
  await pagina.route('**/__tele', ruta => ruta.fulfill({ status: 204 }))
  if (gente) await conGente(pagina, gente)
  if (congelar) await pagina.addInitScript(CONGELAR)
  if (antes) await pagina.addInitScript(antes)
  await pagina.goto(url)
  await enEscenario(pagina)
  return abierta
}

/** Lets so many frames of the game pass. */
export async function avanzar(pagina: Page, cuadros: number): Promise<void> {
  await pagina.evaluate(`cuadros = ${cuadros}`)
  await pagina.waitForFunction('cuadros === 0')
}

export type Punto = readonly [x: number, y: number, z: number]

export interface Foto {
  ancho: number
  alto: number
  /** RGBA, the lowest row first. */
  bytes: Buffer
  /** Draw calls of the picture alone. */
  llamadas: number
}

/** Draws the stage from `ojo` towards `mira`, in metres, as it stands now. */
export async function fotografiar(pagina: Page, ojo: Punto, mira: Punto): Promise<Foto> {
  const f = await pagina.evaluate<{ ancho: number; alto: number; texto: string; llamadas: number }>(`{
    const { R, cam, escena } = __qvr
    const c = cam.clone()
    c.position.set(${ojo})
    c.lookAt(${mira})
    R.render(escena, c)
    const gl = R.getContext()
    const ancho = gl.drawingBufferWidth
    const alto = gl.drawingBufferHeight
    const b = new Uint8Array(ancho * alto * 4)
    gl.readPixels(0, 0, ancho, alto, gl.RGBA, gl.UNSIGNED_BYTE, b)
    let texto = ''
    for (let i = 0; i < b.length; i += 8192) texto += String.fromCharCode(...b.subarray(i, i + 8192))
    ;({ ancho, alto, texto: btoa(texto), llamadas: R.info.render.calls })
  }`)
  return { ...f, bytes: Buffer.from(f.texto, 'base64') }
}

/** Draw calls of all shadow maps of one frame. */
export async function llamadasDeSombras(pagina: Page): Promise<number> {
  await pagina.evaluate(`{
    const { R, sombras } = __qvr
    const gl = R.getContext()
    globalThis.deSombras = 0
    for (const nombre of ['drawElements', 'drawElementsInstanced', 'drawArrays']) {
      const dibujar = gl[nombre]
      gl[nombre] = (...a) => {
        if (gl.getParameter(gl.VIEWPORT)[2] === sombras.uSombraTam.value.x) deSombras++
        dibujar.apply(gl, a)
      }
    }
  }`)
  // The maps are drawn only while time passes.
  await avanzar(pagina, 1)
  return pagina.evaluate('deSombras')
}

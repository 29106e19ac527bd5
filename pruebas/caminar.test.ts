// Walks through the plain test stage as a player would: with keys on a desktop, with fingers on a phone, and
// with a pad, in each of the three views.
import { mkdirSync, writeFileSync } from 'node:fs'
import type { Browser, CDPSession, Page } from 'playwright-core'
import { afterAll, beforeAll, describe, expect, inject, test } from 'vitest'
import { abrirNavegador, abrirPagina, ESCRITORIO, TELEFONO } from './navegador'

type Rumbo = 'norte' | 'sur' | 'este' | 'oeste'
/** Axis and sign of each way in the stage. */
const EJE: Record<Rumbo, [eje: 0 | 2, signo: 1 | -1]> = {
  norte: [2, -1],
  sur: [2, 1],
  este: [0, 1],
  oeste: [0, -1],
}

interface Manos {
  empujar(r: Rumbo): Promise<void>
  soltar(): Promise<void>
  agachar(): Promise<void>
}

/** The page's registry, as far as this walk reads it. */
interface Registro {
  rig: { position: { toArray(): number[] } }
  trabas: { pared: boolean; agachado: boolean; reptando: boolean; enSuelo: boolean }
}
declare global {
  interface Window {
    __qvr: Registro
  }
}

const teclado = (pagina: Page): Manos => {
  const teclas = { norte: 'KeyW', sur: 'KeyS', este: 'KeyD', oeste: 'KeyA' }
  let tecla = ''
  return {
    empujar: r => pagina.keyboard.down((tecla = teclas[r])),
    soltar: () => pagina.keyboard.up(tecla),
    agachar: () => pagina.keyboard.press('KeyC'),
  }
}

/** One finger on the stick; the posture button is tapped. */
async function dedos(pagina: Page): Promise<Manos> {
  const cdp: CDPSession = await pagina.context().newCDPSession(pagina)
  const centro = async (sel: string) => {
    const c = await pagina.locator(sel).boundingBox()
    if (!c) throw new Error(`${sel} isn't shown`)
    return { x: c.x + c.width / 2, y: c.y + c.height / 2, r: c.width / 2 }
  }
  const tocar = (type: 'touchStart' | 'touchMove' | 'touchEnd', puntos: { x: number; y: number }[]) =>
    cdp.send('Input.dispatchTouchEvent', { type, touchPoints: puntos })
  return {
    async empujar(r) {
      const { x, y, r: radio } = await centro('#joy')
      const [eje, signo] = EJE[r]
      await tocar('touchStart', [{ x, y }])
      const d = signo * radio * 0.9
      await tocar('touchMove', [{ x: eje === 0 ? x + d : x, y: eje === 2 ? y + d : y }])
    },
    soltar: async () => void (await tocar('touchEnd', [])),
    async agachar() {
      const { x, y } = await centro('#tactil [data-b=cruz]')
      await pagina.touchscreen.tap(x, y)
    },
  }
}

const FOTOS = process.env.HW_FOTOS

/** Takes a picture and answers how many different colours it shows: a camera inside a wall sees hardly any. */
async function fotografiar(pagina: Page, nombre: string): Promise<number> {
  const png = await pagina.screenshot()
  if (FOTOS) {
    mkdirSync(FOTOS, { recursive: true })
    writeFileSync(`${FOTOS}/${nombre}.png`, png)
  }
  return pagina.evaluate(async datos => {
    const imagen = await createImageBitmap(await (await fetch(`data:image/png;base64,${datos}`)).blob())
    const lienzo = new OffscreenCanvas(160, 90)
    const ctx = lienzo.getContext('2d')
    if (!ctx) return 0
    ctx.drawImage(imagen, 0, 0, 160, 90)
    const { data } = ctx.getImageData(0, 0, 160, 90)
    const vistos = new Set<number>()
    for (let i = 0; i < data.length; i += 4)
      vistos.add(((data[i] >> 3) << 10) | ((data[i + 1] >> 3) << 5) | (data[i + 2] >> 3))
    return vistos.size
  }, png.toString('base64'))
}

const estado = (pagina: Page) =>
  pagina.evaluate(() => {
    const { rig, trabas } = window.__qvr
    const [x, y, z] = rig.position.toArray()
    const vista = document.getElementById('opt-vista')?.textContent ?? ''
    return { x, y, z, vista, ...trabas }
  })

async function entrar(navegador: Browser, opciones: typeof ESCRITORIO, vista: string) {
  const abierta = await abrirPagina(navegador, `${inject('sitio')}visor/?esc=prueba`, opciones)
  const { pagina } = abierta
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  // The stored view survives a reload; here it is chosen as a player does.
  for (let i = 0; i < 3 && !(await estado(pagina)).vista.includes(vista); i++)
    await pagina.keyboard.press('KeyV')
  expect((await estado(pagina)).vista).toContain(vista)
  return abierta
}

describe.each([
  ['desktop', ESCRITORIO],
  ['phone', TELEFONO],
] as const)('%s', (aparato, opciones) => {
  let navegador: Browser
  beforeAll(async () => {
    navegador = await abrirNavegador()
  })
  afterAll(() => navegador.close())

  test.each(['1ra persona', 'sobre el hombro', 'original'])(
    'below the ledge and through the duct: %s',
    async vista => {
      const { pagina, errores, cerrar } = await entrar(navegador, opciones, vista)
      const manos = aparato === 'phone' ? await dedos(pagina) : teclado(pagina)
      /** Walks until the player has passed a line of the stage. */
      const hasta = async (r: Rumbo, linea: number) => {
        const [eje, signo] = EJE[r]
        await manos.empujar(r)
        await pagina.waitForFunction(
          ([e, s, l]) => (window.__qvr.rig.position.toArray()[e] - l) * s >= 0,
          [eje, signo, linea],
          { timeout: 15_000, polling: 'raf' },
        )
        await manos.soltar()
      }
      const foto = async (lugar: string) =>
        expect(await fotografiar(pagina, `${aparato}-${vista}-${lugar}`), lugar).toBeGreaterThan(20)

      await foto('inicio')
      await hasta('norte', 1)
      await hasta('oeste', -7.5)
      await manos.empujar('norte')
      await pagina.waitForTimeout(1500)
      await manos.soltar()
      expect((await estado(pagina)).z, 'the ledge stops who stands').toBeGreaterThan(0.1)
      await foto('cornisa')
      await manos.agachar()
      await hasta('norte', -1)
      expect(await estado(pagina)).toMatchObject({ reptando: true, enSuelo: true })
      await foto('bajo-cornisa')
      await hasta('norte', -2.8)
      await manos.agachar()
      await hasta('oeste', -8.9)
      await manos.agachar()
      await hasta('norte', -5.3)
      const dentro = await estado(pagina)
      expect(dentro.vista).toContain(vista === 'original' ? vista : '1ra persona')
      await foto('ducto')
      await hasta('norte', -7.2)
      await manos.agachar()
      await expect.poll(async () => (await estado(pagina)).agachado).toBe(false)
      expect((await estado(pagina)).vista).toContain(vista)
      await foto('otra-sala')

      // Pressed to the far wall, then along it.
      await manos.empujar('norte')
      await pagina.waitForFunction(() => window.__qvr.trabas.pared, null, { timeout: 10_000 })
      await manos.soltar()
      const { x } = await estado(pagina)
      await manos.empujar('este')
      await pagina.waitForTimeout(1000)
      await foto('pared')
      const despues = await estado(pagina)
      await manos.soltar()
      expect(despues.pared).toBe(true)
      expect(despues.x - x).toBeGreaterThan(0.3)
      expect(errores.filter(e => !e.includes('404'))).toEqual([])
      await cerrar()
    },
  )
})

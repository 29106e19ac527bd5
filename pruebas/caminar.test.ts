// Walks through the plain test stage as a player would: with keys on a desktop, with fingers on a phone, and
// with a pad, in each of the three views.
import { mkdirSync, writeFileSync } from 'node:fs'
import type { CDPSession, Page } from 'playwright-core'
import { describe, expect, test } from 'vitest'
import { ESCRITORIO, TELEFONO } from './navegador'
import { abrirVisor, cuadros, jugada } from './sitio'

type Rumbo = 'norte' | 'sur' | 'este' | 'oeste'
/** Axis and sign of each way in the stage. */
const EJE: Record<Rumbo, [eje: 0 | 2, signo: 1 | -1]> = {
  norte: [2, -1],
  sur: [2, 1],
  este: [0, 1],
  oeste: [0, -1],
}

/**
 * What a player can do on any device, so one walk serves both keys and fingers. A push lasts until
 * soltar, and its direction is worked out once, when it begins.
 */
interface Manos {
  empujar(r: Rumbo): Promise<void>
  soltar(): Promise<void>
  agachar(): Promise<void>
}

declare global {
  interface Window {
    __controles: { simular(fn: () => unknown[]): void }
  }
}

/** Quarter turns to the left from ahead: 0 ahead, 1 left, 2 back, 3 right, as the view stands now. */
async function lado(pagina: Page, r: Rumbo): Promise<number> {
  // The rig's turn is rounded to whole quarters. With the view one quarter to the left, 'norte'
  // gives 0 - 1 = -1, and the added 4 makes it 3, to the right; JavaScript's % keeps the minus
  // sign, hence the second % 4.
  const girado = await pagina.evaluate(() => window.__qvr.rig.rotation.y / (Math.PI / 2))
  return (((['norte', 'oeste', 'sur', 'este'].indexOf(r) - Math.round(girado)) % 4) + 4) % 4
}

const teclado = (pagina: Page): Manos => {
  // Kept from push to release: the view may turn in between, and asking lado again could then let
  // go of a key that was never down.
  let tecla = ''
  return {
    async empujar(r) {
      // The keys stand in the order of lado's answers: ahead, left, back, right.
      tecla = ['KeyW', 'KeyA', 'KeyS', 'KeyD'][await lado(pagina, r)]
      await pagina.keyboard.down(tecla)
    },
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
      const a = (await lado(pagina, r)) * (Math.PI / 2)
      await tocar('touchStart', [{ x, y }])
      // Screen y grows downwards, so 0 turns moves the finger up by 0.9 of the radius and one
      // quarter moves it left by as much. Staying under the full radius keeps it on the stick.
      await tocar('touchMove', [{ x: x - Math.sin(a) * radio * 0.9, y: y - Math.cos(a) * radio * 0.9 }])
    },
    // A touchEnd must carry no points in the protocol; the void drops its answer, so that the type
    // fits Manos.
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
  // Pictures are written to disk only if HW_FOTOS names a folder; the colours are counted either
  // way.
  if (FOTOS) {
    mkdirSync(FOTOS, { recursive: true })
    writeFileSync(`${FOTOS}/${nombre}.png`, png)
  }
  // The page itself decodes the picture, because it has a canvas at hand and Node has none; the
  // bytes cross over as base64.
  return pagina.evaluate(async datos => {
    const imagen = await createImageBitmap(await (await fetch(`data:image/png;base64,${datos}`)).blob())
    // One fixed size for desktop and phone, so the same threshold on the number of colours serves
    // both.
    const lienzo = new OffscreenCanvas(160, 90)
    const ctx = lienzo.getContext('2d')
    if (!ctx) return 0
    ctx.drawImage(imagen, 0, 0, 160, 90)
    const { data } = ctx.getImageData(0, 0, 160, 90)
    const vistos = new Set<number>()
    // Four bytes a pixel, with alpha left out. Only the top five bits of each channel count: 200
    // and 207 both become 25, so faint noise doesn't pass for new colours.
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
    // The fields of trabas, such as pared, agachado and reptando, land beside the position; spread
    // last, they would win over an equal name.
    return { x, y, z, vista, ...trabas }
  })

const VISTAS = { primera: 'first person', hombro: 'over the shoulder', arriba: 'original' }
type Vista = keyof typeof VISTAS

/** Presses the view key until the view is there. */
async function mirar(pagina: Page, vista: Vista): Promise<void> {
  // The view is read before each press, so one that is already there costs none. After three
  // presses the loop gives up and the check below fails.
  for (let i = 0; i < 3 && !(await estado(pagina)).vista.includes(VISTAS[vista]); i++)
    await pagina.keyboard.press('KeyV')
  expect((await estado(pagina)).vista).toContain(VISTAS[vista])
  // The camera stands in its new place, and directions follow it.
  await cuadros(pagina, 2)
}

async function entrar(opciones: typeof ESCRITORIO) {
  const abierta = await abrirVisor('?esc=prueba', opciones)
  // A missing element gives undefined, which keeps the wait going just as a visible loading screen
  // does.
  await abierta.pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  return abierta
}

/** Small enough to be drawn in software while other tests run beside this one. */
const MESA = { ...ESCRITORIO, viewport: { width: 960, height: 540 } }

describe.each([
  ['desktop', MESA],
  ['phone', TELEFONO],
] as const)('%s', (aparato, opciones) => {
  test('through the door, along a wall, through the duct and below the ledge, in all three views', async () => {
    const { pagina, errores, cerrar } = await entrar(opciones)
    // Guards have their own tests.
    await pagina.evaluate(() => document.getElementById('modo-guardias')?.click())
    const manos = aparato === 'phone' ? await dedos(pagina) : teclado(pagina)
    /** Walks until the player has passed a line of the stage. */
    const hasta = async (r: Rumbo, linea: number) => {
      const [eje, signo] = EJE[r]
      // For 'norte' and -8 this reads (z - -8) * -1 >= 0: z = -7 gives -1, not yet; z = -9 gives
      // 1, passed. The space before the number matters, as "--8" wouldn't parse.
      const pasado = `(__qvr.rig.position.toArray()[${eje}] - ${linea}) * ${signo} >= 0`
      await jugada(pagina, () => manos.empujar(r), pasado, manos.soltar)
    }
    /** Pictures of a place in every view; ends in `vista`. */
    const fotos = async (lugar: string, vista: Vista) => {
      for (const v of ['primera', 'hombro', 'arriba'] as const) {
        await mirar(pagina, v)
        expect(await fotografiar(pagina, `${aparato}-${lugar}-${v}`), `${lugar}, ${v}`).toBeGreaterThan(20)
      }
      await mirar(pagina, vista)
    }

    await fotos('start', 'primera')
    await hasta('norte', -8)

    await mirar(pagina, 'arriba')
    await jugada(pagina, () => manos.empujar('norte'), '__qvr.trabas.pared', manos.soltar)
    // The goal is relative to where he met the wall: 0.3 to the west along it, after which he must
    // still be against it.
    await hasta('oeste', (await estado(pagina)).x - 0.3)
    expect((await estado(pagina)).pared).toBe(true)
    await fotos('wall', 'hombro')

    await hasta('sur', -10)
    await hasta('oeste', -7.6)
    await manos.agachar()
    // Crawling, he is easily stopped before the opening.
    await hasta('oeste', -8.8)
    await hasta('sur', -6)
    // The walk came in over the shoulder, so the duct itself has to change the view, and leaving
    // it at the other end has to bring the old one back.
    expect((await estado(pagina)).vista, 'ducts are crawled in first person').toContain(VISTAS.primera)
    expect(await fotografiar(pagina, `${aparato}-duct`)).toBeGreaterThan(20)
    await hasta('sur', -4.2)
    expect((await estado(pagina)).vista).toContain(VISTAS.hombro)
    await manos.agachar()
    await expect.poll(async () => (await estado(pagina)).agachado).toBe(false)

    await hasta('este', -8)
    // No line to wait for here: standing, he must not get through, so the push lasts a fixed 40
    // frames and his place is checked afterwards.
    await manos.empujar('sur')
    await cuadros(pagina, 40)
    await manos.soltar()
    expect((await estado(pagina)).z, 'the ledge stops who stands').toBeLessThan(-2.1)
    await manos.agachar()
    await hasta('sur', -1.2)
    expect(await estado(pagina)).toMatchObject({ reptando: true, enSuelo: true })
    await fotos('ledge', 'hombro')
    expect(errores.filter(e => !e.includes('404'))).toEqual([])
    await cerrar()
  }, 400_000)
})

test('a pad walks, crouches and works the menu, and what it pressed there does nothing in the game', async () => {
  const { pagina, cerrar } = await entrar(MESA)
  // Each call replaces the whole pad: buttons not in the list are up and the sticks return to
  // rest, so mando([]) lets go of everything. The five frames give the game time to read it.
  const mando = async (botones: number[], ejes = [0, 0, 0, 0]) => {
    await pagina.evaluate(
      ([b, axes]) => {
        const buttons = Array.from({ length: 17 }, (_, i) => ({
          pressed: b.includes(i),
          touched: b.includes(i),
          value: b.includes(i) ? 1 : 0,
        }))
        const pad = { id: 'pad', index: 0, connected: true, mapping: 'standard', timestamp: 0, axes, buttons }
        window.__controles.simular(() => [pad])
      },
      [botones, ejes] as const,
    )
    await cuadros(pagina, 5)
  }
  const abierto = () => pagina.evaluate(() => !document.getElementById('panel')?.classList.contains('oculto'))
  const CRUZ = 0
  const SELECT = 8
  const START = 9

  const antes = await estado(pagina)
  await mando([], [0, -0.4, 0, 0])
  await pagina.waitForFunction(z => window.__qvr.rig.position.toArray()[2] < z - 0.5, antes.z)
  await mando([])
  await mando([CRUZ])
  expect((await estado(pagina)).agachado).toBe(true)
  await mando([])
  await mando([START])
  expect(await abierto()).toBe(true)
  await mando([])
  await mando([CRUZ])
  expect(await abierto()).toBe(false)
  // Still crouched: the press that closed the menu didn't reach the game as well. Only after a
  // release does the next press make him stand.
  expect((await estado(pagina)).agachado).toBe(true)
  await mando([])
  await mando([CRUZ])
  expect((await estado(pagina)).agachado).toBe(false)

  // Nor does what he still holds as photo mode ends.
  await mando([])
  const fotografia = (si: boolean) =>
    pagina.waitForFunction(si => (window.__qvr.pantalla === 'foto') === si, si)
  await pagina.keyboard.press('KeyO')
  await fotografia(true)
  // Both buttons go down in photo mode and stay down while KeyO ends it. Nine frames later the
  // screen must still be 'juego', so a button held over doesn't count as a new press.
  await mando([SELECT, START])
  await pagina.keyboard.press('KeyO')
  await fotografia(false)
  await cuadros(pagina, 9)
  expect(await pagina.evaluate(() => window.__qvr.pantalla)).toBe('juego')
  await cerrar()
})

// The developers' probe on the real page: a receiver that wants events gets them, each once, and pictures of the game as
// it was drawn.
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import { abrirPagina, enEscenario } from './navegador'
import { CHICA, cuadros, hasta, navegador, RITMO } from './sitio'

/**
 * For the type checker only, nothing of it is left at run time. The functions handed to evaluate
 * run in the page and find the real object there.
 */
declare const __qvr: Window['__qvr'] & { imagen: { filtro: { poner(m: string): void } } }

/**
 * Only the kind is certain; the other fields depend on it and stay unknown, so the tests compare
 * them through matchers.
 */
interface Recibido {
  tipo: string
  [k: string]: unknown
}

/** Answers the probe in this page from now on, and keeps what it sends. */
async function escuchar(pagina: Page) {
  const llegan: Recibido[] = []
  const fotos: string[] = []
  // Has to be in place before the page is opened, or its first question would go to the site. A
  // GET is answered with the header that announces a receiver; other requests carry a batch of
  // events and perhaps a picture.
  await pagina.route('**/__tele', ruta => {
    const pedido = ruta.request()
    if (pedido.method() === 'GET') return ruta.fulfill({ status: 204, headers: { 'X-QVR-Tele': '1' } })
    const { ev, foto } = pedido.postDataJSON()
    llegan.push(...ev)
    if (foto) fotos.push(foto)
    return ruta.fulfill({ status: 204 })
  })
  // Both look at the living arrays: de filters anew each time, so a poll sees what has arrived
  // since.
  return { fotos, de: (tipo: string) => llegan.filter(e => e.tipo === tipo) }
}

test('a receiver hears of an alert, a refusing door and a death once, and F8 sends the picture without its filter', async () => {
  // Starts blank so that the receiver can be installed first. Service workers are blocked because
  // requests that one of them handles would bypass the route.
  const { pagina, errores } = await abrirPagina(
    navegador,
    'about:blank',
    { ...CHICA, serviceWorkers: 'block' },
    RITMO,
  )
  const { fotos, de } = await escuchar(pagina)
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await enEscenario(pagina)
  await hasta(pagina, '__tele.estado().pasadas > 0')

  /** F8, and how far the picture that it sends is from the same view drawn plainly; 0 to 255. */
  const marcar = async (filtro: string) => {
    await pagina.evaluate(m => {
      __qvr.imagen.filtro.poner(m)
    }, filtro)
    // Gives the page time to draw with the new filter before the picture is asked for.
    await cuadros(pagina, 3)
    const n = fotos.length
    await pagina.keyboard.press('F8')
    await expect.poll(() => fotos.length).toBe(n + 1)
    await pagina.waitForTimeout(2000)
    return fotos[n]
  }
  const lisa = await marcar('ninguno')
  const conTubo = await marcar('crt')
  // Decoded in the page, where images and canvases exist. Both pictures become plain RGBA bytes,
  // compared one by one.
  const lejos = await pagina.evaluate(
    async urls => {
      const [a, b] = await Promise.all(
        urls.map(async u => {
          const im = new Image()
          im.src = u
          await im.decode()
          const c = new OffscreenCanvas(im.width, im.height).getContext('2d')!
          c.drawImage(im, 0, 0)
          return c.getImageData(0, 0, im.width, im.height).data
        }),
      )
      let suma = 0
      let luz = 0
      for (let i = 0; i < a.length; i++) {
        suma += Math.abs(a[i] - b[i])
        // Alpha is left out of the sum but counts in the length: an even grey of 40 comes out as
        // 30.
        if (i % 4 < 3) luz += a[i]
      }
      return { distancia: suma / a.length, luz: luz / a.length }
    },
    [lisa, conTubo],
  )
  // Two black pictures would be equal as well, so brightness is checked before likeness.
  expect(lejos.luz).toBeGreaterThan(10)
  expect(lejos.distancia).toBeLessThan(3)

  await pagina.evaluate(async () => {
    const { juego, inventario } = __qvr
    const esperar = (ms: number) => new Promise(si => setTimeout(si, ms))
    // For three seconds; a page that stops in between would begin anew.
    const { now } = performance
    const t = performance.now()
    // Twelve refusals at pretended times from 0 to 2750 ms, for which a single door event is
    // expected. The loop never awaits, so no frame runs on the false clock before it is put back.
    for (let i = 0; i < 12; i++) {
      performance.now = () => t + i * 250
      inventario?.puedeAbrir({ nombre: 0x77, nivel: 7 })
    }
    performance.now = now
    // The name matters: the alert's event is expected to name its caller, and the check below
    // looks for pedirAlerta at the start. Renamed or written inline, it would no longer match.
    const pedirAlerta = (modo: 0 | 1) => juego?.ponerModo(modo)
    for (const modo of [1, 0] as const) {
      pedirAlerta(modo)
      await esperar(800)
    }
    while (juego && !juego.muerto) {
      juego.dañoOrvek(90, 1)
      await esperar(100)
    }
  })
  // Events arrive some time after what they tell of, so this one is waited for; the others are
  // then looked at without polling.
  await expect.poll(() => de('gameover').length).toBe(1)
  expect(de('alerta')).toMatchObject([{ fin: 'terminó', quien: expect.stringMatching(/^pedirAlerta /) }])
  expect(de('muerte')).toHaveLength(1)
  expect(de('muerte')[0].causa).toBe('bala')
  expect(de('puerta')).toHaveLength(1)
  // One for each F8 above; nothing that happened since may have added a mark.
  expect(de('marca').map(m => m.motivo)).toEqual(['marca', 'marca'])
  expect(errores).toEqual([])
  await pagina.context().close()
})

test('in the headset both sticks together make one mark, with what the left eye saw', async () => {
  // An empty page first: the receiver has to be there when the game asks for it.
  const c = await abrirConCasco('about:blank', {
    viewport: { width: 640, height: 320 },
    serviceWorkers: 'block',
  })
  const { pagina } = c
  const { fotos, de } = await escuchar(pagina)
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await enEscenario(pagina)
  await c.entrar()
  await expect.poll(() => de('xr').map(e => e.fase)).toContain('inicio')
  expect(de('xr').find(e => e.fase === 'inicio')).toMatchObject({ sentado: false, esc: 'prueba' })

  const sacada = () => de('marca').filter(e => e.motivo === 'marca').length
  // Both sticks go down together and come up together. Six frames in each state let the game see
  // the press as well as the release.
  for (const si of [true, false]) {
    await Promise.all([c.poner('left', 'thumbstick', si), c.poner('right', 'thumbstick', si)])
    await c.cuadros(6)
  }
  // Exactly one: holding both for several frames mustn't count again.
  await expect.poll(sacada).toBe(1)
  const [marca] = de('marca').filter(e => e.motivo === 'marca')
  expect(marca).toMatchObject({ xr: true, ojos: { sentado: false } })
  expect(marca.luz).toBeGreaterThan(5)
  expect(fotos.length).toBeGreaterThan(0)

  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await expect.poll(() => de('xr').map(e => e.fase)).toContain('fin')
  await pagina.context().close()
})

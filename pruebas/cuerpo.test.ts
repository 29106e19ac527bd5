// The player's body on the page: seen from outside, its shadow seen in every view, and feet that stand where
// they step. The page's clock is stepped by hand, so that every frame lasts the same.
import type { Page } from 'playwright-core'
import { expect, inject, test } from 'vitest'
import { abrirPagina } from './navegador'
import { navegador } from './sitio'

async function entrar(vista: string) {
  const abierta = await abrirPagina(navegador, 'about:blank', { viewport: { width: 320, height: 240 } })
  const { pagina } = abierta
  await pagina.addInitScript(v => {
    localStorage.setItem('hw_vista', v)
    localStorage.setItem('hw_idioma_texto', 'es')
  }, vista)
  await pagina.clock.install()
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden, null, {
    polling: 100,
  })
  // Far enough ahead that the clock isn't there already when a busy machine gets to it.
  await pagina.clock.pauseAt(await pagina.evaluate(() => Date.now() + 20_000))
  // How far one has come on his round by now, the machine decides.
  await pagina.evaluate(
    'for (const g of __qvr.juego.ctx.guardias) Object.assign(g, { inactivo: true }).o.visible = false',
  )
  await pagina.addStyleTag({ content: '#hud, #mostrar, #aviso, #mira { display: none !important }' })
  return abierta
}

/** Picture elements that differ between two pictures. */
async function distintos(pagina: Page, a: Buffer, b: Buffer): Promise<number> {
  return pagina.evaluate(
    async pngs => {
      const [x, y] = await Promise.all(
        pngs.map(async p => {
          const m = await createImageBitmap(await (await fetch(`data:image/png;base64,${p}`)).blob())
          const ctx = new OffscreenCanvas(m.width, m.height).getContext('2d')
          ctx?.drawImage(m, 0, 0)
          return ctx?.getImageData(0, 0, m.width, m.height).data ?? []
        }),
      )
      let n = 0
      for (let i = 0; i < x.length; i += 4) if (Math.abs(x[i + 1] - y[i + 1]) > 6) n++
      return n
    },
    [a.toString('base64'), b.toString('base64')],
  )
}

/** Elements of the picture that are there only because of the body. */
async function delCuerpo(pagina: Page, sombras: boolean): Promise<number> {
  await pagina.evaluate(si => {
    const boton = document.getElementById('opt-sombras')
    if (boton?.textContent?.endsWith('sí') !== si) boton?.click()
  }, sombras)
  await pagina.clock.runFor(40)
  const con = await pagina.screenshot()
  const escala = (k: number) =>
    pagina.evaluate(v => {
      window.__qvr.cuerpo?.obj.scale.setScalar(v)
    }, k)
  await escala(0.001)
  await pagina.clock.runFor(40)
  const sin = await pagina.screenshot()
  await escala(1)
  return distintos(pagina, con, sin)
}

test('seen from outside only, but with a shadow in every view', async () => {
  const { pagina, errores, cerrar } = await entrar('hombro')
  // Beside the lamp of the far room, looking down.
  await pagina.evaluate(() => {
    window.__qvr.rig.position.set(1, 0.1, -8)
    window.__qvr.pitch = -0.9
  })
  await pagina.clock.runFor(1500)
  const fuera = { cuerpo: await delCuerpo(pagina, false), conSombra: await delCuerpo(pagina, true) }
  expect(fuera.cuerpo).toBeGreaterThan(700)
  expect(fuera.conSombra).toBeGreaterThan(fuera.cuerpo + 200)

  await pagina.keyboard.press('KeyV')
  await pagina.keyboard.press('KeyV')
  await pagina.evaluate(() => {
    window.__qvr.pitch = -1.2
  })
  await pagina.clock.runFor(1000)
  expect(await delCuerpo(pagina, false)).toBeLessThan(40)
  expect(await delCuerpo(pagina, true)).toBeGreaterThan(200)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('a foot that stands on the floor stays where it is', async () => {
  const { pagina, cerrar } = await entrar('hombro')
  await pagina.keyboard.down('KeyW')
  await pagina.clock.runFor(500)
  const pies: [x: number, y: number, z: number][][] = []
  for (let i = 0; i < 40; i++) {
    await pagina.clock.runFor(16)
    pies.push(
      await pagina.evaluate(() =>
        ['hueso_12', 'hueso_15'].map(h => {
          const e = window.__qvr.cuerpo?.obj.getObjectByName(h)?.matrixWorld.elements
          return [e?.[12] ?? 0, e?.[13] ?? 0, e?.[14] ?? 0] as [number, number, number]
        }),
      ),
    )
  }
  const camino = Math.abs(pies[39][0][2] - pies[0][0][2])
  const quietos = [0, 1].map(pie => {
    const apoyados = pies.slice(1).flatMap((p, i) => {
      const [x, y, z] = p[pie]
      const [ax, ay, az] = pies[i][pie]
      return y < 0.085 && ay < 0.085 ? [Math.hypot(x - ax, z - az)] : []
    })
    return { cuadros: apoyados.length, resbala: Math.max(...apoyados) }
  })
  expect(camino).toBeGreaterThan(1)
  for (const q of quietos) {
    expect(q.cuadros).toBeGreaterThan(3)
    // The body itself moves 55 mm in a frame.
    expect(q.resbala).toBeLessThan(0.02)
  }
  await cerrar()
})

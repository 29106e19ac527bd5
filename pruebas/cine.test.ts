// Scenes and the game's flat picture in the headset: from inside, on the cinema screen, on the big screen.
import { expect, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import { insistir } from './navegador'
import { recordando } from './sitio'

/** Draws a screen that shows one dark colour in each of its looks, and answers a dark and a clear line. */
const MIRADAS = `{
  const { R, demo, paneles } = __qvr
  const { telon } = paneles.cine
  const lamina = telon.filmar(R, r => {
    r.setClearColor(0x1a4026, 1)
    r.render(new demo._escenaFundido.constructor(), demo._camOrto)
  })
  const malla = telon.malla.clone()
  malla.scale.set(2 / telon.ancho, 2 / telon.alto, 1)
  const destino = new lamina.texture.renderTarget.constructor(4, 224)
  const xr = R.xr.enabled
  const antes = R.getRenderTarget()
  R.xr.enabled = false
  globalThis.miradas = [null, 'gris', 'sepia', 'nvg', 'termica'].map(m => {
    telon.mostrar(lamina.texture, m)
    R.setRenderTarget(destino)
    R.render(malla, demo._camOrto)
    return [223, 222].map(y => {
      const p = new Uint8Array(4)
      R.readRenderTargetPixels(destino, 0, y, 1, 1, p)
      return [...p.slice(0, 3)].join(' ')
    })
  })
  R.xr.enabled = xr
  R.setRenderTarget(antes)
  destino.dispose()
}`

test('a scene is watched from inside and on a screen, skipped, and the game goes on on another one', {
  timeout: 400_000,
}, async () => {
  const c = await abrirConCasco('?esc=salina&escenas', {
    viewport: { width: 640, height: 320 },
    ...recordando({ hw_vista: 'arriba' }),
  })
  const { hasta, pagina, cuadros } = c
  await hasta('__qvr.demo?.activa')
  // It has no end until all of it has been looked at.
  await pagina.evaluate(`{
    const { demo } = __qvr
    const { sector } = demo
    demo._conAudio = false
    setInterval(() => {
      if (demo.sector === sector && demo.tiempo > 25) demo.tiempo = 20
    }, 100)
  }`)
  await c.ponerse()
  // His head is where the scene's camera is.
  const lejos = '__qvr.paneles.cab.pos.distanceTo(__qvr.demo.camara.position)'
  await hasta(`${lejos} < 0.1`)
  await pagina.evaluate(`
    Object.defineProperty(document, 'hidden', { get: () => true, configurable: true })
    document.dispatchEvent(new Event('visibilitychange'))`)
  const t = await pagina.evaluate('__qvr.demo.tiempo')
  await hasta(`__qvr.demo.tiempo !== ${t}`)
  await c.foto('cine-adentro')

  await pagina.evaluate(
    "dispatchEvent(new CustomEvent('qvr:opcion', { detail: { clave: 'vrcine', valor: false } }))",
  )
  await hasta('__qvr.paneles.cine.pivote.visible')
  await cuadros(2)
  await c.foto('cine-pantalla')
  await pagina.evaluate(MIRADAS)
  expect(await pagina.evaluate('miradas')).toEqual([
    ['26 64 38', '26 64 38'],
    ['50 50 50', '50 50 50'],
    ['50 39 23', '50 39 23'],
    ['138 186 126', '184 248 168'],
    ['104 16 16', '139 21 21'],
  ])

  await insistir(
    () => pagina.evaluate('!__qvr.demo.ocupada'),
    () => c.pulsar('right', 'a-button'),
  )
  // What the headset asks has waited for the end of the scene.
  await c.contestar()
  await hasta('__qvr.paneles.pantallaActiva && !__qvr.paneles.cine.pivote.visible')
  await pagina.evaluate("__qvr.guion.op.efecto({ tipo: 'CINEMA', nombre: 1, opts: {} })")
  await hasta("__qvr.paneles.estado().barras?.k === 1 && __qvr.paneles.barras.donde === 'pantalla'")
  await c.foto('cine-juego')
  expect(c.errores).toEqual([])
  await c.cerrar()
})

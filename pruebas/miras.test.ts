// The weapon in view and the sights, with real keys: shots land where the dot is, weapons make way for sights,
// and goggles colour the picture.
import type { BrowserContextOptions, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { insistir } from './navegador'
import { abrirEscenario, CHICA, cuadros, hasta, mientras, poner, recordando, sinGuardias } from './sitio'

const TACTIL = { viewport: { width: 480, height: 240 }, hasTouch: true, isMobile: true }

/**
 * The first two tests share this page: the first leaves it open, over the shoulder, and the second
 * goes on from there and closes it. They must run in this order; the others open their own.
 */
let pagina: Page
let errores: string[]

async function entrar(resto = '', op: BrowserContextOptions = CHICA): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario(`bombas${resto}`, op))
  // Nobody disturbs, and he has everything. With binoculars in the doorway a friend would show him round.
  await sinGuardias(pagina)
  await poner(pagina, [0, 0, 10])
  await pagina.evaluate('__qvr.inventario.darTodo()')
  // The silencer goes on the pistol by itself; a trigger held meanwhile is let go.
  await hasta(pagina, '__qvr.armas.silenciada')
}

/**
 * `equipar(0, 2)` asks for item −1 with weapon 0, then for item 2 with weapon 0. A weapon of −1
 * leaves his hands empty.
 */
const equipar = async (arma: number, item = -1) => {
  // Some don't go together: first he puts away what he has.
  for (const id of [-1, item])
    await pagina.evaluate(`{ __qvr.inventario.equiparItem(${id}); __qvr.inventario.equiparArma(${arma}) }`)
  // This waits for the weapon alone. Whoever asks for an item waits for its sight, or for
  // `inventario.item`, afterwards.
  await hasta(pagina, `__qvr.armas.actual === ${arma}`)
}

/** Models of the view that are to be seen. */
const aLaVista = () =>
  pagina.evaluate<number>(`(() => {
    const g = __qvr.cam.getObjectByName('arma_vista')
    return g.visible ? g.children.filter(o => o.visible && !o.isLight && !o.isSprite).length : 0
  })()`)

/** Where the next shot lands in the picture: `impacto`, −1..1 from edge to edge. */
const marcarImpactos = () =>
  pagina.evaluate(`{
    const { armas, cam } = __qvr
    const bala = armas.bala.bind(armas)
    armas.bala = (...a) => {
      const r = bala(...a)
      cam.updateMatrixWorld(true)
      globalThis.impacto = r.impacto.clone().project(cam)
      return r
    }
  }`)

test('the bullet lands where the dot is, in first person and over the shoulder; nothing is left of the shots', async () => {
  await entrar()
  await equipar(0)
  // Kept as source, since it is looked at again after each disturbance. `checkVisibility` also
  // notices when a parent hides the picture.
  const suyo = `!document.getElementById("mira").hidden && __qvr.cam.getObjectByName('arma_vista').visible &&
    document.getElementById('invcv').checkVisibility()`
  await hasta(pagina, suyo)
  // An encounter takes the picture, with a camera of its own or with a fade.
  await pagina.evaluate(`{
    const { jefes, rig } = __qvr
    jefes.camaraEspecial = () => ({ pos: rig.position.clone().setY(3), mira: rig.position, verOrvek: true })
  }`)
  await cuadros(pagina, 2)
  expect([await aLaVista(), await pagina.evaluate(suyo)]).toEqual([0, false])
  await pagina.evaluate('__qvr.jefes.camaraEspecial = null')
  await hasta(pagina, suyo)
  // Half a fade is enough to take the dot and the inventory's picture away.
  await pagina.evaluate('__qvr.jefes.hud.negro = 0.5')
  await cuadros(pagina, 2)
  expect(
    await pagina.locator('#invcv, #mira').evaluateAll(l => l.filter(e => e.checkVisibility()).length),
  ).toBe(0)
  await pagina.evaluate('__qvr.jefes.hud.negro = 0')
  await hasta(pagina, suyo)
  // From here on each bullet leaves its landing place in `impacto`. Once per page will do: a
  // second call would wrap the wrapper.
  await marcarImpactos()
  const objetos = () => pagina.evaluate<number>('__qvr.escena.children.length')
  // `impacto` is emptied first, so that the wait at the end can't be met by the shot before. The
  // landing is awaited after the key is up, which holds whether the shot falls on the press or on
  // the release.
  const tirar = async () => {
    await pagina.evaluate('globalThis.impacto = null')
    await pagina.keyboard.down('KeyJ')
    await hasta(pagina, '__qvr.escena.children.some(o => o.isLine && o.visible)')
    // Over the shoulder the camera comes near.
    await cuadros(pagina, 7)
    await pagina.keyboard.up('KeyJ')
    await hasta(pagina, 'globalThis.impacto')
    const [x, y] = await pagina.evaluate<[number, number]>('[impacto.x, impacto.y]')
    // The middle of the picture is (0, 0) and an edge is 1 away, so 0.06 is a small circle around
    // the dot.
    expect(Math.hypot(x, y)).toBeLessThan(0.06)
  }
  await tirar()
  expect(await aLaVista()).toBe(1)
  // Counted after a first shot, so that whatever is made once and kept is in both numbers. Three
  // more shots must then add nothing to the scene.
  const antes = await objetos()
  for (let n = 0; n < 3; n++) await tirar()
  expect(await objetos()).toBe(antes)

  await pagina.keyboard.press('KeyV')
  await hasta(pagina, '__qvr.cuerpo.tercera')
  await tirar()
  expect(await aLaVista()).toBe(0)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
})

test('weapons make way for the sights that need the whole picture', async () => {
  await insistir(
    () => pagina.evaluate('!__qvr.cuerpo.tercera'),
    async () => {
      // V switches back and forth. Without the two frames the view might be looked at too early,
      // and another press would undo this one.
      await pagina.keyboard.press('KeyV')
      await cuadros(pagina, 2)
    },
  )
  // Weapon, item, sight, models in view.
  for (const [arma, item, tipo, modelos] of [
    [0, 2, 'caja', 1],
    [0, 5, 'nvg', 1],
    [0, 12, 'camara', 0],
    [4, -1, 'harpool', 0],
    [9, -1, 'rifle', 0],
  ] as const) {
    await equipar(arma, item)
    await hasta(pagina, `__qvr.miras.armas.tipo === '${tipo}' && __qvr.miras.armas.visible`)
    await hasta(pagina, '!document.getElementById("miraarmacv").hidden')
    // The sight can be there before the weapon has gone, so the count is asked for repeatedly.
    // With item 12, for one, it must come down to 0, while item 2 leaves the weapon in view.
    await expect.poll(aLaVista, { message: tipo }).toBe(modelos)
  }
  await equipar(0, 1)
  // Turning the wheel before the binoculars take input would be lost, and the wait for a narrower
  // `fov` would not end.
  await hasta(pagina, '__qvr.miras.binoculares.aceptaPad')
  expect(await aLaVista()).toBe(0)
  await pagina.mouse.wheel(0, -200)
  await hasta(pagina, '__qvr.cam.fov < 60')
  await pagina.context().close()
})

test('from above, whoever holds the button for his own eyes sees through binoculars and scope, and hits with it', async () => {
  await entrar('', { ...CHICA, ...recordando({ hw_vista: 'arriba' }) })
  await marcarImpactos()
  await equipar(0, 1)
  // The view from above has its own `fov`, so this is measured rather than assumed: were it 50,
  // the zoom would have to bring it below 45, and letting go back to within 0.1 of 50.
  const sinNada = await pagina.evaluate<number>('__qvr.cam.fov')
  await pagina.keyboard.down('KeyE')
  await hasta(pagina, '__qvr.miras.binoculares.aceptaPad')
  await pagina.mouse.wheel(0, -400)
  await hasta(pagina, `__qvr.cam.fov < ${sinNada} * 0.9`)
  await pagina.keyboard.up('KeyE')
  await hasta(pagina, `!__qvr.miras.binoculares.activo && Math.abs(__qvr.cam.fov - ${sinNada}) < 0.1`)

  await equipar(9)
  // E stays down until the end, through aiming and firing: the scope lasts as long as the button
  // is held.
  await pagina.keyboard.down('KeyE')
  await hasta(pagina, '__qvr.miras.armas.tipo === "rifle" && __qvr.armas.zoom > 900')
  // His heart is felt in a pad, too.
  await hasta(pagina, '__controles.vibraciones.some(v => v.mando)')
  // Up a little: a shot along his heading would miss the middle.
  await mientras(pagina, 'KeyW', '__qvr.camJuego.S.rot2.x < -12')
  await pagina.keyboard.press('KeyJ')
  await hasta(pagina, 'globalThis.impacto')
  const [x, y] = await pagina.evaluate<[number, number]>('[impacto.x, impacto.y]')
  expect(Math.hypot(x, y)).toBeLessThan(0.1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test('a phone zooms with two buttons, and he stays on his feet meanwhile', async () => {
  await entrar('', TACTIL)
  await equipar(0, 1)
  await hasta(pagina, '__qvr.miras.binoculares.aceptaPad')
  // Down and up are sent apart, because a tap would be over before the zoom had moved. Both carry
  // pointer 7, so that they belong to one finger.
  const boton = (b: string, que: string) =>
    pagina.dispatchEvent(`#tactil [data-b=${b}]`, que, {
      pointerId: 7,
      pointerType: 'touch',
      isPrimary: true,
    })
  await boton('circulo', 'pointerdown')
  await hasta(pagina, '__qvr.armas.zoomItem > 500')
  await boton('circulo', 'pointerup')
  await boton('cruz', 'pointerdown')
  // The zoom was above 500 when the other button was let go, so falling below 420 takes a real way
  // back.
  await hasta(pagina, '__qvr.armas.zoomItem < 420')
  await boton('cruz', 'pointerup')
  expect(await pagina.evaluate('__qvr.trabas.agachado')).toBe(false)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await pagina.context().close()
})

test.each(['', '&rend=0'])('goggles colour the whole picture; %s', async resto => {
  await entrar(resto)
  // The picture alone.
  await pagina.addStyleTag({ content: 'body > *:not(#juego-lienzo) { display: none !important }' })
  const filtro = '__qvr.R.domElement.style.filter'
  const color = async (item: number) => {
    // The filter from before is remembered for the second goggles: the first pair's filter is
    // still on the canvas then, and a wait for just any filter would end at once and measure the
    // wrong colour.
    const antes = await pagina.evaluate<string>(filtro)
    await equipar(-1, item)
    await hasta(pagina, `__qvr.inventario.item === ${item} && !__qvr.inventario.abierto`)
    await hasta(pagina, `!['', ${JSON.stringify(antes)}].includes(${filtro})`)
    // A screenshot, because the CSS filter is not in the canvas's own pixels. Drawn into a single
    // pixel, it gives roughly the mean colour of the picture, and `slice` drops the alpha.
    const foto = (await pagina.screenshot()).toString('base64')
    return pagina.evaluate<[number, number, number]>(`(async () => {
      const img = new Image()
      img.src = 'data:image/png;base64,${foto}'
      await img.decode()
      const x = new OffscreenCanvas(1, 1).getContext('2d')
      x.imageSmoothingQuality = 'high'
      x.drawImage(img, 0, 0, 1, 1)
      return [...x.getImageData(0, 0, 1, 1).data.slice(0, 3)]
    })()`)
  }
  const [r, g, b] = await color(5)
  // With a mean of 80, 120, 70 the green would pass: 1.3 × 80 is 104.
  expect(g).toBeGreaterThan(1.3 * Math.max(r, b))
  const [tr, tg, tb] = await color(6)
  expect(tr).toBeGreaterThan(1.5 * Math.max(tg, tb))
  await pagina.context().close()
})

// What the player's camera takes is found in the album, with what only it has seen; photo mode holds an alert still
// and gives it back as it was.
import { readFileSync } from 'node:fs'
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirEscenario, CHICA, elegirEntrada, hasta, poner, sinGuardias } from './sitio'

let pagina: Page
let errores: string[]

async function entrar(st: string): Promise<void> {
  ;({ pagina, errores } = await abrirEscenario(st, CHICA))
}

test('a photo shows what the eye has missed, and lies in the album', async () => {
  await entrar('salina')
  await sinGuardias(pagina)
  await pagina.evaluate('{ const i = __qvr.inventario; i.items[12] = 1; i.equiparItem(12) }')
  await poner(pagina, [-6.5, 0, -3], -Math.PI / 2)
  await hasta(pagina, '__qvr.guion.fotoFantasma?.codigo === 1')
  await hasta(pagina, "__qvr.miras.armas.tipo === 'camara'")
  await pagina.keyboard.press('KeyJ')
  await hasta(pagina, '__qvr.inventario.fotos.length === 1')

  await pagina.keyboard.press('Tab')
  await pagina.locator('#opt-titulo').click()
  await elegirEntrada(pagina, 'special')
  await hasta(pagina, "__qvr.titulo.estado === 'especial'")
  await pagina.keyboard.press('ArrowDown')
  await hasta(pagina, '__qvr.titulo.especial.sel === 1')
  await pagina.keyboard.press('Enter')
  await hasta(pagina, "__qvr.titulo.sub?.estado === 'lista' && __qvr.titulo.sub.f > 9")
  await pagina.keyboard.press('Enter')
  await hasta(pagina, "__qvr.titulo.sub.estado === 'foto'")
  // Two pictures belong to the view, imagen 288 wide and velo 254 wide; both must have loaded.
  expect(await pagina.evaluate('[__qvr.titulo.sub.imagen.w, __qvr.titulo.sub.velo.w]')).toEqual([288, 254])
  expect(errores).toEqual([])
  await pagina.context().close()
})

/** All that must not change while one flies round it. */
const JUEGO = `globalThis.foto = () => JSON.stringify([
  __qvr.juego.com.modo, __qvr.juego.com.top, __qvr.juego.vida, __qvr.juego.tiempo,
  __qvr.juego.ctx.guardias.map(g => [g.o.position.toArray(), g.think.t1]),
  __qvr.rig.position.toArray(), __qvr.cam.matrixWorld.elements, __qvr.cuerpo.oculto, __qvr.trabas.pausa,
  document.body.className, document.querySelector('#panel').className, __qvr.R.domElement.style.filter,
])`
/**
 * Sent from inside the page, so that a snapshot and the key fit into one call and no frame of the
 * game can pass between them. A key pressed from the test would need a call of its own.
 */
const TECLA_O = "dispatchEvent(new KeyboardEvent('keydown', { code: 'KeyO', bubbles: true }))"

/** Brightness of the picture at angles to the right of its middle. */
const MEDIR = `async (base64, enX) => {
  const b = await createImageBitmap(await (await fetch('data:image/jpeg;base64,' + base64)).blob())
  const x = new OffscreenCanvas(b.width, b.height).getContext('2d')
  x.drawImage(b, 0, 0)
  const lado = Math.max(2, Math.round(b.height / 40))
  const gris = enX.map(u => {
    const d = x.getImageData(u * b.width - lado / 2, b.height / 2 - lado / 2, lado, lado).data
    return d.reduce((s, v, i) => s + (i % 4 < 3 ? v : 0), 0) / (d.length * 0.75)
  })
  return { w: b.width, h: b.height, gris }
}`

test('photo mode in an alert: pictures of all round, and then the game as it was', async () => {
  await entrar('bombas')
  // The first key wakes the sound, and the stage's song begins.
  await pagina.keyboard.press('ShiftLeft')
  await hasta(pagina, '__qvr.audio.modo !== undefined')
  // The key listener sits in the capture phase, so dicho is emptied before handlers further down
  // the page answer the key. The audio's codigo is wrapped, not replaced: codes are noted as
  // unsigned numbers and still passed on.
  await pagina.evaluate(`{
    ${JUEGO}
    // What the line above the picture has said since the last key: it doesn't stay there for long.
    globalThis.dicho = ''
    const linea = document.querySelector('#cam-aviso')
    new MutationObserver(() => (dicho += linea.textContent)).observe(linea, { childList: true })
    addEventListener('keydown', () => (dicho = ''), true)
    globalThis.musica = []
    const { codigo } = __qvr.audio
    __qvr.audio.codigo = c => { musica.push(c >>> 0); codigo.call(__qvr.audio, c) }
    // Small pictures: the software renderer takes a minute for large ones.
    Object.assign(__qvr.R.capabilities, { maxTextureSize: 640, maxCubemapSize: 320 })
    __qvr.juego.alertaExterna(255)
  }`)
  await hasta(pagina, '__qvr.juego.com.modo === 1')
  // A friend calls, and two lights are being compared.
  await pagina.evaluate(`{
    document.getElementById('opt-comparar').click()
    document.querySelector('.vocast-aviso').hidden = false
  }`)
  const antes = await pagina.evaluate(`{ globalThis.a = foto(); musica.length = 0; ${TECLA_O}; a }`)
  await hasta(pagina, 'document.body.classList.contains("modo-camara")')
  const encima = `[...document.body.children].filter(e =>
    e.checkVisibility({ opacityProperty: true, visibilityProperty: true }) && e.getBoundingClientRect().width,
  ).map(e => e.id || e.className)`
  // Polled, because what is on its way out may still be visible for a moment. The call and the
  // comparison opened above have to be gone as well.
  await expect.poll(() => pagina.evaluate(encima)).toEqual(['juego-lienzo', 'cam-aviso', 'cam-botones'])
  const memoria = () => pagina.evaluate('[__qvr.R.info.memory.textures, __qvr.R.getRenderTarget()]')
  const fotos: string[] = []
  const despues: unknown[] = []
  // The panorama first: it meets things that nobody has looked at yet.
  for (const tecla of ['KeyP', 'KeyF']) {
    // The wait is set up before the key goes down; a download that began first would be missed.
    const bajada = pagina.waitForEvent('download')
    await pagina.keyboard.press(tecla)
    const archivo = await bajada
    expect(archivo.suggestedFilename()).toMatch(/^qvr_(360_)?bombas_\d{8}_\d{6}\.jpg$/)
    fotos.push(readFileSync(await archivo.path()).toString('base64'))
    await hasta(pagina, '/Saved/.test(dicho)')
    despues.push(await memoria())
  }
  // Compared with the state after the first shot, not before it, since that one may load textures
  // of things not yet drawn. An equal count after the second means that a shot keeps nothing.
  expect(despues[1]).toEqual(despues[0])
  expect(Buffer.from(fotos[0], 'base64').includes('GPano:ProjectionType="equirectangular"')).toBe(true)
  // Both look the same way: what stands 30 degrees to the right in one stands there in the other.
  const angulos = [-40, -30, -20, -10, 0, 10, 20, 30, 40].map(g => (g * Math.PI) / 180)
  const fov = await pagina.evaluate<number>('__qvr.camLibre.camara.fov')
  // Width of the flat picture at distance 1. With a vertical fov of 60 degrees, for example, it is
  // 2 × 0.577 × 16 / 9 = 2.05, and a thing 30 degrees to the right lies at 0.5 + 0.577 / 2.05 =
  // 0.78 of the width. The panorama spreads 360 degrees evenly, so there it lies at 0.5 + 30 / 360
  // = 0.58.
  const ancho = (2 * Math.tan((fov * Math.PI) / 360) * 16) / 9
  const medir = (i: number, en: number[]) =>
    pagina.evaluate<{ w: number; h: number; gris: number[] }>(
      `(${MEDIR})(${JSON.stringify(fotos[i])}, ${JSON.stringify(en)})`,
    )
  const plana = await medir(
    1,
    angulos.map(a => 0.5 + Math.tan(a) / ancho),
  )
  const redonda = await medir(
    0,
    angulos.map(a => 0.5 + a / (2 * Math.PI)),
  )
  // Both follow from the limits set above: 640 wide at 16:9 gives 360, and at the panorama's 2:1
  // gives 320.
  expect([plana.w, plana.h, redonda.w, redonda.h]).toEqual([640, 360, 640, 320])
  const dif = (g: number[]) => g.reduce((s, v, i) => s + Math.abs(v - plana.gris[i]), 0)
  // A mirrored panorama would match worse than its own reverse, so the order as taken must differ
  // by less than half as much.
  expect(dif(redonda.gris)).toBeLessThan(0.5 * dif(redonda.gris.toReversed()))

  // The player's own brightness is in the picture as well.
  await pagina.keyboard.press('KeyB')
  const clara = pagina.waitForEvent('download')
  await pagina.keyboard.press('KeyF')
  fotos.push(readFileSync(await (await clara).path()).toString('base64'))
  await hasta(pagina, '/Saved/.test(dicho)')
  const suma = (g: number[]) => g.reduce((a, b) => a + b)
  const { gris } = await medir(2, [0.2, 0.4, 0.6, 0.8])
  // Same view, same four places, summed: more than 8 percent brighter than the flat picture taken
  // before KeyB.
  expect(suma(gris)).toBeGreaterThan(1.08 * suma((await medir(1, [0.2, 0.4, 0.6, 0.8])).gris))

  // A shot that fails says so and leaves nothing behind.
  await pagina.evaluate('HTMLCanvasElement.prototype.toBlob = f => f(null)')
  await pagina.keyboard.press('KeyF')
  await hasta(pagina, '/photo failed/.test(dicho)')
  expect(await memoria()).toEqual(despues[0])

  // Leaving and reading happen in one call, before the game can move on. musica was emptied on the
  // way in, so these two are all the codes sent during the whole stay, in order.
  expect(await pagina.evaluate(`{ ${TECLA_O}; [foto(), [...musica]] }`)).toEqual([
    antes,
    [0x01ffff01, 0x01ffff02],
  ])
  // The game must also run on: a snapshot that stayed the same would mean that it is still held.
  await hasta(pagina, 'foto() !== a')
  expect(errores).toEqual([])
  await pagina.context().close()
})

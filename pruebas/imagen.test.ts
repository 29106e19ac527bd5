// How the picture looks: each filter does to it what it should, every setting can be changed all day without
// anything piling up, and what is switched off costs nothing.
import type { Page } from 'playwright-core'
import { beforeAll, expect, inject, test } from 'vitest'
import { PRUEBA } from '../muestra/escenarios/prueba'
import type { FiltroPantalla } from '../visor/filtro_pantalla'
import { abrirPagina, enEscenario } from './navegador'
import { cuadros, navegador } from './sitio'

interface Imagen {
  filtro: FiltroPantalla
  blurGuion: { prenderSet(t: number, c: number, m: number): void; apagar(): boolean }
}
type Qvr = Window['__qvr'] & { imagen: Imagen; velmira: { copias: number; error: boolean } }
declare const __qvr: Qvr

/** Two canvas pixels for each one of the console's. */
const ANCHO = 640
const ALTO = 480

/** The plain stage; the tests go through it one after the other. */
let patio: Awaited<ReturnType<typeof abrir>>
// One page serves several tests, so what one leaves set, the next one finds: the filter test ends
// on `tv`, and the test of the rounds therefore starts by choosing `ninguno`. Tests that need
// other stored settings open a page of their own.
beforeAll(async () => {
  patio = await abrir('prueba')
})

async function abrir(st: string, opciones: Record<string, string> = {}) {
  const abierta = await abrirPagina(navegador, 'about:blank', {
    viewport: { width: ANCHO, height: ALTO },
    serviceWorkers: 'block',
  })
  const { pagina } = abierta
  // Answers these requests on the spot with an empty reply, so that they don't depend on a server.
  await pagina.route('**/__tele', ruta => ruta.fulfill({ status: 204 }))
  // Runs at every load, a reload included, and so writes only what is absent. Otherwise the reload
  // in the settings test would put `99` back over the brightness chosen meanwhile.
  await pagina.addInitScript(o => {
    for (const k in o) if (localStorage.getItem(k) === null) localStorage.setItem(k, o[k])
  }, opciones)
  await pagina.goto(`${inject('sitio')}visor/?esc=${st}`)
  await enEscenario(pagina)
  return abierta
}

/** The whole canvas after one frame through the screen filter, the lowest row first. */
async function foto(pagina: Page): Promise<Buffer> {
  const texto = await pagina.evaluate(() => {
    const { R, cam, escena, imagen } = __qvr
    // A copy, so that the fixed viewpoint, the same for all the pictures compared, doesn't move
    // the player's own camera.
    const c = cam.clone()
    c.position.set(6, 4, 12)
    c.lookAt(-2, 0, -6)
    imagen.filtro.empezar()
    R.render(escena, c)
    imagen.filtro.terminar()
    // Drawing and reading happen in one go, without an `await` between them: once the browser has
    // shown the frame, the drawing buffer may be empty.
    const gl = R.getContext()
    const b = new Uint8Array(gl.drawingBufferWidth * gl.drawingBufferHeight * 4)
    gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, b)
    // The bytes go in portions because the spread makes an argument of each one. The whole
    // picture, 640 × 480 × 4 = 1,228,800 bytes, would be too many for one call; so it takes 150
    // calls of 8192.
    let t = ''
    for (let i = 0; i < b.length; i += 8192) t += String.fromCharCode(...b.subarray(i, i + 8192))
    return btoa(t)
  })
  const bytes = Buffer.from(texto, 'base64')
  // `en` and `media` reckon with ANCHO and ALTO. A canvas of another size would make them read the
  // wrong pixels without failing.
  expect(bytes.length).toBe(ANCHO * ALTO * 4)
  return bytes
}

/**
 * Red, green and blue of a pixel, with `y` counted from the bottom: (1, 2) begins at byte (2 × 640
 * + 1) × 4 = 5124.
 */
const en = (f: Buffer, x: number, y: number) => [...f.subarray((y * ANCHO + x) * 4, (y * ANCHO + x) * 4 + 3)]

/**
 * Mean of the three colours from 0 to 255, over the rows that `fila` admits. With no row admitted
 * it would be 0 / 0, that is NaN.
 */
function media(f: Buffer, fila = (_y: number) => true): number {
  let suma = 0
  let n = 0
  for (let y = 0; y < ALTO; y++)
    if (fila(y)) for (let x = 0; x < ANCHO; x++, n += 3) suma += en(f, x, y).reduce((a, b) => a + b, 0)
  return suma / n
}

const elegir = (pagina: Page, m: string) => pagina.evaluate(k => __qvr.imagen.filtro.poner(k), m)

test('each filter makes of the same view what it should', async () => {
  const { pagina, errores } = patio
  const fotos: Record<string, Buffer> = {}
  for (const m of ['ninguno', 'consola', 'crt', 'tv']) {
    await elegir(pagina, m)
    fotos[m] = await foto(pagina)
  }
  const { ninguno, consola, crt, tv } = fotos
  // A picture of 320 × 240 in 32 steps of each colour, as bright as before.
  const pasos = new Set(Array.from({ length: 32 }, (_, i) => Math.round((i * 255) / 31)))
  // Each console pixel covers 2 × 2 of the canvas, so two opposite corners of the block must
  // agree. Their values must lie on the 32 steps, such as 0, 8, 16 and so on up to 255.
  let distintos = 0
  for (let y = 0; y < ALTO; y += 2)
    for (let x = 0; x < ANCHO; x += 2) {
      const p = en(consola, x, y)
      const q = en(consola, x + 1, y + 1)
      if (!p.every((v, i) => pasos.has(v) && v === q[i])) distintos++
    }
  expect(distintos).toBe(0)
  expect(Math.abs(media(consola) - media(ninguno))).toBeLessThan(4)
  // Its tube is bent, its rows show.
  expect(en(crt, 0, 0)).toEqual([0, 0, 0])
  expect(en(crt, ANCHO / 2, ALTO / 2)).not.toEqual([0, 0, 0])
  expect(media(crt)).toBeLessThan(media(ninguno))
  // The television smears colours sideways but keeps the picture.
  expect(tv.equals(ninguno)).toBe(false)
  expect(Math.abs(media(tv) - media(ninguno)) / media(ninguno)).toBeLessThan(0.3)
  expect(errores).toEqual([])
})

/** What the renderer holds on the graphics card. */
const cuentas = (pagina: Page) =>
  pagina.evaluate(() => {
    const { memory, programs } = __qvr.R.info
    return [memory.geometries, memory.textures, programs?.length]
  })

/**
 * Clicks from inside the page, which works with the menu closed too, where Playwright would wait
 * for the row to be visible. An unknown id does nothing, so a renamed row goes unnoticed here.
 */
const pulsar = (pagina: Page, id: string) => pagina.evaluate(k => document.getElementById(k)?.click(), id)

/** Rows of the menu, and after how many clicks each is where it was. */
const FILAS = {
  'opt-filtro': 4,
  'opt-brillo': 7,
  'opt-contraste': 5,
  'opt-color': 5,
  'opt-poligonos': 2,
  'opt-pixel': 2,
  'opt-luz': 2,
  'opt-comparar': 2,
}

/** Goes through every setting once, with so many frames after each step. */
const vuelta = (pagina: Page, veces: number, cada: number) =>
  pagina.evaluate(
    async ([filas, k, n]) => {
      // A round is 29 clicks and ends where it began, because each row is clicked through its full
      // cycle. With `n` at 0 no frame falls between the clicks; with 2, every look gets drawn.
      for (let v = 0; v < k; v++)
        for (const [id, pasos] of Object.entries(filas))
          for (let i = 0; i < pasos; i++) {
            document.getElementById(id)?.click()
            for (let c = 0; c < n; c++) await new Promise(si => requestAnimationFrame(si))
          }
    },
    [FILAS, veces, cada] as const,
  )

test('twenty rounds of every setting leave nothing behind, and neutral ones cost nothing', async () => {
  const { pagina, errores } = patio
  await elegir(pagina, 'ninguno')
  await cuadros(pagina, 3)
  const antes = await cuentas(pagina)
  // The first round compiles what each look needs.
  await vuelta(pagina, 1, 2)
  await cuadros(pagina, 3)
  const despues = await cuentas(pagina)
  // One triangle for the passes stays; no target does.
  expect(despues[0]).toBeLessThanOrEqual((antes[0] ?? 0) + 1)
  expect(despues[1]).toBeLessThanOrEqual((antes[1] ?? 0) + 1)
  // 580 clicks without waiting for a frame: whatever a change creates and doesn't release would
  // show in the counts, which must equal those after the first round exactly.
  await vuelta(pagina, 20, 0)
  await cuadros(pagina, 3)
  expect(await cuentas(pagina)).toEqual(despues)

  // All is neutral again: no colour step, and nothing but the picture itself is drawn on the screen.
  const neutro = await pagina.evaluate(async () => {
    // Wraps the renderer for a moment and notes, for every view not drawn with an orthographic
    // camera, whether it went straight to the screen. Full-screen passes use such a camera and
    // aren't noted. A single `true` means that no view took the detour over a target.
    const { R } = __qvr
    const destinos: boolean[] = []
    const { render } = R
    R.render = (escena, camara) => {
      if (!('isOrthographicCamera' in camara)) destinos.push(R.getRenderTarget() === null)
      render.call(R, escena, camara)
    }
    const n = R.info.render.frame
    // Two frames, one inside the other, so that the page has surely drawn between them. The
    // original function is put back afterwards, as later tests use the same page.
    await new Promise(si => requestAnimationFrame(() => requestAnimationFrame(si)))
    R.render = render
    return { tono: R.toneMapping, destinos: [...new Set(destinos)], hubo: R.info.render.frame > n }
  })
  expect(neutro).toEqual({ tono: 0, destinos: [true], hubo: true })
  expect(errores).toEqual([])
})

test('settings are remembered, and bad ones fall back to neutral', async () => {
  // Three kinds of bad value: a number out of range, a name that no filter has, and something that
  // isn't a number.
  const { pagina, cerrar } = await abrir('prueba', { hw_brillo: '99', hw_filtro: 'sepia', hw_color: 'x' })
  const filas = () =>
    pagina.evaluate(() =>
      ['opt-brillo', 'opt-filtro', 'opt-color'].map(id => document.getElementById(id)?.textContent),
    )
  expect(await filas()).toEqual(['Brightness: normal', 'Filter: none', 'Colour: normal'])
  await pulsar(pagina, 'opt-brillo')
  await pulsar(pagina, 'opt-filtro')
  // The title's options announce their changes.
  await pagina.evaluate(() =>
    dispatchEvent(new CustomEvent('qvr:opcion', { detail: { clave: 'color', valor: 4 } })),
  )
  expect(await filas()).toEqual(['Brightness: +1', 'Filter: console', 'Colour: +2'])
  // The changes must have been stored by the page itself, since the script that fills the storage
  // leaves existing keys alone.
  await pagina.reload()
  await enEscenario(pagina)
  expect(await filas()).toEqual(['Brightness: +1', 'Filter: console', 'Colour: +2'])
  await cerrar()
})

/** Draws one thing alone before a background; answers how far apart the shades of red lie in that picture. */
const UNA_COSA = `(brillo, contraste, rojo) => {
  const { R, escena, cam } = __qvr
  const cosas = []
  escena.traverse(o => cosas.push(o))
  const { constructor: Malla, geometry, material: { constructor: Material } } =
    cosas.find(o => o.isMesh && o.material.type === 'MeshBasicMaterial')
  const color = r => escena.background.clone().setRGB(r / 255, 0.2, 0.3, 'srgb')
  const sola = new escena.constructor()
  sola.background = color(40)
  sola.add(new Malla(geometry, new Material({ color: color(rojo), side: 2 })))
  geometry.computeBoundingSphere()
  const { center, radius } = geometry.boundingSphere
  const ojo = cam.clone()
  ojo.position.copy(center).z += 2 * radius
  ojo.rotation.set(0, 0, 0)
  for (const [clave, valor] of Object.entries({ brillo, contraste }))
    dispatchEvent(new CustomEvent('qvr:opcion', { detail: { clave, valor } }))
  R.render(sola, ojo)
  const gl = R.getContext()
  const px = new Uint8Array(gl.drawingBufferWidth * gl.drawingBufferHeight * 4)
  gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, px)
  const rojos = px.filter((_, i) => i % 4 === 0).sort()
  return rojos.at(-1) - rojos[0]
}`

test('a thing in the colour of the background can not be told from it, whatever the settings', async () => {
  const { pagina } = patio
  const tonos = (...a: [brillo: number, contraste: number, rojo: number]) =>
    pagina.evaluate<number>(`(${UNA_COSA})(${a})`)
  // The counter-check: a red of 90 before one of 40 must stand out, or the small differences below
  // would also pass with nothing drawn at all.
  expect(await tonos(2, 2, 90)).toBeGreaterThan(40)
  for (const [b, c] of [
    [6, 2],
    [0, 4],
    [3, 0],
    [2, 2],
  ])
    expect(await tonos(b, c, 40), `${b} ${c}`).toBeLessThanOrEqual(1)
})

test("somebody camouflaged shows what is behind him: not the player's own weapon, and at any size of a pixel", async () => {
  const { pagina, errores, cerrar } = await abrir('prueba', { hw_todo: '1' })
  const [x, y, z] = PRUEBA.lugarVelo
  await pagina.evaluate(`{
    __qvr.rig.position.set(${x - 0.25}, ${y}, ${z + 1.5})
    __qvr.yaw = 0
    __qvr.inventario.equiparArma(0)
  }`)
  // The weapon's model arrives later than the order to equip it; measured too early, there would
  // be no weapon in the picture.
  await pagina.waitForFunction(
    "__qvr.cam.getObjectByName('arma_vista')?.children.some(o => o.visible && o.children.length)",
  )
  await cuadros(pagina, 3)
  // Draws the same view four times, with and without weapon and veil, and compares whole pixels.
  // The third count is of pixels that the weapon itself doesn't cover but where it changes the
  // veiled picture: there it would be seen through the camouflage.
  const distintos = await pagina.evaluate<number[]>(`(() => {
    const { R, escena, cam } = __qvr
    const arma = cam.getObjectByName('arma_vista')
    const velos = []
    escena.traverse(o => o.material?.name === 'velmira' && velos.push(o))
    const gl = R.getContext()
    const tomar = (conArma, conVelo) => {
      arma.visible = conArma
      for (const v of velos) v.visible = conVelo
      R.render(escena, cam)
      const px = new Uint8Array(gl.drawingBufferWidth * gl.drawingBufferHeight * 4)
      gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, px)
      return new Uint32Array(px.buffer)
    }
    const [nada, sola, el, ambos] = [tomar(false, false), tomar(true, false), tomar(false, true), tomar(true, true)]
    let [arma_, velo, doble] = [0, 0, 0]
    nada.forEach((p, i) => {
      if (p !== sola[i]) arma_++
      else if (el[i] !== ambos[i]) doble++
      if (p !== el[i]) velo++
    })
    arma.visible = true
    return [arma_, velo, doble]
  })()`)
  // The first two counts prove that weapon and veil are really in view; without them the zero that
  // follows would mean nothing.
  expect(distintos[0]).toBeGreaterThan(1000)
  expect(distintos[1]).toBeGreaterThan(1000)
  expect(distintos[2]).toBe(0)

  // The view is rounded up then, and the canvas cut off.
  await pagina.setViewportSize({ width: ANCHO, height: 482 })
  const { copias } = await pagina.evaluate(() => __qvr.velmira)
  await pagina.evaluate(() => __qvr.R.setPixelRatio(1.25))
  await expect.poll(() => pagina.evaluate(() => __qvr.velmira.copias)).toBeGreaterThan(copias + 1)
  expect(await pagina.evaluate(() => __qvr.velmira)).toMatchObject({ error: false })
  expect(errores).toEqual([])
  await cerrar()
})

test('a dive is seen and heard, with a filter as without; the camouflage reads the picture', async () => {
  const { pagina, errores } = patio
  // The first key wakes the sound.
  await pagina.keyboard.press('ShiftLeft')
  await pagina.waitForFunction('__qvr.audio.listo')
  await pagina.evaluate(() => {
    const { audio } = __qvr
    const { se } = audio
    Object.assign(globalThis, { oidos: [] })
    // Notes the first argument of each call and passes everything on with the same `this`, so the
    // sound is still played.
    audio.se = function (this: typeof audio, ...a: Parameters<typeof se>) {
      Reflect.get(globalThis, 'oidos').push(a[0])
      return se.apply(this, a)
    }
  })
  const colorMedio = () =>
    pagina.evaluate(async () => {
      const { R } = __qvr
      const gl = R.getContext()
      const b = new Uint8Array(gl.drawingBufferWidth * gl.drawingBufferHeight * 4)
      // In the page's own frame, right after it was drawn.
      await new Promise(si => requestAnimationFrame(si))
      gl.readPixels(0, 0, gl.drawingBufferWidth, gl.drawingBufferHeight, gl.RGBA, gl.UNSIGNED_BYTE, b)
      const suma = [0, 0, 0]
      // Every fourth byte is alpha and stays out; the sums are then divided by the number of
      // pixels.
      for (let i = 0; i < b.length; i++) if (i % 4 < 3) suma[i % 4] += b[i]
      return suma.map(v => v / (b.length / 4))
    })
  const seco = await colorMedio()
  expect(await pagina.evaluate(() => __qvr.velmira)).toMatchObject({ error: false })
  expect(await pagina.evaluate(() => __qvr.velmira.copias)).toBeGreaterThan(0)

  const [x, y, z] = PRUEBA.lugarAgua
  await pagina.evaluate(p => void __qvr.rig.position.set(...p), [x, y, z] as [number, number, number])
  await pagina.keyboard.press('c')
  // Waits for the sound of the dive before measuring, as a colour taken right after the key press
  // could still be the dry one.
  await expect.poll(() => pagina.evaluate('oidos.includes(0xb2)')).toBe(true)
  const bajo = await colorMedio()
  // Red against blue, so that a merely darker picture doesn't pass. If the dry ratio is 1, the one
  // under water must lie below 0.8.
  expect(bajo[0] / bajo[2]).toBeLessThan((seco[0] / seco[2]) * 0.8)
  await elegir(pagina, 'consola')
  await cuadros(pagina, 3)
  const filtrado = await colorMedio()
  for (const i of [0, 1, 2]) expect(Math.abs(filtrado[i] - bajo[i])).toBeLessThan(8)
  expect(errores).toEqual([])
})

test('lamps change as the player walks, and no shader is written anew', async () => {
  const { pagina, errores, cerrar } = await abrir('salina', { hw_luz: 'moderna' })
  await cuadros(pagina, 3)
  const antes = await cuentas(pagina)
  const lugares = await pagina.evaluate(async () => {
    const vistos = new Set<string>()
    for (const [x, z] of [
      [-2, 20],
      [17, 7],
      [3, -15],
      [-20, -13],
    ]) {
      // Four places far apart, and more than six different positions of lamps must turn up among
      // them. That shows that the lamps really changed; otherwise the steady number of programs
      // below would prove nothing.
      __qvr.rig.position.set(x, 0, z)
      // Their choice falls four times a second, in a frame.
      await new Promise(si => setTimeout(si, 1200))
      for (let i = 0; i < 3; i++) await new Promise(si => requestAnimationFrame(si))
      for (const o of __qvr.escena.children)
        if ('isPointLight' in o) vistos.add(o.position.toArray().map(Math.round).join())
    }
    return vistos.size
  })
  expect(lugares).toBeGreaterThan(6)
  // The third count is that of the compiled shader programs.
  expect((await cuentas(pagina))[2]).toBe(antes[2])
  expect(errores).toEqual([])
  await cerrar()
})

test('where the screen can not be copied, the camouflage is a dark haze', async () => {
  const ventana = { viewport: { width: ANCHO, height: ALTO } }
  // Opened without `abrir`, which goes to the stage at once: the listener and the altered function
  // must be in place before the page loads.
  const { pagina, cerrar } = await abrirPagina(navegador, 'about:blank', ventana)
  const avisos: string[] = []
  pagina.on('console', m => avisos.push(m.text()))
  await pagina.addInitScript(() => {
    // Level -1 is not valid, so WebGL reports an error and copies nothing, but doesn't throw: the
    // page has to ask for the error to learn of it.
    const copiar = WebGL2RenderingContext.prototype.copyTexSubImage2D
    WebGL2RenderingContext.prototype.copyTexSubImage2D = function (destino, _nivel, ...resto) {
      copiar.call(this, destino, -1, ...resto)
    }
  })
  await pagina.goto(`${inject('sitio')}visor/?esc=prueba`)
  await pagina.waitForFunction('globalThis.__qvr?.velmira?.error')
  const { copias } = await pagina.evaluate(() => __qvr.velmira)
  await cuadros(pagina, 3)
  // After the failure no more copies are counted, and the warning comes once rather than with
  // every frame.
  expect(await pagina.evaluate(() => __qvr.velmira.copias)).toBe(copias)
  expect(avisos.filter(a => a.startsWith('velmira: sin copia de la pantalla'))).toHaveLength(1)
  await cerrar()
})

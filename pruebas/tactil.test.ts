// A phone player's hands: two fingers at once, the menu, and what happens when a screen opens under them.
import type { CDPSession, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { TELEFONO } from './navegador'
import { abrirVisor, cuadros, detenerCuando, hasta, recordando, sinDibujo } from './sitio'

interface Punto {
  x: number
  y: number
}

/** Fingers by name: each lands, moves and lifts while the others stay where they are. */
class Dedos {
  /**
   * Only the fingers that are down at the moment. Each start and move sends this whole map, so a
   * finger that holds still is listed again at its last place instead of dropping out of the
   * touch.
   */
  private readonly puestos = new Map<string, Punto & { id: number }>()
  /**
   * Counts up and never goes back: a finger that is lifted and put down again under the same name
   * comes as a new touch with a new id.
   */
  private siguiente = 1
  constructor(private readonly cdp: CDPSession) {}

  /**
   * The default list is built anew at each call, so it shows the map as it is then. That is why
   * the callers change the map first and send afterwards.
   */
  private enviar(type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints = [...this.puestos.values()]) {
    return this.cdp.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
  async poner(dedo: string, p: Punto) {
    this.puestos.set(dedo, { ...p, id: this.siguiente++ })
    await this.enviar('touchStart')
  }
  async mover(dedo: string, p: Punto) {
    // Changes the stored point in place, so the id stays and the page sees the same touch move.
    // The finger must be down: for a name that isn't in the map this throws.
    Object.assign(this.puestos.get(dedo)!, p)
    await this.enviar('touchMove')
  }
  async levantar(dedo: string) {
    // The point is fetched before it is deleted, because the end event names the finger that
    // leaves, while start and move list those that are down. The next move then no longer carries
    // it.
    const p = this.puestos.get(dedo)!
    this.puestos.delete(dedo)
    await this.enviar('touchEnd', [p])
  }
}

/**
 * Middle of an element and half its width, in CSS pixels of the window. For the stick r is its
 * radius, so joy.y - joy.r is its upper rim. An element without a box throws here, with its
 * selector in the message.
 */
const caja = async (pagina: Page, sel: string) => {
  const c = await pagina.locator(sel).boundingBox()
  if (!c) throw new Error(`${sel} isn't shown`)
  return { x: c.x + c.width / 2, y: c.y + c.height / 2, r: c.width / 2 }
}

interface Estado {
  x: number
  z: number
  rumbo: number
  agachado: boolean
}

/**
 * Kept as the text of an expression, so that it can be evaluated alone or pasted into a longer
 * condition. Elements 8 and 10 are x and z of the camera's own z axis in the world: unturned they
 * are 0 and 1, which gives a heading of 0. The heading is in radians, from -π to π.
 */
const ESTADO = `(({ rig, cam, trabas }) => {
  const m = cam.matrixWorld.elements
  return { x: rig.position.x, z: rig.position.z, rumbo: Math.atan2(m[8], m[10]), agachado: trabas.agachado }
})(__qvr)`
const estado = (pagina: Page) => pagina.evaluate<Estado>(ESTADO)

test('one thumb walks while the other looks around; the menu lets go of everything', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba', TELEFONO)
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  await pagina.locator('#joy').waitFor()
  const dedos = new Dedos(await pagina.context().newCDPSession(pagina))
  const joy = await caja(pagina, '#joy')

  // He walks only while the page is looked at: on a busy machine he would have come to a wall.
  const antes = await estado(pagina)
  await detenerCuando(pagina, 'true')
  await dedos.poner('izquierdo', joy)
  // Screen y grows downwards, so this pushes the stick from its middle to the upper rim. The
  // finger stays there until the end of the test; all that follows happens with it down.
  await dedos.mover('izquierdo', { x: joy.x, y: joy.y - joy.r })
  await dedos.poner('derecho', { x: 480, y: 150 })
  // Eight steps of 10 pixels, from x = 480 to 560. Each of these moves also lists the left finger
  // at its unchanged place.
  for (let i = 1; i <= 8; i++) await dedos.mover('derecho', { x: 480 + i * 10, y: 150 })
  // The heading is pasted in as a number; the blank after the minus matters, since -0.3 would
  // otherwise give two minus signs in a row. The threshold of 0.2 is about 11 degrees.
  await detenerCuando(pagina, `Math.abs(${ESTADO}.rumbo - ${antes.rumbo}) > 0.2`)
  const girado = await estado(pagina)
  await dedos.levantar('derecho')
  // Measured from where he stood after the turn, not from the start, so it proves that he goes on
  // walking once the looking finger is gone.
  await detenerCuando(pagina, `(e => Math.hypot(e.x - ${girado.x}, e.z - ${girado.z}) > 0.5)(${ESTADO})`)

  // The other thumb crouches while the first one still walks.
  await dedos.poner('derecho', await caja(pagina, '#rombo [data-b=cruz]'))
  await dedos.levantar('derecho')
  const rotulo = "document.querySelector('#rombo [data-b=cruz]').textContent"
  await detenerCuando(pagina, `__qvr.trabas.agachado && ${rotulo}.includes('STAND')`)

  const menu = await caja(pagina, '#mostrar')
  await dedos.poner('derecho', menu)
  await dedos.levantar('derecho')
  await hasta(pagina, "!document.getElementById('tactil').checkVisibility()")
  // Two frames for him to come to rest, then seven in which position, heading and crouch must stay
  // exactly the same. The left finger is still on the glass all this time, so only the menu can
  // have stopped him.
  await cuadros(pagina, 2)
  const quieto = await estado(pagina)
  await cuadros(pagina, 7)
  expect(await estado(pagina)).toEqual(quieto)
  await dedos.levantar('izquierdo')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

/**
 * Upper left corner and size in CSS pixels of the window. A round one is reckoned as a circle with
 * the diameter w.
 */
interface Caja {
  nombre: string
  x: number
  y: number
  w: number
  h: number
  redondo: boolean
}

/** In the page: all that stands on the screen and may not cover anything else, by name; the last notice, too. */
const CAJAS = `(() => {
  const { kcss: k, vida, largoVida, radar, item, arma } = __tactil.ctx.disposicion()
  const { inventario } = __qvr
  const hud = (nombre, [x, y], w, h) => ({ nombre, x: x * k, y: y * k, w: w * k, h: h * k, redondo: false })
  const cajas = document.getElementById('hud').checkVisibility()
    ? [hud('LIFE', vida, Math.min(128, largoVida), 12), hud('radar', radar, 69, 52)]
    : []
  if (cajas.length && !inventario.abierto)
    cajas.push(hud('the item', [item[0] - 4, item[1]], 51, 29), hud('the weapon', arma, 51, 29))
  const ver = { visibilityProperty: true }
  const partes = '#joy, #tactil button, #btn-cam, #mostrar, .vocast-boton, #cam-botones button, #cam-aviso, #aviso'
  for (const e of document.querySelectorAll(partes)) {
    const { x, y, width: w, height: h } = e.getBoundingClientRect()
    if (!e.checkVisibility(ver)) continue
    const nombre = e.dataset.b ?? e.dataset.c ?? (e.id || 'radio')
    cajas.push({ nombre, x, y, w, h, redondo: getComputedStyle(e).borderRadius === '50%' })
  }
  return cajas
})()`

/** A hair's breadth, CSS pixels: sizes are worked out in parts of the window. */
const PELO = 1

/**
 * Works with the distances between the middles. Two round ones of 60 pixels may come as near as
 * 59: the sum of the radii less PELO. Straight boxes collide only if they overlap on both axes, so
 * one free axis settles it.
 */
function chocan(a: Caja, b: Caja): boolean {
  const dx = Math.abs(a.x + a.w / 2 - b.x - b.w / 2)
  const dy = Math.abs(a.y + a.h / 2 - b.y - b.h / 2)
  if (a.redondo && b.redondo) return Math.hypot(dx, dy) < (a.w + b.w) / 2 - PELO
  if (dx >= (a.w + b.w) / 2 - PELO || dy >= (a.h + b.h) / 2 - PELO) return false
  // A round one leaves the corners free.
  if (a.redondo || b.redondo) {
    // Distance from the circle's middle to the nearest point of the box. With a radius of 30, a
    // box of 40 × 40 and dx = dy = 45, the square around the circle would overlap, but 25 and 25
    // remain, about 35 in all, which is more than 29: no collision.
    const [r, q] = a.redondo ? [a.w / 2, b] : [b.w / 2, a]
    return Math.hypot(Math.max(0, dx - q.w / 2), Math.max(0, dy - q.h / 2)) < r - PELO
  }
  return true
}

/** What lies on something else, or beyond the window. */
function estorbos(cajas: readonly Caja[], [ancho, alto]: readonly number[]): string[] {
  const fuera = cajas.filter(
    c => c.x < -PELO || c.y < -PELO || c.x + c.w > ancho + PELO || c.y + c.h > alto + PELO,
  )
  // Each pair once and none with itself: a box is paired only with those after it, so four boxes
  // give six pairs.
  const pares = cajas.flatMap((a, i) => cajas.slice(i + 1).map(b => [a, b] as const))
  return [
    ...fuera.map(c => `${c.nombre} is cut off`),
    ...pares.filter(([a, b]) => chocan(a, b)).map(([a, b]) => `${a.nombre} on ${b.nombre}`),
  ]
}

/** Window and pixel ratio: phones on their side, a small one, tablets, phones upright. */
const PANTALLAS = [
  [640, 320, 1],
  [667, 375, 2],
  [740, 360, 3],
  [844, 390, 3],
  [932, 430, 3],
  [960, 600, 2],
  [1024, 768, 2],
  [390, 844, 3],
  [360, 740, 3],
] as const
/** Size of the buttons, and whether he is left-handed. */
const MANOS = [
  [1, false],
  [0.85, true],
  [1.35, false],
  [1.35, true],
] as const
const AVISO =
  'The pumps have stopped. Somebody has closed the valve behind the second door: find another way.'

/** In the page: cells of an open list on LIFE, or on the trigger whose second tap closes it. */
const TAPADOS = (gatillo: string) => `${CAJAS}.filter(({ nombre, x, y, w, h }) => {
  if (nombre !== 'LIFE' && nombre !== '${gatillo}') return false
  const { inventario } = __qvr
  const { left, top, width } = inventario.cv.getBoundingClientRect()
  const k = width / inventario.cv.width
  const partes = [0.02, 0.25, 0.5, 0.75, 0.98]
  return partes.some(a => partes.some(b =>
    inventario.casillaEn((x + a * w - left) / k, (y + b * h - top) / k) >= 0))
}).map(c => 'a cell on ' + c.nombre)`

test('whatever the screen, nothing lies on anything else, and each button has its size', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba', TELEFONO)
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  await pagina.locator('#joy').waitFor()
  await sinDibujo(pagina)
  const cdp = await pagina.context().newCDPSession(pagina)
  // Failures are gathered and compared with an empty list at the very end, so that one run names
  // every bad combination of screen and hand instead of stopping at the first.
  const fallos: string[] = []
  /** On each screen, what the page answers for each hand. */
  async function revisar<T>(
    momento: string,
    pregunta: string,
    ver: (r: T, v: readonly number[]) => string[],
  ) {
    for (const [width, height, deviceScaleFactor] of PANTALLAS) {
      await cdp.send('Emulation.setDeviceMetricsOverride', { width, height, deviceScaleFactor, mobile: true })
      // The page needs frames to take in the new window before anything is measured.
      await cuadros(pagina, 2)
      // All hands are asked in one go. The question is an expression pasted into the loop, so it
      // is evaluated anew after each new layout.
      const respuestas = await pagina.evaluate<T[]>(`${JSON.stringify(MANOS)}.map(([tam, zurdo]) => {
        __controles.ponerTactil('tam', tam)
        __controles.ponerTactil('zurdo', zurdo)
        __tactil.ubicar()
        return ${pregunta}
      })`)
      // The answers come in the order of MANOS, so the index tells which hand an answer belongs
      // to.
      for (const [i, r] of respuestas.entries())
        for (const f of ver(r, [width, height]))
          fallos.push(`${momento}, ${width} × ${height}, hand ${MANOS[i]}: ${f}`)
    }
  }

  // All buttons that there may be, both boxes, and a notice of three lines.
  await pagina.evaluate(`{
    const { inventario } = __qvr
    inventario.darTodo()
    inventario.equiparItem(0)
    inventario.equiparArma(0)
    document.getElementById('aviso').textContent = ${JSON.stringify(AVISO)}
  }`)
  await revisar<Caja[]>('in play', CAJAS, (cajas, [ancho, alto]) => {
    // Without this an empty or nearly empty list would pass, as nothing could collide in it. It
    // fails at once and isn't gathered with the others.
    expect(cajas.length).toBeGreaterThan(14)
    const botones = cajas.filter(c =>
      /^(joy|[lr][12]|btn-cam|triangulo|circulo|cruz|cuadrado)$/.test(c.nombre),
    )
    // The smaller side counts, and 47 pixels still pass.
    const chicos = botones.filter(c => Math.min(c.w, c.h) < 48 - PELO)
    // Upright the middle is picture.
    const enMedio = botones.filter(c => alto > ancho && c.y < alto * 0.6)
    return [
      ...estorbos(cajas, [ancho, alto]),
      ...chicos.map(c => `${c.nombre} is small`),
      ...enMedio.map(c => `${c.nombre} in the picture`),
    ]
  })

  for (const [lado, gatillo, n] of [
    [0, 'l2', 2],
    [0, 'l2', 12],
    [1, 'r2', 10],
  ] as const) {
    // Pasted as an expression, too: the page itself looks up which button belongs to that side.
    const boton = `__qvr.inventario.lados[${lado}].conf.boton`
    await pagina.evaluate(`{
      __qvr.inventario.items.fill(0).fill(1, 0, ${n - 1})
      __qvr.inventario.botonVR(${boton}, true)
    }`)
    // The cells are measured only once the list stands open. At the end of the round the button is
    // let go and the menu waited for, as the next round fills the same inventory again.
    await hasta(pagina, `__qvr.inventario.lados[${lado}].estado === 1`)
    await revisar<string[]>(`${n} in the list of ${gatillo}`, TAPADOS(gatillo), r => r)
    await pagina.evaluate(`__qvr.inventario.botonVR(${boton}, false)`)
    await hasta(pagina, '__qvr.inventario.menu < 0')
  }

  await pagina.evaluate("document.getElementById('btn-cam').click()")
  await pagina.evaluate(
    "document.querySelector('[data-c=brillo]').dispatchEvent(new PointerEvent('pointerdown'))",
  )
  await revisar<Caja[]>('photo mode', CAJAS, estorbos)
  expect(fallos).toEqual([])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('who walks reaches the other buttons, too; a left-handed one flies the camera', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba', TELEFONO)
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  await pagina.locator('#joy').waitFor()
  await pagina.evaluate("__controles.ponerTactil('zurdo', true)")
  // Stick and buttons change places for the left hand; measured earlier, the boxes would be the
  // old ones.
  await cuadros(pagina, 2)
  const dedos = new Dedos(await pagina.context().newCDPSession(pagina))
  const joy = await caja(pagina, '#joy')
  await dedos.poner('derecho', joy)
  await dedos.poner('izquierdo', await caja(pagina, '#btn-cam'))
  await dedos.levantar('izquierdo')
  await hasta(pagina, '__qvr.camLibre.activa')
  const antes = await pagina.evaluate<number>('__qvr.camLibre.camara.position.z')
  await dedos.mover('derecho', { x: joy.x, y: joy.y - joy.r })
  // Pushing the stick up has to take the camera towards smaller z, by more than half a unit.
  await hasta(pagina, `__qvr.camLibre.camara.position.z < ${antes} - 0.5`)
  await dedos.levantar('derecho')

  // The finger on the stick may also come while the other one is still down.
  await dedos.poner('izquierdo', await caja(pagina, '#btn-cam'))
  await dedos.poner('derecho', joy)
  await dedos.levantar('izquierdo')
  await hasta(pagina, '!__qvr.camLibre.activa')
  await dedos.levantar('derecho')

  // Nor does he have to wait after he has let go of it in a hurry.
  const cam = await caja(pagina, '#btn-cam')
  await dedos.poner('derecho', joy)
  await dedos.mover('derecho', { x: joy.x, y: joy.y - joy.r })
  await dedos.levantar('derecho')
  await dedos.poner('izquierdo', cam)
  await dedos.levantar('izquierdo')
  await hasta(pagina, '__qvr.camLibre.activa')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('the cells of an open menu lie over stick and buttons; beside them the stick still turns the ring', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?esc=prueba', {
    ...TELEFONO,
    ...recordando({ hw_todo: '1' }),
  })
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  const gatillo = pagina.locator('#tactil [data-b=l2]')
  const menu = () => pagina.evaluate<number>('__qvr.inventario.ladoAbierto?.estado ?? 0')
  // A busy machine takes a tap for a long press, which closes the menu again.
  await expect
    .poll(async () => {
      // Taps only while no menu is open, since a second tap would close it. The state is read
      // again nine frames later, so a menu that has closed meanwhile leads to another round.
      if (!(await menu())) await gatillo.tap()
      await cuadros(pagina, 9)
      return menu()
    })
    .toBe(1)
  // Needs an open menu; without one the page throws, whereas the question for the state gives 0.
  const elegida = () => pagina.evaluate<number>('__qvr.inventario.ladoAbierto.sel')
  // A cell under the middle of the stick's left half.
  const joy = await caja(pagina, '#joy')
  const p = { x: joy.x - joy.r / 2, y: joy.y - joy.r / 3 }
  const antes = await elegida()
  await pagina.touchscreen.tap(p.x, p.y)
  await expect.poll(elegida).not.toBe(antes)
  expect(await menu()).toBe(1)

  const dedos = new Dedos(await pagina.context().newCDPSession(pagina))
  const ahora = await elegida()
  // Near the right rim, at nine tenths of the radius. Landing there is enough to turn the ring; no
  // move follows.
  await dedos.poner('izquierdo', { x: joy.x + joy.r * 0.9, y: joy.y })
  await expect.poll(elegida).not.toBe(ahora)
  await dedos.levantar('izquierdo')
  expect(await menu()).toBe(1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

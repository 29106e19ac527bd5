// A phone player's hands: two fingers at once, the menu, and what happens when a screen opens under them.
import type { CDPSession, Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { TELEFONO } from './navegador'
import { abrirVisor, cuadros, detenerCuando, hasta, recordando } from './sitio'

interface Punto {
  x: number
  y: number
}

/** Fingers by name: each lands, moves and lifts while the others stay where they are. */
class Dedos {
  private readonly puestos = new Map<string, Punto & { id: number }>()
  private siguiente = 1
  constructor(private readonly cdp: CDPSession) {}

  private enviar(type: 'touchStart' | 'touchMove' | 'touchEnd', touchPoints = [...this.puestos.values()]) {
    return this.cdp.send('Input.dispatchTouchEvent', { type, touchPoints })
  }
  async poner(dedo: string, p: Punto) {
    this.puestos.set(dedo, { ...p, id: this.siguiente++ })
    await this.enviar('touchStart')
  }
  async mover(dedo: string, p: Punto) {
    Object.assign(this.puestos.get(dedo)!, p)
    await this.enviar('touchMove')
  }
  async levantar(dedo: string) {
    const p = this.puestos.get(dedo)!
    this.puestos.delete(dedo)
    await this.enviar('touchEnd', [p])
  }
}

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
  await dedos.mover('izquierdo', { x: joy.x, y: joy.y - joy.r })
  await dedos.poner('derecho', { x: 480, y: 150 })
  for (let i = 1; i <= 8; i++) await dedos.mover('derecho', { x: 480 + i * 10, y: 150 })
  await detenerCuando(pagina, `Math.abs(${ESTADO}.rumbo - ${antes.rumbo}) > 0.2`)
  const girado = await estado(pagina)
  await dedos.levantar('derecho')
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
  await cuadros(pagina, 2)
  const quieto = await estado(pagina)
  await cuadros(pagina, 7)
  expect(await estado(pagina)).toEqual(quieto)
  await dedos.levantar('izquierdo')
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test.each([
  ['on its side', 844, 390],
  ['upright', 390, 844],
  ['small', 640, 320],
])('buttons keep their size and never lie on each other: %s', async (_, width, height) => {
  const opciones = { ...TELEFONO, viewport: { width, height } }
  const { pagina, cerrar } = await abrirVisor('?esc=prueba', opciones)
  await pagina.waitForFunction(() => document.getElementById('pantalla-carga')?.hidden)
  await pagina.locator('#joy').waitFor()
  // Also those that wait for an inventory or the photo mode.
  await pagina.evaluate(() => {
    for (const b of document.querySelectorAll<HTMLElement>('#tactil [data-b=l2], #tactil [data-b=r2]'))
      b.hidden = false
    dispatchEvent(new Event('resize'))
  })
  await cuadros(pagina, 3)
  const cajas = await pagina.evaluate(() =>
    Array.from(document.querySelectorAll<HTMLElement>('#joy, #tactil button, #btn-cam, #mostrar'))
      .filter(e => e.checkVisibility())
      .map(e => {
        const { x, y, width: w, height: h } = e.getBoundingClientRect()
        return {
          nombre: e.dataset.b ?? e.id,
          x,
          y,
          w,
          h,
          redondo: getComputedStyle(e).borderRadius === '50%',
        }
      }),
  )
  expect(cajas.length).toBeGreaterThan(6)
  // Upright the middle is picture.
  if (height > width)
    for (const { nombre, y } of cajas)
      expect(y < height * 0.2 || y > height * 0.6, `${nombre} leaves the picture free`).toBe(true)
  for (const a of cajas) {
    if (a.nombre !== 'mostrar') expect(Math.min(a.w, a.h), a.nombre).toBeGreaterThanOrEqual(48)
    expect(
      a.x >= 0 && a.y >= 0 && a.x + a.w <= width && a.y + a.h <= height,
      `${a.nombre} on the screen`,
    ).toBe(true)
    for (const b of cajas) {
      if (a === b) continue
      const dx = Math.abs(a.x + a.w / 2 - b.x - b.w / 2)
      const dy = Math.abs(a.y + a.h / 2 - b.y - b.h / 2)
      const libres =
        a.redondo && b.redondo
          ? Math.hypot(dx, dy) >= (a.w + b.w) / 2
          : dx >= (a.w + b.w) / 2 || dy >= (a.h + b.h) / 2
      expect(libres, `${a.nombre} and ${b.nombre}`).toBe(true)
    }
  }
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
      if (!(await menu())) await gatillo.tap()
      await cuadros(pagina, 9)
      return menu()
    })
    .toBe(1)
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
  await dedos.poner('izquierdo', { x: joy.x + joy.r * 0.9, y: joy.y })
  await expect.poll(elegida).not.toBe(ahora)
  await dedos.levantar('izquierdo')
  expect(await menu()).toBe(1)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

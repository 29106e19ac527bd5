// The practice rooms' menu: in from the title, through its pages, and out again.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { TELEFONO } from './navegador'
import { abrirPractica, enMenu, menu } from './practica'
import { abrirVisor, hasta, mientras, RITMO } from './sitio'

const CHICA = { viewport: { width: 480, height: 270 } }

/** Holds a key as a hand does, until it has acted. */
const pulsar = (pagina: Page, tecla: string, condicion: string) => mientras(pagina, tecla, enMenu(condicion))

test('keys lead from the title to the rooms and their times, and back to where one came from', async () => {
  // This comes back only when the title's second entry has been chosen and the menu has run for
  // more than 30 frames, so keys can be pressed at once.
  const { pagina, errores, cerrar } = await abrirPractica(CHICA)
  // A newcomer finds the first room open, and what he hasn't earned yet is passed over.
  await pulsar(pagina, 'Enter', 'm.pag === 1 && m.estado === 0')
  expect(await pagina.evaluate('__qvr.vr.menuVR.it.slice(24, 30).map(i => i.bloq)')).toEqual([
    false,
    ...Array.from({ length: 5 }, () => true),
  ])
  // All rooms open: the menu begins anew.
  await pagina.keyboard.press('KeyU')
  await menu(pagina, 'm.pag === 0 && m.P === 32 && m.f > 30')
  await pulsar(pagina, 'ArrowDown', 'm.cur === 4')
  await pulsar(pagina, 'Enter', 'm.pag === 2 && m.estado === 0')
  await menu(pagina, 'm.cifras[3].estado === 0 && m.cifras[3].glifo >= 0')
  // The picture of a page that stands still is only copied.
  await menu(pagina, 'm.f > 90')
  // For a little over 20 frames every small picture put on any canvas is noted by its size, so a
  // failure shows what was painted. Pictures 200 or more high pass unnoted. The replaced function
  // stays in place for the rest of the page's life.
  const pintados = await pagina.evaluate(`new Promise(listo => {
    const { f } = __qvr.vr.menuVR
    const { putImageData } = CanvasRenderingContext2D.prototype
    const tamaños = []
    CanvasRenderingContext2D.prototype.putImageData = function (d, ...mas) {
      if (d.height < 200) tamaños.push([d.width, d.height])
      return putImageData.call(this, d, ...mas)
    }
    const mirar = () => (__qvr.vr.menuVR.f > f + 20 ? listo(tamaños) : requestAnimationFrame(mirar))
    mirar()
  })`)
  expect(pintados).toEqual([])
  await pulsar(pagina, 'Escape', 'm.pag === 0 && m.estado === 0')
  // A plain press, because pulsar's condition also asks that the menu be active, and that can't
  // hold once this key has closed it.
  await pagina.keyboard.press('Escape')
  await hasta(pagina, "__qvr.vr.estado === 'off' && __qvr.titulo.estado === 'menu'")
  // Entry 1 is the one abrirPractica went in by.
  expect(await pagina.evaluate('[__qvr.titulo.rueda.sel, __qvr.vr.menuVR.activo]')).toEqual([1, false])
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

test('a finger reaches the same rows', async () => {
  const { pagina, errores, cerrar } = await abrirPractica(TELEFONO)
  const tocar = async (i: number) => {
    // The middle of the row's bar, scaled and shifted to the screen: with x 100, w 40, sx 2 and ox
    // 10 it is 10 + 120 × 2 = 250. The semicolon after barra must stay, or the next line would be
    // read as an index into it.
    const [x, y] = await pagina.evaluate<[number, number]>(`{
      const { sx, sy, ox, oy } = __qvr.vr.marco()
      const [x, y, w, h] = __qvr.vr.menuVR.it[${i}].barra;
      [ox + (x + w / 2) * sx, oy + (y + h / 2) * sy]
    }`)
    await pagina.touchscreen.tap(x, y)
  }
  await tocar(3)
  await menu(pagina, 'm.pag === 1 && m.estado === 0')
  // On a row that isn't highlighted the first tap only moves the cursor; the second one acts.
  // Waiting for the cursor in between keeps the two apart.
  await tocar(30)
  await menu(pagina, 'm.cur === 30')
  await tocar(30)
  await menu(pagina, 'm.pag === 0 && m.estado === 0')
  await tocar(8)
  await menu(pagina, 'm.cur === 8')
  await tocar(8)
  await hasta(pagina, "__qvr.vr.estado === 'off' && __qvr.titulo.estado === 'menu'")
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

/** As on phones: an element sounds only once a touch or a key has started it. */
const CON_TOQUE = `{
  let toque = false
  for (const tipo of ['pointerdown', 'keydown', 'touchend'])
    addEventListener(tipo, () => { toque = true; setTimeout(() => { toque = false }) }, true)
  const suenan = new WeakSet()
  const { play } = HTMLMediaElement.prototype
  HTMLMediaElement.prototype.play = function () {
    if (toque) suenan.add(this)
    return suenan.has(this) ? play.call(this) : Promise.reject(new DOMException('', 'NotAllowedError'))
  }
}`

test('a verdict is heard where sound needs a touch, long after that touch', async () => {
  const { pagina, cerrar } = await abrirVisor('?modo=vr', CHICA, RITMO + CON_TOQUE)
  await menu(pagina, 'm.f > 30')
  await pagina.keyboard.press('ArrowDown')
  // The key's permission lapses with a zero timeout, so by now only elements that were started
  // during the key press may still sound.
  await pagina.waitForTimeout(500)
  for (const voz of ['primero', 'segundo']) {
    await pagina.evaluate(`__qvr.vr.reproducirVoz('${voz}')`)
    // The source is checked too, or the first voice, still running, would pass for the second.
    await hasta(pagina, `__qvr.vr.voz.src.includes('${voz}') && __qvr.vr.voz.currentTime > 0`)
  }
  await cerrar()
})

/*
 * Sends made-up key and pointer events through escuchar and looks at what reaches Entrada: presses
 * in their queue, held keys and the way of a drag.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { ponerPagina } from '../comun/pagina_falsa'
import { Entrada } from './entrada'
import { escuchar } from './oyentes'

afterEach(() => vi.unstubAllGlobals())

test('a key that comes up under a dialog or beside Alt is held no longer', () => {
  let dialogo = false
  // Looks at `dialogo` at each call, so the test can open and close a dialog between two keys.
  const ventana = ponerPagina({ querySelector: () => (dialogo ? {} : null) })
  const entrada = new Entrada(() => {})
  const callar = escuchar({
    capa: new EventTarget() as HTMLElement,
    entrada,
    logico: (x, y) => ({ x, y }),
    alEmpezar() {},
  })
  const tecla = (tipo: string, code: string, mas = {}) =>
    ventana.dispatchEvent(Object.assign(new Event(tipo), { code, ...mas }))
  tecla('keydown', 'Enter')
  dialogo = true
  tecla('keyup', 'Enter')
  tecla('keydown', 'Enter')
  dialogo = false
  tecla('keydown', 'ArrowDown')
  tecla('keyup', 'ArrowDown', { altKey: true })
  expect([entrada.sostenido('start'), entrada.sostenido('abajo')]).toEqual([false, false])
  tecla('keydown', 'Enter')
  // The Enter pressed under the dialog is missing: only the one before it and the one after it
  // count.
  expect(entrada.pulsadas).toEqual(['start', 'abajo', 'start'])
  callar()
  tecla('keydown', 'KeyX')
  expect(entrada.pulsadas).toHaveLength(3)
})

test('where the screen follows the finger a drag makes no step, and a touch may tremble', () => {
  ponerPagina()
  const capa = Object.assign(new EventTarget(), { setPointerCapture() {} })
  const entrada = new Entrada(() => {})
  escuchar({
    capa: capa as unknown as HTMLElement,
    entrada,
    // Half the page's pixels, so that a mix-up of page and frame measures shows in the numbers.
    logico: (x, y) => ({ x: x / 2, y: y / 2 }),
    alEmpezar() {},
  })
  // The first height presses, the others move, and the finger lifts at the last. Emptying the
  // queue keeps gestures apart.
  const dedo = (...ys: number[]) => {
    const tipos = ['pointerdown', ...ys.slice(1).map(() => 'pointermove'), 'pointerup']
    for (const [i, tipo] of tipos.entries()) {
      const clientY = ys[Math.min(i, ys.length - 1)]
      capa.dispatchEvent(Object.assign(new Event(tipo), { pointerId: 1, button: 0, clientX: 100, clientY }))
    }
    return [entrada.pulsadas.splice(0), entrada.tomarArrastre()]
  }
  expect(dedo(200, 150)).toEqual([['abajo'], null])
  entrada.sigueDedo = true
  // In frame rows 100, 90 and 75: −10 and −15 add up to −25.
  expect(dedo(200, 180, 150)).toEqual([[], -25])
  // Six pixels are within the trembling, so it counts as a touch where the finger first lay.
  expect(dedo(200, 206)).toEqual([[{ x: 50, y: 100 }], null])
})

import { afterEach, expect, test, vi } from 'vitest'
import { Entrada } from './entrada'
import { escuchar } from './oyentes'

afterEach(() => vi.unstubAllGlobals())

test('a key that comes up under a dialog or beside Alt is held no longer', () => {
  const ventana = new EventTarget()
  let dialogo = false
  vi.stubGlobal('addEventListener', ventana.addEventListener.bind(ventana))
  vi.stubGlobal('document', { querySelector: () => (dialogo ? {} : null) })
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
  expect(entrada.pulsadas).toEqual(['start', 'abajo', 'start'])
  callar()
  tecla('keydown', 'KeyX')
  expect(entrada.pulsadas).toHaveLength(3)
})

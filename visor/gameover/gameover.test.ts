/*
 * Runs the screen without a canvas, so only its clock, its keys and its two callbacks count. Time
 * is moved by hand, in seconds.
 */
import { expect, test, vi } from 'vitest'
import { GameOver } from '.'

const tecla = (code: string) => ({ key: code, code })

test('a choice counts once all has flown in, and leads on after a while; a slow frame loses no time', () => {
  const g = new GameOver(null)
  g.ponerLogo(Array.from({ length: 120 }, (_, i) => [i, 0, i + 9, 4]))
  const [alSeguir, alSalir] = [vi.fn(), vi.fn()]
  g.iniciar({ alSeguir, alSalir })
  // 85 ticks of 3 bring `count` to 255, one tick short of the choice; the extra 0.001 keeps
  // rounding from costing a tick.
  g.dibujar(85 / 20 + 0.001)
  g.tecla(tecla('Enter'))
  expect([g.count, g.step]).toEqual([255, 0])
  g.dibujar(0.05)
  g.tecla(tecla('ArrowRight'))
  g.tecla(tecla('ArrowLeft'))
  g.tecla(tecla('ArrowRight'))
  g.tecla(tecla('Space'))
  g.tecla(tecla('ArrowLeft'))
  // Taking the choice set 257; 70 ticks of 4 give 537, still within 542. Two more give 545 and
  // close it.
  g.dibujar(3.5)
  expect([g.activo, alSalir.mock.calls.length]).toEqual([true, 0])
  g.dibujar(0.2)
  expect([g.activo, alSalir.mock.calls.length, alSeguir.mock.calls.length]).toEqual([false, 1, 0])
})

test('a longer logo holds the choice back; without going on only EXIT is there', () => {
  const g = new GameOver(null)
  g.ponerLogo([...Array.from({ length: 200 }, () => [0, 0, 9, 4]), 'x', [1]])
  const alSalir = vi.fn()
  g.iniciar({ puedeSeguir: false, alSalir })
  // After 85 ticks `count` stays at 255 for as long as `step` isn't 0.
  g.dibujar(5)
  expect(g.count).toBe(255)
  g.dibujar(1)
  g.tecla(tecla('ArrowLeft'))
  g.tecla(tecla('Enter'))
  g.dibujar(4)
  expect(alSalir).toHaveBeenCalledOnce()
})

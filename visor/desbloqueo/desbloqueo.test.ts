/*
 * Follows the wish to have everything open through a stubbed storage and a stubbed event target:
 * what is stored, what is announced, and what remains when there is no storage.
 */
import { afterEach, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { ponerTodoDesbloqueado, todoDesbloqueado } from '.'

afterEach(() => vi.unstubAllGlobals())

test('it brings all weapons along and leaves them; whoever refuses to store it still hears of it', () => {
  const guardado = new Map<string, string>()
  const oido: unknown[] = []
  vi.stubGlobal('localStorage', almacenFalso(guardado))
  vi.stubGlobal('dispatchEvent', (e: CustomEvent) => oido.push(e.detail))
  ponerTodoDesbloqueado(true)
  expect(todoDesbloqueado()).toBe(true)
  ponerTodoDesbloqueado(false, { avisar: false })
  // Switching off leaves the weapons' own setting on.
  expect([todoDesbloqueado(), guardado.get('hw_todo')]).toEqual([false, '1'])
  // Only '1' counts as yes.
  guardado.set('hw_todo_desbloqueado', 'true')
  expect(todoDesbloqueado()).toBe(false)
  vi.stubGlobal('localStorage', undefined)
  ponerTodoDesbloqueado(true)
  expect(todoDesbloqueado()).toBe(false)
  // Two, not three: the switch-off had asked for no announcement.
  expect(oido).toEqual([
    { clave: 'desbloqueado', valor: true },
    { clave: 'desbloqueado', valor: true },
  ])
})

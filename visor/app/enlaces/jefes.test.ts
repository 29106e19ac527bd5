/*
 * Checks that the fight's hold on the player and the script's `sinPad` flag don't undo each other:
 * he is without his pad until both have let go.
 */
import { Group } from 'three'
import { expect, it, vi } from 'vitest'

vi.mock('../escena_base', () => ({ mundo: new Group() }))
vi.mock('../jugador/acciones', () => ({
  sujetar: (quien: string, si: boolean) => void (si ? E.sujetan.add(quien) : E.sujetan.delete(quien)),
}))
vi.mock('../jugador/control', () => ({ ALTO_CONTROL: [0, 0, 0], ubicarControl() {} }))
vi.mock('../nivel/actores', () => ({ FILAS: [] }))
vi.mock('../nivel/materiales', () => ({ teñir: null }))
vi.mock('../nivel/modelos', () => ({ cargar: null }))
vi.mock('../registro_pagina', () => ({}))
vi.mock('../salidas', () => ({}))
vi.mock('./agua', () => ({ agregarAgua: null }))
vi.mock('./demo', () => ({}))
vi.mock('./guion_vivo', () => ({ guion: {} }))

import { montar } from '../../armas/maqueta'
import { E, sinPad } from '../estado'
import { componentes } from '../orden'
import './jefes'

it('holds the player, whatever the script does with his pad meanwhile', () => {
  // The component makes `E.jefes` only where rules exist, so they come first; without them the
  // optional calls below would do nothing.
  E.juego = montar([], {}).juego
  const nivel = { id: 'x', principal: 0, visibles: [], mapas: [], actores: [], salidas: [], demos: [] }
  componentes('construir')[0].construir?.({
    nivel: { ...nivel, juego: { fondo: [0, 0, 0] } },
    entrada: {},
    actores: [],
    vigente: async x => x,
  })
  const s = E.orvekScript
  E.jefes?.congelar(true)
  s.sinPad = true
  // The fight lets go first: the script's flag alone still keeps the pad from him.
  E.jefes?.congelar(false)
  expect(sinPad()).toBe(true)
  E.jefes?.congelar(true)
  // Now the other way round: the script gives the pad back while the fight holds him.
  s.sinPad = false
  expect(sinPad()).toBe(true)
  E.jefes?.congelar(false)
  expect(sinPad()).toBe(false)
})

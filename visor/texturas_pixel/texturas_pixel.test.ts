/*
 * Checks that real three.js textures answer with the player's choice of filter, and that a change
 * sends them again, is stored and is told to listeners. The module is imported once, so its choice
 * and `guardado` pass from the first test to the second.
 */
import {
  CanvasTexture,
  DataTexture,
  LinearFilter,
  LinearMipmapLinearFilter,
  NearestFilter,
  SRGBColorSpace,
  Texture,
} from 'three'
import { beforeAll, expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'
import { texturasPixel } from '.'

const guardado = new Map<string, string>()

beforeAll(() => {
  vi.stubGlobal('localStorage', almacenFalso(guardado))
})

function delMundo(): DataTexture {
  // Starts without a colour space; the next line makes it a world texture. The mipmap filter set
  // after it stays hidden while the choice rules.
  const t = new DataTexture(new Uint8Array(4), 1, 1)
  t.colorSpace = SRGBColorSpace
  t.minFilter = LinearMipmapLinearFilter
  return t
}

test('world textures follow the choice, whenever they were made; others keep their own filters', () => {
  const vieja = delMundo()
  const lienzo = new CanvasTexture({ width: 1 })
  lienzo.colorSpace = SRGBColorSpace
  const fija = delMundo()
  fija.userData.filtroFijo = true
  const datos = new DataTexture(new Uint8Array(4), 1, 1)
  const sinImagen = new Texture()
  sinImagen.colorSpace = SRGBColorSpace

  // Reading a filter is also what enters a texture in `vistas`; without this, `vieja` would not be
  // sent again below.
  expect([vieja.magFilter, vieja.minFilter, sinImagen.magFilter]).toEqual([
    NearestFilter,
    NearestFilter,
    NearestFilter,
  ])
  const antes = [vieja.version, sinImagen.version]
  texturasPixel.poner(false)
  expect([vieja.magFilter, vieja.minFilter, delMundo().minFilter]).toEqual([
    LinearFilter,
    LinearFilter,
    LinearFilter,
  ])
  // Sent again, unless there is nothing to send yet.
  expect([vieja.version, sinImagen.version]).toEqual([antes[0] + 1, antes[1]])
  expect(lienzo.minFilter).toBe(LinearMipmapLinearFilter)
  expect(fija.minFilter).toBe(LinearMipmapLinearFilter)
  // Without a colour space it keeps the default of `DataTexture`, though the choice is now smooth.
  expect(datos.magFilter).toBe(NearestFilter)
})

test('a change for the moment leaves the stored choice alone', () => {
  texturasPixel.poner(true)
  const oidos: boolean[] = []
  const callar = texturasPixel.alCambiar(p => void oidos.push(p))
  texturasPixel.poner(false)
  expect(guardado.get('hw_pixel')).toBe('0')
  texturasPixel.poner(true, false)
  expect([texturasPixel.pixel, guardado.get('hw_pixel')]).toEqual([true, '0'])
  // Takes the stored '0' again, which is the last false that the listener hears; `alternar` comes
  // after `callar`.
  texturasPixel.releer()
  callar()
  texturasPixel.alternar()
  expect(oidos).toEqual([false, true, false])
  expect(guardado.get('hw_pixel')).toBe('1')
})

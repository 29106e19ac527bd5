/*
 * Plays the drawing of a scene by hand: a helper sets the renderer's tone mapping, calls the
 * scene's hook and reads the background, but leaves out the hook that follows a drawing. A repeat
 * therefore finds the toned colour still in place, and must start again from the scene's own, or
 * it would be toned twice.
 */
import { Color, CustomToneMapping, NoToneMapping, Scene, type WebGLRenderer } from 'three'
import { expect, test, vi } from 'vitest'
import { almacenFalso } from '../comun/almacen_falso'

test('a background has the colour of the settings while its scene is drawn, and its own afterwards', async () => {
  // Must come before the import below, so that the settings module finds this storage while it
  // loads.
  vi.stubGlobal('localStorage', almacenFalso())
  const { ajustes } = await import('../ajustes_imagen')
  const { antiparrasVR } = await import('.')
  const R = {
    xr: { isPresenting: false },
    toneMapping: NoToneMapping,
    toneMappingExposure: 1,
    getRenderTarget: () => null,
  } as unknown as WebGLRenderer
  const escena = new Scene()
  const fondo = new Color('rgb(40, 60, 80)')
  escena.background = fondo
  const dibujada = () => {
    antiparrasVR(R, null)
    Reflect.apply(escena.onBeforeRender, escena, [R])
    const b = escena.background
    return b instanceof Color ? b.getHex() : null
  }
  expect(dibujada()).toBe(0x283c50)
  ajustes.poner('brillo', 6)
  const claro = dibujada()
  // By hand: linear, to the power of 1 / 2.2 · 0.85⁴, and back.
  expect(claro?.toString(16)).toBe('667b8d')
  // The last drawing failed before its end.
  expect(dibujada()).toBe(claro)
  Reflect.apply(escena.onAfterRender, escena, [R])
  expect([escena.background, R.toneMapping]).toEqual([fondo, CustomToneMapping])
  vi.unstubAllGlobals()
})

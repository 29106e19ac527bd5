// The backdrop of the practice rooms, as a screen draws it.
import { expect, test } from 'vitest'
import { abrirVisor, hasta } from './sitio'

test('on an upright screen it reaches from edge to edge', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?modo=vr', { viewport: { width: 180, height: 320 } })
  await hasta(pagina, "__qvr.vr?.estado === 'menu'")
  // void drops the promise, which evaluate would otherwise wait for; the state is awaited below
  // instead.
  await pagina.evaluate("void __qvr.vr.cargarSala('vr01', 0)")
  await hasta(pagina, "__qvr.vr.estado === 'ventana'")
  // The layer that comes and goes would hide where the strip ends.
  const negras = await pagina.evaluate<number>(`{
    const { R, escena, cam } = __qvr
    const { uniforms } = escena.getObjectByName('fondo_vr').children[0].material
    uniforms.uCapa.value = false
    R.setRenderTarget(null)
    R.render(escena, cam)
    const gl = R.getContext()
    const [w, h] = [gl.drawingBufferWidth, gl.drawingBufferHeight]
    const px = new Uint8Array(w * h * 4)
    gl.readPixels(0, 0, w, h, gl.RGBA, gl.UNSIGNED_BYTE, px)
    Array.from({ length: h }, (_, y) => px.subarray(y * w * 4, (y + 1) * w * 4))
      .filter(fila => fila.every((v, i) => i % 4 === 3 || v === 0)).length
  }`)
  // A row counts as black when its red, green and blue bytes are all 0; every fourth byte is alpha
  // and is skipped. The pixels are read in the same call that renders, because a WebGL canvas need
  // not keep its picture once the browser has shown it.
  expect(negras).toBe(0)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

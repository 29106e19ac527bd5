// A photo session through the headset: in from the missions' title, a picture of what the finder shows, and out by the
// pause into the album.
import { expect, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import { insistir } from './navegador'
import './sitio'

test('the picture is the finder’s, zoom and all, and lies in the album', { timeout: 400_000 }, async () => {
  const c = await abrirConCasco('?modo=vr')
  const { hasta, mover, pagina, poner, pulsar } = c
  // Waits for the title by itself, so it can follow straight on whatever brings the title up. A
  // selection without a row gives undefined, which equals no id, and the stick is moved once more.
  const elegir = async (id: string) => {
    await hasta('__qvr.vr.tituloD.activo && __qvr.vr.tituloD.R')
    await insistir(
      () => pagina.evaluate(`(t => t.filas[t.sel]?.id === '${id}')(__qvr.vr.tituloD)`),
      () => mover(0, 1),
    )
    await pulsar('right', 'a-button')
  }
  await hasta("__qvr.vr?.estado === 'menu'")
  await c.entrar()
  await hasta('__qvr.vr.menuVR.pag === 0 && __qvr.vr.menuVR.estado === 0')
  await insistir(
    () => pagina.evaluate('__qvr.vr.tituloD.activo'),
    () => mover(1, 0),
  )
  await elegir('fotos')
  await elegir('foto_relampago')
  await hasta("__qvr.vr.estado === 'juego' && __qvr.paneles.panel('ventana_mira').mostrado")

  // Held until the zoom has passed 640, then let go, so that the angle expected below differs
  // clearly from the 60 degrees of an unzoomed view.
  await poner('right', 'a-button', true)
  await hasta('__qvr.armas.zoomItem > 640')
  await poner('right', 'a-button', false)
  await c.cuadros(3)
  // All that is drawn without the headset from now on: the finder, and the picture.
  await pagina.evaluate(`{
    const { R, cam } = __qvr
    const { render } = R
    globalThis.vistas = new Set()
    R.render = function (escena, c) {
      if (!R.xr.enabled && escena === __qvr.escena) vistas.add([Math.round(c.fov), cam.parent.visible].join())
      return render.call(this, escena, c)
    }
  }`)
  await pulsar('right', 'trigger')
  await hasta('__qvr.inventario.fotos.length === 1')
  // A zoom of 320 gives 60 degrees, 640 gives 30. It is rounded just as the recorded angles are,
  // so the two can be compared as text.
  const fov = await pagina.evaluate<number>('Math.round(60 / (__qvr.armas.zoomItem / 320))')
  // The set keeps each different view once. A single entry means that finder and picture were
  // drawn at the same angle, with the camera's parent hidden in both.
  expect(await pagina.evaluate('[...vistas]')).toEqual([`${fov},false`])
  await c.foto('sesion-casco')

  await pulsar('left', 'thumbstick')
  await hasta("__qvr.vr.estado === 'pausa'")
  // The pause opens on a row of its own choosing; the stick goes down until row 2 is selected, and
  // only then is the button pressed.
  await insistir(
    () => pagina.evaluate('__qvr.vr.pausa.sel === 2'),
    () => mover(0, 1),
  )
  await pulsar('right', 'a-button')
  await elegir('album')
  await hasta('__qvr.vr.tituloD.album?.lista.length === 1')
  expect(c.errores).toEqual([])
  await c.cerrar()
})

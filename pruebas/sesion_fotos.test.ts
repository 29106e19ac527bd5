// Photographs the harvest figure as a player does: from the menu through the barn doors, over the ropes, three pictures,
// out again, and into the album. Then he stays until the clock has run down; and a session that can't be had is none.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { insistir } from './navegador'
import { abrirPractica } from './practica'
import { CHICA, hasta, mientras } from './sitio'

const fila = (id: string) => `(t => t.activo && t.R && t.filas[t.sel]?.id === '${id}')(__qvr.vr.tituloD)`
const estado = (pagina: Page, e: string) => hasta(pagina, `__qvr.vr.estado === '${e}'`)

/** Down to a row of the catalogue's title, and in. */
async function elegir(pagina: Page, id: string): Promise<void> {
  await hasta(pagina, '__qvr.vr.tituloD.activo && __qvr.vr.tituloD.R')
  const bajar = async () => {
    const sel = await pagina.evaluate('__qvr.vr.tituloD.sel')
    await mientras(pagina, 'ArrowDown', `__qvr.vr.tituloD.sel !== ${sel}`)
  }
  await insistir(() => pagina.evaluate<boolean>(fila(id)), bajar)
  await pagina.keyboard.press('Enter', { delay: 100 })
}

test('three pictures of her lie in the album; who stays is sent out by the clock', async () => {
  const { pagina, errores, cerrar } = await abrirPractica(CHICA)
  await mientras(pagina, 'ArrowRight', '__qvr.vr.tituloD.activo')
  await elegir(pagina, 'fotos')
  await elegir(pagina, 'foto_relampago')
  await estado(pagina, 'juego')

  const sacar = async () => {
    const hay = await pagina.evaluate('__qvr.inventario.fotos.length')
    await mientras(pagina, 'KeyJ', `__qvr.inventario.fotos.length > ${hay}`)
  }
  // Five ropes flash on the way, each once.
  await mientras(pagina, 'KeyD', '__qvr.rig.position.x > -0.4')
  await mientras(pagina, 'KeyW', '__qvr.rig.position.z < 7')
  await sacar()
  await mientras(pagina, 'KeyW', '__qvr.rig.position.z < 2.4')
  await sacar()
  expect(await pagina.evaluate('__qvr.vr.foto.escenario.anillo')).toBe(0)
  // Through the finder one sees her face.
  await mientras(pagina, 'KeyV', "__qvr.miras.armas.tipo === 'camara'")
  await sacar()
  await mientras(pagina, 'KeyS', "__qvr.vr.estado === 'fin'")
  expect(await pagina.evaluate('__qvr.vr.causaFoto')).toBe('salida')

  // Back on the row that he came from.
  await hasta(pagina, fila('fotos'))
  await elegir(pagina, 'album')
  await hasta(pagina, '__qvr.vr.tituloD.album?.lista.length === 3')
  await hasta(pagina, '__qvr.vr.tituloD.album.f > 9')
  await mientras(pagina, 'Escape', '!__qvr.vr.tituloD.album')

  await elegir(pagina, 'fotos')
  await elegir(pagina, 'foto_relampago')
  await estado(pagina, 'juego')
  await pagina.evaluate('__qvr.vr.foto.tiempo = 60')
  await hasta(pagina, "__qvr.vr.causaFoto === 'tiempo'")
  await hasta(pagina, fila('fotos'))
  expect(errores).toEqual([])

  await pagina.route('**/poses.json', r => r.abort())
  await elegir(pagina, 'fotos')
  await elegir(pagina, 'foto_cosecha')
  await hasta(pagina, "__qvr.vr.estado === 'menu' && __qvr.vr.aviso")
  expect(await pagina.evaluate('__qvr.vr.foto')).toBeNull()
  await cerrar()
})

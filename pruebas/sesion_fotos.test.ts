// Photographs the harvest figure as a player does: from the menu through the barn doors, over the ropes, three pictures,
// out again, and into the album. Then he stays until the clock has run down; and a session that can't be had is none.
import type { Page } from 'playwright-core'
import { expect, test } from 'vitest'
import { abrirVisor, CHICA, hasta, mientras } from './sitio'

const estado = (pagina: Page, e: string) => hasta(pagina, `__qvr.vr?.estado === '${e}'`)

/** From the rooms' menu. */
async function entrar(pagina: Page, clave: string): Promise<void> {
  await estado(pagina, 'menu')
  await pagina.evaluate(`void __qvr.vr.cargarMision('${clave}')`)
}

test('three pictures of her lie in the album; who stays is sent out by the clock', async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?modo=vr', CHICA)
  await entrar(pagina, 'foto_relampago')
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

  await entrar(pagina, 'foto_relampago')
  await estado(pagina, 'juego')
  await pagina.evaluate('__qvr.vr.foto.tiempo = 60')
  await estado(pagina, 'fin')
  expect(await pagina.evaluate('__qvr.vr.causaFoto')).toBe('tiempo')
  await estado(pagina, 'menu')
  // The album reads them from there.
  expect(await pagina.evaluate("JSON.parse(localStorage.getItem('qvr_fotos')).length")).toBe(3)
  expect(errores.filter(e => !e.includes('404'))).toEqual([])

  await pagina.route('**/poses.json', r => r.abort())
  await entrar(pagina, 'foto_cosecha')
  await hasta(pagina, "__qvr.vr.estado === 'menu' && __qvr.vr.aviso")
  expect(await pagina.evaluate('__qvr.vr.foto')).toBeNull()
  await cerrar()
})

// A practice room in another body: it is put on for that room alone, strikes in its own way, and leaves nothing behind.
import { expect, test } from 'vitest'
import { abrirVisor, CHICA, cuadros, hasta } from './sitio'

const CUERPO = "{ modelo: 'personajes/soldadora.glb', anims: 'soldadora', anims_o: 'orvek' }"

test('the welding machine walks, throws a guard down from afar, and gives Orvek his body back', {
  timeout: 300_000,
}, async () => {
  const { pagina, errores, cerrar } = await abrirVisor('?modo=vr', CHICA)
  await hasta(pagina, "__qvr.vr?.estado === 'menu'")
  // The sample's first room, as if its file said so.
  await pagina.evaluate(`{
    const { vr } = __qvr
    vr.contenido.variante = (_c, datos) => ({ ...datos, vr: { ...datos.vr, vessik: ${CUERPO} } })
    void vr.cargarSala('vr01', 0, {})
  }`)
  await hasta(pagina, "__qvr.vr.estado === 'ventana'")
  await pagina.keyboard.press('Enter')
  await hasta(pagina, "__qvr.vr.estado === 'juego' && __qvr.vr.ctx.vessik.actual")
  expect(await pagina.evaluate('__qvr.cuerpo.obj === __qvr.vr.ctx.vessik.actual')).toBe(true)

  await pagina.evaluate(`{
    const g = globalThis.g = __qvr.vr.guardias[0]
    g.o.position.set(0, 0, 0)
    g.nodos = [{ p: g.o.position.clone(), cmd: 0 }]
    __qvr.juego.reanudarRuta(g)
    __qvr.juego.com.vista = [1, 1, 1]
    __qvr.rig.position.set(0, 0, 2.6)
  }`)
  await pagina.keyboard.down('KeyX')
  await hasta(pagina, "g.vital === 128 && g.accion !== 'quieto'")
  await pagina.keyboard.up('KeyX')

  const poner = async (veces: number): Promise<number[]> => {
    for (let i = 0; i < veces; i++) {
      await pagina.evaluate(`__qvr.vr.ctx.vessik.activar(${CUERPO})`)
      await cuadros(pagina, 2)
      await pagina.evaluate('__qvr.vr.ctx.vessik.desactivar()')
      await cuadros(pagina, 2)
    }
    return pagina.evaluate<number[]>(`{
      const { geometries, textures } = __qvr.R.info.memory;
      [geometries, textures, __qvr.R.info.programs.length, __qvr.cuerpo.obj.parent.children.length]
    }`)
  }
  const antes = await poner(2)
  // The room itself may show something for the first time meanwhile; a body that leaves a thing leaves twenty.
  for (const [i, n] of (await poner(20)).entries()) expect(n - (antes[i] ?? 0)).toBeLessThan(5)
  expect(await pagina.evaluate('__qvr.vr.ctx.vessik.actual')).toBeNull()
  expect(errores.filter(e => !e.includes('404'))).toEqual([])
  await cerrar()
})

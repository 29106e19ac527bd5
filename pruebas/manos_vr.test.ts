// The player's own hands in an emulated headset: what they hold, how they knock, and where they shoot.
import { expect, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import { recordando } from './sitio'

test('hands hold a rifle, a fist on the wall calls the guard, and the shot lands on the cross', async () => {
  const c = await abrirConCasco('?esc=prueba', {
    ...recordando({ hw_vrmanos: '1', hw_vrcuerpo: '1', hw_vrgolpe: '1' }),
    viewport: { width: 640, height: 320 },
  })
  const { hasta, pagina } = c
  const mano = (lado: string, x: number, y: number, z: number) =>
    pagina.evaluate(`casco.controllers.${lado}.position.set(${x}, ${y}, ${z})`)
  const equipar = async (arma: number) => {
    await pagina.evaluate(`__qvr.inventario.equiparArma(${arma})`)
    await hasta(`__qvr.armas.actual === ${arma}`)
  }
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await pagina.evaluate(`{
    __qvr.inventario.darTodo()
    __qvr.rig.position.set(4, 0, -5.2)
    __qvr.yaw = 0
    globalThis.g = () => __qvr.juego.ctx.guardias[0]
    casco.position.set(0, 1.6, 0)
    for (const m of Object.values(casco.controllers)) m.quaternion.set(0, 0, 0, 1)
  }`)
  await mano('right', 0.15, 1.35, -0.2)
  await mano('left', -0.2, 1.1, -0.2)
  await c.entrar()
  await hasta('__qvr.manosVR.manos.mallas?.left.visible && __qvr.manosVR.manos.mallas.right.visible')

  // The left hand flies against the wall before him.
  await hasta("g().estado === 'patrulla' && Math.abs(g().o.position.x - 4) < 3")
  // From far behind, as a slow machine's frames are long.
  for (const z of [0.7, -0.65]) {
    await mano('left', -0.2, 1.3, z)
    await c.cuadros(2)
  }
  await hasta("g().estado === 'sospecha'")

  await pagina.evaluate('{ __qvr.juego.com.vista = [1, 1, 1]; __qvr.rig.position.set(0, 0, 8) }')
  await equipar(1)
  await mano('left', 0, 1.4, -0.6)
  await hasta('__qvr.manosVR.agarre.activa')
  await c.foto('fusil')
  await mano('left', -0.3, 1, 0)
  await hasta('!__qvr.manosVR.agarre.activa')

  await equipar(9)
  await pagina.evaluate(`{
    const { armas } = __qvr
    const bala = armas.bala.bind(armas)
    armas.bala = (...a) => {
      const r = bala(...a)
      const v = r.impacto.clone().project(__qvr.manosVR.ventana.cam)
      globalThis.fuera = Math.hypot(v.x, v.y)
      return r
    }
  }`)
  await hasta('__qvr.manosVR.ventana.e && __qvr.armas.zoom > 1000')
  await c.foto('mira')
  await pagina.keyboard.press('KeyJ', { delay: 300 })
  await hasta('globalThis.fuera !== undefined')
  expect(await pagina.evaluate('fuera')).toBeLessThan(0.05)
  expect(c.errores.filter(e => !e.includes('404'))).toEqual([])
  await c.cerrar()
})

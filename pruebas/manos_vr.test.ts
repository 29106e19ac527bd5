// The player's own hands in an emulated headset: what they hold, how they knock, and where they shoot.
import { expect, test } from 'vitest'
import { abrirConCasco } from './con_casco'
import { detenerCuando, jugada, leerCuando, recordando } from './sitio'

test('hands hold a rifle, a fist on the wall calls the guard, and the shot lands on the cross', async () => {
  const c = await abrirConCasco('?esc=prueba', {
    ...recordando({ hw_vrmanos: '1', hw_vrcuerpo: '1', hw_vrgolpe: '1' }),
    viewport: { width: 640, height: 320 },
  })
  const { hasta, pagina } = c
  // Hands and headset share one space that moves with the rig: with the eyes at 1.6, a hand at
  // 1.35 is a quarter of a metre below them, and negative z lies before him. A new place counts
  // from the next frame on, so a wait follows before anything is measured.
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
  // The meshes may not be there yet, hence the `?.`; both must show before a knock or a hold can
  // be tried.
  await hasta('__qvr.manosVR.manos.mallas?.left.visible && __qvr.manosVR.manos.mallas.right.visible')

  // The left hand flies against the wall before him.
  // He waits for it, however long that takes.
  await jugada(pagina, "g().estado === 'patrulla' && Math.abs(g().o.position.x - 4) < 3", () =>
    pagina.evaluate(`{
      g().nodos = [{ p: g().o.position.clone(), cmd: 0 }]
      __qvr.juego.reanudarRuta(g())
    }`),
  )
  // From far behind, as a slow machine's frames are long.
  for (const z of [0.7, -0.65]) {
    // From 0.7 behind to 0.65 ahead is 1.35 m in one step. The two frames let the first place be
    // seen; without them there would be an end but no movement, and so no blow.
    await mano('left', -0.2, 1.3, z)
    await c.cuadros(2)
  }
  // The guard's route was cut to one node where he stands, so he is still near the wall when the
  // knock comes.
  await hasta("g().estado === 'sospecha'")

  await pagina.evaluate('{ __qvr.juego.com.vista = [1, 1, 1]; __qvr.rig.position.set(0, 0, 8) }')
  await equipar(1)
  // This puts the left hand 0.4 ahead of the right one, which stays at z −0.2, and the two-handed
  // hold begins.
  await mano('left', 0, 1.4, -0.6)
  await hasta('__qvr.manosVR.agarre.activa')
  await c.foto('fusil')
  // The headset loses the hand that holds it: once found again, it points along its ray.
  await pagina.evaluate(`{
    const { getPose } = XRFrame.prototype
    XRFrame.prototype.getPose = function (lugar, base) {
      const f = globalThis.perdida && [...this.session.inputSources].find(f => f.handedness === 'right')
      return f && (lugar === f.gripSpace || lugar === f.targetRaySpace) ? null : getPose.call(this, lugar, base)
    }
    globalThis.perdida = true
    globalThis.desviada = () => {
      const giro = o => o.getWorldQuaternion(__qvr.cam.quaternion.clone())
      const rayo = [0, 1].map(i => __qvr.R.xr.getController(i)).find(r => r.userData.lado === 'right')
      return giro(__qvr.escena.getObjectByName('montura_arma')).angleTo(giro(rayo))
    }
  }`)
  // While `perdida` is set, the right hand's grip and ray both give null, as WebXR does for a pose
  // it can't tell. The hold has to end by that alone, for the left hand is still in place.
  await hasta('!__qvr.manosVR.agarre.activa')
  // Moved away while the right hand is lost, or the hold could form again at once and the weapon
  // would not follow one hand's ray.
  await mano('left', -0.3, 1, 0)
  await pagina.evaluate('{ globalThis.perdida = false }')
  await c.cuadros(3)
  // `angleTo` gives radians: 0.01 is a little over half a degree.
  expect(await pagina.evaluate('desviada()')).toBeLessThan(0.01)

  // The radar lies on the arm, however he holds it; its middle is his own place.
  for (const [x, y, z] of [
    [-0.2, 1.1, -0.3],
    [0, 1.3, -0.35],
    [-0.2, 1.4, -0.6],
  ] as const) {
    await mano('left', x, y, z)
    await c.cuadros(3)
    // Three points down the radar's middle are taken into the arm's own space, where the distance
    // from its y axis less `grueso` tells how far outside they lie. The smallest must be above 0,
    // so none of the three sinks into the arm.
    expect(
      await pagina.evaluate(`{
        const [, { obj, grueso }] = __qvr.manosVR.manos.mallas.brazos.left
        const puño = [0, 1].map(i => __qvr.R.xr.getControllerGrip(i)).find(g => g.userData.lado === 'left')
        const radar = puño.children.find(o => o.material?.map)
        const { height } = radar.geometry.parameters
        Math.min(...[-0.5, 0, 0.5].map(k => {
          const p = obj.worldToLocal(radar.localToWorld(obj.position.clone().set(0, k * height, 0)))
          return Math.hypot(p.x, p.z) - grueso
        }))
      }`),
    ).toBeGreaterThan(0)
  }
  // He holds the arm before his chest, as one looks at a watch.
  await mano('left', -0.1, 1.45, -0.4)
  // A unit quaternion (0.36 + 0.64 = 1) for a turn of about 74° around the upright axis.
  await pagina.evaluate('casco.controllers.left.quaternion.set(0, -0.6, 0, 0.8)')
  await c.cuadros(3)
  // The eye's z in the radar's space, divided by its distance, is the cosine of the angle to the
  // radar's z axis. Above 0.4 means within about 66°; from behind it would be negative.
  expect(
    await pagina.evaluate(`{
      const radar = [0, 1].flatMap(i => __qvr.R.xr.getControllerGrip(i).children).find(o => o.material?.map)
      const ojo = radar.worldToLocal(__qvr.cam.getWorldPosition(__qvr.cam.position.clone()))
      ojo.z / ojo.length()
    }`),
    'the radar shows its face',
  ).toBeGreaterThan(0.4)
  await pagina.evaluate('casco.controllers.left.quaternion.set(0, 0, 0, 1)')

  await equipar(0)
  await pagina.evaluate('{ __qvr.inventario.cargador = 1 }')
  await detenerCuando(pagina, 'true')
  await pagina.keyboard.press('KeyR')
  // Read in the middle of the reload, while the weapon is lowered: even then it must be within a
  // millimetre of the hand.
  expect(
    await leerCuando(
      pagina,
      "__qvr.escena.getObjectByName('arma_vista').position.y < 0",
      `__qvr.escena.getObjectByName('arma_vista').getWorldPosition(__qvr.cam.position.clone())
        .distanceTo(__qvr.manosVR.manos.mallas.right.getWorldPosition(__qvr.cam.position.clone()))`,
    ),
  ).toBeLessThan(0.001)
  await hasta('!__qvr.armas.recargando')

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
  // The shot is projected through the window's own camera, so the window must be there before he
  // fires. `fuera` is 0 in its middle and 1 at the edge of an axis.
  await hasta('__qvr.manosVR.ventana.e && __qvr.armas.zoom > 1000')
  await c.foto('mira')
  await pagina.keyboard.press('KeyJ', { delay: 300 })
  await hasta('globalThis.fuera !== undefined')
  expect(await pagina.evaluate('fuera')).toBeLessThan(0.05)

  // The missile's sight covers the missile's picture, and nothing of the room.
  await equipar(3)
  // Both run together: the reading must already be watching when the trigger launches the missile,
  // and it would wait in vain if the trigger came after it.
  const [[mira, ventana]] = await Promise.all([
    leerCuando<[number, number]>(
      pagina,
      "__qvr.paneles.panel('mira_misil').mostrado",
      `['mira_misil', 'ventana_mira'].map(
        id => __qvr.paneles.estado().paneles.find(p => p.id === id && p.mostrado)?.ancho_m)`,
    ),
    c.pulsar('right', 'trigger'),
  ])
  // Two panels that are both missing would be equal as well, so the width is checked first.
  expect(mira).toBeGreaterThan(0)
  expect(mira).toBe(ventana)
  expect(c.errores.filter(e => !e.includes('404'))).toEqual([])
  await c.cerrar()
})

// The headset, emulated: the menu offers it, the stage is drawn for two eyes, and one plays it with one's own head and
// hands.
import { expect, test } from 'vitest'
import { ESTADO } from '../visor/vocast/tipos'
import { abrirConCasco } from './con_casco'
import { insistir } from './navegador'
import './sitio'

test('a headset enters the stage, its stick walks, water colours the view, and leaving brings the screen back', async () => {
  const c = await abrirConCasco('?esc=prueba')
  const { hasta, pagina } = c
  await hasta('__qvr.juego && !__qvr.trabas.carga')

  await pagina.keyboard.press('Tab')
  await pagina.getByText('HEADSET', { exact: true }).click()
  await pagina.getByRole('button', { name: 'Play in the headset' }).click()
  // One picture for each eye.
  await hasta('__qvr.R.xr.getCamera().cameras.length === 2')
  // Open behind him, the side menu would keep him from choosing a weapon.
  expect(await pagina.locator('#panel').isVisible()).toBe(false)
  // He sits: his eyes come up to Orvek's, and go down with them.
  await pagina.evaluate('casco.position.y = 1.1')
  await c.contestar(true)
  await hasta('Math.abs(__qvr.cam.position.y - 1.6) < 0.01 && !__qvr.paneles.menuAbierto')
  await c.pulsar('right', 'b-button')
  await hasta('__qvr.cam.parent.position.y < -0.4')
  await c.pulsar('right', 'b-button')
  await c.pulsar('right', 'b-button')
  await hasta('__qvr.cam.parent.position.y > -0.2')

  const antes = await pagina.evaluate(() => window.__qvr.rig.position.toArray())
  await c.palanca('left', 0, -1)
  await pagina.waitForFunction(
    ([x, , z]) => Math.hypot(window.__qvr.rig.position.x - x, window.__qvr.rig.position.z - z) > 1,
    antes,
  )
  await c.palanca('left', 0, 0)
  await c.foto('casco')

  // His head is as low as that of somebody who kneels, in the basin.
  const TINTE = '__qvr.cam.children.some(o => o.renderOrder === 9999 && o.visible)'
  await pagina.evaluate('casco.position.y = 0.2; __qvr.rig.position.set(-8, -1.1, 8)')
  await hasta(`__qvr.escena.fog && ${TINTE}`)
  await c.foto('casco-agua')
  await pagina.evaluate('casco.position.y = 1.2')
  await hasta(`!__qvr.escena.fog && !${TINTE}`)
  await pagina.evaluate('casco.position.y = 0.2')
  await hasta('__qvr.escena.fog')

  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await hasta(`!__qvr.enVR && !__qvr.escena.fog && !${TINTE}`)
  expect(await pagina.evaluate('__qvr.cam.parent.position.length()')).toBe(0)
  expect(c.errores).toEqual([])
  await c.cerrar()
})

type Pagina = Awaited<ReturnType<typeof abrirConCasco>>

/** The row that is chosen, as it reads in English. */
const fila = ({ pagina }: Pagina) =>
  pagina.evaluate<string>(`(({ entradas, sel }) => {
    const r = entradas[sel].en ?? entradas[sel].texto
    return typeof r === 'string' ? r : r()
  })(__qvr.paneles.menuCasco)`)

/** Moves the choice with the stick, one row at a time. */
async function ir(c: Pagina, empieza: string, dir: 1 | -1 = 1): Promise<void> {
  const esta = async () => (await fila(c)).startsWith(empieza)
  await insistir(esta, () => c.mover(0, dir))
}

async function derecha(c: Pagina): Promise<string> {
  await c.mover(1, 0)
  return fila(c)
}

test('he fires from his hand, through his own eyes and from behind, calls for help, and changes what he likes', {
  timeout: 400_000,
}, async () => {
  const c = await abrirConCasco('?esc=prueba')
  const { hasta, pagina, poner, pulsar } = c
  await hasta('__qvr.juego && !__qvr.trabas.carga')
  await c.entrar()
  await pagina.evaluate(`{
    globalThis.guardia = __qvr.juego.ctx.guardias[0]
    __qvr.inventario.darTodo()
    __qvr.inventario.equiparArma(0)
  }`)
  /** The guard stands 4 m ahead and looks away; the right hand points at his back. */
  const apuntar = async () => {
    await pagina.evaluate(`{
      const g = guardia
      const { juego } = __qvr
      // Until he is hit he notices nothing, however long that takes.
      juego.com.vista = [1, 1, 1]
      juego.com.alerta = g.alertLevel = g.ba3 = 0
      juego.ponerModo(0)
      g.o.position.set(3, 0, -10)
      g.nodos = [{ p: g.o.position.clone(), cmd: 0 }]
      juego.reanudarRuta(g)
      g.rot = g.turn = g.facedir = 1024
      __qvr.rig.position.set(-1, 0, -10)
      __qvr.yaw = -Math.PI / 2
    }`)
    await c.cuadros(5)
    await pagina.evaluate(`{
      const { position, quaternion } = casco.controllers.right
      const o = __qvr.cam.clone(false)
      o.position.copy(position)
      const pecho = guardia.o.position.clone()
      pecho.y += 1.1
      o.lookAt(__qvr.cam.parent.worldToLocal(pecho))
      quaternion.set(...o.quaternion)
    }`)
    await c.cuadros(2)
  }
  for (const vista of ['primera', 'tercera']) {
    await apuntar()
    const vital = await pagina.evaluate<number>('guardia.vital')
    await pulsar('right', 'trigger')
    await hasta(`guardia.vital < ${vital}`)
    await c.foto(`casco-tiro-${vista}`)
    await pagina.evaluate("document.getElementById('opt-vista').click()")
  }

  await hasta('__qvr.vocast.listo')
  await pagina.evaluate('{ globalThis.v = __qvr.vocast }')
  await poner('left', 'y-button', true)
  await hasta(`v.estado === ${ESTADO.dial}`)
  // Held since before: it doesn't close what it opened.
  await c.cuadros(10)
  expect(await pagina.evaluate(`v.estado === ${ESTADO.dial} && v.malla.visible`)).toBe(true)
  await poner('left', 'y-button', false)
  const panel = "__qvr.paneles.estado().paneles.find(p => p.id === 'vocast')"
  expect(await pagina.evaluate(panel)).toMatchObject({ mostrado: true, dist: 1.3, ancho_m: 1.1 })
  await c.foto('radio-casco')
  const freq = await pagina.evaluate<number>('v.freq')
  await c.palanca('right', 1, 0)
  await hasta(`v.freq > ${freq}`)
  await c.palanca('right', 0, 0)
  await poner('left', 'y-button', true)
  await hasta('!v.abierto && !v.malla.visible')

  // What is chosen in the menu is seen, felt and kept, without lifting the headset.
  await poner('left', 'y-button', false)
  await pagina.evaluate(`{
    for (const g of __qvr.juego.ctx.guardias) g.inactivo = true
    // His hand hangs down: it chooses nothing.
    casco.controllers.right.quaternion.set(-0.7, 0, 0, 0.7)
    document.getElementById('opt-vista').click()
  }`)
  await hasta("localStorage.hw_vista === 'primera'")
  await pulsar('left', 'thumbstick')
  await hasta('__qvr.paneles.menuAbierto')

  await ir(c, 'CAMERA:')
  expect(await derecha(c)).toBe('CAMERA: THIRD PERSON')
  await ir(c, 'LIGHT')
  await pulsar('right', 'a-button')
  expect(await fila(c)).toBe('LIGHT: MODERN')
  await pagina.evaluate('casco.position.y = 1.1')
  await ir(c, 'POSITION')
  await pulsar('right', 'a-button')
  expect(await fila(c)).toBe('POSITION: SITTING')
  // His eyes are where Orvek's are.
  await hasta('Math.abs(__qvr.cam.position.y - 1.6) < 0.05')
  await ir(c, 'HEADSET QUALITY')
  expect(await derecha(c)).toBe('HEADSET QUALITY: BALANCED')
  expect(
    await pagina.evaluate('[localStorage.hw_vista, localStorage.hw_luz, localStorage.hw_vrcalidad]'),
  ).toEqual(['hombro', 'moderna', '1'])

  await ir(c, 'CONTROLS')
  await pulsar('right', 'a-button')
  await ir(c, 'CONTROLLER BUTTONS')
  await pulsar('right', 'a-button')
  await ir(c, 'X:')
  expect(await derecha(c)).toBe('X: ITEMS (HOLD)')
  // One step back at a time, and out.
  for (const arriba of ['SEE THE CONTROLS', 'CONTINUE']) {
    await pulsar('right', 'b-button')
    expect(await fila(c)).toBe(arriba)
  }
  await pulsar('right', 'b-button')
  await hasta('!__qvr.paneles.menuAbierto')
  await c.poner('left', 'x-button', true)
  await hasta('__qvr.inventario.abierto')
  await c.poner('left', 'x-button', false)
  expect(c.errores).toEqual([])
  await c.cerrar()
})

test('credits run on before whoever puts the headset on; what it asks waits for them, and starts anew each time', async () => {
  const c = await abrirConCasco('?esc=valle')
  const { hasta, pagina, pulsar } = c
  await hasta('__qvr.movie.activo && __qvr.movie.t > 0')
  await c.ponerse()
  const t = await pagina.evaluate<number>('__qvr.movie.t')
  // The question comes after 1.8 s.
  await hasta(`__qvr.movie.t > ${t} + 3`)
  expect(await pagina.evaluate('__qvr.paneles.menuAbierto')).toBe(false)
  await pagina.evaluate(
    '__qvr.movie.tRodillo = 99, __qvr.movie.media.currentTime = __qvr.movie.media.duration - 0.3',
  )
  await hasta("__qvr.titulo.visible && __qvr.paneles.panel('menu').mostrado")

  // He takes the headset off with a list open.
  await pulsar('right', 'a-button')
  await pagina.evaluate("dispatchEvent(new CustomEvent('qvr:controles'))")
  await hasta("__qvr.paneles.menuCasco.titulo === 'CONTROLS'")
  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await hasta('!__qvr.paneles.activo && !__qvr.paneles.menuAbierto')
  await c.ponerse()
  await hasta("__qvr.paneles.panel('menu').mostrado")
  expect(await pagina.evaluate('__qvr.paneles.menuCasco.titulo')).toBe('MENU')

  // A list that he opens before he is asked stays his; the question comes when he has closed it.
  await pagina.evaluate(() => window.__qvr.R.xr.getSession()?.end())
  await hasta('!__qvr.paneles.activo')
  await pagina.evaluate(`__qvr.R.xr.addEventListener('sessionstart', () => {
    setTimeout(() => dispatchEvent(new CustomEvent('qvr:controles')), 500)
    setTimeout(() => { globalThis.tarde = __qvr.paneles.menuCasco.titulo }, 2500)
  })`)
  await c.ponerse()
  await hasta('globalThis.tarde')
  expect(await pagina.evaluate('tarde')).toBe('CONTROLS')
  await pulsar('left', 'thumbstick')
  await hasta("__qvr.paneles.menuAbierto && __qvr.paneles.menuCasco.titulo === 'MENU'")
  expect(c.errores).toEqual([])
  await c.cerrar()
})

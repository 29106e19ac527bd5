// A page seen through an emulated headset, whose controllers point and press as hands do.
import type { BrowserContextOptions } from 'playwright-core'
import { inject } from 'vitest'
import { EMULADO } from './emulado'
import { abrirPagina } from './navegador'
import { hasta as hastaEn, navegador, RITMO } from './sitio'

/** Frames for which a button is held. */
const APRETADO = 3

type Mano = 'left' | 'right'

/** One half of the picture for each eye. */
export async function abrirConCasco(
  direccion: string,
  opciones: BrowserContextOptions = { viewport: { width: 640, height: 320 } },
) {
  const abierta = await abrirPagina(
    navegador,
    new URL(direccion, `${inject('sitio')}visor/`).href,
    opciones,
    `${RITMO}\n${EMULADO}`,
  )
  const { pagina } = abierta
  const hasta = (condicion: string) => hastaEn(pagina, condicion)
  const cuadros = async (n: number) => {
    await hasta(`__qvr.paneles.frame >= ${(await pagina.evaluate<number>('__qvr.paneles.frame')) + n}`)
  }
  const poner = (mano: Mano, boton: string, si: boolean) =>
    pagina.evaluate(`casco.controllers.${mano}.updateButtonValue('${boton}', ${Number(si)})`)
  const pulsar = async (mano: Mano, boton: string) => {
    await poner(mano, boton, true)
    await cuadros(APRETADO)
    await poner(mano, boton, false)
    await cuadros(APRETADO)
  }
  const palanca = (mano: Mano, x: number, y: number) =>
    pagina.evaluate(`casco.controllers.${mano}.updateAxes('thumbstick', ${x}, ${y})`)
  /** Pushes the left stick once: one step in a menu. */
  const mover = async (x: number, y: number) => {
    await palanca('left', x, y)
    await cuadros(2)
    await palanca('left', 0, 0)
    await cuadros(2)
  }
  /** Puts the headset on, whatever covers the page's own button for it. */
  const ponerse = async () => {
    await hasta("!document.getElementById('g-vr').hidden")
    await pagina.evaluate("document.getElementById('entrar-vr').click()")
    await hasta('__qvr.paneles.activo && __qvr.R.xr.getSession().inputSources.length === 2')
  }
  /** Every session begins with the question whether he stands or sits. */
  const contestar = async (sentado = false) => {
    await hasta("__qvr.paneles.panel('menu').mostrado")
    if (sentado) {
      await palanca('left', 0, 1)
      await hasta('__qvr.paneles.menuCasco.sel === 1')
      await palanca('left', 0, 0)
    }
    await pulsar('right', 'a-button')
  }
  return {
    ...abierta,
    hasta,
    cuadros,
    poner,
    ponerse,
    async entrar() {
      await ponerse()
      await contestar()
    },
    pulsar,
    contestar,
    palanca,
    mover,
    /** Turns the controller to a point of a panel, in its logical pixels. */
    async apuntar(mano: Mano, panel: string, x: number, y: number) {
      await pagina.evaluate(`{
        const { cam, paneles } = __qvr
        const { position, quaternion } = casco.controllers.${mano}
        const o = cam.clone(false)
        o.position.copy(position)
        o.lookAt(cam.parent.worldToLocal(paneles.puntoDe('${panel}', ${x}, ${y})))
        quaternion.set(...o.quaternion)
      }`)
      await cuadros(2)
    },
    /** Both eyes' pictures, without what lies over them on the page. */
    async foto(nombre: string) {
      if (!process.env.HW_FOTOS) return
      const estilo = await pagina.addStyleTag({
        content: 'body > :not(:has(#lienzo)) { opacity: 0 !important }',
      })
      await pagina.screenshot({ path: `${process.env.HW_FOTOS}/${nombre}.png` })
      await estilo.evaluate(e => e instanceof Element && e.remove())
    },
  }
}

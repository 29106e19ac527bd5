// What the switches save that spare a headset's processor: the salt works with 12 characters, each with a skeleton of
// his own, and panes of glass before the player. One page takes turns with itself.
import type { Mesh, MeshBasicMaterial, PlaneGeometry } from 'three'
import { abrirCongelada } from '../pruebas/congelada'
import { EMULADO } from '../pruebas/emulado'
import { conSitio } from './comun/paginas'
import { mediana, PULSO, porTurnos, type Turno } from './pagina/turnos'

declare const __rendCasco: (reiniciar?: boolean) => { huesosSubidos: number; huesosIguales: number }

const RONDAS = 6
const TURNO = 4000 // ms
/** For whose mean draw calls are counted. */
const CUADROS = 60
/** Small: the renderer works in software. */
const VENTANA = { viewport: { width: 160, height: 80 }, serviceWorkers: 'block' } as const
/** Two-sided, and each with a material of its own. */
const CRISTALES = 60

/** The emulator asks for the clear values in every frame, and each time waits for all that is still being drawn. */
const SIN_ESPERA = `{
  const { getParameter } = WebGL2RenderingContext.prototype
  const sabidos = new Map()
  WebGL2RenderingContext.prototype.getParameter = function (n) {
    if (![this.COLOR_CLEAR_VALUE, this.DEPTH_CLEAR_VALUE, this.STENCIL_CLEAR_VALUE].includes(n))
      return getParameter.call(this, n)
    if (!sabidos.has(n)) sabidos.set(n, getParameter.call(this, n))
    return sabidos.get(n)
  }
}`

const APAGADOS = [null, 'transparentes', 'huesos', 'atajos'] as const
const encender = (apagado: string | null) =>
  APAGADOS.flatMap(k => (k ? `__rendCascoSet('${k}', ${k !== apagado})` : [])).join(';')

/** Of a frame: draw calls, skeletons that were sent, and those that needn't be. */
interface Cuenta {
  llamadas: number
  subidos: number
  iguales: number
}

export const medir = (): Promise<Record<string, number | string>> =>
  conSitio(async (navegador, url) => {
    const { pagina, errores, cerrar } = await abrirCongelada(navegador, `${url}visor/?esc=salina&rendp=0`, {
      gente: 12,
      congelar: false,
      opciones: VENTANA,
      antes: `${PULSO}\n${SIN_ESPERA}\n${EMULADO}`,
    })
    await pagina.evaluate('__qvr.juego.sigilo = () => true')
    await pagina.waitForFunction("!document.getElementById('g-vr').hidden")
    await pagina.evaluate("document.getElementById('entrar-vr').click()")
    await pagina.waitForFunction('__qvr.paneles.activo')
    // The player is asked how he plays, and that would hold the game.
    await pagina.waitForTimeout(4000)
    await pagina.evaluate('__qvr.paneles.cerrarMenu()')
    await pagina.evaluate(n => {
      const { escena, paneles, rig } = window.__qvr
      const modelo = paneles.paneles[0].mesh as Mesh<PlaneGeometry, MeshBasicMaterial>
      for (let i = 0; i < n; i++) {
        const vidrio = modelo.material.clone()
        Object.assign(vidrio, { map: null, transparent: true, side: 2, opacity: 0.05 })
        const m: typeof modelo = Reflect.construct(modelo.constructor, [modelo.geometry, vidrio])
        m.position.copy(rig.position)
        m.position.x += (i % 10) - 5
        m.position.y += 1 + Math.floor(i / 10) / 4
        m.position.z -= 4
        escena.add(m)
      }
    }, CRISTALES)

    const contar = async (apagado: string | null): Promise<Cuenta> => {
      await pagina.evaluate(`${encender(apagado)}; pulso.seguir()`)
      const cuenta = await pagina.evaluate<Cuenta>(`new Promise(si => {
        const { R } = __qvr
        const { render } = R
        let llamadas = 0
        R.render = (...a) => {
          render.apply(R, a)
          llamadas += R.info.render.calls
        }
        const desde = __qvr.paneles.frame
        __rendCasco(true)
        const mirar = () => {
          const n = __qvr.paneles.frame - desde
          if (n < ${CUADROS}) return void setTimeout(mirar, 20)
          R.render = render
          const { huesosSubidos, huesosIguales } = __rendCasco()
          si({ llamadas: llamadas / n, subidos: huesosSubidos / n, iguales: huesosIguales / n })
        }
        mirar()
      })`)
      await pagina.evaluate('pulso.parar()')
      return cuenta
    }
    const cuentas: Cuenta[] = []
    for (const k of APAGADOS) cuentas.push(await contar(k))
    // The menu holds the game: everybody stands still.
    await pagina.evaluate('__qvr.paneles.abrirMenu()')
    await contar(null)
    const quietos = await contar(null)
    await pagina.evaluate('__qvr.paneles.cerrarMenu()')

    const turnos = await porTurnos(
      navegador,
      APAGADOS.map(k => ({ pagina, antes: () => pagina.evaluate(encender(k)) })),
      RONDAS,
      TURNO,
    )
    if (errores.length) throw new Error(errores[0])
    await cerrar()
    const de = (i: number, k: keyof Turno) => mediana(turnos[i].slice(1).map(t => t[k]))
    const [con, sin] = cuentas
    return {
      'all on: script time of a headset frame (ms)': de(0, 'guion'),
      ...Object.fromEntries(
        APAGADOS.flatMap((k, i) =>
          k ? [[`without ${k}: script time / all on`, de(i, 'guion') / de(0, 'guion')]] : [],
        ),
      ),
      'all on: draw calls of a frame': con.llamadas,
      'without transparentes: draw calls of a frame': sin.llamadas,
      'in play: skeletons sent in a frame': con.subidos,
      'in play: skeletons that needed no sending': con.iguales,
      'everybody stands still: skeletons sent in a frame (0)': quietos.subidos,
    }
  })

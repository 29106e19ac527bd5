// What a frame of play leaves for the garbage collector, while the salt works' guards hunt the player: too much of it,
// and the picture halts now and then.
import { abrirCongelada } from '../pruebas/congelada'
import { conSitio } from './comun/paginas'

/** Until the browser has turned the game's script into its fastest form, which makes the least garbage; then counted. */
const CUADROS = { antes: 1500, cuenta: 500 } as const
const GENTE = 12

/** Drives the frames itself, 60 to a second of the game, however long each takes. */
const RELOJ = `{
  const ahora = performance.now.bind(performance)
  const pedir = requestAnimationFrame.bind(globalThis)
  let t = null
  let cola = []
  performance.now = () => t ?? ahora()
  globalThis.requestAnimationFrame = f => (t === null ? pedir(f) : cola.push(f))
  const canal = new MessageChannel()
  const ceder = () => new Promise(si => {
    canal.port1.onmessage = si
    canal.port2.postMessage(0)
  })
  globalThis.pasar = async n => {
    if (t === null) {
      t = ahora()
      // Those that were asked for before still come by themselves.
      for (let i = 0; i < 3; i++) await new Promise(pedir)
    }
    for (; n > 0; n--) {
      t += 1000 / 60
      for (const f of cola.splice(0)) f(t)
      await ceder()
    }
  }
}`

/** The alarm never ends, and nobody dies of it. */
const CAZA = `{
  const { juego } = __qvr
  const { cuadro } = juego
  juego.dañoOrvek = () => false
  juego.cuadro = function (...a) {
    this.com.top = 255
    return cuadro.apply(this, a)
  }
}`

interface Nodo {
  selfSize: number
  children: Nodo[]
}
const suma = (n: Nodo): number => n.children.reduce((s, h) => s + suma(h), n.selfSize)

export async function medir(): Promise<Record<string, number | string>> {
  return conSitio(async (navegador, url) => {
    const { pagina, errores } = await abrirCongelada(navegador, `${url}visor/?esc=salina`, {
      gente: GENTE,
      congelar: false,
      antes: RELOJ,
    })
    await pagina.evaluate(CAZA)
    await pagina.evaluate(`pasar(${CUADROS.antes})`)
    const cdp = await pagina.context().newCDPSession(pagina)
    await cdp.send('HeapProfiler.startSampling', {
      samplingInterval: 1024,
      includeObjectsCollectedByMajorGC: true,
      includeObjectsCollectedByMinorGC: true,
    })
    await pagina.evaluate(`pasar(${CUADROS.cuenta})`)
    const { profile } = await cdp.send('HeapProfiler.stopSampling')
    const cazan = await pagina.evaluate<number>(
      '__qvr.juego.com.modo === 1 ? __qvr.juego.activos().length : 0',
    )
    // A game that fails in every frame leaves the least.
    if (errores.length || !cazan) throw new Error(errores[0] ?? 'nobody hunts')
    return {
      'guards that hunt': cazan,
      'garbage of a frame, KB (at most 20)': suma(profile.head) / CUADROS.cuenta / 1024,
    }
  })
}

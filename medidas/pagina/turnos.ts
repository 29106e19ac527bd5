// Two pages that take turns, so that both meet the same machine. While one draws, the other one's frames wait.
import type { Browser, CDPSession, Page } from 'playwright-core'

/** Goes into a page before its own scripts: holds its frames back on demand, and times them. */
export const PULSO = `{
  const pedir = requestAnimationFrame.bind(globalThis)
  const espera = []
  const pulso = (globalThis.pulso = { parado: false, cuadros: 0, tiempos: [] })
  let ultimo = 0
  globalThis.requestAnimationFrame = f => {
    if (pulso.parado) return espera.push(f)
    return pedir(t => {
      if (t !== ultimo) {
        ultimo = t
        pulso.cuadros++
        pulso.tiempos.push(0)
      }
      const antes = performance.now()
      f(t)
      pulso.tiempos[pulso.tiempos.length - 1] += performance.now() - antes
    })
  }
  pulso.parar = () => void (pulso.parado = true)
  pulso.seguir = () => {
    pulso.parado = false
    for (const f of espera.splice(0)) requestAnimationFrame(f)
  }
}`

export interface Turno {
  /** Frames a second. */
  fps: number
  /** Script time of a frame: median, ms. */
  guion: number
  /** Processor time of all programs that take part in drawing a frame, ms; other work on the machine hardly tells. */
  dibujo: number
}

async function procesador(cdp: CDPSession): Promise<number> {
  const { processInfo } = await cdp.send('SystemInfo.getProcessInfo')
  return processInfo.reduce((s, p) => (p.type === 'GPU' ? s + p.cpuTime : s), 0) * 1000
}

const CALIENTA = 500

/** Lets `pagina` draw alone for `ms`. */
async function turno(pagina: Page, cdp: CDPSession, ms: number): Promise<Turno> {
  await pagina.evaluate('pulso.seguir()')
  await pagina.waitForTimeout(CALIENTA)
  const antes = await procesador(cdp)
  const r = await pagina.evaluate<{ n: number; s: number; tiempos: number[] }>(`new Promise(si => {
    pulso.tiempos.length = pulso.cuadros = 0
    const desde = performance.now()
    setTimeout(() => {
      const s = (performance.now() - desde) / 1000
      pulso.parar()
      si({ n: pulso.cuadros, s, tiempos: pulso.tiempos.slice() })
    }, ${ms})
  })`)
  const despues = await procesador(cdp)
  return {
    fps: r.n / r.s,
    guion: r.tiempos.sort((a, b) => a - b)[r.tiempos.length >> 1] ?? 0,
    dibujo: (despues - antes) / r.n,
  }
}

export interface Lado {
  pagina: Page
  /** Before its turn. */
  antes?: () => Promise<unknown>
}

/** Every side once in each round, in changing order; answers each side's turns. */
export async function porTurnos(
  navegador: Browser,
  lados: readonly Lado[],
  rondas: number,
  ms: number,
): Promise<Turno[][]> {
  const cdp = await navegador.newBrowserCDPSession()
  for (const { pagina } of lados) await pagina.evaluate('pulso.parar()')
  const turnos: Turno[][] = lados.map(() => [])
  for (let r = 0; r < rondas; r++)
    for (let i = 0; i < lados.length; i++) {
      const k = r % 2 ? lados.length - 1 - i : i
      await lados[k].antes?.()
      turnos[k].push(await turno(lados[k].pagina, cdp, ms))
    }
  return turnos
}

export const mediana = (v: readonly number[]): number => v.toSorted((a, b) => a - b)[v.length >> 1] ?? 0

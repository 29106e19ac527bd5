// Two pages that take turns, so that both meet the same machine. While one draws, the other one's frames wait.
import type { Browser, CDPSession, Page } from 'playwright-core'

/** Goes into a page before its own scripts: holds its frames back on demand, and times them. */
export const PULSO = `{
  const pedir = requestAnimationFrame.bind(globalThis)
  const espera = []
  const pulso = (globalThis.pulso = { parado: false, tiempos: [], desde: 0, hasta: 0 })
  let ultimo = 0
  globalThis.requestAnimationFrame = f => {
    if (pulso.parado) return espera.push(f)
    return pedir(t => {
      if (t !== ultimo) {
        ultimo = t
        pulso.hasta = performance.now()
        if (!pulso.tiempos.length) pulso.desde = pulso.hasta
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
  /** Script time of a frame, ms. */
  guion: number
  /** Processor time of all programs that take part in drawing a frame, ms; other work on the machine hardly tells. */
  dibujo: number
}

async function procesador(cdp: CDPSession): Promise<number> {
  const { processInfo } = await cdp.send('SystemInfo.getProcessInfo')
  return processInfo.reduce((s, p) => (p.type === 'GPU' ? s + p.cpuTime : s), 0) * 1000
}

/** What most frames take. The page's clock has steps of 0.1 ms, too coarse for a median. */
function comun(tiempos: number[]): number {
  const v = tiempos.sort((a, b) => a - b).slice(tiempos.length * 0.1, tiempos.length * 0.9)
  return v.reduce((s, t) => s + t, 0) / v.length
}

const CALIENTA = 500

/** Lets `pagina` draw alone for `ms`. */
async function turno(pagina: Page, cdp: CDPSession, ms: number): Promise<Turno> {
  await pagina.evaluate('pulso.seguir()')
  await pagina.waitForTimeout(CALIENTA)
  const antes = await procesador(cdp)
  const r = await pagina.evaluate<{ s: number; tiempos: number[] }>(`new Promise(si => {
    pulso.tiempos.length = 0
    setTimeout(() => {
      pulso.parar()
      si({ s: (pulso.hasta - pulso.desde) / 1000, tiempos: pulso.tiempos.slice() })
    }, ${ms})
  })`)
  const despues = await procesador(cdp)
  const n = r.tiempos.length
  return { fps: (n - 1) / r.s, guion: comun(r.tiempos), dibujo: (despues - antes) / n }
}

export interface Lado {
  pagina: Page
  /** Before its turn. */
  antes?: () => Promise<unknown>
  /** After it. */
  despues?: () => Promise<unknown>
}

/** Every side once in each round, in changing order; answers each side's turns. `antes` runs before each round. */
export async function porTurnos(
  navegador: Browser,
  lados: readonly Lado[],
  rondas: number,
  ms: number,
  antes?: () => Promise<unknown>,
): Promise<Turno[][]> {
  const cdp = await navegador.newBrowserCDPSession()
  for (const { pagina } of lados) await pagina.evaluate('pulso.parar()')
  const turnos: Turno[][] = lados.map(() => [])
  for (let r = 0; r < rondas; r++) {
    await antes?.()
    for (let i = 0; i < lados.length; i++) {
      const k = r % 2 ? lados.length - 1 - i : i
      await lados[k].antes?.()
      turnos[k].push(await turno(lados[k].pagina, cdp, ms))
      await lados[k].despues?.()
    }
  }
  return turnos
}

export const mediana = (v: readonly number[]): number => v.toSorted((a, b) => a - b)[v.length >> 1] ?? 0

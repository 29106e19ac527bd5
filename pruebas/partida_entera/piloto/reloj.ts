// The game's clock, driven as fast as the machine allows: time passes in frames, and only when it is told to.
const CUADRO = 1000 / 30

const esperar = setTimeout.bind(globalThis)

/** Milliseconds of the game since the page opened. */
export let t = 0
let n = 0

interface Alarma {
  cuando: number
  cada: number | null
  f: () => void
}

const alarmas = new Map<number, Alarma>()
let dibujos = new Map<number, FrameRequestCallback>()
const poner = (f: unknown, ms: unknown, cada: boolean, args: unknown[]): number => {
  const espera = Math.max(0, Number(ms) || 0)
  alarmas.set(++n, {
    cuando: t + espera,
    cada: cada ? Math.max(1, espera) : null,
    f: () => {
      if (typeof f === 'function') f(...args)
    },
  })
  return n
}

const ventana = globalThis as unknown as Record<string, unknown>
performance.now = () => t
ventana.setTimeout = (f: unknown, ms?: unknown, ...args: unknown[]) => poner(f, ms, false, args)
ventana.setInterval = (f: unknown, ms?: unknown, ...args: unknown[]) => poner(f, ms, true, args)
ventana.clearTimeout = ventana.clearInterval = (id: number) => alarmas.delete(id)
ventana.requestAnimationFrame = (f: FrameRequestCallback) => {
  dibujos.set(++n, f)
  return n
}
ventana.cancelAnimationFrame = (id: number) => dibujos.delete(id)
ventana.requestIdleCallback = undefined

const { port1, port2 } = new MessageChannel()
let despertar: (() => void) | null = null
port1.onmessage = () => despertar?.()

/** Whatever waits for the network, a picture or a promise gets its turn. */
const ceder = () =>
  new Promise<void>(si => {
    despertar = si
    port2.postMessage(0)
  })

export const Q = () => window.__qvr

export const cargando = () => {
  const q = Q()
  return !q?.juego || q.trabas.carga || q.trabas.cambiando
}

/** Who looks on is called after each frame. */
export const trasCuadro: (() => void)[] = []

function cuadro(): void {
  t += CUADRO
  pinta = cargando()
  for (const [id, a] of alarmas) {
    if (a.cuando > t) continue
    if (a.cada === null) alarmas.delete(id)
    else a.cuando = t + a.cada
    a.f()
  }
  const ahora = dibujos
  dibujos = new Map()
  for (const f of ahora.values()) f(t)
  sinDibujar()
  for (const f of trasCuadro) f()
}

/** Canvases are drawn on. */
let pinta = true

/** Nobody looks at the picture. */
function sinDibujar(): void {
  const R = Q()?.R
  if (!R || 'ciego' in R) return
  Object.defineProperty(R, 'ciego', { value: true })
  R.render = escena => escena.updateMatrixWorld()
  const nada = () => {}
  Object.assign(R, { setRenderTarget: nada, setViewport: nada, setScissor: nada, clear: nada })
  const pincel = CanvasRenderingContext2D.prototype
  for (const que of ['putImageData', 'clearRect', 'fillRect', 'drawImage', 'fillText'] as const) {
    const pintar: unknown = pincel[que]
    if (typeof pintar !== 'function') continue
    // What is loaded may be made of pictures, whose size or brightness somebody reads.
    Object.assign(pincel, {
      [que](this: CanvasRenderingContext2D, ...a: unknown[]) {
        if (pinta) pintar.apply(this, a)
      },
    })
  }
}

let manda = false

/** From now on time passes only when it is told to. */
export const mandar = () => {
  manda = true
}

let seguidos = 0

export async function pasarCuadro(): Promise<void> {
  cuadro()
  if (cargando()) await new Promise(si => esperar(si, 8))
  else if (++seguidos % 6 === 0) await ceder()
  else await null
}

// Until somebody gives orders the page lives as always.
const solo = () => {
  if (manda) return
  cuadro()
  esperar(solo, 16)
}
esperar(solo, 0)

export const donde = () =>
  Q()
    .rig.position.toArray()
    .map(v => v.toFixed(2))
    .join(', ')

/*
 * Measures what the probe adds to a page's frames. The same empty scene is drawn before and after
 * `montar` ties the probe to the renderer, and the difference is the price of noting a drawing; so
 * the bare measurement must come first. Counting, looking and taking pictures are timed
 * separately.
 */
import { Scene } from 'three'
import { montar } from '../../visor/telemetria/puesto'
import { Sonda } from '../../visor/telemetria/sonda'
import { CADA } from '../../visor/telemetria/vigias'

const RONDAS = 60
/** The clock is coarse. */
const JUNTOS = 100
const VISTAS = 12

/**
 * Median of `n` rounds, each the mean of 100 calls: a clock step of 0.1 ms shrinks to 0.001 ms a
 * call.
 */
function mediana(n: number, f: () => void): number {
  const t: number[] = []
  for (let i = 0; i < n; i++) {
    const antes = performance.now()
    for (let k = 0; k < JUNTOS; k++) f()
    t.push((performance.now() - antes) / JUNTOS)
  }
  return t.sort((a, b) => a - b)[n >> 1]
}

export async function medir(): Promise<Record<string, number>> {
  const { R, cam } = window.__qvr
  // The probe's surroundings, with answers that are ready at once and nothing published.
  const en = {
    local: true,
    ahora: () => performance.now(),
    preguntar: async () => true,
    publicar: async () => {},
    baliza: () => true,
  }
  const sonda = new Sonda(en, 'medida')
  await Promise.resolve()
  const vacia = new Scene()
  const dibujar = () => R.render(vacia, cam)
  // Result dropped: this run only warms up the drawing.
  mediana(RONDAS, dibujar)
  const sin = mediana(RONDAS, dibujar)
  const puesto = montar(
    sonda,
    R,
    () => {},
    () => {},
  )
  const con = mediana(RONDAS, dibujar)
  const contar = mediana(RONDAS, () => void sonda.cuadro(1 / 60))
  const mirar = mediana(RONDAS, () => puesto.sondear())
  // The frame's own drawings again, not the empty ones.
  for (let i = 0; i < 3; i++) await new Promise(requestAnimationFrame)
  const vistas = (ancho: number) => {
    const t = Array.from({ length: VISTAS }, () => {
      const antes = performance.now()
      if (!puesto.marcas.vista(ancho)) throw new Error('no picture')
      return performance.now() - antes
    })
    return t.sort((a, b) => a - b)[VISTAS >> 1]
  }
  return {
    'noting a drawing (ms)': Math.max(0, con - sin),
    'counting a frame (ms)': contar,
    'a look at the game, four times a second (ms)': mirar,
    'all of it, a frame at 60 a second (ms)': Math.max(0, con - sin) + contar + (mirar * 1000) / CADA / 60,
    'a picture 640 pixels wide (ms)': vistas(640),
    'a picture 40 pixels wide (ms)': vistas(40),
  }
}

// What the radio costs: a frame while it is closed, a tick of the dial and of a call while it is open, the time from
// dialling to the first line, and the memory of all voices that it keeps.
import { radio as salina } from '../muestra/escenarios/salina/radio'
import { hud } from '../muestra/hud'
import { Paquete } from '../muestra/paquete'
import { radio } from '../muestra/radio'
import { textos } from '../muestra/textos'
import type * as Modulo from '../visor/vocast'
import { conModulos } from './comun/paginas'

declare const ModuloVocast: typeof Modulo

/** Runs in the page. */
async function medirEnPagina(): Promise<Record<string, number>> {
  const { P, Vocast } = ModuloVocast
  const TICK = 1 / 30
  // The page's sound is awake long before somebody dials.
  const audioCtx = new AudioContext()
  const v = new Vocast({ audioCtx })
  if (!(await v.cargar())) throw new Error('the radio has no fonts')
  v.guion.radioBase(30005, 11)
  const media = async (n: number) => {
    let ms = 0
    for (let i = -30; i < n; i++) {
      // Only with one call for each picture does the canvas keep up.
      if (v.abierto) await new Promise(requestAnimationFrame)
      const t = performance.now()
      v.update(TICK)
      if (i >= 0) ms += (performance.now() - t) / n
    }
    return ms
  }
  /** In real time, as the page calls it. */
  const hasta = async (que: () => boolean) => {
    const inicio = performance.now()
    for (let antes = inicio; !que(); ) {
      await new Promise(requestAnimationFrame)
      const ahora = performance.now()
      v.update((ahora - antes) / 1000)
      antes = ahora
      if (ahora - inicio > 20_000) throw new Error(`not within 20 s: ${que}`)
    }
    return performance.now() - inicio
  }
  const cerrada = await media(100_000)
  v.abrir()
  const dial = await media(200)
  v.freq = 30005
  v.tecla(P.UP, true)
  const primera = await hasta(() => v.mensaje !== null)
  const llamada = await media(60)
  const voces = v.cs.llamada?.datos?.vocesOrden ?? []
  const buffers = await Promise.all(voces.slice(0, 24).map(id => v.voces.cargar(id)))
  const muestras = buffers.reduce((n, b) => n + (b?.buffer.length ?? 0), 0)
  return {
    'cerrada: µs por cuadro': cerrada * 1000,
    'dial: ms por tick': dial,
    'llamada con voz: ms por tick': llamada,
    'de marcar a la primera línea (ms)': primera,
    '24 voces en memoria (MB)': ((muestras * 4) / 1e6 / buffers.length) * 24,
  }
}

export async function medir(): Promise<Record<string, number | string>> {
  const paquete = new Paquete()
  hud(paquete)
  textos(paquete)
  salina.archivos?.(paquete)
  radio(paquete)
  return conModulos(
    { modulos: { ModuloVocast: 'visor/vocast/index.ts' }, leer: ruta => paquete.leer(ruta), opciones: {} },
    pagina => pagina.evaluate(medirEnPagina),
  )
}

// What the status display costs in a frame on a phone's canvas at device resolution, with few and many
// walls on the radar and in an alert; and how many frames redraw the headset's strip.
import { hud } from '../muestra/hud'
import { Paquete } from '../muestra/paquete'
import type * as Modulo from '../visor/hud'
import { conModulos } from './comun/paginas'

declare const ModuloHud: typeof Modulo

const CUADROS = 300

/** Runs in the page: mean milliseconds of a frame, and redraws of the strip. */
async function medirEnPagina(op: {
  muros: number
  modo: number
  cuadros: number
}): Promise<[ms: number, franjas: number]> {
  const { Hud } = ModuloHud
  const cv = document.createElement('canvas')
  cv.style.cssText = 'position:fixed;inset:0;width:100%;height:100%'
  document.body.append(cv)
  const h = new Hud(cv)
  await h.cargar()
  const segs = Array.from({ length: op.muros }, (_, i) => {
    const x = (i % 40) * 2 - 40
    const z = Math.floor(i / 40) * 2 - 36
    return { a: [x, 0, z], b: i % 2 ? [x + 2, 0, z] : [x, 0, z + 2], h: 3, flags: 7 }
  })
  const yo = { x: 0, y: 0, z: 0 }
  const guardias = Array.from({ length: 8 }, (_, i) => ({ p: { x: i - 4, y: 0, z: 3 }, r: i, dis: 4 }))
  const datos = { vida: 0.8, modo: op.modo, nivelAlerta: 200, segs, yo, guardias, yaw: 0 }
  // One call for each picture of the screen, as in the game: only then does the canvas keep up.
  let ms = 0
  let antes = 0
  for (let i = -60; i < op.cuadros; i++) {
    await new Promise(requestAnimationFrame)
    if (i === 0) antes = h.versionFranja
    yo.x = Math.sin(i / 50) * 5
    const t = performance.now()
    h.dibujar(datos, 1 / 60)
    if (i >= 0) ms += (performance.now() - t) / op.cuadros
  }
  const franjas = h.versionFranja - antes
  cv.remove()
  return [ms, franjas]
}

export async function medir(): Promise<Record<string, number | string>> {
  const paquete = new Paquete()
  hud(paquete)
  const modulos = { ModuloHud: 'visor/hud/index.ts' }
  return conModulos({ modulos, leer: ruta => paquete.leer(ruta) }, async pagina => {
    const casos = { 'radar, 50 muros': [50, 0], 'radar, 1500 muros': [1500, 0], alerta: [1500, 1] } as const
    const r: Record<string, number | string> = {}
    for (const [nombre, [muros, modo]] of Object.entries(casos)) {
      const [ms, franjas] = await pagina.evaluate(medirEnPagina, { muros, modo, cuadros: CUADROS })
      r[`${nombre}: ms por cuadro`] = Math.round(ms * 1000) / 1000
      r[`${nombre}: franjas redibujadas en ${CUADROS} cuadros`] = franjas
    }
    return r
  })
}

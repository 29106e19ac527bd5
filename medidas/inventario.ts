// What the boxes and the rotating menus cost in a frame on a phone's canvas at device resolution: drawn anew
// while something moves, and not drawn at all while nothing does.
import { hud } from '../muestra/hud'
import { Paquete } from '../muestra/paquete'
import { textos } from '../muestra/textos'
import type * as Modulo from '../visor/inventario'
import { conModulos } from './comun/paginas'

declare const ModuloInventario: typeof Modulo

const CUADROS = 200

/** Runs in the page: mean milliseconds of a frame, and how many of them drew. */
async function medirEnPagina(op: {
  menu: -1 | 0 | 1
  gira: boolean
  cuadros: number
}): Promise<[number, number]> {
  const { Inventario, PAD } = ModuloInventario
  const inv = new Inventario({ tema: 'juego', tactil: true, nivelHistoria: 5 })
  while (!inv.listo) await new Promise(requestAnimationFrame)
  inv.darTodo()
  inv.equiparArma(0)
  inv.equiparItem(13)
  if (op.menu >= 0) inv.botonVR(op.menu === 0 ? PAD.L2 : PAD.R2, true)
  let ms = 0
  let antes = 0
  for (let i = -60; i < op.cuadros; i++) {
    await new Promise(requestAnimationFrame)
    if (i === 0) antes = inv.lienzo?.version ?? 0
    if (op.gira) inv.botonVR(PAD.DER, i % 20 < 10)
    const t = performance.now()
    inv.update(1 / 60)
    if (i >= 0) ms += (performance.now() - t) / op.cuadros
  }
  const dibujos = (inv.lienzo?.version ?? 0) - antes
  inv.destruir()
  return [ms, dibujos]
}

export async function medir(): Promise<Record<string, number | string>> {
  const paquete = new Paquete()
  hud(paquete)
  textos(paquete)
  const modulos = { ModuloInventario: 'visor/inventario/index.ts' }
  return conModulos({ modulos, leer: ruta => paquete.leer(ruta) }, async pagina => {
    // The component's styles aren't part of its script.
    await pagina.addStyleTag({ content: 'body * { position: fixed }' })
    const casos = {
      'cajas cerradas': { menu: -1, gira: false },
      'menú abierto, quieto': { menu: 1, gira: false },
      'menú que gira': { menu: 0, gira: true },
    } as const
    const r: Record<string, number | string> = {}
    for (const [nombre, caso] of Object.entries(casos)) {
      const [ms, dibujos] = await pagina.evaluate(medirEnPagina, { ...caso, cuadros: CUADROS })
      r[`${nombre}: ms por cuadro`] = Math.round(ms * 1000) / 1000
      r[`${nombre}: dibujos en ${CUADROS} cuadros`] = dibujos
    }
    return r
  })
}

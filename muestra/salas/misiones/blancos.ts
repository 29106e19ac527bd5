// Targets and panes of a mission, in metres.
import { strcode } from '../../../visor/comun/hash'
import type { Actor, Opciones, Punto3 } from '../../../visor/comun/tipos_nivel'
import { mm } from '../../mundo/bloques'
import type { Lado } from '../../mundo/escenario'
import { RUMBO } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { rutaModelo } from '../blancos'

const enMm = ([x, y, z]: V3): Punto3 => [mm(x), mm(y), mm(z)]

const actor = (tipo: string, nombre: string, mas: Partial<Actor>): Actor => ({
  tipo,
  nombre: strcode(nombre),
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts: {},
  ...mas,
})

/** Travels from place to place and round again, at metres a second; `vuelve`: seconds after which it is there anew. */
export function viajero(nombre: string, camino: readonly V3[], vel: number, vuelve?: number): Actor {
  const opts: Opciones = { s: [Math.round((vel * 1000) / 30)] }
  if (vuelve !== undefined) opts.u = [vuelve]
  return actor('VRBOX', nombre, {
    opts,
    modelo: rutaModelo('sala_blanco'),
    puntos: camino.map(p => ({ p: enMm(p), cmd: 0 })),
  })
}

type Quieto = 'sala_cajon' | 'sala_muneco'

/** Stands where it is, in everybody's way. */
export function quieto(nombre: string, p: V3, modelo: Quieto, vuelve?: number): Actor & { vrbox3?: boolean } {
  const opts: Opciones = { p: enMm(p) }
  if (vuelve !== undefined) opts.u = [vuelve]
  return {
    ...actor('VRBOX2', nombre, { opts, modelo: rutaModelo(modelo) }),
    ...(modelo === 'sala_muneco' && { vrbox3: true }),
  }
}

/** A pane that holds three bullets: its middle, width and height. */
export const vidrio = (nombre: string, p: V3, ancho: number, alto: number, mira: Lado = 'sur'): Actor =>
  actor('VRGLASS', nombre, {
    opts: { p: enMm(p), d: [0, RUMBO[mira], 0], s: [mm(ancho / 2), mm(alto / 2)] },
  })

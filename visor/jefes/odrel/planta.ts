// What Odrel fights with, as the stage lays it out: wheels, grates for steam, channels for water. Millimetres.
import type { Opciones } from '../../comun/tipos_nivel'

export interface Lugar {
  x: number
  z: number
}

export interface Canal {
  x: number
  hasta: number
}

export interface Planta {
  /** Where one stands who turns a wheel. */
  ruedas: readonly Lugar[]
  /** Grates in the floor; each wheel's own one comes first, in the wheels' order. */
  rejas: readonly Lugar[]
  /** Channels run along z, from the sluices to their own end. */
  canales: readonly Canal[]
  desde: number
  /** From his place at the levers down to the floor. */
  camino: readonly Lugar[]
  /** The pipe that leads round the hall to all wheels: its radius about the stage's middle, and its height. */
  anillo: { radio: number; alto: number } | null
}

const numeros = (opts: Opciones, letra: string): number[] =>
  (opts[letra] ?? []).filter(v => typeof v === 'number')

const lugares = (v: readonly number[]): Lugar[] =>
  Array.from({ length: v.length >> 1 }, (_, i) => ({ x: v[2 * i], z: v[2 * i + 1] }))

/**
 * Options, as pairs of x and z: `v` wheels, `r` grates, `b` his way down. `c`: z of the sluices, then x and end of each
 * channel. `a`: radius and height of the pipe round the hall; it may be absent.
 */
export function leerPlanta(opts: Opciones): Planta {
  const [desde, ...canales] = numeros(opts, 'c')
  const [radio, alto] = numeros(opts, 'a')
  const planta = {
    anillo: radio > 0 ? { radio, alto: alto ?? 0 } : null,
    ruedas: lugares(numeros(opts, 'v')),
    rejas: lugares(numeros(opts, 'r')),
    camino: lugares(numeros(opts, 'b')),
    canales: lugares(canales).map(({ x, z }) => ({ x, hasta: z })),
    desde,
  }
  const { ruedas, rejas, camino } = planta
  if (!ruedas.length || rejas.length < ruedas.length || !planta.canales.length || !camino.length)
    throw new Error('the stage gives him no plant to fight with')
  return planta
}

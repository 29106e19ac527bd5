// The stage's own camera for the view from above: how it looks at each place, and where it gives way to the
// next. The camera always looks north or nearly so, and "up" on the stick always leads north.
//
// Faces are seen from their front alone. So a camera may stand inside a wall or a building and look out of
// it, but never through the front of the next one.
import { strcode } from '../../visor/comun/hash'
import { PALABRA } from '../../visor/comun/palabras'
import type { Caja } from '../../visor/comun/tipos_nivel'
import { type Bloque, cajaMm, mm, type Tramo } from './bloques'

export interface Vista {
  /** How steeply it looks down, and where to; 4096ths of a turn. */
  inclinacion: number
  rumbo?: number
  /** Metres. */
  distancia: number
  /** Where the camera may be, and the point that it looks at. Sides left out are free. */
  ojo?: Encierro
  mira?: Encierro
  /** How it comes and goes; a cut where a wall lies in between. */
  cambio?: keyof typeof CAMBIO
}

export interface Encierro {
  x?: Tramo
  y?: Tramo
  z?: Tramo
}

/** A view for whoever is in one of the boxes; the first one of a stage, without boxes, is for everywhere. */
export interface VistaDe {
  v: Vista
  nombre: string
  cajas: readonly Bloque[]
}

/** Transitions of the engine: cut, 10, 20 and 30 ticks. */
const CAMBIO = { corte: 0, rapido: 5, suave: 4, lento: 3 } as const

/**
 * A view ends a little further out than it begins, so that it doesn't flicker on the border. Not where it
 * borders on another one: those two change hands at once. Metres.
 */
const HOLGURA = [0.5, 0.3, 0.5] as const

const NORTE = 2048
/** Metres from a camera at its limit to the nearest target. */
const DELANTE = 0.5
const LIBRE: Tramo = [-32.767, 32.767]
/** Slot 3 belongs to the view along walls. */
const RANURAS = [0, 1, 2, 4, 5, 6, 7]

const limites = ({ x = LIBRE, y = LIBRE, z = LIBRE }: Encierro = {}): number[] => [
  mm(x[0]),
  mm(y[0]),
  mm(z[0]),
  mm(x[1]),
  mm(y[1]),
  mm(z[1]),
]

/**
 * The target trails behind the player. It must stay north of a camera that can't go further south, or the
 * picture would turn upside down.
 */
const mira = ({ ojo = {}, mira }: Vista): Encierro => ({
  x: ojo.x,
  z: ojo.z && [ojo.z[0], ojo.z[1] - DELANTE],
  ...mira,
})

/** Where x, y and z begin in a box. */
const EJES = [0, 2, 4] as const

const separadas = (a: Bloque, b: Bloque) => EJES.some(i => a[i + 1]! <= b[i] || a[i] >= b[i + 1]!)

function crecer(b: Bloque, otras: readonly Bloque[]): Bloque {
  const [hx, hy, hz] = HOLGURA
  const grande: Bloque = [b[0] - hx, b[1] + hx, b[2] - hy, b[3] + hy, b[4] - hz, b[5] + hz]
  return otras.every(o => separadas(grande, o)) ? grande : b
}

/** What is left of a box without another one. */
function restar(a: Bloque, b: Bloque): Bloque[] {
  if (separadas(a, b)) return [a]
  const trozos: Bloque[] = []
  let queda = a
  for (const i of EJES) {
    const [desde, hasta, b0, b1] = [queda[i], queda[i + 1]!, b[i], b[i + 1]!]
    const [x0, x1, y0, y1, z0, z1] = queda
    const con = (t0: number, t1: number): Bloque =>
      i === 0 ? [t0, t1, y0, y1, z0, z1] : i === 2 ? [x0, x1, t0, t1, z0, z1] : [x0, x1, y0, y1, t0, t1]
    if (desde < b0) trozos.push(con(desde, b0))
    if (hasta > b1) trozos.push(con(b1, hasta))
    queda = con(Math.max(desde, b0), Math.min(hasta, b1))
  }
  return trozos
}

/** The camera file of a stage. Later views win over earlier ones. */
export function camaras(id: string, vistas: readonly VistaDe[], ductos: readonly Caja[]): object {
  const inicial: object[] = []
  const trampas: object[] = []
  const propias = vistas.filter(v => v.cajas.length)
  if (propias.length > RANURAS.length) throw new Error(`${id}: too many views`)
  for (const { v, cajas } of vistas)
    if (!cajas.length)
      inicial.push({
        camera: {
          r: [v.inclinacion, v.rumbo ?? NORTE, 0],
          t: mm(v.distancia),
          b: limites(v.ojo),
          l: limites(mira(v)),
        },
      })
  propias.forEach(({ v, nombre, cajas }, i) => {
    const cam = RANURAS[i]!
    const trg = [v.inclinacion, v.rumbo ?? NORTE, mm(v.distancia)]
    const interp = CAMBIO[v.cambio ?? 'suave']
    inicial.push({
      camera: { s: { id: cam, p1: 0, interp, tipo: 0, pos: [0, 0, 0], trg, mask: 0 } },
    })
    // All these views share one set of limits: whoever comes on sets it. So a view begins only where none
    // above it does.
    const encima = propias.slice(i + 1).flatMap(o => o.cajas)
    const entrada = encima.reduce<Bloque[]>((b, o) => b.flatMap(x => restar(x, o)), [...cajas])
    const otras = propias.flatMap(o => (o.nombre === nombre ? [] : o.cajas))
    trampas.push(
      {
        zona: strcode(`${nombre}>`),
        nombre,
        cajas: entrada.map(cajaMm),
        cmd: 'trap',
        cond: PALABRA.ENTRAR,
        // An event counts a tick later; its limits wait for it.
        entra: [
          { t: 1, camera: { e: 1, b: limites(v.ojo), l: limites(mira(v)) } },
          { evento: { cam, ev: 'entra' } },
        ],
      },
      {
        zona: strcode(`${nombre}<`),
        nombre: `${nombre} (out)`,
        cajas: cajas.map(b => cajaMm(crecer(b, otras))),
        cmd: 'trap',
        cond: PALABRA.SALIR,
        sale: [{ evento: { cam, ev: 'sale' } }],
      },
    )
  })
  return { inicial, trampas, detras: [], ductos }
}

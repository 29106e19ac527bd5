// Things in a stage that answer: panes and screens that break, papers that fly, chairs that topple, drums that
// blow up, lamps that blink. What they set off, the stage's story tells with `l.alRomper`.
import { PALABRA } from '../../visor/comun/palabras'
import { type Actor, type Opciones, PARED, type Punto3 } from '../../visor/comun/tipos_nivel'
import { type Libreto, procDe } from '../guion/libreto'
import { PASOS_SUELO } from '../sonido/nombres'
import { idLampara, type NombreLampara } from '../vivos/lamparas'
import { mm } from './bloques'
import { type Escenario, type Lado, RUMBO } from './escenario'
import type { V3 } from './horno'
import { obstaculo } from './utileria'

/** The procedure that the story may give to a thing. */
const alRomper = (nombre: string): Opciones => ({ e: [{ proc: procDe(nombre) }] })

/**
 * A pane that one can shoot out; `a` to `b` is its foot, along x or z. As high as a door it is a way once it is
 * broken. Guards see through it and never walk there.
 */
export function vidrio(e: Escenario, nombre: string, a: V3, b: V3, alto: number): Actor {
  const [dx, dz] = [b[0] - a[0], b[2] - a[2]]
  const ancho = Math.hypot(dx, dz)
  const p: V3 = [a[0] + dx / 2, a[1] + alto / 2, a[2] + dz / 2]
  const g = 0.035
  // Its frame stays.
  const barra = (q: V3, r: V3) => e.malla.tubo('acero_crema', q, r, g, { lados: 4 })
  const sube = (q: V3): V3 => [q[0], q[1] + alto, q[2]]
  barra(a, sube(a))
  barra(b, sube(b))
  barra(sube(a), sube(b))
  e.pared(a, b, alto, PASA_ORVEK)
  return e.actor('GLASS', nombre, p, {
    d: [0, Math.abs(dx) > Math.abs(dz) ? 0 : 1024, 0],
    opts: { s: [mm(ancho / 2), mm(alto / 2), 30], f: [mm(alto / 2)], w: [40], ...alRomper(nombre) },
  })
}
/** A wall for guards alone, which isn't on the radar. */
const PASA_ORVEK = PARED.jugador | PARED.vista | PARED.sinRadar

export function silla(e: Escenario, nombre: string, p: V3, rumbo: number): Actor {
  obstaculo(e, p, 0.2, 0.9, PARED.vista | PARED.sinRadar)
  return e.actor('CHAIR', nombre, p, { d: [0, rumbo, 0], opts: alRomper(nombre) })
}

/** A screen on a desk; `p` is the middle of its foot. */
export const monitor = (e: Escenario, nombre: string, p: V3, hacia: Lado): Actor =>
  e.actor('MONITOR1', nombre, p, { d: [0, RUMBO[hacia], 0], opts: alRomper(nombre) })

/** A pile of papers on a desk. */
export function papeles(e: Escenario, nombre: string, p: V3): Actor {
  const [w, h] = [0.11, 0.15]
  for (const [i, giro] of [0.1, -0.25, 0.4].entries()) {
    const [c, s] = [Math.cos(giro), Math.sin(giro)]
    const en = (x: number, z: number): V3 => [
      p[0] + x * c - z * s + i * 0.06,
      p[1] + 0.006 + i * 0.004,
      p[2] + x * s + z * c,
    ]
    e.malla.poligono('hoja', [en(-w, h), en(w, h), en(w, -h), en(-w, -h)])
  }
  return e.actor('PAPER', nombre, p)
}

/** A drum that blows up; `vuela`: where it is thrown, m/s. It has walls of its own for the player, not for guards. */
export function tambor(e: Escenario, nombre: string, p: V3, vuela?: V3): Actor {
  obstaculo(e, p, 0.45, 1.2, PASA_ORVEK)
  return e.actor('DRUMCAN', nombre, p, {
    opts: { ...(vuela ? { f: vuela.map(v => Math.round((v * 1000) / 30)) } : {}), ...alRomper(nombre) },
  })
}

/** A picture and how long it shows, in ticks. */
type Paso = readonly [foto: NombreLampara | null, ticks: number]

export interface OpcionesLampara {
  ancho?: number
  alto?: number
  /** At the start; dark without one. */
  foto?: NombreLampara
  /** Light of 1 is 128. */
  color?: Punto3
  /** Programs that messages start, by their letter; each goes round for ever. */
  programas?: Record<string, readonly Paso[]>
}

/** A picture on a wall that lights up, changes or blinks. `p` is its middle, a little before the wall. */
export const lampara = (e: Escenario, nombre: string, p: V3, hacia: Lado, op: OpcionesLampara): Actor =>
  ponerLampara(e, nombre, p, [0, RUMBO[hacia], 0], op)

/** The same on the floor; its top points to `a`. */
export function lamparaDePiso(e: Escenario, nombre: string, p: V3, a: V3, op: OpcionesLampara): Actor {
  const rumbo = Math.round((Math.atan2(p[0] - a[0], p[2] - a[2]) / (2 * Math.PI)) * 4096)
  return ponerLampara(e, nombre, [p[0], p[1] + 0.02, p[2]], [-1024, rumbo, 0], op)
}

function ponerLampara(e: Escenario, nombre: string, p: V3, giro: V3, op: OpcionesLampara): Actor {
  const { ancho = 0.4, alto = ancho, foto, color = [128, 128, 128], programas = {} } = op
  const programa = (pasos: readonly Paso[]) => [
    ...pasos.flatMap(([f, t]) => [PALABRA.TEX, f ? idLampara(f) : 0, t]),
    PALABRA.LOOP,
  ]
  return e.actor('TEXTURE', nombre, p, {
    valores: [...p.map(v => mm(v)), ...giro, mm(ancho), mm(alto), 0],
    opts: {
      I: [foto ? idLampara(foto) : 0],
      R: [color[0] | (color[1] << 8) | (color[2] << 16)],
      S: [1],
      ...Object.fromEntries(Object.entries(programas).map(([letra, pasos]) => [letra, programa(pasos)])),
    },
  })
}

/** Starts one of a lamp's programs, or shows a picture for good. */
export function encender(
  l: Libreto,
  nombre: string,
  que: { programa: string } | { foto: NombreLampara },
): void {
  if ('foto' in que) l.mensaje(nombre, 'FOTO', idLampara(que.foto))
  else l.mensaje(nombre, 'PROGRAMA', que.programa.charCodeAt(0))
}

/** Haze round lamps, up to eight; a little before them, where the eye sees it. */
export const brillos = (e: Escenario, nombre: string, ...lamparas: V3[]): Actor =>
  e.actor('EMITTER', nombre, lamparas[0]!, { opts: { p: lamparas.flat().map(v => mm(v)) } })

/** An effect that the place makes again and again, heard so far away (m). `cada`: ticks. */
export const rumor = (
  e: Escenario,
  nombre: string,
  p: V3,
  efecto: number,
  cada: number,
  lejos: number,
): Actor => e.actor('ENV_SOUND', nombre, p, { opts: { n: [efecto], i: [cada], r: [mm(lejos)], s: [1] } })

/** By floor attribute, in the order of `PISO`. */
const SUELOS = [PASOS_SUELO.hormigon, PASOS_SUELO.metal, PASOS_SUELO.sal, PASOS_SUELO.agua] as const

/** What the player hears under his own boots. */
export const pasos = (e: Escenario, nombre: string, opts: Opciones = {}): Actor =>
  e.actor('ASIOTOKUN', nombre, [0, 0, 0], {
    opts: { f: SUELOS.flatMap(([izquierdo, derecho]) => [derecho, izquierdo]), ...opts },
  })

/** Half its side in m, and what it takes away of what lies under it, 0..255. */
type Mancha = readonly [p: V3, lado: number]

/** Pools on the ground, up to sixteen. Oil takes all light, brine little. */
export const manchas = (e: Escenario, nombre: string, color: Punto3, ...todas: Mancha[]): Actor =>
  e.actor('BLOOD_POOL', nombre, todas[0]![0], {
    opts: {
      p: todas.flatMap(([p]) => p.map(v => mm(v))),
      s: todas.map(([, lado]) => mm(lado)),
      c: color,
      u: [2],
    },
  })

/** Bubbles that rise in a box of water; with `ondas` they leave rings on it. */
export const burbujas = (e: Escenario, nombre: string, bajo: V3, alto: V3, ondas = false): Actor =>
  e.actor('BUBBLE', nombre, bajo, { opts: { b: [...bajo, ...alto].map(v => mm(v)), r: [ondas ? 1 : 0] } })

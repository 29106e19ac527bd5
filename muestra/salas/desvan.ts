// What the loft's rooms are built of: boards, crates, salt, chalk lines and borrowed lamps. Metres; x grows to the east,
// z to the south, the floor is at height 0. One comes in from the south, and the goal lies in the north.
import { strcode } from '../../visor/comun/hash'
import { type Bloque, mm, type Tramo } from '../mundo/bloques'
import type { Escenario } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { colgante, SODIO } from '../mundo/utileria'
import { pasos } from '../mundo/vivos'
import { PASOS_SUELO } from '../sonido/nombres'

export const PARED = 2.4
/** Higher than anybody's eyes, and low enough to look over from above. */
const TAPA = 1.5
const VIGA = { ancho: 0.22, cada: 2.4 } as const
const SAL = 'sal_cruje'
const RAYA = { alto: 0.012, ancho: 0.09 } as const

/** The room between these sides. */
export function desvan(e: Escenario, x: Tramo, z: Tramo): void {
  e.solido(x[0] - 0.3, x[1] + 0.3, -0.6, PARED, z[0] - 0.3, z[1] + 0.3, 'desvan')
  e.hueco(...x, 0, PARED, ...z, 'desvan')
  // Rafters have only an underside: from above one looks between them.
  for (let v = z[0] + VIGA.cada / 2; v < z[1]; v += VIGA.cada)
    e.malla.caja('tablones', ...x, PARED - 0.02, PARED + 0.1, v - VIGA.ancho / 2, v + VIGA.ancho / 2, {
      caras: 'y',
    })
  const { madera, sal, agua } = PASOS_SUELO
  pasos(e, `${e.id}_PASOS`, {
    f: [madera, madera, sal, agua].flatMap(([izquierdo, derecho]) => [derecho, izquierdo]),
    t: [strcode(SAL)],
    s: [sal[1], sal[0]],
    n: [1],
  })
}

/** Crates as high as a man's chin: nobody sees over them. */
export function cajones(e: Escenario, x0: number, x1: number, z0: number, z1: number, alto = TAPA): void {
  e.solido(x0, x1, 0, alto, z0, z1, 'cajon')
}

/** A wall of boards across the room, with its gaps. */
export function tabique(e: Escenario, x: Tramo, z: Tramo, ...huecos: Tramo[]): void {
  e.solido(...x, 0, TAPA + 0.3, ...z, 'desvan')
  for (const h of huecos) e.hueco(...h, 0, TAPA + 0.3, ...z)
}

/** Salt on the floor: each step on it is heard, creeping isn't. */
export function sal(e: Escenario, x0: number, x1: number, z0: number, z1: number): void {
  e.solido(x0, x1, -0.6, 0, z0, z1, 'sal')
  const oye: Bloque = [x0, x1, -0.2, 1, z0, z1]
  e.trampa(SAL, ...oye)
}

/** A chalk line on the floor through these places. */
export function raya(e: Escenario, ...p: (readonly [x: number, z: number])[]): void {
  for (let i = 1; i < p.length; i++) {
    const [[ax, az], [bx, bz]] = [p[i - 1] ?? [0, 0], p[i] ?? [0, 0]]
    const l = Math.hypot(bx - ax, bz - az)
    const [dx, dz] = [(bx - ax) / l, (bz - az) / l]
    const k = RAYA.ancho / 2
    e.malla.plano(
      'tiza_raya',
      [ax - dz * k, RAYA.alto, az + dx * k],
      [bx - ax, 0, bz - az],
      [dz * RAYA.ancho, 0, -dx * RAYA.ancho],
    )
  }
}

/** An arc of chalk about a place, from one heading to another (4096ths of a turn). */
export function arco(
  e: Escenario,
  [x, z]: readonly [number, number],
  r: number,
  de: number,
  a: number,
): void {
  const n = Math.max(3, Math.round((Math.abs(a - de) / 4096) * r * 8))
  const en = (i: number) => {
    const g = ((de + ((a - de) * i) / n) / 2048) * Math.PI
    return [x + r * Math.sin(g), z + r * Math.cos(g)] as const
  }
  raya(e, ...Array.from({ length: n + 1 }, (_, i) => en(i)))
}

/** An arrow of chalk that points north, or wherever. */
export function flecha(
  e: Escenario,
  [x, z]: readonly [number, number],
  [dx, dz]: readonly [number, number] = [0, -1],
): void {
  const en = (largo: number, lado: number) =>
    [x + dx * largo - dz * lado, z + dz * largo + dx * lado] as const
  raya(e, en(-0.45, 0), en(0.45, 0))
  raya(e, en(0.1, -0.32), en(0.45, 0), en(0.1, 0.32))
}

/** A lamp on its cable. The warm ones hang where one may be seen. */
export function lampara(
  e: Escenario,
  x: number,
  z: number,
  tono: 'sodio' | 'frio' | 'verde' = 'sodio',
): void {
  colgante(e, [x, PARED, z], 0.35, tono, { fuerza: tono === 'sodio' ? 3.4 : 2.2, alcance: 6.5 })
}

export interface Foco {
  /** How far to each side it turns (4096ths of a turn), and how much of it in a tick; below 0 it begins westwards. */
  barrido: number
  vel: number
  /** From under the lamp to the middle of its spot, m. */
  lejos: number
  /** Width of the spot, m. */
  ancho: number
}

/** So steep that its spot is round. */
const ALTO_FOCO = 5

/** A borrowed searchlight over the room that looks south. Its spot runs to and fro on a chalked arc. */
export function foco(e: Escenario, nombre: string, [x, z]: readonly [number, number], f: Foco): void {
  const p: V3 = [x, ALTO_FOCO, z]
  const baja = Math.round((Math.atan2(ALTO_FOCO, f.lejos) / Math.PI) * 2048)
  const rayo = Math.hypot(ALTO_FOCO, f.lejos)
  const abre = Math.round((Math.atan2(f.ancho / 2, rayo) / Math.PI) * 4096)
  e.actor('SEARCHLIGHT', nombre, p, {
    d: [baja, 0, 0],
    opts: { h: [0], a: [abre], t: [baja - 40, baja + 40, f.barrido, f.vel] },
  })
  e.malla.tubo('acero_verde', [x, ALTO_FOCO + 0.05, z], [x, ALTO_FOCO + 0.3, z], 0.2, {
    lados: 8,
    tapas: 'acero_verde',
  })
  e.malla.tubo('oxido', [x, ALTO_FOCO + 0.3, z], [x, ALTO_FOCO + 1, z], 0.03, { lados: 4 })
  arco(e, [x, z], f.lejos, -f.barrido, f.barrido)
  e.lampara({ p: [x, ALTO_FOCO - 0.4, z], color: SODIO, fuerza: 1.1, alcance: 6 })
}

export interface Camara {
  /** How far to each side it turns, in 4096ths, and how far it sees, m. */
  barrido: number
  alcance: number
}
/** Its height, and from the wall to the joint on which it turns; m. */
const SITIO = { alto: 2.1, brazo: 0.4 } as const
/** How far down it looks, and half of what it sees to each side and upwards; 4096ths. */
const OJO = { baja: 260, angulo: 300 } as const
/** Whoever is nearer to the wall is below what it sees, m. */
const CIEGO = 1.3

/** A camera on a wall in the north. Chalk shows its reach, and the place at its feet where it can't look. */
export function vigia(e: Escenario, nombre: string, [x, z]: readonly [number, number], c: Camara): void {
  const p: V3 = [x, SITIO.alto, z + SITIO.brazo]
  e.actor('CAMERA', nombre, p, {
    d: [OJO.baja, 0, 0],
    opts: { l: [mm(c.alcance)], w: [OJO.angulo], x: [c.barrido], h: [1] },
    modelo: 'actores/camara_cuerpo.glb',
  })
  e.malla.tubo('oxido', [x, SITIO.alto - 0.03, z], p, 0.03, { lados: 5 })
  arco(e, [x, z], CIEGO, -1024, 1024)
}

// Things in a stage that move: doors and lifts. Each is a model of its own and an actor record.

import { strcode } from '../../visor/comun/hash'
import type { Actor, Opciones } from '../../visor/comun/tipos_nivel'
import { SONIDO } from '../sonido/nombres'
import type { NombreTextura } from '../texturas'
import { type Bloque, cajaMm, mm } from './bloques'
import type { Escenario } from './escenario'
import type { V3 } from './horno'
import { foco, type Tono } from './utileria'

export interface OpcionesPuerta {
  /** The wall runs along this axis, and so does the leaf when it slides. */
  eje: 'x' | 'z'
  ancho?: number
  alto?: number
  /**
   * Where the leaf goes: along the axis, or up like a shutter. Along z it goes north unless told otherwise: from above
   * one looks from the south, and it would stand before whoever is in the doorway.
   */
  hacia?: 1 | -1 | 'arriba'
  /** 0 opens for everybody, 1 and more need that card; null opens only by the script. */
  nivel?: number | null
  soloOrvek?: boolean
  textura?: NombreTextura
  tipo?: 'DOOR' | 'SHUTTER'
  /** Ticks of 1/30 s that it takes. */
  ticks?: number
  /** A lamp above it on both sides, and how thick the wall is. */
  luz?: Tono
  muro?: number
  /** Its lamps lie flat: see `foco`. */
  ras?: boolean
  opts?: Opciones
}

/** A door of 2.1 m in a gap that the walls leave; `p` is the middle of its threshold. */
export function puerta(e: Escenario, nombre: string, p: V3, op: OpcionesPuerta): Actor {
  const { eje, ancho = 1.2, alto = 2.1, hacia = eje === 'x' ? 1 : -1, nivel = 0 } = op
  const caja = (largo: number, grueso: number, y0: number, y1: number): Bloque => {
    const [dx, dz] = eje === 'x' ? [largo / 2, grueso / 2] : [grueso / 2, largo / 2]
    return [p[0] - dx, p[0] + dx, p[1] + y0, p[1] + y1, p[2] - dz, p[2] + dz]
  }
  const frentes = eje === 'x' ? 'zZ' : 'xX'
  const modelo = e.movil(nombre, p, m => {
    const hoja = caja(ancho, 0.08, 0, alto)
    m.caja(op.textura ?? 'puerta', ...hoja, { caras: frentes, entera: true })
    // Its upper edge would hang over the floor as a dark bar, in the view from above, whenever it stands open.
    m.caja('chapa', ...hoja, { caras: eje === 'x' ? 'xXy' : 'zZyY' })
  })
  if (op.luz)
    for (const lado of eje === 'x' ? (['norte', 'sur'] as const) : (['oeste', 'este'] as const)) {
      const k = ((op.muro ?? 0.4) / 2) * (lado === 'norte' || lado === 'oeste' ? -1 : 1)
      const q: V3 = [p[0] + (eje === 'x' ? 0 : k), p[1] + alto + 0.28, p[2] + (eje === 'x' ? k : 0)]
      foco(e, q, lado, op.luz, { fuerza: 1.3, alcance: 5, tam: 0.2, ras: op.ras })
    }
  if (eje === 'z' && hacia !== 'arriba')
    for (const lado of [-1, 1] as const)
      marcarPaso(e, [p[0] + (lado * (op.muro ?? 0.4)) / 2, p[1], p[2]], lado, ancho)
  const viaje = ancho - 0.06
  const m =
    hacia === 'arriba'
      ? [0, mm(alto - 0.1), 0]
      : eje === 'x'
        ? [mm(viaje) * hacia, 0, 0]
        : [0, 0, mm(viaje) * hacia]
  const [min, max] = cajaMm(caja(ancho, 2.6, 0, alto))
  e.puertas.push({ nombre: strcode(nombre), nivel, ...(op.soloOrvek ? { solo_orvek: true } : {}) })
  if (nivel === null) {
    const [x0, x1, , , z0, z1] = caja(ancho, 0, 0, alto)
    e.barrera([x0, p[1], z0], [x1, p[1], z1])
  }
  return e.actor(op.tipo ?? 'DOOR', nombre, p, {
    modelo,
    opts: { m, t: [op.ticks ?? 20], b: [...min, ...max], ...op.opts },
  })
}

/**
 * In a wall that runs north the view from above sees no door and no grate: the floor before it says where it is. `p`:
 * middle of its foot, on the wall; the floor lies to the west (−1) or east of that.
 */
export function marcarPaso(e: Escenario, [x, y, z]: V3, lado: 1 | -1, ancho: number): void {
  const hondo = 0.36
  const x0 = lado < 0 ? x - hondo : x
  e.malla.plano('franja', [x0, y + 0.008, z + ancho / 2], [hondo, 0, 0], [0, 0, -ancho])
}

/** A platform that travels between two heights; `p` is the middle of its floor at the lower stop. */
export function ascensor(
  e: Escenario,
  nombre: string,
  p: V3,
  op: {
    ancho: number
    fondo: number
    sube: number
    segundos?: number
    /** It waits at the upper stop. */
    arriba?: boolean
    /** A post with buttons on the platform: whoever rides chooses the floor. */
    botones?: boolean
    opts?: Opciones
  },
): Actor {
  const { ancho, fondo, sube, segundos = sube * 1.4 } = op
  const x = [p[0] - ancho / 2, p[0] + ancho / 2] as const
  const z = [p[2] - fondo / 2, p[2] + fondo / 2] as const
  const modelo = e.movil(nombre, p, m => {
    m.caja('chapa', ...x, p[1] - 0.12, p[1], ...z)
    if (!op.botones) return
    const [px, pz] = [x[1] - 0.14, z[0] + 0.14]
    m.caja('franja', px - 0.06, px + 0.06, p[1], p[1] + 1.2, pz - 0.06, pz + 0.06)
    m.caja('tablero', px - 0.14, px + 0.14, p[1] + 1.2, p[1] + 1.5, pz - 0.06, pz + 0.06, {
      caras: 'zZ',
      entera: true,
    })
  })
  if (op.botones)
    e.actor('ELEVPANEL', `${nombre}_B`, p, { opts: { n: [2], l: [{ id: strcode(nombre), n: null }] } })
  const s: [number, number, number] = [mm(p[0]), mm(p[1]), mm(p[2])]
  const fin: [number, number, number] = [s[0], mm(p[1] + sube), s[2]]
  const c = Math.round(segundos * 30)
  const i = op.arriba ? c : 0
  return e.actor('ELEVATOR', nombre, p, {
    modelo,
    elevador: {
      s,
      e: fin,
      c,
      i,
      x: 0,
      snd: [SONIDO.ascensorArranca, SONIDO.ascensorMarcha, SONIDO.ascensorPara],
      per: 8,
    },
    opts: { s, e: fin, c: [c], i: [i], ...op.opts },
  })
}

/** Something loose: it stands where it is put, and rides along on what carries it. `p` is the middle of its foot. */
export function bulto(e: Escenario, nombre: string, p: V3, lado: number, tex: NombreTextura): Actor {
  const m = lado / 2
  const modelo = e.movil(nombre, p, malla =>
    malla.caja(tex, p[0] - m, p[0] + m, p[1], p[1] + lado, p[2] - m, p[2] + m, { entera: true }),
  )
  return e.actor('PUT_OBJECT', nombre, p, { modelo })
}

// Who watches: guards and devices are looked at as a player would, until their rounds are known.
import { PARED } from '../../../visor/comun/tipos_nivel'
import { ANG } from '../../../visor/comun/unidades'
import type { Guardia } from '../../../visor/juego'
import type { Sensores } from '../../../visor/sensores'
import { donde, Q, trasCuadro } from './reloj'

type Aparato = Sensores['lista'][number]

/** So many frames lie between two looks at the guards. */
export const CADA = 5

export interface Visto {
  x: number
  y: number
  z: number
  /** Where he looks: heading, and how far down; 4096ths. */
  rumbo: number
  baja: number
  /** How far, m. Who yawns or talks on the radio sees nothing. */
  lejos: number
}

/** Somebody or something that sees. */
export interface Ojo {
  ahora: () => Visto
  /** From there and then he would see a body at that place. */
  ve: (s: Visto, x: number, y: number, z: number) => boolean
  /** Two looks this alike count as the same; m and 4096ths. */
  tolera: { lejos: number; giro: number }
  l: Visto[]
  /** One whole round, as far as he is known, and where in it he is now. */
  ronda?: Visto[]
  fase: number
  /** Who stands still may do so for a while, or have done: so many looks he may be further on, or behind. */
  dudas: number[]
}

const MARGEN = { lejos: 0.5, angulo: 90, pegado: 1 }
export const MEDIA_VUELTA = 1500
export const difRumbo = (a: number, b: number) => Math.abs(((((a - b) % 4096) + 6144) % 4096) - 2048)

let juego: unknown = null
export let ojos = new Map<object, Ojo>()
export let miradas = 0
let cuadrosJuego = -1
export let denuncia = ''

function libre(s: Visto, alto: number, x: number, y: number, z: number, d: number): boolean {
  const muros = Q().juego?.muros
  const [dx, dy, dz] = [x - s.x, y - s.y - alto, z - s.z]
  return muros?.rayo(s.x, s.y + alto, s.z, dx / d, dy / d, dz / d, d, PARED.vista) === Infinity
}

const deGuardia = (g: Guardia): Ojo => ({
  l: [],
  fase: 0,
  dudas: [],
  tolera: { lejos: 0.35, giro: 400 },
  ahora: () => {
    const { x, y, z } = g.o.position
    return { x, y, z, rumbo: g.facedir, baja: 0, lejos: g.vision.len / 1000 }
  },
  ve: (s, x, y, z) => {
    const [dx, dy, dz] = [x - s.x, y - s.y - 1, z - s.z]
    const d = Math.hypot(dx, dy, dz)
    if (d < MARGEN.pegado) return Math.abs(dy) < 2.1
    if (!s.lejos || d > s.lejos + MARGEN.lejos || Math.abs(dy) > 2.1) return false
    if (difRumbo(Math.atan2(dx, dz) / ANG, s.rumbo) > g.vision.angle + MARGEN.angulo) return false
    return libre(s, 1, x, y, z, d)
  },
})

/** Cameras see what their cone meets, searchlights who stands in the light on the ground. */
function deAparato(a: Aparato): Ojo | null {
  const { mov, rot, tipo } = a
  if (!mov || !rot || !/^(CAMERA|SEARCHLIGHT)/.test(tipo)) return null
  const numero = (k: string) => {
    const v: unknown = Reflect.get(a, k)
    return typeof v === 'number' ? v : 0
  }
  const [lejos, ancho] = [numero('l') / 1000 + MARGEN.lejos, numero('w') + MARGEN.angulo]
  const luz = (numero('angulo') / 2 + 40) * ANG
  return {
    l: [],
    fase: 0,
    dudas: [],
    tolera: { lejos: 0.1, giro: 30 },
    ahora: () => ({ x: mov.x / 1000, y: mov.y / 1000, z: mov.z / 1000, rumbo: rot.y, baja: rot.x, lejos }),
    ve: (s, x, y, z) => {
      if (!a.activo || a.muerta) return false
      const [dx, dz] = [x - s.x, z - s.z]
      if (tipo === 'SEARCHLIGHT') {
        const dy = numero('altura') / 1000 - s.y
        const [h, c] = [s.rumbo * ANG, s.baja * ANG]
        const medio = dx * Math.sin(h) * Math.cos(c) - dy * Math.sin(c) + dz * Math.cos(h) * Math.cos(c)
        return Math.acos(Math.min(1, medio / Math.hypot(dx, dy, dz))) < luz
      }
      const dy = y - s.y
      const d = Math.hypot(dx, dy, dz)
      if (d > lejos || difRumbo(Math.atan2(dx, dz) / ANG, s.rumbo) > ancho) return false
      if (difRumbo(Math.atan2(-dy, Math.hypot(dx, dz)) / ANG, s.baja) > ancho) return false
      return libre(s, 0, x, y, z, d)
    },
  }
}

function observar(): void {
  const j = Q()?.juego
  if (!j) return
  if (j !== juego) {
    juego = j
    ojos = new Map()
    miradas = 0
    cuadrosJuego = -1
    denuncia = ''
  }
  if (j.com.modo > 0 && !denuncia) {
    const quienes = j.ctx.guardias.filter(g => g.alertLevel > 0)
    const desde = (g: Guardia) => {
      const { x, z } = g.o.position
      return `${g.nombre} at ${x.toFixed(1)}, ${z.toFixed(1)}, looking ${Math.round(g.facedir * ANG * 57.3)}°`
    }
    denuncia = `seen at ${donde()}: ${quienes.map(desde).join(', ') || 'by a device'}`
  }
  if (j.frame === cuadrosJuego || j.frame % CADA) return
  cuadrosJuego = j.frame
  miradas++
  for (const g of j.ctx.guardias) {
    if (g.inactivo || g.faseout || g.accion === 'muerto') ojos.delete(g)
    else if (!ojos.has(g)) ojos.set(g, deGuardia(g))
  }
  for (const a of Q().sensores?.lista ?? []) {
    const ojo = ojos.has(a) ? null : deAparato(a)
    if (ojo) ojos.set(a, ojo)
  }
  for (const o of ojos.values()) o.l.push(o.ahora())
}

export const igual = ({ lejos, giro }: Ojo['tolera'], a: Visto, b: Visto) =>
  Math.abs(a.x - b.x) < lejos && Math.abs(a.z - b.z) < lejos && difRumbo(a.rumbo, b.rumbo) < giro

/** The lag beside `k` at which both rounds differ least: a look earlier or later is a step of his. */
function afinar(l: readonly Visto[], k: number): number {
  let mejor = k
  let menos = Infinity
  for (let q = k; q < k + 8 && q < l.length - 30; q++) {
    let suma = 0
    const n = Math.min(l.length - q, q)
    for (let i = l.length - n; i < l.length; i++) {
      const [a, b] = [l[i]!, l[i - q]!]
      suma += Math.abs(a.x - b.x) + Math.abs(a.z - b.z) + difRumbo(a.rumbo, b.rumbo) / 4096
    }
    if (suma / n < menos) {
      menos = suma / n
      mejor = q
    }
  }
  return mejor
}

/** Whoever hasn't stirred for so many looks stands there for good. */
const QUIETO = 240

/** After how many looks his round repeats; null when too little of it has been seen. */
function periodo({ l, tolera }: Ojo): number | null {
  const fin = l.length - 1
  const ultimo = l[fin]
  const MINIMO = 90
  if (!ultimo || fin < MINIMO) return null
  // He may have turned there at first.
  if (l.slice(-QUIETO).every(v => igual(tolera, v, ultimo))) return 1
  for (let k = 30; fin - k >= MINIMO; k++) {
    const hace = l[fin - k]
    if (!hace || !igual(tolera, ultimo, hace)) continue
    // What he has done since must be worth calling a round.
    let hizo = 0
    let i = fin
    for (; i - k >= 0; i--) {
      const [a, b, c] = [l[i], l[i - k], l[i - 1]]
      if (!a || !b || !igual(tolera, a, b)) break
      if (c)
        hizo +=
          Math.hypot(a.x - c.x, a.z - c.z) / (tolera.lejos * 9) +
          difRumbo(a.rumbo, c.rumbo) / (tolera.giro * 9)
    }
    const alLlegar = i - k < 40
    if (hizo > 1 && fin - i >= Math.max(MINIMO, alLlegar ? k / 2 : k)) return afinar(l, k)
  }
  return null
}

/** Finds out where in his round he is. Who was held up for a moment goes on with it later than expected. */
export function ubicar(ojo: Ojo): boolean {
  const k = periodo(ojo)
  const { l, tolera } = ojo
  ojo.dudas = []
  if (k !== null) {
    ojo.ronda = l.slice(-k)
    ojo.fase = k - 1
    return true
  }
  const { ronda } = ojo
  if (!ronda) return false
  const MEMORIA = 10
  let menos = Infinity
  const sumas = ronda.map((_, j) => {
    let suma = 0
    for (let i = 0; i < MEMORIA; i++) {
      const [a, b] = [l[l.length - 1 - i], ronda[(j - i + ronda.length * MEMORIA) % ronda.length]]
      if (a && b)
        suma += Math.hypot(a.x - b.x, a.z - b.z) / tolera.lejos + difRumbo(a.rumbo, b.rumbo) / tolera.giro
    }
    if (suma < menos) {
      menos = suma
      ojo.fase = j
    }
    return suma
  })
  const CERCA = 24
  for (let d = -CERCA; d <= CERCA; d += 4) {
    const suma = sumas[(ojo.fase + d + ronda.length * CERCA) % ronda.length] ?? Infinity
    if (d && suma < menos + 1) ojo.dudas.push(d)
  }
  return menos < MEMORIA * 1.5
}

trasCuadro.push(observar)

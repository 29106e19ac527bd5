// The hall in the bottom of the old tank: a ring of plates, a round hatch through which the moon falls, bells
// of old pumps to stand behind.
import type { Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import type { Poligono } from '../../mundo/malla'
import { puerta } from '../../mundo/mecanismos'
import { colgante, foco, haz, obstaculo } from '../../mundo/utileria'
import { pasos } from '../../mundo/vivos'
import type { NombreTextura } from '../../texturas'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { ANILLO, CIMA, LUGARES, RADIO } from './nombres'

const LADOS = 16
const ALTO = 7
const ESCOTILLA = 1.7
/** Half the door's width, and its height. */
const PUERTA = 0.7
const DINTEL = 2.1

export const sala: Aporte = {
  nombre: 'sala',
  mundo: e => {
    e.inicio(LLEGADAS.cima.p, LLEGADAS.cima.rumbo)
    const suelo: Tramo = [-13, 13]
    e.solido(...suelo, -1.2, 0, ...suelo, 'hormigon')
    pared(e)
    techo(e)
    entrada(e)
    for (const [x, z] of [
      [-2.5, 0.4],
      [2.5, 0.4],
      [-7.4, -5],
      [7.4, 4.6],
      [-7.4, 4.6],
    ] as const)
      campana(e, x, z)
    for (const [x, y, z] of LUGARES.lamparas)
      colgante(e, [x, ALTO, z], ALTO - y, 'sodio', { fuerza: 7, alcance: 11 })
    e.trampa(CIMA.zonas.arena, -RADIO, RADIO, -0.5, 2, -7, 7.6)
    pasos(e, CIMA.pasos)
  },
}

/** Corner `i` of the ring at height `y`; one side looks straight north from the south. */
const esquina = (i: number, y: number, k = 1): V3 => {
  const a = ((i - 0.5) / LADOS) * Math.PI * 2
  const r = (RADIO / Math.cos(Math.PI / LADOS)) * k
  return [Math.sin(a) * r, y, Math.cos(a) * r]
}

/** From where the view from above looks in, at most. */
const OJOS: readonly V3[] = [
  [-4, 12.2, 16.5],
  [4, 12.2, 16.5],
]

/** The face turns towards that point. */
const mira = ({ puntos: [p], normales: [n, m] }: Pick<Poligono, 'puntos' | 'normales'>, ojo: V3): boolean =>
  ojo.reduce((s, v, k) => s + (v - p![k]!) * (n![k]! + m![k]!), 0) > 0

function chapas(e: Escenario, a: V3, b: V3): void {
  const u: V3 = [a[0] - b[0], 0, a[2] - b[2]]
  e.malla.plano('vidriado', b, u, [0, 1.2, 0])
  e.malla.plano('acero_azul', [b[0], 1.2, b[2]], u, [0, ALTO - 1.2, 0])
}

function pared(e: Escenario): void {
  const k = ANILLO.radio / RADIO
  for (let i = 0; i < LADOS; i++) {
    const [a, b] = [esquina(i, 0), esquina(i + 1, 0)]
    // The southern side is open where the door is.
    const trozos =
      i === 0 ? [[a, [-PUERTA, 0, a[2]]] as const, [[PUERTA, 0, b[2]], b] as const] : [[a, b] as const]
    for (const [p, q] of trozos as [V3, V3][]) {
      chapas(e, p, q)
      e.pared(p, q, ALTO)
    }
    if (i === 0) {
      const ancho = 2 * PUERTA
      e.malla.plano('acero_azul', [PUERTA, DINTEL, a[2]], [-ancho, 0, 0], [0, ALTO - DINTEL, 0])
    }
    const desde = e.malla.poligonos.length
    e.malla.tubo('oxido', a, [a[0], ALTO, a[2]], 0.12, { lados: 6 })
    const aro = (y: number) => [esquina(i, y, k), esquina(i + 1, y, k)] as const
    e.malla.tubo('cano', ...aro(ANILLO.alto - 0.45), 0.16, { lados: 6 })
    e.malla.tubo('cano_verde', ...aro(ANILLO.alto), 0.1, { lados: 5 })
    // Only what the hall sees of them: the rest would hide whoever is below from the view from above. In the south, where
    // that looks in past the wall, they would hang in the air.
    const tubos = e.malla.poligonos.splice(desde)
    e.malla.poligonos.push(
      ...tubos.filter(t => {
        const [n, m] = [t.normales[0]!, t.normales[1]!]
        const adentro = -((n[0] + m[0]) * a[0] + (n[2] + m[2]) * a[2]) / (2 * RADIO)
        if (n[1] >= 0.5 || adentro <= 0.3) return false
        return a[2] < RADIO / 2 || !OJOS.some(ojo => mira(t, ojo))
      }),
    )
  }
  // What isn't made of boxes still has to keep the night out.
  const noche = (x0: number, x1: number, z0: number, z1: number) =>
    e.bloques.sombrear(x0, x1, 0, ALTO + 0.4, z0, z1)
  noche(-13.4, 13.4, -13.4, -11.2)
  noche(-13.4, 13.4, 11.2, 13.4)
  noche(-13.4, -11.2, -13.4, 13.4)
  noche(11.2, 13.4, -13.4, 13.4)
}

/** Seen from below alone. */
function techo(e: Escenario): void {
  const y = ALTO
  const k = (ESCOTILLA * 1.02) / RADIO
  const anillo = (tex: NombreTextura, a: number, b: number, bajo = 0) => {
    for (let i = 0; i < LADOS; i++)
      e.malla.poligono(tex, [
        esquina(i, y - bajo, b),
        esquina(i, y - bajo, a),
        esquina(i + 1, y - bajo, a),
        esquina(i + 1, y - bajo, b),
      ])
  }
  anillo('chapa_roja', k, 1)
  anillo('acero_azul', k, k * 1.14, 0.06)
  // Baked in so coarse a grid the moon would lie on the floor in squares: a lamp in the beam draws the round pool.
  e.bloques.sombrear(-13.4, 13.4, y + 0.1, y + 0.4, -13.4, 13.4)
  e.lampara({ p: [0, 3.4, 0], color: [0.5, 0.72, 1.2], fuerza: 3, alcance: 5.5 })
  haz(e, [0, y, 0], y - 0.2, ESCOTILLA * 0.8, ESCOTILLA * 1.25, 'haz_frio')
}

/** The door in the south falls shut behind whoever comes. */
function entrada(e: Escenario): void {
  const z = RADIO - 0.05
  const fin = z + 2
  e.solido(-1.1, 1.1, 0, 2.5, z - 0.35, fin + 0.3, 'acero')
  e.hueco(-PUERTA, PUERTA, 0, DINTEL, z - 0.35, fin)
  e.salida(CIMA.zonas.aLaTorre, -PUERTA, PUERTA, 0, DINTEL, z + 0.6, fin, 'torre', LLEGADAS.torreArriba)
  puerta(e, CIMA.puerta, [0, 0, z - 0.1], { eje: 'x', ancho: 1.4, nivel: null, textura: 'puerta_roja' })
  foco(e, [0, 2.75, z], 'norte', 'rojo', { fuerza: 1.4, alcance: 5.5, tam: 0.24 })
  e.trampa(CIMA.zonas.entrada, -1.6, 1.6, 0, 2, 7.6, z)
}

/** A pump's bell: high enough to stand behind, too low to hide anybody from the view from above. */
function campana(e: Escenario, x: number, z: number): void {
  const [r, alto] = [0.55, 1.7]
  e.malla.tubo('acero_verde', [x, 0, z], [x, alto, z], r, { lados: 12 })
  e.malla.tubo('franja', [x, 0, z], [x, 0.5, z], r + 0.03, { lados: 12 })
  e.malla.tubo('oxido', [x, alto, z], [x, alto + 0.25, z], r * 1.04, { rb: 0.12, lados: 12 })
  e.malla.tubo('cano', [x, alto + 0.2, z], [x, ALTO, z], 0.09, { lados: 6 })
  e.bloques.sombrear(x - 0.4, x + 0.4, 0, alto, z - 0.4, z + 0.4)
  obstaculo(e, [x, 0, z], r, alto + 0.2)
}

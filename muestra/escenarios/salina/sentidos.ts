// The first steps, for whoever looks with his own head: a wind pump so high that he has to look up, its pipe at the
// height of his brow on the way, and behind the first heap an iron locker to knock on: the lone guard comes to look.
import type { Escenario } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { cano, enPared, foco, obstaculo } from '../../mundo/utileria'
import { rumor } from '../../mundo/vivos'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'

export const sentidos: Aporte = {
  nombre: 'sentidos',
  mundo,
}

/** Foot of the mast, and the middle of its wheel: higher than the view from above ever gets. */
const MASTIL = { x: 1.9, z: 18.7, alto: 10.1 } as const
const ASPAS = { n: 14, desde: 0.5, radio: 1.9 } as const
/** The moon: a baked light would lose it against the sky. */
const LUNA: V3 = [0.62, 0.7, 0.86]
/** Where the pipe crosses the way: it lies on the parapet of the bank. */
const CRUCE = { x: -4.1, y: 1.89 } as const

function mundo(e: Escenario): void {
  bomba(e)
  cano(
    e,
    { r: 0.09, tex: 'cano_verde' },
    [MASTIL.x, 0.14, MASTIL.z + 0.4],
    [CRUCE.x, 0.14, MASTIL.z + 0.4],
    [CRUCE.x, CRUCE.y, MASTIL.z + 0.4],
    [CRUCE.x, CRUCE.y, 22.7],
  )
  // So that nobody runs into it.
  for (const z of [20.2, 21.2])
    e.malla.tubo('franja', [CRUCE.x, CRUCE.y, z], [CRUCE.x, CRUCE.y, z + 0.4], 0.1, { lados: 6 })
  // Behind the heap nobody sees him knock, and he can leave by the other side.
  enPared(e, 'armario', [-9.65, 0.3, 26.4], 'norte', 0.9, 1.6, { grueso: 0.14 })
  foco(e, [-9.65, 2.1, 26.4], 'norte', 'verde', { fuerza: 1.1, alcance: 5, tam: 0.18 })
}

/** Seen from both sides. */
function chapa(e: Escenario, tex: 'acero_crema' | 'chapa_roja', ...p: V3[]): void {
  for (const q of [p, p.toReversed()]) e.malla.poligono(tex, q, { luz: LUNA })
}

/** It stands still tonight, and creaks. */
function bomba(e: Escenario): void {
  const { x, z, alto } = MASTIL
  e.malla.tubo('hormigon', [x, -0.2, z], [x, 0.35, z], 0.24, { lados: 6, tapas: 'hormigon' })
  e.malla.tubo('oxido', [x, 0.35, z], [x, alto, z], 0.09, { lados: 6, rb: 0.05 })
  obstaculo(e, [x, 0, z], 0.22, 2)
  const eje: V3 = [x, alto, z]
  // Towards the bank, where he begins.
  const frente: V3 = [-0.55, 0, 0.835]
  const lado: V3 = [frente[2], 0, -frente[0]]
  const en = (a: number, arriba: number, delante: number): V3 => [
    eje[0] + lado[0] * a + frente[0] * delante,
    eje[1] + arriba,
    eje[2] + lado[2] * a + frente[2] * delante,
  ]
  e.malla.tubo('oxido', en(0, 0, -2), en(0, 0, 0.4), 0.05, { lados: 5 })
  const { n, desde, radio } = ASPAS
  for (let i = 0; i < n; i++) {
    const a = (i / n) * Math.PI * 2
    const [c, s] = [Math.cos(a), Math.sin(a)]
    // A blade, turned a little out of the wheel's plane.
    const punta = (r: number, w: number): V3 => en(c * r - s * w, s * r + c * w, 0.4 + w * 0.7)
    chapa(e, 'acero_crema', punta(desde, -0.08), punta(radio, -0.24), punta(radio, 0.24), punta(desde, 0.08))
  }
  chapa(e, 'chapa_roja', en(0, -0.5, -2.2), en(0, -0.15, -1), en(0, 0.15, -1), en(0, 0.5, -2.2))
  rumor(e, 'SALINA_MOLINO', [x, alto, z], SONIDO.valvula, 290, 14)
}

// The canal: deep enough to wade. A footbridge crosses it to the forgotten bank; at its end lies the old drain,
// and a ladder leads to the roof of that.
import { PARED } from '../../../visor/comun/tipos_nivel'
import type { Libreto } from '../../guion/libreto'
import type { Bloque, Tramo } from '../../mundo/bloques'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { MATERIALES } from '../../mundo/materiales'
import { barriles, cano, escaleraDeMano, foco } from '../../mundo/utileria'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'
import { LLEGADAS } from '../llegadas'
import { ESCALERA, SALINA } from './nombres'

export const canal: Aporte = {
  nombre: 'canal',
  mundo,
  guion,
}

function mundo(e: Escenario): void {
  cauce(e)
  puente(e)
  escondite(e)
  desague(e)
  postes(e)
}

/** The bed with its steps at both ends, and the low wall along it. */
function cauce(e: Escenario): void {
  const x: Tramo = [-28, -25]
  e.hueco(...x, -1.2, 0, -20, 21, 'salmuera')
  e.escalera(...x, -1.2, 0, 19.2, 21, 'sur', 'hormigon')
  e.escalera(...x, -1.2, 0, -20, -18.2, 'norte', 'hormigon')
  e.agua(SALINA.canal, ...x, -1.2, -0.07, -20, 21)
  // Over its steps, too: green is safe.
  foco(e, [-26.5, 2, 26.4], 'norte', 'verde', { fuerza: 1.6, alcance: 8, tam: 0.2 })
  // Towards the works the bank is a low wall: over it nobody sees who wades behind it.
  for (const [a, b, alto] of [
    [-28.25, -28, 0.12],
    [-25, -24.75, 0.5],
  ] as const)
    e.solido(a, b, -0.1, alto, -18, 19, 'hormigon')
  e.pared([-24.87, 0, -18], [-24.87, 0, 19], 0.5, PARED.jugador | PARED.guardias)
}

/** The bridge: three steps up, planks, three steps down. */
function puente(e: Escenario): void {
  e.escalera(-24.9, -24, 0, 0.6, 5, 6.6, 'oeste', 'madera')
  e.escalera(-29, -28.1, 0, 0.6, 5, 6.6, 'este', 'madera')
  e.solido(-28.1, -24.9, 0.45, 0.6, 5, 6.6, 'madera')
  for (const z of [5, 6.6]) e.reja('baranda', [-28.1, 0.6, z], [-24.9, 0.6, z], 1)
  e.trampa(SALINA.zonas.puente, -28, -25, -1.2, 0.4, 4, 7.6)
}

/** What somebody hid there. */
function escondite(e: Escenario): void {
  e.solido(-30.4, -29.4, 0, 1, 8, 9, 'cajon_verde')
  barriles(e, 0, [-29.6, 3.6], [-29.8, 4.4], [-29.1, 3.9])
  e.trampa(SALINA.zonas.secreto, -30.4, -28.3, 0, 2, 9, 12)
}

/** The old drain: low, dark, and with a green lamp, because it is safe. */
function desague(e: Escenario): void {
  e.solido(-30.4, -23, 0, 3.2, -26.4, -21.4, 'ladrillo')
  subida(e)
  const boca: Bloque = [-27, -26.05, 0, 0.7, -25.4, -21.4]
  // Dark inside: from above one takes a bright floor for a stain on the wall.
  e.hueco(...boca, { ...MATERIALES.ducto, arriba: 'mojado', lados: 'hormigon_marea' })
  e.ducto(...boca)
  aleta(e, -27, -1)
  aleta(e, -26.05, 1)
  foco(e, [-26.52, 1.15, -21.4], 'sur', 'verde', { fuerza: 1, alcance: 5, tam: 0.2 })
  cano(e, { r: 0.14, tex: 'cano_verde' }, [-24, 0, -21.1], [-24, 3.6, -21.1], [-24, 3.6, -23])
  e.trampa(SALINA.zonas.boca, -28, -25, -0.5, 2, -21.4, -18.6)
  e.salida(SALINA.zonas.alDesague, -27, -26.05, 0, 0.7, -25.4, -23.6, 'bombas', LLEGADAS.bombasDesague)
  e.solido(-23.8, -22.8, 0, 1, -20, -19, 'cajon')
}

/** A concrete wing beside the mouth: whoever crawls up to the wall a step beside it is led in. */
function aleta(e: Escenario, x: number, lado: -1 | 1): void {
  const pared = -21.4
  const [dx, dz, grueso] = [lado * 0.5, 0.7, lado * 0.16]
  const punta = (fuera: number, y: number, k: number): V3 => [x + dx * k + fuera, y, pared + dz * k]
  const [alto, bajo] = [0.7, 0.3]
  for (const cara of [
    [punta(0, 0, 0), punta(0, 0, 1), punta(0, bajo, 1), punta(0, alto, 0)],
    [punta(grueso, 0, 1), punta(grueso, 0, 0), punta(grueso, alto, 0), punta(grueso, bajo, 1)],
    [punta(0, alto, 0), punta(0, bajo, 1), punta(grueso, bajo, 1), punta(grueso, alto, 0)],
    [punta(0, 0, 1), punta(grueso, 0, 1), punta(grueso, bajo, 1), punta(0, bajo, 1)],
  ])
    e.malla.poligono('hormigon', lado > 0 ? cara : cara.toReversed())
  const pasan = PARED.guardias | PARED.vista | PARED.sinRadar
  e.pared(punta(0, 0, 0), punta(0, 0, 1), alto, pasan)
  e.pared(punta(grueso, 0, 1), punta(grueso, 0, 0), alto, pasan)
}

/** Mooring posts and sluice boards along the water. */
function postes(e: Escenario): void {
  for (const z of [-12, -4, 2, 12, 17]) {
    e.malla.tubo('tablones', [-25.2, -0.9, z], [-25.2, 0.5, z], 0.09, { lados: 6, tapas: 'tablones' })
    e.malla.tubo('tablones', [-27.8, -0.9, z + 1.3], [-27.8, 0.4, z + 1.3], 0.09, {
      lados: 6,
      tapas: 'tablones',
    })
  }
}

/** A ladder to the drain's roof: from there one sees all the rounds. */
function subida(e: Escenario): void {
  const { x, abajo, arriba } = ESCALERA
  const pared = -21.4
  const ancho: Tramo = [x - 0.6, x + 0.6]
  e.solido(...ancho, 0, abajo, pared, pared + 0.9, 'hormigon')
  escaleraDeMano(e, [x, abajo, pared], arriba - abajo + 0.9)
  foco(e, [x + 1, 2.5, pared], 'sur', 'frio', { fuerza: 0.9, alcance: 4.5, tam: 0.2 })
  // The works' wall is lower than the roof: nobody climbs out that way.
  e.solido(-30.4, -30.1, arriba, arriba + 1.1, -26.4, pared, 'hormigon')
  e.solido(-30.1, -23, arriba, arriba + 1.1, -26.4, -26.1, 'hormigon')
  e.trampa(SALINA.zonas.escalera, ...ancho, 0, 2, pared, pared + 0.9)
  e.trampa(SALINA.zonas.techo, ...ancho, arriba, arriba + 2, pared - 1.1, pared)
}

function guion(l: Libreto): void {
  const { zonas } = SALINA
  // Under the footbridge one hears the water drip from the planks, and nothing of the guards.
  l.alEntrar(zonas.puente, () => l.sonar(SONIDO.gota, 50))

  l.alEntrar(zonas.secreto, () => l.unaVez('secreto', () => l.sonar(SONIDO.hallazgo)))

  // Up to the roof of the old drain, and down again.
  const { x, z, abajo, arriba } = ESCALERA
  l.escalar(zonas.escalera, 'sube', [x, abajo, z], RUMBO.norte, RUMBO.norte)
  l.escalar(zonas.techo, 'baja', [x, arriba, z], RUMBO.norte, RUMBO.sur)
}

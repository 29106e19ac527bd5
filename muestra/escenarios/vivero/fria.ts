// The cold store: racks of jars, frost on the floor, breath that shows. Its door wants a card; the way that the
// cold air takes doesn't.

import { strcode } from '../../../visor/comun/hash'
import type { Bloque, Tramo } from '../../mundo/bloques'
import type { Escenario } from '../../mundo/escenario'
import { marcarPaso, puerta } from '../../mundo/mecanismos'
import { barriles, colgante, enPared, foco, tanque } from '../../mundo/utileria'
import type { Aporte } from '../aporte'
import { LUZ_FRIA, VIVERO } from './nombres'

/** His breath, which shows where it is cold. */
const VAHO = 'VIVERO_VAHO'

export const fria: Aporte = {
  nombre: 'fria',
  mundo: e => {
    camara(e)
    ducto(e)
    estantes(e)
    e.hueco(-15.9, -14.7, 0, 2.1, -10, -9.4)
    puerta(e, VIVERO.puertas.friaNorte, [-15.3, 0, -9.7], {
      eje: 'x',
      textura: 'puerta_azul',
      luz: 'verde',
      ras: true,
      muro: 0.6,
    })
  },
  guion: l => {
    l.esperar(0.1, () => l.mensaje(VAHO, 'SALIR'))
    l.alEntrar(VIVERO.zonas.frio, () => l.mensaje(VAHO, 'ENTRAR'))
    l.alSalir(VIVERO.zonas.frio, () => l.mensaje(VAHO, 'SALIR'))
  },
}

/** The cold room, its breath, and the door that wants a card. */
function camara(e: Escenario): void {
  const x: Tramo = [-18.6, -11.8]
  const z: Tramo = [-9.4, 2]
  const sala: Bloque = [...x, 0, 3.2, ...z]
  e.hueco(...sala, 'camara_fria')
  e.trampa(VIVERO.zonas.frio, ...sala)
  e.actor('ORVBREATH', VAHO, [-15.3, 0, -4], { opts: { t: [50] } })

  e.hueco(-11.8, -11, 0, 2.1, -3.4, -2.2)
  puerta(e, VIVERO.puertas.fria, [-11.4, 0, -2.8], {
    eje: 'z',
    nivel: 1,
    textura: 'puerta_azul',
    luz: 'rojo',
    muro: 0.8,
    opts: { l: [{ id: strcode(LUZ_FRIA), n: null }] },
  })
  enPared(e, 'cartel_frio', [-11, 2.62, -2.8], 'este', 0.8, 0.4)
  enPared(e, 'cartel_pase', [-11, 1.72, -1.85], 'este', 0.4, 0.2)
}

/** The duct: behind a grate in the glasshouse's wall, along it, and out beside the fans. */
function ducto(e: Escenario): void {
  const ducto: Bloque[] = [
    [-14, -11, 0, 0.7, 10.6, 11.5],
    [-14, -13.1, 0, 0.7, 2, 10.6],
  ]
  for (const b of ducto) {
    e.hueco(...b, 'ducto')
    e.ducto(...b)
  }
  enPared(e, 'cartel_frio', [-11, 0.85, 11.05], 'este', 0.6, 0.3)
  marcarPaso(e, [-11, 0, 11.05], 1, 0.9)
  foco(e, [-11, 1.35, 11], 'este', 'verde', { fuerza: 1.1, alcance: 5, tam: 0.2 })
  foco(e, [-13.5, 1.35, 2], 'norte', 'verde', { fuerza: 0.8, alcance: 4, tam: 0.18 })
}

/** Two long racks and a short one: aisles to hide in. */
function estantes(e: Escenario): void {
  e.solido(-17, -16.2, 0, 2, -7.4, -0.4, 'estante')
  e.solido(-14.4, -13.6, 0, 2, -7.4, -3.8, 'estante')
  e.solido(-14.4, -13.6, 0, 2, -2, 0.2, 'estante')
  for (const fx of [-17.4, -15.4]) enPared(e, 'rejilla', [fx, 2.1, 2], 'norte', 1.2, 0.8, { grueso: 0.12 })
  tanque(e, -18, -8.8, 0.45, 1.9, { tex: 'acero_crema' })
  barriles(e, 0, [-18.2, 1.5], [-17.5, 1.6])
  e.solido(-12.8, -11.8, 0, 1, 0.2, 1.2, 'cajon_verde')
  colgante(e, [-15.3, 3.2, -5.6], 0.3, 'frio', { tubo: 'z', fuerza: 1.9, alcance: 7 })
  colgante(e, [-12.7, 3.2, -5], 0.3, 'frio', { tubo: 'z', fuerza: 1.2, alcance: 5 })
}

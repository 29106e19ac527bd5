// Who watches the salt works, where he walks, and what he hears underfoot.
import { type Libreto, no } from '../../guion/libreto'
import { type Escenario, parada } from '../../mundo/escenario'
import { pasos } from '../../mundo/vivos'
import type { Aporte } from '../aporte'
import { SALINA } from './nombres'

export const guardias: Aporte = {
  nombre: 'guardias',
  mundo,
  guion,
}

/** In an alarm each runs to a place of his own (mm). The places leave the player the bank, the canal and the heaps. */
const puesto = (x: number, z: number) => ({ n: [x, 0, z] })
/** These come after him first, for so many seconds: whoever stays is found, whoever runs is rid of them. */
const CAZAN = { cruce: puesto(-7000, 5600), patio: puesto(23400, -10800) } as const
const CAZA = 2.5
/** And again when the alarm still lasts then, s. */
const SIGUE = 10

function mundo(e: Escenario): void {
  const g = SALINA.guardias
  // Hunting they see no further than calm: who runs and turns a corner is rid of them.
  e.mando(
    [9, 5, 5],
    [
      [3.5, 0, -16.6],
      [-17, 0, -13],
      [27, 0, -13],
    ],
  )
  /** These follow footprints in the salt. */
  const rastreador = { c: [1] }
  // Alone, he looks out over the brine, with his back to whoever comes along the wall. Nobody takes his place.
  e.ronda(
    g.solo,
    [
      [-13.4, 0, 19.8, parada(90, 'norte', 'cuello')],
      [-13.5, 0, 19.8, parada(90, 'norte')],
    ],
    { ...rastreador, ...puesto(-13400, 19800), g: [0] },
  )
  e.ronda(
    g.cruce,
    [
      [-20, 0, 5.6, parada(60, 'oeste')],
      [6.6, 0, 5.6, parada(30, 'norte', 'derecha')],
    ],
    { ...rastreador, ...CAZAN.cruce },
  )
  e.ronda(
    g.camino,
    [
      [-18, 0, -12.6, parada(30, 'sur')],
      [20, 0, -12.6, parada(60, 'sur', 'izquierda')],
    ],
    puesto(12000, -12600),
  )
  e.ronda(
    g.patio,
    [
      [11.5, 0, 18.4],
      [24.8, 0, 18.4, parada(30, 'oeste')],
      [24.8, 0, -9.4, parada(60, 'norte', 'cuello')],
      [11.5, 0, -9.4],
    ],
    CAZAN.patio,
  )
  e.ronda(
    g.porton,
    [
      // At both ends he turns his back to the gate.
      [7.4, 0, -15.4, parada(450, 'este', 'estirarse')],
      [7.6, 0, -15.4, parada(60, 'este')],
      [-0.4, 0, -15.4, parada(90, 'oeste', 'radio')],
      [-0.6, 0, -15.4, parada(60, 'oeste')],
    ],
    puesto(3500, -15400),
  )
  e.ronda(
    g.orilla,
    [
      // He turns long before the canal's steps: whoever goes down them may take his time.
      [-23, 0, 9.4, parada(30, 'este')],
      [-23, 0, -7.6, parada(60, 'sur', 'derecha')],
    ],
    { ...rastreador, ...puesto(-23000, 8000) },
  )
  e.actor('ASIATOKUN', SALINA.huellas, [0, 0, 0])
  pasos(e, SALINA.pasos)
}

function guion(l: Libreto): void {
  const alarma = l.bandera('alarma')
  const cazado = l.bandera('cazado')
  for (const b of [alarma, cazado]) l.poner(b, 0)
  const quienes = (['cruce', 'patio'] as const).map(k => [SALINA.guardias[k], CAZAN[k].n] as const)
  const cazar = () => {
    for (const [g] of quienes) l.mensaje(g, 'RUTA', l.ruta(g))
  }
  const aSusPuestos = () => {
    for (const [g, n] of quienes) l.mensaje(g, 'RUTA', l.ruta(g), ...n)
  }
  l.alAlertar({
    alerta: () => {
      l.poner(alarma, 1)
      l.si(no(cazado), () => {
        l.poner(cazado, 1)
        cazar()
        l.esperar(CAZA, aSusPuestos)
        // Somebody still has him in sight, or a searchlight: now they come until he is gone.
        l.esperar(SIGUE, () => l.si(alarma, cazar))
      })
    },
    busca: () => {
      l.poner(alarma, 0)
      aSusPuestos()
    },
    calma: () => {
      l.poner(alarma, 0)
      l.poner(cazado, 0)
    },
  })
}

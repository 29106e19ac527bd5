// The night shift: one man whom the company couldn't replace. On his round he looks at his gauges and locks himself in
// again. Who follows him unseen gets in with him; who startles him finds the door shut in his face.
import { strcode } from '../../../visor/comun/hash'
import type { ValorOpcion } from '../../../visor/comun/tipos_nivel'
import { type Libreto, no, procDe } from '../../guion/libreto'
import { cosa } from '../../mundo/cosas'
import { escribirDicho } from '../../mundo/dichos'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { armarios, colgante, enPared, foco } from '../../mundo/utileria'
import { escribirVecino, vecino } from '../../mundo/vecinos'
import { movimientoDe } from '../../personajes/mov_vecinos'
import { SONIDO } from '../../sonido/nombres'
import type { Aporte } from '../aporte'

export const OBRERO = { nombre: 'BOMBAS_OBRERO', puerta: 'BOMBAS_P_TURNO', cuarto: 'bom_turno' } as const

/** What his round and his fright set off. */
const LLAVE = { llega: 'OBRERO_LLEGA', sale: 'OBRERO_SALE', ve: 'OBRERO_VE', cede: 'OBRERO_CEDE' } as const
const VOZ = { murmura: 9001, ve: 9002, cede: 9003 } as const
/** Number of the message that sends him on. */
const SIGUE = 1

/** His room, west of the gallery: from the wall to the door. */
const X = [-16.8, -10.4] as const
const Z = [-2.6, 3.4] as const

export const obrero: Aporte = {
  nombre: 'obrero',
  mundo,
  guion,
  archivos: p => {
    escribirVecino(p, 'obrero')
    const { nombre } = OBRERO
    escribirDicho(p, VOZ.murmura, [
      {
        ...{ quien: 'obrero', nombre },
        t: {
          en: 'Bearing two. Orvek would have heard that a week ago.',
          es: 'El cojinete dos. Orvek lo habría oído hace una semana.',
        },
      },
    ])
    escribirDicho(p, VOZ.ve, [
      {
        quien: 'obrero',
        nombre,
        t: { en: 'Orvek? No. I saw nothing. I open nothing.', es: '¿Orvek? No. No vi nada. No abro nada.' },
      },
    ])
    escribirDicho(p, VOZ.cede, [
      {
        quien: 'obrero',
        nombre,
        t: {
          en: 'Take the key. Eleven years, and you never said hello.',
          es: 'Toma la llave. Once años, y nunca saludaste.',
        },
      },
    ])
  },
}

const proc = (nombre: string): ValorOpcion => ({ proc: procDe(nombre) })

function mundo(e: Escenario): void {
  cuarto(e)
  manometros(e)
  ronda(e)
}

/** Where he locks himself in. */
function cuarto(e: Escenario): void {
  e.hueco(...X, 0, 2.7, ...Z, 'oficina')
  e.hueco(X[1], -10, 0, 2.1, -0.6, 0.6)
  puerta(e, OBRERO.puerta, [-10.2, 0, 0], {
    eje: 'z',
    nivel: null,
    textura: 'puerta_azul',
    luz: 'sodio',
    ticks: 14,
  })
  // Lockers to hide behind, between the door and his bench.
  armarios(e, [-13.2, 0, Z[1]], 'norte', 4)
  e.solido(-13.4, -12.4, 0, 1.2, 0.9, 1.9, 'cajon_verde')
  e.solido(X[0], X[0] + 0.8, 0, 0.85, -2, 1.4, 'madera')
  enPared(e, 'tablero', [X[0], 1.1, -0.8], 'este', 1.2, 1.1, { grueso: 0.12 })
  enPared(e, 'cartel_bombas', [-14, 2, Z[0]], 'sur', 1.2, 0.3)
  colgante(e, [-14.6, 2.7, 0], 0.3, 'sodio', { fuerza: 1.7, alcance: 6 })
  // On his bench a lamp for the tea, and what he found in the pumps over the years.
  foco(e, [X[0], 2.3, 1], 'este', 'verde', { fuerza: 0.6, alcance: 3, tam: 0.12 })
  cosa(e, 'granada', [-12, 0, 2.7])
  cosa(e, 'racion', [-15, 0, 2.8])
  cosa(e, 'balas', [-15.6, 0, -2])
  e.trampa(OBRERO.cuarto, X[0], -10.7, 0, 2, Z[0], Z[1])
}

/** His gauges on the gallery. */
function manometros(e: Escenario): void {
  // Flat: from above one would see its rim from his room, without the wall.
  enPared(e, 'tablero', [-10, 1.05, -5.2], 'este', 0.9, 0.9, { grueso: 0.02 })
  foco(e, [-10, 2.2, -5.2], 'este', 'verde', { fuerza: 0.8, alcance: 3.5, tam: 0.14 })
}

/** From his tea to his gauges and back. */
function ronda(e: Escenario): void {
  const mov = (que: Parameters<typeof movimientoDe>[1]) => movimientoDe('obrero', que)
  vecino(
    e,
    'obrero',
    OBRERO.nombre,
    [
      [-15.5, 0, 0, { haz: 'bebe', espera: 90, mira: 'oeste' }],
      [-11.3, 0, 0, { haz: 'abre', mira: 'este' }],
      [-11.3, 0, 0, { pasa: 'proc', k: 0 }],
      [-11.3, 0, 0, { espera: 15, mira: 'este' }],
      [-9, 0, 0],
      [-9, 0, -5.2, { pasa: 'habla' }],
      [-9.2, 0, -5.2, { haz: 'anota', mira: 'oeste' }],
      [-9.2, 0, -5.2, { haz: 'ajusta', mira: 'oeste' }],
      [-8.8, 0, -2.4],
      [-9.1, 0, 0, { pasa: 'justo' }],
      [-9.1, 0, 0, { haz: 'abre', mira: 'oeste' }],
      [-9.1, 0, 0, { pasa: 'proc', k: 1 }],
      [-9.1, 0, 0, { espera: 'aviso', mira: 'oeste', k: SIGUE }],
      [-12.4, 0, 0],
    ],
    {
      a: [proc(LLAVE.sale), proc(LLAVE.llega)],
      q: [proc(LLAVE.ve)],
      g: [proc(LLAVE.cede)],
      s: [VOZ.murmura],
      l: [6500, 400],
      m: [mov('asombro'), mov('preso'), mov('sentado'), mov('tendido')],
      d: [VOZ.ve, VOZ.cede],
      // Bolts of his gauge, a key in the lock.
      x: [mov('abre'), 26, 44, mov('ajusta'), 12, 9, mov('ajusta'), 42, 9],
    },
    'TESTIGO',
  )
}

function guion(l: Libreto): void {
  const visto = l.bandera('visto')
  const abierta = l.bandera('abierta')
  l.poner(visto, 0)
  l.poner(abierta, 0)
  const sigue = () => l.orden('mesg', { id: strcode(OBRERO.nombre) }, SIGUE)
  /** Opens for so many seconds. */
  const abrir = (segundos: number) => {
    l.abrir(OBRERO.puerta)
    l.esperar(segundos, () => l.cerrar(OBRERO.puerta))
  }
  // Out he goes, and it falls shut behind him.
  l.alLlamar(LLAVE.sale, () => {
    l.poner(visto, 0)
    abrir(3)
  })
  l.alLlamar(LLAVE.llega, () =>
    l.si(
      visto,
      // He looks over his shoulder and hurries.
      () => {
        abrir(2.8)
        l.esperar(0.4, sigue)
      },
      () => {
        abrir(8)
        l.esperar(0.7, sigue)
      },
    ),
  )
  l.alLlamar(LLAVE.ve, () => l.poner(visto, 1))
  // Who has his key needs nobody to open.
  l.alLlamar(LLAVE.cede, () =>
    l.si(no(abierta), () => {
      l.poner(abierta, 1)
      l.abrir(OBRERO.puerta)
    }),
  )
  // From inside there is a handle. Whoever knocks on another wall of the room doesn't touch it.
  const manija = l.lugar('BOMBAS_MANIJA', -12, -10.4, 0, 2, -1, 1)
  l.alPulsar(manija, () => abrir(3), RUMBO.este)
  l.alEntrar(OBRERO.cuarto, () => l.unaVez('dentro', () => l.sonar(SONIDO.hallazgo)))
}

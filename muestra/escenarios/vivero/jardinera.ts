// The archive's gardener, locked up beside her plants. The bolt is on the outside of her door. Who draws it is led
// through the seed bed, which the soldiers have mined: past it a door lets one out beside the tower, out of sight of
// the gun. She walks where nothing grows.
import { strcode } from '../../../visor/comun/hash'
import type { ValorOpcion } from '../../../visor/comun/tipos_nivel'
import { type Libreto, no, procDe } from '../../guion/libreto'
import type { Bloque, Tramo } from '../../mundo/bloques'
import { cosa } from '../../mundo/cosas'
import { escribirDicho } from '../../mundo/dichos'
import { type Escenario, RUMBO } from '../../mundo/escenario'
import { puerta } from '../../mundo/mecanismos'
import { mata } from '../../mundo/plantas'
import { colgante, foco } from '../../mundo/utileria'
import { escribirVecino, vecino } from '../../mundo/vecinos'
import { minar } from '../../mundo/vigilancia'
import type { Aporte } from '../aporte'
import { VIVERO } from './nombres'

export const JARDINERA = {
  nombre: 'VIVERO_JARDINERA',
  /** Before her door, and the rusty bolt there. */
  ante: 'viv_cerrojo',
  cerrojo: 'VIVERO_CERROJO',
  puertas: { almacigo: 'VIVERO_P_ALMAC', atras: 'VIVERO_P_ATRAS' },
} as const

/** The seed bed: rows across it, each with a gap; between them one walks. */
const X: Tramo = [5.4, 14.4]
const Z: Tramo = [-18.6, -13]
const SUR = -14.3
const NORTE = -17.4
const SURCOS = [
  { x: 11.8, paso: NORTE },
  { x: 9, paso: SUR },
  { x: 6.2, paso: NORTE },
] as const

/** Where she waits until he has come so far. The first is her shed: there she waits for the bolt. */
const HITOS: { zona: string; caja: Bloque | null }[] = [
  { zona: 'viv_libre', caja: null },
  {
    zona: 'viv_hito1',
    caja: [8.6, 13.6, 0, 2, -12.4, -10],
  },
  { zona: 'viv_hito2', caja: [11.4, X[1], 0, 2, ...Z] },
  { zona: 'viv_hito3', caja: [8.6, 11.4, 0, 2, ...Z] },
]
const llega = (n: number) => `JARDINERA_HITO${n}`
const ABRE = { almacigo: 'JARDINERA_ABRE1', atras: 'JARDINERA_ABRE2' } as const
const VOCES = [9101, 9102, 9103, 9104] as const

/** From behind the door. */
const TIRA = 9100
const DICE = [
  ['You took your time. Come. Step where I step.', 'Tardaste. Ven. Pisa donde yo piso.'],
  ['They mined my seed bed. I sowed it first.', 'Minaron mi almácigo. Yo lo sembré primero.'],
  ["Not there! That's Mirta's grandmother's bean.", '¡Ahí no! Es el poroto de la abuela de Mirta.'],
  ['The tower is behind this door. Bring the ledger home.', 'Detrás está la torre. Trae el libro a casa.'],
] as const

export const jardinera: Aporte = {
  nombre: 'jardinera',
  mundo,
  guion,
  archivos: p => {
    escribirVecino(p, 'jardinera')
    escribirDicho(p, TIRA, [
      {
        quien: 'jardinera',
        nombre: JARDINERA.nombre,
        t: {
          en: "Who's there? The bolt sticks. Pull! Again!",
          es: '¿Quién es? El cerrojo está duro. ¡Tira, y otra vez!',
        },
      },
    ])
    DICE.forEach(([en, es], i) => {
      escribirDicho(p, VOCES[i] ?? 0, [{ quien: 'jardinera', nombre: JARDINERA.nombre, t: { en, es } }])
    })
  },
}

function mundo(e: Escenario): void {
  almacigo(e)
  surcos(e)
  colgante(e, [10.4, 3, -15.8], 0.3, 'frio', { tubo: 'z', fuerza: 1.5, alcance: 6.5 })
  foco(e, [X[1], 2.2, -15.8], 'oeste', 'rojo', { fuerza: 1, alcance: 5, tam: 0.18 })
  foco(e, [X[0], 2.2, -15.4], 'este', 'verde', { fuerza: 0.9, alcance: 4.5, tam: 0.18 })
  colgante(e, [3.4, 2.3, -17.6], 0.15, 'verde', { fuerza: 0.9, alcance: 4 })
  // What she hid from the soldiers lies where only she would look.
  cosa(e, 'remedio', [7.6, 0, -13.5])
  cosa(e, 'mina', [10.4, 0, -13.5])
  cosa(e, 'racion', [3.6, 0, -17.3])

  e.actor('CERROJO', JARDINERA.cerrojo, [6.1, 1.1, -10], {
    opts: { n: [5], s: [37], d: [TIRA], e: [{ proc: procDe(JARDINERA.cerrojo) }] },
  })
  e.trampa(JARDINERA.ante, 5.3, 6.9, 0, 2, -11.2, -10)
  for (const { zona, caja } of HITOS) if (caja) e.trampa(zona, ...caja)
  camino(e)
}

/** The seed bed's room, and the dark way behind it to the tower. */
function almacigo(e: Escenario): void {
  e.hueco(...X, 0, 3, ...Z, 'invernadero')
  e.hueco(12.4, 13.6, 0, 2.1, Z[1], -12.4)
  puerta(e, JARDINERA.puertas.almacigo, [13, 0, -12.7], {
    eje: 'x',
    nivel: null,
    textura: 'puerta',
    luz: 'rojo',
    muro: 0.6,
  })
  e.hueco(1.8, X[0], 0, 2.3, -18.2, -17, 'oficina')
  e.hueco(1.4, 1.8, 0, 2.1, -18.2, -17)
  puerta(e, JARDINERA.puertas.atras, [1.6, 0, -17.6], {
    eje: 'z',
    nivel: null,
    textura: 'puerta',
    luz: 'verde',
    muro: 0.4,
  })
}

/** Rows that only she knows how to cross. */
function surcos(e: Escenario): void {
  SURCOS.forEach(({ x, paso }, i) => {
    const [a, b] = paso === NORTE ? [-15.8, Z[1] - 0.1] : [Z[0] + 0.1, -15.8]
    e.solido(x - 0.6, x + 0.6, -0.4, 0, a, b, 'cantero')
    for (const dx of [-0.35, 0, 0.35])
      mata(e, dx ? 'brotes' : 'hojas', [x + dx, 0, a], [x + dx, 0, b], dx ? 0.35 : 0.6)
    // What a mine notices lies half a metre before it.
    for (const [k, z] of [a + 0.75, b - 0.75].entries())
      minar(e, `VIVERO_MINA_A${i}${k}`, [x - 0.25, 0, z - 0.5], RUMBO.sur)
  })
}

/** From her bench, past the mines, to the tower's door. At each stop she waits for him. */
function camino(e: Escenario): void {
  const espera = (n: number) => ({ espera: 'aviso', k: n + 1 }) as const
  vecino(
    e,
    'jardinera',
    JARDINERA.nombre,
    [
      // Her bench, until somebody draws the bolt.
      [9, 0, -7, { haz: 'cuida', ...espera(0), mira: 'este' }],
      [9, 0, -7, { pasa: 'habla' }],
      [9, 0, -7, { haz: 'llama', mira: 'norte' }],
      [6.1, 0, -8.6],
      [6.1, 0, -11.1],
      [12.9, 0, -11.1, { pasa: 'justo' }],
      [12.9, 0, -11.1, { pasa: 'proc', k: 1 }],
      [12.9, 0, -11.1, { ...espera(1), mira: 'oeste' }],
      [12.9, 0, -11.1, { pasa: 'habla' }],
      [12.9, 0, -11.1, { pasa: 'proc', k: 4 }],
      [12.9, 0, -11.1, { haz: 'avisa', mira: 'norte' }],
      [13, 0, -13.6],
      [13.1, 0, NORTE, { pasa: 'justo' }],
      [13.1, 0, NORTE, { pasa: 'proc', k: 2 }],
      [13.1, 0, NORTE, { ...espera(2), mira: 'sur' }],
      [10.4, 0, NORTE, { pasa: 'justo' }],
      [10.4, 0, SUR, { pasa: 'justo' }],
      [10.4, 0, SUR, { pasa: 'habla' }],
      [10.4, 0, SUR, { haz: 'avisa', mira: 'oeste' }],
      [10.4, 0, SUR, { pasa: 'proc', k: 3 }],
      [10.4, 0, SUR, { ...espera(3), mira: 'norte' }],
      [7.6, 0, SUR, { pasa: 'justo' }],
      [7.6, 0, NORTE, { pasa: 'justo' }],
      [2.9, 0, -17.6, { pasa: 'justo' }],
      [2.9, 0, -17.6, { pasa: 'proc', k: 5 }],
      [2.9, 0, -17.6, { pasa: 'habla' }],
      [2.9, 0, -18, { espera: 'siempre', mira: 'este' }],
    ],
    {
      a: [...HITOS.map((_, n) => llega(n)), ABRE.almacigo, ABRE.atras].map(
        (n): ValorOpcion => ({ proc: procDe(n) }),
      ),
      s: [...VOCES],
    },
  )
}

function guion(l: Libreto): void {
  const sigue = (n: number) => l.orden('mesg', { id: strcode(JARDINERA.nombre) }, n + 1)
  HITOS.forEach(({ zona, caja }, n) => {
    const vino = l.bandera(`vino${n}`)
    l.poner(vino, 0)
    // She may be there before him, or he before her.
    l.alLlamar(llega(n), () => l.si(vino, () => l.esperar(0.3, () => sigue(n))))
    if (caja)
      l.alEntrar(zona, () => {
        l.poner(vino, 1)
        sigue(n)
      })
  })

  const libre = l.bandera('libre')
  l.poner(libre, 0)
  const soltar = l.escena(() =>
    l.si(no(libre), () => {
      l.poner(libre, 1)
      l.abrir(VIVERO.puertas.jardinera)
      l.esperar(1, () => sigue(0))
    }),
  )
  l.alPulsar(JARDINERA.ante, () => l.si(no(libre), () => l.mensaje(JARDINERA.cerrojo, 'ENTRAR')), RUMBO.sur)
  l.alLlamar(JARDINERA.cerrojo, () => l.correr(soltar))
  // In through the broken pane: she knows how to open it, now that it makes no noise any more.
  l.alEntrar(VIVERO.zonas.jardinera, () => l.correr(soltar))
  l.alLlamar(ABRE.almacigo, () => l.abrir(JARDINERA.puertas.almacigo))
  l.alLlamar(ABRE.atras, () => l.abrir(JARDINERA.puertas.atras))
}

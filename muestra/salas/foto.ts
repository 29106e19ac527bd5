// Two photo sessions with the harvest figure: one to take one's time, and a short one that flashes at every ring.
import { IT } from '../../visor/comun/equipo'
import { mm } from '../mundo/bloques'
import { escribirModelos } from '../mundo/modelos'
import type { Paquete } from '../paquete'
import { VALSES } from '../sonido/canciones_foto'
import { qtn } from '../sonido/efectos'
import { EFECTOS_FOTO } from '../sonido/efectos_foto'
import { SONIDO } from '../sonido/nombres'
import { sgq } from '../sonido/partitura'
import { escribirFigura, figura, type Peinado } from './figura'
import { ABRE, EN_PUERTA, GRANERO, granero, RADIOS } from './foto_granero'

interface Sesion {
  clave: string
  titulo: readonly string[]
  /** Seconds. */
  tiempo: number
  /** Rings above it flash. */
  nivel: number
  intro: 0 | 1 | 2
  /** Ticks that the doors take. */
  puertas: number
  vals: keyof typeof VALSES
  /** Colour of the lines on the floor. */
  hex: readonly [number, number, number]
  pelo: Peinado
  /** What else changes with so many cleared missions. */
  luego?: Record<number, object>
}

export const SESIONES: readonly Sesion[] = [
  {
    clave: 'foto_cosecha',
    titulo: ['HARVEST FIGURE'],
    tiempo: 180,
    nivel: 5,
    intro: 0,
    puertas: 28,
    vals: 'despacio',
    hex: [150, 84, 24],
    pelo: 'trenzas',
    luego: { 4: { intro: 2 } },
  },
  {
    clave: 'foto_relampago',
    titulo: ['BY LIGHTNING'],
    tiempo: 40,
    nivel: 0,
    intro: 1,
    puertas: 7,
    vals: 'deprisa',
    hex: [70, 110, 190],
    pelo: 'cadena',
  },
]

const SE = { corredera: SONIDO.puertaAbre } as const
/** Where missions have sounds of their own. */
const CARPETA = 'vr/disco/sonido/'

type Modelos = ReturnType<typeof granero>['modelos']

function escenario(s: Sesion, m: Modelos) {
  const z = mm(EN_PUERTA)
  return {
    anillos: [m.tarima, ...m.sogas].map(modelo => ({ modelo })),
    modelos: [
      { modelo: m.rango, pos: [0, 0, 0], tipo: 'rango' },
      { modelo: m.flecha, pos: [0, 0, 0], tipo: 'texto' },
      { modelo: m.borde, pos: [0, 0, 0], color: [20, 15, 9], tipo: 'obj_edg' },
    ],
    hex: s.hex,
    set1: {
      piezas: m.hojas.map((modelo, i) => ({ modelo, de: [0, 0, z], a: [(i ? 1 : -1) * mm(ABRE), 0, z] })),
      ticks: s.puertas,
      sucesos: [[0, 0, SE.corredera]],
    },
  }
}

/** None of the game's things but his camera, which he holds. */
const bolsa = {
  armas: Array.from({ length: 10 }, () => -1),
  armas_max: Array.from({ length: 10 }, () => 0),
  items: Array.from({ length: 24 }, (_, i) => (i === IT.CAMERA ? 1 : -1)),
  arma: -1,
  item: IT.CAMERA,
}

export function fotos(p: Paquete): void {
  escribirFigura(p)
  for (const [n, hacer] of Object.entries(VALSES)) p.escribir(`${CARPETA}${n}.sgq`, sgq([hacer()]))
  p.escribir(`${CARPETA}foto.qtn`, qtn(EFECTOS_FOTO))
  const { c, modelos } = granero()
  p.json(`niveles/${GRANERO}/suelo.json`, c.zqc)
  escribirModelos(p, `niveles/${GRANERO}`, c)
  for (const s of SESIONES) {
    const { tiempo, nivel, intro, luego } = s
    const { categorias, ...suya } = figura(s.pelo)
    p.json(`vr/disco/${s.clave}.json`, {
      ...c.nivel,
      vr: {
        sala: GRANERO,
        modo: 0,
        disco: {
          clave: s.clave,
          inventario: bolsa,
          // Silence until he may move: then the song begins.
          sonido: { sgq: s.vals, bancos: [], qtn: 'foto', canciones: [0, 1] },
        },
        foto: {
          tiempo,
          nivel,
          intro,
          radios: RADIOS.map(mm),
          escenario: escenario(s, modelos),
          ...suya,
          categorias: categorias.map(({ desde, foto }) => ({ desde, foto: { ...foto, ...luego?.[desde] } })),
        },
      },
    })
  }
}

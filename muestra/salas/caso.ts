// The case: somebody of the night shift has opened the sluice. Three men, three lockers, one pair of wet boots.
import { strcode } from '../../visor/comun/hash'
import type { Actor, NodoRuta, Opciones, Punto3 } from '../../visor/comun/tipos_nivel'
import { mm } from '../mundo/bloques'
import { type Escenario, parada } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { escribirObjeto } from '../mundo/objeto'
import { bolsas, cano, obstaculo, valvula } from '../mundo/utileria'
import type { Paquete } from '../paquete'
import { SONIDO_CASO } from '../sonido/nombres'
import type { Cuarto } from './cuartos/cuarto'
import { cajones, lampara, raya } from './desvan'
import type { Dicho } from './voces'

const enMm = ([x, y, z]: V3): Punto3 => [mm(x), mm(y), mm(z)]

/** Salt to both sides of the boards: there one sees who has walked. */
const SAL = [
  [-6, 6, -3.6, -0.5],
  [-6, 6, 0.5, 3.4],
] as const
/** The boards between, and where the water stands before the sluice. */
const TABLAS = 0
const COMPUERTA = { x: [3.4, 6], z: [-6, -4.2] } as const

type Quien = 'DORMIDO' | 'RONDA' | 'FRIO'
/** Where each of them belongs, from where he came over the salt, and as many strokes as his locker has. */
const TURNO: Record<Quien, { p: V3; viene: readonly V3[]; rayas: number }> = {
  DORMIDO: {
    p: [4.3, 0, 2],
    viene: [
      [2.4, 0, 0.4],
      [2.9, 0, 1.4],
      [3.6, 0, 1.9],
    ],
    rayas: 1,
  },
  RONDA: {
    p: [0.6, 0, 2.6],
    viene: [
      [-0.6, 0, 0.4],
      [-0.5, 0, 1.5],
      [0.3, 0, 2.5],
    ],
    rayas: 2,
  },
  FRIO: {
    p: [-4.5, 0, 2],
    viene: [
      [-2.9, 0, 0.4],
      [-3, 0, 1.3],
      [-3.9, 0, 1.9],
    ],
    rayas: 3,
  },
}
const QUIENES = Object.keys(TURNO) as Quien[]

/** From the water to the boards; and the ways that everybody takes. */
const MOJADO: readonly V3[] = [
  [4, 0, -4],
  [3.4, 0, -2.9],
  [1.9, 0, -1.9],
  [1.1, 0, -0.3],
]
const SECOS: readonly (readonly V3[])[] = [
  [
    [-1.8, 0, -0.4],
    [-2.4, 0, -2],
    [-2, 0, -3.8],
  ],
  [
    [3.4, 0, -0.4],
    [1.4, 0, -1.2],
    [-0.6, 0, -3.8],
  ],
]

// ---------------------------------------------------------------- what he does who did it, and who didn't

/** At a node: shakes the water out of his boot; points at somebody as soon as one comes near; shivers. */
const HACE = { sacude: 15, acusa: 11, tirita: 14 } as const
const DOS_SEGUNDOS = 3
const orden = (que: keyof typeof HACE, espera = 0) => HACE[que] | (espera << 5)

const nodo = (x: number, z: number, cmd = 0): NodoRuta => ({ p: enMm([x, 0, z]), cmd })

const VIDA: Record<Quien, { inocente: NodoRuta[]; culpable: NodoRuta[] }> = {
  DORMIDO: {
    inocente: [nodo(4.3, 2, parada(60, 'oeste', 'estirarse')), nodo(1.8, 2.4, parada(60, 'norte'))],
    culpable: [
      nodo(4.3, 2, orden('sacude')),
      nodo(1.8, 2.4, parada(30, 'norte')),
      nodo(1.9, 2.4, orden('sacude')),
    ],
  },
  RONDA: {
    inocente: [
      nodo(0.6, 2.6, parada(60, 'norte')),
      nodo(0.2, -2.6, parada(60, 'sur', 'cuello')),
      nodo(-1.2, -1.6),
    ],
    culpable: [nodo(0.6, 2.6, orden('sacude')), nodo(0.2, -2.6, orden('acusa')), nodo(-1.2, -1.6)],
  },
  FRIO: {
    inocente: [nodo(-4.5, 2, parada('siempre', 'oeste'))],
    culpable: [nodo(-4.5, 2, orden('sacude')), nodo(-4.6, 2, orden('tirita', DOS_SEGUNDOS))],
  },
}

const actor = (tipo: string, nombre: string, opts: Opciones, mas: Partial<Actor> = {}): Actor => ({
  ...{ tipo, nombre: strcode(nombre), p: [0, 0, 0], d: [0, 0, 0], opts },
  ...mas,
})

const rastro = (nombre: string, camino: readonly V3[], de: number, a: number): Actor =>
  actor('TRAIL', nombre, { p: camino.flatMap(enMm), h: [de, a] })

/** How dark boots print, in hundredths. */
const SUELA = { seca: 10, mojada: 58 } as const
/** From where who has fallen looks to where his arm points, in 4096ths of a turn. */
const BRAZO = 250
/** Leaves prints; falls so that he points. */
const INOCENTE = 3
const CULPABLE = 1

const ARMARIO = { z: -5.62, entre: 1.2, x: -1.6 } as const
const armario = (q: Quien): V3 => [ARMARIO.x + (TURNO[q].rayas - 2) * ARMARIO.entre, 0, ARMARIO.z]

/** What is so when it was he. */
function siFue(q: Quien) {
  const actores = QUIENES.flatMap(o => {
    const fue = o === q
    const { p, viene } = TURNO[o]
    return [
      { tipo: 'WATCHER', nombre: strcode(o), puntos: VIDA[o][fue ? 'culpable' : 'inocente'] },
      actor('SUSPECT', o, {
        b: ['M'],
        k: [fue ? CULPABLE : INOCENTE],
        a: [fue ? 1 : 0],
        h: [fue ? SUELA.mojada : SUELA.seca],
        f: [o === 'DORMIDO' ? 1 : 0],
        s: [BRAZO],
      }),
      fue ? rastro(`${o}_R`, viene, 62, 48) : rastro(`${o}_R`, viene, SUELA.seca, SUELA.seca),
      actor(
        'CLUE',
        `${o}_A`,
        fue
          ? {
              g: [SONIDO_CASO.mojado],
              o: [SONIDO_CASO.gotea, 40],
              v: [SONIDO_CASO.gotea],
              m: ['actores/caso_charco.glb'],
            }
          : { g: [SONIDO_CASO.hueco] },
        { p: enMm(armario(o)), modelo: 'actores/caso_armario.glb' },
      ),
      // A sleeper snores; of one who pretends one hears the heart.
      ...(o === 'DORMIDO'
        ? [
            actor(
              'CLUE',
              'RONQUIDO',
              { o: fue ? [10, 24] : [147, 100], r: [2000], w: [strcode(o)] },
              { p: enMm(p) },
            ),
          ]
        : []),
    ]
  })
  return { clave: q.toLowerCase(), actores }
}

// ---------------------------------------------------------------- the room

function gente(e: Escenario): void {
  for (const q of QUIENES) {
    const { p } = TURNO[q]
    e.ronda(q, [[...p, 0]])
    Object.assign(e.actores.at(-1) ?? {}, { modelo: 'personajes/obrero.glb' })
  }
}

/** As many strokes of chalk as his locker has. */
function rayas(e: Escenario, [x, , z]: V3, n: number): void {
  for (let i = 0; i < n; i++) {
    const rx = x + (i - (n - 1) / 2) * 0.3
    raya(e, [rx, z - 0.3], [rx, z + 0.3])
  }
}

const cuarto: Cuarto = {
  dice: {
    en: ['ONE OF THEM OPENED THE SLUICE.', 'GRAB HIM, DRAG HIM TO THE MARK.'],
    es: ['Uno de ellos abrió la compuerta.', 'Agárralo y arrástralo a la marca.'],
  },
  consejo: {
    en: '{cuadrado} behind somebody: grab him · {circulo}: knock on a locker',
    es: '{cuadrado} a espaldas de alguien: agarrarlo · {circulo}: golpear un armario',
  },
  x: [-6, 6],
  z: [-6, 6],
  inicio: [0, 0, 5],
  meta: [1.5, 0, -4.9],
  llega: [
    [-0.4, 1.5, -3],
    [1.5, 0.9, -4.9],
  ],
  mundo(e) {
    for (const [x0, x1, z0, z1] of SAL) e.solido(x0, x1, -0.6, 0, z0, z1, 'sal')
    const { x, z } = COMPUERTA
    e.solido(...x, -0.6, 0, ...z, 'salmuera')
    e.solido(5.7, 6, 0, 1.3, z[0] + 0.1, z[1], 'madera')
    cano(e, { r: 0.12, tex: 'cano_verde' }, [5.3, 0, -4.6], [5.3, 0.75, -4.6])
    valvula(e, [5.3, 0.75, -4.6], 'foco_rojo')
    obstaculo(e, [5.3, 0, -4.6], 0.3, 1.2)
    // His bed, with a crate to knock on; the stove.
    e.solido(3.7, 4.9, -0.6, 0.1, 0.9, 3.1, 'madera')
    bolsas(e, 5.4, 4.6)
    cajones(e, 5.1, 5.9, 1.2, 2, 0.9)
    e.malla.tubo('oxido', [-5.5, 0, 2], [-5.5, 0.8, 2], 0.26, { lados: 10, tapas: 'foco_sodio' })
    e.malla.tubo('oxido', [-5.5, 0.8, 2], [-5.5, 2.4, 2], 0.07, { lados: 6 })
    obstaculo(e, [-5.5, 0, 2], 0.34, 1.2)
    for (const q of QUIENES) {
      const [ax, , az] = armario(q)
      obstaculo(e, [ax, 0, az], 0.28, 1.9)
      rayas(e, [ax, 0, az + 0.75], TURNO[q].rayas)
      const [px] = TURNO[q].p
      rayas(e, [px, 0, 3.8], TURNO[q].rayas)
    }
    lampara(e, -4.6, 1.8)
    lampara(e, 4.2, 1.6)
    lampara(e, 0, TABLAS)
    lampara(e, 4.6, -4.8, 'frio')
    lampara(e, 1.5, -4.7, 'verde')
    gente(e)
  },
}

/** For the catalogue of missions. */
export const caso = {
  clave: 'caso',
  titulo: ['THE NIGHT SHIFT', 'WET BOOTS'] as const,
  grupo: 'taller' as const,
  tras: ['planta'],
  limite: 240,
  // Empty hands: they grab.
  bolsa: {},
  marcas: [20, 40, 100] as const,
  cuarto,
  reglas: {
    f: 3,
    visto_falla: false,
    voz: 'otro' satisfies Dicho,
    movimientos: 'caso',
    zonas_huella: SAL.map(([x0, x1, z0, z1]) => [enMm([x0, -0.2, z0]), enMm([x1, 0.5, z1])]),
    variantes: QUIENES.map(siFue),
  },
  blancos: [
    rastro('AGUA', MOJADO, 74, 62),
    ...SECOS.map((c, i) => rastro(`SECO_${i}`, c, SUELA.seca, SUELA.seca)),
  ],
}

/** One locker, drawn about its foot; and what runs out of it. */
export function objetosCaso(p: Paquete): void {
  escribirObjeto(p, 'caso_armario', m => {
    m.caja('oxido', -0.24, 0.24, 0, 1.9, -0.22, 0.2)
    m.plano('armario', [-0.24, 0.01, 0.21], [0.48, 0, 0], [0, 1.88, 0], { entera: true })
  })
  escribirObjeto(p, 'caso_charco', m =>
    m.tubo('agua', [0, 0.008, 0.5], [0, 0.012, 0.5], 0.62, { lados: 14, tapas: 'agua' }),
  )
}

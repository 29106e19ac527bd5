// The plant: three valves in the order of their strokes. What one opens shuts a way, and in the end only the watched one
// is left.
import { PALABRA } from '../../../visor/comun/palabras'
import { igual, type Libreto, no, y } from '../../guion/libreto'
import { parada } from '../../mundo/escenario'
import type { V3 } from '../../mundo/horno'
import { cano, obstaculo, tanque, valvula } from '../../mundo/utileria'
import { SONIDO } from '../../sonido/nombres'
import { cajones, lampara, raya, tabique } from '../desvan'
import type { Mision } from './mision'

/** Where each wheel is, and how far before it one turns it. */
const VALVULAS = [
  { nombre: 'VALVULA_1', p: [-5.2, 0, 2.6], frente: 0.9 },
  { nombre: 'VALVULA_2', p: [5.2, 0, -4.4], frente: -0.9 },
  { nombre: 'VALVULA_3', p: [5.2, 0, 3.4], frente: -0.9 },
] as const satisfies readonly { nombre: string; p: V3; frente: number }[]

/** The wall between the halves, and the gaps that the first two valves shut. */
const MURO = -1.4
const ANCHO = 1.2
/** The corner beside it lies under the clock. */
const META = [-1.7, 0, -4.8] as const satisfies V3
const PASOS = { oeste: -4, medio: 0, este: 4 } as const
const CIERRA = [PASOS.oeste, PASOS.este] as const
/** Numbers by which the script knows the boards that drop, and the guard's other round. */
export const TABLAS = 0x7ab1
const OTRA_RONDA = 1

const SE = { trabada: 33 } as const
const mm = (v: number) => Math.round(v * 1000)
const hueco = (x: number) => [x - ANCHO / 2, x + ANCHO / 2] as const

function cerrar(l: Libreto, x: number): void {
  const [a, b] = hueco(x)
  l.crear(
    'DYNWALL',
    `PARED_${mm(x)}`,
    {
      opt: 'p',
      v: [mm(a), 0, mm(MURO), mm(b), 0, mm(MURO)],
    },
    { opt: 'h', v: [2000] },
  )
  l.crear('WALL', `TABLAS_${mm(x)}`, { opt: 'm', v: [TABLAS] }, { opt: 'p', v: [mm(x), 0, mm(MURO)] })
  l.sonar(SONIDO.persiana)
}

function historia(l: Libreto): void {
  const abiertas = VALVULAS.map(v => l.bandera(v.nombre))
  for (const [i, v] of VALVULAS.entries()) {
    const [x, , z] = v.p
    const [antes, esta] = [abiertas[i - 1], abiertas[i]]
    if (!esta) continue
    const zona = l.lugar(`${v.nombre}_Z`, x + v.frente - 0.7, x + v.frente + 0.7, 0, 2, z - 0.8, z + 0.8)
    l.alEntrar(zona, () => {
      l.si(
        antes ? y(antes, no(esta)) : no(esta),
        () => {
          l.poner(esta, 1)
          l.sonar(SONIDO.valvula)
          const paso = CIERRA[i]
          if (paso !== undefined) l.esperar(0.6, () => cerrar(l, paso))
          else l.esperar(0.6, () => abrirSalida(l))
        },
        () => l.si(igual(esta, 0), () => l.sonar(SE.trabada)),
      )
    })
  }
}

/** Water runs, somebody goes to look at it, and the mark is where it has never been before. */
function abrirSalida(l: Libreto): void {
  l.sonar(SONIDO.vapor)
  l.mensaje('PLANTA_A', 'RUTA', OTRA_RONDA)
  l.orden('mesg', { id: PALABRA.SALA }, { id: PALABRA.CHANGE })
  l.orden('mesg', { id: PALABRA.META }, { id: PALABRA.META_ABRE })
}

export const planta: Mision = {
  clave: 'planta',
  titulo: ['THE OLD PLANT', 'FIRST THINGS FIRST'],
  grupo: 'taller',
  tras: ['barriles'],
  limite: 180,
  marcas: [32, 45, 90],
  cuarto: {
    dice: {
      en: ['THREE VALVES. COUNT THE STROKES.', 'WHAT YOU OPEN SHUTS A WAY.'],
      es: ['Tres válvulas. Cuenta las rayas.', 'Lo que abres tapa un paso.'],
    },
    consejo: {
      en: '{mover}: step up to a valve, and it turns',
      es: '{mover}: acércate a una válvula y gira',
    },
    x: [-6, 6],
    z: [-6, 6],
    inicio: [0, 0, 5],
    meta: META,
    llega: [
      [0.3, 1.5, -3],
      [-1.7, 0.9, -4.8],
    ],
    muestra: [
      [-2.8, 1.9, 4.4],
      [-5, 0.5, 2.6],
    ],
    mundo(e) {
      const huecos = Object.values(PASOS).map(hueco)
      tabique(e, [-6, 6], [MURO - 0.2, MURO + 0.2], ...huecos)
      cajones(e, -1.2, 1.2, 1.4, 2.4)
      cajones(e, 1.2, 2.2, -4.6, -3.6)
      tanque(e, -4.2, -5, 0.7, 2)
      obstaculo(e, [-4.2, 0, -5], 0.8, 2.2)
      for (const [i, { p, frente }] of VALVULAS.entries()) {
        const [x, , z] = p
        cano(e, { r: 0.12, tex: 'cano_verde' }, [x, 0, z], [x, 0.75, z])
        valvula(e, [x, 0.75, z], 'foco_rojo')
        obstaculo(e, p, 0.3, 1.2)
        // As many strokes as its turn.
        for (let n = 0; n <= i; n++) {
          const rz = z + (n - i / 2) * 0.3
          raya(e, [x + frente - 0.3, rz], [x + frente + 0.3, rz])
        }
      }
      lampara(e, -4.4, 2)
      lampara(e, 4, 3)
      lampara(e, 3.8, -4)
      lampara(e, -1.9, -4.6, 'verde')
      e.mando([6, 6, 6], [[-5, 0, -5]], 9)
      // He looks through the middle gap, and now and then at the tank.
      e.ronda('PLANTA_A', [
        [0, 0, -2.8, parada(90, 'sur')],
        [-0.3, 0, -3.4, parada(90, 'oeste')],
      ])
    },
  },
  marca: { oculta: true },
  reglas: {
    // Nowhere, until the water runs.
    meta: { p: [0, -9000, 0], h: [mm(META[0]), 1000, mm(META[2])] },
    rutas: { [OTRA_RONDA]: [{ p: [4200, 0, -4400], cmd: parada('siempre', 'este') }] },
  },
  guion: historia,
}

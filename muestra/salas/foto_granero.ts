// The threshing floor behind two barn doors, on which the harvest figure stands under the lamps. Metres; its middle is
// the origin, and one comes in from the south.
import type { Bloque } from '../mundo/bloques'
import { Escenario, RUMBO } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import type { Malla } from '../mundo/malla'
import { FRIO, SODIO } from '../mundo/utileria'
import { pasos } from '../mundo/vivos'
import { PASOS_SUELO } from '../sonido/nombres'
import type { NombreTextura } from '../texturas'

export const GRANERO = 'vr_granero'
/** Rings round the figure, from the inner one out, and the end of the set; the last of all leads round her feet. */
export const RADIOS = [1.7, 3.3, 5.4, 7.8, 10.6, 13.6] as const
const BORDE = 18.2
const PIES = 1.2

/** Half of the hall and of the doorway, the wall's height, and where the doorway ends. */
const SALA = 21
const PUERTA = { medio: 3, alto: 3.5, z: 25.2 } as const
const MURO = 4.2
/** The yard outside lies lower: from there one looks in over the sill. */
const PATIO = -0.34
const CUMBRE = 9

const en = (r: number, a: number, y: number): V3 => [r * Math.sin(a), y, r * Math.cos(a)]

/** A flat ring about the middle. */
function aro(m: Malla, tex: NombreTextura, r0: number, r1: number, y: number, cada: number): void {
  const n = Math.max(12, Math.round((Math.PI * (r0 + r1)) / cada))
  for (let i = 0; i < n; i++) {
    const [a, b] = [(i / n) * 2 * Math.PI, ((i + 1) / n) * 2 * Math.PI]
    m.poligono(tex, [en(r0, a, y), en(r1, a, y), en(r1, b, y), en(r0, b, y)], {
      uv: [
        [0, 0],
        [0, 1],
        [1, 1],
        [1, 0],
      ],
    })
  }
}

/** The floor of boards, laid in a circle. */
function tarima(m: Malla): void {
  const r = [0.35, 1.1, 1.9, 2.7]
  for (let i = 0; i + 1 < r.length; i++)
    aro(m, 'tabla_lisa', r[i] ?? 0, r[i + 1] ?? 0, 0.006 + i * 0.001, 0.8)
  const n = 12
  m.poligono(
    'tabla_lisa',
    Array.from({ length: n }, (_, i) => en(0.35, (i / n) * 2 * Math.PI, 0.006)),
    { uv: Array.from({ length: n }, (_, i) => [0.5 + 0.5 * Math.sin((i / n) * 2 * Math.PI), 0.5] as const) },
  )
}

const fardo = (x: number, z: number, pisos = 1, dx = 0.65, dz = 0.35): Bloque => [
  x - dx,
  x + dx,
  0,
  0.6 * pisos,
  z - dz,
  z + dz,
]

/** Bales in loose arcs. The way from the doors to the figure stays free. */
const FARDOS: readonly Bloque[] = [
  fardo(-4.6, -3.8, 1),
  fardo(-3.4, -5.3, 2),
  fardo(0.4, -6.4, 1),
  fardo(3.9, -5, 2),
  fardo(5.6, -3.2, 1, 0.35, 0.65),
  fardo(-9, 1.2, 2, 0.35, 0.65),
  fardo(-8.6, 3.4, 1, 0.35, 0.65),
  fardo(9.1, 0.4, 1, 0.35, 0.65),
  fardo(8.4, 3.8, 2, 0.35, 0.65),
  fardo(-6.4, 9.6, 2),
  fardo(-4.9, 10.4, 1),
  fardo(6.2, 9.9, 1),
  fardo(-12.5, 9.4, 2, 0.35, 0.65),
  fardo(12.2, 8.2, 2, 0.35, 0.65),
  fardo(-5.6, 15.4, 2),
  fardo(5.4, 16, 2),
  fardo(7, 15.6, 1),
]

/** Over everything, and seen from below alone: from above one looks in. */
function techo({ malla }: Escenario): void {
  const sube = CUMBRE - MURO
  const largo = 2 * SALA
  malla.plano('tablones', [-SALA, MURO, SALA], [0, 0, -largo], [SALA, sube, 0], { paso: 3 })
  malla.plano('tablones', [SALA, MURO, -SALA], [0, 0, largo], [-SALA, sube, 0], { paso: 3 })
  for (const [x, z] of [
    [-SALA, -SALA],
    [SALA, SALA],
  ] as const) {
    const n = 12
    for (let i = 0; i < n; i++) {
      const en = (k: number): V3 => [x - (2 * x * k) / n, MURO, z]
      const alto = (k: number): V3 => [en(k)[0], MURO + sube * (1 - Math.abs((2 * k) / n - 1)), z]
      const [a, b, c, d] = [en(i), en(i + 1), alto(i + 1), alto(i)]
      malla.poligono('tablones', i === 0 ? [a, b, c] : i === n - 1 ? [a, b, d] : [a, b, c, d])
    }
  }
}

/** A sheaf that leans on itself. */
function gavilla(e: Escenario, x: number, z: number): void {
  e.malla.tubo('paja', [x, 0, z], [x, 0.75, z], 0.36, { rb: 0.15, lados: 9 })
  e.malla.tubo('soga', [x, 0.72, z], [x, 0.8, z], 0.17, { lados: 8 })
  e.malla.tubo('paja', [x, 0.78, z], [x, 1.3, z], 0.15, { rb: 0.32, lados: 9, tapas: 'paja' })
}

/** A borrowed lamp on a pole that bends over the floor. */
function foco(e: Escenario, grados: number): void {
  const a = (grados / 180) * Math.PI
  const [pie, codo, punta] = [en(5.9, a, 0), en(5.9, a, 3.1), en(4.9, a, 3.5)]
  e.malla.tubo('oxido', pie, codo, 0.05, { lados: 6 })
  e.malla.tubo('oxido', codo, punta, 0.035, { lados: 5 })
  const bajo = en(4.72, a, 3.28)
  e.malla.tubo('foco_sodio', bajo, punta, 0.2, { rb: 0.08, lados: 8, tapas: 'foco_sodio' })
  e.lampara({ p: en(4.6, a, 3.1), color: SODIO, fuerza: 3.2, alcance: 7.5 })
}

/** A lantern on the boards. */
function farolito(e: Escenario, x: number, z: number): void {
  e.malla.tubo('oxido', [x, 0, z], [x, 0.05, z], 0.13, { lados: 8, tapas: 'oxido' })
  e.malla.tubo('foco_sodio', [x, 0.05, z], [x, 0.27, z], 0.08, { lados: 8 })
  e.malla.tubo('oxido', [x, 0.27, z], [x, 0.36, z], 0.13, { rb: 0.03, lados: 8 })
  e.lampara({ p: [x, 0.5, z], color: SODIO, fuerza: 0.9, alcance: 3.4 })
}

export function granero() {
  const e = new Escenario(GRANERO, {
    cielo: {
      luna: [-0.35, -0.87, -0.35],
      colorLuna: [0.34, 0.42, 0.62],
      abierto: [0.13, 0.15, 0.21],
      cerrado: [0.07, 0.065, 0.07],
    },
    fondo: [0, 0, 0],
    ambiente: [104, 98, 92],
    interior: true,
    pasoLuz: 1,
  })
  const { medio, alto, z } = PUERTA
  e.solido(-SALA - 1, SALA + 1, -2, MURO, -SALA - 1, 36, 'madera')
  e.hueco(-SALA, SALA, 0, MURO, -SALA, SALA, 'madera')
  e.hueco(-12, 12, PATIO, MURO, z, 35, { arriba: 'ripio', lados: 'tablones', abajo: 'tablones', atr: 2 })
  e.hueco(-medio, medio, 0, alto, SALA, z, 'madera')
  techo(e)
  const paja = { arriba: 'paja', lados: 'paja', abajo: 'paja', atr: 0, propia: true } as const
  for (const f of FARDOS) e.solido(...f, paja)
  for (const [x, dz] of [
    [-3.1, 0.9],
    [3.3, -0.6],
    [-2.2, -3.4],
    [2.5, -3.1],
    [-7, 6.2],
    [7.3, 6.6],
  ] as const)
    gavilla(e, x, dz)
  for (const g of [45, 135, 225, 315]) foco(e, g)
  for (const dz of [7, 10.5, 14, 17.5, 21.6]) for (const x of [-1.9, 1.9]) farolito(e, x, dz)
  // Moonlight through the gaps between the boards.
  for (const [x, dz] of [
    [-17, -15],
    [17, -15],
    [-18, 4],
    [18, 4],
    [-15, 18],
    [15, 18],
  ] as const)
    e.lampara({ p: [x, 3.6, dz], color: FRIO, fuerza: 1.5, alcance: 9 })
  e.lampara({ p: [0, 3.2, 29], color: FRIO, fuerza: 2.4, alcance: 9 })

  const { madera, tierra } = PASOS_SUELO
  pasos(e, `${GRANERO}_PASOS`, {
    f: [madera, madera, tierra, tierra].flatMap(([izquierdo, derecho]) => [derecho, izquierdo]),
  })

  const suelo: V3 = [0, 0, 0]
  const pieza = (nombre: string, dibujar: (m: Malla) => void, p = suelo) => e.movil(nombre, p, dibujar)
  const hoja = (lado: -1 | 1) =>
    pieza(
      `HOJA${lado}`,
      m => {
        const [a, b] = lado < 0 ? [-medio - 0.1, 0] : [0, medio + 0.1]
        m.caja('tabla_lisa', a, b, 0, alto + 0.1, z + 0.06, z + 0.16, { paso: 0.8 })
        for (const y of [0.25, alto - 0.45]) m.caja('tablones', a, b, y, y + 0.22, z + 0.16, z + 0.2)
      },
      [0, 0, z],
    )
  const modelos = {
    tarima: pieza('TARIMA', tarima),
    sogas: RADIOS.map((r, i) => pieza(`SOGA${i}`, m => aro(m, 'soga', r - 0.05, r + 0.05, 0.012, 0.35))),
    rango: pieza('RANGO', m => aro(m, 'luz_anillo', PIES, PIES + 0.4, 0.02, 0.4)),
    borde: pieza('BORDE', m => aro(m, 'luz_anillo', BORDE - 0.25, BORDE + 0.25, 0.02, 1.5)),
    flecha: pieza('FLECHA', m =>
      m.plano('luz_flecha', [-1.2, 0.02, 23.2], [2.4, 0, 0], [0, 0, -2.4], { entera: true }),
    ),
    hojas: [hoja(-1), hoja(1)] as const,
  }
  e.inicio([-2.9, 0, 16.4], RUMBO.norte)
  return { c: e.construir(), modelos }
}

/** How far each door slides, m. */
export const ABRE = PUERTA.medio + 0.3
/** Where the doors' models stand. */
export const EN_PUERTA = PUERTA.z

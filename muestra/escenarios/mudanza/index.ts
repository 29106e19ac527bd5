// Two rooms that stand in the same place and replace one another, for tests: the script shows the first one
// until somebody walks into its middle, then the second. Players never meet it.
import { strcode } from '../../../visor/comun/hash'
import { type Construido, Escenario, RUMBO } from '../../mundo/escenario'
import type { Etapa } from '../aporte'

export const MUDANZA = {
  mapas: ['MUDANZA_A', 'MUDANZA_B'],
  /** Trap box in the middle of the first room. */
  centro: 'mud_centro',
  guardia: 'MUDANZA_GUARDIA',
  /** Length of each room from its south wall, m: the second one reaches further north. */
  largos: [8, 14],
} as const

function cuarto(n: 0 | 1): Construido {
  const largo = MUDANZA.largos[n]
  const e = new Escenario(`mudanza_${'ab'[n]}`, {
    principal: MUDANZA.mapas[n],
    cielo: {
      luna: [-0.35, -0.87, -0.35],
      colorLuna: [0.5, 0.55, 0.65],
      abierto: [0.22, 0.24, 0.28],
      cerrado: [0.1, 0.1, 0.11],
    },
    fondo: [20, 24, 32],
    ambiente: [90, 92, 100],
  })
  const material = n ? 'chapa' : 'hormigon'
  e.solido(-4.4, 4.4, -0.5, 0, 4.4 - largo, 4.4, material)
  for (const [x0, x1] of [
    [-4.4, -4],
    [4, 4.4],
  ] as const)
    e.solido(x0, x1, 0, 3, 4.4 - largo, 4.4, material)
  for (const [z0, z1] of [
    [4, 4.4],
    [4 - largo, 4.4 - largo],
  ] as const)
    e.solido(-4.4, 4.4, 0, 3, z0, z1, material)
  e.inicio([0, 0, 3], RUMBO.norte)
  e.trampa(MUDANZA.centro, -1, 1, 0, 2, -1, 1)
  if (n)
    e.ronda(MUDANZA.guardia, [
      [-2, 0, -8],
      [2, 0, -8],
    ])
  return e.construir()
}

/** Both rooms as one stage whose maps exclude each other. */
function construir(): Construido {
  const [a, b] = [cuarto(0), cuarto(1)]
  const mapas = [a, b].flatMap((c, i) =>
    c.nivel.mapas.map(m => ({ ...m, zqc_json: [`niveles/mudanza/suelo_${'ab'[i]}.json`] })),
  )
  return {
    // The larger room speaks for both where one map has to.
    ...b,
    nivel: {
      ...a.nivel,
      id: 'mudanza',
      mapas,
      visibles: [strcode(MUDANZA.mapas[0])],
      actores: [...a.nivel.actores, ...b.nivel.actores.filter(x => x.tipo !== 'ORVEK')],
    },
    modelos: [...a.modelos, ...b.modelos],
    suelos: { suelo_a: a.zqc, suelo_b: b.zqc },
  }
}

export const mudanza: Etapa = {
  construir,
  aportes: [
    {
      nombre: 'cambio',
      guion: l => {
        const [a, b] = MUDANZA.mapas
        l.mostrarMapas(a)
        l.alEntrar(MUDANZA.centro, () => l.mostrarMapas(b))
      },
    },
  ],
}

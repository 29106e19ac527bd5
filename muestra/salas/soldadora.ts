// A mission: the workshop's old welding machine walks again, and one is it. Its blade cuts whatever stands before it,
// its ray reaches three metres.
import { strcode } from '../../visor/comun/hash'
import type { Actor } from '../../visor/comun/tipos_nivel'
import { mm } from '../mundo/bloques'
import { parada } from '../mundo/escenario'
import { rutaModelo } from './blancos'
import type { Cuarto } from './cuartos/cuarto'
import { cajones, flecha, lampara, raya, tabique } from './desvan'
import type { Marcas } from './tabla'

const cuarto: Cuarto = {
  dice: {
    en: ['THE BLADE CUTS CRATES.', 'THE RAY REACHES THREE METRES.'],
    es: ['La espada corta cajones.', 'El rayo llega a tres metros.'],
  },
  consejo: {
    en: '{cuadrado}: blade, for crates · {r2}: ray, for men of straw',
    es: '{cuadrado}: espada, para cajones · {r2}: rayo, para muñecos',
  },
  x: [-6, 6],
  z: [-6.5, 6.5],
  inicio: [0, 0, 5.4],
  meta: [4.8, 0, -5.6],
  llega: [
    [2.4, 1.5, -4.2],
    [4.8, 0.9, -5.6],
  ],
  muestra: [
    [0.4, 1.9, 1.8],
    [3.8, 0.8, -1],
  ],
  mundo(e) {
    tabique(e, [-6, 6], [2.6, 3], [-0.55, 0.55])
    tabique(e, [-6, 6], [-3.6, -3.2], [-4.55, -3.45])
    // Too deep for the blade.
    cajones(e, 2, 3.3, -3.2, 2.6, 0.8)
    // As far as the ray gets.
    raya(e, [1.5, 1.9], [1.5, -2.8])
    flecha(e, [0, 4.2])
    flecha(e, [-4, -1.6])
    lampara(e, 0, 4.6, 'frio')
    lampara(e, -3.4, 0)
    lampara(e, 4.2, -0.6)
    lampara(e, 4.8, -5.2, 'verde')
    e.mando([6, 6, 6], [[-5, 0, -5]], 9)
    // He watches the mark, and looks round now and then.
    e.ronda('SOLDADORA_A', [
      [1.7, 0, -5, parada(90, 'este')],
      [1.8, 0, -5, parada(90, 'este')],
      [1.6, 0, -5, parada(30, 'oeste')],
    ])
  },
}

/** Stands in the way, with its middle there. */
const blanco = (nombre: string, modelo: 'sala_cajon' | 'sala_muneco', x: number, y: number, z: number) =>
  ({
    tipo: 'VRBOX2',
    nombre: strcode(nombre),
    p: [0, 0, 0],
    d: [0, 0, 0],
    opts: { p: [mm(x), mm(y), mm(z)] },
    modelo: rutaModelo(modelo),
    vrbox3: modelo === 'sala_muneco',
  }) satisfies Actor & { vrbox3: boolean }

const blancos: readonly Actor[] = [
  blanco('SOLDA_A', 'sala_cajon', 0, 0.5, 2.8),
  blanco('SOLDA_B', 'sala_cajon', -4, 0.5, -3.4),
  // Men of straw behind the counter.
  ...[1, -0.6, -2.2].map((z, i) => blanco(`SOLDA_P${i}`, 'sala_muneco', 4.3, 1.1, z)),
]

const marcas: Marcas = [20, 32, 70]
const titulo: readonly [string, string] = ['THE OLD WELDER', 'WALKS AGAIN']

export const soldadora = {
  clave: 'soldadora',
  titulo,
  grupo: 'taller' as const,
  tras: ['barriles'],
  limite: 120,
  marcas,
  // It carries nothing: it is what one needs.
  bolsa: {},
  cuarto,
  reglas: {
    blancos: { n: blancos.length },
    meta: { aparece_al_limpiar: true },
    vessik: {
      modelo: 'personajes/soldadora.glb',
      anims: 'soldadora',
      anims_o: 'orvek',
      nombre: { en: 'The old welder', es: 'La vieja soldadora' },
    },
  },
  blancos,
}

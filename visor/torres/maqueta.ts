// A small tower for the tests: three storeys of 4 m, a floor, a wall and a trap box on each.
import { Group, Mesh } from 'three'
import type { Actor, Opciones, Zqc } from '../comun/tipos_nivel'
import { cuadriculaZonas, pared, suelo, zqc } from '../juego/maqueta'
import { type DatosTorre, leerTorre } from './datos'
import { type ContextoTorre, Torvane } from './torvane'

export const ALTO = 4000
export const MAPAS = [11, 22, 33]

/**
 * `mas` is spread last, so a test can replace any field. In the table only entries 0, 16 and 32
 * hold a piece (0, 1 and 2), the lowest level of each section; −1 finds none.
 */
export const datosTorre = (mas: object = {}): DatosTorre => {
  const d = leerTorre({
    mapas: MAPAS,
    tabla: Array.from({ length: 48 }, (_, i) => (i % 16 ? -1 : i / 16)),
    piezas: ['a.glb', 'b.glb', 'c.glb'],
    seccion: ALTO,
    paso: 1000,
    altura_orvek: 1100,
    ...mas,
  })
  if (!d) throw new Error('the file of the test is broken')
  return d
}

/**
 * Heights count from the storey's own floor: Torvane raises the record by its section, so the
 * third trap box ends up at 8000 to 10000 mm.
 */
export const pisoDePrueba = (): Zqc =>
  zqc({
    pisos: [suelo(0, 0, 8, 8)],
    paredes: [pared(0, 4, 8, 4), pared(4, 0, 4, 8, 1)],
    triggers: [
      {
        tipo: 'trap',
        nombre: 'puerta',
        caja: [
          [0, 0, 0],
          [1000, 2000, 1000],
        ],
      },
    ],
    zonas: cuadriculaZonas(2, 1, 4),
  })

export const actor = (tipo: string, opts: Opciones = {}, mas: Partial<Actor> = {}): Actor => ({
  tipo,
  nombre: 7,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts,
  ...mas,
})

export function torrePrueba(opts: Opciones = {}, datos = datosTorre(), suelos = MAPAS.map(pisoDePrueba)) {
  const ctx: ContextoTorre = {
    mundo: new Group(),
    pisos: [],
    paredes: [],
    recalcular() {},
    // The name tells how many floors went into the mesh: two storeys with one each give '2'.
    mallaDePisos: l => Object.assign(new Mesh(), { name: `${l.length}` }),
    mallaDeParedes: l => Object.assign(new Mesh(), { name: `${l.length}` }),
  }
  return { t: new Torvane(datos, suelos, ctx, actor('TORVANE', opts)), ctx }
}

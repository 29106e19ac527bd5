// What the story has lost on its way, and the search that finds whatever else of the pack nothing names.
import { readdirSync, readFileSync } from 'node:fs'
import { join } from 'node:path'
import { strcode } from '../../visor/comun/hash'
import { lista, registro } from '../../visor/comun/leer'
import type { Texto } from '../escenarios/aporte'
import type { Malla } from '../mundo/malla'
import { escribirObjeto } from '../mundo/objeto'
import type { Paquete } from '../paquete'

const FUENTES = new URL('../../visor/', import.meta.url)

/**
 * The key in `PERDIDOS` is the model's name. `nombre`, `categoria` and `escenarios` go into the
 * model's own entry of the JSON, the three texts below `dibujar` into its list `documentado`.
 */
interface Perdido {
  nombre: Texto
  categoria: string
  /** Stages in which it would have stood. */
  escenarios: string[]
  dibujar(m: Malla): void
  titulo: Texto
  porque: Texto
  fuente: Texto
}

/** Wheel in the plane of x and y. */
function rueda(m: Malla, x: number, y: number, r: number): void {
  const n = 14
  for (let i = 0; i < n; i++) {
    // Goes round by fourteenths of a turn. The last piece ends at `en(14)`, a whole turn, which
    // falls on `en(0)` and closes the rim.
    const en = (k: number): [number, number, number] => {
      const a = (k / n) * Math.PI * 2
      return [x + Math.cos(a) * r, y + Math.sin(a) * r, 0]
    }
    m.tubo('oxido', en(i), en(i + 1), 0.018, { lados: 4 })
    // Even steps only: seven spokes for fourteen pieces of rim.
    if (i % 2 === 0) m.tubo('acero_crema', [x, y, 0], en(i), 0.006, { lados: 3 })
  }
}

/**
 * The key is handed to `escribirObjeto` and later looked up by a file's short name. If the two
 * differ, the entry falls back to the bare file name, its folder and no stages.
 */
const PERDIDOS: Record<string, Perdido> = {
  bicicleta: {
    nombre: { en: "Sabel's bicycle", es: 'La bicicleta de Sabel' },
    categoria: 'props',
    escenarios: ['camino'],
    // Hubs at a height of 0.33 and a radius of 0.33 let the wheels touch the ground at 0. The
    // frame's list repeats both hubs, so they must move together.
    dibujar(m) {
      rueda(m, -0.52, 0.33, 0.33)
      rueda(m, 0.52, 0.33, 0.33)
      const [eje, asiento, manubrio] = [
        [-0.05, 0.3, 0],
        [-0.2, 0.85, 0],
        [0.38, 0.88, 0],
      ] as const
      for (const [a, b] of [
        [eje, asiento],
        [asiento, manubrio],
        [eje, manubrio],
        [eje, [-0.52, 0.33, 0]],
        [asiento, [-0.52, 0.33, 0]],
        [manubrio, [0.52, 0.33, 0]],
      ] as const)
        m.tubo('cano_verde', [...a], [...b], 0.02, { lados: 5 })
      m.caja('tablones', -0.34, -0.1, 0.86, 0.91, -0.08, 0.08)
      m.tubo('oxido', [0.36, 0.97, -0.27], [0.36, 0.97, 0.27], 0.015, { lados: 5 })
      m.caja('cajon', 0.42, 0.72, 0.72, 0.94, -0.17, 0.17)
    },
    titulo: { en: 'The way home was longer', es: 'El regreso era más largo' },
    porque: {
      en: 'Orvek once had to ride back to the valley with the jars in a crate. It took four minutes in which nothing happened. Now a truck hunts him.',
      es: 'Orvek volvía al valle en bicicleta, con los frascos en un cajón. Eran cuatro minutos en los que no pasaba nada. Ahora lo persigue un camión.',
    },
    fuente: { en: 'The first draft of the truck road', es: 'El primer borrador del camino' },
  },
  campana: {
    nombre: { en: 'The shift bell', es: 'La campana del turno' },
    categoria: 'machines',
    escenarios: ['salina', 'bombas'],
    dibujar(m) {
      m.caja('tablones', -0.6, -0.48, 0, 2.2, -0.06, 0.06)
      m.caja('tablones', 0.48, 0.6, 0, 2.2, -0.06, 0.06)
      m.caja('tablones', -0.66, 0.66, 2.2, 2.32, -0.08, 0.08)
      m.tubo('oxido', [0, 2.2, 0], [0, 2.05, 0], 0.03, { lados: 6 })
      m.tubo('acero_crema', [0, 1.55, 0], [0, 2.05, 0], 0.3, { rb: 0.14, lados: 12, tapas: 'oxido' })
      // The bell's rim is at 1.55, so the clapper shows 0.11 below it.
      m.tubo('oxido', [0, 1.44, 0], [0, 1.56, 0], 0.06, { lados: 6, tapas: 'oxido' })
    },
    titulo: { en: 'Who rings, is heard', es: 'Quien toca, se oye' },
    porque: {
      en: 'Shooting it called every guard of the salt works. Players shot it by mistake and never learned why they died. A knock on a wall teaches the same, one guard at a time.',
      es: 'Un tiro la hacía sonar y llamaba a todos los guardias. Los jugadores le daban sin querer y nunca sabían por qué morían. Un golpe en la pared enseña lo mismo, de a un guardia.',
    },
    fuente: { en: 'Played by hand', es: 'Jugado a mano' },
  },
  escafandra: {
    nombre: { en: "The diver's helmet", es: 'La escafandra' },
    categoria: 'equipment',
    escenarios: ['torre'],
    dibujar(m) {
      m.tubo('acero_crema', [0, 0, 0], [0, 0.09, 0], 0.24, { rb: 0.2, lados: 12, tapas: 'oxido' })
      m.tubo('acero_crema', [0, 0.09, 0], [0, 0.3, 0], 0.19, { rb: 0.2, lados: 12 })
      m.tubo('acero_crema', [0, 0.3, 0], [0, 0.42, 0], 0.2, { rb: 0.08, lados: 12, tapas: 'acero_crema' })
      m.tubo('oxido', [0, 0.24, 0.17], [0, 0.24, 0.23], 0.09, { lados: 10, tapas: 'vidriado' })
      for (const x of [-1, 1])
        m.tubo('oxido', [0.17 * x, 0.25, 0.04], [0.23 * x, 0.25, 0.05], 0.06, { lados: 8, tapas: 'vidriado' })
    },
    titulo: { en: 'One breath is enough', es: 'Alcanza con una bocanada' },
    porque: {
      en: 'It gave air for the flooded stairs. Without it one looks for the valve, and that is the better minute of the tower.',
      es: 'Daba aire para la escalera inundada. Sin ella se busca la válvula, y ese es el mejor minuto de la torre.',
    },
    fuente: { en: 'Cut when the flood got its lamps', es: 'Quedó afuera cuando la crecida tuvo lámparas' },
  },
}

/** All words that could name a model: in the pack's data and in the engine's sources. */
function nombrados(p: Paquete): { palabras: Set<string>; guiones: number; fuentes: number } {
  const palabras = new Set<string>()
  const juntar = (t: string) => {
    // The slash counts as part of a word and the dot doesn't: `props/campana.glb` gives
    // `props/campana` and `glb`, but not `campana` alone. That is why the search later tries a
    // model's path and its short name.
    for (const w of t.match(/[\w/]+/g) ?? []) palabras.add(w)
  }
  const datos = p.rutas.filter(r => r.endsWith('.json'))
  for (const r of datos) juntar(new TextDecoder().decode(p.leer(r)))
  // Tests are left out, since a model that only a test names isn't used by the engine.
  const fuentes = readdirSync(FUENTES, { recursive: true, withFileTypes: true }).filter(
    f => f.isFile() && f.name.endsWith('.ts') && !f.name.endsWith('.test.ts'),
  )
  for (const f of fuentes) juntar(readFileSync(join(f.parentPath, f.name), 'utf8'))
  return { palabras, guiones: datos.filter(r => r.startsWith('guion/')).length, fuentes: fuentes.length }
}

/** Squads take their soldiers from the stage's own folder. */
const DE_CARPETA = /\/soldado\.glb$/

export function sinUsar(p: Paquete): void {
  // Comes before `modelos` is gathered, so that the lost objects can stand in the catalogue too.
  // Their names in this table don't count as uses, because only the sources under `visor/` are
  // read.
  for (const [n, { dibujar }] of Object.entries(PERDIDOS)) escribirObjeto(p, n, dibujar)
  // The words must be collected before `extras/sin_usar.json` is written: that is JSON of the pack
  // as well, and would name the very models it lists as unused.
  const { palabras, guiones, fuentes } = nombrados(p)
  const modelos = p.rutas.filter(r => r.endsWith('.glb'))
  const sueltos = modelos.filter(r => {
    const sin = r.slice(0, -4)
    const corto = sin.slice(sin.lastIndexOf('/') + 1)
    // One hit is enough to count as named, by path or by short name. For `props/campana.glb` these
    // are `props/campana` and `campana`.
    return !DE_CARPETA.test(r) && !palabras.has(sin) && !palabras.has(corto)
  })
  p.json('extras/sin_usar.json', {
    cuenta: { sin_usar: sueltos.length, catalogo: modelos.length, guiones, fuentes_c: fuentes },
    modelos: sueltos.map(archivo => {
      const corto = archivo.slice(archivo.lastIndexOf('/') + 1, -4)
      // Undefined for a model that is loose but not in the table; the fallbacks below then fill
      // its entry.
      const de = PERDIDOS[corto]
      return {
        nombre: de?.nombre ?? corto,
        archivo,
        codigo: strcode(corto).toString(16),
        categoria: de?.categoria ?? archivo.split('/')[0],
        escenarios: de?.escenarios ?? [],
        ...medidas(p.leer(archivo) ?? new Uint8Array()),
      }
    }),
    documentado: Object.values(PERDIDOS).map(({ titulo, porque, fuente }) => ({
      titulo,
      texto: porque,
      fuente,
    })),
  })
}

/** Pieces, faces and size as the model's own file tells them. */
function medidas(glb: Uint8Array) {
  // A GLB starts with 12 bytes of header and 8 of the first chunk's head. Anything shorter, such
  // as the empty array that stands in for a file that can't be read, adds no fields to the entry.
  if (glb.length < 20) return {}
  // The bytes may be a window into a larger buffer, so the view needs their offset; without it the
  // length would be read from the wrong place.
  const v = new DataView(glb.buffer, glb.byteOffset, glb.byteLength)
  const largo = v.getUint32(12, true)
  const json: unknown = JSON.parse(new TextDecoder().decode(glb.subarray(20, 20 + largo)))
  const { meshes, accessors } = registro(json)
  const accesores = lista(accessors).map(registro)
  const primitivas = lista(meshes).flatMap(m => lista(registro(m).primitives).map(registro))
  let caras = 0
  const min = [Infinity, Infinity]
  const max = [-Infinity, -Infinity]
  for (const pr of primitivas) {
    // Three indices make a triangle: a count of 36 gives 12 faces. A primitive without indices
    // finds no accessor and adds 0.
    caras += Number(accesores[Number(pr.indices)]?.count ?? 0) / 3
    // The accessor of the positions carries their bounds, so no vertex has to be read.
    const pos = accesores[Number(registro(pr.attributes).POSITION)]
    for (const i of [0, 1]) {
      min[i] = Math.min(min[i] ?? 0, Number(lista(pos?.min)[i] ?? 0))
      max[i] = Math.max(max[i] ?? 0, Number(lista(pos?.max)[i] ?? 0))
    }
  }
  const [x0 = 0, y0 = 0] = min
  const [x1 = 0, y1 = 0] = max
  // Width and height are differences of the bounds: x from -0.66 to 0.66 gives 1.32.
  return { piezas: primitivas.length, caras, ancho: x1 - x0, alto: y1 - y0 }
}

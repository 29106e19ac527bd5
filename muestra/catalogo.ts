// The catalogue of models that the player may look at, and what their motions are called. It lists what the pack really
// holds.
import { MOVIMIENTO as M } from '../visor/jefes/odrel/movimientos'
import type { Texto } from './escenarios/aporte'
import { SALA } from './museo'
import type { Paquete } from './paquete'

/**
 * English first, Spanish second: both are strings, so swapped ones compile just as well.
 */
const t = (en: string, es: string): Texto => ({ en, es })

/**
 * Models of one group share the same pair of texts. The index gets no other key for a group, so
 * the wording itself is what tells one from another.
 */
const ARCHIVO = t('The archive', 'El archivo')
const OBRA = t('The salt works', 'La salina')
const SOLDADOS = t('Hired soldiers', 'Soldados a sueldo')
const ANIMALES = t('Who lives there, too', 'Otros vecinos')
const COSAS = t('Things of that night', 'Cosas de esa noche')

/** Motions by their number in the set; the first one is what it does while it waits. */
type Movimientos = readonly (readonly [n: number, nombre: Texto])[]

interface Modelo {
  /**
   * Path within the pack, exactly as the model was written there. `leer` is asked for it, and one
   * wrong letter drops the model from the catalogue without an error.
   */
  archivo: string
  nombre: Texto
  categoria: Texto
  anims?: string
  /**
   * Left out for things without motions: the index then holds an empty object here, while a
   * missing `anims` stays missing. The numbers count within the set that `anims` names.
   */
  movimientos?: Movimientos
}

/**
 * Not sorted by number: 88 stands before 35. Whatever is added, 2 has to stay in front as the
 * waiting motion.
 */
const ORVEK: Movimientos = [
  [2, t('Standing', 'De pie')],
  [6, t('On his guard', 'Alerta')],
  [12, t('Running', 'Corriendo')],
  [16, t('Crouching', 'Agachado')],
  [19, t('Crouched run', 'Corriendo agachado')],
  [23, t('Crawling', 'Arrastrándose')],
  [26, t('Back to the wall', 'De espaldas a la pared')],
  [88, t('Knocking on the wall', 'Golpeando la pared')],
  [35, t('Three blows', 'Tres golpes')],
  [106, t('Climbing a ladder', 'Subiendo una escalera')],
  [109, t('Turning a valve', 'Girando una válvula')],
]
/**
 * Two models use this list, both with the set `enemy`, so a change here shows in both.
 */
const SOLDADO: Movimientos = [
  [0, t('On guard', 'De guardia')],
  [1, t('On his round', 'De ronda')],
  [2, t('Running', 'Corriendo')],
  [3, t('Aiming', 'Apuntando')],
  [9, t('Looking to the right', 'Mira a la derecha')],
  [12, t('Listening', 'Escucha')],
  [20, t('Asleep on his feet', 'Dormido de pie')],
]
/**
 * These numbers come from the boss's own table, so a renumbering there arrives here by itself. The
 * other lists hold bare numbers, to be changed by hand together with their sets.
 */
const ODREL: Movimientos = [
  [M.quieto, t('Leaning on his key', 'Apoyado en su llave')],
  [M.camina, t('Walking', 'Caminando')],
  [M.gira, t('Turning a valve', 'Girando una válvula')],
  [M.alza, t('Raising the key', 'Alza la llave')],
  [M.pega, t('Striking', 'Pega')],
  [M.arrodillado, t('On his knee', 'De rodillas')],
  [M.habla, t('Talking', 'Hablando')],
]
const OBRERO: Movimientos = [
  [0, t('Standing', 'De pie')],
  [1, t('Walking', 'Caminando')],
  [2, t('Taking notes', 'Anotando')],
  [3, t('Turning a valve', 'Girando una válvula')],
  [5, t('Drinking', 'Bebiendo')],
]
const JARDINERA: Movimientos = [
  [0, t('Standing', 'De pie')],
  [1, t('Walking', 'Caminando')],
  [2, t('Tending a bed', 'Cuidando un cantero')],
]
/**
 * The waiting motion is 2 here, not 0 as with the worker and the gardener.
 */
const SOLDADORA: Movimientos = [
  [2, t('Standing', 'De pie')],
  [35, t('Cutting', 'Corta')],
  [34, t('Cutting back', 'Corta de revés')],
  [47, t('The arc', 'El arco')],
]
const CORNEJA: Movimientos = [
  [0, t('Sitting', 'Posada')],
  [6, t('Flying', 'Volando')],
  [7, t('Gliding', 'Planeando')],
  [9, t('Shaking its wings', 'Sacude las alas')],
]

/**
 * The index keeps this order, less the models that the pack doesn't hold.
 */
const MODELOS: readonly Modelo[] = [
  {
    archivo: 'personajes/orvek.glb',
    nombre: t('Orvek', 'Orvek'),
    categoria: ARCHIVO,
    anims: 'orvek',
    movimientos: ORVEK,
  },
  {
    archivo: 'personajes/odrel.glb',
    nombre: t('Odrel, the foreman', 'Odrel, el capataz'),
    categoria: OBRA,
    anims: 'odrel',
    movimientos: ODREL,
  },
  {
    archivo: 'personajes/guardia.glb',
    nombre: t('Soldier', 'Soldado'),
    categoria: SOLDADOS,
    anims: 'enemy',
    movimientos: SOLDADO,
  },
  {
    archivo: 'actores/cuervo.glb',
    nombre: t('Hooded crow', 'Corneja'),
    categoria: ANIMALES,
    anims: 'crow',
    movimientos: CORNEJA,
  },
  {
    archivo: 'personajes/jardinera.glb',
    nombre: t('The gardener', 'La jardinera'),
    categoria: ARCHIVO,
    anims: 'doll_5e8f',
    movimientos: JARDINERA,
  },
  {
    archivo: 'personajes/obrero.glb',
    nombre: t('Night-shift worker', 'Obrero del turno de noche'),
    categoria: OBRA,
    anims: 'doll_870a',
    movimientos: OBRERO,
  },
  {
    archivo: 'niveles/torre/soldado.glb',
    nombre: t('Soldier of a squad', 'Soldado de escuadra'),
    categoria: SOLDADOS,
    anims: 'enemy',
    movimientos: SOLDADO,
  },
  {
    archivo: 'personajes/soldadora.glb',
    nombre: t('The old welding machine', 'La vieja soldadora'),
    categoria: ARCHIVO,
    anims: 'soldadora',
    movimientos: SOLDADORA,
  },
  { archivo: 'modelos/frasco.glb', nombre: t('Jar number 118', 'El frasco 118'), categoria: COSAS },
  { archivo: 'modelos/bomba.glb', nombre: t('Brine pump', 'Bomba de salmuera'), categoria: COSAS },
  {
    archivo: 'modelos/camion.glb',
    nombre: t('The truck with the jars', 'El camión de los frascos'),
    categoria: COSAS,
  },
  { archivo: 'modelos/farol.glb', nombre: t('Sodium lamp', 'Farol de sodio'), categoria: COSAS },
  { archivo: 'actores/baliza.glb', nombre: t('Warning lamp', 'Baliza'), categoria: COSAS },
  { archivo: 'actores/camara_cuerpo.glb', nombre: t('Camera', 'Cámara'), categoria: COSAS },
  { archivo: 'actores/tambor.glb', nombre: t('Fuel drum', 'Tambor de combustible'), categoria: COSAS },
]

/**
 * Call it once the models are in the pack: `leer` is asked now, and what is written later won't be
 * listed.
 */
export function escribirCatalogo(paquete: Paquete): void {
  // The pairs become an object with keys such as `anim 2`. The word in front matters for more than
  // looks: JavaScript puts bare whole-number keys in rising order, which would move Orvek's 35
  // before 88 and the welding machine's 34 before 35. With it they keep the order of the list, and
  // the first stays first. A number listed twice would keep its first place but take the last
  // name.
  const modelos = MODELOS.filter(m => paquete.leer(m.archivo)).map(m => ({
    ...m,
    movimientos: Object.fromEntries((m.movimientos ?? []).map(([n, nombre]) => [`anim ${n}`, nombre])),
  }))
  // `SALA` goes into the same file untouched, beside the models, so one read gives both.
  paquete.json('modelos/indice.json', { sala: SALA, modelos })
}

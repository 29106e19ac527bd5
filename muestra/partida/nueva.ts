// How the game begins: the scripts' memories at each difficulty, and what it calls its places and its players.
import { strcode } from '../../visor/comun/hash'
import { MAXIMOS } from '../../visor/inventario/datos'
import { LV } from '../../visor/partida'
import { VarsZSL } from '../../visor/vocast_zsl'
import { escenario } from '../escenarios'
import type { Texto } from '../escenarios/aporte'
import { variableDe } from '../guion/banderas'
import { AREAS, numeroArea } from '../textos/areas'
import { palabraL, VARIABLE } from './recuerdos'

const PRIMERO = 'salina'
/** −1 very easy … 3 extreme. */
const NIVELES = [-1, 0, 1, 2, 3]
const ARMAS = 10
const ITEMS = 24

/**
 * Builds one full set of script variables for each difficulty, under keys from '-1' to '3'. The
 * place and heading come from the ORVEK actor of the first stage's own level, so moving him there
 * moves the start of the game too.
 */
export function nueva() {
  const orvek = escenario(PRIMERO).nivel.actores.find(a => a.tipo === 'ORVEK')
  const m = MAXIMOS[1]
  if (!orvek || !m) throw new Error('nobody to begin with')
  const fila = (nivel: number) => {
    const v = new VarsZSL()
    // Writes the values into consecutive L words from index i on. Index 6 becomes the name
    // `$w:L000c`, because `palabraL` counts in bytes, two to a word.
    const poner = (i: number, ...valores: number[]) => {
      for (const [k, n] of valores.entries()) v.set(palabraL(i + k).var, n)
    }
    poner(LV.GameLevel, nivel)
    poner(LV.SaveArea, strcode(PRIMERO), strcode(PRIMERO), ...orvek.p)
    poner(LV.Vitality, m.vida, m.vida)
    poner(LV.Weapon, -1, -1)
    // The maxima of the weapons follow directly behind the ten slots, so `ARMAS` has to match the
    // layout in `LV`.
    poner(LV.Weapons, ...Array<number>(ARMAS).fill(-1), ...m.armas)
    poner(LV.Items, ...Array<number>(ITEMS).fill(-1))
    // Levels −1 and 0 share the first ration maximum; level 3 reads the fourth.
    poner(LV.ItemsMax, m.racion[Math.max(0, nivel)] ?? 1, m.medicina, m.calvedin)
    v.set('$w:G0002', orvek.d[1])
    v.set(VARIABLE.area.var, numeroArea(PRIMERO))
    v.set(VARIABLE.historia.var, 1)
    // Ten times the story level, as `crecer` in recuerdos.ts writes it.
    v.set(VARIABLE.progreso.var, 10)
    return v.exportar()
  }
  return {
    st: PRIMERO,
    historial: [],
    niveles: Object.fromEntries(NIVELES.map(n => [String(n), fila(n)])),
  }
}

const t = (en: string, es: string): Texto => ({ en, es })

/** Easy, normal, hard, extreme. The first rule that holds gives the group. */
const RANGOS = [
  {
    max: { alertas: 0, muertes: 0, continues: 0 },
    nombres: [
      t('MIST', 'NIEBLA'),
      t('NIGHT WIND', 'VIENTO NOCTURNO'),
      t('MOONLIGHT', 'LUNA LLENA'),
      t('NOBODY', 'NADIE'),
    ],
  },
  {
    max: { muertes: 0 },
    nombres: [t('SEED', 'SEMILLA'), t('SEEDLING', 'BROTE'), t('VINE', 'PARRA'), t('OLD OAK', 'ROBLE VIEJO')],
  },
  {
    max: { alertas: 3, continues: 3 },
    nombres: [
      t('EGRET', 'GARCETA'),
      t('FLAMINGO', 'FLAMENCO'),
      t('HERON', 'GARZA'),
      t('NIGHT HERON', 'MARTINETE'),
    ],
  },
  {
    min: { muertes: 20 },
    nombres: [
      t('FLOOD', 'DILUVIO'),
      t('BURST PIPE', 'TUBO ROTO'),
      t('BOILER', 'CALDERA'),
      t('RED VALVE', 'VALVULA ROJA'),
    ],
  },
  {
    nombres: [
      t('SALT MINER', 'SALINERO'),
      t('PUMP HAND', 'PEON DE BOMBAS'),
      t('MECHANIC', 'MECANICO'),
      t('FOREMAN', 'CAPATAZ'),
    ],
  },
]

/**
 * Bit n counted from byte 0xb0: flag(0) is bit 1408, flag(16) is bit 1424.
 */
const flag = (n: number) => variableDe(0xb0 * 8 + n).var

/**
 * `grupo` is an index into the flattened `rangos`: the third rule has 8, where EGRET stands. So
 * each rule needs exactly four names, and the rule without limits has to stay last.
 */
export const tablas = () => ({
  areas: Object.values(AREAS).map(a => a.en),
  rangos: RANGOS.flatMap(r => r.nombres),
  reglas: RANGOS.map(({ max, min }, i) => ({ grupo: i * 4, max, min })),
  briefing: { l: flag(16), z: flag(17), f: Array.from({ length: 16 }, (_, n) => flag(n)) },
})

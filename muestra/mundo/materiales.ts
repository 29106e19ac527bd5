// What the stages' boxes are made of: a texture for each side, and what a step on it sounds like.
import { parecido } from '../revisar/parecido'
import type { NombreTextura } from '../texturas'
import type { Material } from './bloques'

/** Floor attributes: the sound of steps. */
export const PISO = { piedra: 0, metal: 1, sal: 2, agua: 3 } as const

const liso = (t: NombreTextura, atr: number, propia = false): Material => ({
  arriba: t,
  lados: t,
  abajo: t,
  atr,
  ...(propia ? { propia } : {}),
})

export const MATERIALES = {
  // Ground
  sal: { arriba: 'sal', lados: 'tierra', abajo: 'tierra', atr: PISO.sal },
  sal_gris: { arriba: 'sal_gris', lados: 'tierra', abajo: 'tierra', atr: PISO.sal },
  tierra: liso('tierra', PISO.sal),
  ripio: { arriba: 'ripio', lados: 'tierra', abajo: 'tierra', atr: PISO.sal },
  /** Under shallow brine. */
  salmuera: { arriba: 'salmuera', lados: 'hormigon_marea', abajo: 'hormigon', atr: PISO.agua },
  /** White pan: crystals on the floor, concrete round it. */
  salar: { arriba: 'sal', lados: 'hormigon_marea', abajo: 'hormigon', atr: PISO.sal },
  madera: liso('tablones', PISO.metal),
  // Buildings
  hormigon: { arriba: 'losas', lados: 'hormigon', abajo: 'hormigon', atr: PISO.piedra },
  mojado: { arriba: 'mojado', lados: 'hormigon_marea', abajo: 'mojado', atr: PISO.agua },
  ladrillo: { arriba: 'hormigon', lados: 'ladrillo', abajo: 'hormigon', atr: PISO.piedra },
  revoque: { arriba: 'hormigon', lados: 'revoque', abajo: 'revoque', atr: PISO.piedra },
  chapa: { arriba: 'piso_metal', lados: 'chapa', abajo: 'oxido', atr: PISO.metal },
  techo: { arriba: 'chapa_roja', lados: 'oxido', abajo: 'tablones', atr: PISO.metal },
  acero: { arriba: 'piso_metal', lados: 'acero_azul', abajo: 'oxido', atr: PISO.metal },
  ducto: liso('acero_crema', PISO.metal),
  /** Rooms: what a hollow lays bare. Glazed brick below, because walls get wet here. */
  maquinas: {
    arriba: 'losas',
    lados: 'ladrillo',
    abajo: 'hormigon',
    zocalo: { alto: 1.5, textura: 'vidriado' },
    atr: PISO.piedra,
  },
  oficina: {
    arriba: 'baldosa',
    lados: 'revoque',
    abajo: 'revoque',
    zocalo: { alto: 1, textura: 'vidriado' },
    atr: PISO.piedra,
  },
  archivo: {
    arriba: 'tablones',
    lados: 'revoque',
    abajo: 'tablones',
    zocalo: { alto: 1, textura: 'tablones' },
    atr: PISO.metal,
  },
  /** The same place by day, and at peace. */
  lectura: {
    arriba: 'parquet',
    lados: 'cal',
    abajo: 'cal',
    zocalo: { alto: 1.1, textura: 'zocalo' },
    atr: PISO.piedra,
  },
  fichero: { arriba: 'tablones', lados: 'fichero', abajo: 'tablones', atr: PISO.metal, propia: true },
  roble: liso('parquet', PISO.metal),
  cal: liso('cal', PISO.piedra),
  hierro: liso('oxido', PISO.metal),
  foso: { arriba: 'mojado', lados: 'hormigon', abajo: 'hormigon', atr: PISO.agua },
  pasarela: { arriba: 'piso_metal', lados: 'franja', abajo: 'oxido', atr: PISO.metal },
  /** The glasshouse: whitewashed against the moon, glazed where it is hosed down. */
  invernadero: {
    arriba: 'losas',
    lados: 'encalado',
    abajo: 'hormigon',
    zocalo: { alto: 0.9, textura: 'vidriado' },
    atr: PISO.piedra,
  },
  encalado: liso('encalado', PISO.piedra),
  cantero: { arriba: 'tierra_negra', lados: 'encalado', abajo: 'hormigon', atr: PISO.sal },
  /** Racks of labelled jars. */
  estante: { arriba: 'tablones', lados: 'frascos', abajo: 'tablones', atr: PISO.metal, propia: true },
  camara_fria: { arriba: 'hielo', lados: 'azulejo', abajo: 'azulejo', atr: PISO.sal },
  /** Sabel's loft: boards all round, and what she has built in it. */
  desvan: { arriba: 'tablones', lados: 'tabla_lisa', abajo: 'tablones', atr: PISO.metal },
  // Things
  cajon: liso('cajon', PISO.metal, true),
  cajon_verde: liso('cajon_verde', PISO.metal, true),
  armario: liso('acero_verde', PISO.metal, true),
  maquina: { arriba: 'acero_verde', lados: 'maquina', abajo: 'oxido', atr: PISO.metal, propia: true },
  franja: liso('franja', PISO.metal),
} satisfies Record<string, Material>

export type NombreMaterial = keyof typeof MATERIALES

/** Complains where the name is written: its box is cut much later. */
export function materialDe(m: NombreMaterial | Material): Material {
  if (typeof m !== 'string') return m
  const material: Material | undefined = MATERIALES[m]
  if (!material) throw new Error(`no material is called "${m}"${parecido(m, Object.keys(MATERIALES))}`)
  return material
}

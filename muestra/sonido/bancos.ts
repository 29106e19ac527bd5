// Which instruments lie in which sample bank. Banks that are loaded together keep to slots and addresses of
// their own.
import { banco, type Instrumento, numerar } from './banco'
import { FUENTES, FUENTES_AVES } from './fuentes'
import { INSTRUMENTOS, TAMBORES } from './instrumentos'
import { VOCES, VOCES_ORVEK } from './voces'

/** Where a drum note finds its instrument. */
const RANURA_TAMBORES = 0x4f
const RANURA_FUENTES = Object.keys(INSTRUMENTOS).length
const RANURA_ORVEK = RANURA_TAMBORES + TAMBORES.length
const RANURA_GUARDIAS = 0x80
const RANURA_ESCENARIO = 0xa0
const RAM = 0x80000

const fuentes = Object.values(FUENTES)
if (RANURA_FUENTES + fuentes.length > RANURA_TAMBORES) throw new Error('the drums have no room')

const residentes: (Instrumento | undefined)[] = [...Object.values(INSTRUMENTOS), ...fuentes]
residentes.length = RANURA_TAMBORES
residentes.push(...TAMBORES, ...Object.values(VOCES_ORVEK))

/** Instrument numbers of all that effects are made of. */
export const F = {
  ...numerar(INSTRUMENTOS, 0),
  ...numerar(FUENTES, RANURA_FUENTES),
  ...numerar(VOCES_ORVEK, RANURA_ORVEK),
  ...numerar(VOCES, RANURA_GUARDIAS),
  ...numerar(FUENTES_AVES, RANURA_ESCENARIO),
}
export type Fuente = keyof typeof F

export const instrumentoDe: Record<Fuente, Instrumento> = {
  ...INSTRUMENTOS,
  ...FUENTES,
  ...VOCES_ORVEK,
  ...VOCES,
  ...FUENTES_AVES,
}

/** Bank files by name. */
export function construirBancos(): Record<string, Uint8Array> {
  const residente = banco(residentes, 0, 0)
  const guardias = banco(Object.values(VOCES), RANURA_GUARDIAS, residente.fin)
  const aves = banco(Object.values(FUENTES_AVES), RANURA_ESCENARIO, guardias.fin)
  if (aves.fin > RAM) throw new Error(`sample memory is full: ${aves.fin} of ${RAM} bytes`)
  return { residente: residente.bytes, guardias: guardias.bytes, aves: aves.bytes }
}

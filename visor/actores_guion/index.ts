// What a stage's script makes by itself: gas in the air, floors that come and go, panels, a pit, a freight lift, a
// place that catches the eye. The props' manager builds and steps them like its own.
import { type ClaseExtra, sumarClases } from '../actores_extra'
import { EfectoGas } from './efecto_gas'
import { FindTrap } from './find_trap'
import { Montacargas } from './montacargas'
import { Panel2 } from './panel'
import { PisoDinamico } from './piso_dinamico'
import { Trampilla } from './trampilla'

export const CLASES_GUION = {
  GASEFFECT: EfectoGas,
  DYNFLOOR: PisoDinamico,
  PANEL2: Panel2,
  DMYFLOOR: Trampilla,
  LIFT: Montacargas,
  FINDTRAP: FindTrap,
} satisfies Record<string, ClaseExtra>
export type TipoGuion = keyof typeof CLASES_GUION
export const TIPOS_GUION: readonly string[] = Object.keys(CLASES_GUION)

sumarClases(CLASES_GUION)

export { type ContextoMensajesExtra, existe, type ManejadorExtra, manejadorMensajesExtra } from './mensajes'

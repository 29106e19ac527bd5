// The headset's own settings: one home, read at any moment without touching the browser's storage.
import { GUARDADA } from '../../comun/guardadas'
import { guardar, leer, leerSi } from '../../comun/preferencias'

/** Where each flag is stored, and how it stands before the player has chosen. */
const FLAGS = {
  /** He plays sitting down. */
  sentado: ['hw_vrsentado', false],
  /** Scenes are watched from inside; else on a floating screen. */
  cine: [GUARDADA.vrcine.clave, GUARDADA.vrcine.deFabrica],
  /** Scenes from inside are seen with the player character's eyes. */
  ojos: ['hw_vrcine_ojos', false],
  /** The wrist radar turns with the player; else north is up. */
  radar: ['hw_vrradar', true],
  /** Hands and arms of the character in place of the controllers. */
  manos: ['hw_vrmanos', false],
  /** The character's body below one's own eyes. */
  cuerpo: ['hw_vrcuerpo', false],
  /** A real punch counts. */
  golpe: ['hw_vrgolpe', false],
  /** The move stick turns in place of stepping aside. */
  tanque: ['hw_vrtanque', false],
  /** The game reads the controller as plugged into the second port. */
  puerto2: ['hw_puerto2', false],
} satisfies Record<string, [clave: string, deFabrica: boolean]>

export type FlagVR = keyof typeof FLAGS
const claves = Object.keys(FLAGS) as FlagVR[]

/** Flags that are always written together, so that a page which knows none of them finds all. */
const JUNTOS: readonly FlagVR[] = ['radar', 'sentado', 'cine']

const leerFlag = (k: FlagVR): boolean => leerSi(FLAGS[k][0], FLAGS[k][1])

const valores = Object.fromEntries(claves.map(k => [k, leerFlag(k)])) as Record<FlagVR, boolean>
export const vr: Readonly<Record<FlagVR, boolean>> = valores

/** Called after any of them has changed. */
export const alCambiarVR: (() => void)[] = []

export function ponerVR(k: FlagVR, si: boolean): void {
  valores[k] = si
  for (const j of JUNTOS.includes(k) ? JUNTOS : [k]) guardar(FLAGS[j][0], valores[j] ? '1' : '0')
  for (const f of alCambiarVR) f()
}

/** Fine settings before the player has touched them. */
export const AJUSTES_FABRICA = {
  /** The homing launcher locks on this many times more loosely than on the screen. */
  harpool: 3,
  /** How long a wheel stays turned in the fight with Odrel, s; 0 turns the help off. */
  cruce: 2,
  /** Hints in that fight. */
  halvard: 1,
  /** Speed of a hand that punches, m/s. */
  golpe: 2.4,
  /** How far behind the eyes the hips of one's own body are, m. */
  cuerpo: 0.3,
  /** Size of the scope's window. */
  mira: 1,
}
export type AjusteVR = keyof typeof AJUSTES_FABRICA

const leerAjuste = (k: AjusteVR): number => {
  const v = Number.parseFloat(leer(`hw_aj_${k}`, ''))
  return Number.isFinite(v) ? v : AJUSTES_FABRICA[k]
}

export const AJ: Record<AjusteVR, number> = { ...AJUSTES_FABRICA }
for (const k of Object.keys(AJ) as AjusteVR[]) AJ[k] = leerAjuste(k)

export function ponerAjuste(k: AjusteVR, v: number): void {
  AJ[k] = v
  guardar(`hw_aj_${k}`, String(v))
  for (const f of alCambiarVR) f()
}

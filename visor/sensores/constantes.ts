// Numbers that all security devices share.
import { PALABRA } from '../comun/palabras'
import type { ParedZqc } from '../comun/tipos_nivel'

/** Effects of the stage's sound bank. */
export const SE = {
  BARRIDO: 94,
  LENTE: 95,
  TRABADA: 109,
  /** The "!" alarm. */
  SORPRESA: 83,
  TIRO_GUNCAM: 46,
  CHISPAS: 59,
  EXPLOSION: 41,
  REBOTE_FUERTE: 40,
  REBOTE: 39,
  ITEM: 22,
  LLENO: 11,
  DAÑO1: 24,
  DAÑO2: 25,
} as const

/** Walls that carry one of these bits don't stand in the way: of all, of a camera's view, of shrapnel. */
export const MASCARA = { ninguna: 0, vista: 0x2, esquirlas: 0x4 } as const satisfies Record<
  string,
  ParedZqc['flags']
>

/** What scripts say to devices, besides the names that everybody knows. */
export const MSJ = {
  CON_SONIDO: PALABRA.SOUND_ON,
  SIN_SONIDO: PALABRA.SOUND_OFF,
  VE: PALABRA.VE,
  CIEGA: PALABRA.CIEGA,
  SIGUE: PALABRA.VIGILA,
  PARA: PALABRA.QUIETA,
  RAYO_APARECE: PALABRA.RAYO_APARECE,
  RAYO_SE_VA: PALABRA.RAYO_SE_VA,
} as const

/** Colours of a device's lamp: all is well, it sees somebody, it searches. */
export type Rgb = [r: number, g: number, b: number]
export const LED = {
  verde: [0, 255, 0],
  rojo: [255, 0, 0],
  amarillo: [255, 255, 0],
  negro: [0, 0, 0],
} as const satisfies Record<string, Readonly<Rgb>>

/** Half the side of the box in which a shot or a blast meets a device, mm. */
export const MEDIO = 300

/** Models below `assets/`: what turns, then the arm that holds it. */
export const MODELOS: Readonly<Record<string, readonly [cuerpo: string, brazo?: string] | undefined>> = {
  CAMERA: ['actores/camara_cuerpo.glb', 'actores/camara_brazo.glb'],
  CAMERA2: ['actores/camara_cuerpo.glb', 'actores/camara_brazo.glb'],
  CAMERAGUN: ['actores/guncam_cuerpo.glb', 'actores/guncam_brazo.glb'],
  FENNICK: ['actores/fennick.glb'],
}

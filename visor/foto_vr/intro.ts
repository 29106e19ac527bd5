// The first four seconds of a session: the way in, the doll's face, and back to where the player stands.
import { Vector3 } from 'three'
import type { Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { VistaSet } from './camara'
import type { SesionFoto } from './sesion'
import type { BloqueFoto } from './tipos'

/** Ticks: all of it, until the doll is shown, and until the camera leaves her. */
export const INTRO = 120
const FRENTE = 30
const VUELVE = 60

const ZOOM = { lejos: 0x7000, normal: 320 } as const
/** Half the field of view at the normal zoom. */
const MEDIO = Math.tan((21.1 * Math.PI) / 180)
export const FOV = 42.2

interface Corte {
  t: number
  ojo: Punto3
  mira: Punto3
}

/** From outside, on the closed doors. */
const PUERTAS: Corte = { t: 0, ojo: [0, 1100, 31_500], mira: [0, 1500, 25_000] }

/** Shots before the doll's face, by the intro's way. The plain one has a single long look. */
const CORTES: Readonly<Record<BloqueFoto['intro'], readonly Corte[]>> = {
  0: [],
  1: [
    PUERTAS,
    { t: 7, ojo: [900, 180, 1100], mira: [0, 420, 0] },
    { t: 15, ojo: [-1300, 1250, 700], mira: [0, 1050, 0] },
    { t: 22, ojo: [700, 2300, 1300], mira: [0, 1450, 0] },
  ],
  2: [PUERTAS, { t: 15, ojo: [0, 6500, 5200], mira: [0, 700, 0] }],
}
const QUIETA: Corte = { t: 0, ojo: [0, 0, 28_000], mira: [0, 0, 26_000] }
const CARA: Readonly<Record<BloqueFoto['intro'], Punto3>> = {
  0: [0, 1500, 500],
  1: [0, 1100, 430],
  2: [0, 1500, 500],
}
/** So far before her eye the camera looks. */
const DELANTE = 2000

export interface TomaIntro {
  /** Metres. */
  pos: Vector3
  mira: Vector3
  /** Vertical, in degrees. */
  fov: number
}

const toma: TomaIntro = { pos: new Vector3(), mira: new Vector3(), fov: FOV }

const fovDe = (zoom: number): number => (2 * Math.atan((MEDIO * ZOOM.normal) / zoom) * 180) / Math.PI

/** The picture at a tick. The answer is reused. */
export function tomaIntro(i: number, modo: BloqueFoto['intro'], juego: VistaSet): TomaIntro {
  const { pos, mira } = toma
  toma.fov = FOV
  if (i < FRENTE) {
    let corte = QUIETA
    for (const c of CORTES[modo]) if (c.t <= i) corte = c
    pos.fromArray(corte.ojo).multiplyScalar(MM)
    mira.fromArray(corte.mira).multiplyScalar(MM)
    return toma
  }
  pos.fromArray(CARA[modo])
  mira.copy(pos).z -= DELANTE
  if (i < VUELVE) {
    const k = (i - FRENTE) / (VUELVE - FRENTE)
    toma.fov = fovDe(ZOOM.lejos + (ZOOM.normal - ZOOM.lejos) * k)
  } else {
    const k = Math.min(1, (i - VUELVE) / (INTRO - VUELVE))
    pos.lerp(v.fromArray(juego.ojo), k)
    mira.lerp(v.fromArray(juego.mira), k)
  }
  pos.multiplyScalar(MM)
  mira.multiplyScalar(MM)
  return toma
}

const v = new Vector3()

const SE = { CORTE: 0xb1, CARA: 0xb2 } as const
/** Ticks of the flash at a cut. */
const FLASH: Readonly<Record<BloqueFoto['intro'], number>> = { 0: 0, 1: 8, 2: 16 }
const FLASH_CARA = 32

/** What happens at this tick: she looks at whoever photographs her. */
export function sucesosIntro(s: SesionFoto): void {
  const { intro } = s.op.foto
  const i = s.fi
  if (i === FRENTE) {
    s.destellar(FLASH_CARA)
    s.op.sonar(intro === 0 ? SE.CARA : SE.CORTE)
    s.mirar(1, 2, s.camaraIntro().pos)
  } else if (CORTES[intro].some(c => c.t === i)) {
    s.destellar(FLASH[intro])
    s.op.sonar(SE.CORTE)
    s.mirar(1, 4, s.camaraIntro().pos)
  }
}

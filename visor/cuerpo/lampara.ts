// Which lamp throws a character's shadow, and how dark: chosen anew in every frame, and changed gently.
import { Vector3 } from 'three'
import type { Luz, LuzNivel } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'

/** Light that throws one character's shadow; kept with the character. */
export interface LuzPersonaje {
  /** From the lamp towards the character. */
  dir: Vector3
  /** Darkness of the shadow, 0..1. */
  fuerza: number
}

/** Lamps that are tried before the stage's own direction is taken. */
const INTENTOS = 4
/** A lamp at body height still throws the shadow to the floor. */
const MIN_CAIDA = -0.3
const FUERZA = { base: 0.3, mas: 0.45, llena: 0.6, sinLampara: 0.4 } as const
const RITMO = 4 // per second

const mejores: (Luz | null)[] = new Array(INTENTOS).fill(null)
const brillos = new Float64Array(INTENTOS)
const lampara = new Vector3()
const dir = new Vector3()

/** Fills `mejores` with the strongest lamps at a point in mm, the strongest first. */
function ordenar(luces: readonly Luz[], x: number, y: number, z: number): void {
  mejores.fill(null)
  brillos.fill(0)
  for (const l of luces) {
    // A lamp reaches no further than its box.
    const radio = l[3]
    const caja = l[4]
    const dx = Math.abs(x - l[0])
    const dy = Math.abs(y - l[1])
    const dz = Math.abs(z - l[2])
    if (dx > caja || dy > caja || dz > caja || radio <= 0) continue
    const d = Math.sqrt(dx * dx + dy * dy + dz * dz) || 1
    const c = ((Math.max(l[5], l[6], l[7]) / 255) * Math.max(0, 2 * radio - d)) / radio
    if (c <= brillos[INTENTOS - 1]) continue
    let i = INTENTOS - 1
    for (; i > 0 && brillos[i - 1] < c; i--) {
      brillos[i] = brillos[i - 1]
      mejores[i] = mejores[i - 1]
    }
    brillos[i] = c
    mejores[i] = l
  }
}

/** Leaves the direction of the light in `dir` and answers its strength. */
function elegir(
  centro: Vector3,
  luz: LuzNivel | null,
  dirBase: Vector3,
  tapada: (lampara: Vector3, centro: Vector3) => boolean,
): number {
  if (luz) {
    ordenar(luz.luces, centro.x / MM, centro.y / MM, centro.z / MM)
    for (let i = 0; i < INTENTOS; i++) {
      const l = mejores[i]
      if (!l) break
      lampara.set(l[0] * MM, l[1] * MM, l[2] * MM)
      if (tapada(lampara, centro)) continue
      dir.subVectors(centro, lampara)
      if (dir.length() < MM) dir.set(0, -1, 0)
      dir.normalize()
      if (dir.y > MIN_CAIDA) {
        dir.y = MIN_CAIDA
        dir.normalize()
      }
      return FUERZA.base + FUERZA.mas * Math.min(1, brillos[i] / FUERZA.llena)
    }
  }
  dir.copy(dirBase)
  return FUERZA.sinLampara
}

/**
 * Brings a character's light up to date; `centro` in metres, `dirBase` where no lamp reaches him. Null as
 * state starts one.
 */
export function luzDePersonaje(
  estado: LuzPersonaje | null,
  centro: Vector3,
  luz: LuzNivel | null,
  dirBase: Vector3,
  dt: number,
  tapada: (lampara: Vector3, centro: Vector3) => boolean,
): LuzPersonaje {
  const fuerza = elegir(centro, luz, dirBase, tapada)
  if (!estado) return { dir: dir.clone(), fuerza }
  const k = Math.min(1, RITMO * dt)
  estado.dir.lerp(dir, k)
  // Halfway between opposite lamps there is no direction.
  if (estado.dir.lengthSq() < 1e-6) estado.dir.copy(dir)
  estado.dir.normalize()
  estado.fuerza += (fuerza - estado.fuerza) * k
  return estado
}

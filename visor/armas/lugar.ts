// Where people, walls and floors are, and what the rules tell the weapons.
import { type Intersection, type Object3D, Vector3 } from 'three'
import type { Guardia } from '../juego'
import type { Armas } from './armas'
import { centrar } from './modelos'
import type { Golpe } from './tipos'

const ORIGEN = new Vector3()

export const posOrvek = ({ ctx, juego }: Armas): Vector3 =>
  ctx.rig?.position ?? juego?.ctx.rig.position ?? ORIGEN

export const guardias = ({ juego }: Armas): Guardia[] =>
  juego?.activos().filter(g => g.accion !== 'muerto' && g.accion !== 'cuelloRoto') ?? []

export function centroGuardia(armas: Armas, g: Guardia, p = new Vector3()): Vector3 {
  return p.copy(g.o.position).setY(armas.pies(g) + 0.9 * (g.escala || 1))
}

/** Where the stage has no floor, things stay as high as the player stands. */
export const piso = ({ juego, ctx }: Armas, p: Vector3): number =>
  juego?.alturaPiso(p.x, p.z, p.y + 0.3) ??
  ctx.piso?.(p) ??
  (ctx.rig ?? juego?.ctx.rig ?? null)?.position.y ??
  0

const cruces: Intersection[] = []

export function pared(
  { juego }: Armas,
  o: Vector3,
  d: Vector3,
  lejos: number,
  malla: Object3D | null = juego?.vista ?? null,
): Golpe | null {
  if (!juego || !malla) return null
  const { ray } = juego
  cruces.length = 0
  ray.set(o, d)
  ray.far = lejos
  ray.intersectObject(malla, false, cruces)
  ray.far = Number.POSITIVE_INFINITY
  return cruces[0] ?? null
}

/** Normal of a wall that was met along `d`, out of the side that was hit; false when it has none. */
export function normalDe({ face, object }: Golpe, d: Vector3, n: Vector3): boolean {
  if (!face) return false
  n.copy(face.normal).transformDirection(object.matrixWorld)
  if (n.dot(d) > 0) n.negate()
  return true
}

/** Things keep so far from a wall; m. */
const ANTES = 0.1
const v = new Vector3()

/** How far ahead of him, at most `lejos`, a thing can be put at this height: before a wall, not in it. */
export function delante(armas: Armas, f: Vector3, lejos: number, alto: number): number {
  v.copy(armas.posOrvek()).y += alto
  const golpe = armas.pared(v, f, lejos + ANTES, armas.juego?.paredCol)
  return golpe ? Math.max(0, golpe.distance - ANTES) : lejos
}

/** The horizontal way of an aim. */
export function llano(d: Vector3, f: Vector3): Vector3 {
  f.copy(d).setY(0)
  return f.lengthSq() < 1e-12 ? f.set(0, 0, -1) : f.normalize()
}

// ---------------------------------------------------------------- what the rules tell

export function conectarJuego(armas: Armas): (() => void)[] {
  const { juego } = armas
  if (!juego) return []
  const ganchos = {
    alDañoOrvek: () => armas.alDañoOrvek(),
    alCajaPateada: (g: Guardia) => armas.cajaVuela(g),
    modeloArma: (k: string) =>
      armas.modelo(k === 'granada' ? 'GRENADE' : k, () => armas.bolita(0x3a4a2a, 0.05), centrar),
    alExplosionVisual: (p: Vector3) => armas.visualExplosion(p),
  }
  Object.assign(juego, ganchos)
  const soltar = <K extends keyof typeof ganchos>(k: K) => {
    // Somebody may have put his own in its place.
    if (juego[k] === ganchos[k]) delete juego[k]
  }
  return [() => (Object.keys(ganchos) as (keyof typeof ganchos)[]).forEach(soltar)]
}

const aim = { o: new Vector3(), d: new Vector3() }

export function alDañoOrvek(armas: Armas): void {
  if (armas.granadaMano) {
    const m = armas.ctx.mira?.()
    if (m) {
      aim.o.copy(m.o)
      aim.d.copy(m.d)
    } else {
      aim.o.copy(armas.posOrvek()).y += 1.2
      aim.d.set(0, 0, -1)
    }
    armas.tirarGranada(aim.o, aim.d, true)
  }
  if (armas.misil) armas.misil.perdido = true
}

// The player's grip reaches characters, too: grab, squeeze, let go and throw of the rules are wrapped once, and each
// wrapper leaves to the rules whatever concerns no character.
import { Vector3 } from 'three'
import { nombreDe } from '../controles'
import { type Accion, type Guardia, sonido, VIB } from '../juego'
import { personajeDe } from './balas'
import type { Personaje } from './personaje'
import type { Sistema } from './sistema'

/** How a character is taken, as he is told. */
export const CAPTURA = { cuello: 0, tirado: 0x24 } as const
/** What the player does to the one he holds. */
export const AGARRE = { nada: 0, tenido: 0x7, arrastrado: 0xd, apretado: 0x26, cuello: 0x27 } as const

/** The player's motions: throw to the right and left, squeeze, break the neck; and their ticks. */
const CLIP = { derecha: 36, izquierda: 37, aprieta: 38, cuello: 39 } as const
const DURA = { tira: 22, cuello: 56 } as const
/** Squeezes that break a neck. */
const MORTAL = 10
/** Reach of a hand on each axis, and in height; m. A hair more than told, for rounding. */
const MANO = 0.8 + 1e-6
const MANO_ALTO = 0.9
/** Height at which a wall between two people counts, m. */
const PECHO = 1
/** In Spanish and English, with the button that goes on with it. */
const tenerla = (b: string) =>
  [
    `AGARRADA: ${b} VARIAS VECES LA AHORCA (10 LE ROMPEN EL CUELLO); MANTENÉ Y MOVETE PARA ARRASTRARLA`,
    `GRABBED: ${b} AGAIN AND AGAIN CHOKES HER (10 BREAK HER NECK); HOLD AND MOVE TO DRAG HER`,
  ] as const

/** Rules objects whose grip reaches characters already. */
const enganchados = new WeakSet<object>()

export function engancharAgarre(sis: Sistema): void {
  const { J } = sis
  if (enganchados.has(J)) return
  enganchados.add(J)

  const agarrar = J.agarrar
  J.agarrar = () => {
    const c = candidatoAgarre(sis)
    return c && c.d <= distGuardiaAgarre(sis) ? agarrarPersonaje(sis, c.p) : agarrar.call(J)
  }
  const apretar = J.apretar
  J.apretar = () => {
    const p = agarradoMio(sis)
    if (p) apretarPersonaje(sis, p)
    else apretar.call(J)
  }
  const soltar = J.soltar
  J.soltar = () => {
    const p = agarradoMio(sis)
    if (!p) {
      soltar.call(J)
      return
    }
    J.agarrado = null
    sis.log('suelta', { tipo: p.actor.tipo })
  }
  const tirarGuardia = J.tirarGuardia
  J.tirarGuardia = () => tirarPersonaje(sis) || tirarGuardia.call(J)
}

// ---------------------------------------------------------------- who is in reach

const a = new Vector3()
const b = new Vector3()

/** How far the hand has to reach on the ground, m; Infinity when it can't. */
function alcance({ J }: Sistema, q: Vector3): number {
  const o = J.ctx.rig.position
  const d = Math.max(Math.abs(q.x - o.x), Math.abs(q.z - o.z))
  if (d > MANO || Math.abs(q.y - o.y) > MANO_ALTO) return Infinity
  a.copy(o).y += PECHO
  b.copy(q).y += PECHO
  return J.libre(a, b) ? d : Infinity
}

export function candidatoAgarre(sis: Sistema): { p: Personaje; d: number } | null {
  let mejor: { p: Personaje; d: number } | null = null
  for (const p of sis.personajes) {
    if (!p.vivo || !p.o || p.capturable?.() !== true) continue
    const d = alcance(sis, p.o.position)
    if (d < (mejor?.d ?? Infinity)) mejor = { p, d }
  }
  return mejor
}

const INAGARRABLES: ReadonlySet<Accion> = new Set<Accion>([
  ...(['muerto', 'cuelloRoto', 'piso', 'cae', 'soltado', 'levanta', 'agarrado'] as const),
])

/** Distance of the soldier whom the rules would take, so that nobody takes the grab from a nearer one. */
export function distGuardiaAgarre(sis: Sistema): number {
  let cerca = Infinity
  for (const g of sis.J.ctx.guardias) {
    if (!g.o || g.inactivo || g.borrado || INAGARRABLES.has(g.accion)) continue
    cerca = Math.min(cerca, alcance(sis, g.o.position))
  }
  return cerca
}

// ---------------------------------------------------------------- the grip itself

/** The character whom the player holds. */
export const agarradoMio = (sis: Sistema): Personaje | null => personajeDe(sis, sis.J.agarrado)

export function agarrarPersonaje(sis: Sistema, p: Personaje): true {
  const { J } = sis
  J.agarrado = p.proxy
  J.ov.tSin = J.ov.tSuelto = 0
  J.ov.accion = { clip: CLIP.aprieta, t: 0 }
  p.golpesAgarre = 0
  p.faint--
  p.capturar?.(CAPTURA.cuello, sis.dirOrvekRot())
  sonido('golpe')
  sis.log('agarra', { tipo: p.actor.tipo })
  J.ctx.aviso?.(...tenerla(nombreDe('cuadrado')))
  return true
}

/** His life isn't touched: he reads the outcome himself. */
export function apretarPersonaje(sis: Sistema, p: Personaje): void {
  const { J } = sis
  p.golpesAgarre++
  p.faint--
  J.ov.tSin = 0
  J.ov.accion = { clip: CLIP.aprieta, t: 0 }
  if (p.golpesAgarre < MORTAL) return
  J.agarrado = null
  J.ov.accion = { clip: CLIP.cuello, t: 0, dur: DURA.cuello }
  sonido('cuello')
  J.vibrar(VIB.cuello)
  sis.log('cuello', { tipo: p.actor.tipo })
}

/** What the player does to him now: one of `AGARRE`. */
export function accionAgarre(sis: Sistema, p: Personaje): number {
  const { ov } = sis.J
  if (ov.accion?.clip === CLIP.cuello) return AGARRE.cuello
  if (agarradoMio(sis) !== p) return AGARRE.nada
  if (ov.accion?.clip === CLIP.aprieta) return AGARRE.apretado
  return ov.cuadrado && ov.mov ? AGARRE.arrastrado : AGARRE.tenido
}

const frente = new Vector3()

/** False when nobody before the player is a character that can be thrown. */
function tirarPersonaje(sis: Sistema): boolean {
  const { J } = sis
  const o = J.ctx.rig.position
  const yaw = J.ctx.yawOrvek?.() ?? 0
  frente.set(-Math.sin(yaw), 0, -Math.cos(yaw))
  const g: Guardia | null = J.guardiaGolpe(o, frente, 0.2, 1, 0.8)
  const p = personajeDe(sis, g)
  if (!g || p?.capturable?.() !== true) return false
  const lado = (g.o.position.x - o.x) * frente.z - (g.o.position.z - o.z) * frente.x
  J.ov.accion = { clip: lado > 0 ? CLIP.derecha : CLIP.izquierda, t: 0, dur: DURA.tira }
  p.capturar?.(CAPTURA.tirado, sis.dirOrvekRot())
  sis.log('tira', { tipo: p.actor.tipo })
  return true
}

// The guided missile: slow while it is steered, fast straight on, and lost when nobody can reach it.
import { CylinderGeometry, Mesh, Vector3 } from 'three'
import { randS } from '../comun/azar'
import { WP } from '../comun/equipo'
import { RUIDO } from '../comun/ruidos'
import { ANG, FPS } from '../comun/unidades'
import { difSigno, direccionDe } from '../juego'
import type { Armas } from './armas'
import { BLAST, RETROCESO, SE_ARMA } from './constantes'
import { gatilloVacio } from './fuego'
import { hacer } from './gatillo'
import { delante, llano } from './lugar'
import { color, propio } from './modelos'
import type { Resultado } from './tipos'

/**
 * Metres above the feet at launch, and above the floor in flight: cuadroWendrel draws the height
 * back to m.alto.
 */
const ALTO = 0.4
/** m a step. */
const VEL = { lento: 0.05, veloz: 0.2 } as const
/** Steps of slow flight after every turn; of the shake when it speeds up. */
const FRENO = 30
const TURBO = 12
/** Steps until it weaves, and until it falls. */
const COMBUSTIBLE = { tose: 900, fin: 1000 } as const
/** What one step of steering adds to the heading. */
const GIRO = 64
/** Steps for which the launch, and then the flight, is heard. */
const SE_OYE = 2

/** Part of the fuel left, 0..1. */
export const combustible = (t: number): number => Math.max(0, 1 - t / COMBUSTIBLE.fin)

const forma = new CylinderGeometry(0.04, 0.04, 0.5, 6).rotateX(Math.PI / 2)
const f = new Vector3()

export function lanzarWendrel(armas: Armas, _o: Vector3, d: Vector3): Resultado | null {
  const { inv } = armas
  if (armas.misil || armas.recargando > 0) return null
  if (inv.armas[WP.WENDREL] <= 0) return gatilloVacio(armas)
  llano(d, f)
  const rumbo = direccionDe(f.x, f.z)
  const pies = armas.posOrvek()
  const p = pies.clone().addScaledVector(f, delante(armas, f, 0.5, ALTO))
  p.y += ALTO
  const obj = armas.modelo('misil', () => propio(new Mesh(forma, color(0x777777))))
  obj.position.copy(p)
  obj.rotation.y = rumbo * ANG
  // antes needs its own clone because cuadroWendrel moves p in place; with a shared vector
  // vistaMisil would have nothing to interpolate.
  armas.misil = {
    p,
    rumbo,
    antes: { p: p.clone(), rumbo },
    giro: rumbo,
    vel: 0,
    freno: FRENO,
    turbo: 0,
    t: 0,
    perdido: false,
    obj,
    alto: ALTO,
  }
  inv.armas[WP.WENDREL]--
  inv.misilEnVuelo = true
  armas.se(SE_ARMA.MISIL, pies)
  armas.ruido(RUIDO.LLAMA, SE_OYE, pies)
  hacer(armas, 'lanza', WP.WENDREL)
  return { misil: armas.misil, retroceso: RETROCESO[WP.WENDREL] }
}

export function girarMisil({ misil }: Armas, signo: number): void {
  if (!misil || misil.perdido || !signo) return
  misil.freno = FRENO
  // A full turn has 4096 units and the mask wraps below zero: 32 − 64 becomes 4064. Only the
  // wanted heading changes here; cuadroWendrel brings rumbo after it.
  misil.giro = (misil.giro - Math.sign(signo) * GIRO) & 4095
}

export function rumboMisil({ misil }: Armas, rad: number): void {
  if (!misil || misil.perdido) return
  const r = direccionDe(-Math.sin(rad), -Math.cos(rad))
  // An unchanged heading must not renew the brake, or a steady aim would keep the missile slow for
  // good.
  if (r === misil.giro) return
  misil.freno = FRENO
  misil.giro = r
}

export function cuadroWendrel(armas: Armas): void {
  if (!armas.misil) return
  const m = armas.misil
  // Chaff takes the launcher out of his hands, too: that missile flies on.
  if (armas.inv.arma !== WP.WENDREL && !(m.perdido && armas.chaff > 0)) {
    armas.terminarWendrel(true)
    return
  }
  armas.girarMisil(armas.mandoMisil)
  m.antes.p.copy(m.p)
  m.antes.rumbo = m.rumbo
  if (armas.chaff > 0 || armas.juego?.muerto) m.perdido = true

  // After the last turn come 30 steps at 0.05, 1.5 m in all; the speed rises on the step after the
  // count reaches 0.
  if (m.freno > 0) {
    m.vel = VEL.lento
    if (--m.freno === 0) {
      armas.se(SE_ARMA.MISIL_TURBO, m.p)
      m.turbo = TURBO
    }
  } else {
    m.vel = VEL.veloz
    if (m.turbo > 0) m.turbo--
  }
  m.t++
  // The weave grows with time: its random part is scaled by 1/32 at step 901 and by 50/32 at step
  // 950.
  if (m.t > COMBUSTIBLE.tose) m.giro += Math.trunc((randS(32) * (m.t - COMBUSTIBLE.tose)) / 32)
  if (m.perdido) m.giro += randS(128)
  const falta = difSigno(m.giro, m.rumbo)
  // Closes a quarter of the gap each step: 64 behind gives 16, then 12, then 9. Under 4 the rest
  // is taken whole, because a quarter of 1 rounds to 0 and would never arrive.
  m.rumbo = (m.rumbo + (Math.abs(falta) < 4 ? falta : Math.round(falta / 4))) & 4095

  f.set(Math.sin(m.rumbo * ANG), 0, Math.cos(m.rumbo * ANG))
  // Looked for before the move and a little beyond it: at full speed 0.3 m ahead for walls, 0.4 m
  // for guards.
  const choca =
    armas.pared(m.p, f, m.vel + 0.1, armas.juego?.paredCol) ?? armas.guardiaEn(m.p, f, m.vel + 0.2, 0.4)
  m.p.addScaledVector(f, m.vel)
  m.p.y += (armas.piso(m.p) + m.alto - m.p.y) / 2
  m.obj.position.copy(m.p)
  m.obj.rotation.y = m.rumbo * ANG
  armas.ruido(RUIDO.LEVE, SE_OYE, m.p)
  if (choca || m.t >= COMBUSTIBLE.fin) armas.terminarWendrel(true)
}

export function terminarWendrel(armas: Armas, explota: boolean): void {
  const m = armas.misil
  if (!m) return
  // Cleared before the blast, so that a second call on the way finds no missile and can't explode
  // it twice.
  armas.misil = null
  armas.inv.misilEnVuelo = false
  m.obj.removeFromParent()
  if (explota) armas.explosion(m.p, BLAST.normal, WP.WENDREL)
}

/**
 * One record reused by every call: copy what must outlast the next one.
 */
const vista = { pos: new Vector3(), dir: new Vector3(), temblor: 0, perdido: false }

export function vistaMisil({ misil, acum }: Armas): typeof vista | null {
  if (!misil) return null
  const { antes } = misil
  // The part of a step already elapsed, capped at 1 so that the view never runs ahead of the
  // current pose.
  const k = Math.min(1, acum * FPS)
  const rumbo = (antes.rumbo + k * difSigno(misil.rumbo, antes.rumbo)) * ANG
  vista.pos.lerpVectors(antes.p, misil.p, k)
  vista.dir.set(Math.sin(rumbo), 0, Math.cos(rumbo))
  vista.temblor = misil.turbo
  vista.perdido = misil.perdido
  return vista
}

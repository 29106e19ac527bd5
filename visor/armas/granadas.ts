// Hand, stun and chaff grenade: one pin, one fuse, one throw. Only the end of the fuse tells them apart.
import { Vector3 } from 'three'
import { WP } from '../comun/equipo'
import { RUIDO } from '../comun/ruidos'
import { GRAVEDAD } from '../comun/unidades'
import { GRANADA_QUIETA, MODO } from '../juego'
import type { Armas } from './armas'
import { SE_ARMA } from './constantes'
import { hacer, SIN_BOTON } from './gatillo'
import { llano, normalDe } from './lugar'
import { centrar } from './modelos'
import type { Granada, Resultado } from './tipos'

/**
 * Steps from the pin to the burst. The throw hands on what is left, so time in the hand shortens
 * the flight.
 */
const ESPOLETA = 120
/** Steps after a throw in which no pin is pulled; in which the hand stays empty. */
const DESPUES = 12
const MANO_VACIA = 48
/** Height above the feet at which one bursts in the hand, and what a stun grenade does to him then. */
const EN_MANO = { alto: 1.2, daño: 64 } as const
/** Speed up and ahead, m a step. */
const TIRO = { cae: [0.032, 0.032], parado: [0.128, 0.15], agachado: [0.05, 0.2] } as const
/** Distance that it keeps from walls and floor. */
const RADIO = 0.05
const REBOTE = { oidos: 2, ruido: RUIDO.REBOTE, dura: 12 } as const

/**
 * The count of grenades isn't lowered here, but when one is thrown or bursts in the hand.
 */
export function sacarSeguro(armas: Armas, id: number): Resultado | null {
  const { gesto } = armas
  if (armas.granadaMano || armas.inv.armas[id] <= 0) return null
  if (gesto?.tipo === 'tira' && armas.frame - gesto.f < DESPUES) return null
  // `sale` is left out: undefined means still held, and `soltar` sets it to start the throw.
  armas.granadaMano = { id, espoleta: ESPOLETA, sinBoton: 0, o: new Vector3(), d: new Vector3() }
  armas.tManoVacia = 0
  armas.se(SE_ARMA.SEGURO, armas.posOrvek())
  hacer(armas, 'seguro', id)
  return { granada: id, espoleta: ESPOLETA }
}

const f = new Vector3()

/**
 * The hand is emptied before the count is checked, so with none left the grenade is gone and
 * nothing flies.
 */
export function tirarGranada(armas: Armas, o: Vector3, d: Vector3, seCae: boolean): Resultado | null {
  const m = armas.granadaMano
  if (!m) return null
  armas.granadaMano = null
  armas.tManoVacia = MANO_VACIA
  if (armas.inv.armas[m.id] <= 0) return null
  const postura = armas.postura()
  const [sube, avanza] = seCae || postura === 2 ? TIRO.cae : postura === 1 ? TIRO.agachado : TIRO.parado
  llano(d, f)
  const p = o.clone().addScaledVector(f, 0.2)
  p.y -= 0.25
  const paso = f.clone().multiplyScalar(avanza).setY(sube)
  paso.x += armas.velOrvek.x
  paso.z += armas.velOrvek.z
  const mano = m.id === WP.GRENADE
  const obj = armas.modelo(
    mano ? 'GRENADE' : m.id === WP.STUN ? 'STUN' : 'CHAFF',
    () => armas.bolita(mano ? 0x3a4a2a : 0x606870, 0.05),
    centrar,
  )
  obj.position.copy(p)
  // `volar` moves `p` itself, so `salida` needs its own copy.
  armas.granadas.push({
    id: m.id,
    p,
    paso,
    espoleta: m.espoleta,
    rebotes: 0,
    obj,
    salida: p.clone(),
    quieta: false,
    primerPique: null,
  })
  armas.inv.armas[m.id]--
  return { granada: m.id, lanzada: true, paso }
}

/**
 * The hand goes first: a grenade thrown in this step also flies its first step in the loop below.
 * `i` stays put after a splice, since the next grenade has moved into its place.
 */
export function cuadroGranadas(armas: Armas): void {
  if (armas.tManoVacia > 0) armas.tManoVacia--
  cuadroMano(armas)
  const { granadas } = armas
  for (let i = 0; i < granadas.length; ) {
    const g = granadas[i]
    volar(armas, g)
    if (--g.espoleta > 0) {
      i++
      continue
    }
    granadas.splice(i, 1)
    g.obj.removeFromParent()
    armas.ultimaGranada = g
    armas.estallar(g.id, g.p)
  }
}

function cuadroMano(armas: Armas): void {
  const m = armas.granadaMano
  if (!m) return
  const { ctx } = armas
  // Catches a release that was never reported: after two steps with the button up it lets go
  // itself. An open inventory halts this count, but not the fuse.
  if (m.sale === undefined && ctx.cuadrado && !armas.inv.abierto) {
    m.sinBoton = ctx.cuadrado() ? 0 : m.sinBoton + 1
    if (m.sinBoton >= SIN_BOTON) {
      const mira = ctx.mira?.()
      armas.soltar(mira?.o, mira?.d)
    }
  }
  if (--m.espoleta < 1) {
    reventar(armas, m.id)
    return
  }
  // `soltar` sets 7, so the seventh pass throws. The fuse is checked before this and can still
  // burst it in the hand.
  if (m.sale === undefined || --m.sale > 0) return
  const mira = ctx.mira?.() ?? m
  // Its first step in the air is this one.
  m.espoleta++
  // The loop in `cuadroGranadas` burns the same step again, hence the one given back: 50 goes to
  // 49, back to 50, then to 49 in the air.
  armas.tirarGranada(mira.o, mira.d)
}

/** It was held too long. */
function reventar(armas: Armas, id: number): void {
  armas.granadaMano = null
  // A script may have taken them meanwhile.
  if (armas.inv.armas[id] > 0) armas.inv.armas[id]--
  const p = armas.posOrvek().clone()
  p.y += EN_MANO.alto
  armas.estallar(id, p)
  // `aturdir` touches guards only, so the holder's own harm from a stun grenade is dealt here. A
  // hand grenade reaches him through `explosion`.
  if (id !== WP.STUN || !armas.juego?.dañoOrvek(EN_MANO.daño, MODO.derribo)) return
  armas.juego.ov.causa = 'explosion'
}

export function estallar(armas: Armas, id: number, p: Vector3): void {
  if (id === WP.STUN) armas.aturdir(p)
  else if (id === WP.CHAFF) armas.tirarChaff(p)
  else armas.explosion(p)
}

// ---------------------------------------------------------------- flight

const q = new Vector3()
const d = new Vector3()
const n = new Vector3()

/**
 * `q` is where this step would end. The wall may move it, then the floor, and only then does it
 * become the position. Gravity changes the speed for the next step, not this one.
 */
function volar(armas: Armas, g: Granada): void {
  const { p, paso } = g
  q.addVectors(p, paso)
  contraPared(armas, g)
  const piso = armas.piso(q) + RADIO
  if (q.y <= piso && paso.y <= 0) {
    q.y = piso
    if (!g.quieta) picar(armas, g)
  } else paso.y -= GRAVEDAD
  p.copy(q)
  g.obj.position.copy(p)
  if (!g.quieta) g.obj.rotateX(0.3)
}

/** Bends the way to `q` off a wall. */
function contraPared(armas: Armas, g: Granada): void {
  const { p, paso } = g
  const largo = d.subVectors(q, p).length()
  if (largo <= 1e-6) return
  d.divideScalar(largo)
  // The ray is longer by `RADIO`, so the grenade turns before its middle comes closer to the wall
  // than that.
  const golpe = armas.pared(p, d, largo + RADIO, armas.juego?.paredCol)
  if (!golpe || !normalDe(golpe, d, n)) return
  // Only the level part of the normal counts: a flat floor or ceiling is ignored here, and a wall
  // leaves the speed up or down as it was.
  n.y = 0
  if (n.lengthSq() < 1e-9) return
  n.normalize()
  paso.reflect(n)
  frenar(paso)
  q.copy(golpe.point).addScaledVector(n, RADIO).y = p.y + paso.y
  rebotar(armas, g)
}

function picar(armas: Armas, g: Granada): void {
  const { paso } = g
  // Falling at 0.16 it comes back up at 0.02. Below `GRANADA_QUIETA` it lies still for good.
  paso.y /= -8
  frenar(paso)
  if (paso.y < GRANADA_QUIETA) {
    paso.set(0, 0, 0)
    g.quieta = true
  }
  g.primerPique ??= q.clone()
  rebotar(armas, g)
}

function frenar(paso: Vector3): void {
  paso.x /= 4
  paso.z /= 4
}

/**
 * Walls and floor share one count, and only the first two bounces are heard. `q` must already hold
 * the place of the bounce.
 */
function rebotar(armas: Armas, g: Granada): void {
  if (++g.rebotes > REBOTE.oidos) return
  armas.se(SE_ARMA.REBOTE, q)
  armas.ruido(REBOTE.ruido, REBOTE.dura, q)
}

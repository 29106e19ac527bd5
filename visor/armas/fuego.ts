// Pistol, burst rifle and scoped rifle: their shots, whom a bullet meets, and the slow tracers.
import type { Vector3 } from 'three'
import { WP } from '../comun/equipo'
import { RUIDO } from '../comun/ruidos'
import { type Accion, type Guardia, MODO } from '../juego'
import type { Armas } from './armas'
import { BALA, CARGADOR, RETROCESO, SE_ARMA } from './constantes'
import type { Impacto, Resultado } from './tipos'

const DAÑO = { bala: 64, ostrid: 256 } as const
/** Steps for which a shot or a click is heard. */
const DURA = 2
/** Rounds at the end of a rifle's magazine that glow. */
const TRAZADORAS = 3
/** Story level at which the rifle is silent and never runs out. */
const MUY_FACIL = -1

/** A pull on nothing: it clicks, and asks for the next magazine. */
export function gatilloVacio(armas: Armas): null {
  const p = armas.posOrvek()
  armas.se(SE_ARMA.VACIO, p)
  armas.ruido(RUIDO.LEVE, DURA, p)
  armas.recargaAuto()
  return null
}

export function tiroPistola(armas: Armas, o: Vector3, d: Vector3): Resultado | null {
  const { inv, silenciada } = armas
  if (armas.recargando > 0) return null
  if (inv.cargador <= 0) return gatilloVacio(armas)
  inv.cargador--
  inv.cargadorMax = CARGADOR[WP.TERVIK] ?? 0
  inv.armas[WP.TERVIK]--
  const p = armas.posOrvek()
  armas.se(silenciada ? SE_ARMA.TERVIK_SIL : SE_ARMA.TERVIK, p)
  armas.ruido(silenciada ? RUIDO.LEVE : RUIDO.DISPARO, DURA, p)
  const r: Resultado = armas.bala(o, d, 1, DAÑO.bala)
  if (inv.cargador <= 0) armas.recargaAuto()
  r.retroceso = RETROCESO[WP.TERVIK]
  r.silenciador = silenciada
  return r
}

/** One step of a burst: every second one fires. */
export function cuadroBrannoc(armas: Armas, o: Vector3, d: Vector3): Resultado | null {
  const { inv } = armas
  if (armas.recargando > 0) return null
  if (inv.cargador <= 0) {
    if (armas.frame & 1) gatilloVacio(armas)
    else armas.recargaAuto()
    return null
  }
  if (armas.tBrannoc++ % 2) return null
  inv.cargador--
  inv.cargadorMax = CARGADOR[WP.BRANNOC] ?? 0
  const p = armas.posOrvek()
  if (inv.nivelJuego === MUY_FACIL) armas.se(SE_ARMA.VELK, p)
  else {
    inv.armas[WP.BRANNOC]--
    armas.se(SE_ARMA.BRANNOC, p)
    armas.ruido(RUIDO.DISPARO, DURA, p)
  }
  const r: Resultado = inv.cargador < TRAZADORAS ? armas.trazadora(o, d) : armas.bala(o, d, 1, DAÑO.bala)
  r.retroceso = RETROCESO[WP.BRANNOC]
  if (inv.cargador <= 0) armas.recargaAuto()
  return r
}

export function tiroRifle(armas: Armas, o: Vector3, d: Vector3): Resultado | null {
  const { inv } = armas
  if (armas.recargando > 0) return null
  if (inv.cargador <= 0) return gatilloVacio(armas)
  inv.cargador--
  inv.armas[WP.OSTRID]--
  armas.se(SE_ARMA.OSTRID)
  armas.ruido(RUIDO.LLAMA, DURA, armas.posOrvek())
  const r: Impacto = armas.bala(o, d, 2, DAÑO.ostrid)
  if (r.pared) armas.ruido(RUIDO.LLAMA, DURA, r.impacto)
  if (inv.cargador <= 0) armas.recargaAuto()
  r.retroceso = RETROCESO[WP.OSTRID]
  return r
}

// ---------------------------------------------------------------- bullets

/** How far a shot gets before guards are looked for; `lejos` when nothing stops it. */
export function alcance(armas: Armas, o: Vector3, d: Vector3, lejos: number): number {
  const hasta = armas.pared(o, d, lejos)?.distance ?? lejos
  return Math.min(hasta, armas.ctx.tope?.(o, d, hasta) ?? hasta)
}

export function bala(
  armas: Armas,
  o: Vector3,
  d: Vector3,
  tipo: 1 | 2,
  daño: number,
  rango = BALA[tipo].alcance * (tipo === 1 ? (armas.ctx.alcanceX?.() ?? 1) : 1),
): Impacto {
  const lejos = alcance(armas, o, d, rango)
  const dado = armas.guardiaEn(o, d, lejos)
  const impacto = o.clone().addScaledVector(d, dado?.dist ?? lejos)
  if (dado) armas.juego?.dañar(dado.g, daño, MODO.bala)
  return { impacto, guardia: dado?.g ?? null, pared: !dado && lejos < rango }
}

/** A guard as a cylinder: height standing and lying, m. */
const ALTO = { pie: 1.85, tendido: 0.5 } as const
const TENDIDO: ReadonlySet<Accion> = new Set(['piso', 'cae', 'soltado'])

export const tendido = (g: Guardia): boolean => TENDIDO.has(g.accion)

/** The nearest guard whom the ray cuts before `lejos`. */
export function guardiaEn(
  armas: Armas,
  o: Vector3,
  d: Vector3,
  lejos: number,
  radio = 0.33,
): { g: Guardia; dist: number } | null {
  const plano = d.x * d.x + d.z * d.z
  if (plano < 1e-12) return null
  let quien: Guardia | null = null
  let dist = lejos
  for (const g of armas.guardias()) {
    const e = g.escala || 1
    const { x, z } = g.o.position
    const t = ((x - o.x) * d.x + (z - o.z) * d.z) / plano
    if (t <= 0 || t >= dist || Math.hypot(o.x + t * d.x - x, o.z + t * d.z - z) > radio * e) continue
    const y = o.y + t * d.y - armas.pies(g)
    if (y < 0 || y > (tendido(g) ? ALTO.tendido : ALTO.pie) * e) continue
    quien = g
    dist = t
  }
  return quien && { g: quien, dist }
}

// ---------------------------------------------------------------- tracers

export function trazadora(armas: Armas, o: Vector3, d: Vector3): Resultado {
  armas.trazadoras.push({
    p: o.clone(),
    d: d.clone(),
    rec: 0,
    mesh: armas.ctx.balaVisual?.(o, d) ?? null,
  })
  return { impacto: o.clone().addScaledVector(d, BALA[0].alcance), guardia: null, trazadora: true }
}

export function cuadroTrazadoras(armas: Armas): void {
  const { trazadoras } = armas
  for (let i = 0; i < trazadoras.length; ) {
    const t = trazadoras[i]
    const paso = BALA[0].vel
    const lejos = alcance(armas, t.p, t.d, paso)
    const dado = armas.guardiaEn(t.p, t.d, lejos)
    if (dado) armas.juego?.dañar(dado.g, DAÑO.bala, MODO.bala)
    t.p.addScaledVector(t.d, paso)
    t.rec += paso
    t.mesh?.position.copy(t.p)
    if (!dado && lejos === paso && t.rec < BALA[0].alcance) i++
    else {
      t.mesh?.removeFromParent()
      trazadoras.splice(i, 1)
    }
  }
}

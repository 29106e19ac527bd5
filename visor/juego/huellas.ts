// Two things guards look into: the player's footprints, and a box that he may sit in.
import { Vector3 } from 'three'
import { RUIDO } from '../comun/ruidos'
import { MM } from '../comun/unidades'
import { difAbs, direccionDe } from './angulos'
import { MARCA, PASO, PENSAR, PERCIBE, PIDE, VOZ } from './codigos'
import { HUELLAS } from './constantes'
import type { Juego } from './juego'
import type { Guardia } from './tipos'

/** Height above the ground at which guards follow a trail with their eyes, and its widest gap; m. */
const ALTO = 1
const HUECO = 5

/**
 * Scratch points in metres, shared by the two searches below and overwritten on each call, so
 * nothing may hold on to them between calls.
 */
const desde = new Vector3()
const hasta = new Vector3()

/** `punto`: the guard's control point in mm. */
export function huellaCercana(juego: Juego, g: Guardia, punto: Vector3): number {
  desde.copy(punto).multiplyScalar(MM)
  const { lista } = juego.huellas
  let mejor = -1
  // Starts at the reach of his sight and shrinks to the best print so far, so one variable serves
  // as both range limit and nearest distance.
  let cerca = g.vision.len
  for (let i = 0; i < lista.length; i++) {
    const h = lista[i]
    if (!h?.rastro) continue
    const dx = h.p.x - desde.x
    const dz = h.p.z - desde.z
    const lejos = Math.hypot(dx, dz) / MM
    // The cheap tests of distance and angle come first, so a ray is spent just on a print that
    // would beat the current best.
    if (lejos >= cerca || difAbs(g.facedir, direccionDe(dx, dz)) >= g.vision.angle) continue
    // `copy` returns `hasta`, so the raise lands on the scratch point and leaves the stored print
    // alone.
    hasta.copy(h.p).y += ALTO
    if (!juego.libre(desde, hasta)) continue
    cerca = lejos
    mejor = i
  }
  return mejor
}

/** The next slot of the ring when it can be followed from a point, else −1. */
export function siguienteHuella(juego: Juego, i: number, punto: Vector3): number {
  // From the last slot, `HUELLAS - 1`, the search goes on at slot 0.
  const k = (i + 1) % HUELLAS
  const h = juego.huellas.lista[k]
  if (!h?.rastro || h.p.distanceTo(punto) >= HUECO) return -1
  desde.copy(punto).y += ALTO
  hasta.copy(h.p).y += ALTO
  return juego.libre(desde, hasta) ? k : -1
}

// ---------------------------------------------------------------- the trail

const { SORPRESA, SEGUIR, PERDIDA, ATRAS } = PASO.huellas
/** Prints until he looks back. */
const CADA = 12

export function entrarHuellas(juego: Juego, g: Guardia): void {
  g.think.t2 = PENSAR.huellas
  juego.paso(g, SORPRESA)
  g.think.huella = g.huella
  g.think.cuenta = 0
}

export function thHuellas(juego: Juego, g: Guardia): void {
  const { think } = g
  if (think.t3 === SEGUIR) seguir(juego, g)
  else if (think.t3 === ATRAS) {
    // Angles have 4096 units to a turn, so he faces about at 0 and back again at 24: 1000 becomes
    // 3048, then 5096 & 4095 = 1000.
    if (think.l === 0 || think.l === 24) g.turn = (g.turn + 2048) & 4095
    if (++think.l > 30) {
      think.cuenta = 0
      juego.paso(g, SEGUIR)
    }
  } else if (think.t3 === PERDIDA) {
    if (think.c3 === 21) {
      juego.ponerMarca(g, MARCA.DUDA)
      g.pad.sound = VOZ.NADA
    }
    if (juego.mirarAlrededor(g)) juego.thinkReset2(g)
  } else if (think.t3 === SORPRESA) verHuella(juego, g)
  else juego.paso(g, SORPRESA)

  // The step above may already have given him another thought; what he perceives must not then
  // override it.
  if (think.t2 !== PENSAR.huellas) return
  if (g.ba1 & PERCIBE.golpe) juego.entrarGolpeado(g)
  else if (g.alertLevel > 1) {
    juego.gopointOrvek()
    juego.descubrir(g)
  } else if (g.ba1 & PERCIBE.cajaRara) {
    juego.entrarCaja(g)
    // Leaves before the prints are cleared, so a strange box keeps the trail, while the other
    // interruptions wipe it.
    return
  } else if (g.ba1 & PERCIBE.ruido) juego.entrarRuido(g)
  else return
  juego.limpiarHuellas()
}

function verHuella(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  if (think.c3 === 1) {
    pad.sound = VOZ.OH
    juego.ponerMarca(g, MARCA.ATIENDE)
    g.turn = g.ovDir
  }
  if (think.c3 < 17) return
  if (think.t1 === 0) pad.sound = VOZ.HUELLAS
  const h = juego.huellas.lista[think.huella]
  // The print may have gone while he stood surprised, so its slot is checked again before he sets
  // off.
  if (!h?.rastro) {
    juego.paso(g, PERDIDA)
    return
  }
  think.objetivo.copy(h.p)
  think.cuenta = 0
  pad.mode = 0
  juego.paso(g, SEGUIR)
}

function seguir(juego: Juego, g: Guardia): void {
  const { think } = g
  g.pad.press |= PIDE.mirarAbajo
  if (!juego.directo(g, think.objetivo, 500)) return
  // The gap is measured from the print he was heading for, not from where he stands. A −1 finds no
  // entry in the list and ends the trail below.
  const k = juego.siguienteHuella(think.huella, think.objetivo)
  const h = juego.huellas.lista[k]
  if (!h) {
    juego.paso(g, PERDIDA)
    juego.limpiarHuellas()
    return
  }
  think.huella = k
  think.objetivo.copy(h.p)
  if (++think.cuenta >= CADA) juego.paso(g, ATRAS)
  else think.c3 = 0
}

// ---------------------------------------------------------------- the box

const { VER, IR, ACERCARSE, MIRAR, PATEAR, ESPERAR } = PASO.caja
/** A kick that the body never ends is given up. */
const MAX_PATADA = 302

export function entrarCaja(juego: Juego, g: Guardia): void {
  g.think.t2 = PENSAR.caja
  juego.paso(g, VER)
}

/** Who kicks the box now. Somebody called away before he was done doesn't keep the others waiting. */
function pateador({ com }: Juego): Guardia | null {
  const g = com.danbowl
  // A claim lapses by itself once its holder is out of play, thinks of something else or has left
  // the kicking step.
  if (g && (g.inactivo || g.think.t2 !== PENSAR.caja || g.think.t3 !== PATEAR)) com.danbowl = null
  return com.danbowl
}

function soltarTurno({ com }: Juego, g: Guardia): void {
  if (com.danbowl === g) com.danbowl = null
}

export function thCaja(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  const normal = think.t1 === 0
  const patear = (g.ba1 & PERCIBE.huella) !== 0 || think.t1 === 2
  const ve = (g.ba1 & PERCIBE.caja) !== 0
  switch (think.t3) {
    case VER:
      if (think.c3 === 1) {
        pad.sound = normal ? VOZ.OH : VOZ.CAJA_RARA
        juego.ponerMarca(g, MARCA.DUDA)
        g.turn = g.ovDir
      }
      if (think.c3 <= 16) break
      // The place is copied once, so he walks to where the player was put at this moment, even if
      // `orvekPos` changes later.
      think.objetivo.copy(juego.com.orvekPos)
      pad.mode = normal ? 0 : 1
      juego.paso(g, IR)
      break
    case IR:
      if (juego.navegarA(g, think.objetivo)) juego.paso(g, ACERCARSE)
      // Comes after the arrival test and so overrides it: near the player with the box in sight,
      // he skips the approach.
      if (g.ovDis < 1500 && ve) juego.paso(g, patear ? PATEAR : MIRAR)
      break
    case ACERCARSE:
      if (!juego.directo(g, think.objetivo, 1500)) break
      g.turn = g.ovDir
      juego.paso(g, patear && ve ? PATEAR : MIRAR)
      break
    case MIRAR:
      pad.press |= PIDE.mirarAbajo
      if (think.c3 === 21) {
        juego.ponerMarca(g, MARCA.DUDA)
        if (normal) pad.sound = VOZ.CAJA
      }
      if (think.c3 > 121) juego.thinkReset2(g)
      break
    case PATEAR:
      patearCaja(juego, g, normal)
      break
    case ESPERAR:
      // Asking also drops a stale claim, which is what lets those waiting go.
      if (pateador(juego)) pad.press |= PIDE.mirarAbajo
      else juego.thinkReset2(g)
      break
    default:
      juego.paso(g, VER)
  }

  if (think.t2 !== PENSAR.caja) return
  if (g.ba1 & PERCIBE.golpe) juego.entrarGolpeado(g)
  else if (g.alertLevel > 1 || g.ba1 & PERCIBE.cajaRara) {
    juego.gopointOrvek()
    juego.descubrir(g)
  } else if (g.ba1 & PERCIBE.ruido) {
    if (g.ruidoP === RUIDO.EXPLOSION) {
      // An explosion bypasses `descubrir`: he starts at the startled step with the noise itself as
      // his target.
      think.objetivo.copy(g.ruidoPos)
      think.t2 = PENSAR.descubrir
      juego.paso(g, PASO.descubrir.SOBRESALTO)
    } else juego.descubrir(g)
  } else return
  // Reached just when something tore him away from the box; a turn he held goes back to the
  // others.
  soltarTurno(juego, g)
}

function patearCaja(juego: Juego, g: Guardia, normal: boolean): void {
  const { think, pad } = g
  if (think.c3 === 1) {
    const otro = pateador(juego)
    // The turn is claimed on the first step alone. Whoever finds it taken waits instead of kicking
    // too.
    if (otro && otro !== g) {
      juego.paso(g, ESPERAR)
      return
    }
    juego.com.danbowl = g
    g.turn = g.ovDir
    // Cleared so that an end flag left by an earlier action can't finish the kick before it
    // starts.
    g.actend = false
  }
  if (think.c3 === 64 && normal && !(g.ba1 & PERCIBE.huella)) pad.sound = VOZ.PATEA
  if (g.actend || think.c3 >= MAX_PATADA) {
    soltarTurno(juego, g)
    juego.thinkReset2(g)
  } else pad.press |= PIDE.patearCaja
}

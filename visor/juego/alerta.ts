// From "!" to the end of the search: a guard finds the player, hunts, shoots, loses him and looks for him.

import { azar, direccionDe } from './angulos'
import { BUSCA, CUERPO, MARCA, PASO, PENSAR, PERCIBE, PIDE, VOZ } from './codigos'
import { VIB } from './constantes'
import type { Juego } from './juego'
import { ocupado, repartir, tapado } from './lugares'
import { destellar } from './marcas'
import { avanza } from './pensar'
import type { Guardia } from './tipos'

/** A guard of this type has no grenades. */
const SIN_GRANADAS = 71
/** From this attack radius on a guard stops and aims without seeing the player, mm. */
const RADIO_CIEGO = 4000
/** Attack radius of the guards who are furthest away: they search where they stand. */
const RADIO_LEJOS = 5800
/** Room that a guard wants for shooting, m; nearer to the player than this he doesn't look for it, mm. */
const CODO = 1.2
const ENCIMA = 1800
/** Near enough to strike, mm. */
const CULATA = 1000
/** Steps a guard takes aim before he decides. */
const PREPARA = 32

/**
 * Values of `t3`, which mean something only while `t2` is `PENSAR.atacar`.
 */
const { RAFAGA, GRANADA, CULATAZO, RAFAGA_PUESTO, APUNTAR } = PASO.atacar

/** Sees the player clearly. */
const ve = (g: Guardia) => g.vision.b92 === 2

function ir(juego: Juego, g: Guardia, t2: number, t3: number, modo: 0 | 1): void {
  g.think.t2 = t2
  juego.paso(g, t3)
  g.pad.mode = modo
}

/** Ready to decide at once. */
function atacar(juego: Juego, g: Guardia): void {
  g.think.t2 = PENSAR.atacar
  juego.paso(g, APUNTAR)
  // Set after the step is entered, so that it is the count he starts with. `elegirAtaque` decides
  // above 32, so the next count is already enough and the long aim is skipped.
  g.think.c3 = PREPARA
}

function buscarAqui(juego: Juego, g: Guardia): void {
  ir(juego, g, PENSAR.buscar, PASO.buscar.BUSCAR, 0)
  // `t4` is a step within the search: he looks round where he stands before he moves on.
  g.think.t4 = BUSCA.MIRAR
}

/** Whoever sees the player keeps the alarm up and the others informed. */
function avisar(juego: Juego, g: Guardia): void {
  if (!ve(g)) return
  // The level stays after he loses sight of the player, and `quiereGranada` relies on that: it
  // wants 255 together with no sight at all.
  g.alertLevel = 255
  juego.gopointOrvek()
  // Where he begins to search when the player is gone.
  g.think.objetivo.copy(juego.com.orvekPos)
}

// ---------------------------------------------------------------- discovery

export function descubrir(juego: Juego, g: Guardia): void {
  // `t1` is left alone, so that `thDescubrir` can still tell a first sighting from one during a
  // search.
  g.think.t2 = PENSAR.descubrir
  juego.paso(g, PASO.descubrir.VER)
}

/**
 * Three ways into the alert. Seeing the player costs 20 steps of surprise and leads to an attack;
 * a fright costs 22 and leads to the place of the noise; `ENCONTRAR` takes a single step and goes
 * straight to the chase.
 */
export function thDescubrir(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  if (think.t3 === PASO.descubrir.VER) {
    if (think.c3 === 1) {
      juego.ponerMarca(g, MARCA.DESCUBRE)
      juego.vibrar(VIB.aviso)
      destellar(juego, g)
    }
    if (think.c3 <= 20) {
      // Asked for again each step, because the body gives up its surprise once the request is
      // missing.
      pad.press |= PIDE.sorpresa
      g.turn = g.ovDir
      return
    }
    // Has to read `t1` before it becomes 1 below.
    pad.sound = think.t1 === 0 ? VOZ.QUIEN : VOZ.ACA
    g.alertLevel = 255
    juego.gopointOrvek()
    think.t1 = 1
    atacar(juego, g)
    pad.mode = 1
  } else if (think.t3 === PASO.descubrir.SOBRESALTO) {
    if (think.c3 === 1) {
      juego.ponerMarca(g, MARCA.DESCUBRE)
      juego.vibrar(VIB.aviso)
    }
    g.turn = direccionDe(think.objetivo.x - g.o.position.x, think.objetivo.z - g.o.position.z)
    if (think.c3 < 22) return
    g.alertLevel = 255
    // From the second explosion on, the player himself is hunted and not the noise.
    if (juego.com.explosiones >= 2) {
      juego.gopointOrvek()
      juego.entrarAlerta(g)
      return
    }
    // He runs to the noise, so it has to be the point that is hunted.
    if (!juego.com.puntoEsOrvek) juego.puntoComandante(think.objetivo, false)
    think.t1 = 1
    ir(juego, g, PENSAR.irPunto, PASO.irPunto.ACORTAR, 1)
  } else if (think.t3 === PASO.descubrir.ENCONTRAR) {
    juego.gopointOrvek()
    pad.sound = VOZ.ACA
    g.alertLevel = 255
    think.t1 = 1
    ir(juego, g, PENSAR.perseguir, PASO.perseguir.ACORTAR, 1)
  } else juego.paso(g, PASO.descubrir.VER)
}

// ---------------------------------------------------------------- alert

export function entrarAlerta(juego: Juego, g: Guardia): void {
  const { com } = juego
  g.think.t1 = 1
  // A guard with a zone of his own runs there, wherever the player is.
  if (g.zonaAsignada >= 0) {
    ir(juego, g, PENSAR.irPunto, PASO.irPunto.CORRER, 1)
    return
  }
  if (!com.tienePunto) juego.gopointOrvek()
  g.think.objetivo.copy(com.punto)
  // The chase follows the player as he moves, so it is used only when the shared point is his;
  // otherwise the point itself is the goal.
  if (com.puntoEsOrvek) ir(juego, g, PENSAR.perseguir, PASO.perseguir.ACORTAR, 1)
  else ir(juego, g, PENSAR.irPunto, PASO.irPunto.ACORTAR, 1)
}

/** Somebody at his elbow or a wall before the muzzle: he runs on a little. */
const incomodo = (juego: Juego, g: Guardia): boolean =>
  g.ovDis > ENCIMA && (ocupado(juego, g.o.position, CODO, g, false) || tapado(juego, g, g.ovDir))

export function thPerseguir(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  const { com } = juego
  // Copied again each step, so the route follows the player.
  think.objetivo.copy(com.orvekPos)
  pad.mode = 1
  // With a radius of 3000 mm he must see the player clearly to stop; with 4000 or more the
  // distance is enough. Somebody close by or a wall in the way keeps him running, unless the
  // player is within 1800 mm.
  if (g.ovDis < g.radio && (g.radio >= RADIO_CIEGO || ve(g)) && !incomodo(juego, g)) {
    atacar(juego, g)
    avisar(juego, g)
    return
  }
  if (think.t3 === PASO.perseguir.DERECHO) {
    // Looked at while `c3` is 16 to 31, 48 to 63 and so on, so he has 16 steps of running straight
    // before the route is questioned. More than one zone away, he goes back to finding his way.
    if (think.c3 & 0x10 && juego.reachTo(juego.zonaOCercana(g.o.position), com.orvekZona) > 1)
      juego.paso(g, PASO.perseguir.CORRER)
    else if (juego.directo(g, think.objetivo, 1500)) atacar(juego, g)
  } else {
    const acorta = think.t3 === PASO.perseguir.ACORTAR
    // Finishing a leg moves him on: the short cut leads to `CORRER`, and that to `DERECHO`.
    if (juego.navegarA(g, think.objetivo, acorta))
      juego.paso(g, acorta ? PASO.perseguir.CORRER : PASO.perseguir.DERECHO)
  }
  avisar(juego, g)
}

export function quiereGranada(juego: Juego, g: Guardia): boolean {
  // Only the guard of rank 0 throws, and only at a player he knows of and can't see.
  if (g.rank !== 0 || g.alertLevel !== 255 || g.vision.b92 !== 0) return false
  return juego.ctx.enDucto?.() || juego.noHidden()
}

export function thAtacar(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  // Needed on each step, or the body lowers the weapon and goes back to standing.
  pad.press |= PIDE.apuntar
  g.turn = g.ovDir
  // When this is true `t2` already belongs to another thought, so no attack step may run on top of
  // it.
  if (dejarAtaque(juego, g)) return
  switch (think.t3) {
    case APUNTAR:
      elegirAtaque(juego, g)
      break
    case GRANADA:
      if (g.tipo === SIN_GRANADAS) juego.paso(g, APUNTAR)
      else if (think.c3 === 31) {
        // The request lasts one step. After that he waits for the body's `actend`, and gives up
        // past step 151.
        pad.press |= PIDE.granada
        if (g.actStatus & CUERPO.quieto) pad.sound = VOZ.GRANADA
      } else if (think.c3 > 31 && (g.actend || think.c3 > 151)) juego.paso(g, APUNTAR)
      break
    case RAFAGA:
      if (think.c3 === 1) {
        pad.press |= PIDE.disparar
        // A higher start makes a shorter burst. From 0 he fires again at 2, 4, 6 and 8, five shots
        // in all; from 5 at 6 and 8, three in all. Either way it ends at 12.
        think.ratio = azar(8)
      } else {
        think.ratio++
        if (think.ratio < 9 && think.ratio % 2 === 0) pad.press |= PIDE.disparar
        if (think.ratio > 11) juego.paso(g, APUNTAR)
      }
      break
    case RAFAGA_PUESTO:
      // Shots at 1, 3, 5, 7 and 9, then a pause up to 21.
      if (think.c3 <= 9 && think.c3 % 2 === 1) pad.press |= PIDE.disparar
      if (think.c3 > 20) juego.paso(g, APUNTAR)
      break
    case CULATAZO:
      pad.press |= PIDE.culatazo
      // In the first 3 steps `supFin` may still be the one from an earlier action, since the body
      // clears it only when the blow begins.
      if ((think.c3 > 3 && g.supFin) || think.c3 > 60) juego.paso(g, APUNTAR)
      break
    default:
      juego.paso(g, APUNTAR)
  }
  avisar(juego, g)
}

/** Guards take turns to ask whether they should run after the player instead. */
function dejarAtaque(juego: Juego, g: Guardia): boolean {
  // The turn passes on every 4 units of time: at 20, 5 % 4 = 1, so ranks 1 and 5 may ask.
  if (Math.floor(juego.gvTime / 4) % 4 !== g.rank % 4) return false
  const zona = juego.zonaOCercana(g.o.position)
  if (g.zonaAsignada >= 0) {
    // He leaves his stand only when he is outside his zone, sees nothing clearly and his alarm is
    // below 255.
    if (ve(g) || g.alertLevel === 255 || zona === g.zonaAsignada) return false
    g.think.t2 = PENSAR.irPunto
    juego.paso(g, PASO.irPunto.CORRER)
    return true
  }
  if (zona === juego.zonaOCercana(juego.ctx.rig.position)) return false
  // The first two ranks need clear sight to stay, but get 1000 mm more. With a radius of 3000 and
  // the player at 3800, rank 0 stays if he sees him and rank 2 runs; at 2500 without sight it is
  // the other way round.
  if (g.rank < 2 ? g.ovDis <= g.radio + 1000 && ve(g) : g.ovDis <= g.radio) return false
  // The running mode isn't set here because `thPerseguir` sets it on each step.
  g.think.t2 = PENSAR.perseguir
  juego.paso(g, PASO.perseguir.ACORTAR)
  return true
}

function elegirAtaque(juego: Juego, g: Guardia): void {
  const { think } = g
  const puesto = g.zonaAsignada >= 0
  const aTiro = ve(g) && g.ovDis < juego.com.vista[juego.com.modo] + 500
  const cuerpoACuerpo = g.ovDis < CULATA && juego.postura() === 0
  if (puesto) {
    // A guard at his post fires on the next odd step without taking aim for 32; only his grenade
    // has to wait that long.
    if (think.c3 % 2 === 1 && aTiro) juego.paso(g, cuerpoACuerpo ? CULATAZO : RAFAGA_PUESTO)
    else if (think.c3 > PREPARA && juego.quiereGranada(g)) juego.paso(g, GRANADA)
    return
  }
  // Moves the count ahead by 0, 1, 4, 5, 8, 9, 12 or 13, so guards who took aim together don't all
  // fire together. With 13 it goes from 16 to 29.
  if (think.c3 === 16) think.c3 += azar(16) & 13
  if (think.c3 <= PREPARA) return
  // Comes before the shot but doesn't compete with it: a grenade needs no sight of the player, a
  // shot needs clear sight.
  if (juego.quiereGranada(g)) juego.paso(g, GRANADA)
  else if (aTiro) {
    juego.paso(g, cuerpoACuerpo ? CULATAZO : RAFAGA)
    think.ratio = 0
  }
}

export function thIrPunto(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  const { com } = juego
  pad.mode = 1
  if (ve(g)) {
    // If the point was only a noise, he has now found the player himself and calls out first.
    if (com.puntoEsOrvek) atacar(juego, g)
    else {
      think.t2 = PENSAR.descubrir
      juego.paso(g, PASO.descubrir.ENCONTRAR)
    }
    return
  }
  if (think.t3 === PASO.irPunto.ACORTAR) {
    if (juego.navegarA(g, com.punto, true)) juego.paso(g, PASO.irPunto.CORRER)
  } else if (think.t3 === PASO.irPunto.CORRER) {
    // Without a zone the index is negative, which gives undefined, and the shared point takes its
    // place.
    const puesto = juego.zonas[g.zonaAsignada]
    if (!juego.navegarA(g, puesto?.p ?? com.punto)) return
    // At his own post he gets ready to shoot even if the point isn't the player. Others wait there
    // until it is, or until they see him.
    if (com.puntoEsOrvek || puesto) atacar(juego, g)
    else juego.paso(g, PASO.irPunto.ESPERAR)
  } else if (com.puntoEsOrvek) atacar(juego, g)
}

// ---------------------------------------------------------------- evasion

export function entrarEvasion(juego: Juego, g: Guardia): void {
  const { think } = g
  think.t1 = 2
  // Shared by all guards: the next alert has to take the player's position afresh instead of an
  // old point.
  juego.com.tienePunto = juego.com.puntoEsOrvek = false
  // A guard who is being held can't go searching, so he is treated as one who was struck.
  if (g.actStatus & CUERPO.preso) {
    g.pad.mode = 0
    juego.entrarGolpeado(g)
    return
  }
  const puesto = juego.zonas[g.zonaAsignada]
  // Nobody walks who is already in his zone, or who, without one, belongs to the furthest.
  if (puesto ? juego.dentroZona(puesto, g.o.position) : g.radio >= RADIO_LEJOS) {
    buscarAqui(juego, g)
    return
  }
  if (puesto) think.objetivo.copy(puesto.p)
  else repartir(juego, g, think.objetivo)
  ir(juego, g, PENSAR.evasionIr, PASO.evasionIr.CORRER, 1)
}

export function thEvasionIr(juego: Juego, g: Guardia): void {
  // The priorities are looked at after this, so something new wins over the search that has just
  // begun.
  if (juego.navegarA(g, g.think.objetivo)) buscarAqui(juego, g)
  juego.prioridadesEvasion(g)
}

/** Something new while searching; true when it took over. */
export function prioridadesEvasion(juego: Juego, g: Guardia): boolean {
  // One thing is taken up per call, the first that applies, with knowledge of the player above all
  // the signs.
  if (g.alertLevel > 1) {
    juego.gopointOrvek()
    juego.descubrir(g)
  } else if (g.ba1 & PERCIBE.cajaRara) juego.entrarCaja(g)
  else if (g.ba1 & PERCIBE.ruido) juego.entrarRuido(g)
  else if (g.ba1 & PERCIBE.huella) {
    g.pad.mode = 0
    juego.entrarHuellas(g)
  } else if (g.ba1 & PERCIBE.golpe) {
    g.pad.mode = 0
    juego.entrarGolpeado(g)
  } else return false
  return true
}

/** A zone beside the guard's that nobody has searched in this evasion, or −1. */
export function elegirZonaBusqueda(juego: Juego, g: Guardia): number {
  const { elegidas } = juego.com
  const v = juego.zonas[juego.zonaOCercana(g.o.position)]?.v
  if (!v) return -1
  // The place decides which neighbour is tried first, so guards in different spots tend to spread
  // out. At x = 2.345 m with 4 neighbours, 2345 % 4 = 1, and the order is 1, 2, 3, 0.
  const desde = Math.abs(Math.round(g.o.position.x * 1000))
  for (let k = 0; k < v.length; k++) {
    const z = v[(desde + k) % v.length]
    if (elegidas.has(z)) continue
    // Taken at once, before he gets there, so no other guard picks the same zone.
    elegidas.add(z)
    return z
  }
  return -1
}

/** Off to the next zone; when all are searched, to another corner of his own. */
function seguirBuscando(juego: Juego, g: Guardia): void {
  const { think } = g
  const { position } = g.o
  think.t4 = BUSCA.IR
  think.zonaBus = juego.elegirZonaBusqueda(g)
  // −1 finds no zone, so his own serves, and `repartir` below then chooses the corner. With no
  // zone at all the goal is where he stands.
  const zona = juego.zonas[think.zonaBus] ?? juego.zonas[juego.zonaOCercana(position)]
  think.objetivo.copy(zona?.p ?? position)
  if (think.zonaBus < 0) repartir(juego, g, think.objetivo)
}

export function thBuscar(juego: Juego, g: Guardia): void {
  const { think } = g
  if (think.t4 === BUSCA.MIRAR) {
    if (juego.mirarAlrededor(g)) seguirBuscando(juego, g)
  } else if (juego.directo(g, think.objetivo, 250)) {
    // A neighbouring zone counts as searched on arrival, and he goes straight on. He stops to look
    // round only in a corner of his own.
    if (think.zonaBus >= 0) seguirBuscando(juego, g)
    else {
      think.t4 = BUSCA.MIRAR
      // The look round starts again from its beginning.
      think.l = 0
    }
  } else if (!avanza(g, think.objetivo)) seguirBuscando(juego, g)
  juego.prioridadesEvasion(g)
}

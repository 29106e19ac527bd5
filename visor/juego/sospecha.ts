// A guard has heard something, was hit, or gives up a search: he looks into it and goes home.
import { RUIDO } from '../comun/ruidos'
import { direccionDe } from './angulos'
import { CUERPO, MARCA, PASO, PENSAR, PERCIBE, PIDE, VOZ } from './codigos'
import type { Juego } from './juego'
import type { Guardia } from './tipos'

/** Steps until a sleeper is on his feet. */
const DESPERTAR = 91

const { MIRAR, ALARMA, AGACHARSE, IR, BUSCAR, DORMIDO, DORMIDO_ALARMA } = PASO.ruido

/** Something loud: "!" and off to it. */
function correrAlRuido(juego: Juego, g: Guardia): void {
  g.think.t2 = PENSAR.descubrir
  juego.paso(g, PASO.descubrir.SOBRESALTO)
}

/** A shot or a blast while he is busy with something less. */
function oyeAlarma(juego: Juego, g: Guardia): boolean {
  if (!(g.ba1 & PERCIBE.ruido) || g.ruidoP < RUIDO.DISPARO) return false
  // The target has to be copied here, because `correrAlRuido` does not set `objetivo` itself.
  g.think.objetivo.copy(g.ruidoPos)
  correrAlRuido(juego, g)
  return true
}

/**
 * The request to wake goes out in step 1, so `supFin` counts only from step 2 on; past 91 steps he
 * is taken as awake in any case.
 */
const despierto = (g: Guardia) => g.think.c3 > DESPERTAR || (g.think.c3 > 1 && g.supFin)

export function entrarRuido(juego: Juego, g: Guardia): void {
  const { think } = g
  const duerme = g.actStatus & CUERPO.dormido
  think.t2 = PENSAR.ruido
  // A faint noise returns before the copy below, so `objetivo` keeps its old point; the crouching
  // guard turns by `ruidoPos` instead.
  if (g.ruidoP === RUIDO.LEVE) {
    juego.paso(g, AGACHARSE)
    return
  }
  think.objetivo.copy(g.ruidoPos)
  if (g.ruidoP === RUIDO.DISPARO) {
    juego.puntoComandante(g.ruidoPos, false)
    juego.paso(g, duerme ? DORMIDO_ALARMA : ALARMA)
  } else if (g.ruidoP === RUIDO.EXPLOSION) {
    juego.com.explosiones++
    // This replaces the PENSAR.ruido set above with PENSAR.descubrir, so a blast skips the
    // listening, for a sleeper too.
    correrAlRuido(juego, g)
  } else {
    think.modetime[0] = 0
    juego.paso(g, duerme ? DORMIDO : MIRAR)
  }
}

export function thRuido(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  const normal = think.t1 === 0
  const oye = (g.ba1 & PERCIBE.ruido) !== 0
  switch (think.t3) {
    case AGACHARSE:
      pad.press |= PIDE.agacharse
      g.turn = direccionDe(g.ruidoPos.x - g.o.position.x, g.ruidoPos.z - g.o.position.z)
      if (think.c3 === 1) juego.ponerMarca(g, MARCA.ATIENDE)
      // Hearing sets the count back to 0, so he gives up only after more than 31 steps without a
      // noise, about a second.
      if (oye) think.c3 = 0
      else if (think.c3 > 31) juego.thinkReset2(g)
      break
    case ALARMA:
      g.turn = g.ovDir
      if (think.c3 > 15) correrAlRuido(juego, g)
      break
    case DORMIDO:
    case DORMIDO_ALARMA:
      if (think.c3 === 1) pad.press |= PIDE.despertar
      else if (despierto(g)) juego.paso(g, think.t3 === DORMIDO ? MIRAR : ALARMA)
      break
    case MIRAR:
      mirarRuido(juego, g, normal)
      break
    case IR:
      if (juego.navegarA(g, think.objetivo)) juego.paso(g, BUSCAR)
      else if (oye && think.c3 > 32 && think.modetime[0] < 3) {
        think.objetivo.copy(g.ruidoPos)
        juego.paso(g, MIRAR)
      }
      break
    case BUSCAR:
      if (think.l === 20) {
        juego.ponerMarca(g, MARCA.DUDA)
        pad.sound = normal ? VOZ.NADA : VOZ.SIN_RASTRO
      }
      if (juego.mirarAlrededor(g)) juego.thinkReset2(g)
      break
    default:
      juego.thinkReset2(g)
  }

  // Perceptions come after the switch, so a hit or a sighting overrides the sub-step just chosen.
  // Only the first that applies is served in a step.
  if (g.ba1 & PERCIBE.golpe) juego.entrarGolpeado(g)
  else if (g.alertLevel > 2) {
    juego.gopointOrvek()
    juego.descubrir(g)
  } else if (g.ba1 & PERCIBE.cajaRara) juego.entrarCaja(g)
  else if (g.ba1 & PERCIBE.huella) juego.entrarHuellas(g)
  else oyeAlarma(juego, g)
}

/** Stops and listens, longer each time, before he goes to see. */
function mirarRuido(juego: Juego, g: Guardia, normal: boolean): void {
  const { think, pad } = g
  const veces = think.modetime[0]
  if (think.c3 === 1) {
    // Outside the normal layer only the first noise is worth a stop; after that he runs at once,
    // and the count stays as it is.
    if (!normal && veces > 0) {
      pad.mode = 1
      juego.paso(g, IR)
      return
    }
    if (!normal) pad.sound = VOZ.OTRA_VEZ
    else if (veces <= 1) pad.sound = VOZ.OH
    if (veces <= 3) juego.ponerMarca(g, MARCA.ATIENDE)
    g.turn = g.ovDir
  }
  // In the normal layer count 0 lets him go at step 17, counts 1 and 2 at step 49. The count then
  // rises, so he walks to the first noise and runs to the next ones.
  if (think.c3 <= (veces === 0 ? 16 : veces < 3 ? 48 : 0)) return
  if (normal && veces === 0) pad.sound = VOZ.RUIDO
  think.modetime[0]++
  pad.mode = normal && think.modetime[0] < 2 ? 0 : 1
  juego.paso(g, IR)
}

export function entrarGolpeado(juego: Juego, g: Guardia): void {
  g.think.t2 = PENSAR.golpeado
  // A sleeper takes the waking branch only when `contacto` is set as well; otherwise he too goes
  // through REPONERSE.
  const duerme = g.actStatus & CUERPO.dormido && g.ba1 & PERCIBE.contacto
  juego.paso(g, duerme ? PASO.golpeado.DORMIDO : PASO.golpeado.REPONERSE)
}

export function thGolpeado(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  if (think.t3 === PASO.golpeado.DORMIDO) {
    if (think.c3 === 1) pad.press |= PIDE.despertar
    else if (despierto(g)) juego.paso(g, PASO.golpeado.MIRAR)
  } else if (think.t3 === PASO.golpeado.REPONERSE) {
    if (think.c3 > 2 && g.actStatus & CUERPO.quieto) juego.paso(g, PASO.golpeado.MIRAR)
  } else {
    if (think.c3 === 1) g.turn = g.ovDir
    if (think.c3 === 31) {
      pad.sound = VOZ.OH
      juego.ponerMarca(g, MARCA.DUDA)
    }
    // Looking around begins at step 31. Each return below keeps the closing checks from replacing
    // the state just entered.
    if (think.c3 > 30 && juego.mirarAlrededor(g)) {
      juego.thinkReset2(g)
      return
    }
    if (oyeAlarma(juego, g)) return
    if (g.ba1 & PERCIBE.cajaRara) {
      juego.entrarCaja(g)
      return
    }
  }
  if (think.t3 === PASO.golpeado.MIRAR && g.ba1 & PERCIBE.golpe && !(g.ba1 & PERCIBE.contacto))
    juego.paso(g, PASO.golpeado.REPONERSE)
  if (g.alertLevel > 1) {
    juego.gopointOrvek()
    juego.descubrir(g)
  }
}

/** The search is over: back to his post, at a run. */
export function thVolver(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  if (think.c3 === 1) pad.sound = VOZ.VUELVAN
  // At step 33, after about 1.1 s, patrol takes over with his starting position as goal. The
  // checks below run in the same step and can still replace it.
  if (think.c3 === 33) {
    think.objetivo.copy(g.inicioPos)
    think.nodo = g.nodos.length - 1
    think.t2 = PENSAR.patrulla
    juego.paso(g, PASO.patrulla.RODEAR)
    pad.mode = 1
    think.modetime[0] = think.modetime[1] = 0
  }
  if (g.ba1 & PERCIBE.golpe) juego.entrarGolpeado(g)
  else if (g.ba1 & PERCIBE.ruido) juego.entrarRuido(g)
  else if (g.alertLevel > 1) {
    juego.gopointOrvek()
    juego.descubrir(g)
  }
}

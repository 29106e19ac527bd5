// Rounds: a guard walks from node to node, and each node's word says what he does there.
import { difAbs } from './angulos'
import { PASO, PENSAR, PERCIBE, PIDE } from './codigos'
import { ESPERA_MENSAJE } from './guardia'
import type { Juego } from './juego'
import { avanza, LLEGA } from './pensar'
import type { Guardia } from './tipos'
import { posarNodo } from './variantes'

const { RODEAR, ANDAR, ESPERAR } = PASO.patrulla

/** Request of each node action. */
const BOTON_NODO = [
  0,
  PIDE.mirarD,
  PIDE.mirarI,
  PIDE.mirarAbajo,
  PIDE.mirarArriba,
  PIDE.estornudo,
  PIDE.radio,
  PIDE.dormir,
  PIDE.cuello,
  PIDE.estirarse,
  PIDE.pose,
  PIDE.poseI,
  PIDE.poseI2,
  0x4000000,
  0x8000000,
  0,
]
/** What nobody does any more once there was an alert. */
const OCIO = PIDE.radio | PIDE.dormir | PIDE.cuello | PIDE.estirarse
/** Chances in 100. */
const PROB = [100, 50, 25, 10]
/** Actions from here on are done while walking to the next node; later ones are no gesture at all. */
const CAMINANDO = 16
const SIN_GESTO = 26
const CAMBIA_RUTA = 31
/** A node's wait without end, by index. */
const ESPERA_SIN_FIN = 6
const OTRO_NODO = 0.35
const MAX_CADENA = 8

export function siguienteNodo({ think, nodos }: Guardia): void {
  think.nodo = (think.nodo + 1) % nodos.length
  think.objetivo.copy(nodos[think.nodo].p)
}

/**
 * Does what the present node says. Bits: 0 to 4 action, 5 to 7 wait, 8 and 9 facing, 10 and 11 chance,
 * 12 leaves out the next node. True when the guard has to wait here.
 */
export function comandoNodo(juego: Juego, g: Guardia, prof: number): boolean {
  const { think, pad } = g
  const { cmd } = g.nodos[think.nodo]
  const accion = cmd & 31
  const espera = (cmd >> 5) & 7
  const rumbo = (cmd >> 8) & 3

  if (accion === CAMBIA_RUTA) {
    if (juego.reglasVR && juego.rutaNodo) juego.rutaNodo(g, ((cmd >> 10) & 7) + 8 * rumbo)
    else juego.siguienteNodo(g)
    return false
  }
  if (juego.reglasVR && g.myst && posarNodo(juego, g, accion, espera)) {
    juego.siguienteNodo(g)
    return false
  }
  if (espera !== ESPERA_SIN_FIN) {
    if (think.saltar || juego.gvTime % 100 >= PROB[(cmd >> 10) & 3]) {
      think.saltar = false
      juego.siguienteNodo(g)
      return prof < MAX_CADENA && juego.cerca(g, think.objetivo, OTRO_NODO) && juego.comandoNodo(g, prof + 1)
    }
    if (cmd & 0x1000) think.saltar = true
  }

  let boton = accion < SIN_GESTO ? BOTON_NODO[accion % CAMINANDO] : 0
  let pasos = g.esperas[espera]
  if (juego.com.huboAlerta && !g.myst) {
    boton &= ~OCIO
    if (pasos === 450) pasos = 90
  }
  pad.time = pasos
  pad.tmp = boton
  if (accion === 0 && espera === 0) {
    juego.siguienteNodo(g)
    return false
  }
  if (accion >= CAMINANDO) {
    think.enCamino = true
    juego.siguienteNodo(g)
    return false
  }
  if (difAbs(g.dirs[rumbo], g.rot) >= 128) g.turn = g.dirs[rumbo]
  return true
}

/** A node that asks for nothing is passed without a stop, unless the way turns there. */
function seguirDeLargo(juego: Juego, g: Guardia): void {
  const { pad } = g
  if (!juego.directo(g, g.think.objetivo, LLEGA) && difAbs(g.rot, pad.dir) >= 256) pad.dir = -1
}

export function thPatrulla(juego: Juego, g: Guardia): void {
  const { think, pad } = g
  if (think.t3 === RODEAR) {
    if (juego.navegarA(g, think.objetivo)) {
      pad.mode = 0
      juego.paso(g, ANDAR)
    }
  } else if (think.t3 === ESPERAR) {
    pad.press |= pad.tmp
    if (pad.time !== ESPERA_MENSAJE && --pad.time <= 0) {
      juego.siguienteNodo(g)
      juego.paso(g, juego.cerca(g, think.objetivo, OTRO_NODO) && juego.comandoNodo(g) ? ESPERAR : ANDAR)
    }
  } else {
    if (think.enCamino && pad.time > 0) {
      pad.time--
      pad.press |= pad.tmp
    }
    if (juego.directo(g, think.objetivo, LLEGA)) {
      think.enCamino = false
      if (juego.comandoNodo(g)) juego.paso(g, ESPERAR)
      else seguirDeLargo(juego, g)
    } else if (g.ba1 & PERCIBE.cajaCerca) {
      think.t2 = PENSAR.caja
      juego.paso(g, PASO.caja.PATEAR)
      return
    } else if (!avanza(g, think.objetivo)) {
      // Led aside by somebody, he has something between him and the node: round it by the zones.
      juego.paso(g, RODEAR)
    }
  }

  if (g.ba1 & PERCIBE.golpe) juego.entrarGolpeado(g)
  else if (g.ba1 & PERCIBE.cajaRara) juego.entrarCaja(g)
  else if (g.ba1 & PERCIBE.ruido) juego.entrarRuido(g)
  else if (g.ba1 & PERCIBE.huella) juego.entrarHuellas(g)
  else if (g.alertLevel > 2) {
    juego.gopointOrvek()
    juego.descubrir(g)
  }
}

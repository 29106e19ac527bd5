// The round of a doll: how he reaches a point, and what the point's command word makes him do there.
//
// Bits 0 to 4 of the word are what to do, 5 to 7 how long, 8 and 9 where to look, 10 to 15 a number for it.
import { difS, dir4096 } from '../jefes'
import type { Muneco } from './muneco'

/** What to do. 1 to 13 are motions of his own, any other number is nothing but the time spent there. */
const HACE = { ultimaAccion: 13, justo: 15, voz: 16, ultimaVoz: 25, otroPaso: 29, proc: 30, fin: 31 } as const
/** How long, where it is no number of ticks. */
const ESPERA = { accion: 31000, voz: 32000, mensaje: 32001 } as const
export const ESPERAS: readonly number[] = [
  ...[ESPERA.accion, 15, 30, 60, 90],
  ...[ESPERA.voz, ESPERA.mensaje, 30000],
]
export const RUMBOS: readonly number[] = [0, 1024, 2048, 3072]

export const codigoDe = (cmd: number): number => cmd & 0x1f
export const rumboDe = (cmd: number): number => (cmd >> 8) & 3
const esperaDe = (cmd: number): number => (cmd >> 5) & 7
const claveDe = (cmd: number): number => (cmd >> 10) & 0x3f

/** Request bits of what to do; those of `justo` tell that the point has to be met exactly. */
const JUSTO = 0xf
export function bitsDe(codigo: number): number {
  if (codigo >= 1 && codigo <= HACE.ultimaAccion) return 1 << (codigo - 1)
  if (codigo === HACE.justo) return JUSTO
  return codigo >= HACE.otroPaso ? codigo : 0
}

/** On his way to the target point, on the last steps of an exact meeting, or doing what the point says. */
export const CAMINA = 0
export const AJUSTA = 1
export const ACTUA = 2
export type EstadoRuta = typeof CAMINA | typeof AJUSTA | typeof ACTUA

/** Half the square in which a point counts as reached, and from which it is met exactly. */
const CERCA = 350
const AL_LADO = 250
/** He stops to turn when the point lies this far off his way. */
const DE_FRENTE = 64
/** Commands that take no time, in one tick. */
const MAX_SEGUIDOS = 64
/** The voice waits for its cue. */
const SIN_EMPEZAR = 0x40000000

export function cerebroRuta(m: Muneco): void {
  m.rumboDeseado = -1
  m.pedidoAccion = 0
  PASOS[m.estadoRuta](m)
  const { sis, vocesRuta, vozIdx } = m
  const voz = vocesRuta[vozIdx + 1] ?? 0
  if (!m.vivo || !m.precargaVoz || voz <= 0 || sis.streamStatus() !== -1) return
  m.vozIdx++
  sis.voxStream(voz, SIN_EMPEZAR)
}

const PASOS: Record<EstadoRuta, (m: Muneco) => void> = {
  [CAMINA](m) {
    if (m.esperaPunto > 0) {
      m.pedidoAccion |= m.accionPunto
      m.esperaPunto--
    }
    if (!llegoA(m)) return
    if (leerComando(m)) actuar(m)
    else if (m.accionPunto === JUSTO) m.estadoRuta = AJUSTA
  },
  [AJUSTA](m) {
    if (!llegarJusto(m) || !siguientePunto(m)) return
    if (!llegoA(m)) m.estadoRuta = CAMINA
    else if (leerComando(m)) actuar(m)
    else if (m.accionPunto !== JUSTO) m.estadoRuta = CAMINA
  },
  [ACTUA](m) {
    if (!accionTerminada(m) || !siguientePunto(m)) return
    if (!llegoA(m)) m.estadoRuta = CAMINA
    else if (leerComando(m)) {
      actuar(m)
      m.rumboDeseado = -1
    } else m.estadoRuta = m.accionPunto === JUSTO ? AJUSTA : CAMINA
  },
}

function actuar(m: Muneco): void {
  m.pedidoAccion |= m.accionPunto
  if (m.rumboDeseado >= 0) m.turn = m.rumboDeseado
  m.estadoRuta = ACTUA
}

// ---------------------------------------------------------------- reaching a point

/** Near enough; else he wants to go there. */
function llegoA(m: Muneco): boolean {
  const dx = m.puntoActual.p.x - m.mov.x
  const dz = m.puntoActual.p.z - m.mov.z
  if (Math.abs(dx) < CERCA && Math.abs(dz) < CERCA) return true
  m.rumboDeseado = dir4096(dx, dz)
  return false
}

/** Stands exactly on it; else he turns towards it on the spot, and then goes there. */
function llegarJusto(m: Muneco): boolean {
  const { mov, step } = m
  const { p } = m.puntoActual
  const dx = p.x - mov.x
  const dz = p.z - mov.z
  const falta = Math.hypot(dx, dz)
  const alLado = Math.abs(dx) < AL_LADO && Math.abs(dz) < AL_LADO
  // Who stands on it already makes no step to meet it.
  if (falta === 0 || (alLado && falta < Math.hypot(step.x, step.z))) {
    mov.x = p.x
    mov.z = p.z
    step.x = step.z = 0
    return true
  }
  const hacia = dir4096(dx, dz)
  if (Math.abs(difS(hacia, m.rot)) > DE_FRENTE) m.turn = hacia
  else m.rumboDeseado = hacia
  return false
}

/** False when that point is his end. */
function siguientePunto(m: Muneco): boolean {
  m.punto = (m.punto + 1) % m.pts.length
  m.puntoActual = m.pts[m.punto]
  if (codigoDe(m.puntoActual.cmd) === HACE.fin) m.morir()
  return m.vivo
}

// ---------------------------------------------------------------- what a point says

/** True: there is something to do here, or to wait for. False: he goes on to the target as it is now. */
function leerComando(m: Muneco): boolean {
  for (let i = 0; i < MAX_SEGUIDOS; i++) {
    const { cmd } = m.puntoActual
    const codigo = codigoDe(cmd)
    m.esperaPunto = m.tablaEsperas[esperaDe(cmd)]
    if (m.esperaPunto === ESPERA.mensaje || m.esperaPunto === ESPERA.voz) m.clavePunto = claveDe(cmd)

    if ((codigo >= HACE.voz && codigo <= HACE.ultimaVoz) || codigo === HACE.proc) {
      if (codigo === HACE.proc) procDelPunto(m, claveDe(cmd))
      else vozDelPunto(m)
      // What the point before asked for is over: the next one isn't met as exactly as that.
      m.accionPunto = 0
      pasar(m)
      if (!m.vivo || !llegoA(m)) return false
      continue
    }
    m.accionPunto = bitsDe(codigo)
    if (codigo === HACE.otroPaso) {
      m.caminarAlterno = !m.caminarAlterno
      m.esperaPunto = 0
      siguientePunto(m)
      return false
    }
    if (m.accionPunto === 0 && m.esperaPunto === ESPERA.accion) {
      pasar(m)
      return false
    }
    if (codigo === HACE.justo) {
      m.esperaPunto = 0
      m.rumboDeseado = m.rot
      return false
    }
    m.rumboDeseado = m.tablaRumbos[rumboDe(cmd)]
    return true
  }
  return false
}

/** On without a stop. */
function pasar(m: Muneco): void {
  m.esperaPunto = 0
  m.rumboDeseado = m.rot
  siguientePunto(m)
}

function procDelPunto(m: Muneco, k: number): void {
  const proc = m.procsPunto[k] ?? -1
  if (proc < 0) return
  m.log('proc', { proc })
  m.execProc(proc)
}

/** Gives the voice that was loaded ahead its cue, or starts the next one. */
function vozDelPunto(m: Muneco): void {
  const { sis } = m
  if (sis.streamStatus() !== -1) {
    sis.streamPlayStart()
    return
  }
  const c = m.vocesRuta[++m.vozIdx] ?? 0
  if (c <= 0) return
  m.log('voz', { c })
  sis.voxStream(c, 0)
}

/** What the point asked for is over; until then it is asked for again. */
function accionTerminada(m: Muneco): boolean {
  if (!yaEsta(m)) {
    m.pedidoAccion |= m.accionPunto
    return false
  }
  if (m.esperaPunto === ESPERA.mensaje) m.clavePunto = 0
  m.esperaPunto = 0
  return true
}

function yaEsta(m: Muneco): boolean {
  const { clavePunto: k } = m
  switch (m.esperaPunto) {
    case ESPERA.mensaje:
      return m.msgs.includes(k)
    case ESPERA.accion:
      return m.finMov
    case ESPERA.voz:
      return m.sis.streamStatus() === -1 || (k > 0 && (m.lineasVoz[k - 1] ?? 0) <= lineasDichas(m))
    default:
      return m.esperaPunto-- <= 0
  }
}

/** Subtitle lines of the playing voice that have begun. */
function lineasDichas({ sis }: Muneco): number {
  const { flujo } = sis
  const lineas = flujo.estado === 2 ? flujo.listo?.datos?.sub : null
  if (!lineas) return 0
  const s = flujo.segundos()
  let n = 0
  for (const [t0] of lineas) if (t0 <= s) n++
  return n
}

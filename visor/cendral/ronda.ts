// One tick of play: the clock, the goals, what guards leave behind.
import type { Object3D } from 'three'
import { registrarError } from '../comun/registro'
import { FPS, MM } from '../comun/unidades'
import { WP } from '../inventario'
import type { Guardia } from '../juego'
import { agotada } from './agotada'
import type { Cendral } from './cendral'
import { SE } from './constantes'

/** Bullets that lie on the floor. */
export interface Municion {
  o: Object3D
  n: number
  /** Ticks left. */
  t: number
}

/** No script may hold the player for longer, ticks. */
const PAD_MAX = 1800
/** The last stretch of a clock, in which each second is heard. */
const APURA = 300
/** A counter that has reached its goal is looked at before the way opens. */
const ESPERA = 30
const CUENTA = { se: SE.CUENTA, vol: 0x50 } as const
const RECOGE = { se: 22, cerca: 0.8, max: 50 } as const
/** Half sizes of the goal's box, and how far above the feet its middle is looked for, m. */
const CAJA = { lado: 0.5, alto: 1, sobre: 1 } as const

/** One second of the last ten goes by. */
export const pita = (resta: number): boolean => resta > 0 && resta < APURA && resta % FPS === FPS - 1

const sigueViva = ({ accion, faseout, estado }: Guardia): boolean =>
  accion !== 'muerto' && !faseout && estado !== 'muerto'

/** Each step may end the round: then the rest of the tick is left out. */
const PASOS: readonly ((c: Cendral) => void)[] = [
  c => {
    c.cuadroVigilancia()
    c.blancos?.cuadro()
  },
  c => {
    c.guion?.cuadro()
    c.cuadroCinema()
  },
  c => {
    soltarPad(c)
    mensajesTarde(c)
    c.cuadroTrampas()
  },
  c => c.contenido.cuadro?.(c),
]

export function cuadroJuego(c: Cendral): void {
  for (const paso of PASOS) {
    paso(c)
    if (c.estado !== 'juego') return
  }
  if (c.vr2) {
    c.cuadroVR2()
    return
  }
  if (!reloj(c)) return
  metaTiro(c)
  metaMinas(c)
  metaCuenta(c)
  if (agotada(c)) return
  recoger(c)
  if (c.metaLista && enMeta(c) && !c.contenido.meta?.(c)) c.ganar()
}

function soltarPad(c: Cendral): void {
  const { J } = c
  if (!J?.padVR) c.padT = 0
  else if (++c.padT > PAD_MAX) {
    J.padVR = 0
    c.padT = 0
    registrarError('vr', 'the script of this room held the player for a minute: he moves again')
  }
}

function mensajesTarde(c: Cendral): void {
  c.fCtrl++
  if (c.mensajesTarde.length === 0) return
  const ahora = c.mensajesTarde.filter(m => m.t <= c.fCtrl)
  c.mensajesTarde = c.mensajesTarde.filter(m => m.t > c.fCtrl)
  for (const { a, que } of ahora) c.mesgGuion(a, que)
}

/** False once time is up. */
function reloj(c: Cendral): boolean {
  if (!c.relojCorre || c.relojPausa) return true
  c.tiempo++
  if (c.limite === null) return true
  const resta = c.limite - c.tiempo
  if (pita(resta)) c.sonar(SE.PITIDO)
  if (resta > 0) return true
  c.sonar(SE.FIN_TIEMPO)
  c.vozOver = c.vr?.voz ?? null
  c.perder('tiempo')
  return false
}

function metaTiro(c: Cendral): void {
  const tiro = c.vr?.tiro
  if (!tiro || c.metaLista || c.guardias.some(sigueViva)) return
  if (!c.guion) c.mostrarMeta(true)
  else if (tiro.proc !== undefined && !c.procTiro) {
    c.procTiro = true
    c.correrProcVR(tiro.proc)
  }
}

/** The player has found all mines. */
function metaMinas(c: Cendral): void {
  const f = c.vr?.fennicks
  if (!f || c.metaLista || c.procClay || (c.invDisco?.armas[WP.FENNICK] ?? 0) < f.n) return
  c.procClay = true
  alcanzada(c, f.proc)
}

/** Through the room's script where it has a say. */
function alcanzada(c: Cendral, proc: string | undefined): void {
  if (c.guion && proc !== undefined) c.correrProcVR(proc)
  else c.mostrarMeta(true)
}

function metaCuenta(c: Cendral): void {
  const b = c.vr?.blancos
  if (!b || c.nombresCuenta.size === 0 || c.metaLista) return
  c.cuenta = Math.min(c.cuenta, b.n)
  if (c.cuenta > c.cuentaVista) {
    c.cuentaVista = c.cuenta
    c.cuentaRojo = 1
    c.sonar(CUENTA.se, CUENTA.vol)
  }
  if (c.cuenta >= b.n && ++c.cuentaT >= ESPERA) c.mostrarMeta(true)
}

function recoger(c: Cendral): void {
  const { J, ctx } = c
  for (const d of c.drops) {
    if (!d.o.visible) continue
    if (--d.t <= 0) d.o.visible = false
    else if (J && d.o.position.distanceTo(ctx.jugador.position) < RECOGE.cerca) {
      d.o.visible = false
      c.sonar(RECOGE.se)
      const max = (c.carrera?.modo === 4 && c.carrera.max) || RECOGE.max
      const { arma } = J
      const todas = Math.min(max, c.balasTotales + d.n)
      if (arma.balas === 0) arma.balas = Math.min(arma.cargador, todas)
      arma.reserva = todas - arma.balas
    }
  }
}

function enMeta(c: Cendral): boolean {
  const p = c.vr?.meta?.p
  if (!p) return false
  const { x, y, z } = c.ctx.jugador.position
  return (
    Math.abs(x - p[0] * MM) <= CAJA.lado &&
    Math.abs(z - p[2] * MM) <= CAJA.lado &&
    Math.abs(y + CAJA.sobre - p[1] * MM) <= CAJA.alto
  )
}

/** The way out opens, once. */
export function mostrarMeta(c: Cendral, conSonido: boolean): void {
  if (c.metaLista) return
  c.metaLista = true
  if (c.meta) c.meta.visible = true
  if (conSonido) c.sonar(SE.META)
  c.emit('meta', {})
}

export function correrProcVR(c: Cendral, proc: string): void {
  c.guion?.correr(Number.parseInt(proc, 16))
  if (c.estado !== 'juego' || c.metaLista) return
  // The script shows the marker by itself when it wants to.
  c.metaLista = true
  c.emit('meta', {})
}

/** A target has burst; so many have by now. */
export function alRomper(c: Cendral, rotos: number): void {
  const b = c.vr?.blancos
  if (c.vr2 || !b || rotos < b.n || c.metaLista || c.procBlancos) return
  c.procBlancos = true
  alcanzada(c, b.proc)
}

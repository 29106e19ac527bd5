// The closed radio: it rings, opens by itself or by the player's button, and closes again.
import { type LecturaPad, P } from './botones'
import { MUSICA, SE } from './sonidos'
import { estadoNuevo } from './tarea'
import { ESTADO } from './tipos'
import type { Vocast } from './vocast'

/** Ticks that a call rings, and that a forced one does before it opens by itself. */
const SUENA = 360
const SUENA_FORZADA = 40
/** From `tiempo` 5 on a call is forced. */
const FORZADA = 5

/** The banner blinks twice in each round of so many ticks, until so many are left. */
const RONDA = 40
const SIN_AVISO = 80
/** The last ring that is heard begins above it. */
const SIN_TONO = 240

const NADA: LecturaPad = { press: 0, release: 0, status: 0 }

/** Then it neither opens nor rings on. */
export const bloqueada = (v: Vocast): boolean => v.guion.radioOff || v.vozJuego !== null

export function abrir(v: Vocast): boolean {
  if (v.abierto || !v.listo || bloqueada(v)) return false
  v.pasoCerrado(true, NADA)
  return v.abierto
}

export function llamadaEntrante(v: Vocast, freq: number, code: number, tiempo: number): void {
  const forzada = tiempo >= FORZADA
  const timer = tiempo === 0 ? SUENA : forzada ? SUENA_FORZADA : -tiempo
  Object.assign(v.entrante, { freq, code, timer, forzada })
  v.mostrarBoton()
}

export function olvidarLlamada(v: Vocast): void {
  Object.assign(v.entrante, { freq: 0, code: 0, timer: 0, forzada: false })
  v.mostrarBoton()
}

export function resetLlamada(v: Vocast): void {
  olvidarLlamada(v)
  v.avisoVisible = false
  v.dibujarAviso()
}

/** A radio that can't open holds nobody. */
export const padTrabado = (v: Vocast): boolean =>
  v.listo &&
  !v.abierto &&
  v.entrante.freq !== 0 &&
  v.entrante.forzada &&
  !bloqueada(v) &&
  v.op.puedeAbrir?.() !== false

export function pasoCerrado(v: Vocast, forzarSelect: boolean, pad: LecturaPad): void {
  if (bloqueada(v)) return
  if (v.op.puedeAbrir?.() === false) {
    v.avisoVisible = false
    return
  }
  const { entrante } = v
  const llaman = entrante.freq !== 0
  if (forzarSelect || pad.press & P.SELECT || (llaman && entrante.timer < 0)) abrirPantalla(v)
  else if (llaman) sonar(v)
  else v.avisoVisible = false
}

function abrirPantalla(v: Vocast): void {
  const { entrante } = v
  v.cb = { tipo: 0xf, freq: 0 }
  v.abierto = true
  v.estado = ESTADO.abre
  v.cont = 8
  v.repDir = v.repCont = v.calma = 0
  v.cs = estadoNuevo()
  v.imprimir(null)
  v.fadeCount = 255
  v.fadeStep = -32
  if (entrante.freq) {
    v.freq = entrante.freq
    if (entrante.timer === -2 || entrante.timer === -4) {
      v.fadeCount = v.fadeStep = 0
      v.estado = ESTADO.dial
    }
    if (entrante.forzada) entrante.timer = -1
  }
  v.op.musica?.(MUSICA.baja)
  v.avisoVisible = false
  v.dibujarAviso()
  v.mostrarCapa(true)
  v.acomodar()
  v.op.alAbrir?.()
}

function sonar(v: Vocast): void {
  const { entrante } = v
  const { forzada } = entrante
  const timer = --entrante.timer
  if (timer <= 0) {
    if (forzada) entrante.timer = -1
    else olvidarLlamada(v)
  }
  v.avisoVisible = false
  if (!forzada && timer <= SIN_AVISO) return
  const t = (SUENA + RONDA - 1 - timer) % RONDA
  v.avisoVisible = t < 26 && t % 13 < 8
  if (t === 0 && (forzada || timer > SIN_TONO)) v.se(SE.CALL)
}

/** Its stage ends: it closes without a word to the script, which goes, too. */
export function cortar(v: Vocast): void {
  if (!v.abierto) return
  v.cb = { tipo: 0xf, freq: 0 }
  v.cerrarDelTodo()
}

export function cerrarDelTodo(v: Vocast): void {
  v.abierto = false
  v.estado = ESTADO.abre
  v.mostrarCapa(false)
  v.tareaId++
  v.sueño.seguir = null
  v.sueño.pendiente = false
  v.cs.tareaViva = false
  olvidarLlamada(v)
  v.pararVoz()
  const { tipo, freq } = v.cb
  v.guion.alCerrarVocast(tipo, freq)
  v.op.alCerrar?.({ tipo, freq })
}

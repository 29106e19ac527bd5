// The player dies: his body falls, he reads why, and the stage begins again from where he entered it.

import { registrar } from '../comun/registro'
import type { Juego } from '../juego'
import { sonido } from '../sonido'
import { aviso } from './avisos'
import { guion } from './enlaces/guion_vivo'
import { TACTIL } from './escena_base'
import { E } from './estado'
import { ganchos } from './ganchos'
import { PASOS, ponerComponente } from './orden'
import { continuar } from './salidas'

const CAUSA: Record<NonNullable<Juego['ov']['causa']>, string> = {
  bala: 'Te alcanzó una bala',
  golpe: 'Un golpe acabó con vos',
  explosion: 'Te alcanzó una explosión',
  aire: 'Te quedaste sin aire',
  corriente: 'Te mató la corriente',
}
const SIGUE = `${TACTIL ? 'Tocá la pantalla' : 'Apretá una tecla'} para empezar de nuevo`
/** Seconds until a key counts, and until it goes on by itself. */
const ESPERA = { tecla: 1.2, sola: 7 } as const

let muriendo: { t: number; tecla: boolean } | null = null

function morir(motivo?: string): void {
  if (muriendo) return
  registrar('juego', 'GAME OVER')
  muriendo = { t: 0, tecla: false }
  E.muerteOrvek = { t: 0 }
  sonido.gameOver()
  const voz = guion.gameOver()
  if (voz >= 0) void guion.vocast?.reproducirVoz(voz, { retraso: 2 })
  const causa = E.juego?.ov.causa
  aviso(`${motivo ?? (causa ? CAUSA[causa] : 'Orvek murió')}. ${SIGUE}`, ESPERA.sola * 1000)
}

function cuadro(dt: number, dtReal: number): void {
  const m = muriendo
  if (!m || dt === 0) return
  m.t += dtReal
  if (E.juego?.botonMando()) m.tecla = true
  if (m.t < ESPERA.tecla) m.tecla = false
  if (E.cambiando || (!m.tecla && m.t < ESPERA.sola)) return
  aviso('', 0)
  void continuar()
}

/** Whatever stage comes next, he is alive in it. */
ponerComponente('muerte', {
  soltar(): void {
    muriendo = null
    E.muerteOrvek = null
  },
})

export function conectarMuerte(): void {
  ganchos.gameOver = morir
  PASOS.reglas.muerte = cuadro
  // Who dies on the run still holds his key: its repeats don't count.
  const tecla = (e: Event) => {
    if (muriendo && !(e instanceof KeyboardEvent && e.repeat)) muriendo.tecla = true
  }
  addEventListener('keydown', tecla)
  addEventListener('pointerdown', tecla)
}

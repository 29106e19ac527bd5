// The player dies: his body falls, he reads why, and the game-over screen asks whether he goes on.

import { registrar } from '../comun/registro'
import type { Juego } from '../juego'
import { sonido } from '../sonido'
import { aviso } from './avisos'
import { guion } from './enlaces/guion_vivo'
import { preguntarFin } from './enlaces/partida'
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
  vapor: 'Te quemó el vapor',
  agua: 'Te arrastró el agua',
}
/** Seconds until he lies. */
const CAIDA = 1.4
/** The cause stays while the screen goes dark. */
const LEER = 5000 // ms

let muriendo: { t: number } | null = null

function morir(motivo?: string): void {
  if (muriendo) return
  registrar('juego', 'GAME OVER')
  muriendo = { t: 0 }
  E.muerteOrvek = { t: 0 }
  sonido.gameOver()
  const voz = guion.gameOver()
  if (voz >= 0) void guion.vocast?.reproducirVoz(voz, { retraso: 2 })
  const causa = E.juego?.ov.causa
  aviso(`${motivo ?? (causa ? CAUSA[causa] : 'Orvek murió')}.`, LEER)
}

function cuadro(dt: number): void {
  if (!muriendo || dt === 0 || muriendo.t > CAIDA || E.cambiando) return
  muriendo.t += dt
  if (muriendo.t > CAIDA) preguntarFin()
}

/** Whatever stage comes next, he is alive in it. */
ponerComponente('muerte', {
  soltar(): void {
    muriendo = null
    E.muerteOrvek = null
    E.gameOver?.cerrar()
  },
})

export function conectarMuerte(): void {
  ganchos.gameOver = morir
  ganchos.reempezar = continuar
  PASOS.reglas.muerte = cuadro
}

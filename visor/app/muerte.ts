// The player dies: his body falls, he reads why, and the game-over screen asks whether he goes on.

import { registrar } from '../comun/registro'
import { decir, type Frase } from '../idioma'
import type { Juego } from '../juego'
import { sonido } from '../sonido'
import { aviso } from './avisos'
import { guion } from './enlaces/guion_vivo'
import { preguntarFin } from './enlaces/partida'
import { E } from './estado'
import { ganchos } from './ganchos'
import { PASOS, ponerComponente } from './orden'
import { continuar } from './salidas'

const CAUSA: Record<NonNullable<Juego['ov']['causa']>, Frase> = {
  bala: { en: 'You were shot', es: 'Te alcanzó una bala' },
  golpe: { en: 'You were beaten to death', es: 'Te derribaron a golpes' },
  explosion: { en: 'The blast got you', es: 'Te alcanzó una explosión' },
  aire: { en: 'You ran out of air', es: 'Te quedaste sin aire' },
  corriente: { en: 'The current killed you', es: 'Te mató la corriente' },
  vapor: { en: 'The steam scalded you', es: 'Te quemó el vapor' },
  agua: { en: 'The water swept you away', es: 'Te arrastró el agua' },
}
const SIN_CAUSA: Frase = { en: 'Orvek is dead', es: 'Orvek murió' }
/** Seconds until he lies. */
const CAIDA = 1.4
/** The cause stays while the screen goes dark. */
const LEER = 5000 // ms

let muriendo: { t: number } | null = null

function morir(motivo?: string): void {
  if (muriendo) return
  // A room begins again in its own way.
  if (E.cendral?.activo) {
    E.cendral.perder('muerte')
    return
  }
  muriendo = { t: 0 }
  E.muerteOrvek = { t: 0 }
  sonido.gameOver()
  const voz = guion.gameOver()
  if (voz >= 0) void guion.vocast?.reproducirVoz(voz, { retraso: 2 })
  const causa = E.juego?.ov.causa
  aviso(`${motivo ?? decir(causa ? CAUSA[causa] : SIN_CAUSA)}.`, LEER)
}

function cuadro(dt: number): void {
  if (!muriendo || dt === 0 || muriendo.t > CAIDA || E.cambiando) return
  muriendo.t += dt
  if (muriendo.t <= CAIDA) return
  registrar('juego', 'GAME OVER')
  preguntarFin()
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

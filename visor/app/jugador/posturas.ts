// Standing, crouching, lying down; knocking on a wall, or punching.

import { Vector3 } from 'three'
import { PAD } from '../../comun/equipo'
import { FPS } from '../../comun/unidades'
import { hayMandoDemo, nombreDe } from '../../controles'
import { ducto } from '../../ducto'
import { decir, type Frase } from '../../idioma'
import { aviso } from '../avisos'
import { cam, enVR, rig } from '../escena_base'
import { E, enJuegoReal, sinPad } from '../estado'
import { ganchos } from '../ganchos'
import { primerGolpe } from '../nivel/rayos'
import { paredes, RADIO } from './colision'
import { ARRIBA } from './control'
import { camaraJuegoActiva, terceraPersona } from './vistas'

/** Room needed above the probe to rise from each posture; the probe starts this high above the feet. */
const LUGAR = { desde: 0.5, agachado: 1, tierra: 1.2 } as const
const T = { levantarse: 14, toc: 18, tocSinArma: 24, golpe: 34 } as const // ticks
const SE_POSTURA = { seco: 8, agua: 183 } as const
/** Reach of a knock on a wall ahead. */
const ALCANCE = 1.2
const FRASES = {
  agachado: { en: 'Crouching', es: 'Agachado' },
  sinLugar: { en: 'Crouching (no room to stand up)', es: 'Agachado (no hay lugar para pararse)' },
  pie: { en: 'Standing', es: 'De pie' },
  sinPared: { en: 'No wall within reach', es: 'No hay pared cerca' },
} as const
const tendido = (): Frase => {
  const b = nombreDe('cruz')
  return { en: `Lying down (${b}: get up)`, es: `Cuerpo a tierra (${b}: pararse)` }
}

const desde = new Vector3()
const frente = new Vector3()

/** The rustle of a change of posture. */
export function sePostura(): void {
  if (enJuegoReal()) ganchos.seEn?.(E.juego?.ov.enAgua ? SE_POSTURA.agua : SE_POSTURA.seco)
}

/** Collision walls stand upright: a ceiling is found in what is seen. */
function hayTecho(alto: number): boolean {
  desde.copy(rig.position).y += LUGAR.desde
  return [paredes(), E.colisiones].some(mallas => primerGolpe(desde, ARRIBA, alto, mallas))
}

function ponerPostura(agachado: boolean, reptando: boolean, frase: Frase): void {
  E.agachado = agachado
  E.reptando = reptando
  sePostura()
  aviso(decir(frase))
}

/** His body hears no button: dead, without his pad, led by a recorded one, or while a sight uses them. */
export const sordo = (): boolean =>
  E.muerteOrvek !== null || sinPad() || E.padDemo?.activo === true || ganchos.botonMira?.() === true

/** The posture button. Lying down from a crouch happens by moving, but in the headset and outside the game by it. */
export function alternarAgachado(): void {
  // It also cuts a recorded pad, and at once: a tap may be over before the next frame looks.
  if (E.padDemo?.cancelar()) {
    E.teclas.KeyC = false
    return
  }
  if (sordo()) return
  if (!E.agachado) ponerPostura(true, false, FRASES.agachado)
  else if (E.reptando) {
    if (hayTecho(LUGAR.tierra)) {
      E.reptando = false
      aviso(decir(FRASES.sinLugar))
      return
    }
    ponerPostura(false, false, FRASES.pie)
    if (enJuegoReal() && !enVR()) E.tTransPostura = T.levantarse / FPS
  } else if (enJuegoReal() && hayTecho(LUGAR.agachado)) aviso(decir(FRASES.sinLugar))
  else if (enJuegoReal() && (!enVR() || hayMandoDemo())) ponerPostura(false, false, FRASES.pie)
  else ponerPostura(true, true, tendido())
}

/** A knock that guards hear; a hand on a switch is none. */
function tocar(p: Vector3): void {
  if (ganchos.enLaMano?.()) return
  ganchos.sonido?.('toc', p)
  E.juego?.ruidoPared(p)
}

/** False when there is only a wall to hit. Blows turn him to whom they are meant for. */
function pegar(): boolean {
  const { juego } = E
  if (!juego) return false
  juego.giroGolpe = null
  if (!juego.golpear(rig.position, frente)) return false
  if (juego.giroGolpe !== null && terceraPersona()) E.rumbo = juego.giroGolpe
  return true
}

/**
 * The action button: knocks on the wall behind the player's back, else punches. `callado` says nothing of a blow into
 * the air.
 */
export function golpearPared(callado = false): void {
  if (sordo()) return
  // Of keys, pad and fingers the script's traps know by themselves. In the headset nothing else would tell them.
  if (enVR()) E.botonesGuion |= PAD.CIR
  E.armas?.detonar()
  if (ducto.activo || E.orvekScript.motion) return
  // A lift's panel. Asked here, as a tap may be over before the next frame looks.
  if (!E.congeladoJefe && E.din?.ascensorUI.llamar(rig.position)) return
  // Traps that only fire for somebody who stands: he rises first, and the kept button fires them then.
  if (enVR() && E.agachado && enJuegoReal() && ganchos.trampaDePie?.() && E.casco?.pararse()) return
  if (E.pared) {
    E.ladoGolpe = E.ladoGolpe === 'd' ? 'i' : 'd'
    const armado = !E.armas || (E.inventario?.arma ?? 0) >= 0
    E.tGolpePared = (armado ? T.toc : T.tocSinArma) / FPS
    desde.copy(rig.position).y += E.agachado ? 0.5 : 1
    tocar(desde.addScaledVector(E.pared.n, -(RADIO + 0.05)))
    return
  }
  E.tGolpe = T.golpe / FPS
  E.tApunta = 0
  if (enVR() && !camaraJuegoActiva()) cam.getWorldDirection(frente).setY(0).normalize()
  else {
    const r = terceraPersona() ? E.rumbo : E.yaw
    frente.set(-Math.sin(r), 0, -Math.cos(r))
  }
  if (pegar()) return
  desde.copy(rig.position).y += 1
  const g = primerGolpe(desde, frente, ALCANCE, paredes())
  if (g) tocar(g.punto)
  else if (!callado) aviso(decir(FRASES.sinPared))
}

// The fire button: aims with the view, grabs who stands within reach, fires, and shows the shot.
import { Vector3 } from 'three'
import type { Resultado } from '../../armas'
import { WP } from '../../comun/equipo'
import { FPS } from '../../comun/unidades'
import { vibrarDisparo } from '../../controles'
import { ducto } from '../../ducto'
import type { Juego } from '../../juego'
import { efectoTiro } from '../arma/efectos'
import { patear } from '../arma/pose'
import { E, sinPad } from '../estado'
import { ganchos } from '../ganchos'
import { puede } from '../modos'
import { PASOS } from '../orden'
import { miraOrvek } from './punteria'
import { armaEnMano } from './velocidad'
import { camaraJuegoActiva, vrModo } from './vistas'
import { darZancada, seguirZancada } from './zancada'

/** Under the game camera the nearest guard ahead is aimed at. */
const AYUDA = { alcance: 6.1, coseno: Math.cos(Math.PI / 4), alto: 1.1 } as const
const CON_AYUDA: ReadonlySet<number> = new Set([WP.TERVIK, WP.BRANNOC])
/** Seconds that the player keeps aiming, that his arm kicks. */
const T = { apunta: 0.8, disparo: 7 / FPS } as const

const o = new Vector3()
const d = new Vector3()
const v = new Vector3()

/** Turns the shot, and the body, to the nearest guard ahead. */
function buscarBlanco(): void {
  const frente = d.clone()
  let cerca: number = AYUDA.alcance
  for (const g of E.guardias) {
    // Who still falls has had enough: the next one shoots.
    if (g.inactivo || g.vital <= 0 || g.accion === 'muerto' || g.accion === 'cuelloRoto') continue
    v.copy(g.o.position).sub(o).y += AYUDA.alto
    const lejos = v.length()
    if (lejos >= cerca || v.dot(frente) <= AYUDA.coseno * lejos) continue
    cerca = lejos
    d.copy(v).normalize()
    E.rumbo = Math.atan2(-d.x, -d.z)
  }
}

/** Leaves origin and direction of the shot in `o` and `d`. */
function apuntar(): void {
  const mira = miraOrvek()
  o.copy(mira.o)
  d.copy(mira.d)
  if (camaraJuegoActiva() && CON_AYUDA.has(armaEnMano())) buscarBlanco()
}

/** Somebody within reach is grabbed, squeezed or thrown instead. Weapons see to that by themselves. */
function sujetar(juego: Juego): boolean {
  juego.botonAgarre(true)
  return juego.agarrado !== null || juego.ov.accion !== null
}

/** He has his hands free and his pad, and nothing else has the screen. */
const libre = (juego: Juego): boolean =>
  puede('cuerpo') && !juego.muerto && !E.vuelo && !sinPad() && !ducto.activo && !juego.orvekBloqueado()

function disparar(): void {
  const { juego, armas } = E
  if (!juego || !libre(juego)) return
  if (armaEnMano() < 0) darZancada(juego)
  if (!armas && sujetar(juego)) return
  apuntar()
  if (!armas) {
    alzar(true)
    const r = juego.disparar(o, d)
    if (!r) return
    vibrarDisparo()
    efectoTiro(r, o, d)
    return
  }
  // The pistol is only raised now: it fires when the button comes up.
  if (armaEnMano() >= 0 && !juego.agarrado) alzar(armaEnMano() !== WP.TERVIK)
  const r = armas.disparar(o, d)
  if (r?.impacto) efectoTiro(r, o, d)
  // A launcher kicks without a flash.
  else if (r?.retroceso) patear(r.retroceso, false)
}

function soltar(): void {
  const { juego, armas } = E
  if (!armas) {
    juego?.botonAgarre(false)
    return
  }
  if (!juego || !libre(juego)) armas.tervikListo = false
  apuntar()
  armas.soltar(o, d)
}

/** The body aims for a moment, and shows the shot. */
function alzar(dispara: boolean): void {
  E.tApunta = T.apunta
  if (dispara) E.tDisparo = T.disparo
  // In the headset's view from behind, the hand aims and the body follows it.
  if (vrModo() === 'tercera') E.rumbo = Math.atan2(-d.x, -d.z)
}

/** Bullets that leave after the press: bursts, and the pistol's. */
export function alRafaga(r: Resultado, desde: Vector3, hacia: Vector3): void {
  if (!r.impacto) return
  o.copy(desde)
  d.copy(hacia)
  alzar(true)
  efectoTiro(r, o, d)
}

function cuadro(dt: number): void {
  seguirZancada(dt)
  E.tApunta = Math.max(0, E.tApunta - dt)
  // He keeps aiming as long as he holds the button.
  if (E.armas?.gatillo && armaEnMano() >= 0) E.tApunta = T.apunta
  E.tDisparo = Math.max(0, E.tDisparo - dt)
}

export function conectarDisparo(): void {
  ganchos.disparar = disparar
  ganchos.soltarDisparo = soltar
  PASOS.pantalla.disparo = cuadro
}

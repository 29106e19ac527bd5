// Where the player wants to go in this frame: keys, sticks, recorded pads and the headset's hands.

import { Vector3 } from 'three'
import { asomarse } from '../../asomarse'
import { registrar } from '../../comun/registro'
import { ANG, FPS, limitar } from '../../comun/unidades'
import { hayMandoDemo, palanca, quest } from '../../controles'
import { ducto } from '../../ducto'
import { decir } from '../../idioma'
import { aviso } from '../avisos'
import { ALTURA_OJOS, enVR, R, rig } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { golpe } from '../nivel/rayos'
import { cabezaOrvek } from './ojos'
import { cruzar, ojoEnDucto, recordarRumbo } from './umbral'
import { camaraJuegoActiva } from './vistas'

/** Turn of tank controls and of the game camera's first person, a tick. */
const GIRO_TICK = 32 * ANG
/** Longest time that the script may keep the pad, ticks. */
const MAX_PAD_SUELTO = 1800
/** Part of the stick's throw that is full speed in the headset. */
const TIRO_LLENO = 0.6
/** A stick is pushed to the side from this part of its throw on; with less it is pushed ahead. */
const LADO = 0.38
const TIEMPO_TIERRA = 12 / FPS // s
const MIRAR = { arriba: -320, abajo: 400 } as const

/** The answer: forward, right, up, and the heading and elevation that they refer to. */
export const rumboPedido = { f: 0, s: 0, u: 0, yaw: 0, pitch: 0, andar: false }
const o = rumboPedido

const algunVivo = () => E.jefes?.lista.some(j => j.vivo && j.pelea) ?? false // a fight needs the pad

/** Ends the script's hold on the pad where nobody else does. */
function revisarPadGuion(): void {
  const p = E.padGuion
  if (p.st !== (E.nivel?.id ?? null) || algunVivo()) {
    p.suelto = false
    return
  }
  o.f = o.s = 0
  if ((ganchos.tiempoGuion?.() ?? 0) - p.desde > MAX_PAD_SUELTO) {
    p.suelto = false
    registrar('guion', 'pad -r sin pad -s en 60 s: el visor devuelve el control')
  }
}

function leerTeclas(): void {
  const t = E.teclas
  const hay = (a: string, b: string) => (t[a] || t[b] ? 1 : 0)
  o.f = hay('KeyW', 'ArrowUp') - hay('KeyS', 'ArrowDown') + E.tac.y
  o.s = hay('KeyD', 'ArrowRight') - hay('KeyA', 'ArrowLeft') + E.tac.x
  o.u = (t.KeyE ? 1 : 0) - (t.KeyQ ? 1 : 0)
  o.andar = !!(t.ShiftLeft || t.ShiftRight || E.tac.correr)
  if (E.padDemo?.activo) {
    o.f = E.pdMov.f
    o.s = E.pdMov.s
    o.andar = false
  } else if (E.padGuion.suelto && !E.esperaSalida) revisarPadGuion()
  if (E.esperaSalida) o.f = o.s = 0
}

const stick = { x: 0, y: 0, m: 0 }

function girarMano(x: number, y: number, dt: number): void {
  const casco = E.casco
  if (!casco) return
  if (quest.giro === 'suave') {
    palanca(x, 0, quest.zonaMuerta, stick)
    if (stick.x) casco.girarRig(((-stick.x * quest.velGiro * Math.PI) / 180) * dt)
  } else if (Math.abs(x) > 0.7 && E.giroListo) {
    E.giroListo = false
    casco.girarRig((-Math.sign(x) * (quest.angulo || 30) * Math.PI) / 180)
  } else if (Math.abs(x) < 0.3) E.giroListo = true
  if (E.vuelo && Math.abs(y) > Math.max(0.3, quest.zonaMuerta)) o.u -= y
}

function leerCasco(dt: number): void {
  const casco = E.casco
  const sesion = R.xr.getSession()
  if (!casco || !sesion) return
  const tanque = casco.tanque()
  if (!casco.ocupaMandos())
    for (const fuente of sesion.inputSources) {
      const ejes = fuente.gamepad?.axes
      if (!ejes || ejes.length < 4) continue
      if (fuente.handedness === casco.manoMov()) {
        palanca(ejes[2], ejes[3], quest.zonaMuerta, stick)
        o.f -= stick.y
        if (!tanque) o.s += stick.x
        else if (stick.x) casco.girarRig(-stick.x * GIRO_TICK * dt * FPS)
      } else if (fuente.handedness === casco.manoArma()) girarMano(ejes[2], ejes[3], dt)
    }
  if (tanque) {
    o.yaw = E.yaw
    o.pitch = 0
    return
  }
  o.yaw = Math.atan2(-casco.mirada.x, -casco.mirada.z)
  o.pitch = Math.asin(limitar(casco.mirada.y, -1, 1))
  const v = quest.dir === 'control' ? casco.frenteMando() : null
  if (v && Math.hypot(v.x, v.z) > 0.25) o.yaw = Math.atan2(-v.x, -v.z)
}

const entradaAsomarse = {
  activo: false,
  ojo: new Vector3(),
  rumbo: 0,
  botones: 0,
  pared: (desde: Vector3, dir: Vector3, far: number) =>
    golpe(desde, dir, far, E.colParedes)?.distancia ?? null,
}

/** L1 and R1 lean the eye round a corner now. */
export const puedeAsomar = () => entradaAsomarse.activo

function asomar(dt: number, enJuegoPrimera: boolean): void {
  const a = entradaAsomarse
  a.activo =
    !enVR() && (E.vista === 'primera' || enJuegoPrimera) && !ducto.activo && enJuegoReal() && !E.vuelo
  a.ojo.copy(rig.position)
  const alto = E.reptando ? 0.35 : E.agachado ? 0.75 : ALTURA_OJOS
  a.ojo.y = (enJuegoPrimera ? cabezaOrvek() : null) ?? a.ojo.y + alto
  a.rumbo = enJuegoPrimera ? E.rumbo : E.yaw
  a.botones = Number(E.teclas.Digit1 ?? false) | (2 * Number(E.teclas.Digit2 ?? false))
  if (asomarse.update(dt, a).bloquea) o.f = o.s = 0
}

/** What turns at one rate only: −1 left, 1 right. Nobody's thumb pushes a stick quite straight ahead. */
export const haciaUnLado = (s: number, f: number): number =>
  Math.abs(s) < LADO * Math.hypot(s, f) ? 0 : Math.sign(s)

/** The game camera looks through the player's eyes: the stick turns him and tilts his look. */
function primeraDelJuego(dt: number): void {
  const ticks = dt * FPS
  const repta = ducto.activo || ojoEnDucto()
  // What a sight brings near would race past; and there the look stays where it was let go.
  const cerca = E.armas?.fovFactor() ?? 1
  const giro = (GIRO_TICK * ticks) / cerca
  E.rumbo -= haciaUnLado(o.s, o.f) * giro
  o.s = 0
  o.yaw = E.rumbo
  if (cerca > 1 && !repta)
    E.mirarJ = limitar(E.mirarJ - (Math.sign(o.f) * giro) / ANG, MIRAR.arriba, MIRAR.abajo)
  else {
    const meta = repta || o.f === 0 ? 0 : o.f > 0 ? MIRAR.arriba : MIRAR.abajo
    E.mirarJ += (meta - E.mirarJ) * Math.min(1, ticks / 4)
  }
  if (!repta) o.f = 0
}

/** Fills `rumboPedido`. `enJuegoPrimera`: the game camera is in its own first person. */
export function pedirRumbo(dt: number, enJuegoPrimera: boolean): void {
  o.yaw = E.yaw
  o.pitch = E.pitch
  leerTeclas()
  if (enVR()) leerCasco(dt)
  if (camaraJuegoActiva()) {
    o.yaw = E.camJuego?.resultado().rumboPad ?? 0
    o.pitch = 0
  }
  asomar(dt, enJuegoPrimera)
  if (!cruzar(o) && enJuegoPrimera) primeraDelJuego(dt)
  else E.mirarJ = 0
  recordarRumbo(o)

  // On screen any tilt of a stick runs; in the headset its throw counts.
  const m = Math.hypot(o.f, o.s)
  if (m > 0.001 && m < 1) {
    const k = (enVR() ? Math.min(1, m / TIRO_LLENO) : 1) / m
    o.f *= k
    o.s *= k
  }
  cambiarPostura(dt)
}

/** Who moves while crouched goes down and crawls; the change itself takes a moment. */
function cambiarPostura(dt: number): void {
  const baja = E.agachado && !E.reptando && !E.vuelo && !E.pared && enJuegoReal()
  if (baja && (!enVR() || hayMandoDemo()) && Math.hypot(o.f, o.s) > 0.2) {
    E.reptando = true
    E.tTransPostura = TIEMPO_TIERRA
    aviso(decir({ en: 'Lying down', es: 'Cuerpo a tierra' }))
  }
  if (E.tTransPostura > 0) {
    E.tTransPostura -= dt
    o.f = o.s = 0
  }
}

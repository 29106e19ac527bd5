// The fire button: aims with the view, grabs who stands within reach, fires, and shows the shot.
import { AdditiveBlending, type Object3D, Sprite, SpriteMaterial, Vector3 } from 'three'
import type { Resultado } from '../../armas'
import { WP } from '../../comun/equipo'
import { FPS } from '../../comun/unidades'
import { vibrarDisparo } from '../../controles'
import { type Juego, pintar } from '../../juego'
import { balaVisual } from '../enlaces/juego'
import { cam, mundo } from '../escena_base'
import { E } from '../estado'
import { ganchos } from '../ganchos'
import { darBala, tope } from '../golpes'
import { PASOS } from '../orden'
import { enPausa } from '../pausa'
import { miraOrvek } from './punteria'
import { armaEnMano } from './velocidad'
import { camaraJuegoActiva, terceraPersona } from './vistas'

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
    if (g.inactivo || g.accion === 'muerto') continue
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

/** He has his hands free, and time passes. */
const puede = (juego: Juego): boolean =>
  !juego.muerto && !E.vuelo && !E.cargaNivel && !enPausa() && !juego.orvekBloqueado()

function disparar(): void {
  const { juego, armas } = E
  if (!juego || !puede(juego) || (!armas && sujetar(juego))) return
  apuntar()
  if (!armas) {
    alzar(true)
    const r = juego.disparar(o, d)
    if (!r) return
    vibrarDisparo()
    mostrar(r)
    return
  }
  // The pistol is only raised now: it fires when the button comes up.
  if (armaEnMano() >= 0 && !juego.agarrado) alzar(armaEnMano() !== WP.TERVIK)
  const r = armas.disparar(o, d)
  if (r?.impacto) mostrar(r)
}

function soltar(): void {
  const { juego, armas } = E
  if (!armas) {
    juego?.botonAgarre(false)
    return
  }
  if (!juego || !puede(juego)) armas.tervikListo = false
  apuntar()
  armas.soltar(o, d)
}

/** The body aims for a moment, and shows the shot. */
function alzar(dispara: boolean): void {
  E.tApunta = T.apunta
  if (dispara) E.tDisparo = T.disparo
}

/** Bullets that leave after the press: bursts, and the pistol's. */
export function alRafaga(r: Resultado, desde: Vector3, hacia: Vector3): void {
  if (!r.impacto) return
  o.copy(desde)
  d.copy(hacia)
  alzar(true)
  mostrar(r)
}

// ---------------------------------------------------------------- what is seen

/** m/s; a tracer shows for a few frames only. */
const VEL_TRAZO = 150
/** Seconds. */
const DURA = { fogonazo: 0.05, chispa: 0.11 } as const

/** Four rays about a bright middle. */
const luz = (color: number): Sprite => {
  const map = pintar(32, (x, y) => {
    const k = 1.2 - Math.hypot(x, y) / 14 - Math.sqrt(Math.abs(x * y)) / 9
    return [255, 255, 255, 255 * Math.min(1, Math.max(0, k))]
  })
  const s = new Sprite(new SpriteMaterial({ map, color, blending: AdditiveBlending, depthWrite: false }))
  s.renderOrder = 5
  s.visible = false
  s.userData.sinColision = true
  s.raycast = () => {}
  return s
}
const fogonazo = { s: luz(0xffd890), t: 0 }
const chispa = { s: luz(0xffb060), t: 0 }
const trazos: { m: Object3D; dir: Vector3; falta: number }[] = []

function encender(l: typeof fogonazo, p: Vector3, tamaño: number, t: number): void {
  mundo.add(l.s)
  l.s.position.copy(p)
  l.s.scale.setScalar(tamaño)
  l.s.material.rotation = Math.random() * 2 * Math.PI
  l.s.visible = true
  l.t = t
}

function mostrar({ impacto, trazadora }: Resultado): void {
  if (impacto) {
    // A tracer was promised its whole range.
    if (trazadora) impacto.copy(o).addScaledVector(d, tope(o, d, o.distanceTo(impacto)))
    darBala(o, d, impacto)
  }
  // Through his own eyes he sees the muzzle below them, to the right.
  if (terceraPersona()) v.copy(o).addScaledVector(d, 0.5)
  else cam.localToWorld(v.set(0.13, -0.12, -0.6))
  encender(fogonazo, v, (terceraPersona() ? 0.22 : 0.13) + 0.1 * Math.random(), DURA.fogonazo)
  // A tracer is still on its way.
  if (!impacto || trazadora) return
  const dir = impacto.clone().sub(v)
  const falta = dir.length()
  dir.normalize()
  if (falta > 1) trazos.push({ m: balaVisual(v, dir), dir, falta })
  encender(chispa, v.copy(impacto).addScaledVector(dir, -0.05), 0.16, DURA.chispa)
}

function cuadro(dt: number): void {
  E.tApunta = Math.max(0, E.tApunta - dt)
  // He keeps aiming as long as he holds the button.
  if (E.armas?.gatillo && armaEnMano() >= 0) E.tApunta = T.apunta
  E.tDisparo = Math.max(0, E.tDisparo - dt)
  for (const l of [fogonazo, chispa]) if (l.s.visible && (l.t -= dt) <= 0) l.s.visible = false
  for (let i = trazos.length - 1; i >= 0; i--) {
    const z = trazos[i]
    const paso = VEL_TRAZO * dt
    z.m.position.addScaledVector(z.dir, paso)
    if ((z.falta -= paso) > 0) continue
    z.m.removeFromParent()
    trazos.splice(i, 1)
  }
}

export function conectarDisparo(): void {
  ganchos.disparar = disparar
  ganchos.soltarDisparo = soltar
  PASOS.pantalla.disparo = cuadro
}

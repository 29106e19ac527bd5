// Gravity, floors and steps, and the way back for somebody who fell out of the world.
import { Vector3 } from 'three'
import { registrar } from '../../comun/registro'
import { cam, enVR, rig } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { primerGolpe } from '../nivel/rayos'
import { PASO } from './colision'
import { ABAJO } from './control'

const GRAVEDAD = { juego: 28.8, libre: 9.8 } // m/s²
/** Highest step: on collision floors standing, low postures, on what is only seen. */
const SUBE = { parado: 1, bajo: 0.2, visible: PASO } as const
/** Floor within this depth is followed down without falling. */
const PEGADO = 0.45
const MAX_AIRE = 3 // s
const FONDO = 80 // m below the stage's start
/** From this height on a step is one that the eye climbs gently. */
const ESCALON = 0.08

const desde = new Vector3()

/** The collision files have floors; otherwise the visible geometry is the floor. */
const conPisos = () => E.modo === 'escenarios' && E.colPisos[0]?.userData.atr !== undefined

function buscarPiso(alcance: number) {
  const col = conPisos()
  const sube = E.agachado ? SUBE.bajo : col ? SUBE.parado : SUBE.visible
  desde.copy(rig.position).y += sube + 0.1
  const g = primerGolpe(desde, ABAJO, sube + 0.1 + alcance, col ? E.colPisos : E.colisiones)
  if (g || !col) return g
  // What is seen fills holes of the collision floor, but isn't climbed like a step.
  const visible = E.agachado ? SUBE.bajo : SUBE.visible
  desde.copy(rig.position).y += visible + 0.1
  return primerGolpe(desde, ABAJO, visible + 0.1 + alcance, E.colisiones)
}

export function caer(dt: number): void {
  const p = rig.position
  E.vy -= (enJuegoReal() ? GRAVEDAD.juego : GRAVEDAD.libre) * dt
  const alcance = Math.max(0, -E.vy * dt) + 0.05 + (E.enSuelo && !E.vuelo ? PEGADO : 0)
  const piso = E.vy <= 0 ? buscarPiso(alcance) : null
  if (piso) {
    subirOjos(piso.punto.y - p.y)
    p.y = piso.punto.y
    E.vy = 0
    E.enSuelo = true
    const atr: unknown = piso.malla.userData.atr
    E.atrPiso = Array.isArray(atr) ? Number(atr[piso.cara >> 1] ?? 0) : 0
    E.pisoSeguro.copy(p)
    E.hayPisoSeguro = true
    E.tAire = 0
  } else {
    p.y += E.vy * dt
    E.enSuelo = false
    E.tAire += dt
  }
  rescatar()
}

/** The feet take a step at once; the camera follows by its own easing. */
function subirOjos(alto: number): void {
  if (Math.abs(alto) < ESCALON || !E.enSuelo || enVR()) return
  cam.position.y = Math.max(0.3, cam.position.y - alto)
}

function rescatar(): void {
  const p = rig.position
  // Written so that a place that is none counts as one.
  const hondo = !(p.y >= E.inicio.y - FONDO && Number.isFinite(p.x + p.z))
  if (!hondo && !(E.hayPisoSeguro && E.tAire > MAX_AIRE)) return
  // 80 m are fallen before the 3 s are over: the firm place holds there, too.
  p.copy(E.hayPisoSeguro ? E.pisoSeguro : E.inicio)
  E.vy = 0
  E.tAire = 0
  const lugar = p.toArray().map(v => v.toFixed(2))
  registrar('aviso', `Orvek se cayó del mapa: vuelve a ${lugar.join(', ')}`)
}

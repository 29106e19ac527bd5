// A real punch: against a wall it knocks, which guards hear; near a guard it is meant for him.
import { Vector3 } from 'three'
import { vibrar } from '../../controles'
import { ducto } from '../../ducto'
import { enVR, soporteVR } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { ganchos } from '../ganchos'
import { paredes } from '../jugador/colision'
import { golpearPared } from '../jugador/posturas'
import { puede } from '../modos'
import { primerGolpe } from '../nivel/rayos'
import { AJ, vr } from './ajustes'
import { mandos } from './mandos'

/** m */
const ALCANCE = { pared: 0.3, guardia: 1.3 } as const
/** Seconds until the next blow counts: on a guard three quick ones follow each other. */
const ESPERA = { pared: 0.35, guardia: 0.16 } as const

/** How a hand moved: its last place, and whether that was one frame ago. */
const antes = [0, 1].map(() => ({ p: new Vector3(), vale: false }))
let espera = 0

const vel = new Vector3()
const puño = new Vector3()

const pega = (dt: number): boolean =>
  enVR() &&
  vr.golpe &&
  dt > 0 &&
  enJuegoReal() &&
  puede('cuerpo') &&
  !E.muerteOrvek &&
  !E.juego?.muerto &&
  !ducto.activo

function cercaDeGuardia(): boolean {
  for (const { o } of E.armas?.guardias() ?? [])
    if (Math.hypot(o.position.x - puño.x, o.position.z - puño.z) < ALCANCE.guardia) return true
  return false
}

/** The fist has flown from its last place to `puño`; `vel` is where to. */
function golpear(): void {
  const pared = primerGolpe(puño, vel, ALCANCE.pared, paredes())
  if (pared) {
    espera = ESPERA.pared
    ganchos.sonido?.('toc', pared.punto)
    E.juego?.ruidoPared(pared.punto)
    vibrar('leve')
  } else if (cercaDeGuardia()) {
    espera = ESPERA.guardia
    vibrar('leve')
    golpearPared(true)
  }
}

/**
 * `dt`: the game's time in seconds, 0 while it waits; the hand moves by real time. Its speed is that in the player's
 * own room: neither the stick nor a view that sinks because he crouches is a blow.
 */
export function golpeManoVR(dt: number, dtReal = dt): void {
  espera = Math.max(0, espera - dt)
  if (!pega(dt)) {
    for (const a of antes) a.vale = false
    return
  }
  for (let i = 0; i < antes.length; i++) {
    const { rayo } = mandos[i]
    const a = antes[i]
    const valia = a.vale
    a.vale = rayo.visible
    if (!rayo.visible) continue
    vel.subVectors(rayo.position, a.p).divideScalar(dtReal)
    a.p.copy(rayo.position)
    if (!valia || espera > 0 || vel.length() < AJ.golpe) continue
    rayo.getWorldPosition(puño)
    vel.transformDirection(soporteVR.matrixWorld)
    golpear()
  }
}

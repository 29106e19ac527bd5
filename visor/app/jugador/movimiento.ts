// The player's step: once a frame his input becomes motion, bent by walls and carried by floors.
import { Vector3 } from 'three'
import { ANG, FPS, normalizarAngulo } from '../../comun/unidades'
import { quest } from '../../controles'
import { enVR, R, rig } from '../escena_base'
import { E, sinPad } from '../estado'
import { deslizar, rodearGente } from './colision'
import { haciaUnLado, rumboPedido as pedido, pedirRumbo } from './direccion'
import { apoyarse } from './muro'
import { contarPasos } from './pasos'
import { caer } from './suelo'
import { velocidad } from './velocidad'
import { apuntaHombro, camaraJuegoActiva, terceraPersona } from './vistas'

export { deslizar } from './colision'
export { velocidad } from './velocidad'

const VEL = { vuelo: 7, vueloCasco: 2.5, andar: 1.5, agua: 1.5 } as const // m/s
/** Running begins slowly for this long. */
const ARRANQUE = 6 / FPS // s
/** Turning in place under the game camera: see `girar`. */
const GIRO = { atras: 1280 * ANG, espera: 256 * ANG, cuarto: 1024 * ANG, quieto: 1048 * ANG } as const

const mov = new Vector3()
const quiso = new Vector3()

/** A quarter of what is left, each tick. */
const cuarto = (dt: number) => 1 - 0.75 ** (dt * FPS)

/** The player stands still in the air, too. */
function quieto(): true {
  E.vy = 0
  return true
}

/** Somebody else holds the player. */
function sinControl(): boolean {
  if (E.modo === 'galeria') return quieto()
  if (E.cendral?.bloqueaControl) return true
  if (E.cargaNivel || (E.cambiando && !E.esperaSalida)) return true
  if (E.esperaRecarga) return quieto()
  if (E.muerteOrvek) return true
  const s = E.orvekScript
  return s.frenado || sinPad() || s.destino !== null || s.motion !== null
}

/** Knocked down he has no say. But the blow has pushed him, perhaps over an edge: the floor counts all the same. */
function derribado(dt: number): boolean {
  if (!E.juego?.orvekBloqueado()) return false
  if (E.vuelo) E.vy = 0
  else caer(dt)
  return true
}

/** While a guided missile flies, the stick is its own. */
function guiarMisil(): boolean {
  const a = E.armas
  if (!a?.misil || a.misil.perdido) return false
  const t = E.teclas
  a.mandoMisil =
    (t.KeyD || t.ArrowRight ? 1 : 0) - (t.KeyA || t.ArrowLeft ? 1 : 0) + haciaUnLado(E.tac.x, E.tac.y)
  for (const f of (enVR() && R.xr.getSession()?.inputSources) || []) {
    const x = f.gamepad?.axes[2] ?? 0
    if (f.handedness === E.casco?.manoMov() && Math.abs(x) > quest.zonaMuerta) a.mandoMisil = Math.sign(x)
  }
  return true
}

function rapidez(arrastre: number | null): number {
  let v: number
  if (E.vuelo) return E.casco?.modoCamara ? VEL.vueloCasco : VEL.vuelo
  if (arrastre) v = arrastre
  else if (E.reptando) v = velocidad('reptar')
  else if (E.pared) v = velocidad(E.pared.lado < 0 ? 'paredI' : 'paredD')
  else if (E.agachado) v = velocidad('agachado')
  else if (pedido.andar) v = VEL.andar
  else v = velocidad(E.arranqueCarrera > 0 && E.arranqueCarrera <= ARRANQUE ? 'arrancar' : 'correr')
  return E.juego?.ov.enAgua ? Math.min(v, VEL.agua) : v
}

/**
 * Under the game camera the body turns before it walks, and then advances where it faces, so that its ways
 * are arcs. Prone, it crawls backwards instead of turning about.
 */
function girar(dt: number): void {
  const g = E.giroOrvek
  const largo = Math.hypot(mov.x, mov.z)
  if (largo === 0) {
    g.movia = g.atras = false
    g.espera = 0
    return
  }
  let d = normalizarAngulo(Math.atan2(-mov.x, -mov.z) + (E.reptando && g.atras ? Math.PI : 0) - E.rumbo)
  if (E.reptando) {
    if (Math.abs(d) > GIRO.atras) {
      g.atras = !g.atras
      d = normalizarAngulo(d + Math.PI)
    }
  } else {
    g.atras = false
    if (!g.movia && g.espera <= 0 && Math.abs(d) > GIRO.espera)
      g.espera = (Math.floor(Math.abs(d) / GIRO.cuarto) + 1) / FPS
  }
  E.rumbo += d * cuarto(dt)
  if (!E.reptando && (g.espera > 0 || Math.abs(d) > GIRO.quieto)) {
    g.espera -= dt
    mov.set(0, 0, 0)
    E.arranqueCarrera = 0
    g.movia = false
    return
  }
  const k = E.reptando && g.atras ? -largo : largo
  mov.set(-Math.sin(E.rumbo) * k, 0, -Math.cos(E.rumbo) * k)
  g.movia = true
}

/** Where the body looks after the step. */
function orientar(dt: number, enJuegoPrimera: boolean, giraSolo: boolean): void {
  const tercera = terceraPersona()
  if (E.pared && tercera) E.rumbo = E.pared.rumbo
  else if (tercera) {
    if (!enJuegoPrimera && !giraSolo && Math.hypot(mov.x, mov.z) > 0.0001)
      E.rumbo += normalizarAngulo(Math.atan2(-mov.x, -mov.z) - E.rumbo) * cuarto(dt)
  } else E.rumbo = E.yaw
  if (E.vista === 'hombro' && !enVR() && (E.tApunta > 0 || apuntaHombro())) E.rumbo = E.yaw
}

/** `dt` is 0 while something locks the controls: everything runs, and nothing moves. */
export function mover(dt: number): void {
  // Whoever takes the pad doesn't take the turn that it gave last.
  if (E.armas) E.armas.mandoMisil = 0
  if (sinControl() || derribado(dt) || guiarMisil()) return
  const camJuego = camaraJuegoActiva()
  const enJuegoPrimera = camJuego && (E.camJuego?.primeraPersona ?? false)
  pedirRumbo(dt, enJuegoPrimera)

  const arrastre = E.juego?.velAgarre() ?? null
  // Squeezing somebody: not a step.
  if (arrastre === 0) return
  const { f, s, u, yaw, pitch } = pedido
  const corre = Math.hypot(f, s) > 0.001 && !E.agachado && !E.pared && !pedido.andar && !enVR()
  E.arranqueCarrera = corre ? E.arranqueCarrera + dt : 0

  const paso = rapidez(arrastre) * dt
  const sen = Math.sin(yaw)
  const cos = Math.cos(yaw)
  mov.set(cos * s - sen * f, 0, -cos * f - sen * s)
  if (mov.lengthSq() > 1) mov.normalize()
  mov.multiplyScalar(paso)

  if (E.vuelo || E.modo === 'catalogo') {
    mov.y = ((E.vuelo ? Math.sin(pitch) * f : 0) + u) * paso
    rig.position.add(mov)
    return
  }

  const giraSolo = camJuego && !enJuegoPrimera && !E.pared && arrastre === null
  if (giraSolo) girar(dt)
  else {
    E.giroOrvek.movia = false
    E.giroOrvek.espera = 0
  }

  rodearGente(rig.position, mov)
  quiso.copy(mov)
  E.choquePared = null
  deslizar(rig.position, mov)
  apoyarse(quiso, mov)
  contarPasos(Math.hypot(mov.x, mov.z), dt)
  orientar(dt, enJuegoPrimera, giraSolo)

  rig.position.x += mov.x
  rig.position.z += mov.z
  caer(dt)
}

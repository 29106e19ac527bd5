// Places the camera: for the chosen view, or for whoever owns it now; and changes the view in ducts.
import { Vector3 } from 'three'
import { asomarse } from '../../asomarse'
import { registrar } from '../../comun/registro'
import { limitar, normalizarAngulo } from '../../comun/unidades'
import { ducto } from '../../ducto'
import { entreTicks } from '../entre_ticks'
import { ALTURA_OJOS, cam, enVR, FOV_NORMAL, rig, soporteVR } from '../escena_base'
import { E, enJuegoReal, postura, type Vista } from '../estado'
import { ganchos } from '../ganchos'
import type { Armas, CamaraJuego, TomaCamara } from '../piezas'
import { tomaAjena } from '../plano'
import { aRig, camaraDelLadoDeOrvek, distanciaCamara, pivoteLibre } from './distancia_camara'
import { cabezaOrvek } from './ojos'
import {
  alCambiarVista,
  apuntaHombro,
  camaraEnMisil,
  camaraJuegoActiva,
  pivoteTercera,
  ponerVista,
  vrModo,
} from './vistas'

export { distanciaCamara } from './distancia_camara'
export { alturaOjosOrvek, cabezaOrvek } from './ojos'
export * from './vistas'

const OJOS = { parado: ALTURA_OJOS, agachado: 0.75, tierra: 0.35, muerto: 0.25 } as const
const OJO_AGARRE = 0.28
/** Shoulder view: following, and what aiming changes. */
const HOMBRO = { lejos: 3.1, apunta: -1.85, lado: 0.35, ladoApunta: 0.25, alza: 0.3 } as const
/** A step up or down the stairs isn't a wall: so much nearer, and the camera still glides. */
const TOLERANCIA = 0.2
const PITCH_HOMBRO = [-1.05, 0.75] as const
/** The view from above in a stage without camera data. */
const ARRIBA = { y: 3.4, z: 3, pivote: 1, mira: 1.2, tapada: 0.35, bajo: 0.6 } as const
const ESPERA_PARARSE = 4000 // ms

const p = new Vector3()
const c = new Vector3()
const frente = new Vector3()
const derecha = new Vector3()
const EJE_X = new Vector3(1, 0, 0)
const EJE_Y = new Vector3(0, 1, 0)

/** From following (0) to aiming over the shoulder (1). */
let hombroK = 0
/** The view has just changed: the camera goes to its new place at once. */
let saltar = true
let puesta = ''
alCambiarVista.push(() => {
  const vista = E.vista === 'arriba' && ducto.activo ? 'ducto' : E.vista
  if (vista !== puesta) saltar = true
  puesta = vista
})

const suave = (dt: number, ritmo: number) => (saltar ? 1 : Math.min(1, dt * ritmo))

function ponerFov(v: number): void {
  if (Math.abs(cam.fov - v) <= 0.01) return
  cam.fov = v
  cam.updateProjectionMatrix()
}

/** Turns the rig to a heading. */
const girarA = (rumbo: number) => rig.rotation.set(0, rumbo, 0)

/** Somebody else's camera. */
function mostrarToma(t: TomaCamara): void {
  girarA(0)
  cam.position.copy(t.pos).sub(rig.position)
  if (t.fov) ponerFov(t.fov)
  cam.lookAt(t.mira)
  saltar = true
}

function morir(dt: number, muerte: { t: number }): void {
  muerte.t += dt
  const k = Math.min(1, muerte.t / 1.1)
  cam.position.y += (OJOS.muerto - cam.position.y) * Math.min(1, dt * 6)
  cam.rotation.set(E.pitch * (1 - k) + 0.5 * k, 0, 0.6 * k * k)
}

function primera(dt: number, rumbo = E.yaw, pitch = E.pitch): void {
  const e = suave(dt, 10)
  const balanceo = E.armas?.balanceo()
  girarA(rumbo + (balanceo?.yaw ?? 0))
  cam.rotation.set(pitch + (balanceo?.pitch ?? 0), 0, 0)
  const reaccion = E.juego?.ov.reac?.tipo
  const caido = reaccion === 'derribo' || reaccion === 'piso'
  const alto = E.reptando || caido ? OJOS.tierra : E.agachado ? OJOS.agachado : OJOS.parado
  cam.position.x -= cam.position.x * e
  // Whom he holds stands in his arms: the eye goes back, or it would see nothing else.
  cam.position.z += ((E.juego?.agarrado ? OJO_AGARRE : 0) - cam.position.z) * e
  cam.position.y += (alto - cam.position.y) * e
  if (asomarse.desp.lengthSq() > 0) {
    c.copy(asomarse.desp).applyAxisAngle(EJE_Y, -rig.rotation.y)
    cam.position.x = c.x
    cam.position.z = c.z
  }
  // Its glide counts calls: it waits while the game does.
  const rejilla = dt > 0 ? ducto.ojo(dt) : null
  if (rejilla) cam.position.lerp(aRig(c.copy(rejilla.p)), rejilla.k)
}

function hombro(dt: number): void {
  girarA(E.yaw)
  E.pitch = limitar(E.pitch, PITCH_HOMBRO[0], PITCH_HOMBRO[1])
  const apunta = apuntaHombro() || E.tApunta > 0 ? 1 : 0
  hombroK += (apunta - hombroK) * suave(dt, 10)
  const cp = Math.cos(E.pitch)
  const sen = Math.sin(E.yaw)
  const cos = Math.cos(E.yaw)
  frente.set(-sen * cp, Math.sin(E.pitch), -cos * cp)
  derecha.set(cos, 0, -sen)

  p.copy(rig.position).y += E.reptando ? 0.6 : E.agachado ? 1 : 1.5 + 0.08 * hombroK
  pivoteLibre(p, derecha)
  c.copy(p)
    .addScaledVector(frente, -(HOMBRO.lejos + HOMBRO.apunta * hombroK))
    .addScaledVector(derecha, HOMBRO.lado + HOMBRO.ladoApunta * hombroK)
  c.y += HOMBRO.alza * (1 - hombroK) * cp
  acercar(dt, 14, distanciaCamara(p, c, derecha, 0.25, 0.3), derecha, 0.2)
  cam.rotation.set(E.pitch, 0, 0)
  pivoteTercera.copy(p)
  ganchos.alfaCuerpo?.(cam.position.distanceTo(aRig(c.copy(p))))
}

/**
 * Brings the camera to the free part `k` of the way from `p` to `c`: at once when a wall has come between,
 * gently otherwise.
 */
function acercar(dt: number, ritmo: number, k: number, lateral: Vector3, margen: number): void {
  aRig(c.sub(p).multiplyScalar(k).add(p))
  const pivote = aRig(frente.copy(p))
  const tapada = k < 1 && c.distanceTo(pivote) + TOLERANCIA < cam.position.distanceTo(pivote)
  if (saltar || tapada) cam.position.copy(c)
  else {
    cam.position.lerp(c, suave(dt, ritmo))
    camaraDelLadoDeOrvek(p, lateral, margen)
  }
}

const orvek = {
  pos: rig.position,
  postura: 0,
  rumbo: 0,
  pared: false,
  cabezaY: null as number | null,
  primeraPersona: false,
  mirar: 0,
  asomar: asomarse.desp,
}

/** The stage's own camera. */
function camaraDelEscenario(dt: number, camJuego: CamaraJuego): void {
  orvek.postura = postura()
  orvek.rumbo = E.rumbo
  orvek.pared = E.pared !== null
  orvek.cabezaY = cabezaOrvek()
  // A character who turns his look takes the pad, and with it the button that he held for this.
  const llevan = E.sujetan.has('personajes') && camJuego.primeraPersona
  const mira = E.teclas.KeyE === true || llevan
  orvek.primeraPersona = mira && !E.vuelo && enJuegoReal() && !E.muerteOrvek
  orvek.mirar = Math.round(E.mirarJ)
  const t = camJuego.update(dt, orvek)
  ponerFov(t.fov / (E.armas?.fovFactor() ?? 1))
  const { pos, objetivo } = entreTicks(camJuego, t)
  cam.position.copy(pos).sub(rig.position)
  cam.lookAt(objetivo)
  const balanceo = t.primeraPersona ? E.armas?.balanceo() : null
  if (balanceo) cam.rotateOnWorldAxis(EJE_Y, balanceo.yaw).rotateX(balanceo.pitch)
}

/** From above without camera data: a plain camera that follows. */
function seguirDesdeArriba(dt: number): void {
  ponerFov(FOV_NORMAL)
  if (ducto.activo) {
    primera(dt, E.rumbo, 0)
    return
  }
  p.copy(rig.position).y += ARRIBA.pivote
  pivoteLibre(p, EJE_X)
  c.copy(rig.position)
  c.y += ARRIBA.y
  c.z += ARRIBA.z
  let k = distanciaCamara(p, c, EJE_X, 0.3, 0.6)
  if (k < ARRIBA.tapada) {
    // Something lies over the player: he is seen from the side.
    c.y = rig.position.y + ARRIBA.bajo
    k = distanciaCamara(p, c, EJE_X, 0.3, 0.6)
  }
  acercar(dt, 8, k, EJE_X, 0.25)
  // Never above what the player could see of himself there.
  c.copy(rig.position).y = Math.min(rig.position.y + ARRIBA.mira, p.y + 0.2)
  cam.lookAt(c)
  pivoteTercera.copy(p)
}

const misil: TomaCamara = { pos: new Vector3(), mira: new Vector3() }

function tomaMisil(armas: Armas): TomaCamara | null {
  const v = armas.vistaMisil()
  if (!v) return null
  misil.pos.copy(v.pos)
  misil.mira.copy(v.pos).add(v.dir)
  return misil
}

/** What the camera shows instead of his own view. */
const toma = (): TomaCamara | null | undefined =>
  tomaAjena() ??
  (E.armas && camaraEnMisil() ? tomaMisil(E.armas) : null) ??
  (E.vista === 'arriba' ? E.cendral?.camaraFoto() : null)

/** The game's camera for the headset's big screen: between two frames the camera is the player's head. */
const enPantalla = { pos: new Vector3(), fov: FOV_NORMAL }

/** Right after the player's step. */
export function actualizarCamara(dt: number): void {
  const modo = vrModo()
  if (modo !== 'pantalla') {
    if (modo) {
      girarA(E.yaw)
      E.casco?.asentar()
    } else colocarCamara(dt)
    return
  }
  soporteVR.position.set(0, 0, 0)
  cam.position.copy(enPantalla.pos)
  cam.fov = enPantalla.fov
  colocarCamara(dt)
  enPantalla.pos.copy(cam.position)
  enPantalla.fov = cam.fov
}

function colocarCamara(dt: number): void {
  // The camera glides from where it is: a place that is none would stay for ever.
  if (!Number.isFinite(cam.position.x + cam.position.y + cam.position.z)) {
    cam.position.set(0, ALTURA_OJOS, 0)
    saltar = true
  }
  const ajena = toma()
  if ((ajena || E.vista !== 'hombro') && E.alfaCuerpoAct < 1) ganchos.alfaCuerpo?.(null)
  if (E.vista !== 'arriba')
    ponerFov((FOV_NORMAL / (E.armas?.fovFactor() ?? 1)) * (E.vista === 'hombro' ? 1 - 0.2 * hombroK : 1))

  if (ajena) {
    mostrarToma(ajena)
    return
  }
  if (E.vista === 'arriba') {
    girarA(0)
    if (E.camJuego) camaraDelEscenario(dt, E.camJuego)
    else seguirDesdeArriba(dt)
  } else if (E.vista === 'hombro') hombro(dt)
  else if (E.muerteOrvek) morir(dt, E.muerteOrvek)
  else primera(dt)
  saltar = false
}

// ---------------------------------------------------------------- ducts

/** Shows the weapon held in first person again, or hides it. */
const avisarVista = () => {
  for (const fn of alCambiarVista) fn()
}

/** The view that the player gets back outside; null while he is outside. */
let vistaFuera: Vista | null = null

function entrarDucto(): void {
  vistaFuera ??= E.vista
  E.agachado = E.reptando = true
  E.pared = null
  E.contactoPared = 0
  // Nobody crawls through a duct feet first.
  if (E.giroOrvek.atras) {
    E.giroOrvek.atras = false
    if (camaraJuegoActiva()) E.rumbo = normalizarAngulo(E.rumbo + Math.PI)
  }
  if (E.vista === 'hombro' && !enVR()) {
    ponerVista('primera')
    E.yaw = E.rumbo
    E.pitch = 0
  } else avisarVista()
  if (E.inventario) E.inventario.ducto = true
  registrar('juego', 'entra al ducto')
}

function salirDucto(): void {
  const antes = vistaFuera
  vistaFuera = null
  if (antes && antes !== E.vista && !enVR()) {
    ponerVista(antes)
    if (antes !== 'primera') E.rumbo = E.yaw
  } else avisarVista()
  if (E.inventario) E.inventario.ducto = false
  registrar('juego', 'sale del ducto')
  if (vrModo() === 'primera') E.pararseDucto = performance.now()
}

/** Before the player's step: he crawls through ducts in first person. */
export function actualizarDucto(): void {
  const puede = enJuegoReal() && !E.vuelo && !E.muerteOrvek && !E.orvekScript.motion
  if (ducto.actualizar(rig.position, postura(), puede) === 'entra') entrarDucto()
  // A new stage forgets the duct without a word: that is a way out, too.
  else if (vistaFuera && !ducto.activo) salirDucto()
  if (ducto.activo && E.vista === 'hombro' && !enVR()) {
    // Chosen inside: it waits for the way out.
    vistaFuera = 'hombro'
    ponerVista('primera')
  }
  ducto.vistaAntes = vistaFuera
  if (E.pararseDucto) pararseSolo()
}

/** In the headset the player rises by himself after a duct, as soon as there is room. */
function pararseSolo(): void {
  const vencido = performance.now() - E.pararseDucto > ESPERA_PARARSE
  if (ducto.activo || !E.agachado || !enVR() || vencido) E.pararseDucto = 0
  else if (!E.orvekScript.motion && E.casco?.pararse()) E.pararseDucto = 0
}

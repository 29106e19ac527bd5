// The weapon before the first-person eye. Its group hangs from the camera, in a headset from the hand that holds it.
import { Group, type Object3D, PointLight, Vector3 } from 'three'
import { MODELOS } from '../../armas'
import { WP } from '../../comun/equipo'
import { mensajeDe, registrarError } from '../../comun/registro'
import { cam, enVR, R, rig, scene } from '../escena_base'
import { E, enJuegoReal } from '../estado'
import { cambiarModeloArma, cargarArma } from '../jugador/punteria'
import { armaALaVista, terceraPersona } from '../jugador/vistas'
import { planoAjeno } from '../plano'
import { luzDeArma } from './luz'
import { adelantar, adelantarModelo, bocaDe, hondo, moverCorredera, prepararCorredera } from './modelo'
import { andar, anim, correr, GESTOS, nuevoDesvio, recargar, resorte } from './pose'

/** Steps of a reload of which nobody tells how long it takes. */
const RECARGA = 36
/** Steps of the weapons in a second. */
const PASOS = 30
const PANTALLA = { pos: new Vector3(0.17, -0.17, -0.42), rx: 0.04, ry: 0.12 } as const
/** From a controller's grip to the weapon's origin. */
const EMPUÑADURA = new Vector3(0, 0.03, 0.056)
/** Portrait screens have the weapon nearer to their middle. */
const LADO = { min: 0.05, mas: 0.12, aspecto: 1.6 } as const

const grupo = new Group()
grupo.name = 'arma_vista'
grupo.rotation.order = 'XYZ'
/** In the hand; `alineada` once it has been turned along the controller's ray. */
export const monturaVR = Object.assign(new Group(), { name: 'montura_arma', alineada: false })
/**
 * Even over its whole reach: nearer than an arm's length anything else would burn holes into the picture. It hangs from
 * nothing that is ever hidden: one light less, and the shaders of all that it could light are compiled anew.
 */
const luz = new PointLight(0xffffff, 0, 1.2, 0)
luz.userData = { propio: true, sinColision: true }

/** Muzzle flash of the view. It is the laser's start, too. */
export const fogonazo = luzDeArma('tervik_f', 0.16)
adelantar(fogonazo.material)

let base: { x: number; y: number; z: number; rx: number; ry: number } | null = null
let rifle: Object3D | null = null
let mostrado: Object3D | null = null
const desvio = nuevoDesvio()

// ---------------------------------------------------------------- building

async function traer(ruta: string): Promise<Object3D | null> {
  try {
    const o = await cargarArma(ruta)
    adelantarModelo(o)
    return o
  } catch (e) {
    registrarError('armas', `${ruta}: ${mensajeDe(e)}`)
    return null
  }
}

/** Once for the whole run; then the weapon is put where the player's hand is. */
export async function prepararArma(): Promise<void> {
  if (!E.armaVista) {
    const pistola = await traer(MODELOS.TERVIK)
    if (pistola) {
      prepararCorredera(pistola)
      grupo.add(pistola)
    }
    grupo.add(fogonazo)
    scene.add(luz)
    E.armaVista = { grupo, modelo: pistola, pistola }
    void traer(MODELOS.BRANNOC).then(o => {
      if (!o) return
      o.visible = false
      grupo.add(o)
      rifle = o
    })
  }
  // Where no weapons run he has the pistol.
  if (!E.armas) await cambiarModeloArma({ id: WP.TERVIK })
  ponerArmaEnMano()
}

/** Whenever the hand changes: a headset comes or goes, a controller wakes up, the player uses the other hand. */
export function ponerArmaEnMano(): void {
  if (!E.armaVista) return
  const vr = enVR()
  hondo.value = vr ? 1 : 0.3
  if (vr) {
    const lado = E.casco?.manoArma() ?? 'right'
    const i = R.xr.getController(0).userData.lado === lado ? 0 : 1
    R.xr.getControllerGrip(i).add(monturaVR)
    monturaVR.alineada = false
    monturaVR.add(grupo)
    base = { ...EMPUÑADURA, rx: 0, ry: 0 }
  } else {
    cam.add(grupo)
    const { pos, rx, ry } = PANTALLA
    base = { x: pos.x, y: pos.y, z: pos.z, rx, ry }
  }
  grupo.position.set(base.x, base.y, base.z)
  grupo.rotation.set(base.rx, base.ry, 0)
}

// ---------------------------------------------------------------- what shows

/** Sights that need the whole picture. */
export const tapan: (() => boolean)[] = []

/** Somebody else's camera, or none of the player's own eyes. */
const ajena = () => !enJuegoReal() || terceraPersona() || !armaALaVista() || planoAjeno()

/** The hand holds a weapon now. */
export function equipada(): boolean {
  if (E.armas && (E.inventario?.arma ?? WP.NINGUNA) < 0) return false
  return !E.orvekScript.motion?.escalera && !tapan.some(f => f())
}

const boca = new Vector3()

/** Where the model's muzzle is in the group. */
function ponerBoca(ruta: string, modelo: Object3D): void {
  boca.copy(bocaDe(ruta, modelo)).applyQuaternion(modelo.quaternion)
  fogonazo.position.copy(boca)
}

function elegir(): void {
  const { armas, armaVista: v } = E
  if (!v) return
  const si = equipada()
  const esRifle = si && armas !== null && E.inventario?.arma === WP.BRANNOC
  if (v.pistola) v.pistola.visible = si && !esRifle
  if (rifle) rifle.visible = esRifle
  const otro = v.modelo !== v.pistola ? v.modelo : null
  if (otro) {
    adelantarUno(otro)
    otro.visible = si && !armas?.manoVacia()
  }
  const ahora = esRifle ? rifle : v.modelo
  if (ahora === mostrado || !ahora) return
  mostrado = ahora
  monturaVR.alineada = false
  ponerBoca(esRifle ? MODELOS.BRANNOC : (armas?.arma.modelo ?? MODELOS.TERVIK), ahora)
}

const vistos = new WeakSet<Object3D>()
function adelantarUno(o: Object3D): void {
  if (vistos.has(o)) return
  vistos.add(o)
  adelantarModelo(o)
  // A pistol with its silencer has a slide, too.
  if (E.armas?.arma.id === WP.TERVIK) prepararCorredera(o)
}

// ---------------------------------------------------------------- every frame

/** After everything has moved; `dt` in seconds, 0 while the game waits. */
export function animarArma(dt: number): void {
  const { armaVista: v, armas, juego } = E
  if (!base || !v) return
  // While it isn't null, a scene has put the weapon away and will bring it back.
  if (E.cineArmaVis === null) grupo.visible = !ajena()
  elegir()
  luz.intensity = grupo.visible && equipada() ? 0.6 : 0
  if (luz.intensity) {
    grupo.updateWorldMatrix(true, false)
    luz.position.setFromMatrixPosition(grupo.matrixWorld)
  }
  if (dt <= 0) return

  resorte(anim, dt)
  const arma = armas ? armas.arma : juego?.arma
  const pistola = !armas || armas.arma.id === WP.TERVIK
  correr(anim, dt, pistola && arma?.balas === 0 && !arma.recargando)
  if (pistola && v.modelo) moverCorredera(v.modelo, anim.corr)

  const s = desvio
  s.x = s.y = s.z = s.rx = s.ry = s.rz = 0
  const vr = enVR()
  // Between two steps of the weapons, too, the hand moves on.
  const resto = armas ? armas.acum : 0
  if (!vr) {
    andar(s, dt, rig.position, E, E.agachado, performance.now())
    const gesto = armas?.estadoAnim()
    if (gesto) GESTOS[gesto.tipo]?.(s, gesto.t + resto)
  }
  if (arma?.recargando) recargar(s, 1 - (arma.recargando - resto * PASOS) / (armas?.recargaDur || RECARGA))

  const x = vr ? base.x : LADO.min + LADO.mas * Math.min(1, cam.aspect / LADO.aspecto)
  grupo.position.set(x + s.x, base.y + s.y, base.z + 0.06 * anim.kick + s.z)
  grupo.rotation.set(base.rx + 0.22 * anim.kick + s.rx, base.ry + s.ry, s.rz)
}

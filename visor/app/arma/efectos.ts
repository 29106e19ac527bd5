// What a shot shows: flash, recoil, a shell that flies out, a spark where it hits. Everything here is made once.
import { CylinderGeometry, Mesh, MeshBasicMaterial, Quaternion, Vector3 } from 'three'
import type { Resultado } from '../../armas'
import { scene } from '../escena_base'
import { E } from '../estado'
import { darBala, tope } from '../golpes'
import { terceraPersona } from '../jugador/vistas'
import { luzDeArma, Relojes } from './luz'
import { enLaMano } from './mano'
import { bocaDe } from './modelo'
import { patear } from './pose'
import { fogonazo } from './vista'

/** Seconds. */
const DURA = { fogonazo: 0.05, chispa: 0.11, vaina: 0.9 } as const
const RETROCESO = 9
/** Sparks stand off the wall, m. */
const ANTES = 0.05

const relojes = new Relojes()
const fogonazo3 = luzDeArma('tervik_f', 0.22)
const chispas = Array.from({ length: 6 }, () => luzDeArma('spark_fl', 0.25))

const formaVaina = new CylinderGeometry(0.0045, 0.0045, 0.018, 6)
const laton = new MeshBasicMaterial({ color: 0xc9a040 })
const vainas = Array.from({ length: 8 }, () => {
  const m = new Mesh(formaVaina, laton)
  m.visible = false
  m.userData.propio = m.userData.sinColision = true
  m.raycast = () => {}
  return { m, vel: new Vector3(), giro: new Vector3(), t: 0 }
})

/** Into the scene, for the whole run. */
export function ponerEfectos(): void {
  scene.add(...chispas, ...vainas.map(v => v.m))
}

/** The first that is free, else the first. */
const libre = <T>(lista: readonly T[], ocupado: (x: T) => boolean): T =>
  lista.find(x => !ocupado(x)) ?? lista[0]

const SALE = new Vector3(0.012, 0.035, -0.04)
const q = new Quaternion()

/** A shell out of the weapon before the eye. */
export function expulsarVaina(): void {
  const grupo = E.armaVista?.grupo
  if (!grupo?.visible) return
  const v = libre(vainas, x => x.m.visible)
  grupo.localToWorld(v.m.position.copy(SALE))
  const r = Math.random
  v.vel.set(1.6 + 0.6 * r(), 1.4 + 0.5 * r(), 0.3).applyQuaternion(grupo.getWorldQuaternion(q))
  v.giro.set(20 + 10 * r(), 0, 15)
  v.t = 0
  v.m.visible = true
}

function volar(dt: number): void {
  for (const v of vainas) {
    if (!v.m.visible) continue
    v.t += dt
    v.vel.y -= 9.8 * dt
    v.m.position.addScaledVector(v.vel, dt)
    v.m.rotation.x += v.giro.x * dt
    v.m.rotation.z += v.giro.z * dt
    if (v.t > DURA.vaina) v.m.visible = false
  }
}

function fogonazoTercera(): void {
  const arma = terceraPersona() ? enLaMano() : null
  if (!arma) return
  arma.modelo.add(fogonazo3)
  fogonazo3.position.copy(bocaDe(arma.ruta, arma.modelo))
  fogonazo3.material.rotation = Math.random() * 6.28
  fogonazo3.scale.setScalar(0.22 + 0.1 * Math.random())
  relojes.encender(fogonazo3, DURA.fogonazo)
}

/** One bullet from `o` along `d`: tells whom it hit, and shows it. */
export function efectoTiro(r: Resultado, o: Vector3, d: Vector3): void {
  const { impacto } = r
  if (!impacto) return
  // A tracer was promised its whole range.
  if (r.trazadora) impacto.copy(o).addScaledVector(d, tope(o, d, o.distanceTo(impacto)))
  darBala(o, d, impacto)

  fogonazo.material.rotation = Math.random() * 6.28
  fogonazo.scale.setScalar(0.13 + 0.08 * Math.random())
  relojes.encender(fogonazo, DURA.fogonazo)
  fogonazoTercera()
  patear(r.retroceso ?? RETROCESO, true)
  expulsarVaina()
  // A tracer is still on its way.
  if (r.trazadora) return
  saltarChispa(impacto, d)
}

/** A spark where something that came along `d` has ended. */
export function saltarChispa(p: Vector3, d: Vector3): void {
  const chispa = libre(chispas, s => s.visible)
  chispa.position.copy(p).addScaledVector(d, -ANTES)
  relojes.encender(chispa, DURA.chispa)
}

/** The stage ends: nothing of a shot is left, and no flash hangs on the weapon of a body that goes. */
export function recogerEfectos(): void {
  relojes.apagar()
  for (const v of vainas) v.m.visible = false
  fogonazo3.removeFromParent()
}

/** Once in every frame. */
export function pasarEfectos(dt: number): void {
  relojes.pasar(dt)
  volar(dt)
}

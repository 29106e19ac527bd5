// Where shots, throws and missiles start and lead to, by view; the fire button; and the weapon model before the
// first-person eye.
import { Color, Matrix4, Mesh, type Object3D, Vector3 } from 'three'
import { WP } from '../../comun/equipo'
import { mensajeDe, registrarError } from '../../comun/registro'
import { B, mando } from '../../controles'
import { materialesDe } from '../../cuerpo_cerca'
import { cam, enVR, R, rig } from '../escena_base'
import { E, postura } from '../estado'
import { cargar } from '../nivel/modelos'
import { primerGolpe } from '../nivel/rayos'
import { armaEnMano } from './velocidad'
import { camaraJuegoActiva, terceraPersona } from './vistas'

/** Height above the feet from which a shot leaves, by posture. */
const ALTO = [1.25, 0.7, 0.3] as const
/** The view's ray marks what is aimed at: as far as this, and where it meets nothing. */
const LEJOS = 60
const NADA = 30

export interface Mira {
  /** Origin. */
  o: Vector3
  /** Unit direction. */
  d: Vector3
}
/** What is aimed through a sight, also while he looks through his own eyes for a moment: up and down, too. */
const CON_MIRA: ReadonlySet<number> = new Set([WP.HARPOOL, WP.OSTRID])
const mira: Mira = { o: new Vector3(), d: new Vector3() }
const punto = new Vector3()
const pecho = new Vector3()

const frente = (d: Vector3) => d.set(-Math.sin(E.rumbo), 0, -Math.cos(E.rumbo))

/**
 * Turns the view's ray, in place, into one from the player's chest to the same thing. What the ray meets on its
 * way to him is behind his back, and no aim.
 */
export function apuntarDesdeOrvek(o: Vector3, d: Vector3): void {
  pecho.copy(rig.position).y += ALTO[postura()]
  const detras = Math.max(0, punto.subVectors(pecho, o).dot(d))
  o.addScaledVector(d, detras)
  const alcance = LEJOS - detras
  let lejos = alcance
  for (const mallas of [E.colParedes, E.colisiones])
    lejos = primerGolpe(o, d, lejos, mallas)?.distancia ?? lejos
  punto.copy(o).addScaledVector(d, lejos < alcance ? lejos : NADA - detras)
  o.copy(pecho)
  d.subVectors(punto, o)
  if (d.length() < 0.001) frente(d)
  else d.normalize()
}

function desdeLaCamara({ o, d }: Mira): void {
  cam.getWorldPosition(o)
  cam.getWorldDirection(d)
}

/** By the hand that each controller told: when one falls asleep, the others keep their places. */
function mandoDelArma(): Object3D | null {
  const lado = E.casco?.manoArma() ?? 'right'
  for (let i = 0; i < 2; i++) {
    const m = R.xr.getController(i)
    if (m.visible && m.userData.lado === lado) return m
  }
  return null
}

/** Along the controller of the hand that holds the weapon; along the look without one. */
function desdeLaMano({ o, d }: Mira): void {
  const origen = mandoDelArma() ?? R.xr.getCamera()
  origen.getWorldPosition(o)
  // Controllers point along −z, as cameras do.
  d.setFromMatrixColumn(origen.matrixWorld, 2).negate().normalize()
  const dos = E.casco?.dosManos?.()
  if (dos) d.copy(dos)
  const balanceo = armaEnMano() === WP.OSTRID ? E.armas?.balanceo() : null
  if (balanceo) {
    // The picture in the sight shakes by the same.
    d.applyAxisAngle(rig.up, balanceo.yaw)
    d.y += balanceo.pitch
    d.normalize()
  }
}

/** Aim of the present view. The answer is reused: read it before the next call. */
export function miraOrvek(): Mira {
  if (camaraJuegoActiva()) {
    if (CON_MIRA.has(armaEnMano()) && E.teclas.KeyE && E.camJuego?.primeraPersona) desdeLaCamara(mira)
    else {
      mira.o.copy(rig.position).y += ALTO[E.agachado ? 1 : 0]
      frente(mira.d)
    }
    return mira
  }
  if (enVR()) desdeLaMano(mira)
  else desdeLaCamara(mira)
  if (terceraPersona()) apuntarDesdeOrvek(mira.o, mira.d)
  return mira
}

/** The fire button is held, on whatever the player uses. */
export const cuadradoApretado = (): boolean =>
  E.mouseCuadrado ||
  E.cuadradoVR ||
  E.cuadradoTactil ||
  E.teclas.KeyJ === true ||
  mando()?.buttons[B.CUADRADO]?.pressed === true

// ---------------------------------------------------------------- the weapon in view

export interface ModeloArma {
  id: number
  modelo?: string
  silenciador?: boolean
}

/** From a weapon's axes to the view's. */
const EJES = new Matrix4().makeBasis(new Vector3(-1, 0, 0), new Vector3(0, 0, 1), new Vector3(0, 1, 0))
/** Held before the eye, a weapon catches more light than the room has. */
const CLARO = new Color(1.6, 1.6, 1.6)

const modelos = new Map<string, Promise<Object3D>>()
/** Those that have loaded. */
const listos: Object3D[] = []
let pedida: ModeloArma | null = null

/** A weapon's model as it is held before the eye. */
export async function cargarArma(ruta: string): Promise<Object3D> {
  const o = await cargar(ruta)
  o.quaternion.setFromRotationMatrix(EJES)
  o.traverse(m => {
    if (!(m instanceof Mesh)) return
    const propios = materialesDe(m).map(original => {
      const copia = original.clone()
      if ('color' in copia && copia.color instanceof Color) copia.color.copy(CLARO)
      return copia
    })
    m.material = propios.length === 1 ? propios[0] : propios
    m.userData.sinColision = true
  })
  return o
}

function modeloDe(ruta: string): Promise<Object3D> {
  let m = modelos.get(ruta)
  if (!m) {
    m = cargarArma(ruta)
    modelos.set(ruta, m)
    m.then(
      o => listos.push(o),
      () => modelos.delete(ruta),
    )
  }
  return m
}

/** Puts this weapon's model before the first-person eye; the last one asked for stays. */
export async function cambiarModeloArma(a: ModeloArma | null): Promise<void> {
  const vista = E.armaVista
  if (!vista) return
  pedida = a
  let nuevo: Object3D | null = null
  if (a?.id === WP.TERVIK && !a.silenciador) nuevo = vista.pistola
  // The rifle has a view model of its own, which whoever draws the view shows.
  else if (a?.modelo && a.id !== WP.BRANNOC) {
    try {
      nuevo = await modeloDe(a.modelo)
    } catch (e) {
      registrarError('armas', `${a.modelo}: ${mensajeDe(e)}`)
    }
    if (pedida !== a || E.armaVista !== vista) return
  }
  for (const m of [vista.pistola, ...listos]) if (m && m !== nuevo) m.removeFromParent()
  if (nuevo) vista.grupo.add(nuevo)
  vista.modelo = nuevo
}

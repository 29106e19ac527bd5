// Arms from a shoulder below the eyes to each hand. Elbows hang where people's elbows hang; who reaches further than
// his arm is long has a longer arm.
import { Matrix4, type Object3D, Quaternion, type Scene, Vector3 } from 'three'
import { limitar } from '../comun/unidades'

export type Lado = 'right' | 'left'

/** Part of an arm: its origin lies in its upper joint, the next joint on +y. */
export interface Tramo {
  obj: Object3D
  /** Between the joints at rest, m. */
  largo: number
}
/** Upper arm and forearm of each side. */
export type JuegoBrazos = Readonly<Record<Lado, readonly [Tramo, Tramo]>>

export interface DatosBrazos {
  brazos: JuegoBrazos | null
  /** The head in the world. */
  ojos: Vector3
  /** Where the body faces, rad; 0 is −z. */
  yaw: number
  /** Their origins are the wrists. */
  manos: Readonly<Record<Lado, Object3D>> | null
  visible: boolean
}

const LADOS = [
  ['right', 1],
  ['left', -1],
] as const
/** From the eyes to a shoulder, m. */
const HOMBRO = { abajo: 0.23, lado: 0.17, atras: 0.05 } as const
/** Where an elbow points: down first of all. */
const CODO = { lado: 0.6, atras: 0.3 } as const
/** Part of its length to which an arm stretches by itself: a bend is left. */
const ALCANCE = 0.995
/** m */
const MINIMO = 0.01

const frente = new Vector3()
const derecha = new Vector3()
const hombro = new Vector3()
const muñeca = new Vector3()
const codo = new Vector3()
const hacia = new Vector3()
const polo = new Vector3()
const eje = { x: new Vector3(), y: new Vector3(), z: new Vector3() }
const giro = new Matrix4()
const q = new Quaternion()

/** Puts a part between two joints, with its back to where the elbow points. */
function tender({ obj }: Tramo, desde: Vector3, hasta: Vector3, estira: number): void {
  const { x, y, z } = eje
  y.subVectors(hasta, desde).normalize()
  z.copy(polo).addScaledVector(y, -polo.dot(y))
  if (z.lengthSq() < 1e-8) z.copy(derecha).addScaledVector(y, -derecha.dot(y))
  z.normalize().negate()
  x.crossVectors(y, z)
  obj.position.copy(desde)
  obj.quaternion.copy(q.setFromRotationMatrix(giro.makeBasis(x, y, z)))
  obj.scale.set(1, estira, 1)
}

export class BrazosVR {
  /** The set in use. */
  brazos: JuegoBrazos | null = null

  constructor(readonly escena: Scene | Object3D) {}

  /** Once in every frame, after the hands have their places. */
  actualizar({ brazos, ojos, yaw, manos, visible }: DatosBrazos): void {
    if (brazos !== this.brazos) {
      this.quitar()
      this.brazos = brazos
      if (brazos) for (const [lado] of LADOS) for (const t of brazos[lado]) this.escena.add(t.obj)
    }
    if (!brazos) return
    frente.set(-Math.sin(yaw), 0, -Math.cos(yaw))
    derecha.set(Math.cos(yaw), 0, -Math.sin(yaw))
    for (const [lado, signo] of LADOS) {
      const [alto, bajo] = brazos[lado]
      const mano = manos?.[lado]
      const se = visible && mano?.visible === true && mano.parent !== null
      alto.obj.visible = bajo.obj.visible = se
      if (!se || !mano) continue
      hombro
        .copy(ojos)
        .addScaledVector(derecha, signo * HOMBRO.lado)
        .addScaledVector(frente, -HOMBRO.atras)
      hombro.y -= HOMBRO.abajo
      mano.getWorldPosition(muñeca)
      const estira = this.doblar(alto.largo, bajo.largo, signo)
      tender(alto, hombro, codo, estira)
      tender(bajo, codo, muñeca, estira)
    }
  }

  /** Finds the elbow between shoulder and wrist; the answer is how far both parts are stretched. */
  private doblar(alto: number, bajo: number, signo: number): number {
    hacia.subVectors(muñeca, hombro)
    const lejos = hacia.length()
    const alcance = ALCANCE * (alto + bajo)
    const estira = Math.max(1, lejos / alcance)
    const a = alto * estira
    const b = bajo * estira
    const c = Math.max(lejos, Math.abs(a - b) + MINIMO)
    if (lejos > 0) hacia.divideScalar(lejos)
    else hacia.copy(frente)
    polo
      .set(0, -1, 0)
      .addScaledVector(derecha, signo * CODO.lado)
      .addScaledVector(frente, -CODO.atras)
    polo.addScaledVector(hacia, -polo.dot(hacia))
    if (polo.lengthSq() < 1e-6) polo.copy(derecha).multiplyScalar(signo)
    polo.normalize()
    const cos = limitar((a * a + c * c - b * b) / (2 * a * c), -1, 1)
    codo
      .copy(hombro)
      .addScaledVector(hacia, a * cos)
      .addScaledVector(polo, a * Math.sqrt(1 - cos * cos))
    return estira
  }

  /** The arms leave the scene. */
  quitar(): void {
    if (this.brazos)
      for (const [lado] of LADOS)
        for (const { obj } of this.brazos[lado]) {
          obj.visible = false
          obj.removeFromParent()
        }
    this.brazos = null
  }
}

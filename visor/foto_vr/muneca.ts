// The doll that stands in the middle of a photo session: it goes from pose to pose, turns and steps within its circle,
// and follows with its eyes.
import { Group, type Mesh, type Object3D, Vector3 } from 'three'
import { randU } from '../comun/azar'
import { ANG, MM } from '../comun/unidades'
import type { PeloBrisane, PeloOstrel } from '../foto_pelo'
import { cargarMuneca } from './carga'
import { Huesos } from './huesos'
import { Luz } from './material'
import type { Morph } from './morph'
import { Ojos } from './ojos'
import { type DatosPose, Pose } from './pose'
import type { OpcionesFoto, SonidoPose, SucesoPose } from './tipos'

const CABEZA = 12
/** Ticks in which one pose passes into the next. */
const PASO = 4
/** The doll never goes further from the middle, mm. */
const CIRCULO = 250
/** How far behind the doll its bench stands, and how it is turned against it. */
const BANCO = { atras: 50, giro: 0xa0 }

const SIN_SUCESOS: readonly SucesoPose[] = []
const SIN_SONIDOS: readonly SonidoPose[] = []

const eje = new Vector3()
const punto = new Vector3()

export class Muneca {
  readonly ctrl = { x: 0, z: 0, giro: 0 }
  readonly correccion: [x: number, y: number, z: number] = [0, 0, 0]
  poseN = 0

  readonly raiz = new Group()
  readonly luz: Luz
  readonly esqueleto = new Huesos()
  readonly piezas = new Map<string, Object3D>()
  /** By the key of their group. */
  readonly morphs = new Map<number, Morph[]>()
  readonly ojos = new Ojos()
  readonly bancos: Object3D[] = []
  readonly brillos: Mesh[] = []
  /** What it made and nobody else frees. */
  readonly suyo: { dispose(): void }[] = []
  pelo: PeloBrisane | PeloOstrel | null = null
  /** By number; null where the file has none that can be played. */
  poses: readonly (DatosPose | null)[] = []

  private pose: Pose | null = null
  private pedida = 0
  private leido = -1
  private eventos = SIN_SUCESOS
  private sonidos = SIN_SONIDOS
  private evento = 0
  private sonido = 0

  constructor(readonly op: OpcionesFoto) {
    this.luz = new Luz(op.foto.luz)
  }

  get grupo(): Object3D {
    return this.op.grupo
  }

  get huesos(): readonly (Object3D | undefined)[] {
    return this.esqueleto.nodos
  }

  /** Everything but the first tick. Rejects when a file can't be read. */
  cargar(): Promise<void> {
    return cargarMuneca(this)
  }

  empezar(): void {
    const { p, d } = this.op.foto.muneca
    this.ctrl.x = p[0]
    this.ctrl.z = p[2]
    this.ctrl.giro = Math.trunc(d[1])
    this.pedida = 0
    this.leido = -1
    this.cambiarPose(0, 0)
    this.mover()
  }

  /** Scene metres. Mode 0 comes even and in time; 1 to 3 go half, a quarter or an eighth of the way in each tick. */
  mirar(modo: number, ticks: number, punto: Vector3): void {
    this.ojos.mirar(modo, ticks, punto)
  }

  cuadro(): void {
    if (this.pose?.fin) this.seguir()
    this.mover()
  }

  soltar(): void {
    this.pelo?.soltar()
    this.ojos.soltar()
    for (const grupo of this.morphs.values()) for (const m of grupo) m.soltar()
    for (const b of this.brillos) b.geometry.dispose()
    for (const s of this.suyo.splice(0)) s.dispose()
  }

  // ---- from pose to pose

  private cambiarPose(n: number, ticks: number): void {
    const datos = this.poses[n] ?? this.poses[0]
    if (!datos) return
    this.esqueleto.guardar(ticks)
    this.pose = new Pose(datos)
    this.poseN = n
    const { eventos, sonidos } = this.op.foto.muneca
    this.eventos = eventos.get(n) ?? SIN_SUCESOS
    this.sonidos = sonidos.get(n) ?? SIN_SONIDOS
    this.evento = this.sonido = 0
  }

  /** The turn in which a pose has ended becomes the doll's own. */
  private seguir(): void {
    const giro = cuartos(this.guinada())
    this.cambiarPose(this.pedida, PASO)
    this.pedida = 0
    if (giro !== 0) {
      this.ctrl.giro += giro
      this.esqueleto.girarGuardadas(giro * ANG)
    }
    this.leerArreglo()
  }

  /** What is asked for here plays after the pose that begins now. */
  private leerArreglo(): void {
    const { arreglo, poses } = this.op.foto
    if (!arreglo) return
    this.leido++
    const valor = arreglo[this.leido] ?? -1
    const cuales = poses.get(String(valor)) ?? (valor <= 0 ? poses.get('0') : undefined)
    if (cuales?.length) this.pedida = cuales[randU(cuales.length)]
  }

  /** Where the hip looks, in the doll's frame. */
  private guinada(): number {
    const cadera = this.esqueleto.locales[0]
    if (!cadera) return 0
    eje.set(0, 0, 1).applyQuaternion(cadera)
    return Math.round(Math.atan2(eje.x, eje.z) / ANG)
  }

  // ---- one tick

  private mover(): void {
    const { pose, esqueleto, raiz, ctrl } = this
    if (pose) {
      pose.paso(esqueleto.locales)
      esqueleto.poner()
      this.caminar(pose)
    }
    raiz.position.set(ctrl.x * MM, 0, ctrl.z * MM)
    raiz.rotation.y = ctrl.giro * ANG
    this.grupo.updateWorldMatrix(true, false)
    raiz.updateMatrixWorld(true)
    this.pelo?.cuadro()
    if (pose) this.suceder(pose.cuadro)
    for (const grupo of this.morphs.values()) for (const m of grupo) m.cuadro()
    if (this.bancos.length > 0) this.arrimarBancos()
    this.ojos.cuadro(this.huesos[CABEZA])
  }

  private caminar(pose: Pose): void {
    const { ctrl, correccion } = this
    const [sx, alto, sz] = pose.raiz
    const sen = Math.sin(ctrl.giro * ANG)
    const cos = Math.cos(ctrl.giro * ANG)
    const x = ctrl.x + Math.round(sx * cos + sz * sen)
    const z = ctrl.z + Math.round(-sx * sen + sz * cos)
    const lejos = Math.hypot(x, z)
    const k = lejos > CIRCULO ? CIRCULO / lejos : 1
    ctrl.x = k < 1 ? Math.round(x * k) : x
    ctrl.z = k < 1 ? Math.round(z * k) : z
    correccion[0] = ctrl.x - x
    correccion[2] = ctrl.z - z
    const cadera = this.huesos[0]
    if (cadera && pose.conRaiz) cadera.position.y = alto * MM
  }

  private suceder(cuadro: number): void {
    for (; this.evento < this.eventos.length; this.evento++) {
      const e = this.eventos[this.evento]
      if (e.cuadro > cuadro) break
      if ('punto' in e) {
        const [x, y, z] = e.punto
        punto.set(x * MM, 0, z * MM).applyMatrix4(this.raiz.matrixWorld)
        punto.y = y * MM
        this.mirar(e.modo, e.ticks, punto)
      } else for (const m of this.morphs.get(e.grupo) ?? []) m.ir(e.variante, e.modo, e.ticks)
    }
    for (; this.sonido < this.sonidos.length && this.sonidos[this.sonido].cuadro <= cuadro; this.sonido++)
      this.op.sonar(this.sonidos[this.sonido].id)
  }

  private arrimarBancos(): void {
    const { ctrl, bancos } = this
    const a = (ctrl.giro + this.guinada() + BANCO.giro) * ANG
    for (const b of bancos) {
      b.position.set((ctrl.x - BANCO.atras * Math.sin(a)) * MM, 0, (ctrl.z - BANCO.atras * Math.cos(a)) * MM)
      b.rotation.y = a
    }
  }
}

/** The whole quarters of a turn that the doll takes over from a pose; less than half of one stays with the pose. */
function cuartos(giro: number): number {
  const a = Math.abs(giro)
  if (a > 1500) return 0x800
  return a > 512 && a < 1500 ? Math.sign(giro) * 0x400 : 0
}

// Infrared beams: whoever cuts one is known at once. Smoke shows them near his head, thermal goggles everywhere.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  CylinderGeometry,
  Line,
  LineBasicMaterial,
  Mesh,
  MeshBasicMaterial,
  Vector3,
} from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { segmentoCaja } from './angulos'
import { Aparato, numero, procDeAparato, vec } from './aparato'
import { MSJ } from './constantes'
import { propio } from './efectos'
import type { Sensores } from './sensores'

const PLENO = 128
/** Further from his head than this the smoke shows nothing, mm. */
const HUMO = 2048
/** Change of the brightness that the script asks for, a tick. */
const FUNDIDO = 2
const CRUCES = 1

/** Close by a line is too thin to be judged: so thick is the beam itself, m. */
const GROSOR = 0.006
const tubo = new CylinderGeometry(1, 1, 1, 5, 1, true).rotateX(Math.PI / 2)
const LUZ = { color: 0xff2020, transparent: true, depthWrite: false, blending: AdditiveBlending } as const

const offset = new Vector3()
const eje = new Vector3()
const cerca = new Vector3()

export class Infrarrojo extends Aparato {
  private readonly p0: Vector3
  private readonly p1: Vector3
  /** It sweeps so far, in so many ticks a stroke. */
  private readonly mueve: Vector3
  private readonly periodo: number
  private c = 0
  private ida = 0
  /** 0 doesn't blink, 1 lit, 2 dark; ticks of both, and the ticks so far. */
  private parpadeo = 0
  private readonly on: number
  private readonly off: number
  private cb = 0
  prendido = true
  readonly proc: number
  /** How often its procedure may still run in this crossing. */
  private veces = CRUCES
  /** Its ends in this tick, and the part of it that is drawn. */
  readonly a0: Vector3
  readonly a1: Vector3
  largo = 1
  forzadoOn = false
  private forzado = 0
  brillo = 0
  private linea: Line<BufferGeometry, LineBasicMaterial> | null = null
  private nucleo: Mesh<CylinderGeometry, MeshBasicMaterial> | null = null

  constructor(S: Sensores, a: Actor) {
    super(S, a)
    this.p0 = vec(a, 'p')
    const n = a.opts.p?.length ?? 0
    const { x, y, z } = this.p0
    const segundo = (i: number, si: number) => (n > 3 + i ? numero(a, 'p', 0, 3 + i) : si)
    this.p1 = new Vector3(segundo(0, x), segundo(1, y), segundo(2, z))
    this.mueve = vec(a, 'm')
    this.periodo = Math.max(1, numero(a, 's', 60))
    this.on = numero(a, 'b', 0)
    this.off = numero(a, 'b', 0, 1)
    if ((a.opts.b?.length ?? 0) >= 2) this.parpadeo = 1
    this.proc = procDeAparato(a)
    this.a0 = this.p0.clone()
    this.a1 = this.p1.clone()
  }

  private moverse(): void {
    const { mueve, periodo } = this
    if (++this.c >= periodo) {
      this.c = 0
      this.ida ^= 1
    }
    const k = this.ida === 0 ? this.c : periodo - this.c
    offset.copy(mueve).multiplyScalar(k)
    // Whole millimetres: a factor of k / periodo would now and then lose one.
    offset.set(Math.trunc(offset.x / periodo), Math.trunc(offset.y / periodo), Math.trunc(offset.z / periodo))
    this.a0.addVectors(this.p0, offset)
    this.a1.addVectors(this.p1, offset)
  }

  /** It keeps its state in the tick in which a phase ends. */
  private parpadear(): void {
    if (this.parpadeo === 0) return
    if (++this.cb >= (this.parpadeo === 1 ? this.on : this.off)) {
      this.cb = 0
      this.parpadeo = this.parpadeo === 1 ? 2 : 1
    } else this.prendido = this.parpadeo === 1
  }

  private detectar(): void {
    const { S } = this
    const { sn } = S
    this.largo = 1
    const mira = this.prendido && sn.visible && !sn.sigilo
    const t = mira ? segmentoCaja(this.a0, this.a1, sn.mov, sn.tam) : -1
    if (t < 0) {
      this.veces = CRUCES
      return
    }
    S.alerta(true)
    if (S.modoTop() !== 1) S.bikkuri()
    this.largo = t
    if (this.veces <= 0) return
    this.veces--
    if (this.proc >= 0) S.proc(this.proc, this)
  }

  private iluminar(): void {
    const { S } = this
    let b = 0
    if (this.prendido && S.cigarrillos) b = PLENO - Math.min(HUMO, this.distancia(S.sn.cabeza)) / 16
    else if (this.prendido && S.termicos) b = PLENO
    const paso = this.forzadoOn ? FUNDIDO : -FUNDIDO
    this.forzado = Math.min(PLENO, Math.max(0, this.forzado + paso))
    this.brillo = Math.min(PLENO, b + this.forzado)
  }

  /** From a point to the nearest one of the beam. */
  private distancia(p: Vector3): number {
    eje.subVectors(this.a1, this.a0)
    const l2 = eje.lengthSq()
    const s = l2 > 0 ? cerca.subVectors(p, this.a0).dot(eje) / l2 : 0
    return cerca
      .copy(this.a0)
      .addScaledVector(eje, Math.min(1, Math.max(0, s)))
      .distanceTo(p)
  }

  override cuadro(): void {
    this.moverse()
    this.parpadear()
    this.detectar()
    this.iluminar()
  }

  override mensaje(msg: number): void {
    if (msg === MSJ.RAYO_APARECE) this.forzadoOn = true
    else if (msg === MSJ.RAYO_SE_VA) this.forzadoOn = false
  }

  override vestir(): void {
    const forma = new BufferGeometry().setAttribute('position', new BufferAttribute(new Float32Array(6), 3))
    this.linea = propio(new Line(forma, new LineBasicMaterial(LUZ)))
    this.nucleo = propio(new Mesh(tubo, new MeshBasicMaterial(LUZ)))
    this.linea.frustumCulled = false
    this.linea.visible = this.nucleo.visible = false
    this.obj?.add(this.linea, this.nucleo)
  }

  override soltar(): void {
    this.linea?.geometry.dispose()
    this.linea?.material.dispose()
    this.nucleo?.material.dispose()
  }

  override dibujar(): void {
    const { linea, nucleo, a0, a1, largo, brillo } = this
    if (!linea || !nucleo) return
    linea.visible = nucleo.visible = brillo > 0
    if (!linea.visible) return
    const { position: pos } = linea.geometry.attributes
    offset.copy(a0).multiplyScalar(MM)
    cerca.lerpVectors(a0, a1, largo).multiplyScalar(MM)
    pos.setXYZ(0, offset.x, offset.y, offset.z)
    pos.setXYZ(1, cerca.x, cerca.y, cerca.z)
    pos.needsUpdate = true
    nucleo.position.addVectors(offset, cerca).divideScalar(2)
    nucleo.scale.set(GROSOR, GROSOR, Math.max(MM, offset.distanceTo(cerca)))
    nucleo.lookAt(cerca)
    linea.material.opacity = nucleo.material.opacity = brillo / PLENO
  }
}

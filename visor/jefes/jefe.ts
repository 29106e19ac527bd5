// What every encounter and every scripted character is made from: a body that stands in the stage, is stepped
// with the rules and can be hit. Places are millimetres, angles 4096ths of a turn, times steps of 1/30 s.
import { Group, Mesh, type Object3D, Sprite, SpriteMaterial, Vector3 } from 'three'
import type { ConjuntoAnim } from '../anim'
import type { Opciones } from '../comun/tipos_nivel'
import { ALT_ORVEK, type Juego } from '../juego'
import { crearBlanco } from './blanco'
import { aplicarPose, cargarAnim, cargarModelo, texturaMarca } from './cuerpo'
import { type Daño, type Golpe, reducir } from './golpes'
import type { BarraJefe } from './hud'
import type { Jefes } from './jefes'
import { Motor } from './motor'
import { ANG, type Giro, MM, nearExp4P, nearTimeP } from './numeros'
import type { ActorJefe, Blanco, ContextoJefes, OrigenGolpe, Participante } from './tipos'

const SANGRE = { gotas: 4, lejos: 0.075, escala: 0.12, cuadros: 8, color: 0xaa0000 } as const
const MARCA = { color: 0xff3a2a, lado: 0.5, altura: 2.25, cuadros: 30 } as const
/** The floor is looked for from this far above the last one. */
const ESCALON = 500
/** Without an answer the game is normal. */
const NORMAL = 2

const CERO = { x: 0, y: 0, z: 0 }
const gota = new Vector3()

export abstract class Jefe implements Participante {
  readonly ctx: ContextoJefes
  readonly J: Juego
  readonly opts: Opciones
  vivo = true
  /** The factory sets it when `iniciar` has completed; nothing is stepped before. */
  listo = false
  /** Weapons and blows reach it. */
  blanco = false
  /** A fight needs the player's pad; characters say no. */
  pelea = true
  golpes: Golpe[] = []
  /** Control point; `y` is the hip's height. */
  readonly mov = new Vector3()
  /** Where it looks, 0..4095: 0 is +z, 1024 is +x; and where it turns to. */
  rot = 0
  turn = 0
  /** Steps over which the next turns are spread; 0: a quarter of the rest at a time. */
  interpCtrl = 0
  /** Floor under the body. */
  piso = 0
  /** Metres. */
  radio = 0.33
  alto = 1.85
  /** How near the player comes, m; 0: he walks through. */
  solido = 0
  barras: BarraJefe[] = []
  /** Completes with the encounter, or with null when it couldn't be set up. */
  cargando: Promise<this | null> | null = null
  __sinCrear?: boolean

  // ---- the body, once it is there
  o: Group | null = null
  modelo: Object3D | null = null
  datos: ConjuntoAnim | null = null
  huesos: (Object3D | null)[] = []
  /** Each bone's parent by number; −1 none. */
  padres: number[] = []
  motor: Motor | null = null
  /** Turns single bones after their motion: see `aplicarPose`. */
  adjust: Giro[] | null = null

  private fachada: Blanco | null = null

  constructor(
    readonly actor: ActorJefe,
    readonly mgr: Jefes,
  ) {
    this.ctx = mgr.ctx
    this.J = mgr.J
    this.opts = actor.opts ?? {}
  }

  /** Loads the body and sets everything up. Whoever fails here is dead. */
  abstract iniciar(): Promise<unknown>
  /** One step. */
  cuadro(): void {}

  // ---- what the script says

  /** First value of an option, when it is a number. */
  opt<D>(k: string, d: D): number | D {
    const v = this.opts[k]?.[0]
    return typeof v === 'number' ? v : d
  }
  /** The procedure that an option names; 0 none. */
  procId(k: string): number {
    const v = this.opts[k]?.[0]
    return typeof v === 'object' && v && 'proc' in v ? v.proc : 0
  }

  // ---- the body

  async cargarCuerpo(glb: string, anim: string): Promise<Object3D> {
    const [o, datos] = await Promise.all([cargarModelo(this.ctx, glb), cargarAnim(anim)])
    if (!this.vivo) throw new Error('its stage has gone')
    return this.montarCuerpo(o, datos)
  }

  /** For a model that is there already: an actor can be complete in the step in which the script makes it. */
  montarCuerpo(o: Object3D, datos: ConjuntoAnim, teñir = true): Object3D {
    const n = datos.huesos
    this.modelo = o
    this.datos = datos
    this.huesos = Array.from({ length: n }, () => null)
    this.padres = Array.from({ length: n }, () => -1)
    o.traverse(h => {
      if (h instanceof Mesh) h.castShadow = true
      const i = numeroHueso(h)
      if (i < 0 || i >= n) return
      this.huesos[i] ??= h
      this.padres[i] = numeroHueso(h.parent)
    })
    this.motor = new Motor(datos, n)
    this.adjust = Array.from({ length: n }, (): Giro => [0, 0, 0])
    const grupo = new Group()
    grupo.name = `jefe_${this.actor.tipo}`
    // Scenes put him away with the other people of the stage, and no lens looks out of him.
    grupo.userData.muñeco = true
    grupo.add(o)
    this.o = grupo
    this.mgr.mundo.add(grupo)
    if (teñir) this.ctx.teñir?.(o)
    return o
  }

  dibujar(): void {
    const { o, mov, motor } = this
    if (!o) return
    o.position.set(mov.x, this.piso, mov.z).multiplyScalar(MM)
    o.rotation.y = this.rot * ANG
    if (motor) aplicarPose(this.huesos, this.padres, motor.rots, this.adjust, motor.altura * MM)
  }

  /** Puts it on the floor below. */
  apoyar(): void {
    const { mov } = this
    const y = this.J.alturaPiso(mov.x * MM, mov.z * MM, (this.piso + ESCALON) * MM)
    if (y !== null) this.piso = Math.round(y / MM)
    mov.y = this.piso + (this.motor?.altura ?? 0)
  }

  /** Walks by `paso` and turns. Walls don't stop it. */
  control(paso: { x: number; z: number }): void {
    this.mov.x += paso.x
    this.mov.z += paso.z
    if (this.interpCtrl === 0) this.rot = nearExp4P(this.rot, this.turn) & 0xfff
    else this.rot = nearTimeP(this.rot, this.turn, this.interpCtrl--) & 0xfff
    this.apoyar()
  }

  /** A bone's place in the world in metres; `off` in the bone's own frame. `en` takes the answer. */
  puntoHueso(i: number, off: { x: number; y: number; z: number } = CERO, en = new Vector3()): Vector3 {
    const h = this.huesos[i]
    if (!h) return this.o ? en.copy(this.o.position) : en.set(0, 0, 0)
    h.updateWorldMatrix(true, false)
    return en.set(off.x, off.y, off.z).multiplyScalar(MM).applyMatrix4(h.matrixWorld)
  }
  /** A direction of the bone's own frame in the world. */
  ejeHueso(i: number, eje: Vector3, en = new Vector3()): Vector3 {
    const h = this.huesos[i] ?? this.o
    en.copy(eje)
    if (!h) return en.normalize()
    h.updateWorldMatrix(true, false)
    return en.transformDirection(h.matrixWorld)
  }

  // ---- blows

  /** How the rules and the weapons see it. */
  get proxy(): Blanco {
    return (this.fachada ??= crearBlanco(this, {
      o: () => this.o,
      rot: () => this.rot,
      vital: () => this.vitalBlanco(),
    }))
  }
  /** Life as the weapons see it: above 0 a blast also knocks down. */
  vitalBlanco(): number {
    return 1
  }

  recibirGolpe(cuanto: number, modo: number, { explosion = null, aturdidora }: OrigenGolpe = {}): unknown {
    if (this.blanco && this.vivo && !aturdidora)
      this.golpes.push({ cuanto, modo, explosion, frame: this.mgr.frame })
    return undefined
  }
  /** What the blows since the last call come to; null when nothing counts. */
  tomarDaño(): Daño | null {
    if (!this.golpes.length) return null
    const daño = reducir(this.golpes)
    this.golpes.length = 0
    return daño
  }

  // ---- the player and his game

  /** The player's control point. `en` takes the answer. */
  orvek(en = new Vector3()): Vector3 {
    const { x, y, z } = this.J.ctx.rig.position
    const alto = ALT_ORVEK[this.J.postura()] ?? ALT_ORVEK[0]
    return en.set(Math.round(x / MM), Math.round(y / MM) + alto, Math.round(z / MM))
  }
  /** −1 very easy .. 3 extreme. */
  dificultad(): number {
    const { ctx, J } = this
    return ((ctx.dificultad ? ctx.dificultad() : J.ctx.dificultad?.()) ?? NORMAL) - 1
  }
  gameOverTimer(): number {
    return this.mgr.gameOverTimer()
  }

  // ---- effects

  /** `pos` in mm; `modo` "bomba" is heard from further away. */
  se(id: number, pos?: { x: number; y: number; z: number } | null, modo?: string | null): void {
    this.mgr.se(id, pos ? new Vector3(pos.x, pos.y, pos.z).multiplyScalar(MM) : null, modo)
  }
  se2(id: number): void {
    this.se(id)
  }
  /** Metres. */
  chispa(p: Vector3, escala = 0.35, cuadros = 4, color = 0xffffff): void {
    this.mgr.chispa(p, escala, cuadros, color)
  }
  sangre(p: Vector3): void {
    const cerca = () => (Math.random() * 2 - 1) * SANGRE.lejos
    for (let i = 0; i < SANGRE.gotas; i++) {
      gota.set(p.x + cerca(), p.y + cerca(), p.z + cerca())
      this.mgr.chispa(gota, SANGRE.escala, SANGRE.cuadros, SANGRE.color)
    }
  }
  /** "!" over its head; anything else shows "?". */
  marca(texto = '!'): void {
    if (!this.o) return
    const material = new SpriteMaterial({
      map: texturaMarca(texto),
      color: MARCA.color,
      depthTest: false,
      depthWrite: false,
    })
    const s = new Sprite(material)
    s.scale.set(MARCA.lado, MARCA.lado, 1)
    s.position.y = MARCA.altura
    s.renderOrder = 999
    s.userData.sinColision = true
    s.raycast = () => {}
    this.o.add(s)
    this.mgr.fx.push({
      t: 0,
      dur: MARCA.cuadros,
      fin() {
        s.removeFromParent()
        material.dispose()
      },
    })
  }

  destruir(): void {
    this.vivo = false
    this.blanco = false
    this.o?.removeFromParent()
    if (this.modelo) this.ctx.soltar?.(this.modelo)
  }
}

/** Bones are called `hueso_0` and so on; −1 for anything else. */
function numeroHueso(o: Object3D | null): number {
  const n = /^hueso_(\d+)$/.exec(o?.name ?? '')?.[1]
  return n === undefined ? -1 : Number(n)
}

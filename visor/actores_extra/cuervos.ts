// A flock of birds. One without a lift keeps to its box and its perches; one that follows a lift rides on it while
// it moves and circles where it has left them. What each bird does next stands in `vuelo.ts`.
//
// Options: `-n` birds, `-o` the lift, `-p` box for flying and `-q` perches, both about the lift, `-r` and `-s` boxes
// for circling while it stands, `-x` where they come from or go to, `-y` the way there, `-w` mode, `-i` what runs
// where a shot one falls, `-X` the first of its effects, where others of the stage have its numbers.
import { type Object3D, Vector3 } from 'three'
import { animador, type ConjuntoAnim, cargarAnims } from '../anim'
import type { Sonoras } from '../comun/sonoras'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import { FPS, MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { modelo } from './modelo'
import { num, randS, randU, valor, vecs } from './opciones'
import { Pose } from './pose'
import type { ActorExtra } from './tipos'
import { type Area, caer, empezar, MODO_BANDADA, type Pajaro, paso } from './vuelo'

const MAXIMO = 24
const MEDIO = 0.12 // m
const FUNDIDO = 4 / FPS
/** Frames of a motion whose file doesn't say. */
const CUADROS = 30

/** Its effects: caws, the cry of a shot one, wings. */
const SE = 181
const GRAZNIDOS = 3
const GRITO = GRAZNIDOS
const ALETEO = GRITO + 1
const ALETEOS = 4
const desde = (se: number) => Array.from({ length: ALETEO + ALETEOS }, (_, i) => se + i)

/** Smaller values first along x and z; the height as it stands, unless `todo`. */
function area(a: Actor, letra: string, todo = false): Area | null {
  const v = vecs(a, letra)
  if (v.length < 2) return null
  const [p, q]: Punto3[] = [[...v[0]], [...v[1]]]
  if (v.length === 2) for (const e of todo ? [0, 1, 2] : [0, 2]) if (p[e] > q[e]) [p[e], q[e]] = [q[e], p[e]]
  return [new Vector3(...p), new Vector3(...q)]
}

export class Cuervos implements ActorExtra {
  static readonly efectos = desde(SE)
  static readonly sonoras: Sonoras = { X: ([se = SE]) => desde(se) }
  readonly objs: Object3D[] = []
  readonly pajaros: Pajaro[] = []
  readonly modo: number
  readonly cielo: Area
  readonly perchas: readonly Vector3[]
  /** Where they circle while the lift stands. */
  readonly quieto: Area | null
  readonly lejos: Area | null
  readonly paso: Area | null
  readonly base = new Vector3()
  /** They ride on something that moves, now and a tick ago. A flock without a lift always does. */
  sigue: boolean
  seguia: boolean
  private readonly n: number
  private readonly se: number
  private readonly ascensor: number | null
  private tGrazna = 20 + randU(64)
  private tAletea = 20 + randU(64)
  private grazna = 0
  private aletea = randU(ALETEOS)
  private primero = true
  private anims: ConjuntoAnim | null = null
  /** Ticks up to which the wings have been drawn. */
  private tDibujo = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.n = Math.min(MAXIMO, Math.max(1, Math.trunc(num(a, 'n', 1))))
    this.se = num(a, 'X', SE)
    this.ascensor = a.opts.o ? valor(a.opts.o[0]) : null
    this.modo = num(a, 'w', MODO_BANDADA.posa)
    this.cielo = area(a, 'p') ?? [new Vector3(), new Vector3()]
    this.perchas = vecs(a, 'q').map(p => new Vector3(...p))
    const fija = this.ascensor === null
    this.quieto = fija ? null : area(a, this.modo === MODO_BANDADA.espera ? 's' : 'r')
    this.lejos = area(a, 'x', true)
    this.paso = area(a, 'y', true)
    this.sigue = this.seguia = fija
  }

  async iniciar(): Promise<void> {
    const { E } = this
    const [anims, ...modelos] = await Promise.all([
      cargarAnims('crow'),
      ...Array.from({ length: this.n }, () => modelo(E, 'actores/cuervo.glb')),
    ])
    this.anims = anims
    for (const o of modelos) this.objs.push(E.agregar(this.sumar(o, anims)))
  }

  private sumar(o: Object3D, anims: ConjuntoAnim): Object3D {
    o.traverse(m => {
      m.userData.sinColision = true
    })
    const pose = new Pose(new Vector3(), [0, 0, 0])
    const x: Pajaro = {
      o,
      an: animador(o, anims),
      pose,
      blanco: null,
      accion: -1,
      cuadros: CUADROS,
      cuadro: 0,
      p: new Vector3(),
      rumbo: [0, 0, 0],
      meta: new Vector3(),
      ancla: new Vector3(),
      via: new Vector3(),
      vel: new Vector3(),
      lado: randU(2),
      tA: 0,
      tB: 0,
      vuelo: 6,
      estado: 'oculto',
      cae: false,
      muerto: false,
      visible: true,
      herido: false,
    }
    this.ponerAccion(x, 0)
    x.blanco = this.E.blanco(this, pose.p, new Vector3(MEDIO, MEDIO, MEDIO), () => {
      if (!x.cae && !x.muerto) x.herido = true
    })
    this.pajaros.push(x)
    return o
  }

  /** A motion that the set lacks leaves the old one. */
  ponerAccion(x: Pajaro, n: number): void {
    const nombre = `anim ${n}`
    if (!x.an.tocar(nombre, { fundido: FUNDIDO })) return
    x.accion = n
    x.cuadro = 0
    x.cuadros = this.anims?.clips[nombre]?.cuadros || CUADROS
  }

  cuadro(): void {
    this.sonar()
    this.seguir()
    if (this.primero) {
      this.primero = false
      for (const x of this.pajaros) {
        empezar(this, x)
        for (let i = 0; i < 3; i++) x.pose.r[i] = x.rumbo[i]
        this.mover(x)
      }
    }
    for (const x of this.pajaros) {
      x.tA--
      x.tB--
      x.cuadro++
      if (x.herido && !x.cae) {
        x.herido = false
        caer(x, randS(64), 32 + randU(32), randU(64))
      }
      paso(this, x)
      x.pose.recordar()
      const k = x.cae ? 1 : 0.25
      for (let i = 0; i < 3; i++) {
        const d = (x.rumbo[i] - x.pose.r[i]) % 4096
        x.pose.r[i] += (d > 2048 ? d - 4096 : d < -2048 ? d + 4096 : d) * k
      }
      this.mover(x)
    }
  }

  private mover({ pose, p }: Pajaro): void {
    pose.p.copy(p).multiplyScalar(MM)
  }

  dibujar(): void {
    const { E } = this
    const t = E.cuadros + E.fraccion
    const dt = Math.max(0, t - this.tDibujo) / FPS
    this.tDibujo = t
    for (const x of this.pajaros) {
      x.o.visible = x.visible
      if (!x.visible) continue
      x.pose.mostrar(x.o, E.fraccion)
      x.an.mx.update(dt)
    }
  }

  private seguir(): void {
    if (this.ascensor === null) return
    const e = this.E.din.elevadores.find(e => e.actor.nombre === this.ascensor)
    if (!e) return
    const { base } = this
    const antes = base.y
    base.copy(e.o.position).divideScalar(MM).round()
    this.seguia = this.sigue
    this.sigue = base.y !== antes
  }

  // ---- Voices

  /** The fewer are there, the less is heard of them: none that was shot, has flown away or is still to come. */
  private sonar(): void {
    let estan = 0
    for (const x of this.pajaros) if (x.visible && !x.cae) estan++
    if (randU(4096) % this.n >= estan) return
    if (this.tGrazna-- < 0) {
      this.tGrazna = 20 + randU(32)
      this.grazna = otro(randU(GRAZNIDOS), this.grazna, GRAZNIDOS)
      this.E.sonido(this.se + this.grazna)
    }
    if (this.tAletea-- < 0) {
      this.tAletea = 15 + randU(16)
      this.aletea = otro(randU(ALETEOS), this.aletea, ALETEOS)
      this.E.sonido(this.se + ALETEO + this.aletea)
    }
  }
  /** One that falls cries much. */
  gritar(): void {
    if (this.tGrazna-- < 0) {
      this.tGrazna = 4 + randU(4)
      this.E.sonido(this.se + randU(GRAZNIDOS))
    }
    if (this.tAletea-- < 0) {
      this.tAletea = 4 + randU(4)
      this.E.sonido(this.se + ALETEO + randU(ALETEOS))
    }
  }
  alertar(): void {
    this.E.sonido(this.se + GRITO)
    this.tGrazna = this.tAletea = 0
  }

  morir(): void {
    for (const { an, o } of this.pajaros) {
      an.mx.stopAllAction()
      an.mx.uncacheRoot(o)
    }
  }
}

const otro = (n: number, antes: number, de: number) => (n === antes ? (n + 1) % de : n)

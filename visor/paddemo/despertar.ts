// A look around from a fixed eye, as somebody who wakes up and can't move: the player turns his head within a box.
import { Vector3 } from 'three'
import { PALABRA } from '../comun/palabras'
import { ANG, FPS, MM } from '../comun/unidades'
import { type ActorEscena, MAX_CUADRO, numerosDe } from './boton'
import { enganchar, type Interprete } from './enganches'

/** The message that turns the head's rest. */
const GIRAR = PALABRA.REPOSO
/** Highest look, 4096ths. */
const TOPE = -1000
const FOV = 42.2
/** Half of the stick's throw. */
const TIRO = 0.5

const TECLAS: Readonly<Record<string, Lado | undefined>> = {
  ArrowUp: 'arriba',
  KeyW: 'arriba',
  ArrowDown: 'abajo',
  KeyS: 'abajo',
  ArrowLeft: 'izq',
  KeyA: 'izq',
  ArrowRight: 'der',
  KeyD: 'der',
}
type Lado = 'arriba' | 'abajo' | 'izq' | 'der'

/** Metres; vertical field of view in degrees. */
export interface CamaraActor {
  pos: Vector3
  mira: Vector3
  fov: number
}

/** The camera of the first actor that offers one. */
export const camaraEscena = (...actores: { camara: CamaraActor | null }[]): CamaraActor | null =>
  actores.find(a => a.camara)?.camara ?? null

export class Despertar {
  activo = false
  actor: ActorEscena | null = null
  /** How far the look reaches up, down, left and right, 4096ths. */
  b = [0, 0, 0, 0]
  /** The eye, mm. */
  pos = [0, 0, 0]
  /** The head at rest, what it turns to, and how it is turned now: elevation (down is more), heading, roll. */
  base = [0, 0, 0]
  obj = [0, 0, 0]
  rot = [0, 0, 0]
  acum = 0
  nombre = 0
  teclas: Record<Lado, boolean> = { arriba: false, abajo: false, izq: false, der: false }
  camara: CamaraActor | null = null
  private readonly toma: CamaraActor = { pos: new Vector3(), mira: new Vector3(), fov: FOV }

  constructor(private readonly guion: () => Interprete | null = () => null) {}

  /** False without its box, eye and rest. The script ends it with a restart. */
  iniciar(actor: ActorEscena): boolean {
    this.cortar()
    const [b, pos, base] = [numerosDe(actor, 'b'), numerosDe(actor, 'p'), numerosDe(actor, 'd')]
    if (b.length < 4 || pos.length < 3 || base.length < 3) return false
    this.b = b.slice(0, 4)
    this.pos = pos.slice(0, 3)
    this.base = base.slice(0, 3)
    this.obj = [...this.base]
    this.rot = [...this.base]
    this.nombre = actor.nombre & 0xffff
    Object.assign(this, { actor, activo: true, acum: 0 })
    addEventListener('keydown', this.alApretar)
    addEventListener('keyup', this.alSoltar)
    const guion = this.guion()
    if (guion)
      enganchar(
        guion,
        'despertar',
        (d, v) => this.mensaje(d, v),
        () => this.cortar(),
      )
    this.mirar()
    return true
  }

  private readonly alApretar = (e: KeyboardEvent) => this.tecla(e, true)
  private readonly alSoltar = (e: KeyboardEvent) => this.tecla(e, false)
  private tecla({ code }: KeyboardEvent, si: boolean): void {
    const lado = TECLAS[code]
    if (lado) this.teclas[lado] = si
  }

  /** A message that turns the rest; true when it was one. */
  mensaje(destino: number, v: readonly number[]): boolean {
    const mia =
      this.activo && (destino & 0xffff) === this.nombre && (v[0] & 0xffff) === GIRAR && v.length >= 4
    if (mia) this.base = v.slice(1, 4)
    return mia
  }

  actualizar(dt: number): void {
    if (!this.activo) return
    this.acum += Math.min(dt, MAX_CUADRO) * FPS
    for (; this.acum >= 1; this.acum--) this.cuadro()
  }

  /** One frame. */
  cuadro(): void {
    const { teclas, b, base, obj, rot } = this
    const ejes = navigator.getGamepads?.().find(p => p)?.axes
    const [x = 0, y = 0] = ejes ?? []
    const alto =
      teclas.arriba || y < -TIRO ? base[0] - b[0] : teclas.abajo || y > TIRO ? base[0] + b[1] : base[0]
    obj[0] = Math.max(TOPE, alto)
    obj[1] = teclas.izq || x < -TIRO ? base[1] + b[2] : teclas.der || x > TIRO ? base[1] - b[3] : base[1]
    obj[2] = base[2]
    for (let i = 0; i < 3; i++) rot[i] += Math.trunc((obj[i] - rot[i]) / 8)
    this.mirar()
  }

  private mirar(): void {
    const { pos, mira } = this.toma
    pos.set(this.pos[0], this.pos[1], this.pos[2]).multiplyScalar(MM)
    const h = this.rot[1] * ANG
    const e = -this.rot[0] * ANG
    mira.set(Math.sin(h) * Math.cos(e), Math.sin(e), Math.cos(h) * Math.cos(e)).add(pos)
    this.camara = this.toma
  }

  cortar(): void {
    removeEventListener('keydown', this.alApretar)
    removeEventListener('keyup', this.alSoltar)
    this.teclas = { arriba: false, abajo: false, izq: false, der: false }
    this.camara = null
    this.activo = false
  }
}

// A bare stage for tests and benchmarks: doors and lifts of plain boxes, and a player made of one point.
import { BoxGeometry, Group, Mesh, MeshBasicMaterial, Object3D, Vector3 } from 'three'
import type { Actor, Ascensor, Opciones, Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { Dinamicos } from './dinamicos'
import type { GuardiaMovil, InfoCuadro } from './tipos'

const TIC = 1 / 30

export const actorPrueba = (tipo: string, nombre: number, p: Punto3, opts: Opciones = {}): Actor => ({
  tipo,
  nombre,
  p,
  d: [0, 0, 0],
  opts,
})

/** A box in metres whose foot stands on the actor's point. */
export function caja(ancho: number, alto: number, fondo: number, pie = 0): Object3D {
  const m = new Mesh(new BoxGeometry(ancho, alto, fondo), new MeshBasicMaterial())
  m.position.y = pie + alto / 2
  return new Group().add(m)
}

export class Maqueta {
  readonly paredes: Mesh[] = []
  readonly din = new Dinamicos({
    scene: new Group(),
    mundo: new Group(),
    cam: new Object3D(),
    paredes: this.paredes,
  })
  readonly orvek = new Vector3(0, 0, 50)
  readonly guardias: GuardiaMovil[] = []
  private readonly info: InfoCuadro = {
    jugador: this.orvek,
    guardias: this.guardias,
    vivo: g => !g.inactivo,
  }

  constructor() {
    this.din.llevarOrvek = paso => this.orvek.add(paso)
  }

  poner(a: Actor, o: Object3D): Actor {
    o.position.fromArray(a.p).multiplyScalar(MM)
    o.userData.actor = a
    this.din.mundo.add(o)
    this.din.construir(a, o)
    return a
  }

  /** 1.2 m wide, across the way from south to north; it opens within 1.3 m. */
  puerta(nombre: number, [x, y, z]: Punto3 = [0, 0, 0], opts: Opciones = {}): Actor {
    const b = [x - 600, y, z - 1300, x + 600, y + 2100, z + 1300]
    return this.poner(actorPrueba('DOOR', nombre, [x, y, z], { t: [20], b, ...opts }), caja(1.2, 2.1, 0.08))
  }

  /** 2 × 2 m, 3 m up in 60 ticks. */
  ascensor(nombre: number, p: Punto3, mas: Partial<Ascensor> = {}, de: Partial<Actor> = {}): Actor {
    const elevador = { s: p, e: [p[0], p[1] + 3000, p[2]] as Punto3, c: 60, ...mas }
    return this.poner({ ...actorPrueba('ELEVATOR', nombre, p), elevador, ...de }, caja(2, 0.12, 2, -0.12))
  }

  guardia(nombre: number, x: number, y: number, z: number): GuardiaMovil {
    const g = { nombre, o: new Object3D(), inactivo: false }
    g.o.position.set(x, y, z)
    this.guardias.push(g)
    return g
  }

  cuadro(dt = TIC): void {
    this.din.update(dt, this.info)
  }
  ticks(n: number): void {
    for (let i = 0; i < n; i++) this.cuadro()
  }
}

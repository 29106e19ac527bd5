// Props in a small stage without pictures, for tests and benchmarks: their models are plain boxes, and all that
// they ask for is noted.
import { BoxGeometry, Group, Mesh, MeshBasicMaterial, Object3D, Vector3 } from 'three'
import type { Actor, Opciones, Punto3 } from '../comun/tipos_nivel'
import { Dinamicos } from '../dinamicos'
import { ActoresExtra } from './actores_extra'
import type { ActorExtra } from './tipos'

const TIC = 1 / 30

export const actorPrueba = (
  tipo: string,
  opts: Opciones = {},
  p: Punto3 = [0, 0, 0],
  mas: Partial<Actor> = {},
): Actor => ({ tipo, nombre: 7, p, d: [0, 0, 0], opts, ...mas })

/** Width, height and depth of the models in metres, and where their foot lies. */
const CAJAS: Record<string, [number, number, number, pie: number]> = {
  'actores/isu.glb': [0.5, 0.9, 0.5, 0],
  'actores/tambor.glb': [0.9, 1.2, 0.9, -0.6],
}

export class Maqueta {
  readonly paredes: Mesh[] = []
  readonly din = new Dinamicos({
    scene: new Group(),
    mundo: new Group(),
    cam: new Object3D(),
    paredes: this.paredes,
  })
  readonly E = new ActoresExtra(this.din)
  readonly sonidos: number[] = []
  readonly procs: [id: number, args: number[]][] = []
  readonly explosiones: Vector3[] = []
  readonly cargados: string[] = []
  /** Models that can't be had. */
  readonly faltan = new Set<string>()
  recalculos = 0
  /** The player's feet. */
  orvek: Vector3 | null = null

  constructor() {
    const suelo = new Mesh(new BoxGeometry(100, 1, 100), new MeshBasicMaterial())
    suelo.position.y = -0.5
    suelo.updateMatrixWorld()
    this.din.sonido = id => void this.sonidos.push(id)
    this.din.correrProc = (id, args) => void this.procs.push([id, args])
    this.din.alCambiarParedes = () => {
      this.recalculos++
      this.din.mundo.updateMatrixWorld(true)
    }
    this.E.ctx = {
      cargar: async ruta => {
        this.cargados.push(ruta)
        if (this.faltan.has(ruta)) throw new Error('not there')
        const [x, y, z, pie] = CAJAS[ruta] ?? [1, 1, 1, 0]
        const m = new Mesh(new BoxGeometry(x, y, z), new MeshBasicMaterial())
        m.position.y = pie + y / 2
        return new Group().add(m)
      },
      pisos: () => [suelo],
      // As the weapons' blast reaches the props again.
      explotar: p => {
        this.explosiones.push(p.clone())
        this.E.explosion(p)
        return true
      },
      alCambiar: () => void this.recalculos++,
    }
  }

  async crear(a: Actor): Promise<ActorExtra> {
    const antes = this.E.actores.length
    await this.E.crear(a)
    const x = this.E.actores[antes]
    if (!x) throw new Error(`${a.tipo} wasn't made`)
    return x
  }

  ticks(n = 1): void {
    for (let i = 0; i < n; i++) this.E.update(TIC, { jugador: this.orvek })
  }
  /** Ticks until something holds; fails after so many. */
  hasta(que: () => boolean, maximo = 300): number {
    for (let n = 1; n <= maximo; n++) {
      this.ticks()
      if (que()) return n
    }
    throw new Error('it never came')
  }
  /** A bullet along z, from 5 m before a point of the x-y plane. */
  bala(x = 0, y = 0, daño?: number) {
    return this.E.golpeBala(new Vector3(x, y, -5), new Vector3(0, 0, 1), null, daño)
  }
}

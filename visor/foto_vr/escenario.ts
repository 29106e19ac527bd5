// The round set: what stands on it, what shines as the player comes nearer, and the doors that let him in.
import { Mesh, MeshBasicMaterial, type MeshLambertMaterial, type Object3D } from 'three'
import { aspectoDe } from '../comun/mallas'
import { ANG, MM } from '../comun/unidades'
import { Puertas } from './puertas'
import { Suelo } from './suelo'
import type { ModeloFoto, OpcionesFoto } from './tipos'

/** A ring counts as crossed so far before its line, mm. */
const ANTES = 768
const ANILLO = { flash: 8, rango: 16, se: 0xb6 } as const
/** From here to the middle the edge keeps its colour, mm. */
const BORDE = 18_000

/** Groups whose first model changes its colour. */
const ANIMADOS: ReadonlySet<string> = new Set(['rango', 'texto', 'obj_edg'])

export type Color = (r: number, g: number, b: number) => void

/** Neither the player nor a ray meets it. */
function intocable<O extends Object3D>(o: O): O {
  o.traverse(m => {
    m.userData.sinColision = true
    m.raycast = () => {}
  })
  return o
}

export class Escenario {
  /** The next one that can be crossed. */
  private anillo = 5
  private tRango = 0
  /** By group: colours its first model, 128 for 1. */
  private readonly color = new Map<string, Color>()
  private readonly materiales: MeshBasicMaterial[] = []
  private suelo: Suelo | null = null
  private puertas: Puertas | null = null

  constructor(
    private readonly op: OpcionesFoto,
    private readonly destellar: (ticks: number) => void,
  ) {}

  async cargar(): Promise<void> {
    const { grupo, cargarGlb, foto, jugador, sonar } = this.op
    const traer = async (modelo: string) => intocable(await cargarGlb(modelo))
    const { anillos = [], modelos = [], hex, set1 } = foto.escenario ?? {}
    for (const modelo of anillos) grupo.add(await traer(modelo))
    for (const m of modelos) {
      const o = await traer(m.modelo)
      o.position.fromArray(m.pos).multiplyScalar(MM)
      o.rotation.y = m.rot * ANG
      this.pintar(m, o)
      grupo.add(o)
    }
    if (hex) {
      this.suelo = new Suelo(hex, jugador)
      grupo.add(this.suelo.lineas)
    }
    if (!set1) return
    this.puertas = new Puertas(set1, { sonar, destellar: this.destellar })
    for (const [i, { modelo }] of set1.piezas.entries()) grupo.add(this.puertas.poner(i, await traer(modelo)))
  }

  /**
   * Copies of a model share their materials, and the page exchanges those with its light: what has a colour gets its
   * own, which shines by itself.
   */
  private pintar({ color, grupo }: ModeloFoto, o: Object3D): void {
    const anima = ANIMADOS.has(grupo) && !this.color.has(grupo)
    if (!color && !anima) return
    const suyos: MeshBasicMaterial[] = []
    o.traverse(m => {
      if (!(m instanceof Mesh)) return
      m.material = Array.isArray(m.material) ? m.material.map(propio) : propio(m.material)
      suyos.push(...[m.material].flat())
    })
    this.materiales.push(...suyos)
    const pintar: Color = (r, g, b) => {
      for (const m of suyos) m.color.setRGB(r / 128, g / 128, b / 128)
    }
    if (color) pintar(...color)
    if (anima) this.color.set(grupo, pintar)
  }

  /** The lines on the floor, and the doors. */
  cuadro(): void {
    this.suelo?.cuadro()
    if (this.puertas?.cuadro()) this.puertas = null
  }

  /** Whether a ring was crossed, and what shines how at tick `f`. */
  colorear(f: number): void {
    const { foto, jugador, sonar } = this.op
    const d = Math.hypot(jugador.position.x, jugador.position.z) / MM
    const radio = foto.radios[this.anillo]
    if (this.anillo > foto.nivel && radio !== undefined && d < radio + ANTES) {
      this.anillo--
      this.tRango = ANILLO.rango
      this.destellar(ANILLO.flash)
      sonar(ANILLO.se)
    }
    const b = this.tRango
    if (b > 0) this.tRango--
    this.color.get('rango')?.((200 * b) / 16, (120 * b) / 16, (16 - b) * 8)
    const v = (4096 * Math.sin(f * 64 * ANG) + 4096) / 128 + 64
    this.color.get('texto')?.(v, v, v)
    if (d <= BORDE) return
    const g = Math.min(255, (d - BORDE) / 8)
    this.color.get('obj_edg')?.(g, g, g)
  }

  soltar(): void {
    this.suelo?.soltar()
    for (const m of this.materiales) m.dispose()
  }
}

const propio = (m: MeshBasicMaterial | MeshLambertMaterial): MeshBasicMaterial =>
  new MeshBasicMaterial({ ...aspectoDe(m), map: m.map })

// Lines of light that run over the floor about the player, from node to node of a grid of triangles.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  DynamicDrawUsage,
  LineBasicMaterial,
  LineSegments,
  type Object3D,
} from 'three'
import { randU } from '../comun/azar'
import { muestra } from '../comun/muestras'
import type { Punto3 } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'

const TRAZOS = 8
const TRAMOS = 16
const ALTO = 3 // mm
/**
 * A line gets 0.82 on the tick it is drawn and is multiplied again on each later one. After 16
 * ticks, when its place is used again, about 0.04 is left, so it goes without a visible jump.
 */
const APAGA = 0.82
/** Distance of two nodes that lie alike, mm. */
const RED = { x: 442, z: 768 } as const
/**
 * The six neighbours of a node in order round it, each about 256 mm away. The order matters:
 * `cuadro` turns by moving along this list, so entries side by side must be 60 degrees apart.
 */
const PASOS: readonly (readonly [x: number, z: number])[] = [
  [0, 256],
  [221, 128],
  [221, -128],
  [0, -256],
  [-221, -128],
  [-221, 128],
]
const SIN_PASO = [0, 0] as const

interface Trazo {
  x: number
  z: number
  /** Index of the next step, and the ticks that are left to it; 0 before its first birth. */
  dir: number
  vida: number
  /** The place for its next line: the oldest one's. */
  sig: number
}

/**
 * Six floats a line, for x, y and z of both ends: 8 × 16 × 6 = 768.
 */
const atributo = () =>
  new BufferAttribute(new Float32Array(TRAZOS * TRAMOS * 6), 3).setUsage(DynamicDrawUsage)

function crearLineas(
  sitio = atributo(),
  color = atributo(),
): LineSegments<BufferGeometry, LineBasicMaterial> {
  const forma = new BufferGeometry().setAttribute('position', sitio).setAttribute('color', color)
  const l = new LineSegments(
    forma,
    new LineBasicMaterial({
      vertexColors: true,
      blending: AdditiveBlending,
      transparent: true,
      depthWrite: false,
      fog: false,
      toneMapped: false,
    }),
  )
  l.scale.setScalar(MM)
  // three.js keeps the bounding sphere that it computed first, while these positions change every
  // tick; with culling on, the lines could vanish in full view.
  l.frustumCulled = false
  l.raycast = () => {}
  l.userData.sinColision = true
  return l
}
muestra(() => crearLineas())

export class Suelo {
  private readonly sitio = atributo()
  private readonly tinte = atributo()
  readonly lineas = crearLineas(this.sitio, this.tinte)
  private readonly brillo = new Float32Array(TRAZOS * TRAMOS)
  private readonly trazos: Trazo[] = Array.from({ length: TRAZOS }, () => ({
    x: 0,
    z: 0,
    dir: randU(6),
    vida: 0,
    sig: 0,
  }))

  constructor(
    /** 0 to 255. */
    private readonly color: Punto3,
    private readonly jugador: Object3D,
  ) {}

  cuadro(): void {
    const { sitio, tinte, brillo, trazos } = this
    for (let i = 0; i < TRAZOS; i++) {
      const t = trazos[i]
      if (!t) continue
      // `vida` begins at 0, so every runner is born on the first tick, before its first step.
      if (--t.vida <= 0) this.nacer(t, i)
      // Adding 1 or 5 modulo 6 turns 60 degrees to one side or the other: from 0 to 1 or 5. A
      // runner never goes straight on or back.
      t.dir = (t.dir + (Math.random() < 0.5 ? 1 : 5)) % 6
      const [dx, dz] = PASOS[t.dir] ?? SIN_PASO
      const n = i * TRAMOS + t.sig
      sitio.setXYZ(n * 2, t.x, ALTO, t.z)
      t.x += dx
      t.z += dz
      sitio.setXYZ(n * 2 + 1, t.x, ALTO, t.z)
      brillo[n] = 1
      t.sig = (t.sig + 1) % TRAMOS
    }
    const [r, g, b] = this.color
    for (let n = 0; n < brillo.length; n++) {
      const k = (brillo[n] ?? 0) * APAGA
      brillo[n] = k
      for (let v = n * 2; v < n * 2 + 2; v++) tinte.setXYZ(v, (r * k) / 255, (g * k) / 255, (b * k) / 255)
    }
    sitio.needsUpdate = tinte.needsUpdate = true
  }

  private nacer(t: Trazo, i: number): void {
    const { x, z } = this.jugador.position
    // The player's metres become the nearest whole cell, moved by the draw less 3. At x = 1 m,
    // 1000 / 442 rounds to 2; a draw of 3 gives 884 mm.
    t.x = (Math.round(x / MM / RED.x) + randU(7) - 3) * RED.x
    t.z = (Math.round(z / MM / RED.z) + randU(7) - 3) * RED.z
    t.vida = 24 + randU(24)
    // The old trail goes dark at once, and black adds nothing under additive blending. It has to
    // come before `cuadro` lights the new line.
    this.brillo.fill(0, i * TRAMOS, (i + 1) * TRAMOS)
  }

  soltar(): void {
    this.lineas.geometry.dispose()
    this.lineas.material.dispose()
  }
}

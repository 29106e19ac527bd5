// Rings on water: a small pool of them, shared by all that touches a surface.
import {
  AdditiveBlending,
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  Vector3,
} from 'three'
import { muestra } from '../comun/muestras'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { numero } from './opciones'

const AROS = 24
const DURA = 64 // ticks
const ALTURA = 0.01
const RADIO = 2.1
const ENTERA = 4096
/** Brightness at the start. */
const FUERZA = 0.42
/** Two crests with soft flanks: part of the radius, and brightness there. */
const PERFIL = [
  [0.3, 0],
  [0.42, 0.45],
  [0.5, 0],
  [0.78, 0],
  [0.93, 1],
  [1, 0],
] as const
const LADOS = 28
/** Smallest part of the full size. */
const NACE = 0.06

interface Aro {
  m: Mesh<BufferGeometry, MeshBasicMaterial>
  /** Ticks since it began; −1 hidden. */
  t: number
  radio: number
}

function aro(): BufferGeometry {
  const pos: number[] = []
  const color: number[] = []
  const indice: number[] = []
  for (let i = 0; i <= LADOS; i++) {
    const a = (i / LADOS) * 2 * Math.PI
    PERFIL.forEach(([r, luz], k) => {
      pos.push(Math.cos(a) * r, 0, Math.sin(a) * r)
      color.push(luz, luz, luz)
      if (i === LADOS || k === PERFIL.length - 1) return
      const v = i * PERFIL.length + k
      indice.push(v, v + 1, v + PERFIL.length, v + 1, v + PERFIL.length + 1, v + PERFIL.length)
    })
  }
  const g = new BufferGeometry()
  g.setAttribute('position', new Float32BufferAttribute(pos, 3))
  g.setAttribute('color', new Float32BufferAttribute(color, 3))
  return g.setIndex(indice)
}

const malla = (forma: BufferGeometry): Aro['m'] =>
  new Mesh(
    forma,
    new MeshBasicMaterial({
      color: 0xffffff,
      vertexColors: true,
      transparent: true,
      blending: AdditiveBlending,
      depthWrite: false,
      side: DoubleSide,
      forceSinglePass: true,
    }),
  )
muestra(() => malla(aro()))

export class Ondas {
  private aros: Aro[] = []
  private vivos = 0

  constructor(private readonly mundo: Object3D) {}

  /** Metres; `escala` 4096 is the full size. */
  nueva(x: number, y: number, z: number, escala: number): void {
    if (!this.aros.length) this.crear()
    const libre = this.aros.find(a => a.t < 0)
    const a = libre ?? this.aros[0]
    if (libre) this.vivos++
    a.t = 0
    a.radio = (RADIO * escala) / ENTERA
    a.m.position.set(x, y + ALTURA, z)
    a.m.visible = true
    this.mostrar(a, 0)
  }

  private crear(): void {
    const forma = aro()
    this.aros = Array.from({ length: AROS }, () => {
      const m = malla(forma)
      m.visible = false
      // Over the water itself, which is transparent, too.
      m.renderOrder = 2
      m.raycast = () => {}
      m.userData = { propio: true, sinColision: true }
      this.mundo.add(m)
      return { m, t: -1, radio: 0 }
    })
  }

  tic(): void {
    if (!this.vivos) return
    for (const a of this.aros) {
      if (a.t < 0 || ++a.t < DURA) continue
      a.t = -1
      a.m.visible = false
      this.vivos--
    }
  }

  dibujar(fraccion: number): void {
    if (this.vivos) for (const a of this.aros) if (a.t >= 0) this.mostrar(a, a.t + fraccion)
  }

  private mostrar(a: Aro, t: number): void {
    const k = Math.min(1, t / DURA)
    const r = a.radio * (NACE + (1 - NACE) * k)
    a.m.scale.set(r, 1, r)
    a.m.material.opacity = FUERZA * (1 - k)
  }

  soltar(): void {
    for (const { m } of this.aros) {
      m.removeFromParent()
      m.material.dispose()
    }
    this.aros[0]?.m.geometry.dispose()
    this.aros = []
    this.vivos = 0
  }
}

/** A place where the water is never still. `-t` ticks between two rings, `-s` size, `-w` how far they stray in mm. */
export interface Gotera {
  actor: Actor
  p: Vector3
  cada: number
  escala: number
  ancho: number
  t: number
}

const CADA = 60

export function crearGotera(a: Actor): Gotera {
  const cada = Math.max(1, numero(a, 't', CADA))
  return {
    actor: a,
    p: new Vector3(a.p[0] * MM, a.p[1] * MM, a.p[2] * MM),
    cada,
    escala: numero(a, 's', ENTERA),
    ancho: numero(a, 'w', 0) * MM,
    // Neighbours don't drip together.
    t: Math.floor(Math.random() * cada),
  }
}

export function ticGotera(g: Gotera, onda: (x: number, y: number, z: number, escala: number) => void): void {
  if (++g.t < g.cada) return
  g.t = 0
  const azar = () => (Math.random() * 2 - 1) * g.ancho
  onda(g.p.x + azar(), g.p.y, g.p.z + azar(), g.escala)
}

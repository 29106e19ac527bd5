// Rings on water: all that touches a surface makes them, and all are drawn together.
import {
  AdditiveBlending,
  BufferGeometry,
  DoubleSide,
  Float32BufferAttribute,
  Matrix4,
  MeshBasicMaterial,
  type Object3D,
  Vector3,
} from 'three'
import { randU } from '../comun/azar'
import { Iguales } from '../comun/iguales'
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
  /** Where it began, metres. */
  p: Vector3
  /** Ticks since then. */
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

function crearMalla(): Iguales {
  const material = new MeshBasicMaterial({
    vertexColors: true,
    transparent: true,
    blending: AdditiveBlending,
    depthWrite: false,
    side: DoubleSide,
    forceSinglePass: true,
  })
  const m = new Iguales(aro(), material, AROS)
  // Over the water itself, which is transparent, too.
  m.renderOrder = 2
  return m
}
muestra(crearMalla)

const marco = new Matrix4()

export class Ondas {
  /** The oldest first. */
  private readonly aros: Aro[] = []
  private malla: Iguales | null = null

  constructor(private readonly mundo: Object3D) {}

  /** Metres; `escala` 4096 is the full size. */
  nueva(x: number, y: number, z: number, escala: number): void {
    if (!this.malla) this.mundo.add((this.malla = crearMalla()))
    if (this.aros.length === AROS) this.aros.shift()
    this.aros.push({ p: new Vector3(x, y + ALTURA, z), t: 0, radio: (RADIO * escala) / ENTERA })
  }

  tic(): void {
    const { aros } = this
    if (!aros.length) return
    for (const a of aros) a.t++
    while (aros.length && aros[0].t >= DURA) aros.shift()
    if (!aros.length) this.malla?.vaciar()
  }

  dibujar(fraccion: number): void {
    const { aros, malla } = this
    if (!aros.length || !malla) return
    malla.vaciar()
    for (const { p, t, radio } of aros) {
      const k = Math.min(1, (t + fraccion) / DURA)
      const r = radio * (NACE + (1 - NACE) * k)
      malla.sumar(marco.makeScale(r, 1, r).setPosition(p), FUERZA * (1 - k))
    }
  }

  soltar(): void {
    this.malla?.soltar()
    this.malla = null
    this.aros.length = 0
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
    t: randU(cada),
  }
}

export function ticGotera(g: Gotera, onda: (x: number, y: number, z: number, escala: number) => void): void {
  if (++g.t < g.cada) return
  g.t = 0
  const azar = () => (Math.random() * 2 - 1) * g.ancho
  onda(g.p.x + azar(), g.p.y, g.p.z + azar(), g.escala)
}

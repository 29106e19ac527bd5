// What a blast does to people, and how it looks: the one rule for all that explodes by the player's hand.
import {
  AdditiveBlending,
  BufferAttribute,
  BufferGeometry,
  Mesh,
  MeshBasicMaterial,
  type Object3D,
  PlaneGeometry,
  PointLight,
  Points,
  PointsMaterial,
  Sprite,
  SpriteMaterial,
  type Texture,
  Vector3,
} from 'three'
import { DURA_EXPLOSION, RUIDO } from '../comun/ruidos'
import { type Accion, type Guardia, MODO, pintar } from '../juego'
import type { Armas } from './armas'
import { ALTURA, SE_ARMA } from './constantes'
import { propio } from './modelos'
import type { ResultadoExplosion } from './tipos'

/** Two boxes about the point, half their side in metres; what each adds to a knockdown and to the push. */
const CUBOS = [
  { radio: 1, desmayo: 5, empuje: 100 },
  { radio: 2, desmayo: 3, empuje: 50 },
] as const
/** Half a body's width. */
const ANCHO = 0.3
const GUARDIA = 0.9

const dentro = (d: Vector3, radio: number, ancho: number, alto: number): boolean =>
  Math.abs(d.x) <= radio + ancho && Math.abs(d.z) <= radio + ancho && Math.abs(d.y) <= radio + alto

const d = new Vector3()

export function explosion(armas: Armas, p: Vector3, daño: number): ResultadoExplosion {
  armas.se(SE_ARMA.EXPLOSION, p)
  armas.ruido(RUIDO.EXPLOSION, DURA_EXPLOSION, p)
  armas.visualExplosion(p)
  const r: ResultadoExplosion = { pos: p.clone(), guardias: [], orvek: 0 }
  for (const g of armas.guardias()) alcanzar(armas, r, g, daño)
  r.orvek = alcanzarOrvek(armas, r.pos, daño)
  armas.ultimaExplosion = r
  return r
}

function alcanzar(armas: Armas, r: ResultadoExplosion, g: Guardia, daño: number): void {
  const { juego } = armas
  const e = Math.max(1, g.escala || 1)
  armas.centroGuardia(g, d).sub(r.pos)
  const cubos = CUBOS.filter(c => dentro(d, c.radio, ANCHO * e, GUARDIA * e))
  if (!juego || !cubos.length) return
  const puntos = daño * cubos.length
  juego.dañar(g, puntos, MODO.bala)
  if (g.vital > 0)
    juego.dañar(
      g,
      cubos.reduce((s, c) => s + c.desmayo, 0),
      MODO.patada,
    )
  r.guardias.push({ g, daño: puntos, vital: g.vital })
}

/** What the player takes; 0 when he is out of reach, or can't be hurt now. */
function alcanzarOrvek(armas: Armas, p: Vector3, daño: number): number {
  const { juego } = armas
  if (!juego || juego.muerto || juego.ctx.vuelo()) return 0
  const medio = (ALTURA[armas.postura()] ?? ALTURA[0]) / 2
  d.copy(armas.posOrvek()).sub(p).y += medio
  const cubos = CUBOS.filter(c => dentro(d, c.radio, ANCHO, medio))
  if (!cubos.length) return 0
  d.y = 0
  if (d.lengthSq() < 1e-9) d.set(0, 0, 1)
  d.setLength(cubos[0].empuje)
  const puntos = daño * cubos.length
  if (!juego.dañoOrvek(puntos, MODO.derribo, d)) return 0
  juego.ov.causa = 'explosion'
  return puntos
}

// ---------------------------------------------------------------- the stun grenade

/** Whom the flash doesn't find on his feet. */
const ABAJO: ReadonlySet<Accion> = new Set(['piso', 'cae', 'soltado', 'levanta', 'agarrado'])

export function aturdir(armas: Armas, p: Vector3): Guardia[] {
  const { juego, ctx } = armas
  armas.se(SE_ARMA.EXPLOSION, p)
  armas.ruido(RUIDO.EXPLOSION, DURA_EXPLOSION, p)
  armas.visualExplosion(p, 0.6)
  ctx.destello?.()
  const normal = juego?.modo === 0
  const dados = armas.guardias().filter(g => !ABAJO.has(g.accion) && juego?.aturdir(g, normal))
  armas.ultimoAturdidos = dados
  return dados
}

// ---------------------------------------------------------------- how it looks

const DURA = 30
/** The light about it, and how far it reaches; its shine on the floor, in fireballs. */
const LUZ = { fuerza: 3, lejos: 8, piso: 1.7 } as const

/** Colours from the middle to the rim: place 0..1, then red, green, blue, opacity. */
const FUEGO = [
  [0, 255, 255, 230, 1],
  [0.25, 255, 200, 80, 0.95],
  [0.6, 220, 70, 10, 0.6],
  [1, 60, 10, 0, 0],
] as const
const LADO = 64
/** Steps of the fire's opacity: between two of them the texels take turns. */
const NIVELES = 6
const BAYER = [0, 8, 2, 10, 12, 4, 14, 6, 3, 11, 1, 9, 15, 7, 13, 5]

let fuego: Texture | null = null

function texturaFuego(): Texture {
  return (fuego ??= pintar(LADO, (x, y) => {
    // Its edge is a cloud's.
    const a = Math.atan2(y, x)
    const borde = 1 + 0.09 * Math.sin(5 * a + 1) + 0.07 * Math.sin(9 * a + 4) + 0.04 * Math.sin(16 * a)
    const r = Math.min(1, (Math.sqrt(x * x + y * y) / (LADO / 2)) * borde * 1.06)
    let i = 1
    while (r > FUEGO[i][0]) i++
    const [de, hasta] = [FUEGO[i - 1], FUEGO[i]]
    const k = (r - de[0]) / (hasta[0] - de[0])
    const en = (n: 1 | 2 | 3 | 4) => de[n] + (hasta[n] - de[n]) * k
    const trama = (BAYER[(Math.floor(y) & 3) * 4 + (Math.floor(x) & 3)] + 0.5) / 16
    return [en(1), en(2), en(3), (Math.floor(en(4) * NIVELES + trama) / NIVELES) * 255]
  }))
}

const BRASAS = 20
/** m a step. */
const GRAVEDAD = 0.009

interface Destello {
  bola: Sprite
  /** Shine on the floor: stages with baked light have no other. */
  piso: Mesh<PlaneGeometry, MeshBasicMaterial>
  brasas: Points<BufferGeometry, PointsMaterial>
  vel: Float32Array
  luz: PointLight | null
}

/**
 * The flashes of a stage. They stay in the scene and are used again: a material that goes, or a light that
 * comes, would have shaders built anew in the middle of the fight.
 */
export class Destellos {
  private readonly todos: Destello[] = []
  private readonly libres: Destello[] = []

  constructor(private readonly escena: Object3D) {
    for (let i = 0; i < LUCES; i++) this.libres.push(this.crear(true))
  }

  private crear(conLuz: boolean): Destello {
    const brillo = { blending: AdditiveBlending, transparent: true, depthWrite: false } as const
    const map = texturaFuego()
    const forma = new BufferGeometry().setAttribute(
      'position',
      new BufferAttribute(new Float32Array(BRASAS * 3), 3),
    )
    const nuevo: Destello = {
      bola: new Sprite(new SpriteMaterial({ ...brillo, map })),
      piso: new Mesh(new PlaneGeometry().rotateX(-Math.PI / 2), new MeshBasicMaterial({ ...brillo, map })),
      brasas: new Points(
        forma,
        new PointsMaterial({ ...brillo, color: 0xffb050, size: 3, sizeAttenuation: false }),
      ),
      vel: new Float32Array(BRASAS * 3),
      luz: conLuz ? new PointLight(0xffaa55, 0, LUZ.lejos) : null,
    }
    nuevo.brasas.frustumCulled = false
    for (const o of [nuevo.bola, nuevo.piso, nuevo.brasas]) {
      o.renderOrder = 5
      o.visible = false
      o.raycast = () => {}
      this.escena.add(propio(o))
    }
    if (nuevo.luz) this.escena.add(propio(nuevo.luz))
    this.todos.push(nuevo)
    return nuevo
  }

  tomar(): Destello {
    return this.libres.pop() ?? this.crear(false)
  }

  devolver(x: Destello): void {
    x.bola.visible = x.piso.visible = x.brasas.visible = false
    if (x.luz) x.luz.intensity = 0
    this.libres.push(x)
  }

  soltar(): void {
    for (const { bola, piso, brasas, luz } of this.todos.splice(0)) {
      for (const o of [bola, piso, brasas]) {
        o.removeFromParent()
        o.material.dispose()
      }
      piso.geometry.dispose()
      brasas.geometry.dispose()
      luz?.removeFromParent()
    }
    this.libres.length = 0
  }
}
/** So many blasts at a time light the place up. */
export const LUCES = 2

export function visualExplosion(armas: Armas, p: Vector3, escala: number): void {
  const x = armas.destellos.tomar()
  const suelo = armas.piso(p)
  encender(x, p, suelo, escala)
  armas.fx.push({
    t: 0,
    dur: DURA,
    fn: t => arder(x, t, escala),
    fin: () => armas.destellos.devolver(x),
  })
}

function encender(
  { bola, piso, brasas, vel, luz }: Destello,
  p: Vector3,
  suelo: number,
  escala: number,
): void {
  bola.position.copy(p)
  bola.scale.setScalar(0.5)
  bola.material.rotation = Math.random() * 2 * Math.PI
  piso.position.copy(p).setY(suelo + 0.03)
  piso.scale.setScalar(0.5)
  luz?.position.copy(p)
  brasas.position.copy(p)
  for (let i = 0; i < BRASAS; i++) {
    const a = Math.random() * 2 * Math.PI
    const v = (0.04 + 0.14 * Math.random()) * escala
    vel.set([Math.sin(a) * v, 0.06 + 0.14 * Math.random(), Math.cos(a) * v], i * 3)
  }
  bola.visible = brasas.visible = true
  // In the air it shines on nothing.
  piso.visible = p.y - suelo < escala * 2
  bola.material.opacity = piso.material.opacity = brasas.material.opacity = 1
  if (luz) luz.intensity = LUZ.fuerza
}

function arder({ bola, piso, brasas, vel, luz }: Destello, t: number, escala: number): void {
  const queda = 1 - t / DURA
  const ancho = escala * (0.6 + 3.4 * Math.min(1, t / 8))
  bola.scale.setScalar(ancho)
  // It stands on the floor, and rises.
  bola.position.y = brasas.position.y + ancho * (0.18 + 0.004 * t)
  piso.scale.setScalar(ancho * LUZ.piso)
  bola.material.opacity = queda
  piso.material.opacity = 0.6 * queda
  brasas.material.opacity = Math.min(1, 2 * queda)
  if (luz) luz.intensity = LUZ.fuerza * queda
  const { position: pos } = brasas.geometry.attributes
  const cae = (GRAVEDAD * t * t) / 2
  for (let i = 0; i < BRASAS; i++) pos.setXYZ(i, vel[i * 3] * t, vel[i * 3 + 1] * t - cae, vel[i * 3 + 2] * t)
  pos.needsUpdate = true
}

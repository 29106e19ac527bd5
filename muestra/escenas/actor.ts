// Somebody in a scene. What he does is told in order, each thing as long as it takes; he breathes, keeps his feet on
// the ground and turns his head by himself. Places are metres, headings those of the stages (`RUMBO`).
import { MathUtils } from 'three'
import { RUMBO } from '../mundo/escenario'
import type { V3 } from '../mundo/horno'
import { AGACHADO, CORRER, CORRER_AGACHADO, DE_PIE } from '../personajes/actos_orvek'
import { ALTO_CADERA } from '../personajes/esqueleto'
import { type Marcha, marchar } from '../personajes/marcha'
import { ANDA_ODREL, EN_PIE as ODREL } from '../personajes/mov_odrel'
import { entero, type Movimiento } from '../personajes/movimiento'
import { entreManos, esqueletoDe, giro, mezclar, type Pose, type Postura } from '../personajes/postura'
import { FUSIL_BAJO, FUSIL_TERCIADO, respirar, sobre } from '../personajes/vocabulario'
import { entre, media, suave } from './espacio'

const HZ = 30
const RAD = (2 * Math.PI) / 4096

export type Rumbo = keyof typeof RUMBO | number
/** Where to look: a place, or somebody's face. */
export type Blanco = V3 | Actor

interface Papel {
  modelo: string
  pie: Pose
  /** By gait: its motion, and metres a second. */
  marchas: Record<Paso, { m: Movimiento; v: number }>
}
export type Paso = 'camina' | 'corre' | 'agachado'

const ANDAR: Marcha = {
  cuadros: 32,
  avance: 1340,
  pisa: 0,
  apoyo: 0.6,
  alto: 0.945,
  vaiven: 0.012,
  alza: 0.06,
  ancho: 0.08,
  delante: -0.02,
  taco: 16,
  despegue: 34,
  inclina: 3,
  cadera: [5, 3],
  torso: [3, 0, 0],
  brazos: { vaiven: 22, alza: 4, codo: 20 },
}
const marcha = (m: Marcha) => ({ m: marchar(m), v: (m.avance / 1000 / m.cuadros) * HZ })
const SOLDADO = {
  brazoD: () => FUSIL_BAJO.brazoD ?? { alza: 8 },
  brazoI: () => FUSIL_BAJO.brazoI ?? { alza: 8 },
}
const SOLDADO_CORRE = {
  brazoD: () => FUSIL_TERCIADO.brazoD ?? { alza: 8 },
  brazoI: () => FUSIL_TERCIADO.brazoI ?? { alza: 8 },
}

const PAPELES = {
  orvek: {
    modelo: 'personajes/orvek.glb',
    pie: DE_PIE,
    marchas: { camina: marcha(ANDAR), corre: marcha(CORRER), agachado: marcha(CORRER_AGACHADO) },
  },
  guardia: {
    modelo: 'personajes/guardia.glb',
    pie: sobre(DE_PIE, FUSIL_BAJO),
    marchas: {
      camina: marcha({ ...ANDAR, cuadros: 30, avance: 1180, ...SOLDADO }),
      corre: marcha({ ...CORRER, ...SOLDADO_CORRE }),
      agachado: marcha({ ...CORRER_AGACHADO, ...SOLDADO }),
    },
  },
  /** He hurries for nobody. */
  odrel: {
    modelo: 'personajes/odrel.glb',
    pie: ODREL,
    marchas: { camina: marcha(ANDA_ODREL), corre: marcha(ANDA_ODREL), agachado: marcha(ANDA_ODREL) },
  },
} satisfies Record<string, Papel>
export type Quien = keyof typeof PAPELES

export const POSES = { dePie: DE_PIE, agachado: AGACHADO }

/** Seconds in which one motion becomes the next, and in which a walk gathers and loses speed. */
const FUNDE = 0.34
const ARRANQUE = 0.45
/** How far round a corner is cut, in metres. */
const CURVA = 0.45
/** Degrees that a head turns, to the side and up or down; and how quickly it gets there. */
const CUELLO = [78, 38] as const
const RAPIDEZ = 0.16

const vuelta = (a: number) => Math.atan2(Math.sin(a), Math.cos(a))
/** Where he is while he does something. */
interface Estado {
  p: V3
  /** Radians; 0 looks south. */
  yaw: number
  visible: boolean
}
interface Accion {
  t0: number
  dura: number
  /** Changes `e` for the time since its start, and answers the pose. */
  hacer(t: number, e: Estado): Postura
  /** Seconds in which it takes over from what he did before. */
  funde: number
  /** When his feet come down, for those who hear it. */
  pisadas?: number[]
}

const radianes = (r: Rumbo) => (typeof r === 'number' ? r : RUMBO[r]) * RAD

export class Actor {
  readonly papel: Papel
  private readonly acciones: Accion[] = []
  private readonly miradas: { t: number; a: Blanco | null }[] = []
  private readonly dichos: [de: number, a: number][] = []
  private reposo: Movimiento
  /** Where the next thing that is told begins. */
  private t = 0
  private lugar: V3 = [0, 0, 0]
  private yaw = 0
  /** One state for every frame, worked out once. */
  private cuadros: (Estado & { postura: Postura; ojos: V3 })[] = []

  constructor(
    readonly quien: Quien,
    /** Start of the shot that is being told: nothing begins before it. */
    private readonly ahora: () => number,
  ) {
    this.papel = PAPELES[quien]
    this.reposo = respirar(this.papel.pie, 72)
  }

  private hace(dura: number, funde: number, hacer: Accion['hacer'], pisadas?: number[]): this {
    this.t = Math.max(this.t, this.ahora())
    this.acciones.push({ t0: this.t, dura, funde, hacer, pisadas })
    this.t += dura
    return this
  }

  private quieto(): (t: number) => Postura {
    const { cuadros, curva } = this.reposo
    return t => curva((t * HZ) % cuadros)
  }

  /** Stands here from now on: at the beginning, or where a cut hides that he wasn't. */
  en(p: V3, rumbo: Rumbo, pose?: Pose): this {
    if (pose) this.reposo = respirar(pose, 72)
    this.t = this.ahora()
    this.lugar = p
    this.yaw = radianes(rumbo)
    const { yaw } = this
    const quieto = this.quieto()
    return this.hace(0, 0, (t, e) => {
      Object.assign(e, { p, yaw, visible: true })
      return quieto(t)
    })
  }

  /** Out of the picture. */
  sale(): this {
    const quieto = this.quieto()
    return this.hace(0, 0, (t, e) => {
      e.visible = false
      return quieto(t)
    })
  }

  espera(segundos: number): this {
    this.t = Math.max(this.t, this.ahora()) + segundos
    return this
  }

  /** Takes another posture, and keeps it. */
  pose(pose: Pose, segundos = 0.7): this {
    this.reposo = respirar(pose, 72)
    const quieto = this.quieto()
    return this.hace(segundos, segundos, quieto)
  }

  /** Turns on the spot. */
  gira(rumbo: Rumbo, segundos = 0.8): this {
    const de = this.yaw
    const cuanto = vuelta(radianes(rumbo) - de)
    this.yaw = de + cuanto
    const quieto = this.quieto()
    const { m } = this.papel.marchas.camina
    return this.hace(segundos, 0.2, (t, e) => {
      const k = t / segundos
      e.yaw = de + cuanto * suave(k)
      // Feet step while he turns.
      return mezclar(quieto(t), m.curva((t * HZ) % m.cuadros), k < 1 ? 0.4 * Math.sin(Math.PI * k) : 0)
    })
  }

  /** Along these places, round their corners; then he stands again as he did before. */
  camina(a: V3 | readonly V3[], paso: Paso = 'camina'): this {
    const puntos: V3[] = [this.lugar, ...(typeof a[0] === 'number' ? [a as V3] : (a as readonly V3[]))]
    const largos = puntos.slice(1).map((p, i) => Math.hypot(p[0] - puntos[i][0], p[2] - puntos[i][2]))
    const largo = largos.reduce((s, l) => s + l, 0)
    const recto = (d: number): V3 => {
      let i = 0
      let resto = MathUtils.clamp(d, 0, largo)
      while (i < largos.length - 1 && resto > largos[i]) resto -= largos[i++]
      return entre(puntos[i], puntos[i + 1], largos[i] ? resto / largos[i] : 1)
    }
    const en = (d: number): V3 => {
      const c = Math.min(CURVA, d, largo - d)
      if (c <= 0) return recto(d)
      return media([-3, -2, -1, 0, 1, 2, 3].map(k => recto(d + (c * k) / 3)))
    }
    const { m, v } = this.papel.marchas[paso]
    const arranca = Math.min(ARRANQUE, largo / v)
    const dura = largo / v + arranca
    /** Way after `t` seconds: speed grows and falls evenly. */
    const via = (t: number) => {
      if (t < arranca) return (v * t * t) / 2 / arranca
      const queda = dura - t
      return queda < arranca ? largo - (v * Math.max(0, queda) ** 2) / 2 / arranca : v * (t - arranca / 2)
    }
    const de = this.yaw
    const rumboEn = (d: number) => {
      const [x0, , z0] = en(Math.max(0, d - 0.12))
      const [x1, , z1] = en(Math.min(largo, d + 0.22))
      return Math.atan2(x1 - x0, z1 - z0)
    }
    this.lugar = puntos.at(-1) ?? this.lugar
    this.yaw = rumboEn(largo)
    const quieto = this.quieto()
    const zancada = v * (m.cuadros / HZ)
    const pisadas: number[] = []
    for (let t = 0, antes = 0; t < dura; t += 1 / HZ) {
      const n = Math.floor((2 * via(t)) / zancada)
      if (n !== antes) pisadas.push(t)
      antes = n
    }
    return this.hace(
      dura,
      FUNDE,
      (t, e) => {
        const d = via(t)
        e.p = en(d)
        const hacia = rumboEn(d)
        e.yaw = de + vuelta(hacia - de) * suave(t / 0.5)
        const anda = m.curva(((d / zancada) * m.cuadros) % m.cuadros)
        return mezclar(anda, quieto(t), suave(1 - (dura - t) / FUNDE))
      },
      pisadas,
    )
  }

  /** Turns his head there while he goes on with whatever he does; null: straight ahead. */
  mira(a: Blanco | null, despues = 0): this {
    this.miradas.push({ t: this.ahora() + despues, a })
    return this
  }

  habla(de: number, a: number): void {
    this.dichos.push([de, a])
  }

  /** All his steps, in seconds of the scene. */
  get pisadas(): { t: number; p: V3 }[] {
    return this.acciones.flatMap(({ t0, pisadas = [] }) =>
      pisadas.map(t => ({ t: t0 + t, p: this.cuadros[Math.round((t0 + t) * HZ)]?.p ?? [0, 0, 0] })),
    )
  }

  // ---------------------------------------------------------------- frames

  /** Works out the first `n` frames; others may ask for his face from then on. */
  actuar(n: number): void {
    const e: Estado = { p: [0, 0, 0], yaw: 0, visible: false }
    let accion: Accion | null = null
    let antes: Postura | null = null
    let i = 0
    for (let f = 0; f < n; f++) {
      const t = f / HZ
      while (i < this.acciones.length && this.acciones[i].t0 <= t + 1e-6) {
        // What was cut short still leaves him where it led.
        accion?.hacer(accion.dura, e)
        antes = this.cuadros.at(-1)?.postura ?? null
        accion = this.acciones[i++]
      }
      if (!accion) {
        this.cuadros.push({ ...e, postura: this.quieto()(0), ojos: [0, 0, 0] })
        continue
      }
      const u = t - accion.t0
      const hace = accion.hacer(Math.min(u, Math.max(accion.dura, 0)), e)
      const postura = u > accion.dura ? accion.hacer(u, { ...e }) : hace
      const k = accion.funde ? suave(u / accion.funde) : 1
      const junta = antes && k < 1 ? mezclar(antes, postura, k) : postura
      const [x, y, z] = e.p
      const ojos: V3 = [x + 0.1 * Math.sin(e.yaw), y + junta.alto + 0.68, z + 0.1 * Math.cos(e.yaw)]
      this.cuadros.push({ ...e, p: [x, y, z], postura: junta, ojos })
    }
  }

  /** His face at a frame. */
  ojos(f: number): V3 {
    return this.cuadros[MathUtils.clamp(f, 0, this.cuadros.length - 1)].ojos
  }
  /** His feet at a frame. */
  lugarEn(f: number): { p: V3 } {
    return this.cuadros[f]
  }
  /** Where he looks at a frame, in radians. */
  rumbo(f: number): number {
    return this.cuadros[MathUtils.clamp(f, 0, this.cuadros.length - 1)].yaw
  }
  visto(f: number): boolean {
    return this.cuadros[f].visible
  }
  /** What he holds in both hands before him, at a frame. */
  private enManos(f: number): V3 {
    const { p, yaw, postura } = this.cuadros[f]
    const { x, y, z } = entreManos(postura)
    const [sen, cos] = [Math.sin(yaw), Math.cos(yaw)]
    return [p[0] + x * cos + z * sen, p[1] + y, p[2] + z * cos - x * sen]
  }
  /** Values of a model without bones that is in his hands from one frame to another. */
  bloquesDe({ desde, hasta }: { desde: number; hasta: number }): number[][] {
    return this.cuadros.map(({ yaw, visible }, f) => {
      const lugar = this.enManos(f).map(v => Math.round(v * 1000))
      return [visible && f >= desde && f < hasta ? 1 : 0, 0, Math.round(yaw / RAD), 0, ...lugar]
    })
  }

  /** Values of his model in every frame, heads turned. */
  bloques(): number[][] {
    let giroCabeza = 0
    let alza = 0
    return this.cuadros.map(({ p, yaw, visible, postura, ojos }, f) => {
      const t = f / HZ
      const a = this.miradas.findLast(m => m.t <= t)?.a ?? null
      let quiere = [0, 0]
      if (a) {
        const [x, y, z] = a instanceof Actor ? a.ojos(f) : a
        const [dx, dy, dz] = [x - ojos[0], y - ojos[1], z - ojos[2]]
        quiere = [vuelta(Math.atan2(dx, dz) - yaw), -Math.atan2(dy, Math.hypot(dx, dz))].map((r, i) =>
          MathUtils.clamp(MathUtils.radToDeg(r), -CUELLO[i], CUELLO[i]),
        )
      }
      const corte = f === 0 || this.acciones.some(c => c.t0 > 0 && !c.funde && Math.round(c.t0 * HZ) === f)
      const k = corte ? 1 : RAPIDEZ
      giroCabeza += (quiere[0] - giroCabeza) * k
      alza += (quiere[1] - alza) * k
      const habla = this.dichos.some(([de, hasta]) => t >= de && t < hasta)
      // Who speaks moves his head to the words.
      const asiente = habla ? 2.4 * Math.sin(t * 9.1) * Math.sin(t * 2.3) : 0
      const q = postura.q.map(x => x.clone())
      q[1].multiply(giro(0, giroCabeza * 0.16, 0))
      q[5].multiply(giro(alza * 0.35, giroCabeza * 0.34, 0))
      q[6].multiply(giro(alza * 0.65 + asiente, giroCabeza * 0.5, asiente * 0.5))
      const huesos = esqueletoDe({ ...postura, q }).flatMap(entero)
      const alto = (p[1] + postura.alto - ALTO_CADERA) * 1000
      const raiz = [p[0] * 1000, alto, p[2] * 1000].map(Math.round)
      return [visible ? 1 : 0, 0, Math.round(yaw / RAD), 0, ...raiz, ...huesos]
    })
  }
}

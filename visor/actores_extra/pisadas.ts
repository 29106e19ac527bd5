// The player's footprints: in trap boxes named `asiato`, and wet ones for a while after he has waded through `pool`.
// All prints are one mesh.
import { BufferAttribute, Color, SRGBColorSpace, Vector3 } from 'three'
import type { Actor, Caja, Zqc } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, mallaQuads, materialDeConsola, type Quads, type UV8 } from './consola'
import type { ActorExtra } from './tipos'

const MAXIMO = 48
const VIVE = 390 // ticks
/** How dark a fresh one is, 0..255, and the ticks in which it would be gone. */
const GRIS = 48
const SE_BORRA = 690
/** Ticks for which his feet stay wet, and the age at which wet prints begin. */
const MOJADO = 60
const VIEJA = 360
/** Metres between two prints; whoever goes further in a tick was moved. */
const PASO = 0.55
const SALTO = 0.5
/** Half its width and length, m; how far from his middle without a body. */
const ANCHO = 0.07
const LARGO = 0.14
const APARTE = 0.1
const HUESO_PIE = [15, 12] as const
/** Where he is asked for, above his feet, and how far above it boxes reach down; mm. */
const ALTO_PUNTO = 500
const BAJO_CAJA = 1500

/** The right foot, and the left one as its mirror. */
const UV: readonly [UV8, UV8] = [
  [1, 1, 0, 1, 1, 0, 0, 0],
  [0, 1, 1, 1, 0, 0, 1, 0],
]

const pie = new Vector3()
const tono = new Color()

export class Pisadas implements ActorExtra {
  readonly objs: Quads[] = []
  /** Ages in ticks; free places have none. */
  private readonly edad = new Float32Array(MAXIMO).fill(-1)
  private readonly color = new BufferAttribute(new Float32Array(MAXIMO * 12), 3)
  private vivas = 0
  private mojado = 0
  private recorrido = 0
  private pie: 0 | 1 = 0
  private antes: Vector3 | null = null
  private de: Zqc | null = null
  private charcos: Caja[] = []
  private blandos: Caja[] = []

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    const m = materialDeConsola(this.E.tex('asiato'), MODO.resta, [128, 128, 128], {
      unaCara: true,
      subir: 6,
    })
    m.vertexColors = true
    const q = mallaQuads(MAXIMO, m)
    q.geometry.setAttribute('color', this.color)
    q.visible = false
    this.objs.push(this.E.agregar(q))
  }

  cuadro(): void {
    if (this.vivas) this.envejecer()
    const { E } = this
    const j = E.jugador()
    if (!j) return
    const deja = this.suelo(j)
    const { antes } = this
    if (!antes) {
      this.antes = j.clone()
      return
    }
    const paso = Math.hypot(j.x - antes.x, j.z - antes.z)
    const o = E.ctx.orvek?.()
    if (deja === null || o?.agachado || o?.reptando || o?.pared || paso > SALTO) this.recorrido = 0
    else {
      this.recorrido += paso
      if (this.recorrido >= PASO && this.vivas < MAXIMO) {
        this.recorrido = 0
        this.pisar(j, o?.rumbo ?? Math.atan2(antes.x - j.x, antes.z - j.z), deja)
      }
    }
    antes.copy(j)
  }

  /** Age at which a print would begin here, or null where none stays. */
  private suelo(j: Vector3): number | null {
    const zqc = this.E.ctx.zqc?.() ?? null
    if (zqc !== this.de) {
      this.de = zqc
      const cajas = (nombre: string) =>
        (zqc?.grupos ?? []).flatMap(g =>
          g.triggers.filter(t => t.tipo === 'trap' && t.nombre === nombre).map(t => t.caja),
        )
      this.charcos = cajas('pool')
      this.blandos = cajas('asiato')
    }
    if (dentro(this.charcos, j)) {
      this.mojado = MOJADO
      return null
    }
    if (this.mojado > 0) return VIEJA - 2 * this.mojado--
    return dentro(this.blandos, j) ? 0 : null
  }

  private pisar(j: Vector3, rumbo: number, edad: number): void {
    const { E } = this
    const i = this.edad.indexOf(-1)
    if (i < 0) return
    this.pie = this.pie ? 0 : 1
    const [s, c] = [Math.sin(rumbo), Math.cos(rumbo)]
    const lado = this.pie ? APARTE : -APARTE
    pie.copy(E.ctx.hueso?.(HUESO_PIE[this.pie]) ?? pie.set(j.x + lado * c, j.y, j.z - lado * s))
    const piso = E.piso(pie, 0.3)
    const y = (piso !== null && Math.abs(piso - j.y) < 0.6 ? piso : j.y) + 3 * MM
    const [q] = this.objs
    for (let k = 0; k < 4; k++) {
      const x = k & 1 ? ANCHO : -ANCHO
      const z = k < 2 ? -LARGO : LARGO
      q.pos.set([pie.x + x * c + z * s, y, pie.z - x * s + z * c], i * 12 + k * 3)
    }
    q.ponerUV(i, UV[this.pie])
    q.mover()
    this.edad[i] = edad
    this.vivas++
    this.teñir(i)
    q.visible = true
  }

  private envejecer(): void {
    const { edad, objs } = this
    for (let i = 0; i < MAXIMO; i++) {
      if (edad[i] < 0) continue
      if (++edad[i] > VIVE) {
        edad[i] = -1
        this.vivas--
        objs[0].pos.fill(0, i * 12, i * 12 + 12)
        objs[0].mover()
      } else this.teñir(i)
    }
    objs[0].visible = this.vivas > 0
  }

  private teñir(i: number): void {
    const c = (GRIS - Math.trunc((this.edad[i] * GRIS) / SE_BORRA)) / 128
    tono.setRGB(c, c, c, SRGBColorSpace)
    this.color.array.fill(tono.r, i * 12, i * 12 + 12)
    this.color.needsUpdate = true
  }
}

function dentro(cajas: readonly Caja[], { x, y, z }: Vector3): boolean {
  if (!cajas.length) return false
  const px = x / MM
  const py = y / MM + ALTO_PUNTO
  const pz = z / MM
  for (const [min, max] of cajas)
    if (
      px >= min[0] &&
      px <= max[0] &&
      pz >= min[2] &&
      pz <= max[2] &&
      py >= min[1] - BAJO_CAJA &&
      py <= max[1]
    )
      return true
  return false
}

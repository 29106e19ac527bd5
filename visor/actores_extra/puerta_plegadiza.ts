// A folding door: two leaves of eleven strips that fold to the sides. Shut, it blocks the way.
//
// Options: `-p` place, `-d` direction, when the record has none.
import { BoxGeometry, DoubleSide, Mesh, MeshBasicMaterial } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { mallaQuads, marcarPropio, type Quads, uvRect } from './consola'
import { MSG } from './constantes'
import { invisible, ponerPared } from './muros'
import { eulerYXZ, giroDe, lugarDe, v3 } from './opciones'
import type { ActorExtra } from './tipos'

const SE_MUEVE = 183
const SE_ABIERTA = 184
const SE_CERRADA = 182

const ABIERTA = 256
/** Push that a message gives, and what it never falls below; of 256 a tick. */
const IMPULSO = 32
const LENTA = 10

/** mm */
const ALTO = 2500
const ANCHO_TIRA = 50
const CADA = 130
const FINAL = [650, 750] as const
/** How far each rib moves aside when the door opens. */
const APARTA = [400, 320, 240, 160, 80, 0]

const TIRAS = 11
/** Strip of the texture, of four, that each one shows. */
const DIBUJO = [0, 2, 1, 2, 1, 2, 1, 2, 1, 2, 3]

/** Left and right edge of a strip, mm. Ribs keep their width, and what hangs between them folds away. */
function bordes(i: number, f: number): readonly [number, number] {
  if (i === TIRAS - 1) return FINAL
  const en = (k: number) => CADA * k + Math.trunc((APARTA[k] * f) / ABIERTA)
  const k = i >> 1
  // Even strips are ribs, odd ones hang between two of them. Shut, strip 0 goes from 0 to 50 and
  // strip 1 from 50 to 130. Open, rib 0 is at 400 to 450 and the next starts at 130 + 320 = 450,
  // so strip 1 has no width left.
  return i & 1 ? [en(k) + ANCHO_TIRA, en(k + 1)] : [en(k), en(k) + ANCHO_TIRA]
}

/**
 * Messages set the direction and a push, `cuadro` moves `f` between 0 (shut) and 256 (open), and
 * `dibujar` lays the strips out for a value between the last two ticks. The wall changes only on
 * arrival: it still blocks while the door opens, and comes back only when the door is fully shut.
 */
export class PuertaPlegadiza implements ActorExtra {
  static readonly efectos = [SE_CERRADA, SE_MUEVE, SE_ABIERTA]
  readonly objs: (Quads | Mesh)[] = []
  private hojas: Quads[] = []
  private pared: Mesh | null = null
  private f = 0
  private fAntes = 0
  private impulso = 0
  private estado: 'abre' | 'cierra' | 'quieta' = 'cierra'

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  iniciar(): void {
    const { E, a } = this
    const { w, h } = E.infoTex.get('door2') ?? { w: 64, h: 64 }
    const material = new MeshBasicMaterial({
      map: E.tex('door2'),
      side: DoubleSide,
      alphaTest: 0.5,
      fog: false,
    })
    material.userData.propio = true
    const medio = Math.trunc(h / 2)
    // Two quads to a strip: the even one is its upper half, the odd one its lower, as in `plegar`.
    // In a texture 64 wide, picture 2 takes columns 32 to 47.
    const uv = (i: number) => {
      const s = DIBUJO[i >> 1]
      const [l, r] = [Math.trunc((w * s) / 4), Math.trunc((w * (s + 1)) / 4) - 1]
      return i & 1 ? uvRect(w, h, l, medio, r, h - 1) : uvRect(w, h, l, 0, r, medio - 1)
    }
    const [dx, dy, dz] = giroDe(a)
    // The second leaf is the first one turned by half a turn about the same place, so both fold
    // away from the middle.
    this.hojas = [0, 2048].map(vuelta => {
      const q = mallaQuads(2 * TIRAS, material, uv)
      q.position.copy(v3(lugarDe(a)))
      eulerYXZ(dx, dy + vuelta, dz, q.quaternion)
      E.ctx.teñir?.(q)
      this.objs.push(E.agregar(q))
      return q
    })
    // The strips must be laid out shut before the bounding sphere is worked out. Opening only
    // draws them in from the middle, so that sphere holds for every later `f`.
    this.plegar(0)
    for (const q of this.hojas) {
      q.geometry.computeBoundingSphere()
      q.frustumCulled = true
    }

    const pared = new Mesh(new BoxGeometry(1, ALTO * MM, 0.1).translate(0, (ALTO * MM) / 2, 0), invisible)
    marcarPropio(pared)
    pared.userData.extra = true
    pared.position.copy(this.hojas[0].position)
    pared.quaternion.copy(this.hojas[0].quaternion)
    this.pared = pared
    this.objs.push(E.agregar(pared))
    pared.updateWorldMatrix(true, false)
    ponerPared(E, pared, true)
  }

  mensaje(h: number): void {
    if (h !== MSG.ABRE && h !== MSG.CIERRA) return
    this.estado = h === MSG.ABRE ? 'abre' : 'cierra'
    this.impulso = IMPULSO
    this.sonar(SE_MUEVE)
  }

  private sonar(id: number): void {
    this.E.sonido(id, this.hojas[0].position)
  }

  cuadro(): void {
    // Done even when the door is at rest: otherwise `dibujar` would go on blending from an older
    // value after the arrival.
    this.fAntes = this.f
    if (this.estado === 'quieta') return
    const paso = this.impulso + LENTA
    this.f += this.estado === 'abre' ? paso : -paso
    if (this.f > ABIERTA) this.llegar(ABIERTA, SE_ABIERTA)
    else if (this.f < 0) this.llegar(0, SE_CERRADA)
    // A quarter is lost each tick, rounded down, so the push stops shrinking at 3. From shut the
    // steps are 42, 34, 28 and so on down to 13; `f` is exactly 256 after twelve ticks, and the
    // thirteenth, going beyond, counts as the arrival.
    this.impulso -= Math.trunc(this.impulso / 4)
  }

  private llegar(f: number, se: number): void {
    this.f = f
    this.estado = 'quieta'
    this.sonar(se)
    if (this.pared) ponerPared(this.E, this.pared, f === 0)
  }

  private mostrada = 0

  dibujar(): void {
    const f = this.fAntes + (this.f - this.fAntes) * this.E.fraccion
    if (f !== this.mostrada) this.plegar(f)
  }

  private plegar(f: number): void {
    this.mostrada = f
    for (const q of this.hojas) {
      for (let i = 0; i < 2 * TIRAS; i++) {
        const [x0, x1] = bordes(i >> 1, f)
        const y1 = i & 1 ? ALTO / 2 : ALTO
        q.tender(i, x0, x1, y1 - ALTO / 2, y1)
      }
      q.mover()
    }
  }

  morir(): void {
    if (this.pared) ponerPared(this.E, this.pared, false)
  }
}

// A window pane: the first two bullets crack it, the third shatters it, a blast does so at once. What flies
// comes out on the side to which the hit went.
//
// Options: `-s` half width, half height and half depth in mm, `-n` splinters, `-f` and `-b` how far below the
// pane's middle the floor lies before and behind it, `-w` half the thickness of its wall, `-e` procedure run when
// it shatters.
import { BoxGeometry, Matrix4, Mesh, Vector3 } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { Astillas, VIDRIO } from './astillas'
import { mallaQuads, marcarPropio, materialDeConsola, ORDEN, type Quads, uvRect } from './consola'
import { GOLPE, SE } from './constantes'
import { invisible, ponerPared } from './muros'
import { eulerYXZ, giroDe, lista, lugarDe, num, procDe, v3 } from './opciones'
import type { ActorExtra } from './tipos'

const VIDAS = 3
const GRUESO = 125 // mm
/** No target is thinner than this to either side, m. */
const BLANCO_MIN = 0.15
/** Pictures of the texture, side by side: whole, cracked, badly cracked. */
const COLUMNAS = 3

const MEDIA_VUELTA = new Matrix4().makeRotationY(Math.PI)

export class Vidrio implements ActorExtra {
  readonly objs: Mesh[]
  private vida = VIDAS
  private readonly medio: readonly number[]
  private readonly centro: Vector3
  private readonly malla: Quads
  private readonly muro: Mesh

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [hx = 0, hy = 0, hz = 0] = lista(a, 's').map(Math.abs)
    this.medio = [hx, hy, hz]
    this.centro = v3(lugarDe(a))
    const q = eulerYXZ(...giroDe(a))

    const m = mallaQuads(2, materialDeConsola(E.tex('glass')))
    m.renderOrder = ORDEN.lampara
    m.tender(0, -hx, hx, 0, hy)
    m.tender(1, -hx, hx, -hy, 0)
    const caja = new BoxGeometry(2 * hx * MM, 2 * hy * MM, 2 * num(a, 'w', GRUESO) * MM)
    const muro = new Mesh(caja, invisible)
    muro.userData.extra = true
    marcarPropio(muro)
    for (const o of [m, muro]) {
      o.position.copy(this.centro)
      o.quaternion.copy(q)
      o.updateMatrixWorld()
    }
    this.malla = m
    this.muro = muro
    this.objs = [m, muro]
  }

  iniciar(): void {
    const { E, centro, malla } = this
    // It doesn't change its shape: what lies outside the picture needn't be drawn.
    malla.geometry.computeBoundingSphere()
    malla.frustumCulled = true
    this.mostrar(0)
    for (const o of this.objs) E.agregar(o)
    ponerPared(E, this.muro, true)
    const m = v3(this.medio).applyQuaternion(malla.quaternion)
    m.set(Math.abs(m.x), Math.abs(m.y), Math.abs(m.z)).max(MINIMO)
    E.blanco(this, centro, m, (modo, dir) => this.golpe(modo, dir))
  }

  private mostrar(k: number): void {
    const { w, h } = this.E.infoTex.get('glass') ?? VIDRIO
    const [l, r] = [k, k + 1].map(c => Math.trunc((w * c) / COLUMNAS))
    const medio = Math.trunc(h / 2)
    this.malla.ponerUV(0, uvRect(w, h, l, 0, r - 1, medio - 1))
    this.malla.ponerUV(1, uvRect(w, h, l, medio, r - 1, h - 1))
  }

  private golpe(modo: number, dir: Vector3): void {
    if (this.vida <= 0) return
    if (modo === GOLPE.bala) this.vida--
    else if (modo === GOLPE.explosion) this.vida = 0
    else return
    if (this.vida > 0) {
      this.E.sonido(SE.VIDRIO_RAJA, this.centro)
      this.mostrar(VIDAS - this.vida)
    } else this.estallar(dir)
  }

  private estallar(dir: Vector3): void {
    const { E, a, centro, malla } = this
    E.sonido(SE.VIDRIO_ROMPE, centro)
    const adelante = dir.clone().applyQuaternion(malla.quaternion.clone().invert()).z > 0
    const frente = num(a, 'f', centro.y / MM)
    const matriz = malla.matrix.clone()
    if (!adelante) matriz.multiply(MEDIA_VUELTA)
    const piso = -(adelante ? frente : num(a, 'b', frente))
    E.efecto(new Astillas(E, matriz, this.medio, piso, num(a, 'n', 64)))
    E.proc(procDe(a, 'e'))
    E.matar(this)
  }

  morir(): void {
    for (const o of this.objs) o.removeFromParent()
    ponerPared(this.E, this.muro, false)
  }
}

const MINIMO = new Vector3(BLANCO_MIN, BLANCO_MIN, BLANCO_MIN)

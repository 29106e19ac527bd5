// A pit under two lids. Whoever steps on them has a moment to get off; then they give way, and shut again when nobody
// has been near for a while.
//
// Options: `-m` ids of the two lids, `-t` ticks until it gives way, `-e` what runs when the player falls.
import { Box3, Group, Matrix4, type Object3D, Vector3 } from 'three'
import {
  type ActorExtra,
  type ActoresExtra,
  eulerYXZ,
  giroDe,
  lugarDe,
  modelo,
  modeloDeNivel,
  num,
  procDe,
  rsin,
  v3,
} from '../actores_extra'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { ANG, MM } from '../comun/unidades'
import { acercar, sueloInvisible } from './suelo'

const SE = { cede: 187, cae: 186, cierra: 188 } as const

/** The lids sink by so much when they are stepped on, and come up by so much a tick; mm. */
const HUNDE = 100
const SUBE = 32
/** Ticks that nobody may have been there before it shuts. */
const SIN_NADIE = 40
/** Its edges carry, m. */
const BORDE = 0.1
/** Hanging straight down, 4096ths. */
const ABAJO = 1024
const CERRADA = 8

const rcos = (a: number) => rsin(a + 1024)

/** A lid's own box in metres; a missing one has none. */
interface Tapa {
  g: Group
  caja: Box3
}
const anchoDe = ({ caja }: Tapa) => (caja.isEmpty() ? 0 : caja.max.x - caja.min.x)

const local = new Vector3()

export class Trampilla implements ActorExtra {
  static readonly efectos = Object.values(SE)
  readonly objs: Object3D[] = []
  private readonly raiz = new Group()
  private readonly pisos = new Group()
  private tapas: Tapa[] = []
  private readonly inv = new Matrix4()
  private readonly centroLocal = new Vector3()
  private readonly centro = new Vector3()
  private ancho = 0
  private fondo = 0
  private readonly y0: number

  private piso = true
  private armada = false
  private cuenta = 0
  private fase: 'quieta' | 'cede' | 'abierta' | 'vuelve' = 'quieta'
  private cierre = 0
  private encima = false
  private mueve: 'no' | 'caen' | 'cierran' = 'no'
  /** Of the lids, 4096ths; and how far they lie below their rest, mm. A tick ago, too: drawn between the two. */
  private giro = 0
  private giroAntes = 0
  private hundida = 0
  private hundidaAntes = 0
  private vel = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.y0 = lugarDe(a)[1] * MM
  }

  async iniciar(): Promise<void> {
    const { E, a, raiz, pisos, centroLocal } = this
    raiz.position.copy(v3(lugarDe(a)))
    eulerYXZ(...giroDe(a), raiz.quaternion)
    // Nobody walks on the lids themselves.
    raiz.userData.actor = { tipo: 'DMYFLOOR_TAPAS', nombre: a.nombre }
    pisos.userData.actor = { tipo: 'DMYFLOOR', nombre: a.nombre }
    pisos.position.copy(raiz.position)
    pisos.quaternion.copy(raiz.quaternion)

    const [uno, dos] = await Promise.all([
      this.tapa(a.modelo ?? modeloDeNivel(E, a, a.opts.m?.[0])),
      this.tapa(modeloDeNivel(E, a, a.opts.m?.[1])),
    ])
    this.ancho = anchoDe(uno)
    this.fondo = uno.caja.isEmpty() ? 0 : uno.caja.max.z - uno.caja.min.z
    dos.g.position.x = this.ancho + anchoDe(dos)
    this.tapas = [uno, dos]
    for (const { g, caja } of this.tapas) {
      raiz.add(g)
      if (caja.isEmpty()) continue
      const [x0, x1] = [caja.min.x + g.position.x, caja.max.x + g.position.x]
      const { z: z0 } = caja.min
      const { z: z1 } = caja.max
      pisos.add(
        sueloInvisible([
          [x0, 0, z0],
          [x1, 0, z0],
          [x1, 0, z1],
          [x0, 0, z1],
        ]),
      )
    }
    this.objs.push(E.agregar(raiz), E.agregar(pisos))

    centroLocal.set(this.ancho, 0, uno.caja.isEmpty() ? 0 : uno.caja.min.z + this.fondo / 2)
    raiz.updateWorldMatrix(true, false)
    this.inv.copy(raiz.matrixWorld).invert()
    this.centro.copy(centroLocal).applyMatrix4(raiz.matrixWorld)
    E.ctx.alCambiar?.()
  }

  private async tapa(ruta: string | null): Promise<Tapa> {
    const { E } = this
    const g = new Group()
    const caja = new Box3()
    if (ruta === null) return { g, caja }
    try {
      const o = await modelo(E, ruta)
      o.traverse(m => {
        m.userData.sinColision = true
      })
      caja.setFromObject(o)
      g.add(o)
    } catch (e) {
      if (!E.destruido) registrarError('actores', `actores: DMYFLOOR ${ruta}: ${mensajeDe(e)}`)
    }
    return { g, caja }
  }

  cuadro(): void {
    this.giroAntes = this.giro
    this.hundidaAntes = this.hundida
    const j = this.E.jugador()
    if (!j) return
    local.copy(j).applyMatrix4(this.inv).sub(this.centroLocal)
    this.encima = Math.abs(local.x) < this.ancho - BORDE && Math.abs(local.z) < this.fondo / 2
    if (this.encima) this.pisar()
    else if (this.cierre > 0) this.cierre--
    else if (!this.piso && !this.armada) {
      this.fase = 'vuelve'
      this.mueve = 'cierran'
      this.ponerPiso(true)
    }
    if (this.armada) this.cuenta--
    this.pasar()
    this.mover()
  }

  private pisar(): void {
    if (!this.piso || this.armada) return
    this.fase = 'cede'
    this.vel = 0
    this.armada = true
    this.cuenta = num(this.a, 't', 30)
    this.sonar(SE.cede)
  }

  private pasar(): void {
    const termino = this.E.ctx.enGameOver?.() ?? false
    if (this.fase === 'cede') {
      this.hundida = HUNDE
      if (this.cuenta >= 0 || termino) return
      this.sonar(SE.cae)
      if (this.encima) this.perder()
      this.fase = 'abierta'
      this.mueve = 'caen'
      this.cierre = SIN_NADIE
      this.armada = false
      this.ponerPiso(false)
    } else if (this.fase === 'vuelve') this.hundida = acercar(this.hundida, 0, SUBE)
    else if (this.fase === 'abierta' && !termino && this.encima) {
      this.mueve = 'caen'
      this.perder()
    }
  }

  private perder(): void {
    this.E.ctx.gameOver?.(procDe(this.a, 'e'))
  }

  private mover(): void {
    if (this.mueve === 'caen') {
      this.vel += Math.trunc((rcos(this.giro) * 40) / 4096)
      this.giro += this.vel
      if (this.giro <= ABAJO) return
      this.giro = 2 * ABAJO - this.giro
      this.vel = -Math.trunc(this.vel / 4)
    } else if (this.mueve === 'cierran') {
      this.giro -= this.giro >> 3
      if (this.giro >= CERRADA) return
      this.giro = 0
      this.mueve = 'no'
      this.sonar(SE.cierra)
    }
  }

  dibujar(): void {
    const f = this.E.fraccion
    const giro = (this.giroAntes + (this.giro - this.giroAntes) * f) * ANG
    this.raiz.position.y = this.y0 - (this.hundidaAntes + (this.hundida - this.hundidaAntes) * f) * MM
    this.tapas[0].g.rotation.z = -giro
    this.tapas[1].g.rotation.z = giro
  }

  private ponerPiso(si: boolean): void {
    if (this.piso === si) return
    this.piso = this.pisos.visible = si
    this.E.ctx.alCambiar?.()
  }

  private sonar(id: number): void {
    this.E.sonido(id, this.centro)
  }
}

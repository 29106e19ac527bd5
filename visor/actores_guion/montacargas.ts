// A freight lift between two stops, each with a door. It takes an order only at a stop with its door open, and tells
// its procedure of every departure and arrival.
//
// Options: `-h` how far up the upper stop lies, `-v` its speed in mm a tick, `-s` half width, height and half depth of
// its floor, `-o` and `-u` the upper and the lower door, `-e` the procedure, `-i` not 0: it begins above, `-m` its model.
import { Group } from 'three'
import {
  type ActorExtra,
  type ActoresExtra,
  lista,
  lugarDe,
  MSG,
  modelo,
  modeloDeNivel,
  num,
  procDe,
  valor,
} from '../actores_extra'
import { mensajeDe, registrarError } from '../comun/registro'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import { ASCENSOR, H } from '../guion_vivo'
import { sueloInvisible } from './suelo'

/** Ticks until the door of a stop opens, and until it leaves. */
const PUERTA = 15
const PARTIDA = 30

type Lado = 'arriba' | 'abajo'

/** What it says when it leaves towards a stop, and when it is there. */
const AVISOS = {
  arriba: { parte: ASCENSOR.sube, llega: ASCENSOR.arriba },
  abajo: { parte: ASCENSOR.baja, llega: ASCENSOR.abajo },
} as const

export class Montacargas implements ActorExtra {
  readonly objs: Group[] = []
  private readonly raiz = new Group()
  /** Heights of its stops, mm. */
  private readonly altos: Record<Lado, number>
  private readonly puertas: Record<Lado, number | null>
  /** The stop at which it is, or to which it goes. */
  private lado: Lado
  private viaja = true
  private y: number
  private yAntes: number
  private paso = 0
  private tPuerta = PUERTA
  private tPartida = PARTIDA
  /** An order lives until the next tick. */
  private orden: Lado | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    const [, y] = lugarDe(a)
    const nombre = (letra: string) => valor(a.opts[letra]?.[0]) || null
    this.altos = { abajo: y, arriba: y + num(a, 'h', 6000) }
    this.puertas = { arriba: nombre('o'), abajo: nombre('u') }
    this.lado = num(a, 'i', 0) === 0 ? 'abajo' : 'arriba'
    this.y = this.yAntes = this.altos[this.lado]
  }

  async iniciar(): Promise<void> {
    const { E, a, raiz } = this
    const [x, , z] = lugarDe(a)
    raiz.position.set(x * MM, this.y * MM, z * MM)
    raiz.userData.actor = a
    const ruta = a.modelo ?? modeloDeNivel(E, a, a.opts.m?.[0])
    try {
      if (ruta) {
        const o = await modelo(E, ruta)
        o.traverse(m => {
          m.userData.sinColision = true
        })
        raiz.add(o)
      }
    } catch (e) {
      if (!E.destruido) registrarError('actores', `actores: LIFT ${ruta}: ${mensajeDe(e)}`)
    }
    const tam = lista(a, 's')
    const [mx, my, mz] = (tam.length >= 3 ? tam : [875, 100, 750]).map(v => v * MM)
    const suelo = new Group()
    suelo.userData.actor = { tipo: 'LIFT', nombre: a.nombre }
    const y = my + MM
    suelo.add(
      sueloInvisible([
        [-mx, y, -mz],
        [mx, y, -mz],
        [mx, y, mz],
        [-mx, y, mz],
      ]),
    )
    raiz.add(suelo)
    this.objs.push(E.agregar(raiz))
    E.ctx.alCambiar?.()
  }

  mensaje(h: number): void {
    if (h === H.SUBIR) this.orden = 'arriba'
    else if (h === H.BAJAR) this.orden = 'abajo'
  }

  cuadro(): void {
    const { orden } = this
    this.orden = null
    this.yAntes = this.y
    if (this.viaja) this.viajar()
    else this.esperar(orden)
    this.y += this.paso
  }

  private esperar(orden: Lado | null): void {
    const { lado } = this
    if (this.tPuerta > 0) {
      if (--this.tPuerta === 0) this.puerta(MSG.ABRE)
    } else if (orden && orden !== lado) {
      this.puerta(MSG.CIERRA)
      this.lado = orden
      this.viaja = true
      this.tPuerta = PUERTA
      this.tPartida = PARTIDA
    }
  }

  private viajar(): void {
    const { lado, altos } = this
    const sube = lado === 'arriba'
    if (this.tPartida > 0) {
      if (--this.tPartida > 0) return
      this.avisar(AVISOS[lado].parte)
      const vel = num(this.a, 'v', 30)
      this.paso = sube ? vel : -vel
    } else if (sube ? this.y >= altos.arriba : this.y <= altos.abajo) {
      this.y = altos[lado]
      this.paso = 0
      this.viaja = false
      this.avisar(AVISOS[lado].llega)
    }
  }

  private avisar(que: number): void {
    this.E.proc(procDe(this.a, 'e'), [que])
  }

  private puerta(que: number): void {
    const p = this.puertas[this.lado]
    if (p !== null) this.E.intentar('mensaje', () => this.E.ctx.mensaje?.(p, [que]))
  }

  dibujar(): void {
    this.raiz.position.y = (this.yAntes + (this.y - this.yAntes) * this.E.fraccion) * MM
  }
}

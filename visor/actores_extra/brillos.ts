// The haze round lamps: large glows that tremble with the mains.
//
// Options: `-p` places. `BLINKTEX` also takes `-t` its texture and `-n`: steady.
import { Matrix4, PlaneGeometry } from 'three'
import { hex4, strcode } from '../comun/hash'
import { Iguales } from '../comun/iguales'
import type { Actor } from '../comun/tipos_nivel'
import { MM } from '../comun/unidades'
import type { ActoresExtra } from './actores_extra'
import { MODO, materialDeConsola, ORDEN, ponerColor } from './consola'
import { v3, valor, vecs } from './opciones'
import type { ActorExtra } from './tipos'

const TEXTURA = 'sfex0236'
const MAXIMO = 8
const LADO = 2000 // mm

/** The two greys between which a glow changes with every tick. */
function grisesDe({ tipo, opts }: Actor): readonly [number, number] {
  if (tipo === 'EMITTER') return [64, 72]
  return opts.n ? [36, 36] : [30, 36]
}

function texturaDe({ tipo, opts }: Actor): string {
  const t = tipo === 'BLINKTEX' ? valor(opts.t?.[0]) : 0
  return t && t !== strcode(TEXTURA) ? hex4(t) : TEXTURA
}

const marco = new Matrix4()

export class Brillos implements ActorExtra {
  readonly objs: Iguales[] = []
  muerto?: boolean
  private readonly grises: readonly [number, number]
  private k = 0

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.grises = grisesDe(a)
  }

  iniciar(): void {
    const { E, a, grises } = this
    const nombre = texturaDe(a)
    const modo = E.infoTex.get(nombre)?.semi ?? MODO.suma
    const lugares = vecs(a, 'p').slice(0, MAXIMO)
    this.muerto = !lugares.length
    if (this.muerto) return
    const [c] = grises
    const material = materialDeConsola(E.tex(nombre), modo, [c, c, c])
    const halos = new Iguales(new PlaneGeometry(), material, lugares.length, { deFrente: true })
    halos.renderOrder = ORDEN.sprite
    for (const p of lugares) halos.sumar(marco.makeScale(LADO * MM, LADO * MM, 1).setPosition(v3(p)))
    this.objs.push(E.agregar(halos))
  }

  cuadro(): void {
    const { grises } = this
    if (grises[0] === grises[1]) return
    this.k ^= 1
    const c = grises[this.k]
    for (const s of this.objs) ponerColor(s.material, [c, c, c])
  }
}

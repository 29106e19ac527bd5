// Deals places out at random: the script puts a thing at each of them.
//
// Options: `-c` places, up to sixteen; `-h`, `-i`, `-j` what is put at the first three of the deal, `-k` or `-l` at
// every other. `-m` 1: the first thing isn't laid down, somebody carries it about; see `portador.ts`.
import type { Object3D } from 'three'
import { traerArchivo } from '../comun/archivo'
import { listaDe, numero, registro } from '../comun/leer'
import type { Actor, Punto3 } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { num, procDe, randU, vecs } from './opciones'
import { Portador, SE_CHILLA } from './portador'
import type { ActorExtra, Blanco } from './tipos'

const MAXIMO = 16
/** Height handed to the script, mm. */
const ALTO = 500
const ALTO_PRIMERO = 1000

/** What is put at place `i` of the deal. */
function procDeTurno(a: Actor, i: number): number | null {
  const letra = ['h', 'i', 'j'][i] ?? (randU(2) === 0 ? 'k' : 'l')
  return procDe(a, letra)
}

export class ReparteItems implements ActorExtra {
  static readonly efectos = [SE_CHILLA]
  readonly objs: Object3D[] = []
  blancos: Blanco[] = []
  muerto?: boolean
  private portador: Portador | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  async iniciar(): Promise<void> {
    const { E, a } = this
    const lugares = vecs(a, 'c').slice(0, MAXIMO)
    for (let i = 0; i < lugares.length; i++) {
      const k = randU(4096) % lugares.length
      ;[lugares[i], lugares[k]] = [lugares[k], lugares[i]]
    }
    const lleva = num(a, 'm', 0) === 1
    const alto = lleva || !lugares.length ? 0 : await altoDe(E.ctx.st?.() ?? '', lugares[0])
    lugares.forEach((p, i) => {
      if (i > 0) E.proc(procDeTurno(a, i), [...p, ALTO])
      else if (!lleva) E.proc(procDeTurno(a, i), [...p, alto])
    })
    if (lleva) {
      this.portador = new Portador(E, this)
      if (await this.portador.iniciar()) return
    }
    this.muerto = true
  }

  cuadro(): void {
    this.portador?.cuadro()
    if (this.portador?.fin) this.E.matar(this)
  }

  dibujar(): void {
    this.portador?.dibujar()
  }
}

/**
 * Some places lie higher than others. The pack may list them by stage in `actores/alturas.json`: boxes on the
 * ground from `x0`, `z0` to `x1`, `z1` with their `alto`, all in mm; the first one that holds the place counts.
 */
async function altoDe(st: string, [x, , z]: Punto3): Promise<number> {
  const datos = registro(await traerArchivo('actores/alturas.json').catch(() => null))
  const cajas = listaDe(Object.hasOwn(datos, st) ? datos[st] : null, c => {
    const { x0, x1, z0, z1, alto } = registro(c)
    return {
      x0: numero(x0),
      x1: numero(x1),
      z0: numero(z0),
      z1: numero(z1),
      alto: numero(alto, ALTO_PRIMERO),
    }
  })
  return cajas.find(c => x >= c.x0 && x <= c.x1 && z >= c.z0 && z <= c.z1)?.alto ?? ALTO_PRIMERO
}

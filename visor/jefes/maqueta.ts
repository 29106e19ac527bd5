// A small stage with encounters but without pictures, for tests and benchmarks.
import { Object3D } from 'three'
import type { ConjuntoAnim } from '../anim'
import { type Montaje, montar } from '../armas/maqueta'
import type { Actor, Zqc } from '../comun/tipos_nivel'
import type { Guardia } from '../juego'
import { Jefe } from './jefe'
import { Jefes } from './jefes'
import type { ActorJefe, ContextoJefes } from './tipos'

export const actorPrueba = (tipo: string, mas: Partial<Actor> = {}): ActorJefe => ({
  tipo,
  nombre: 7,
  p: [0, 0, 0],
  d: [0, 0, 0],
  opts: {},
  ...mas,
})

/** Motions of so many frames. The angles of each frame are its number, the hip is at 900 mm. */
export const movimientos = (huesos: number, ...cuadros: number[]): ConjuntoAnim => ({
  huesos,
  clips: Object.fromEntries(
    cuadros.map((f, n) => [
      `anim ${n}`,
      {
        n,
        cuadros: f,
        rot: Array.from({ length: f * huesos * 3 }, (_, i) => Math.floor(i / (huesos * 3)) * 100),
        altura: new Array<number>(f).fill(900),
        paso: Array.from({ length: f * 2 }, (_, i) => (i % 2) * 50),
        ciclo: true,
      },
    ]),
  ),
})

/** A chain of bones, as models have them. */
export function esqueleto(huesos: number): Object3D {
  const o = new Object3D()
  let padre = o
  for (let n = 0; n < huesos; n++) {
    const h = new Object3D()
    h.name = `hueso_${n}`
    h.position.y = 0.1
    padre.add(h)
    padre = h
  }
  return o
}

/** An encounter that stands there and can be hit. */
export class JefePrueba extends Jefe {
  pasos = 0

  override async iniciar(): Promise<void> {
    this.montarCuerpo(esqueleto(16), movimientos(16, 30))
    this.motor?.accion(0, 0)
    this.blanco = true
  }
  override cuadro(): void {
    this.pasos++
    this.motor?.tick()
  }
}

export interface MontajeJefes extends Montaje {
  mgr: Jefes
  /** A new encounter, ready at once. */
  poner(tipo?: string): Promise<JefePrueba>
}

/** The stage of the weapons' own tests, with a manager. */
export function montarJefes(
  op: { guardias?: Guardia[]; armas?: Record<number, number>; hz?: Zqc; ctx?: ContextoJefes } = {},
): MontajeJefes {
  const m = montar(op.guardias ?? [], op.armas ?? {}, { hz: op.hz })
  const mgr = Jefes.de(m.juego, { juego: m.juego, armas: m.armas, ...op.ctx })
  return {
    ...m,
    mgr,
    async poner(tipo = 'PRUEBA') {
      const j = mgr.agregar(new JefePrueba(actorPrueba(tipo), mgr))
      await j.iniciar()
      j.listo = true
      return j
    },
  }
}

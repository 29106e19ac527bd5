// A model that hangs on a bone of somebody.
//
// Options: `-c` who, `-m` id of the model, `-u` the bone.
import type { Object3D } from 'three'
import type { Actor } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { LAMP, MSG } from './constantes'
import { modelo } from './modelo'
import { num, valor } from './opciones'
import { modeloDeNivel } from './rompible'
import type { ActorExtra } from './tipos'

export class Pegado implements ActorExtra {
  readonly objs: Object3D[] = []
  muerto?: boolean

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {}

  async iniciar(): Promise<void> {
    const { E, a } = this
    const id = a.opts.m?.[0]
    // A missing owner or bone gives undefined here, and the prop then ends below instead of
    // failing. Without `-u` it is bone 0.
    const hueso = E.ctx.objetoDe?.(valor(a.opts.c?.[0]))?.getObjectByName(`hueso_${num(a, 'u', 0)}`)
    const ruta = typeof id === 'number' ? (a.modelo ?? modeloDeNivel(E, a, id)) : null
    // A model that can't be loaded counts as none, so `iniciar` doesn't reject.
    const o = hueso && ruta ? await modelo(E, ruta).catch(() => null) : null
    if (!hueso || !o) {
      this.muerto = true
      return
    }
    o.traverse(m => {
      m.userData.sinColision = true
    })
    // As a child of the bone it takes on the bone's motion, so this class needs no drawing step.
    hueso.add(o)
    this.objs.push(o)
  }

  mensaje(h: number): void {
    // The lamp messages only show or hide the model; it stays on its bone.
    if (h === MSG.KILL) this.E.matar(this)
    else if (h === LAMP.ON || h === LAMP.OFF) this.objs[0].visible = h === LAMP.ON
  }
}

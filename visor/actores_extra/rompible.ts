// A thing of the stage with a second model for when it is broken.
//
// Options: `-m` ids of the whole and of the broken model, `-a` not 0: blasts break it, too.
import { Box3, Group, Vector3 } from 'three'
import { hex4 } from '../comun/hash'
import type { Actor, ValorOpcion } from '../comun/tipos_nivel'
import type { ActoresExtra } from './actores_extra'
import { GOLPE, MSG } from './constantes'
import { cambiarModelo } from './modelo'
import { eulerYXZ, giroDe, lugarDe, num, v3, valor } from './opciones'
import type { ActorExtra } from './tipos'

/** Path of one of the stage's models; null without an id or a stage. */
export function modeloDeNivel(E: ActoresExtra, a: Actor, id: ValorOpcion | undefined): string | null {
  const st = /^niveles\/([^/]+)\//.exec(a.modelo ?? '')?.[1] ?? E.ctx.st?.()
  const n = valor(id, -1)
  return st && n >= 0 ? `niveles/${st}/${hex4(n)}.glb` : null
}

export class Rompible implements ActorExtra {
  readonly objs: Group[] = []
  private readonly raiz = new Group()
  private readonly roto: string | null
  private hecho = false

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.roto = modeloDeNivel(E, a, a.opts.m?.[1])
  }

  async iniciar(): Promise<void> {
    const { E, a, raiz } = this
    raiz.position.copy(v3(lugarDe(a)))
    eulerYXZ(...giroDe(a), raiz.quaternion)
    raiz.userData.actor = a
    await cambiarModelo(E, raiz, a.modelo ?? modeloDeNivel(E, a, a.opts.m?.[0]), 'BREAK_OBJECT')
    this.objs.push(E.agregar(raiz))
    if (num(a, 'a', 0) === 0) return
    const caja = new Box3().setFromObject(raiz)
    const centro = caja.isEmpty() ? raiz.position.clone() : caja.getCenter(new Vector3())
    E.blanco(this, centro, new Vector3(0.1, 0.1, 0.1), modo => {
      if (modo === GOLPE.explosion) void this.romper()
    })
  }

  mensaje(h: number): void {
    if (h === MSG.ROMPE) void this.romper()
  }

  private async romper(): Promise<void> {
    if (this.hecho || this.roto === null) return
    this.hecho = true
    const { E, raiz, roto } = this
    if (await cambiarModelo(E, raiz, roto, 'BREAK_OBJECT roto')) E.ctx.alCambiar?.()
  }
}

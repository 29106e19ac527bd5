// A panel that the first hit breaks, whatever it is.
//
// Options: `-p` and `-d` where the record has none, `-m` ids of the whole and of the broken model, `-h` 0: it can't
// break, `-b` 1: it is broken from the start, `-e` what runs when it breaks.
import { Box3, Group, Vector3 } from 'three'
import {
  type ActorExtra,
  type ActoresExtra,
  type Blanco,
  cambiarModelo,
  eulerYXZ,
  giroDe,
  lugarDe,
  modeloDeNivel,
  num,
  procDe,
  v3,
} from '../actores_extra'
import type { Actor } from '../comun/tipos_nivel'

const SE_ROMPE = 184
/** Rise of the three puffs, mm a tick. */
const HUMOS = [10, 15, 20]
/** The target is this much larger than the panel, m. */
const HOLGURA = 0.001

export class Panel2 implements ActorExtra {
  static readonly efectos = [SE_ROMPE]
  readonly objs: Group[] = []
  private readonly raiz = new Group()
  private readonly rota: string | null
  private roto: boolean
  private blanco: Blanco | null = null

  constructor(
    readonly E: ActoresExtra,
    readonly a: Actor,
  ) {
    this.rota = modeloDeNivel(E, a, a.opts.m?.[1])
    this.roto = num(a, 'b', 0) === 1
  }

  async iniciar(): Promise<void> {
    const { E, a, raiz } = this
    raiz.position.copy(v3(lugarDe(a)))
    eulerYXZ(...giroDe(a), raiz.quaternion)
    raiz.userData.actor = a
    const entera = a.modelo ?? modeloDeNivel(E, a, a.opts.m?.[0])
    await cambiarModelo(E, raiz, (this.roto && this.rota) || entera, 'PANEL2')
    this.objs.push(E.agregar(raiz))
    if (this.roto || num(a, 'h', 1) !== 1) return
    const caja = new Box3().setFromObject(raiz)
    if (caja.isEmpty()) return
    const medio = caja.getSize(new Vector3()).divideScalar(2).addScalar(HOLGURA)
    this.blanco = E.blanco(this, caja.getCenter(new Vector3()), medio, () => this.romper())
  }

  private romper(): void {
    const { E, a, blanco, raiz } = this
    if (this.roto) return
    this.roto = true
    const p = blanco?.centro ?? raiz.position
    if (blanco) E.matarBlanco(blanco)
    for (const sube of HUMOS) E.humo(p, [0, sube, 0])
    E.chispas(p)
    E.sonido(SE_ROMPE, p)
    E.proc(procDe(a, 'e'))
    void cambiarModelo(E, raiz, this.rota, 'PANEL2 roto').then(si => {
      if (si && !E.destruido) E.ctx.alCambiar?.()
    })
  }
}

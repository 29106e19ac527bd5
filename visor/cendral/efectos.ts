// The room's lights: sparks along its edges, and the player's arrival.
import { Chispas, Warp } from '../efectos_vr'
import type { Cendral } from './cendral'

/** `chispas`: the room's file of edges; null for none. */
export function entrarEnEfectos(c: Cendral, chispas: unknown): void {
  const textura = c.texEf.b09b
  if (chispas && textura) {
    c.chispas = new Chispas({ datos: chispas, textura, camara: c.ctx.camara })
    c.grupo?.add(c.chispas.obj)
  }
  // Whoever comes to take pictures walks in.
  c.warp = c.vr?.foto ? null : new Warp({ oculto: true })
  c.materia = null
}

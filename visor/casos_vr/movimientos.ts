// Motions that only a case needs, at the end of the guards' own.
import { cargarAnims } from '../anim'
import type { Cendral } from '../cendral'
import { registrarError } from '../comun/registro'

/** The room names the set that it brings. The loader tells of one that is missing. */
export async function sumarMovimientos({ vr }: Cendral): Promise<void> {
  const nombre = vr?.crudo.movimientos
  if (typeof nombre !== 'string') return
  const [suyos, comunes] = await Promise.all([nombre, 'enemy'].map(n => cargarAnims(n).catch(() => null)))
  if (!suyos || !comunes) return
  if (suyos.huesos !== comunes.huesos) registrarError('vr', `${nombre}.json: made for other bodies`)
  else for (const [clave, clip] of Object.entries(suyos.clips)) comunes.clips[clave] ??= clip
}
